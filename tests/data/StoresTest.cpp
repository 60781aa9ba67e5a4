#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/GameConfig.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/DataManager.h"
#include "game/data/stores/DayRewardData.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/PlayerOfRun.h"
#include "game/data/stores/SoulData.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/text/FlagText.h"
#include "game/framework/text/StringData.h"
#include "game/framework/time/FM.h"
#include "game/protocol/records/Envelopes.h"
#include "tests/framework/TestFolder.h"

namespace duskvale {
namespace {

using engine::FromJson;
using engine::Json;
using engine::ToJson;
using testing::ElementsAre;
using testing::IsEmpty;

class StoresTest : public testing::Test {
  protected:
    static constexpr int user = 12;

    void SetUp() override {
        Session::EndGame();
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind == engine::LogKind::Error || kind == engine::LogKind::Warning) complaints.push_back(text);
        });
        engine::Clock::Hold(1'700'000'000'000);
        Global::savePath = folder.path;
        // The ids have gaps: two achievements, the higher of id 10.
        GameConfig::ParseCfg(Tools::EncodeStringData(Json::parse(R"({
            "achieve": [{"id":1}, {"id":10}],
            "jiyi": [{"id":2,"jiYiGroup":1,"partNo":1,"originConfig":"1"}, {"id":10,"jiYiGroup":1,"partNo":2,"originConfig":"2"}],
            "monster": [{"id":1,"hasSoul":"1"}, {"id":5,"hasSoul":"1","bossType":1}, {"id":3,"hasSoul":"0"}],
            "monsterGroup": [],
            "fuwen": [{"id":1,"attrs":{"2":{"val":7,"cd":3,"pro":0.5}}}],
            "names": [{"id":1,"name":"Moon","type":1}, {"id":2,"name":"fox","type":2}],
            "mallLv": [{"lv":4,"rewards":[{"type":1,"id":15,"num":9}]}],
            "taskConfig": {"activeTask":[{"id":1,"targetValue":50},{"id":2,"targetValue":100}]}
        })"),
                                                     false));
        Login();
    }
    void TearDown() override {
        Session::EndGame();
        engine::Log::SetReceiver(nullptr);
        engine::Clock::Reset();
    }

    void Login(int userId = user) {
        PlayerPrefsTools::ResetNowUser(userId);
        DataManager::LoadLocalData();
    }
    // As if the program had ended and begun again.
    void Restart() {
        Session::EndPlayer();
        Login();
    }

    template <class Event>
    void Listen() {
        EM::Add<Event>({}, [this] { events.push_back(Event::Name); });
    }
    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }

    TestFolder folder;
    std::vector<std::string> events;
    std::vector<std::string> complaints;
};

template <class T>
T Parse(const char* text) {
    return FromJson<T>(Json::parse(text));
}

std::string Characters(std::initializer_list<int> indices) {
    StringData text;
    for (int index : indices) text.Append(index, 6);
    return text.ToString();
}

TEST_F(StoresTest, FlagTextsHoldTheLowestBitFirst) {
    EXPECT_EQ(FlagText::Write({1, 0, 1, 1, 0, 0, 0, 1}), Characters({13, 2}));
    EXPECT_EQ(FlagText::Write({0, 3, 1, 2}, 2), Characters({28, 2}));
    EXPECT_THAT(FlagText::Read(Characters({28, 2}), 2), ElementsAre(0, 3, 1, 2, 0, 0));
    EXPECT_THAT(FlagText::Read(""), IsEmpty());
    EXPECT_ANY_THROW(FlagText::Read("\x01"));
}

