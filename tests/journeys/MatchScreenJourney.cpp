#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/SpriteText.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/ui/AllWindows.h"
#include "game/ui/pvp/PvpDataCenter.h"
#include "game/ui/pvp/PvpResultWindow.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

// A player in a match whose opponent does what the test says, as the server would tell it.
class MatchPlayerOnScreen : public RunPlayer {
  public:
    static constexpr int opponent = 4711;
    static constexpr int turnMs = 30000;

    // Resumed: told so often, at once one after the other, that the match has gone on.
    explicit MatchPlayerOnScreen(Game& game, int resumed = 0) : RunPlayer(game), game(game) {
        StartRoleInfo me;
        me.roleId = 1;
        me.userId = GlobalData::Instance->nowUserId.value();
        me.maxHp = me.nowHp = 30;
        me.handCardCount = 5;
        me.avatar = UserInfoData::Instance->avatar;
        me.avatarBorder = UserInfoData::Instance->avatarBorder;
        me.nickName = UserInfoData::Instance->nickName;
        StartRoleInfo other = me;
        other.userId = opponent;
        other.roleId = 2;
        GameStartResult start;
        start.gameId = 1;
        start.roleInfos = {me, other};
        start.seed = 7;
        start.mapNo = 1;
        start.gameMode = GameMode::PvP;
        start.cardIds = {1, 7, 17, 37};
        start.timeout = Deadline();
        match.startResult = start;
        for (const int player : {me.userId, opponent}) {
            PvpActionVo& missed = match.actions.emplace_back();
            missed.type = PvpActionType::Player_Time_Out;
            missed.actionPlayer = player;
            missed.ser = static_cast<int>(match.actions.size());
            missed.timeout = Deadline();
        }
        if (resumed == 0) PvpDataCenter::OnServerGameStart(start);
        for (int i = 0; i < resumed; ++i) Resume();
        game.WaitFor("handCardPanel");
        game.WaitUntil(TurnFlow::CanOperate, "the first turn");
    }

    static long long Deadline() { return engine::Clock::UnixMs() + turnMs; }
    // A lost link is back, and each has let a turn run out.
    void Resume() const { EM::Send(PvpMatchResumed{match}); }

    void Tell(PvpActionVo action) {
        action.timeout = Deadline();
        action.ser = PvpMapData::Instance()->lastAction + 1;
        EM::Send(PvpActionCame{action});
    }
    static PvpActionVo ByOpponent(PvpActionType type) {
        PvpActionVo action;
        action.type = type;
        action.actionPlayer = opponent;
        action.step = Run().GetStep();
        return action;
    }
    // To a card that does him no harm.
    void OpponentMoves() {
        PvpActionVo move = ByOpponent(PvpActionType::Player_Move);
        const CardPtr target = Safe(*Run().RoleOf(opponent)).second;
        move.target = {{target->row, target->col}};
        Tell(move);
    }
    void MoveOn() {
        ASSERT_TRUE(WaitForTurn());
        Drag(Safe(*RoleCard::Me).first);
        game.WaitUntil([] { return Run().FindCurrentRoleCard() && !Run().IsMyTurn() && !Board().MoviePlaying(); },
                       "the opponent's turn");
    }

    static std::pair<MoveDir, CardPtr> Safe(const RoleCard& role) {
        std::pair<MoveDir, CardPtr> best;
        for (const MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            const CardPtr target = Run().CheckMove(role, dir);
            if (target && (!best.second || !target->IsMonster())) best = {dir, target};
        }
        return best;
    }

  private:
    Game& game;
    PvpNetReconnectVo match;
};

}  // namespace

