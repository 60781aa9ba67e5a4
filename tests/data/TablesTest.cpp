#include "game/data/config/CfgManager.h"
#include "game/data/config/Cfgm.h"
#include "game/data/config/CollectionCfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/GuideVo.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/framework/base/Session.h"
#include "tests/data/Bundle.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using TablesTest = BundleTest;

std::vector<int> Ids(const std::vector<const JiYiPartCfg*>& parts) {
    std::vector<int> ids;
    for (const JiYiPartCfg* part : parts) ids.push_back(part->id);
    return ids;
}

TEST_F(TablesTest, NicknamesAreMadeOfParts) {
    Load(R"({"names": [{"name": "A"}, {"name": "B"}, {"name": "C"}, {"name": "D"}]})");
    EXPECT_EQ(CfgManager::GetName(std::vector<int>{3, 5}), "CA");
    const std::pair<const char*, const char*> stored[] = {{"0_2", "B"}, {"Bob", "Bob"}, {"x_y", ""},  {"1_y", ""},
                                                          {"1_", ""},   {"", ""},       {"4_1", "DA"}};
    for (const auto& [text, name] : stored) EXPECT_EQ(CfgManager::GetName(std::string(text)), name) << text;
    Session::EndGame();
    Load(R"({"names": []})");
    EXPECT_EQ(CfgManager::GetName(std::vector<int>{1, 2}), "") << "no parts, no name";
}

TEST_F(TablesTest, RuneTextsShowTheirNumbers) {
    Load(R"({"fuwen": [{"id": 1, "remark": "rune", "attrs": {"2": {"val": 4, "cd": 3, "pro": 0.125},
             "3": {"pro": 0.135}}}]})");
    Text("zh_cn", "rune:{pro} {val}/{cd}");
    LangTools::SetLanguage("zh_cn");
    const RuneCfg& rune = *CfgManager::GetFuWenCfg(1);
    EXPECT_EQ(rune.GetRemark(2, "00FF00"),
              "<color=#00FF00>12%</color> <color=#00FF00>4</color>/<color=#00FF00>3</color>");
    EXPECT_THAT(rune.GetRemark(3, "0"), testing::HasSubstr(">14%<"));
    EXPECT_EQ(rune.GetRemark(), " x/x");
}

TEST_F(TablesTest, AChapterKnowsTheCardsThatItUnlocks) {
    Load(R"({"chapterCfg": [{"chapterId": 1, "nodes": [
        {"lvArray": [[{"unlockCards": [{"cardId": 9}, {"cardId": 4, "exclusive": 1}]}], [{"unlockCards": [{"cardId": 9}]}]]},
        {"lvArray": [[{"unlockCards": [{"cardId": 7}, {"cardId": 4}]}]]}]}]})");
    const ChapterInfoCfg& chapter = *ChapterCfgManager::GetChapterInfo(1);
    EXPECT_THAT(chapter.PubUnlockCard(), ElementsAre(9, 4, 7));
    EXPECT_THAT(chapter.nodes[1].UnlockCard(), ElementsAre(7, 4));
    EXPECT_THAT(chapter.nodes[0].lvArray[0][0]->UnlockCard(false), ElementsAre(9));
}

