#include <gtest/gtest.h>

#include <algorithm>

#include "engine/net/Http.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/GroupManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/Progress.h"

using namespace duskvale;

namespace {

void OpenNewDeck(Game& game) {
    game.Tap("卡组");
    game.WaitFor("CardGroupWindow");
    game.Wait(0.5);
    game.Tap("group2");
    game.WaitFor("CardGroupEditWindow");
    game.Wait(0.8);
}

void Add(Game& game, const std::string& card) {
    game.Hold(card, 0.7);
    game.Wait(0.7);
}

}  // namespace

TEST(Decks, AreMadeNamedAndTakenIntoUse) {
    Game game;
    Arrive(game);
    OpenNewDeck(game);
    game.Tap("rename");
    game.Wait(0.6);
    game.Tap("最长4个字");
    game.Type("五个字太长");
    game.Tap("确定");
    game.WaitFor("组名最长4个字");
    game.Tap("五个字太长");  // and all of it is selected
    game.Type("远行");
    game.Picture("decks-name");
    game.Tap("确定");
    game.WaitFor("远行");
    game.Wait(0.6);

    for (const char* card : {"短剑", "胡萝卜", "葡萄", "蛙腿肉", "香蕉", "荧光草", "绷带", "护臂"}) Add(game, card);
    EXPECT_TRUE(game.Shows("8/9"));
    game.Picture("decks-edit");
    game.Tap("back");
    game.WaitFor("卡牌未放满9张，是否放弃更改？");
    game.Wait(0.5);
    game.Tap("取消");
    game.Wait(0.5);

    game.Tap("铜制头盔");
    game.Wait(0.8);
    game.Picture("decks-card");
    for (const char* level : {"等级1", "等级2"}) {
        game.Tap(level);
        game.Wait(1);
        EXPECT_TRUE(game.Shows("PlusInfoBox")) << "what the effects of " << level << " mean";
    }
    game.Tap("放入卡组");
    game.Wait(1);
    EXPECT_TRUE(game.Shows("9/9"));
    game.Tap("next");
    game.Wait(0.5);
    game.Picture("decks-page2");
    game.Tap("back");
    game.WaitUntilGone("CardGroupEditWindow");
    game.WaitFor("远行");
    game.Tap("使用");
    game.WaitUntil([] { return CardSetData::GetNowUse()->setName == "远行"; }, "the new deck's use");
    game.Wait(0.5);
    game.Picture("decks-list");
    EXPECT_GT(GroupManager::allCardScore, 0);
    EXPECT_TRUE(game.Shows("卡牌评分: " + std::to_string(GroupManager::allCardScore)));
    EXPECT_EQ(CardSetData::GetNowUse()->cardId.size(), 9u);
    game.Tap("btn");
    game.WaitFor("lobby");
    game.Wait(1);

    game.Tap("征途");
    game.WaitFor("出发");
    game.Wait(1);
    game.Tap("出发");
    game.WaitFor("roleSelect");
    EXPECT_TRUE(game.Shows("远行"));
    game.Wait(1);
    game.Tap("出战卡组");
    game.WaitFor("CardGroupWindow");
    game.Wait(0.5);
    game.Tap("btn");
    game.WaitUntilGone("CardGroupWindow");
    EXPECT_TRUE(game.Shows("roleSelect"));
}

// First the request doesn't arrive, then its answer alone is lost: the player has one new deck in the end.
TEST(Decks, AnEditThatGotLostIsSentAgain) {
    Game game;
    Arrive(game);
    OpenNewDeck(game);
    for (const char* card : {"短剑", "胡萝卜", "葡萄", "蛙腿肉", "香蕉", "荧光草", "绷带", "护臂", "铜制头盔"})
        Add(game, card);
    game.StopServer();
    game.Tap("back");
    const auto answer = [&game](const char* button) {
        game.WaitFor("卡组可能没有保存，是否再试一次？");
        game.Wait(0.5);
        game.Tap(button);
    };
    answer("确定");
    game.WaitUntilGone("Confirm");
    game.WaitFor("Confirm");
    game.Wait(0.5);
    game.Picture("decks-lost");

    game.StartServer();
    int answers = 0;
    Game::onAnswer = [&](const std::string& url, engine::HttpResponse& response) {
        if (url.ends_with("cardset") && ++answers == 1) response = {};
    };
    answer("确定");
    game.WaitUntil([&] { return answers == 1; }, "the deck's arrival");
    game.WaitUntil([] { return CardSetData::Instance->GetIndex() == 2; }, "the new deck", 30);
    answer("确定");
    game.Wait(2);
    Game::onAnswer = nullptr;
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(CardSetData::Instance->GetIndex(), 2);
}

