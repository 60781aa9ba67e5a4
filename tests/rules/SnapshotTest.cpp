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
        const engine::Json snapshot = engine::Json::parse(Converter::WriteJson(run).dump());
        const auto read = Converter::ReadJson<LevelMapData>(snapshot);
        EXPECT_EQ(Converter::WriteJson(*read), snapshot) << "seed " << seed;
        const RolePtr role = read->roleInfoList.at(0);
        EXPECT_EQ(read->GetCardByDataId(role->dataId), role) << "seed " << seed;
    }
}

TEST_F(SnapshotTest, WritesACardOnceForAllThatKnowIt) {
    Start();
    Empty({0, 0});
    const MonsterPtr boss = Monster({1, 1}, 7);
    boss->dataId = 0;
    Run().SetBoss(boss);
    Me()->NowWeapon = std::dynamic_pointer_cast<BaseWeapon>(CardFactory::CreateCard(7, 1));
    if (Me()->NowWeapon) Me()->NowWeapon->SetOwner(Me());

    engine::Json snapshot = Converter::WriteJson(Run());
    EXPECT_LT(boss->dataId, 0);
    EXPECT_EQ(snapshot["d"]["boss"], boss->dataId);
    EXPECT_EQ(snapshot["d"]["d"][1][1], boss->dataId);
    EXPECT_EQ(snapshot["d"]["d"][2][2], 0);
    auto read = Converter::ReadJson<LevelMapData>(snapshot);
    EXPECT_EQ(read->Boss(), read->GetBaseData({1, 1}));
    EXPECT_EQ(read->Boss()->val, 7);

    snapshot["c"][std::to_string(boss->dataId)].erase("_dt_");
    read = Converter::ReadJson<LevelMapData>(snapshot);
    EXPECT_FALSE(read->Boss());
    EXPECT_FALSE(read->GetBaseData({1, 1}));
    EXPECT_TRUE(Converter::ReadJson<LevelMapData>(engine::Json::object())->roleInfoList.empty());
}

}  // namespace
}  // namespace duskvale