TEST_F(TablesTest, BoardsAreMadeOfPlansAndPlacedCards) {
    Load(R"({"plan": [{"id": 7, "planType": 2, "nodes": [{"cardId": 17, "score": 3}]}],
             "mapCardCfg": [{"id": 5, "fixedNode": [{"dataId": 4, "posType": 1, "posConfig": "1,3"}], "randomPlans": [
                 {"dataType": 11, "dataId": 99, "score": 1}, {"dataType": 0, "dataId": 2, "dataLv": 3, "score": 4},
                 {"dataType": 11, "dataId": 7, "max": 2, "score": 5}, {"dataType": 12, "score": 1}]}],
             "chapterCfg": [{"chapterId": 1, "nodes": [{"lvArray": [[{"initMonster": "3:1,,4:2,5", "mapCardCfg": 5}]]}]}]})");
    const LvConfigVo level = ChapterCfgManager::GetLvCfg(1, 1, LevelDifficultyMode::Normal, 9)->GetLvConfig();
    ASSERT_EQ(level.monsterCountCfg.size(), 3u);
    EXPECT_EQ(level.monsterCountCfg[1].key, 4);
    EXPECT_EQ(level.monsterCountCfg[1].score, 2);
    EXPECT_EQ(level.monsterCountCfg[2].score, 1);
    EXPECT_THAT(level.mustNodes.at(0).pos, ElementsAre(1, 3));
    ASSERT_EQ(level.monsterNodes.size(), 1u);
    EXPECT_EQ(level.monsterNodes[0].cardLv, 3);
    ASSERT_EQ(level.cardNodes.size(), 2u) << "the entry of the missing plan is left out";
    EXPECT_EQ(level.cardNodes[0].nodes.at(0).type, RandomNode::Card);
    EXPECT_EQ(level.cardNodes[1].type, RandomNode::DeckCard);
    EXPECT_THAT(errors, ElementsAre("未找到刷新计划:99"));
    EXPECT_EQ(LvConfigVo::ParseMonsterCount(",,").at(0).key, 7);
    EXPECT_EQ(LvConfigVo::ParseMonsterCount("x,2:y").at(0).key, 7);
}

TEST_F(TablesTest, StoresFillTheirGaps) {
    Load(R"({"plan": [{"id": 7, "planType": 0, "nodes": []}], "mapStoreCfg": [
        {"id": 1, "nodes": [{"siteIndex": 0, "dataType": 1, "dataId": 10}, {"siteIndex": 2, "dataType": 1, "dataId": 12}]},
        {"id": 2, "nodes": [{"siteIndex": 1, "dataType": 1, "dataId": 11}, {"siteIndex": -1, "dataType": 1},
                            {"siteIndex": 1, "dataType": 11, "dataId": 7}]}]})");
    const auto offers = [](int store) {
        std::vector<int> cards;
        for (int site = 0; site < 3; ++site) {
            for (const RandomNode& node : CfgManager::GetMapStoreCfg(store)->ToStoreVo().GetSiteNodes(site)) {
                cards.push_back(node.cardId);
            }
        }
        return cards;
    };
    EXPECT_THAT(offers(1), ElementsAre(10, 10, 12));
    EXPECT_THAT(offers(2), ElementsAre(11, 11, 11));
    EXPECT_THAT(offers(99), ElementsAre(10, 10, 12));
}

TEST_F(TablesTest, UnknownPlacesOfTheMapAreNothing) {
    Load(R"({"chapterCfg": [{"chapterId": 2, "nodes": [{"res": "boar", "lvArray": [[{"lv": 1}, {"lv": 2}], []]}],
                             "endless": [{"lvNo": 1}]},
                            {"chapterId": 1, "bg": "woods"}]})");
    using Manager = ChapterCfgManager;
    const auto normal = LevelDifficultyMode::Normal;
    EXPECT_EQ(Manager::GetLvCfg(2, 1, normal, 2)->lv, 2);
    EXPECT_EQ(Manager::GetLvCfg(2, 1, normal, 3)->lv, 2);
    EXPECT_EQ(Manager::GetLvCfg(2, 1, normal, 0), nullptr);
    EXPECT_EQ(Manager::GetLvCfg(2, 1, LevelDifficultyMode::Nightmare, 1), nullptr);
    EXPECT_EQ(Manager::GetLvCfg(2, 1, LevelDifficultyMode::Hell, 1), nullptr);
    EXPECT_EQ(Manager::GetChapterNode(2, 0), nullptr);
    EXPECT_EQ(Manager::GetChapterNode(2, 2), nullptr);
    EXPECT_EQ(Manager::GetEndlessCfg(1, 1), nullptr);
    EXPECT_EQ(Manager::GetEndlessCfg(2, 1)->lvNo, 1);
    EXPECT_EQ(Manager::GetChapterInfo(-2), nullptr);
    EXPECT_EQ(Manager::AllChapter().at(0)->chapterId, 1);
    const ChapterNodeVo& node = *Manager::GetChapterNode(2, 1);
    EXPECT_EQ(node.GetIconRes(LevelDifficultyMode::Nightmare), "gk_boar_H");
    EXPECT_EQ(node.GetIconRes(LevelDifficultyMode::Hell), "gk_boar");
    EXPECT_EQ(node.GetIconRes(LevelDifficultyMode::Nightmare, true), "gk_boar_H_L");

    EXPECT_EQ(Manager::GetChapterInfo(-1)->bg, "woods");
    const LvConfigVo boss = Manager::GetLvCfg(-1, 1, normal, 6)->GetLvConfig();
    EXPECT_TRUE(boss.isBossLv && boss.autoPass);
    EXPECT_EQ(boss.mustNodes.at(1).dataId, 64);
    EXPECT_EQ(boss.monsterCountCfg.at(0).key, 4);
}