TEST(Decks, AGreyButtonSaysWhatIsMissing) {
    Game game;
    Arrive(game);
    game.Tap("卡组");
    game.WaitFor("CardGroupWindow");
    game.Wait(0.5);
    game.Tap("group1");
    game.WaitFor("CardGroupEditWindow");
    game.Wait(0.8);
    // One that the player owns, outside the full deck.
    game.Tap("荧光草");
    game.Wait(0.8);
    game.Tap("强化");
    game.WaitFor("荧光草碎片还差5，来源：征途、召唤");
    game.Tap("放入卡组");
    game.WaitFor("卡组只能装配9张卡牌，先长按下面的一张换下");
    game.Wait(0.3);
    game.Picture("decks-missing");
}

TEST(Decks, ARefusedUpgradeLeavesTheCardAsItWas) {
    Game game;
    Arrive(game);
    OpenNewDeck(game);
    game.Tap("短剑");
    game.Wait(0.6);
    // The server knows better what the player has.
    UserGoodsData::GoodsChange({{107, 99}, {14, 999}, {2, 999}}, 0);
    game.Wait(0.2);
    game.Tap("强化");
    game.Wait(1);
    EXPECT_TRUE(game.Shows("强化"));
    game.StopServer();
    game.Tap("强化");
    game.Wait(1);
    EXPECT_TRUE(game.Shows("强化"));
    game.Tap("closeButton");
    game.WaitUntilGone("UpgradeConfirm");
}

TEST(Decks, ACardsMaterialsAreExplained) {
    Game game;
    Arrive(game);
    OpenNewDeck(game);
    game.Tap("短剑");
    game.Wait(0.6);
    EXPECT_TRUE(game.Shows("装备粉尘"));
    game.Tap("helpBtn");
    game.WaitFor("材料来源");
    game.Wait(0.5);
    EXPECT_TRUE(game.Shows("征途、召唤"));
    EXPECT_EQ(game.Count("materialSource"), 6);
    game.Picture("decks-materials");
    game.Tap("closeBtn");
    game.WaitUntilGone("LuckyHelp");
    for (const bool byKey : {false, true}) {
        game.Tap("helpBtn");
        game.WaitFor("LuckyHelp");
        game.Wait(0.5);
        byKey ? game.Back() : game.TapAt({0, 620});
        game.WaitUntilGone("LuckyHelp");
    }
    EXPECT_TRUE(game.Shows("UpgradeConfirm"));
}

// Who only wants another of his decks holds the one on the screen of roles.
TEST(Decks, AnotherOneIsPickedBeforeARun) {
    Game game;
    Arrive(game);
    WinNodes(game, 1);
    CardSetNode other = *CardSetData::GetNowUse();
    std::reverse(other.cardId.begin(), other.cardId.end());
    other.id = -1;
    other.setName = "远行";
    SendEventLogic::Ask(Requests::EditCardSet{other});
    game.WaitUntil([] { return CardSetData::Instance->GetIndex() == 2; }, "a second deck");
    ChapterData::Instance->SetLastChapter(1);
    game.Tap("征途");
    game.WaitFor("出发");
    game.Wait(3);
    game.Tap("hardBtn");
    game.Wait(1);
    game.Tap("出发");
    game.WaitFor("roleSelect");
    game.Wait(1);

    const auto pick = [&] {
        game.Hold("cardGroup", 0.8);
        game.WaitFor("CardGroupSelectList");
        game.Wait(0.5);
    };
    pick();
    game.Picture("decks-pick");
    EXPECT_EQ(game.Count("selected"), 1);
    game.Tap("closeBtn");
    game.WaitUntilGone("CardGroupSelectList");
    pick();
    game.TapAt({0, 620});
    game.WaitUntilGone("CardGroupSelectList");
    pick();
    game.Back();
    game.WaitUntilGone("CardGroupSelectList");

    pick();
    game.Tap("使用");
    game.WaitUntilGone("CardGroupSelectList");
    EXPECT_EQ(CardSetData::GetNowUse()->setName, "远行");
    EXPECT_EQ(game.Read("cardGroupName"), "远行");
    pick();
    game.Tap("编辑");
    game.WaitFor("CardGroupEditWindow");
    game.Wait(0.8);
    EXPECT_FALSE(game.Shows("CardGroupSelectList"));
    game.Tap("back");
    game.WaitUntilGone("CardGroupEditWindow");
    EXPECT_TRUE(game.Shows("roleSelect"));

    GameStartResult run;
    NetEventManager::RegisterEvent(Constants::ReceiveEventCode::GameStart, [&run](const NetEventData& event) {
        run = engine::FromJson<GameStartResult>(engine::Json::parse(event.data));
    });
    game.Wait(0.5);
    game.Tap("startBtn");
    game.WaitUntil([&run] { return run.gameId > 0; }, "the run");
    EXPECT_EQ(run.cardIds, other.cardId);
    EXPECT_EQ(run.difficult, LevelDifficultyMode::Nightmare);
}
