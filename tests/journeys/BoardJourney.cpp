#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/draw/Renderer.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/board/SceneRoleCard.h"
#include "game/data/Constants.h"
#include "game/framework/EM.h"
#include "game/framework/RM.h"
#include "game/framework/UIM.h"
#include "game/ui/lobby/MainUI.h"
#include "tests/journeys/Arrive.h"
#include "tests/rules/ComputerPlayer.h"
#include "tests/rules/RunFixture.h"
#include "tests/rules/StateText.h"

using namespace duskvale;
using engine::Vec2;

namespace {

// A run in the running program, in a plain window of its own.
class HostWindow {
  public:
    HostWindow(Game& game, int seed, int node) : game(game) {
        for (const char* name : {"game_atlas", "game_cards", "bg_atlas"}) {
            if (RM::GetBundle(name)) continue;
            const RM::BundlePtr bundle = game.engine().assets().LoadBundleNow(name);
            RM::AddBundle(bundle);
            RM::AddAtlas(bundle);
        }
        UIM::CloseWindow(Constants::WindowName::Lobby);
        MainUI::instance->object().SetActive(false);
        for (const char* part : {"runBackdrop", "gameWindow"}) {
            parts.push_back(*RM::GetPrefab(part));
            parts.back()->SetParent(UIM::Layer(0));
            parts.back()->SetActive(true);
        }
        GameLogic::Init();
        EM::Add("gameOver", {life, [this] { isOver = true; }});
        GameStartResult start = RunWorld::Start(seed, node);
        start.roleInfos[0].userId = GlobalData::Instance->nowUserId.value_or(0);
        GameLogic::StartNewGame(start);
        SceneMap::GameStart();
        TurnFlow::Open();
    }
    ~HostWindow() {
        TurnFlow::Close();
        SceneMap::Stop();
        for (const auto& part : parts) part->Destroy();
    }

    // Reads what a boss is when it first appears.
    void WaitForTurn() {
        const auto isFree = [this] {
            return isOver || (TurnFlow::CanOperate() && !SceneMap::Cards()->CheckHandleDisable());
        };
        while (!isFree()) {
            game.WaitUntil([&] { return isFree() || UIM::IsShow(Constants::WindowName::CardDescribeWindow); },
                           "the board is free again");
            if (isFree()) return;
            game.Wait(1);
            game.TapAt({0, -500});
            game.Wait(0.5);
        }
    }
    // On the canvas.
    static Vec2 PlaceOf(Cell cell) { return BoardPicture::Picture(Board().GetCellView(cell))->WorldPos(); }
    void Drag(MoveDir dir) {
        static constexpr Vec2 ways[] = {{}, {0, 1}, {1, 0}, {0, -1}, {-1, 0}};
        const Vec2 from = PlaceOf(RoleCard::Me->Pos());
        game.Swipe(from, from + ways[static_cast<int>(dir)] * 190, 0.15);
    }

    bool isOver = false;

  private:
    Game& game;
    std::vector<engine::Ref<engine::Object>> parts;
    Lifetime life;
};

}  // namespace

TEST(Board, IsPlayedWithTheFinger) {
    Game game;
    Arrive(game);
    HostWindow run(game, 5, 1);
    game.Wait(0.3);
    game.Picture("board-deal");
    ComputerPlayer player(5);
    bool hasStruck = false;
    for (int turns = 0; turns < 40 && !run.isOver; ++turns) {
        run.WaitForTurn();
        if (run.isOver) break;
        const auto action = player.Choose();
        ASSERT_TRUE(action);
        const std::string before = StateText();
        if (action->kind == PlayerAction::HandCard)
            action->Do();
        else
            run.Drag(action->dir);
        if (action->kind == PlayerAction::Attack && !std::exchange(hasStruck, true)) {
            for (const char* moment : {"1", "2", "3", "4", "5", "6"}) {
                game.Picture(std::string("board-strike-") + moment);
                game.Wait(0.08);
            }
        }
        run.WaitForTurn();
        EXPECT_NE(StateText(), before);
    }
    EXPECT_TRUE(hasStruck);
    EXPECT_GT(BaseMapData::Instance->mapLevel, 1);
    game.Picture("board-later");
    game.engine().Frame(1 / 60.0);
    EXPECT_LE(game.engine().renderer()->lastFrame.drawCalls, 60);
}

TEST(Board, FitsEveryScreenAndLetsCardsBeChosen) {
    const struct {
        const char* name;
        int width, height;
    } screens[] = {{"4to3", 750, 1000}, {"21to9", 1080, 2520}};
    for (const auto& screen : screens) {
        Game game(screen.width, screen.height);
        Arrive(game);
        HostWindow run(game, 7, 3);
        run.WaitForTurn();
        const std::vector<CardPtr> cards = BaseMapData::Instance->GetRowCards(2);
        const BoardPresence::Pick pick = Board().GetTargets(RoleCard::Me, cards, 2, 0);
        game.TapAt(HostWindow::PlaceOf({2, 1}));
        game.Wait(0.5);
        game.Picture(std::string("board-choose-") + screen.name);
        game.TapAt(HostWindow::PlaceOf({2, 2}));
        game.WaitUntil([&] { return pick.cd.IsFinished(); }, "both are chosen");
        EXPECT_EQ(pick.views->size(), 2u);
        run.WaitForTurn();
    }
}
