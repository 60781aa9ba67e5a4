#pragma once
#include <chrono>
#include <thread>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Scene.h"
#include "game/board/BoardComponents.h"
#include "game/board/SceneMap.h"
#include "game/framework/Components.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/window/UIM.h"
#include "game/rules/run/TurnFlow.h"
#include "game/ui/AllWindows.h"
#include "game/ui/UiComponents.h"
#include "game/ui/run/GameWindow.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {

// The window of a run with all that is in it, without a server and without the screens before it.
class RunStage {
  public:
    explicit RunStage(engine::Engine::Output output = engine::Engine::Output::None)
        : engine({.output = output, .contentFolder = "content", .sound = false}) {
        AddFrameworkComponents();
        AddBoardComponents();
        AddUiComponents();
        for (const char* name : {"progress", "prefabs", "com_ui_atlas", "game_atlas", "game_cards", "bg_atlas",
                                 "role_atlas", "cards_atlas"}) {
            const RM::BundlePtr bundle = engine.assets().LoadBundleNow(name);
            RM::AddBundle(bundle);
            RM::AddAtlas(bundle);
        }
        UIM::MakeLayers(engine.scene().root());
        UIConfigs::InitUICfg();
        engine.onTick = [] { FM::Update(); };
    }
    ~RunStage() {
        SceneMap::Stop();
        engine.scene().root().DestroyChildren();
        Session::EndGame();
    }

    void Open(const GameStartResult& start) {
        GameLogic::StartNewGame(start);
        SceneMap::GameStart();
        UIM::Open<GameWindow>();
        // It loads its pictures first.
        while (!TurnFlow::CanOperate()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine.Frame(1 / 60.0);
        }
    }

    RunWorld world;
    engine::Engine engine;
};

}  // namespace duskvale
