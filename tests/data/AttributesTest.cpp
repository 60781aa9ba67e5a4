#include "game/data/config/CardTables.h"
#include "tests/data/Bundle.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

CardVo Card(const std::string& attributes) {
    CardVo card;
    card.cardName = "short sword";
    card.lvConfig = {};
    card.lvConfig.text = attributes;
    card.lvConfig.owner = attributes;
    card.lvConfig.ownerName = card.cardName;
    return card;
}

using AttributesTest = BundleTest;

TEST_F(AttributesTest, LevelsOutsideTheListReadItsEnds) {
    const CardVo card = Card(R"({"val": [3, "4", 5.0], "pro": [1, "0.5"], "none": []})");
    const int expected[][2] = {{-2, 3}, {0, 3}, {1, 3}, {2, 4}, {3, 5}, {7, 5}};
    for (const auto& [level, value] : expected) EXPECT_EQ(card.GetIntAttr("val", level), value) << level;
    EXPECT_EQ(card.GetDoubleAttr("pro", 2), 0.5);
    EXPECT_EQ(card.GetIntAttr("none", 1), 0);
    EXPECT_EQ(card.GetIntAttr("absent", 1), 0);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(AttributesTest, ReadsTextsAndRecords) {
    const CardVo card = Card(R"({"text": ["a,b", 12, null], "tags": [[{"tagId": "HuiFu", "initParam": "1,2"}], []],
        "gen": [{"randomType": 4, "id": 9}]})");
    EXPECT_EQ(*card.GetAttrCfg<std::string>("text", 1), "a,b");
    EXPECT_EQ(card.GetAttrCfg<std::string>("text", 2), nullptr);
    EXPECT_EQ(card.GetAttrCfg<std::string>("text", 3), nullptr);
    EXPECT_THAT(card.GetTagsAttr("tags", 1).at(0).InitParam(), ElementsAre(1, 2));
    EXPECT_THAT(card.GetTagsAttr("tags", 2), IsEmpty());
    EXPECT_THAT(card.GetTagsAttr("absent", 1), IsEmpty());
    EXPECT_EQ(card.GetAttrCfg<CardGenCfg>("gen", 5)->id, 9);
}

TEST_F(AttributesTest, NumbersThatAreNoneAreLoggedAndThrown) {
    for (const char* bad : {"2.5", "true", "null", "\"x\""}) {
        errors.clear();
        const CardVo card = Card(std::string("{\"val\": [") + bad + "]}");
        EXPECT_ANY_THROW(card.GetIntAttr("val", 1)) << bad;
        EXPECT_THAT(errors, ElementsAre("属性:val,数据[" + std::string(bad) + "]转化为整数失败:",
                                        "解析short sword配置出现异常,字段:[val],配置:" + card.lvConfig.text));
    }
    EXPECT_ANY_THROW(Card("no json").GetIntAttr("val", 1));
}

// The text is changed behind the cache's back, which shows when it is parsed again.
TEST_F(AttributesTest, AParsedTextLivesForSixtyFramesAfterItsLastUse) {
    CardVo card = Card(R"({"a": [1], "b": [1], "c": [1], "d": [1]})");
    card.GetIntAttr("a", 1);
    card.lvConfig.text = R"({"a": [2], "b": [2], "c": [2], "d": [2]})";
    for (int frame = 0; frame < 59; ++frame) FM::Update();
    EXPECT_EQ(card.GetIntAttr("b", 1), 1);
    for (int frame = 0; frame < 59; ++frame) FM::Update();
    EXPECT_EQ(card.GetIntAttr("c", 1), 1);
    for (int frame = 0; frame < 60; ++frame) FM::Update();
    EXPECT_EQ(card.GetIntAttr("d", 1), 2);
    EXPECT_EQ(card.GetIntAttr("a", 1), 1) << "what was read before is kept for good";
}

TEST_F(AttributesTest, CardsMonstersAndRolesAnswerFromTheirRows) {
    Load(R"({
        "card": [{"id": 1, "evaluate": 350, "canInHand": 1, "lvConfig": "{\"val\": [3, 4]}",
                  "typeCfg": "{\"canBbq\": 1, \"roastRes\": \"hot\"}", "_initTags": "[{\"tagId\": \"JuWu\"}]"},
                 {"id": 2, "evaluate": 99, "canInHand": true}],
        "monster": [{"id": 1, "attrConfig": "{\"val\": [7]}", "coins": "1,2,3", "monsterGroup": 3},
                    {"id": 2, "coins": "1,,2", "monsterGroup": 9}],
        "monsterGroup": [{"id": 3, "natureConfig": "{\"Fire\": {\"hurt\": 0}, \"2\": {\"hurt\": 2, \"resume\": 3}}"}],
        "role": [{"id": 1, "maxHp": [20, 24], "armor": [1], "handCardCount": [3, 4]}]})");
    const CardVo& card = CardTables::GetCard(1);
    EXPECT_EQ(card.GetIntAttr("val", 2), 4);
    EXPECT_EQ(card.GetCardQualityIcon(), "icon_xiyoudu_lv3");
    EXPECT_EQ(card.GetTypeCfg<FoodCardVo>().roastRes, "hot");
    EXPECT_EQ(card.InitTags().at(0).tagId, "JuWu");
    EXPECT_EQ(CardTables::GetCard(2).GetCardQuality(), 1);
    EXPECT_FALSE(CardTables::GetCard(2).canInHand) << "only 1 is yes";
    EXPECT_FALSE(CardTables::GetCard(2).GetTypeCfg<FloorCardVo>().canPass);
    EXPECT_EQ(CardTables::GetCard(77).res, "cardbg_floor_guolushi");

    const MonsterVo& monster = *CardTables::GetMonster(1);
    EXPECT_EQ(monster.GetInitVal(5), 7);
    EXPECT_THAT(monster.GetCoinArr(), ElementsAre(1, 2, 3));
    EXPECT_EQ(monster.monsterGroup->GetHurtFactor(NatureType::Fire), 0);
    EXPECT_EQ(monster.monsterGroup->GetResumeFactor(NatureType::Ice), 3);
    EXPECT_EQ(monster.monsterGroup->GetHurtFactor(NatureType::Dark), 1);
    EXPECT_THAT(CardTables::GetMonster(2)->GetCoinArr(), ElementsAre(0));

    const RoleVo role = CardTables::GetRole(1)->CreateNew(40, std::nullopt, std::nullopt);
    EXPECT_EQ(role.GetMaxHp(10), 40);
    EXPECT_EQ(role.GetHandCardCount(2), 4);
    EXPECT_EQ(CardTables::GetRole(1)->GetMaxHp(1), 20);
    EXPECT_THAT(errors, ElementsAre("未知的卡片id:77", "无效怪物分组:9"));
}

}  // namespace
}  // namespace duskvale