TEST_F(StoresTest, VersionsFollowTheRuleOfEachBlock) {
    const auto versions = [] { return ToJson(DataManager::LocalVersions()).dump(); };
    EXPECT_EQ(versions(),
              R"({"userId":0,"userInfoVersion":0,"cardInfoVersion":0,"chapterInfoVersion":0,"gameGoodsVersion":0,)"
              R"("achieveVersion":0,"monsterVersion":0,"jyPartVersion":0,"roleInfoVersion":0,"fuWenVersion":0,)"
              R"("collectVersion":0,"cardSetVersion":0})");
    const auto writeWhole = [](int version) {
        UserInfoData::Update(std::make_shared<UserInfoData>(), version);
        UserCardsData::UpdateAll({}, version);
        ChapterData::UpdateAll({}, version);
        UserGoodsData::UpdateAll({}, version);
        AchieveData::Update("", version);
        UserMonsterData::UpdateAll("", version);
        UserJiYiPartData::UpdateAll("", version);
        UserRoleData::Reset({}, version);
        UserFuWenData::UpdateAll({}, version);
        UserCollectInfo::UpdateAll("", version);
        CardSetData::UpdateAll({}, version);
    };
    writeWhole(8);
    writeWhole(5);
    // Changes with an older number: some blocks keep theirs.
    UserCardsData::Update({}, 3);
    ChapterData::UpdateData({}, 3);
    UserGoodsData::GoodsChange({}, 3);
    AchieveData::AchieveComplete({}, 3);
    UserMonsterData::Update({}, 3);
    UserJiYiPartData::Update({}, 3);
    UserRoleData::Update({}, 3);
    UserFuWenData::Update({}, {}, 3);
    UserCollectInfo::Update({1}, 3);
    CardSetData::Update({}, 3);
    EXPECT_EQ(versions(),
              R"({"userId":0,"userInfoVersion":5,"cardInfoVersion":5,"chapterInfoVersion":5,"gameGoodsVersion":3,)"
              R"("achieveVersion":5,"monsterVersion":3,"jyPartVersion":3,"roleInfoVersion":3,"fuWenVersion":3,)"
              R"("collectVersion":3,"cardSetVersion":5})");
}

TEST_F(StoresTest, WhoHasWonEveryNodeMayStillPlay) {
    UserInfoData::Update(Parse<std::shared_ptr<UserInfoData>>(R"({"nickName":"1_2"})"), 1);
    UserRoleData::Reset(Parse<std::vector<UserRoleDataVo>>(R"([{"roleId":1,"lv":4}])"), 1);
    CardSetData::UpdateAll(Parse<std::vector<CardSetNode>>(R"([{"id":1,"isUsing":1}])"), 1);
    ChapterData::UpdateAll({}, 1);
    EXPECT_FALSE(DataManager::IsPlayable());
    // No node is left to open.
    ChapterData::UpdateAll(Parse<std::vector<ChapterData::Chapter>>(R"([{"i":1,"um":2,"un":0},{"i":2,"um":2,"un":0}])"),
                           1);
    EXPECT_TRUE(DataManager::IsPlayable());
}

