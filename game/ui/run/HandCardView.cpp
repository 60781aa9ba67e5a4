#include "game/ui/run/HandCardView.h"

#include <algorithm>
#include <cmath>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Image.h"
#include "engine/particles/Particles.h"
#include "game/board/SceneBaseCard.h"
#include "game/board/SceneResource.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/CardEffects.h"
#include "game/board/effects/Ending.h"
#include "game/board/parts/CardMarks.h"
#include "game/data/LangTools.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/cards/BaseData.h"

namespace duskvale {

using engine::Ease;
using engine::Object;
using engine::Vec2;

namespace {

constexpr int riseFrames = 18;
// Above the other cards of the fan and the panels around it.
constexpr int raisedOrder = 40;

// The view for as long as it shows this card. A match that opens anew may soon use it for another.
auto Shown(HandCardView& view) {
    return [self = engine::Ref(view), data = view.data()] {
        const bool isSame = self && self->data() == data;
        return isSame ? self.Get() : nullptr;
    };
}

}  // namespace

HandCardView::HandCardView() = default;
HandCardView::~HandCardView() = default;

void HandCardView::Describe(engine::Fields& fields) {
    fields("content", content)("face", face)("describeBox", describeBox)("glow", glow);
    fields("title", title)("description", description)("lvBadge", lvText)("control", control);
}

void HandCardView::OnDestroy() {
    glitter.reset();
    picture.reset();
}

CardPtr HandCardView::card() const {
    return slot ? slot->c : nullptr;
}

// ---- The card ------------------------------------------------------------------------------------------------------

void HandCardView::SetData(const ViewPtr& view) {
    slot = view;
    Refresh();
}

void HandCardView::Refresh(HandChange change) {
    const CardPtr card = this->card();
    if (!card) return;
    if (!picture) {
        picture = std::make_shared<SceneBaseCard>(*face);
        picture->SetAddSortLayer(SceneBaseCard::SelectLayer);
        picture->c = card;
        picture->isShow = true;
        picture->DrawShow(CardDisplayType::None, 0);
        picture->LocalPos({});
    }
    picture->c = card;
    if (change == HandChange::Roasted)
        picture->DrawReplace(FireEdge);
    else
        picture->DrawData();
    if (change == HandChange::Bounces) picture->Bounce();

    // Each kind shines in its own colour.
    const CardPtr face = picture->Face();
    auto& light = *glow->Get<engine::Image>();
    light.sprite = SceneResource::GetSprite(face->Border());
    light.material = engine::Engine::Get().assets().FindMaterial(face->GlitterMaterial());

    lvText->SetData(*card);
    title->SetText(card->GetName());
    description->SetSkillRemark(*card, LangTools::GetLocalSkillRemark(*card).empty());
}

void HandCardView::ShowDescribe(bool show) {
    if (describeBox->activeSelf() != show) describeBox->SetActive(show);
}

void HandCardView::SetCanUse(bool can) {
    _canUse = can;
    ShowGlow();
    if (can) {
        glitter = std::make_unique<CardBorder>(*picture->content(), BorderEffectType::WuXuPai);
        glitter->SetColor(picture->Face()->BaseColor());
    } else if (glitter) {
        for (engine::Particles* sparks : glitter->object().GetAllBelow<engine::Particles>()) sparks->Stop();
    }
}

void HandCardView::ShowGlow() {
    constexpr float faint = 0.25f;
    const CardPtr card = this->card();
    const float wanted = _canUse ? 1 : card && card->ShowBuffed() ? faint : 0;
    const float before = std::exchange(brightness, wanted);
    if (before == wanted) return;
    glow->SetActive(true);
    Tweens().Stop(*glow);
    Tweens().Fade(*glow, wanted, wanted > before ? 0.12f : 0.4f);
}

// ---- Movements -----------------------------------------------------------------------------------------------------

void HandCardView::SetInitPosition(Vec2 place, float rotation) {
    constexpr float rise = 416;
    initPos = place;
    initRotation = rotation;
    showPos = {object().parent()->size().x / 2, place.y + rise};
}

void HandCardView::SetPose(Vec2 place, float rotation, float scale) {
    object().SetLocalPosition(place);
    content->SetRotation(rotation);
    content->SetScale(scale);
}

void HandCardView::DoPositionAndRotationAndScale(float seconds) {
    // What the finger holds comes home by itself.
    if (selected() || isLeaving) return;
    control->SetEnabled(false);
    Tweens().Rotate(*content, initRotation, seconds, true).SetEase(Ease::OutCubic);
    Tweens().Scale(*content, handScale, seconds).SetEase(Ease::OutCubic);
    Tweens().Move(object(), initPos, seconds).SetEase(Ease::OutCubic).OnEnd([this] { control->SetEnabled(true); });
}

void HandCardView::Raise() {
    Tweens().Stop(object());
    Tweens().Stop(*content);
    control->SetEnabled(true);
    object().SetOrder(raisedOrder);
    motion = Motion::Raise;
    tick = 0;
    during = riseFrames;
}

void HandCardView::Follow(Vec2 finger) {
    constexpr float share = 0.1f;
    motion = Motion::Follow;
    ShowDescribe(false);
    const Vec2 place = object().localPosition();
    SetPose(place + (finger - place) * share, 0, showScale);
}

void HandCardView::SendBack() {
    if (motion == Motion::Idle || motion == Motion::Return) return;
    SetCanUse(false);
    constexpr float unitsPerFrame = 110;
    donePos = object().localPosition();
    doneScale = content->scale().x;
    motion = Motion::Return;
    tick = 0;
    during = riseFrames + static_cast<int>(std::abs(donePos.y - showPos.y) / unitsPerFrame);
}

void HandCardView::OnFrame(float) {
    PlaceStrength();
    if (motion != Motion::Raise && motion != Motion::Return) return;
    if (tick == during) {
        if (motion == Motion::Raise) return;
        motion = Motion::Idle;
        object().SetOrder({});
        return;
    }
    const float t = engine::Apply(Ease::OutCubic, static_cast<float>(++tick) / static_cast<float>(during));
    if (motion == Motion::Raise) {
        ShowDescribe(true);
        SetPose(initPos + (showPos - initPos) * t, initRotation * (1 - t), 1 + (showScale - 1) * t);
    } else {
        ShowDescribe(false);
        SetPose(donePos + (initPos - donePos) * t, initRotation * t, doneScale + (handScale - doneScale) * t);
    }
}

// In the fan the usual corner of a card is behind the player's panel: its number stands below its level there.
void HandCardView::PlaceStrength() {
    constexpr Vec2 belowLevel{-1.85f, 2};
    const float lying = (showScale - content->scale().x) / (showScale - handScale);
    if (picture) picture->ShiftValue(belowLevel * std::clamp(lying, 0.0f, 1.0f));
}

// ---- Its end -------------------------------------------------------------------------------------------------------

CountDown HandCardView::Use() {
    isLeaving = true;
    motion = Motion::Idle;
    ShowDescribe(false);
    control->SetEnabled(false);
    card()->usePosition = object().worldPosition();
    const auto self = Shown(*this);
    return Ending(Tweens().Scale(*content, showScale * 1.1f, 0.2f).SetEase(Ease::OutBack)).End([self] {
        if (!self()) return CountDown();
        const Vec2 at = self()->object().worldPosition();
        PlaySound(SoundConfig::Effect::magic8);
        const CountDown flash = CardEffects::PlayEffect(CardEffectName::Spell, at);
        // The card is gone before the magic is.
        return Ending(Tweens().Scale(*self()->content, 0.0f, 0.25f).SetEase(Ease::InCubic)).End([self, flash] {
            if (self()) self()->Remove();
            return flash;
        });
    });
}

CountDown HandCardView::Present(Vec2 from, Vec2 at) {
    constexpr float flight = 0.35f, read = 1.1f;
    isLeaving = true;
    control->SetEnabled(false);
    object().SetOrder(raisedOrder);
    object().SetWorldPosition(from);
    content->SetScale(0.3f);
    PlaySound(SoundConfig::Effect::cardMove1);
    Tweens().Scale(*content, showScale, flight).SetEase(Ease::OutCubic);
    const auto self = Shown(*this);
    return Ending(Tweens().MoveWorld(object(), at, flight).SetEase(Ease::OutCubic))
        .End([self] {
            if (!self()) return CountDown();
            self()->ShowDescribe(true);
            return After(self()->object(), read);
        })
        .End([self] { return self() ? self()->Use() : CountDown(); });
}

void HandCardView::Discard() {
    isLeaving = true;
    motion = Motion::Idle;
    ShowDescribe(false);
    control->SetEnabled(false);
    PlaySound(SoundConfig::Effect::cardDiscard);
    object().SetOrder(raisedOrder);
    Tweens().Stop(object());
    Tweens().Rotate(*content, 0, 0.35f).SetEase(Ease::OutCubic);
    Tweens().Scale(*content, showScale * 0.75f, 0.5f).SetEase(Ease::OutCubic);
    Tweens().Fade(object(), 0, 1).SetEase(Ease::OutCubic);
    const Vec2 up = object().localPosition() + Vec2{0, 200};
    Tweens().Move(object(), up, 1).SetEase(Ease::OutCubic).OnEnd([this] { Remove(); });
}

void HandCardView::Burn(Vec2 home) {
    isLeaving = true;
    control->SetEnabled(false);
    object().SetOrder(raisedOrder);
    content->SetScale(handScale);
    constexpr float burnSeconds = 2, fireSeconds = 1;
    CardEffectParticles::Play("particleCardFire", object().worldPosition(), fireSeconds);
    PlaySound(SoundConfig::Effect::dissolve);
    picture->isShow = false;
    lvText->object().SetActive(false);
    picture->DrawBurning(burnSeconds);
    Tweens().Move(object(), home, burnSeconds).SetEase(Ease::OutCubic).OnEnd([this] { Remove(); });
}

void HandCardView::Remove() {
    Tweens().Stop(object());
    Tweens().Stop(*content);
    Tweens().Stop(*glow);
    glitter.reset();
    picture.reset();
    slot.reset();
    motion = Motion::Idle;
    _canUse = isLeaving = false;
    brightness = 0;
    ShowDescribe(false);
    glow->SetAlpha(0);
    control->SetEnabled(true);
    object().SetAlpha(1);
    object().SetOrder({});
    content->SetScale(1);
    content->SetRotation(0);
    RM::BackToCache("handCardView", object());
}

}  // namespace duskvale
