#include "game/board/SceneMap.h"

#include <memory>
#include <stdexcept>

#include "engine/Engine.h"
#include "game/board/Handle.h"
#include "game/board/PvpReplay.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMapView.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/UIM.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {
namespace {

// In the order in which they need each other.
struct Scene {
    std::unique_ptr<SceneMapView> mapView;
    std::unique_ptr<SceneCardManager> cards;
    std::unique_ptr<PvpReplay> replay;
};
PerGame<Scene> scene;

}  // namespace

void SceneMap::Create() {
    engine::Object* map = RM::GetPrefab("SceneMap");
    if (!map) throw std::runtime_error("the board's template is missing");
    // Behind all windows.
    engine::Object& screen = *UIM::Layer(0).parent();
    Extends::SetParentInSpriteGroup(*map, screen);
    map->MoveToBack();
    scene->mapView = std::make_unique<SceneMapView>(*map);
    scene->cards =
        std::make_unique<SceneCardManager>(*scene->mapView->cardLayerUI, scene->mapView->cardMaskUI->object());
    scene->replay = std::make_unique<PvpReplay>(*scene->cards);
    constexpr int effects = 15;
    RM::CreateCache("effect", effects);
}

void SceneMap::GameStart() {
    if (isRun) return;
    if (!scene->mapView || !scene->mapView->IsAlive()) {
        scene.End();
        Create();
    }
    isRun = true;
    scene->mapView->Show();
    Board().Use(scene->cards.get());
    FM::RegisterUpdate({&*scene, "Frame", Frame});
}

void SceneMap::Stop() {
    if (!isRun) return;
    isRun = false;
    FM::CancelUpdate({&*scene, "Frame", Frame});
    scene->replay->Clear();
    Board().Clear();
    CloseSelectCard();
    scene->mapView->Clear();
    Board().Use(nullptr);
}

SceneCardManager* SceneMap::Cards() {
    return scene->cards.get();
}

void SceneMap::Frame() {
    if (!scene->mapView->IsAlive()) return;
    Handle::Frame();
    scene->mapView->Frame();
    scene->cards->Frame();
    if (Board().MoviePlaying()) return;
    // What the opponent does next meets the board as it is redrawn.
    TurnFlow::Idle();
    scene->replay->Step();
}

void SceneMap::FastActions(const std::vector<PvpActionVo>& actions) {
    scene->replay->FastActions(actions);
}

int SceneMap::ActionCount() {
    return scene->replay ? scene->replay->Count() : 0;
}

void SceneMap::OpenSelectCard(Receiver receiver) {
    onSelect = std::move(receiver);
}

void SceneMap::CloseSelectCard() {
    onSelect = nullptr;
}

void SceneMap::OnSelect(const ViewPtr& view) {
    // A copy: it may close the selection.
    if (const Receiver receiver = onSelect) receiver(view);
}

float SceneMap::CanvasUnitsPerPixel() {
    const engine::Engine& engine = engine::Engine::Get();
    return engine.canvas().x / engine.screen().x;
}

}  // namespace duskvale