TEST(MatchScreen, TellsWhoseTurnItIsAndWhatTheOpponentDoes) {
    Game game;
    Arrive(game);
    MatchPlayerOnScreen player(game);
    player.TakeCards({17, 42, 37});
    EXPECT_TRUE(game.Shows("meTurn"));
    EXPECT_FALSE(game.Shows("opTurn"));
    EXPECT_TRUE(game.Shows("回合 1/25"));
    game.Picture("match-mine");
    player.MoveOn();
    EXPECT_TRUE(game.Shows("opTurn"));
    EXPECT_FALSE(game.Find("stepText").Get<SpriteText>()->Text().empty()) << "the hourglass";
    game.Wait(0.3);
    game.Picture("match-his");

    // Whatever the player tries now changes nothing, and he is told why.
    const int step = RunPlayer::Run().GetStep();
    player.Drag(MoveDir::Up);
    game.WaitFor("现在是对手的回合");
    game.Picture("match-not-mine");
    game.WaitUntilGone("现在是对手的回合");
    player.PlayHandCard(0);
    game.WaitFor("现在是对手的回合");
    game.Wait(1);
    EXPECT_EQ(RunPlayer::Run().GetStep(), step);
    EXPECT_EQ(RoleCard::Me->handCards.size(), 3U);

    // The opponent's card is shown before it takes effect.
    PvpActionVo meal = MatchPlayerOnScreen::ByOpponent(PvpActionType::Player_Use_Card);
    meal.card = 17;
    meal.cardLv = 1;
    player.Tell(meal);
    game.Wait(0.8);
    EXPECT_TRUE(game.Shows("describeBox"));
    EXPECT_EQ(RunPlayer::Run().GetStep(), step);
    game.Picture("match-his-card");
    game.WaitUntil([step] { return RunPlayer::Run().GetStep() > step && !Board().MoviePlaying(); }, "its effect");
    player.OpponentMoves();
    game.Wait(0.2);
    player.Drag(MoveDir::Up);
    EXPECT_TRUE(game.Shows("现在是对手的回合"));
    game.WaitUntil(TurnFlow::CanOperate, "the player's turn");
    game.Wait(0.2);
    EXPECT_FALSE(game.Shows("现在是对手的回合"));
    EXPECT_TRUE(game.Shows("meTurn"));
    EXPECT_TRUE(game.Shows("回合 2/25"));

    RunPlayer::Run().stepCount = 21;
    player.MoveOn();
    player.OpponentMoves();
    game.WaitFor("还剩3回合，结束时生命较多的一方获胜");
    game.Wait(0.7);
    game.Picture("match-last-rounds");

    RunPlayer::Run().stepCount = 24;
    player.MoveOn();
    const auto isCalling = [&banner = *game.Find("turnIcon").FindPath("image")] { return banner.scale().x > 0; };
    game.WaitUntil([&] { return !isCalling(); }, "the end of the call for the opponent");
    player.OpponentMoves();
    bool isCalled = false;
    game.WaitUntil(
        [&] {
            isCalled = isCalled || isCalling();
            return RunPlayer::Run().stepCount == 25 && TurnFlow::CanOperate();
        },
        "the end of the last round");
    game.Wait(0.1);
    EXPECT_FALSE(isCalled || isCalling()) << "the result comes, and no turn";

    MatchPlayerOnScreen next(game);
    next.MoveOn();
    EXPECT_EQ(PvpMapData::Instance()->lastAction, 1) << "the server refuses what goes on from an earlier match";
}

TEST(MatchScreen, AStrikeWithoutAWeaponIsToldAbout) {
    for (const bool onCanvas : {false, true}) {
        UIConfigs::canvasBoard = onCanvas;
        Game game;
        UIConfigs::canvasBoard = false;
        Arrive(game);
        MatchPlayerOnScreen player(game);
        const auto& [dir, neighbour] = player.Safe(*RoleCard::Me);
        CardUtils::CardExchange(RunPlayer::Run().RoleOf(MatchPlayerOnScreen::opponent), neighbour);
        game.WaitUntil(TurnFlow::CanOperate, "the opponent beside him");
        player.Drag(dir);
        game.WaitFor("没有武器，打不到对手");
        game.Wait(0.5);
        game.Picture(onCanvas ? "match-unarmed-canvas" : "match-unarmed");
    }
}