TEST_F(StoresTest, EveryStoreComesBackAfterARestart) {
    UserInfoData::Update(Parse<std::shared_ptr<UserInfoData>>(R"({"nickName":"1_2","mallLv":4})"), 1);
    UserCardsData::UpdateAll({{9, 1}, {2, 3}}, 2);
    UserGoodsData::UpdateAll({{15, 100}}, 3);
    UserRoleData::Reset(Parse<std::vector<UserRoleDataVo>>(R"([{"roleId":1,"lv":4,"ss":2}])"), 4);
    UserFuWenData::UpdateAll(
        Parse<std::vector<UserRuneVo>>(R"([{"id":70,"roleId":1,"index":2,"type":1,"quality":2,"property":{"4":10}}])"),
        5);
    ChapterData::UpdateAll(
        Parse<std::vector<ChapterData::Chapter>>(R"([{"i":1,"um":1,"un":2,"sp":[40],"nodes":[{"nodeNo":1}]}])"), 6);
    ChapterData::Instance->SetChapterDifficulty(1, 1);
    AchieveData::Update(FlagText::Write({0, 1}), 7);
    UserCollectInfo::Update({25, 3}, 8);
    UserJiYiPartData::Update({2}, 9);
    UserMonsterData::Update({{5, 3}, {1, 1}}, 10);
    CardSetData::UpdateAll(Parse<std::vector<CardSetNode>>(R"([{"id":3,"setName":"A","cardId":[12,5],"isUsing":1}])"),
                           11);
    DayRewardData::UpdateWeekTask(Parse<std::vector<TaskStatusVo>>(R"([{"taskId":1,"completeValue":5}])"));
    MallData::UpdateMallGoods(Parse<std::vector<MallGoodVo>>(R"([{"id":1,"items":[{"type":6,"id":2,"isPre":1}]}])"),
                              12);
    SoulData::Update({{SoulData::Boss, {RewardItemVo{}}}});
    EXPECT_TRUE(UserLocalData::CheckNewTag("ZhongDu"));
    UserLocalData::AddCrystalFormulaGains(3);

    const auto everything = [] {
        Json all = Json::array();
        const auto add = [&all](const auto& store) { all.push_back(ToJson(*store)); };
        add(UserInfoData::Instance), add(UserCardsData::Instance), add(UserGoodsData::Instance);
        add(UserRoleData::Instance), add(UserFuWenData::Instance), add(ChapterData::Instance);
        add(AchieveData::Instance), add(UserCollectInfo::Instance), add(UserJiYiPartData::Instance);
        add(UserMonsterData::Instance), add(CardSetData::Instance), add(DayRewardData::Instance);
        add(MallData::Instance), add(SoulData::Instance), add(UserLocalData::Instance);
        return all.dump(1);
    };
    const std::string before = everything();
    Restart();
    EXPECT_EQ(everything(), before);

    // What is worked out from the saved data is there too.
    EXPECT_EQ(UserInfoData::Instance->names, (std::array<int, 2>{1, 2}));
    EXPECT_THAT(UserFuWenData::GetRoleRunes(1), ElementsAre(0, 0, 70));
    EXPECT_EQ(UserFuWenData::GetRuneData(70)->property.at(FuWenData::FuWenProperty::Hp2), 10);
    EXPECT_TRUE(MallData::Instance->mallGoods[1].items.at(0).isPre);
    EXPECT_EQ(UserMonsterData::BossCount, 1);
    EXPECT_EQ(UserMonsterData::NormalCount, 1);
    EXPECT_EQ(UserJiYiPartData::NowCount(), 1);
    EXPECT_FALSE(UserLocalData::CheckNewTag("ZhongDu"));
    EXPECT_TRUE(UserLocalData::CheckCrystalFormulaGains(3)) << "nobody else knows of it";
    EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(StoresTest, ADamagedSaveStartsEmptyAndIsAskedForWhole) {
    UserGoodsData::UpdateAll({{15, 100}}, 3);
    UserCardsData::UpdateAll({{1, 1}}, 3);
    PlayerPrefsTools::TrySaveAll();
    int damaged = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder.path + std::to_string(user))) {
        std::string text;
        std::ifstream(file.path()) >> text;
        std::ofstream(file.path()) << text.substr(0, text.size() / 2);
        ++damaged;
    }
    EXPECT_EQ(damaged, 15);
    Session::EndPlayer();
    Login();
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 0);
    EXPECT_EQ(ToJson(DataManager::LocalVersions()), ToJson(SaveDataVersion()));
    EXPECT_EQ(complaints.size(), 15u);
    UserGoodsData::UpdateAll({{15, 100}}, 4);
    Restart();
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 100);
}

TEST_F(StoresTest, NothingOfOneUserReachesAnother) {
    UserGoodsData::UpdateAll({{15, 100}}, 3);
    const std::shared_ptr<UserGoodsData> old = UserGoodsData::Instance;
    Login(13);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 0);
    old->Save();
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 0);
    Login(13);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 0);
    Login(user);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 100);
}

TEST_F(StoresTest, QueriesAnswerBeforeLoginAndABlockMayComeFirst) {
    Session::EndPlayer();
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 0);
    EXPECT_EQ(UserCardsData::GetUserCardLv(1), 0);
    EXPECT_EQ(UserRoleData::GetUserRoleData(1), nullptr);
    EXPECT_EQ(CardSetData::GetNowUse(), nullptr);
    EXPECT_EQ(UserMonsterData::GetSoul(1), 0);
    EXPECT_FALSE(AchieveData::AchieveStat(1));
    UserGoodsData::UpdateAll({{15, 4}}, 1);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(15), 4);
}

