#include <gtest/gtest.h>

#include "game/data/config/CfgManager.h"
#include "game/protocol/LotteryCfg.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/ui/run/RewardPanel.h"
#include "tests/rules/RunFixture.h"

using namespace duskvale;

namespace {

GameGoods Goods(GoodsType type, int id, int count, int isEx = 0) {
    GameGoods goods;
    goods.type = type;
    goods.goodsId = id;
    goods.count = count;
    goods.isEx = isEx;
    return goods;
}

// With a make it is a new rune, else one that the player owns.
RewardItemVo Item(RewardType type, int id, int num, const std::string& make = {}) {
    RewardItemVo item;
    item.type = type;
    item.id = id;
    item.num = num;
    item.att = make;
    item.isPre = !make.empty();
    return item;
}

// Ids and counts, as in "1x5 2x1".
std::string Shown(const RewardPanel::Goods& goods) {
    std::string text;
    for (const GameGoods& each : RewardPanel::GetGoodsShowList(goods))
        text += (text.empty() ? "" : " ") + std::to_string(each.goodsId) + "x" + std::to_string(each.count);
    return text;
}

}  // namespace

TEST(Goods, AreAddedUpAndOrdered) {
    using enum GoodsType;
    EXPECT_EQ(Shown({Goods(UpgradeMaterial, 1, 3), Goods(UpgradeMaterial, 2, 1), Goods(UpgradeMaterial, 1, 2)}),
              "2x1 1x5");
    EXPECT_EQ(Shown({Goods(Rune, 9, 1), Goods(UpgradeMaterial, 1, 1), Goods(Currency, 2, 1)}), "2x1 1x1 9x1");
    EXPECT_EQ(Shown({Goods(UpgradeMaterial, 1, 1, 2), Goods(Currency, 2, 1), Goods(Currency, 3, 1)}), "1x1 3x1 2x1");
    GameGoods coins = Goods(Currency, 4, 7);
    coins.subType = 1;
    EXPECT_EQ(Shown({coins}), "");
}

TEST(Goods, ComeFromEveryKindOfReward) {
    RunWorld world;
    const struct {
        RewardItemVo item;
        const char* name;
        int count, level;
    } cases[] = {
        {Item(RewardType::Currency, 15, 7), "幻石", 7, 5},
        {Item(RewardType::MonsterSoul, 1, 7), "monster.shuzhuang之魂", 1, 4},
        {Item(RewardType::Rune, 1, 1, "3"), "贪婪", 1, 4},
        {Item(RewardType::Rune, 1, 1, "?"), "贪婪", 1, 1},
        {Item(RewardType::Rune, 12345, 1), "未知物品", 0, 0},
        {Item(RewardType::Group, 3, 2), "大补给", 2, 4},
        {Item(RewardType::UserAttr, 2, 1), "初始防御", 1, 0},
    };
    for (const auto& each : cases) {
        const GameGoods goods = GameGoods::Create(each.item);
        EXPECT_EQ(goods.name, each.name);
        EXPECT_EQ(goods.count, each.count) << goods.name;
        EXPECT_EQ(goods.Level(), each.level) << goods.name;
    }
    EXPECT_THROW(GameGoods::Create(RewardItemVo{}), std::out_of_range);
    EXPECT_THROW(GameGoods::Create(Item(RewardType::UserAttr, 4, 1)), std::out_of_range);
}

TEST(Goods, OfTheLotteryShowTheRarityThatTheHelpPagePromises) {
    RunWorld world;
    const LotteryCfg* lottery = CfgManager::GetLotteryCfg(1);
    ASSERT_NE(lottery, nullptr);
    int rarity = 0;
    for (const LotteryTier& tier : lottery->tiers) {
        ++rarity;
        for (const RewardItemVo& prize : tier.prizes) {
            const GameGoods goods = GameGoods::Create(prize);
            EXPECT_EQ(goods.Level(), rarity) << goods.name;
        }
    }
}
