#pragma once
#include "engine/Engine.h"
#include "engine/base/Json.h"
#include "engine/input/Input.h"
#include "game/board/BoardPicture.h"
#include "game/board/SceneMap.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/RunStart.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/match/ComputerPlayer.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/QuestionManage.h"
#include "game/rules/run/TurnFlow.h"
#include "game/ui/run/RunFlow.h"
#include "tests/journeys/Arrive.h"
#include "tests/journeys/MatchPace.h"

// A player in the first chapter, who only has his finger.
class RunPlayer {
  public:
    explicit RunPlayer(Game& game, std::uint32_t seed = 1) : game(game), mind(seed) {}

    // From the lobby into a node, by way of the server. Only the seed is ours, so that each time is like the last.
    void Start(int seed = 1) {
        namespace Codes = duskvale::Constants::ReceiveEventCode;
        duskvale::NetEventManager::RegisterEvent(Codes::GameStart, [seed](const duskvale::NetEventData& event) {
            auto record = engine::FromJson<duskvale::GameStartResult>(engine::Json::parse(event.data));
            record.seed = seed;
            duskvale::NetHost::Now().GameStart(record);
        });
        duskvale::GameStartReq start;
        start.gameMode = duskvale::GameMode::Level;
        start.chapter = 1;
        start.nodeNo = 1;
        start.roleId = 1;
        start.cardSet = 1;
        duskvale::SendEventLogic::Ask(duskvale::Requests::GameStart{start});
        WaitForStart();
    }
    // The same run every time. The server knows nothing of it.
    void StartAgain(int seed, int node = 1, int maxHp = 20, int chapter = 1) {
        duskvale::StartRoleInfo role;
        role.roleId = 1;
        role.userId = duskvale::GlobalData::Instance->nowUserId.value();
        role.maxHp = role.nowHp = maxHp;
        role.handCardCount = 5;
        role.avatar = duskvale::UserInfoData::Instance->avatar;
        role.avatarBorder = duskvale::UserInfoData::Instance->avatarBorder;
        role.nickName = duskvale::UserInfoData::Instance->nickName;
        duskvale::GameStartResult start;
        start.gameId = 1;
        start.roleInfos = {role};
        start.seed = seed;
        start.chapter = chapter;
        start.mapNo = node;
        start.gameMode = duskvale::GameMode::Level;
        start.cardIds = {1, 7, 17, 37};
        duskvale::RunFlow::Start(start);
        WaitForStart();
    }
    // Cards that a run might have given.
    void TakeCards(const std::vector<int>& ids) {
        for (const int id : ids) {
            const duskvale::NormalCardPtr card = duskvale::CardFactory::CreateCard(id);
            duskvale::Board().AddHandCard(duskvale::RoleCard::Me, card, duskvale::Spot::Middle());
        }
        game.Wait(0.7);
    }

    // Through the levels before.
    void GoToBoss() {
        duskvale::LevelMapData& run = *duskvale::LevelMapData::Instance();
        while (!run.bossMode && WaitForTurn()) {
            run.JumpLevel(1);
            game.Wait(2);
        }
    }

    // Within a test, its own Run() hides the game's.
    static duskvale::BaseMapData& Run() { return duskvale::Run(); }
    static bool IsOver() {
        using enum duskvale::GameStatus;
        return Run().gameStatus == Suc || Run().gameStatus == Die || Run().gameStatus == NoWayOut;
    }

    // Waits until it is the player's turn, and reads and chooses what comes between. False when the run has ended.
    bool WaitForTurn() {
        // An opponent has his time by the server's clock, however fast the frames are.
        constexpr int mostMs = 40000;
        const int tooLong = duskvale::BaseMapData::InMatch() ? mostMs / matchFrameMs : 60 * 30;
        for (int frames = 0; !IsOver(); ++frames) {
            if (frames > tooLong) throw std::runtime_error("the turn never comes");
            if (game.Shows("GuidePanel")) {
                game.Wait(0.5);
                game.TapAt({0, -600});
            } else if (game.Shows("cardBox")) {
                game.Wait(0.5);
                game.TapAt({0, -600});
                game.Wait(0.6);
            } else if (game.Shows("选择手牌")) {
                TakeAlong();
            } else if (game.Shows("选择强化")) {
                game.Wait(1);
                game.Tap("item1");
                game.WaitUntilGone("选择强化");
            } else if (LeaveStore()) {
                game.Wait(0.5);
            } else if (game.Shows("buttonCorrect")) {
                AnswerQuiz(true);
            } else if (duskvale::SceneMap::IsOpenSelectCard()) {
                TapCandidates();
            } else if (duskvale::TurnFlow::CanOperate()) {
                return true;
            }
            game.Wait(1.0 / 60);
        }
        return false;
    }

