/*
 * Builds, drives and takes down the board scene of a run. GameStart packs the pictures, builds or
 * reuses the view, the card manager and the replay, hands the cards to Board and hooks Frame into
 * the update loop. PlayIn replaces the three with new ones on a window's own board, and Stop takes
 * back the hook and the registration. The per-game Scene holds them for the static methods, and
 * one receiver takes the taps on the board while a selection is open.
 */
#include "game/board/SceneMap.h"

#include <memory>
#include <stdexcept>

#include "engine/Engine.h"
#include "game/board/CardsPanel.h"
#include "game/board/PvpReplay.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMapView.h"
#include "game/board/SceneResource.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {
namespace {

struct Scene {
    // The scene's own board. Runs may use another.
    engine::Ref<engine::Object> own;
    // In the order in which they need each other.
    std::unique_ptr<SceneMapView> mapView;
    std::unique_ptr<SceneCardManager> cards;
    // As the last member it is destroyed first, which it needs, being built on a reference to the
    // cards.
    std::unique_ptr<PvpReplay> replay;
};
PerGame<Scene> scene;

engine::Object& OwnMap() {
    // The reference turns false when its object has gone, and then the template is loaded anew.
    if (scene->own) return *scene->own;
    engine::Object* map = RM::GetPrefab("SceneMap");
    if (!map) throw std::runtime_error("the board's template is missing");
    // Behind all windows.
    engine::Object& screen = *UIM::Layer(0).parent();
    Extends::SetParentInSpriteGroup(*map, screen);
    map->MoveToBack();
    scene->own = map;
    constexpr int effects = 15;
    RM::CreateCache("effect", effects);
    return *map;
}

// Beside the game, while the window before this one goes.
void PackPictures() {
    const BaseMapData& run = Run();
    BaseCardGenerator& generator = *run.cardGenerator;
    SceneResource::Clear();
    SceneResource::Add(generator.GetCards(), generator.GetMonsterCards());
    SceneResource::Add(run.useCardIds, {});
    for (const RolePtr& role : run.roleInfoList)
        if (const StartRoleInfo* info = run.GetGameUserCfg(role->userId)) SceneResource::AddRole(*info);
    if (BaseMapData::InChapter()) SceneResource::AddLevelRes(JiYiCfgManager::GetParts(run.chapterId, run.nodeNo));
    SceneResource::Merge();
}

template <class Cards>
void Use(engine::Object& map) {
    // From the dependent to what it depends on: the replay refers to the cards, and the cards were
    // made from objects of the view.
    scene->replay.reset();
    scene->cards.reset();
    scene->mapView.reset();
    auto mapView = std::make_unique<SceneMapView>(map);
    scene->cards = std::make_unique<Cards>(*mapView->cardLayerUI, mapView->cardMaskUI->object());
    scene->replay = std::make_unique<PvpReplay>(*scene->cards);
    // Last: without it there is no board, as when its template lacks a part.
    scene->mapView = std::move(mapView);
}

}  // namespace

void SceneMap::GameStart() {
    if (isRun) return;
    PackPictures();
    engine::Object& own = OwnMap();
    // True after a run that ended on another board through PlayIn, or when no view was ever
    // finished. Otherwise the three from the last run are used again.
    if (!scene->mapView || !scene->mapView->Shows(own)) Use<SceneCardManager>(own);
    isRun = true;
    scene->mapView->Show();
    Board().Use(scene->cards.get());
    FM::RegisterUpdate({&*scene, "Frame", Frame});
}

void SceneMap::PlayIn(engine::Object& board) {
    // Counts on GameStart having built a view before.
    scene->mapView->Clear();
    // Its views go before it.
    Board().Use(nullptr);
    Use<CardsPanel>(board);
    scene->mapView->Show();
    Board().Use(scene->cards.get());
}

void SceneMap::Stop() {
    // A second stop, or one without a start, does nothing.
    if (!isRun) return;
    TurnFlow::Close();
    isRun = false;
    FM::CancelUpdate({&*scene, "Frame", Frame});
    CloseSelectCard();
    if (scene->mapView) {
        scene->replay->Clear();
        scene->mapView->Clear();
    }
    Board().Use(nullptr);
}

SceneCardManager* SceneMap::Cards() {
    return scene->cards.get();
}

void SceneMap::Frame() {
    // Use sets mapView last, after cards and replay, so this one test covers the uses of all three
    // below.
    if (!scene->mapView || !scene->mapView->IsAlive()) return;
    scene->cards->ReadFinger();
    scene->mapView->Frame();
    scene->cards->Frame();
    // While a movie plays, gestures and moving roles above still go on, but the turn and the
    // opponent's replay wait for its end.
    if (Board().MoviePlaying()) return;
    // What the opponent does next meets the board as it is redrawn.
    TurnFlow::Idle();
    scene->replay->Step();
}

void SceneMap::FastActions(const std::vector<PvpActionVo>& actions) {
    scene->replay->FastActions(actions);
}

int SceneMap::ActionCount() {
    // Zero before the first start, when there is no replay yet.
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
    // A canvas 750 wide on a screen of 1500 pixels, for example, gives 0.5 units per pixel.
    return engine.canvas().x / engine.screen().x;
}

}  // namespace duskvale
