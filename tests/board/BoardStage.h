/*
 * Runs the real engine with the packed content and plays on the board, with time moving only when
 * a frame is asked for. Open begins a run and Close ends it, and one stage may do so several times
 * in turn. The finger methods post an event and run a frame each, while Wait and WaitUntil let
 * frames pass. The board and the rules are reached through global state, so use one stage at a
 * time.
 */
#pragma once
#include <filesystem>
#include <memory>
#include <string>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Clock.h"
#include "engine/draw/Image.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/board/BoardComponents.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/describe/CardDescribeWindow.h"
#include "game/framework/Components.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/TurnFlow.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {

// A run of the shipped game on its board, with a finger but without the windows around it, on a clock of its own.
class BoardStage {
  public:
    explicit BoardStage(engine::Engine::Output output = engine::Engine::Output::None)
        : engine({.output = output, .contentFolder = "content", .dataFolder = "board-test", .sound = false}) {
        // Components and bundles come first, because the backdrop below already asks for a sprite
        // from them.
        AddFrameworkComponents();
        AddBoardComponents();
        for (const char* name :
             {"boot", "progress", "com_ui_atlas", "game_atlas", "game_cards", "bg_atlas", "prefabs"}) {
            const RM::BundlePtr bundle = engine.assets().LoadBundleNow(name);
            RM::AddBundle(bundle);
            RM::AddAtlas(bundle);
        }
        engine::Object& root = engine.scene().root();
        engine::Object& backdrop = root.AddChild("backdrop");
        backdrop.SetSize({810, 1890});
        backdrop.SetOrder(-500);
        backdrop.Add<engine::Image>().sprite = RM::GetSprite("chapter1_bg");
        UIM::MakeLayers(root);
        UIM::Know<CardDescribeWindow>();
        // Each engine tick drives the game's own update, so Frame moves both.
        engine.onTick = [] { FM::Update(); };
    }
    ~BoardStage() {
        // The run ends while its scene objects still exist, and those go before the engine does.
        Close();
        engine.scene().root().DestroyChildren();
        Session::EndGame();
    }

    void Open(const GameStartResult& start) {
        GameLogic::StartNewGame(start);
        SceneMap::GameStart();
        TurnFlow::Open();
    }
    void Close() {
        // Lets the destructor run after a test that has closed the run itself.
        if (!SceneMap::IsRun()) return;
        TurnFlow::Close();
        SceneMap::Stop();
    }
    void Frame() {
        // A sixtieth of a second is 16.67 ms, rounded to whole milliseconds. Sixty frames thus
        // move this clock by 1020 ms.
        constexpr int frameMs = 17;
        engine::Clock::Advance(frameMs);
        engine.Frame(1.0 / 60, false);
    }
    void Wait(double seconds) {
        // Rounds up to whole frames: 0.04 seconds take three, and 0 takes none.
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) Frame();
    }
    // False when that many seconds pass in vain.
    bool WaitUntil(const std::function<bool()>& happened, double atMost = 10) {
        // Asked before the first frame, so what is already true costs no time.
        for (double passed = 0; !happened(); passed += 1.0 / 60) {
            if (passed > atMost) return false;
            Frame();
        }
        return true;
    }
    bool WaitForTurn() {
        // The rules may be ready while the board still refuses the hand, so both are asked.
        return WaitUntil([] { return TurnFlow::CanOperate() && !SceneMap::Cards()->CheckHandleDisable(); });
    }

    // The finger. Pixels are canvas units here.
    void Post(engine::Input::Kind kind, engine::Vec2 at) {
        // Places are measured from the middle of the screen, input from its corner.
        engine.input().Post({kind, at + engine.screen() / 2});
        Frame();
    }
    void Down(engine::Vec2 at) { Post(engine::Input::Kind::Down, at); }
    void MoveTo(engine::Vec2 at) { Post(engine::Input::Kind::Move, at); }
    void Up(engine::Vec2 at) { Post(engine::Input::Kind::Up, at); }
    void Tap(Cell cell) {
        Down(PlaceOf(cell));
        Up(PlaceOf(cell));
    }
    engine::Vec2 PlaceOf(Cell cell) const { return SceneMap::Cards()->Of(Board().GetCellView(cell))->WorldPos(); }
    // Begins at the role and leads that far; the finger stays down.
    engine::Vec2 Pull(MoveDir dir, float length) {
        const engine::Vec2 from = Me().WorldPos();
        const engine::Vec2 way = WayOf(dir);
        Down(from);
        // What makes it a drag is not part of its length.
        const engine::Vec2 start = from + way * 6;
        MoveTo(start);
        for (float part : {0.3f, 0.7f, 1.0f}) MoveTo(start + way * (length * part));
        return start + way * length;
    }
    void Drag(MoveDir dir, float length = 190) { Up(Pull(dir, length)); }
    static engine::Vec2 WayOf(MoveDir dir) {
        // Looked up by the number of the direction, so the order must match MoveDir.
        static constexpr engine::Vec2 ways[] = {{}, {0, 1}, {1, 0}, {0, -1}, {-1, 0}};
        return ways[static_cast<int>(dir)];
    }

    static SceneRoleCard& Me() { return static_cast<SceneRoleCard&>(*Board().GetRoleCardView(RoleCard::Me)); }

    // pictures/<name>.png in the build folder.
    void Picture(const std::string& name) {
        // Needs a stage whose output draws. Other frames here are not drawn, so one of no length
        // is.
        engine.Frame(0);
        std::filesystem::create_directories("pictures");
        engine::SavePng(engine.renderer()->ReadPicture(), "pictures/" + name + ".png");
    }

    // Declared before the engine, so it is there first and goes last.
    RunWorld world;
    engine::Engine engine;
};

}  // namespace duskvale