TEST(MatchScreen, TellsWhoseTurnItIsOnTheBoardInTheWindowToo) {
    struct Setting {
        Setting() { UIConfigs::canvasBoard = true; }
        ~Setting() { UIConfigs::canvasBoard = false; }
    } setting;
    Game game;
    Arrive(game);
    MatchPlayerOnScreen player(game);
    const auto seconds = [&] {
        const auto* text = game.Find("CardCountDown").FindDeep("textUI")->Get<SpriteText>();
        return std::stoi(text->Text());
    };
    const auto isOn = [&](const RolePtr& role) {
        const engine::Object* badge = &game.Find("CardCountDown");
        return BoardPicture::Of(Board().GetRoleCardView(role))->content() == badge->parent();
    };
    const int before = seconds();
    EXPECT_LT(before, MatchPlayerOnScreen::turnMs / 1000);
    game.Wait(3);
    EXPECT_EQ(seconds(), before - 3);
    EXPECT_TRUE(isOn(RoleCard::Me));
    game.Picture("match-canvas");
    player.MoveOn();
    game.Wait(0.1);
    EXPECT_FALSE(game.Shows("CardCountDown")) << "until the server has told the next turn's time";
    PvpMapData::Instance()->SetTurnTimeout(MatchPlayerOnScreen::Deadline());
    game.Wait(0.3);
    EXPECT_FALSE(isOn(RoleCard::Me));
    player.Drag(MoveDir::Up);
    game.WaitFor("现在是对手的回合");
}

TEST(MatchScreen, TimeRunsOut) {
    Game game;
    Arrive(game);
    MatchPlayerOnScreen player(game);
    game.Wait(MatchPlayerOnScreen::turnMs / 1000.0 - 3.5);
    game.Picture("match-hurry");
    // A card is half played when the server ends the turn.
    player.TakeCards({42});
    game.Wait(4);
    const int before = RoleCard::Me->nowHp;
    PvpActionVo timeout = MatchPlayerOnScreen::ByOpponent(PvpActionType::Player_Time_Out);
    timeout.actionPlayer = RoleCard::Me->userId;
    player.Tell(timeout);
    game.WaitFor("你的回合超时，失去2点生命");
    game.Picture("match-timeout");
    EXPECT_EQ(RoleCard::Me->nowHp, before - 2);
    game.WaitFor("opTurn");
}

TEST(MatchScreen, ShowsThatTheConnectionIsBeingRestored) {
    Game game;
    Arrive(game);
    MatchPlayerOnScreen player(game);
    game.StopServer();
    PvpManagement::StartConnect();
    game.WaitFor("连接中断，正在恢复...");
    const int step = RunPlayer::Run().GetStep();
    player.Drag(MoveDir::Up);
    player.Drag(MoveDir::Left);
    game.Wait(0.5);
    EXPECT_EQ(RunPlayer::Run().GetStep(), step);
    game.Picture("match-link-lost");
    // The real server would end a match that it does not know.
    PvpManagement::OnConnected({});
    game.WaitUntilGone("连接中断，正在恢复...");
    player.MoveOn();
}

// The link breaks and is back while the board's pictures are still loaded.
TEST(MatchScreen, OpensOnceWhenItGoesOnBeforeItIsThere) {
    Game game;
    Arrive(game);
    constexpr int times = 2;
    MatchPlayerOnScreen player(game, times);
    EXPECT_EQ(RoleCard::Me->nowHp, 28) << "after a turn of each that ran out";
    player.MoveOn();
    player.OpponentMoves();
    game.WaitUntil(TurnFlow::CanOperate, "the player's turn");
}

