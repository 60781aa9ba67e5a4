/*
 * Builds one card from templates according to its face, keeps it gently moving, and turns touches
 * into calls on RunPreview. A click on a board card goes to Strike(), a hand card that is dropped
 * goes to Play(). RunPreview sets place, home and busy; busy blocks clicks and drags while a card
 * is dealt or burns.
 */
#include "game/app/PreviewCard.h"

#include "engine/Engine.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tween.h"
#include "game/app/RunPreview.h"
#include "game/framework/RM.h"

using engine::Ease;
using engine::Engine;
using engine::Image;
using engine::Object;
using engine::Vec2;

namespace duskvale {
namespace {

void SetSprite(Object& object, const std::string& sprite) {
    object.Get<Image>()->sprite = RM::GetSprite(sprite);
}

}  // namespace

void PreviewCard::OnCreate() {
    ShowFace();
    Breathe();
}

void PreviewCard::ShowFace() {
    Object& content = *object().FindPath("contentUI");
    SetSprite(*content.FindPath("cardBgUI"), std::string("cardbg_") + face_.kind);
    SetSprite(*content.FindPath("picUI"), face_.picture);
    if (face_.value) {
        Object& badge = RunPreview::Make("CardValue", content);
        badge.SetLocalPosition({0.9f, -1.4f});
        SetSprite(*badge.FindPath("valueBgUI"), face_.gem);
        Object& number = RunPreview::Make("label", *badge.FindPath("textLayerUI"));
        // Undoes the card's scale: 0.02 times the 50 of a card on the board is 1.
        number.SetScale(0.02f);
        // Comes after the label is made, because SetValue() looks for a text below the layer.
        SetValue(face_.value, false);
    }
    if (face_.effect) RunPreview::Make(face_.effect, content);
    if (face_.tag) {
        Object& tag = RunPreview::Make("CardTag", content);
        tag.SetLocalPosition({-1.02f, 1.5f});
        SetSprite(*tag.FindPath("contentUI/iconUI"), std::string("icon_cizhui_") + face_.tag);
    }
    if (face_.stars) {
        Object& quality = RunPreview::Make("CardQuality", content);
        quality.SetLocalPosition({0, -1.66f});
        SetSprite(*quality.FindPath("iconUI"), "icon_xiyoudu_lv" + std::to_string(face_.stars));
    }
}

void PreviewCard::Breathe() {
    auto& tweens = Engine::Get().tweens();
    Object& content = *object().FindPath("contentUI");
    // Figures float a little, each in its own time.
    const float pace = 1.7f + 0.13f * static_cast<float>((face_.picture[0] + face_.picture[1]) % 7);
    Object& picture = *content.FindPath("picUI");
    tweens.MoveY(picture, picture.localPosition().y + 0.09f, pace).SetEase(Ease::InOutSine).SetLoops(-1, true);
    // The default glow has alpha 0, so a face without one ends here.
    if (face_.glow.a <= 0) return;
    Object& glow = *content.FindPath("glow");
    glow.SetActive(true);
    glow.Get<Image>()->color = face_.glow;
    tweens.Fade(glow, 0.45f, 1.3f).SetEase(Ease::InOutSine).SetLoops(-1, true);
    tweens.Scale(glow, 1.035f, 1.3f).SetEase(Ease::InOutSine).SetLoops(-1, true);
}

void PreviewCard::SetValue(int value, bool pop) {
    // Stored before the search for the layer, so a card without a badge still keeps its value.
    value_ = value;
    Object* layer = object().FindDeep("textLayerUI");
    if (!layer) return;
    layer->GetAllBelow<engine::Text>().front()->SetText(std::to_string(value));
    if (!pop) return;
    auto& tweens = Engine::Get().tweens();
    // A quick second hit must not leave two scale tweens working on the same layer.
    tweens.Stop(*layer, true);
    layer->SetScale(1.9f);
    tweens.Scale(*layer, 1, 0.5f).SetEase(Ease::OutElastic);
}

void PreviewCard::GoHome(float seconds) {
    auto& tweens = Engine::Get().tweens();
    tweens.Move(object(), home, seconds).SetEase(Ease::OutCubic);
    tweens.Rotate(object(), homeRotation, seconds).SetEase(Ease::OutCubic);
    // Cards lie smaller in the hand, at 42, than on the board, at 50.
    tweens.Scale(object(), place < 0 ? 42 : 50, seconds).SetEase(Ease::OutBack);
}

void PreviewCard::OnPointerDown(const engine::Pointer&) {
    // Presses scale the content and not the card itself, whose scale belongs to GoHome() and the
    // drag.
    if (!busy) Engine::Get().tweens().Scale(*object().FindPath("contentUI"), 0.95f, 0.08f);
}

void PreviewCard::OnPointerUp(const engine::Pointer&) {
    // Does not ask for busy: a card that became busy while pressed still returns to full size.
    Engine::Get().tweens().Scale(*object().FindPath("contentUI"), 1, 0.3f).SetEase(Ease::OutBack);
}

void PreviewCard::OnPointerClick(const engine::Pointer&) {
    if (!busy && place >= 0) run_.Strike(*this);
}

void PreviewCard::OnPointerDrag(const engine::Pointer& pointer) {
    if (busy) return;
    auto& tweens = Engine::Get().tweens();
    if (!dragged_) {
        dragged_ = true;
        object().SetOrder(20);
        // A card may be caught on its way home; its old tweens would pull against the finger.
        tweens.Stop(object());
        tweens.Scale(object(), place < 0 ? 50 : 56, 0.15f).SetEase(Ease::OutBack);
        tweens.Rotate(object(), 0, 0.15f);
    }
    // Held a little above the pointer, so that the finger covers less of it.
    object().SetWorldPosition(pointer.world + Vec2{0, 20});
}

void PreviewCard::OnDragEnd(const engine::Pointer& pointer) {
    if (!dragged_) return;
    dragged_ = false;
    object().SetOrder({});
    // A played card is burning by now and must not be sent home. Board cards, and hand cards that
    // Play() refuses, go back.
    if (place < 0 && run_.Play(*this, pointer.world)) return;
    GoHome(0.35f);
}

}  // namespace duskvale
