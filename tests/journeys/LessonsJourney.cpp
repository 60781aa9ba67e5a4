#include <gtest/gtest.h>

#include "engine/base/Json.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "game/board/effects/TalkBox.h"
#include "game/data/LangTools.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/GuideVo.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/DayRewardData.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/ui/guide/GuideAnchors.h"
#include "tests/journeys/Progress.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

// The player comes to the lobby, back from somewhere else.
void ComeBack(Game& game) {
    game.Wait(0.5);
    game.Tap("任务");
    game.WaitFor("TaskPanel");
    game.Wait(0.5);
    game.Tap("closeBtn");
}

void ChooseRole(Game& game) {
    game.Tap("newGameBtn");
    game.WaitFor("ChapterSelectWindow");
    game.Wait(1);
    game.Tap("enter");
}

void OpenDeck(Game& game) {
    game.Tap("upgradeBtn");
    game.WaitFor("CardGroupWindow");
    game.Wait(0.5);
    game.Tap("group1");
}

void ChooseFloor(Game& game) {
    WinNodes(game, 1, 3);
    game.Tap("endlessBtn");
    game.WaitFor("btnEndless");
    game.Wait(1);
    game.Tap("btnEndless");
}

RunPlayer StartEndless(Game& game) {
    ChooseFloor(game);
    game.WaitFor("RankBtn");
    game.Wait(1);
    game.Tap("挑战");
    game.WaitFor("startBtn");
    game.Wait(1.5);
    game.Tap("startBtn");
    game.WaitFor("handCardPanel");
    game.WaitUntil(TurnFlow::CanOperate, "the first turn");
    return RunPlayer(game);
}

RunPlayer StartRun(Game& game) {
    RunPlayer player(game);
    player.StartAgain(1);
    return player;
}

constexpr int darkCreature = 11;

struct Case {
    const char* key = nullptr;
    // What leads to the lesson.
    void (*enter)(Game&) = nullptr;

    friend void PrintTo(const Case& lesson, std::ostream* out) { *out << lesson.key; }
};

const Case cases[] = {
    {"normalStore", [](Game& game) { StartRun(game).PutNext(CardFactory::CreateCard(CardIds::KaPianShangDian)); }},
    {"startLevel", [](Game&) {}},
    {"qianghua",
     [](Game& game) {
         OpenDeck(game);
         game.WaitFor("CardGroupEditWindow");
         game.Wait(0.8);
         game.Tap("短剑");
     }},
    {"endlessSelectGuide", ChooseFloor},
    {"stepGuide", [](Game& game) { StartRun(game); }},
    {"cardGroup", OpenDeck},
    {"startLevel2",
     [](Game& game) {
         WinNodes(game, 1, 1);
         ComeBack(game);
     }},
    {"loginRewardGuide", [](Game&) {}},
    {"choukaGuide", [](Game&) {}},
    {"startLevel3",
     [](Game& game) {
         WinNodes(game, 1, 2);
         game.Tap("newGameBtn");
     }},
    {"upgradeRole",
     [](Game& game) {
         UserGoodsData::GoodsChange({{GoodsManager::RoleExp(), 100000}, {GoodsManager::YiJieKa(), 1000}, {21, 100}}, 0);
         ChooseRole(game);
     }},
    {"fuwenGuide",
     [](Game& game) {
         UserRuneVo rune;
         rune.id = rune.type = 1;
         UserFuWenData::Update({rune}, {}, 0);
         ChooseRole(game);
     }},
    {"cardLimit",
     [](Game& game) {
         StartRun(game).TakeCards({7, 7, 7, 7, 7, 7, 7, 7});
     }},
    {"endlessOpened",
     [](Game& game) {
         WinNodes(game, 1, 3);
         ComeBack(game);
     }},
    {"endlessBuffGuide",
     [](Game& game) { StartEndless(game).StepOnto(CardFactory::CreateCard(CardIds::WuJinNengLi)); }},
    {"endlessRewardGuide",
     [](Game& game) {
         StartEndless(game);
         game.Tap("boxBtn");
     }},
    {"shilian",
     [](Game& game) {
         WinNodes(game, 1);
         WinNodes(game, 2);
         game.Tap("shilianBtn");
         game.WaitFor("ChallengePanel");
         game.Wait(1);
         game.Tap("playButton");
         game.WaitUntil([&] { return game.Shows("roleSelect") || game.Shows("handCardPanel"); },
                        "the run or the roles");
         if (!game.Shows("roleSelect")) return;
         game.Wait(1);
         game.Tap("startBtn");
     }},
    {"soulGuide", [](Game& game) { game.Tap("gwzhBtn"); }},
    {"partGuide", [](Game& game) { game.Tap("jyspBtn"); }},
    {"darkness", [](Game& game) { StartRun(game).PutNext(CardFactory::CreateMonster(darkCreature)); }},
    {"addEquip", [](Game& game) { StartRun(game).StepOnto(CardFactory::CreateCard(CardIds::DuanJian)); }},
};