TEST_F(TablesTest, GoodsAreFoundByTypeAndGraded) {
    Load(R"({"goods": [{"id": 3, "goodsType": 3, "subType": 0}, {"id": 4, "goodsType": 3, "subType": 0},
                       {"id": 5, "goodsType": 9, "subType": 8}, {"id": 6, "goodsType": 9, "subType": 9},
                       {"id": 7, "goodsType": 1, "subType": 1}],
             "card": [{"id": 8, "evaluate": 350}, {"id": 9, "evaluate": 80}]})");
    EXPECT_EQ(GoodsManager::RoleExp(), 3);
    EXPECT_EQ(GoodsManager::Food(), 0);
    EXPECT_THAT(GoodsManager::GetAllByType(GoodsType::Avatar), IsEmpty());
    const int grades[][2] = {{3, 2}, {5, 3}, {6, 1}, {7, 1}, {99, 0}};
    for (const auto& [id, grade] : grades) EXPECT_EQ(GoodsManager::GetGoodsLv(id), grade) << id;
}

TEST_F(TablesTest, MemoryFragmentsAreFoundByTheirOrigin) {
    Load(R"({"jiyi": [{"id": 1, "jiYiGroup": 1, "partNo": 2, "sourceType": 1, "originConfig": "5,x,7"},
                      {"id": 21, "jiYiGroup": 1, "partNo": 1, "sourceType": 3, "originConfig": "2_3", "grid": 99},
                      {"id": 3, "jiYiGroup": 1, "partNo": 1, "sourceType": 3, "originConfig": "2"},
                      {"id": 4, "jiYiGroup": 2, "partNo": 1, "sourceType": 2, "originConfig": "1_2_3"}]})");
    EXPECT_EQ(JiYiCfgManager::GetMonsterPart(7)->id, 1);
    EXPECT_EQ(JiYiCfgManager::GetMonsterPart(6), nullptr);
    EXPECT_THAT(Ids(JiYiCfgManager::GetStorePart(2, 3, 4)), ElementsAre(21));
    EXPECT_THAT(Ids(JiYiCfgManager::GetStorePart(2, 1, 1)), ElementsAre(3));
    EXPECT_THAT(Ids(JiYiCfgManager::GetStorePart(1, 1, 1)), IsEmpty());
    EXPECT_THAT(Ids(JiYiCfgManager::GetAllByGroup(1)), ElementsAre(21, 1));
    EXPECT_THAT(Ids(JiYiCfgManager::GetParts(1, 2)), ElementsAre(4));
    EXPECT_EQ(JiYiCfgManager::GetPart(1, 2, 3)->id, 4);
    EXPECT_EQ(JiYiCfgManager::GetCfg(21)->grid, 15);
    EXPECT_THAT(errors, ElementsAre("碎片3序号重复"));
}