    // False when no store is open.
    bool LeaveStore() {
        if (!game.Shows("请选择您需要购买的卡片")) return false;
        game.Tap("closeButton");
        return true;
    }

    // Answers the question that is shown, and reads the result.
    void AnswerQuiz(bool isRight) {
        game.Wait(0.5);
        const std::string text = game.Read("textQuestion");
        for (const duskvale::Question& question : duskvale::QuestionManage::List)
            if (text == question.content) game.Tap(question.answer == isRight ? "buttonCorrect" : "buttonWrong");
        game.WaitUntilGone("textQuestion");
    }

    // One turn as the player sees fit. False when the run has ended.
    bool Turn() {
        if (!WaitForTurn()) return false;
        constexpr int tooMany = 1000;
        if (++turns > tooMany) throw std::runtime_error("the run never ends");
        const auto action = mind.Choose();
        if (!action) throw std::runtime_error("there is nothing to do");
        if (action->kind == duskvale::PlayerAction::Kind::HandCard)
            PlayHandCard(static_cast<std::size_t>(action->card.place));
        else
            Drag(action->dir);
        return true;
    }

    // By way of the next monster.
    void Die() {
        using duskvale::MoveDir;
        while (WaitForTurn()) {
            duskvale::RoleCard& me = *duskvale::RoleCard::Me;
            me.nowHp = 1;
            me.armor = 0;
            me.SetWeapon(nullptr);
            MoveDir way = MoveDir::None;
            for (const MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
                const duskvale::CardPtr target = Run().CheckMove(me, dir);
                if (target && (way == MoveDir::None || target->IsMonster())) way = dir;
            }
            Drag(way);
            game.Wait(0.5);
        }
        game.WaitFor("restartBtn");
    }

    void Drag(duskvale::MoveDir dir) {
        const engine::Vec2 from = RolePlace();
        const duskvale::Cell way = duskvale::CardUtils::MoveToNext({0, 0}, dir);
        game.Swipe(from, from + engine::Vec2{static_cast<float>(way.col) * 150, static_cast<float>(-way.row) * 190},
                   0.15);
    }
    // The next card in some direction becomes this one, and the role steps onto it.
    void StepOnto(const duskvale::CardPtr& card) {
        const duskvale::MoveDir dir = PutNext(card);
        game.Wait(0.5);
        Drag(dir);
    }
    static duskvale::MoveDir PutNext(const duskvale::CardPtr& card) {
        using enum duskvale::MoveDir;
        for (const duskvale::MoveDir dir : {Up, Right, Down, Left}) {
            const duskvale::CardPtr target = Run().CheckMove(*duskvale::RoleCard::Me, dir);
            if (!target) continue;
            Run().ReplaceCard(target, card);
            duskvale::Board().Refresh(0, true);
            return dir;
        }
        throw std::runtime_error("the role cannot move");
    }
    void PlayHandCard(std::size_t index) { game.Swipe(HandPlace(index), {0, 100}, 0.4); }

    static engine::Vec2 RolePlace() {
        return duskvale::BoardPicture::Of(duskvale::Board().GetRoleCardView(duskvale::RoleCard::Me))->WorldPos();
    }
    static engine::Vec2 PlaceOf(duskvale::Cell cell) {
        return duskvale::BoardPicture::Of(duskvale::Board().GetCellView(cell))->WorldPos();
    }
    static engine::Vec2 HandPlace(std::size_t index) {
        return *duskvale::RunScreen::Now().PlaceOf(*duskvale::Board().HandViews().at(index));
    }

  private:
    void WaitForStart() {
        game.WaitFor("handCardPanel");
        game.WaitUntil(duskvale::TurnFlow::CanOperate, "the first turn");
    }
    void TakeAlong() {
        game.Wait(1);
        const auto& left = duskvale::LevelMapData::Instance()->tempHc;
        const bool hasRoom =
            static_cast<int>(duskvale::RoleCard::Me->handCards.size()) < duskvale::RoleCard::Me->maxHandCards;
        if (!hasRoom || left.empty()) return;
        // By its own name, also a mimic.
        const auto& last = static_cast<const duskvale::NormalCard&>(*left.back());
        game.Tap(last.NormalCard::GetName());
    }
    void TapCandidates() {
        for (const duskvale::ViewPtr& view : duskvale::Board().GetCards())
            if (duskvale::SceneMap::IsOpenSelectCard()) game.TapAt(duskvale::BoardPicture::Of(view)->WorldPos());
        game.Wait(0.5);
    }

    Game& game;
    duskvale::ComputerPlayer mind;
    int turns = 0;
};
