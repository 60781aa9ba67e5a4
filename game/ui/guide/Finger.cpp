/*
 * Keeps one shared finger on the target of a guide step. Show fetches it when there is none,
 * stores target and offset and places it; OnFrame then follows the target. Hide only switches the
 * object off, so the next Show can use it again.
 */
#include "game/ui/guide/Finger.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "game/data/LangTools.h"
#include "game/data/config/GuideVo.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/UIM.h"

namespace duskvale {

void Finger::Describe(engine::Fields& fields) {
    fields("text", text)("wave", wave)("words", words);
}

void Finger::Show(const GuideAnchor& anchor, engine::Vec2 offset, const GuideVo& step) {
    if (!_finger) _finger = RM::GetPrefab<Finger>("finger");
    if (!_finger) return;
    constexpr int withWave = 1;
    constexpr float below = -81;
    Extends::SetParentInSpriteGroup(_finger->object(), UIM::Layer(5));
    _finger->target = anchor;
    _finger->offset = offset;
    _finger->wave->SetActive(step.finger == withWave);
    _finger->words->SetActive(!step.text.empty());
    _finger->text->SetText(LangTools::GetLocalString(step.text));
    // Direction 1 puts the words 145 above the point and 0 puts them 81 below. With another value
    // the shared finger keeps the height it had.
    if (step.fingerDir == 0 || step.fingerDir == 1) _finger->wordsHeight = step.fingerDir == 1 ? above : below;
    _finger->object().SetActive(true);
    // Placed at once, so that it does not first appear where it last stood.
    _finger->OnFrame(0);
}

void Finger::Hide() {
    if (_finger) _finger->object().SetActive(false);
}

// What it points at may still be moving to its place.
void Finger::OnFrame(float) {
    if (!target.object()) return;
    object().SetWorldPosition(target.Place() + offset);
    // The words keep clear of the screen's edges.
    constexpr float margin = 12;
    // The canvas has its origin in the middle, so one limit serves both sides. On a canvas 720
    // wide, words 200 wide keep their centre between -248 and 248. The words with their margins
    // must fit the canvas, since clamp needs its lower bound first.
    const engine::Vec2 most = (engine::Engine::Get().canvas() - words->size()) / 2 - engine::Vec2{margin, margin};
    const engine::Vec2 place = object().worldPosition() + engine::Vec2{0, wordsHeight};
    words->SetWorldPosition({std::clamp(place.x, -most.x, most.x), std::clamp(place.y, -most.y, most.y)});
}

}  // namespace duskvale