TEST_F(TablesTest, UpgradesCostNothingBelowTheFirstStepAndEndAfterTheLast) {
    Load(R"({"roleUpgrade": {"1": [{"10": 5}, {"10": 9}]}, "cardUpgrade": {"7": [{"2": 1}]}, "fuWenUpgrade": {}})");
    using Manager = UpgradeCostManager;
    EXPECT_EQ(*Manager::GetRoleUpgradeCost(1, 1)->Get(10), 5);
    EXPECT_TRUE(Manager::GetRoleUpgradeCost(1, 0)->empty());
    EXPECT_EQ(Manager::GetRoleUpgradeCost(1, 3), nullptr);
    EXPECT_EQ(*Manager::GetCardUpgradeCost(7, 0)->Get(2), 1);
    EXPECT_EQ(Manager::GetCardUpgradeCost(7, 1), nullptr);
    EXPECT_EQ(Manager::GetFuWenUpgradeCost(0, 0), nullptr);
}

TEST_F(TablesTest, TasksHostsAndCollectionRewards) {
    Load(R"({"host": [{"ip": "a", "serverType": 2}],
             "taskConfig": {"weekTask": [{"id": 1, "targetType": 8, "targetValue": 300, "remark": "{num} of {num}"},
                 {"id": 2, "targetType": 3}, {"id": 3, "targetType": 8, "targetValue": 100}]},
             "shouji": [{"id": 4, "type": 2, "num": 5}, {"id": 5, "type": 2, "num": 9}]})");
    EXPECT_EQ(Cfgm::GetSocketHost().port, 8899);
    const auto steps = Cfgm::GetHuoYueCfg();
    ASSERT_EQ(steps.size(), 2u);
    EXPECT_EQ(steps[0].id, 3);
    EXPECT_EQ(steps[1].GetRemark(), "300 of 300");
    EXPECT_THAT(Cfgm::GetTaskDay(), IsEmpty());
    std::vector<int> claimed;
    const auto isClaimed = [&](int id) { return std::count(claimed.begin(), claimed.end(), id) > 0; };
    EXPECT_TRUE(CollectionCfgManager::HasNewReward(2, 5, isClaimed));
    claimed = {4};
    EXPECT_FALSE(CollectionCfgManager::HasNewReward(2, 8, isClaimed));
    EXPECT_FALSE(CollectionCfgManager::HasNewReward(1, 100, isClaimed));
}

TEST_F(TablesTest, GuidesComeFromTextsOnceTheyAreLoaded) {
    EXPECT_EQ(Cfgm::GetGuideCfg("boar1"), nullptr);
    Text("boar1", R"([{"type": 1, "text": "hello", "role": {"id": 2}}])");
    const auto* steps = Cfgm::GetGuideCfg("boar1");
    ASSERT_NE(steps, nullptr);
    EXPECT_EQ(steps->at(0).role->level, -1);
    EXPECT_EQ(steps->at(0).chapter, -1);
}

TEST_F(TablesTest, LanguagesAreChosenByCodeAndKeysShowThemselves) {
    for (const char* language : {"en_us", "zh_cn"})
        Text(language, std::string("a:1:2\n\nplain\na.b:\r\nb:first\nb:second\nname:") + language);
    EXPECT_EQ(LangTools::GetLocalString("a"), "a");
    const std::pair<const char*, const char*> codes[] = {{"EN_US", "en_us"}, {"", "zh_cn"}, {"xx", "zh_cn"}};
    for (const auto& [code, asset] : codes) {
        LangTools::SetLanguage(code);
        EXPECT_EQ(LangTools::GetLocalString("name"), asset);
    }
    const std::pair<const char*, const char*> texts[] = {
        {"a", "1:2"}, {"plain", "plain"}, {"a.b", "\r"}, {"b", "second"}, {"missing", "missing"}};
    for (const auto& [key, value] : texts) EXPECT_EQ(LangTools::GetLocalString(key), value);

    const ColorTexts pieces = {"deals ", {3, RemarkTextColor::Buff}, ColorText(-2), {"x", RemarkTextColor::White}};
    EXPECT_EQ(LangTools::TransformRemark(pieces, RemarkTextColor::Text, false),
              "deals <color=#33FF99>\u00A03\u00A0</color>-2x");
    EXPECT_EQ(LangTools::TransformRemark(pieces, RemarkTextColor::Text, true),
              "deals <color=#33FF99>\u00A0*\u00A0</color>*x");
}

}  // namespace
}  // namespace duskvale
