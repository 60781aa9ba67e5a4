/*
 * Fits the board between the head line and the hand, and shows a memory fragment that the player
 * picks up with a tap. Layout runs on Show and whenever the canvas changes its size. BoardRedrawn
 * looks up the fragment of the run's level, and FragmentsChanged checks the current one again.
 * Both go through SetJiyiPart, so that partCfg is set exactly while the fragment's picture is
 * active, and Frame looks for taps only then.
 */
#include "game/board/SceneMapView.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "game/board/Handle.h"
#include "game/board/SceneBaseCard.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/board/SceneResource.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {

using engine::Engine;
using engine::Vec2;

namespace {

// Places are numbered row by row: with 3 columns, for example, 5 is row 1, column 2.
Cell CellOf(int grid) {
    return {grid / BaseMapData::ColCount, grid % BaseMapData::ColCount};
}

}  // namespace

SceneMapView::SceneMapView(engine::Object& map) : map(map) {
    engine::Fields fields(map);
    fields("cardLayerUI", cardLayerUI)("cardMaskUI", cardMaskUI)("partUI", partUI)("touchArea", touchArea);
    EM::Add<FragmentsChanged>(life, [this] { SetJiyiPart(partCfg); });
    EM::Add<BoardRedrawn>(life, [this] { RefreshPart(); });
    SetJiyiPart(nullptr);
}

void SceneMapView::Show() {
    map->SetActive(true);
    cardMaskUI->sprite = SceneResource::GetSprite("maskbg");
    Layout();
}

void SceneMapView::Clear() {
    SetJiyiPart(nullptr);
    map->SetActive(false);
}

void SceneMapView::Layout() {
    canvas = Engine::Get().canvas();
    // On short screens the hand ducks behind the foot.
    const float ducked = std::clamp((1334 - canvas.y) / 334, 0.0f, 1.0f) * 44;
    // A canvas 1334 high ducks nothing: top is 559 and bottom -359, which leaves 918. At 1000 the
    // hand ducks by the full 44, and 628 are left.
    const float top = canvas.y / 2 - 108, bottom = -canvas.y / 2 + 308 - ducked;
    // In those 918, a board 900 high gets 918 / 920, about 0.998, and nearly 20 remain as spare.
    // On tall canvases 1.06 is the limit and the spare grows.
    const float scale = std::min(1.06f, (top - bottom) / (map->size().y + 20));
    const float spare = top - bottom - map->size().y * scale;
    map->SetScale(scale);
    map->SetLocalPosition({0, (top + bottom) / 2 - spare * 0.06f});
    for (engine::Object* wide : {&cardMaskUI->object(), touchArea.Get()}) {
        wide->SetWorldPosition({});
        // The board's scale applies to these two as well. Dividing by it keeps them as large as
        // the whole canvas.
        wide->SetSize(canvas / scale);
    }
}

void SceneMapView::RefreshPart() {
    if (!BaseMapData::InChapter()) return;
    const BaseMapData& run = Run();
    SetJiyiPart(JiYiCfgManager::GetPart(run.chapterId, run.nodeNo, run.mapLevel));
}

void SceneMapView::SetJiyiPart(const JiYiPartCfg* cfg) {
    partCfg = cfg && !UserJiYiPartData::CheckState(cfg->id) ? cfg : nullptr;
    partUI->object().SetActive(partCfg != nullptr);
    partUI->sprite = partCfg ? SceneResource::GetSprite(partCfg->res) : nullptr;
    if (!partCfg) return;
    // One without a cell lies below the last one.
    const Cell cell = partCfg->grid ? CellOf(*partCfg->grid) : Cell{BaseMapData::RowCount, BaseMapData::ColCount - 1};
    partUI->object().SetWorldPosition(cardLayerUI->ToWorld(SceneBaseCard::Grid2Screen(cell)));
}

void SceneMapView::Frame() {
    if (Engine::Get().canvas() != canvas) Layout();
    if (!partCfg) return;
    // The exchange returns the state of the last frame and stores the new one, which the right
    // side then reads. Only a finger that has just come down passes, so holding it does not tap
    // again in each frame.
    if (!std::exchange(isTouch, Handle::IsHeld()) && isTouch) TouchPart(Engine::Get().input().pointer().world);
}

bool SceneMapView::IsPartFree() const {
    if (!partCfg->grid) return true;
    const Cell cell = CellOf(*partCfg->grid);
    const ViewPtr view = Board().GetCellView(cell);
    return view && !view->isShow && RoleCard::Me && RoleCard::Me->Pos() != cell;
}

void SceneMapView::TouchPart(Vec2 world) {
    constexpr double pause = 2;
    const double now = Engine::Get().time();
    if (clickTime && now - *clickTime < pause) return;
    if (!partUI->object().ContainsWorld(world)) return;
    if (!IsPartFree() || SceneMap::Cards()->CheckHandleDisable()) return;
    // Set only for a tap that got this far. One that missed or was refused does not start the
    // pause of two seconds.
    clickTime = now;
    Run().FoundFragment(partCfg->id);
}

}  // namespace duskvale