TEST_F(StoresTest, CardLevelsOnlyRiseAndNewCardsAreAnnounced) {
    UserCardsData::UpdateAll({{7, 3}, {8, 0}}, 5);
    Listen<CardLevelsChanged>();
    std::vector<int> unlocked;
    EM::Add<CardsUnlocked>({}, [&](const CardsUnlocked& event) {
        events.push_back(event.Name);
        unlocked = event.ids;
    });
    UserCardsData::Update({{7, 2}}, 6);
    EXPECT_EQ(UserCardsData::GetUserCardLv(7), 3);
    EXPECT_THAT(TakeEvents(), ElementsAre("cardStateChange"));
    EXPECT_THAT(UserCardsData::GetAllUserCardIds(), ElementsAre(7));

    UserCardsData::Update({{5}, {6, 1}, {7, 4}}, 7);
    EXPECT_THAT(complaints, ElementsAre("数据长度不正确"));
    EXPECT_THAT(TakeEvents(), ElementsAre("cardStateChange", "cardUnlock"));
    EXPECT_THAT(unlocked, ElementsAre(6));
    EXPECT_THAT(UserCardsData::GetAllUserCardIds(), ElementsAre(7, 6));
}

TEST_F(StoresTest, GoodsChangesAreNewTotals) {
    UserGoodsData::UpdateAll({{3, 25}, {4, 1}}, 1);
    UserGoodsData::GoodsChange({{3, 10}}, 2);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(3), 10);
    EXPECT_EQ(UserGoodsData::GetGoodsNum(4), 1);
}

TEST_F(StoresTest, RunesAreRemovedBeforeNewOnesCome) {
    const auto runes = Parse<std::vector<UserRuneVo>>(
        R"([{"id":5,"roleId":1,"index":0,"type":1,"quality":2},{"id":6,"roleId":1,"index":3},{"id":7,"type":9}])");
    UserFuWenData::UpdateAll(runes, 1);
    EXPECT_THAT(UserFuWenData::GetRoleRunes(1), ElementsAre(5, 0, 0)) << "no role has a fourth slot";
    const auto old = UserFuWenData::GetRuneData(5);
    UserFuWenData::Update(Parse<std::vector<UserRuneVo>>(R"([{"id":5,"type":1,"star":3}])"), {5, 99}, 2);
    EXPECT_EQ(UserFuWenData::GetRuneData(5)->star, 3);
    EXPECT_EQ(old->star, 0) << "who holds a record keeps it";
    EXPECT_THAT(UserFuWenData::GetRoleRunes(1), IsEmpty());
    EXPECT_EQ(UserFuWenData::Count(), 3);
    EXPECT_EQ(UserFuWenData::Count([](const FuWenData& rune) { return rune.star == 3; }), 1);

    EXPECT_EQ(old->Value()->val, 7);
    EXPECT_EQ(UserFuWenData::GetRuneData(5)->Value()->val, 0) << "no numbers at this quality";
    EXPECT_EQ(UserFuWenData::GetRuneData(7)->Value(), nullptr);
    using Property = FuWenData::FuWenProperty;
    EXPECT_EQ(FuWenData::GetPropertyValue(Property::Hp2, 10), "+10%");
    EXPECT_EQ(FuWenData::GetPropertyValue(Property::HandCard, 1), "+1");
    EXPECT_EQ(FuWenData::GetPropertyName(static_cast<Property>(7)), "未知属性");
}

