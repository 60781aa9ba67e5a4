#pragma once
#include <array>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Clock.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/board/BoardComponents.h"
#include "game/board/BoardPicture.h"
#include "game/framework/AssetModule.h"
#include "game/framework/Components.h"
#include "game/framework/RM.h"
#include "game/framework/UIConfigs.h"
#include "game/framework/UIM.h"
#include "game/rules/run/TurnFlow.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {

// A run of the shipped game with its board, drawn offscreen on a clock of its own.
class BoardStage {
  public:
    explicit BoardStage(engine::Engine::Output output = engine::Engine::Output::None)
        : engine({.output = output, .contentFolder = "content", .dataFolder = "board-test", .sound = false}) {
        AddFrameworkComponents();
        AddBoardComponents();
        for (const char* name :
             {"boot", "progress", "com_ui_atlas", "game_atlas", "game_cards", "bg_atlas", "prefabs"}) {
            const RM::BundlePtr bundle = engine.assets().LoadBundleNow(name);
            RM::AddBundle(bundle);
            RM::AddAtlas(bundle);
        }
        engine::Object& root = engine.scene().root();
        Place("runBackdrop", root);
        map = Place("SceneMap", root);
        map->SetLocalPosition({0, 100});
        for (const char* unused : {"cardMaskUI", "partUI"})
            if (engine::Object* part = map->FindDeep(unused)) part->SetActive(false);
        std::array<engine::Object*, 6> layers;
        for (std::size_t i = 0; i < layers.size(); ++i) {
            layers[i] = &root.AddChild("layer");
            layers[i]->SetAnchors({0, 0}, {1, 1});
            layers[i]->SetOrder(static_cast<int>(i) * 100);
        }
        engine::Object& hidden = root.AddChild("hidden");
        hidden.SetActive(false);
        UIM::Init(layers, hidden);
        UIConfigs::InitUICfg();
        board = std::make_unique<BoardPicture>(*map->FindPath("cardLayerUI"));
        BoardPresence::Use(board.get());
        engine.onTick = [] { FM::Update(); };
    }
    ~BoardStage() {
        TurnFlow::Close();
        BoardPresence::Use(nullptr);
        board.reset();
        UIM::Reset();
        AssetModule::Reset();
        RM::Reset();
    }

    void Open(const GameStartResult& start) {
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
    }
    void Frame() {
        constexpr int frameMs = 17;
        engine::Clock::Advance(frameMs);
        engine.Frame(1.0 / 60, false);
        if (BaseMapData::isGaming) TurnFlow::Idle();
    }
    void Wait(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) Frame();
    }
    // False when that many seconds pass in vain.
    bool WaitUntil(const std::function<bool()>& happened, double atMost = 10) {
        for (double passed = 0; !happened(); passed += 1.0 / 60) {
            if (passed > atMost) return false;
            Frame();
        }
        return true;
    }
    // pictures/<name>.png in the build folder.
    void Picture(const std::string& name) {
        engine.Frame(0);
        std::filesystem::create_directories("pictures");
        engine::SavePng(engine.renderer()->ReadPicture(), "pictures/" + name + ".png");
    }

    RunWorld world;
    engine::Engine engine;
    engine::Ref<engine::Object> map;
    std::unique_ptr<BoardPicture> board;

  private:
    static engine::Object* Place(const char* name, engine::Object& parent) {
        engine::Object* made = RM::GetPrefab(name);
        made->SetParent(parent);
        return made;
    }
};

}  // namespace duskvale