void Follow(Game& game, const std::string& key) {
    int shown = 0;
    std::vector<int> lit;
    std::vector<engine::Ref<engine::Object>> explained;
    for (const GuideVo& step : GuideManager::Lesson(key)->Vos()) {
        if (step.type != 1) continue;
        SCOPED_TRACE(key + ": " + step.text);
        game.WaitFor(LangTools::GetLocalString(step.text));
        game.Wait(1);
        game.Picture("lessons-" + key + "-" + std::to_string(++shown));
        EXPECT_TRUE(game.Shows("跳过"));
        lit.insert(lit.end(), step.focus.begin(), step.focus.end());
        for (const int id : lit) {
            const GuideAnchor anchor = GuideAnchors::Get(id);
            constexpr int aboveMask = 410;
            EXPECT_TRUE(anchor.card || (anchor.control && anchor.control->order() == aboveMask)) << id;
            if (anchor.control) explained.push_back(anchor.control);
        }
        if (step.resetLayer) lit.clear();
        EXPECT_TRUE(step.posi == 0 || GuideAnchors::Get(step.posi)) << step.posi;
        if (step.next == 0)
            game.TapAt({0, -600});
        else
            game.TapAt(GuideAnchors::Get(step.next).Place());
        game.Wait(0.5);
    }
    for (const auto& control : explained) EXPECT_TRUE(!control || control->touchable) << key << " " << control->name;
}

void SkipThis(Game& game, const std::string& key) {
    game.WaitFor("跳过");
    game.Wait(0.5);
    game.Tap("跳过");
    game.WaitFor("是否直接跳过新手引导？");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitUntilGone("GuidePanel");
    EXPECT_TRUE(GuideManager::IsComplete(key));
}

}  // namespace

class Lessons : public testing::TestWithParam<Case> {};

TEST_P(Lessons, AreFollowedToTheirEndOrSkipped) {
    for (const auto way : {Follow, SkipThis}) {
        Game game;
        const char* key = GetParam().key;
        game.WaitFor("开始游戏");
        Arrive(game, Missing(key));
        GetParam().enter(game);
        way(game, key);
        game.WaitUntil([&] { return GuideManager::IsComplete(key); }, "the end of the lesson");
        EXPECT_FALSE(game.Shows("GuidePanel"));
        EXPECT_FALSE(game.Shows("TalkBox"));
    }
}

INSTANTIATE_TEST_SUITE_P(All, Lessons, testing::ValuesIn(cases),
                         [](const auto& info) { return std::string(info.param.key); });

TEST(Lessons, ABoardWaitsUntilTheWordOnItIsRead) {
    Game game;
    game.WaitFor("开始游戏");
    Arrive(game, Missing("addEquip"));
    RunPlayer player = StartRun(game);
    player.StepOnto(CardFactory::CreateCard(CardIds::DuanJian));
    game.WaitFor("GuidePanel");
    game.Wait(0.5);
    const int step = player.Run().GetStep();
    player.Drag(RunPlayer::PutNext(CardFactory::CreateCard(CardIds::DuanJian)));
    game.Wait(0.5);
    EXPECT_EQ(player.Run().GetStep(), step);
    if (game.Shows("GuidePanel")) game.TapAt(RunPlayer::RolePlace());
    game.WaitUntilGone("GuidePanel");
    EXPECT_FALSE(game.Shows("cardBox")) << "the tap was for the lesson";
}

TEST(Lessons, OneWaitsUntilTheOtherIsRead) {
    Game game;
    game.WaitFor("开始游戏");
    Arrive(game, Missing("stepGuide") | Missing("normalStore"));
    StartRun(game).PutNext(CardFactory::CreateCard(CardIds::KaPianShangDian));
    const std::string steps = LangTools::GetLocalString("lesson.steps");
    const std::string store = LangTools::GetLocalString("lesson.store");
    std::vector<std::string> seen;
    for (int moment = 0; moment < 200; ++moment) {
        game.Wait(0.05);
        for (const std::string& word : {steps, store})
            if (game.Shows(word) && (seen.empty() || seen.back() != word)) seen.push_back(word);
        if (moment == 100) game.TapAt({0, -600});
    }
    EXPECT_EQ(seen, (std::vector{steps, store}));
}