TEST_F(StoresTest, ChapterChangesMergeNodesAndKeepLocalChoices) {
    using Chapters = std::vector<ChapterData::Chapter>;
    ChapterData::UpdateAll(Parse<Chapters>(R"([{"i":2,"un":3,"nodes":[{"nodeNo":1},{"nodeNo":2},{"nodeNo":3}]}])"), 9);
    ChapterData& store = *ChapterData::Instance;
    store.GetUserChapterNode(2, 3, 0)->cardSet = 4;
    ChapterData::UpdateData(
        Parse<Chapters>(
            R"([{"i":2,"un":5,"um":1,"nodes":[{"nodeNo":3,"rewardState":1},null]},{"i":4,"un":1,"sp":[9,8,7],"sa":[3,2]}])"),
        4);
    EXPECT_EQ(store.version, 9);
    EXPECT_EQ(store.GetUserChapter(2)->nodes.size(), 3u);
    EXPECT_EQ(store.GetUserChapterNode(2, 3, 0)->rewardState, 1);
    EXPECT_EQ(store.GetUserChapterNode(2, 3, 0)->cardSet, 4);

    using Mode = LevelDifficultyMode;
    EXPECT_TRUE(store.ChapterNodeLockState(2, 99, Mode::Normal));
    EXPECT_TRUE(store.ChapterNodeLockState(2, 5, Mode::Nightmare));
    EXPECT_FALSE(store.ChapterNodeLockState(2, 6, Mode::Nightmare));
    EXPECT_FALSE(store.ChapterNodeLockState(2, 1, Mode::Hell));
    EXPECT_EQ(store.GetEndlessStat(4, 3), std::pair(7, 0));
    EXPECT_EQ(store.GetEndlessStat(4, 0), std::pair(0, 0));

    const auto added = store.GetUserChapterNode(7, 1, 2);
    EXPECT_EQ(store.GetUserChapterNode(7, 1, 2), added);
    EXPECT_EQ(store.GetLastChapter(), 4) << "chapter 7 has no open node";
    store.SetLastChapter(2);
    EXPECT_EQ(store.GetLastChapter(), 2);
}

TEST_F(StoresTest, MarksReachToTheHighestId) {
    std::vector<int> tips;
    EM::Add<AchievementCompleted>({}, [&](const AchievementCompleted& event) { tips.push_back(event.id); });
    std::vector<int> all(12, 1);
    AchieveData::Update(FlagText::Write(all), 1);
    EXPECT_TRUE(AchieveData::AchieveStat(10));
    EXPECT_FALSE(AchieveData::AchieveStat(11)) << "padding is no achievement";
    EXPECT_EQ(AchieveData::GetCompleteCount(), 11);
    AchieveData::Update(FlagText::Write({0, 1}), 1);
    AchieveData::AchieveComplete({1, 10, 4, 12, -1, 2000000000}, 1);
    EXPECT_THAT(tips, ElementsAre(10, 4, 12));

    UserJiYiPartData::UpdateAll(FlagText::Write(all), 1);
    EXPECT_EQ(UserJiYiPartData::NowCount(), 11);
    UserJiYiPartData::Update({4, 15}, 1);
    EXPECT_EQ(UserJiYiPartData::NowCount(), 12);
    EXPECT_TRUE(UserJiYiPartData::CheckState(15));

    UserCollectInfo::UpdateAll(Characters({1, 0, 0}), 4);
    UserCollectInfo::Update({}, 9);
    EXPECT_EQ(UserCollectInfo::Instance->version, 4) << "no change, no version";
    UserCollectInfo::Update({25, 3}, 5);
    EXPECT_TRUE(UserCollectInfo::CheckState(0) && UserCollectInfo::CheckState(3) && UserCollectInfo::CheckState(25));
    EXPECT_FALSE(UserCollectInfo::CheckState(26));
}

TEST_F(StoresTest, ARunKnowsWhatItsPlayerOwns) {
    UserCardsData::UpdateAll({{7, 3}, {8, 0}}, 1);
    UserRoleData::Reset(Parse<std::vector<UserRoleDataVo>>(R"([{"roleId":2,"lv":4}])"), 1);
    UserJiYiPartData::Update({2, 15}, 1);
    UserMonsterData::Update({{1, 1}, {5, 2}}, 1);
    const PlayerFacts player = WithPlayer({}).player;
    EXPECT_THAT(player.cardLevels, ElementsAre(std::pair(7, 3)));
    EXPECT_THAT(player.roleLevels, ElementsAre(std::pair(2, 4)));
    EXPECT_THAT(player.fragments, ElementsAre(2, 15));
    EXPECT_THAT(player.souls, ElementsAre(1));
    EXPECT_THAT(player.monsters, ElementsAre(5));

    GameStartResult match;
    match.gameMode = GameMode::PvP;
    match.player.cardLevels = {{7, 2}};
    EXPECT_THAT(WithPlayer(match).player.cardLevels, ElementsAre(std::pair(7, 2))) << "it may be an old one";
}