// The hand that comes then is drawn with the same views.
TEST(MatchScreen, OpensAnewWhileTheOpponentsCardIsRead) {
    Game game;
    Arrive(game);
    MatchPlayerOnScreen player(game);
    for (const double shown : {0.2, 0.8, 1.6, 1.8}) {
        RunScreen::Now().ShowPlayed(*RunPlayer::Run().RoleOf(player.opponent), CardFactory::CreateCard(17));
        game.Wait(shown);
        player.Resume();
        player.TakeCards({37});
        game.Wait(2);
        EXPECT_TRUE(game.Shows("handCardView")) << shown;
    }
}

TEST(MatchScreen, TellsWhyItIsOver) {
    constexpr bool won = true, lost = false;
    const struct {
        MatchEnd end;
        bool isWon;
        int step, hp, armor;
        const char* why;
    } cases[] = {{MatchEnd::LastRound, won, 25, 20, 0, "回合用尽，你的生命较多：20比19"},
                 {MatchEnd::GivenUp, won, 3, 9, 0, "对手认输了"},
                 {MatchEnd::Fall, won, 3, 9, 0, "对手的生命归零"},
                 {MatchEnd::GivenUp, lost, 3, 9, 0, "你认输了"},
                 {MatchEnd::LastRound, lost, 25, 16, 5, "回合用尽，你的生命较少：16比19"},
                 {MatchEnd::LastRound, lost, 25, 19, 0, "回合用尽，你的护甲较少：0比2"},
                 // His device has slept, and the board stands as he left it.
                 {MatchEnd::LastRound, lost, 3, 9, 0, "回合用尽，生命较多的一方获胜"},
                 {MatchEnd::Fall, lost, 3, 9, 0, "你离开太久，生命归零"},
                 {MatchEnd::Fall, lost, 3, 0, 0, "你的生命归零"}};
    Game game;
    Arrive(game);
    MatchPlayerOnScreen player(game);
    UserPvpGameResult result;
    UserPvpInfo& standing = result.info;
    standing.tier = 1;
    standing.star = 5;
    standing.upgradeExp = 300;
    PvpManagement::OnConnected(standing);
    RoleCard& other = *RunPlayer::Run().RoleOf(MatchPlayerOnScreen::opponent);
    other.nowHp = 19;
    other.armor = 2;
    int pictures = 0;
    for (const auto& each : cases) {
        RunPlayer::Run().stepCount = each.step;
        RoleCard::Me->nowHp = each.hp;
        RoleCard::Me->armor = each.armor;
        result.end = each.end;
        result.win = each.isWon;
        standing.star += each.isWon ? 1 : -1;
        standing.winStreak = each.isWon ? standing.winStreak + 1 : 0;
        standing.exp = (standing.exp + 50) % standing.upgradeExp;
        standing.allRank = each.isWon ? 2 : 1;
        PvpLink::Now().StarNewGame();
        PvpManagement::ReceiveGameResult(result);
        game.WaitFor(each.why);
        game.Wait(2.5);
        game.Picture("match-over" + std::to_string(++pictures));
    }
    PvpManagement::ReceiveGameResult(result);
    game.Wait(2.5);
    EXPECT_TRUE(game.Shows("+50")) << "told again, it has changed nothing more";
    EXPECT_FALSE(game.Shows("rise")) << "no praise for a lost match";
    game.TapAt({0, -600});
    game.WaitFor("PvpWindow");
    game.Wait(1);
    EXPECT_FALSE(game.Shows("rise")) << "nor afterwards";
}

TEST(MatchScreen, GivingUpAsksFirst) {
    Game game;
    Arrive(game);
    MatchPlayerOnScreen player(game);
    int asked = 0;
    EM::Add<PvpMatchOver>({}, [&asked] { ++asked; });
    game.Tap("backBtn");
    game.WaitFor("确定要认输吗？本场对战将会判负。");
    game.Wait(0.5);
    game.Picture("match-surrender");
    game.Tap("取消");
    game.Wait(12);
    EXPECT_EQ(asked, 0);
    game.Tap("backBtn");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitUntil([&asked] { return asked == 1; }, "the end, without an answer of the server", 12);
}
