/*
 * Checks that a run survives being written to JSON and read back. Recorded runs go out through
 * WriteJson, through plain text and in again through ReadJson; the copy is then written once more,
 * so likeness means equal JSON. Smaller tests look at single points of the format: a card that
 * several places refer to, an entry that cannot be read, and the reward list of a monster.
 */
#include <gtest/gtest.h>

#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/MapDataJsonConverter.h"
#include "tests/rules/BoardFixture.h"
#include "tests/rules/RecordedRun.h"

namespace duskvale {
namespace {

using Converter = MapDataJsonConverter;
using SnapshotTest = BoardTest;

TEST(Snapshot, HoldsEveryRunAsItStands) {
    for (int seed = 1; seed <= 12; ++seed) {
        RunWorld world(RunWorld::Deal::Everything);
        const RecordedRun played(seed, 30, 200);
        const LevelMapData& run = *LevelMapData::Instance();
        // Going through text, and not just from one Json object to another, also catches values
        // that the text form would change.
        const engine::Json snapshot = engine::Json::parse(Converter::WriteJson(run).dump());
        const auto read = Converter::ReadJson<LevelMapData>(snapshot);
        EXPECT_EQ(Converter::WriteJson(*read), snapshot) << "seed " << seed;
        const RolePtr role = read->roleInfoList.at(0);
        // This compares pointers: the lookup by dataId must lead to the very role in the list, not
        // to an equal second one.
        EXPECT_EQ(read->GetCardByDataId(role->dataId), role) << "seed " << seed;
    }
}

TEST_F(SnapshotTest, WritesACardOnceForAllThatKnowIt) {
    Start();
    Empty({0, 0});
    const MonsterPtr boss = Monster({1, 1}, 7);
    // With the id taken away, writing has to give one out, and the boss itself carries it
    // afterwards, as a number below 0.
    boss->dataId = 0;
    Run().SetBoss(boss);
    Me()->NowWeapon = std::dynamic_pointer_cast<BaseWeapon>(CardFactory::CreateCard(7, 1));
    if (Me()->NowWeapon) Me()->NowWeapon->SetOwner(Me());

    engine::Json snapshot = Converter::WriteJson(Run());
    EXPECT_LT(boss->dataId, 0);
    // The boss field and the cell hold the same id, while the card's own data lies under "c" with
    // that id as its key. A cell without a card holds 0.
    EXPECT_EQ(snapshot["d"]["boss"], boss->dataId);
    EXPECT_EQ(snapshot["d"]["d"][1][1], boss->dataId);
    EXPECT_EQ(snapshot["d"]["d"][2][2], 0);
    auto read = Converter::ReadJson<LevelMapData>(snapshot);
    EXPECT_EQ(read->Boss(), read->GetBaseData({1, 1}));
    EXPECT_EQ(read->Boss()->val, 7);

    // Without "_dt_" the entry yields no card, so both references to it come back null, while the
    // rest of the run is still read.
    snapshot["c"][std::to_string(boss->dataId)].erase("_dt_");
    read = Converter::ReadJson<LevelMapData>(snapshot);
    EXPECT_FALSE(read->Boss());
    EXPECT_FALSE(read->GetBaseData({1, 1}));
    EXPECT_TRUE(Converter::ReadJson<LevelMapData>(engine::Json::object())->roleInfoList.empty());
}

TEST_F(SnapshotTest, KeepsTheLootOfAMaster) {
    Start();
    const MonsterPtr master = Monster({1, 1}, 7);
    EXPECT_FALSE(engine::ToJson(*master).contains("reward"));
    master->ChangeToSuper();
    ASSERT_EQ(master->reward.size(), 2u);
    const engine::Json loot = engine::ToJson(*master)["reward"];
    const RewardItemVo& coins = master->reward[0];
    // Id and amount are taken from the monster, so only the type and subtype of the coins are
    // fixed here.
    EXPECT_EQ(loot[0], (engine::Json{{"t", 1}, {"st", 1}, {"id", coins.id}, {"q", coins.num}}));

    const MonsterPtr read = BaseMonster::FromJson(engine::ToJson(*master));
    ASSERT_EQ(read->reward.size(), 2u);
    for (std::size_t i = 0; i < 2; ++i) {
        EXPECT_EQ(read->reward[i].type, master->reward[i].type);
        EXPECT_EQ(read->reward[i].id, master->reward[i].id);
        EXPECT_EQ(read->reward[i].num, master->reward[i].num);
    }
}

// What is no goods costs neither the other goods nor the rest of the data.
TEST_F(SnapshotTest, LeavesOutLootThatItCannotRead) {
    Start();
    const MonsterPtr master = Monster({1, 1}, 7);
    master->ChangeToSuper();
    engine::Json saved = engine::ToJson(*master);
    // The bad entries sit at indexes 1 and 2, between the two good ones. The second expected error
    // names path [2], which is the object with type 0.
    saved["reward"] = {saved["reward"][0], 5, {{"t", 0}, {"st", 1}, {"id", 1}, {"q", 1}}, saved["reward"][1]};
    const MonsterPtr read = BaseMonster::FromJson(saved);
    EXPECT_EQ(read->reward.size(), 2u);
    EXPECT_EQ(read->val, master->val);
    EXPECT_THAT(world.errors,
                testing::ElementsAre("游戏奖励读取失败", testing::HasSubstr("处理GameGoods异常,path:[2]:")));
}

}  // namespace
}  // namespace duskvale