TEST_F(StoresTest, CollectedSoulsStayAndAreCountedByKind) {
    UserMonsterData::UpdateAll(FlagText::Write({0, 3, 1, 2, 0, 1}, 2), 1);
    EXPECT_EQ(UserMonsterData::GetSoul(5), 1);
    EXPECT_FALSE(UserMonsterData::CheckUnlock(5));
    UserMonsterData::Update({{1, 0}, {3}, {9, 2}}, 2);
    EXPECT_EQ(UserMonsterData::GetSoul(1), 1);
    EXPECT_FALSE(UserMonsterData::CheckUnlock(1));
    EXPECT_TRUE(UserMonsterData::CheckUnlock(9));
    EXPECT_FALSE(UserMonsterData::CheckUnlock(10));
    EXPECT_EQ(UserMonsterData::BossCount, 1);
    EXPECT_EQ(UserMonsterData::NormalCount, 1) << "monster 2 is in no table";

    UserMonsterData::AddSoul(5);
    UserMonsterData::AddSoul(3);
    EXPECT_EQ(UserMonsterData::BossCount, 2);
    EXPECT_EQ(UserMonsterData::GetSoul(3), 0) << "it has no soul";
    UserMonsterData::ResetSoulCount();
    EXPECT_EQ(UserMonsterData::BossCount, 1);
}

TEST_F(StoresTest, OneDeckIsInUse) {
    CardSetData::UpdateAll(Parse<std::vector<CardSetNode>>(
                               R"([{"id":3,"setName":"A","cardId":[1,12],"isUsing":1},{"id":1,"cardId":[11,2]}])"),
                           1);
    EXPECT_EQ(CardSetData::GetNowUse()->id, 3);
    CardSetData::Deck told;
    EM::Add<CardSetSelected>({}, [&](const CardSetSelected& event) { told = event.deck; });
    CardSetData::ChangeCardSet(1);
    EXPECT_EQ(CardSetData::GetNowUse()->id, 1);
    EXPECT_EQ(told, CardSetData::GetCardSet(1));
    EXPECT_EQ(CardSetData::GetCardSet(3)->isUsing, 0);
    CardSetData::ChangeCardSet(8);
    EXPECT_EQ(told, nullptr);
    EXPECT_EQ(CardSetData::GetNowUse()->id, 1) << "the smallest id";

    CardSetNode first = *CardSetData::GetCardSet(3);
    CardSetNode second = first;
    second.cardId = {11, 2};
    EXPECT_EQ(first.ToString(), second.ToString());
    EXPECT_FALSE(first.HasSameContent(second));
}

TEST_F(StoresTest, TasksAndTheSupplyPassKnowWhatCanBeTaken) {
    Listen<DayRewardsChanged>();
    const auto day = [](const char* tasks) { DayRewardData::UpdateDayTask(Parse<std::vector<TaskStatusVo>>(tasks)); };
    const DayRewardData& store = *DayRewardData::ins;
    EXPECT_FALSE(store.HasDayTaskRewards());
    day(R"([{"taskId":1,"completeValue":4,"targetValue":5},{"taskId":2,"completeValue":5,"targetValue":5}])");
    EXPECT_TRUE(store.HasDayTaskRewards());
    day(R"([{"taskId":2,"completeValue":5,"targetValue":5,"status":true}])");
    EXPECT_FALSE(store.HasDayTaskRewards());
    EXPECT_EQ(store.GetTaskCount(TaskType::Day), 2);
    EXPECT_EQ(store.GetTaskCount(static_cast<TaskType>(4)), 0);
    EXPECT_EQ(TakeEvents().size(), 2u);

    struct Case {
        int point, taken, better, betterTaken;
        bool expected;
    };
    for (const Case& c : {Case{100, 100, 1, 50, true},
                          {100, 100, 0, 50, false},
                          {100, 50, 0, 0, true},
                          {49, 0, 1, 0, false},
                          {100, 100, 1, 100, false}}) {
        DayRewardData::UpdateSupplyReward({0, c.point, c.taken, c.better, c.betterTaken});
        EXPECT_EQ(store.HasSupplyRewards(), c.expected) << c.point << " " << c.taken << " " << c.betterTaken;
        EXPECT_EQ(store.GetSupplyRewardLockStatus(), c.better == 0);
    }
}

TEST_F(StoresTest, TheFreeGiftFollowsTheShopLevel) {
    const auto offers = Parse<std::vector<MallGoodVo>>(
        R"([{"id":1,"deliveryType":4,"items":[{"num":1}]},{"id":2,"deliveryType":1,"items":[{"num":1}]}])");
    MallData::UpdateMallGoods(offers, 1);
    EXPECT_EQ(MallData::ins->mallGoods[1].items.at(0).num, 1) << "no such level";
    UserInfoData::Instance->mallLv = 4;
    MallData::UpdateMallGoods({offers[0]}, 2);
    EXPECT_EQ(MallData::ins->mallGoods[1].items.at(0).num, 9);
    EXPECT_EQ(MallData::ins->mallGoods.size(), 1u);
}

TEST_F(StoresTest, NicknamesAreTwoNameParts) {
    for (const auto& [stored, shown] : std::map<std::string, std::string>{
             {"1_2", "Moonfox"}, {"2_1_9", "foxMoon"}, {"", ""}, {"7", ""}, {"1_x", ""}}) {
        EXPECT_EQ(UserInfoData::GetName(stored), shown) << stored;
    }
    UserInfoData::Update(Parse<std::shared_ptr<UserInfoData>>(R"({"nickName":"12_40"})"), 1);
    EXPECT_EQ(UserInfoData::Instance->names, (std::array<int, 2>{12, 40}));
    UserInfoData::Update(Parse<std::shared_ptr<UserInfoData>>("{}"), 1);
    EXPECT_EQ(UserInfoData::Instance->nickName, "") << "what the server leaves out is gone";
}

TEST_F(StoresTest, AdvertisementsAreCountedByDay) {
    UserLocalData::SaveAdTimeData(AdType::ZuanShi);
    engine::Clock::Advance(1000);
    UserLocalData::SaveAdTimeData(AdType::ZuanShi);
    EXPECT_EQ(UserLocalData::ins->lastAdTimeZuanShi, 1'700'000'001'000);
    EXPECT_EQ(UserLocalData::ins->adDayData.GetData("ZuanShi"), 2);
    engine::Clock::Advance(24 * 3600 * 1000);
    EXPECT_EQ(UserLocalData::ins->adDayData.GetData("ZuanShi"), 0);
    EXPECT_THROW(UserLocalData::SaveAdTimeData(static_cast<AdType>(2)), std::invalid_argument);
}

TEST_F(StoresTest, DatesTravelAsLists) {
    const auto read = [](const char* text) { return Parse<HunHuoDataVo>(text).lastTime; };
    EXPECT_EQ(read(R"({"lastTime":[2024,5,1]})"), (DateTime{2024, 5, 1}));
    EXPECT_EQ(read(R"({"lastTime":[2024,5,1,13,7,9,99]})"), (DateTime{2024, 5, 1, 13, 7, 9}));
    EXPECT_EQ(read(R"({"lastTime":[]})"), DateTime());
    EXPECT_EQ(read(R"({"lastTime":null})"), DateTime());
    EXPECT_EQ(ToJson(HunHuoDataVo{.lastTime = {2024, 5, 1, 13}}).at("lastTime").dump(), "[2024,5,1,13,0,0]");
}

}  // namespace
}  // namespace duskvale
