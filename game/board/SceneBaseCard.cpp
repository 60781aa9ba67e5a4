#include "game/board/SceneBaseCard.h"

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/scene/PartOf.h"
#include "game/board/SceneResource.h"
#include "game/board/ShaderProperties.h"
#include "game/board/effects/CardDisplayUtils.h"
#include "game/board/effects/EffectLayers.h"
#include "game/board/effects/Ending.h"
#include "game/board/parts/CardMarks.h"
#include "game/board/parts/NumberBadges.h"
#include "game/board/parts/TagBox.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/SpriteGroup.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/ShieldTags.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

using engine::Color;
using engine::Ease;
using engine::Image;
using engine::Object;
using engine::Vec2;

namespace {

constexpr float replaceSeconds = 1.5f;

// Made for a part that is there while `wanted`.
template <class T, class... Args>
void Keep(std::unique_ptr<T>& part, bool wanted, Args&&... args) {
    if (!wanted)
        part.reset();
    else if (!part)
        part = std::make_unique<T>(std::forward<Args>(args)...);
}

}  // namespace

SceneBaseCard::SceneBaseCard(Object& cardLayer) : cardLayer_(cardLayer) {}

SceneBaseCard::~SceneBaseCard() {
    // The parts lie below the object and go back first.
    SceneBaseCard::DropParts();
    if (object_) Return(template_, *object_);
}

bool SceneBaseCard::Draws() {
    if (object_) return true;
    Object* taken = cardLayer_ ? RM::GetPrefab(Template()) : nullptr;
    if (!taken) return false;
    // Only a whole one becomes the view's own.
    Object &content = engine::PartOf(*taken, "contentUI"), &shade = engine::PartOf(content, "shadow");
    Image &border = engine::PartOf<Image>(content, "cardBgUI"), &picture = engine::PartOf<Image>(content, "picUI");
    template_ = Template();
    object_ = taken;
    contentUI = content;
    shadow = shade;
    cardBgUI = border;
    picUI = picture;
    CardDisplayUtils::Reset(*contentUI);
    // Before it can be seen, so that nothing flashes up.
    taken->SetActive(false);
    Extends::SetParentInSpriteGroup(*taken, *cardLayer_);
    Sort(currentLayer);
    RefreshMaterials();
    DrawCell();
    Breathe();
    return true;
}

// Figures float a little, each in its own time.
void SceneBaseCard::Breathe() {
    Object& picture = picUI->object();
    picture.SetAnchoredPosition({0, 0.1f});
    const float pace = 1.5f + 0.17f * static_cast<float>((gridPos.row * 3 + gridPos.col * 5 + 8) % 7);
    Tweens().MoveY(picture, picture.localPosition().y + 0.09f, pace).SetEase(Ease::InOutSine).SetLoops(-1, true);
}

// ---- The card ------------------------------------------------------------------------------------------------------

CardPtr SceneBaseCard::Face() const {
    const auto normal = std::dynamic_pointer_cast<NormalCard>(c);
    return normal ? normal->RealEffectCard() : c;
}

void SceneBaseCard::DrawData() {
    outdated = true;
    if (!isShow || !c || !Draws()) return;
    outdated = false;
    DrawPicture();
    RefreshValue(false);
    UpdateTagIcon(false);
}

void SceneBaseCard::DrawPicture() {
    const CardPtr face = Face();
    const CardType type = face->DataType();
    const auto* record =
        type >= CardType::Food && type <= CardType::Magic ? static_cast<const NormalCard&>(*face).cfg : nullptr;
    Keep(quality, record != nullptr, *contentUI);
    if (record) quality->SetQualityRes(*record);
    picUI->sprite = type == CardType::Floor ? nullptr : SceneResource::GetSprite(face->Pic());
    picUI->SetEnabled(picUI->sprite != nullptr);
    cardBgUI->sprite = SceneResource::GetSprite(face->Border());
}

void SceneBaseCard::DrawBorder(Color color) {
    BorderEffectType type = c->GetBorderEffectType();
    // A card that is stronger for the moment glitters as in the hand.
    if (type == BorderEffectType::None && c->ShowBuffed() && !c->isDead) type = BorderEffectType::WuXuPai;
    if (type == BorderEffectType::None) {
        border.reset();
        return ResetSortLayer(BossLayer);
    }
    if (border && border->Type() != type) border.reset();
    if (!border) {
        border = std::make_unique<CardBorder>(*contentUI, type);
        // Light belongs behind the figure and its badges.
        border->object().SetSiblingIndex(picUI->object().siblingIndex());
    }
    border->SetColor(color);
    SetAddSortLayer(BossLayer);
}

void SceneBaseCard::RefreshValue(bool isAnimate) {
    if (!isShow || !c || !Draws()) return;
    const CardPtr face = Face();
    const bool hasValue = face->ValEnable() && !c->isDead && !c->IsRole();
    Keep(value, hasValue, *contentUI);
    if (hasValue) value->RefreshValue(*face, isAnimate);
    if (c->isDead) cardStun.reset();
    if (!c->IsRole()) DrawBorder(face->BaseColor());
    SetGray(c->isDead);
}

void SceneBaseCard::ShiftValue(Vec2 way) {
    if (value) value->Shift(way);
}

void SceneBaseCard::SetGray(bool on) {
    on ? SetAddSortLayer(GrayLayer) : ResetSortLayer(GrayLayer);
    RefreshMaterials();
}

bool SceneBaseCard::Has(SortFlag flag) const {
    return (currentLayer & 1u << (flag - 1)) != 0;
}

// What burns or dissolves looks like that until it ends.
void SceneBaseCard::RefreshMaterials() {
    if (dissolving > 0) return;
    const engine::MaterialPtr gray = GrayMaterial();
    const bool isGray = Has(GrayLayer);
    SpriteGroup& everything = *contentUI->Get<SpriteGroup>();
    isGray ? everything.AddMaterial(gray) : everything.RemoveMaterial(gray);
    cardBgUI->material = isGray ? gray : nullptr;
    picUI->material = cardBgUI->material;
    if (!isGray && Has(FreezeLayer))
        picUI->material = engine::Engine::Get().assets().FindMaterial("shaders/materials/frozen");
}

void SceneBaseCard::UpdateTagIcon(bool doAnimation) {
    if (!isShow || !c || !Draws()) return;
    if (c->isDead) return tagIconBox.reset();
    const bool hasIcons = !c->GetTags().empty();
    if (!tagIconBox && hasIcons) tagIconBox = std::make_unique<TagBox>(*contentUI);
    if (tagIconBox) tagIconBox->UpdateTagIcon(doAnimation && !BaseMapData::isFastMode, c);
    Keep(cardStun, c->HasTag(TagIds::XuanYun), "particleStun", *contentUI);
}

void SceneBaseCard::SetFreezeEffect() {
    if (!isShow || !c || !Draws()) return;
    const bool frozen = c->HasTag(TagIds::DongShang);
    Keep(freezeEffect, frozen, "particleFreeze", *contentUI);
    frozen ? SetAddSortLayer(FreezeLayer) : ResetSortLayer(FreezeLayer);
    RefreshMaterials();
}

void SceneBaseCard::SetDollEffect() {
    if (!isShow || !c || !Draws()) return;
    // A used-up doll stays until its turns are over.
    const auto doll = c->GetTag<DollTag>(TagIds::BiHu);
    const bool guarded = doll && doll->Left() > 0;
    Keep(dollEffect, guarded, "particleForceField", *contentUI);
    guarded ? SetAddSortLayer(DollLayer) : ResetSortLayer(DollLayer);
}

void SceneBaseCard::DropParts() {
    // Shown again, even with the same card, it needs them anew.
    outdated = true;
    value.reset();
    quality.reset();
    tagIconBox.reset();
    border.reset();
    selectBorder.reset();
    cardStun.reset();
    freezeEffect.reset();
    dollEffect.reset();
    StopAttack();
}

// ---- Coming and going ----------------------------------------------------------------------------------------------

CountDown SceneBaseCard::DrawShow(CardDisplayType type, float delay) {
    if (!Draws()) return {};
    FinishDisplay();
    object_->SetActive(true);
    if (outdated) DrawData();
    return PlayDisplayAnimation(true, type, delay);
}

CountDown SceneBaseCard::DrawHide(CardDisplayType type, float delay) {
    if (!object_) return {};
    FinishDisplay();
    return PlayDisplayAnimation(false, type, delay);
}

void SceneBaseCard::FinishDisplay() {
    _displayTween.Finish();
    if (dissolving == 0) return;
    for (Image* image : {cardBgUI.Get(), picUI.Get()})
        if (const engine::MaterialPtr material = image->material) Tweens().Stop(*material, true);
}

CountDown SceneBaseCard::PlayDisplayAnimation(bool show, CardDisplayType type, float delay) {
    if (type == CardDisplayType::None) {
        DisplayCompleted();
        return {};
    }
    constexpr float step = 0.8f;
    _displayTween = show ? CardDisplayUtils::Show(type, *contentUI, delay, step)
                         : CardDisplayUtils::Hide(type, *contentUI, delay, step);
    return Ending(_displayTween, [self = shared_from_this()] { self->DisplayCompleted(); });
}

// By what the view is to show now, whatever the animation was for.
void SceneBaseCard::DisplayCompleted() {
    if (!object_) return;
    CardDisplayUtils::Reset(*contentUI);
    contentUI->SetAlpha(1);
    shadow->SetAlpha(1);
    object_->SetActive(isShow);
    if (!isShow) DropParts();
}

void SceneBaseCard::ResetDisplay() {
    if ((!isShow && !object_) || !Draws()) return;
    FinishDisplay();
    DrawCell();
    DisplayCompleted();
    DrawData();
}

SceneBaseCard::Pictures SceneBaseCard::Shown() const {
    return {{picUI.Get(), picUI->sprite}, {cardBgUI.Get(), cardBgUI->sprite}};
}

CountDown SceneBaseCard::Dissolve(const Pictures& before, Color edge, bool burn, float seconds) {
    const char* look = burn ? "shaders/materials/Burning" : "shaders/materials/DissolveForReplace";
    std::vector<CountDown> ends;
    for (const auto& [image, sprite] : before) {
        const engine::MaterialPtr material = image->sprite ? AssetModule::GetMaterial(look) : nullptr;
        if (!material) continue;
        if (!burn) material->values[ShaderProperty::OtherTex] = sprite ? sprite : image->sprite;
        material->values[ShaderProperty::Color] = edge;
        material->values[ShaderProperty::Step] = burn ? 0.0f : 0.08f;
        image->material = material;
        ++dissolving;
        engine::Tween tween = Tweens().MaterialValue(*image, ShaderProperty::Step, burn ? 1 : 1.3f, seconds);
        tween.SetEase(burn ? Ease::OutSine : Ease::OutCubic);
        ends.push_back(Ending(tween, [self = shared_from_this(), material] {
            AssetModule::BackMaterial(material);
            if (--self->dissolving == 0 && self->object_) self->RefreshMaterials();
        }));
    }
    return CountDown::Start(ends);
}

CountDown SceneBaseCard::DrawBurning(float seconds, Color edge) {
    if (!object_) return {};
    FinishDisplay();
    DropParts();
    Tweens().Fade(*shadow, 0, seconds / 2);
    return Dissolve(Shown(), edge, true, seconds).End([self = shared_from_this()] {
        if (!self->isShow) self->DisplayCompleted();
    });
}

CountDown SceneBaseCard::DrawReplace(Color edge) {
    if (!isShow || !Draws()) {
        outdated = true;
        return {};
    }
    FinishDisplay();
    const Pictures before = Shown();
    DrawData();
    SetAddSortLayer(BurningLayer);
    return Dissolve(before, edge, false, replaceSeconds).End([self = shared_from_this()] {
        self->ResetSortLayer(BurningLayer);
    });
}

// ---- Places and movements ------------------------------------------------------------------------------------------

Vec2 SceneBaseCard::Grid2Screen(Cell cell) {
    // Column and row from -1 to 4.
    static constexpr float x[] = {-1177 / 3.0f, -235, -235 / 3.0f, 235 / 3.0f, 235, 1177 / 3.0f};
    static constexpr float y[] = {570, 365, 160, -45, -250, -455};
    return {x[cell.col + 1], y[cell.row + 1]};
}

Vec2 SceneBaseCard::LocalPos() const {
    if (object_) return object_->localPosition();
    if (HasCell()) return Grid2Screen(gridPos);
    return c && cardLayer_ ? cardLayer_->ToLocal(c->usePosition) : Vec2{};
}

void SceneBaseCard::LocalPos(Vec2 position) {
    if (Draws()) object_->SetLocalPosition(position);
}

Vec2 SceneBaseCard::CellPos() const {
    const bool isOnBoard = cardLayer_ && c && BaseMapData::CheckRange(c->Pos());
    return isOnBoard ? cardLayer_->ToWorld(Grid2Screen(c->Pos())) : WorldPos();
}

Vec2 SceneBaseCard::WorldPos() const {
    return cardLayer_ ? cardLayer_->ToWorld(LocalPos()) : Vec2{};
}

Vec2 SceneBaseCard::WorldPos(Spot::Part) const {
    return WorldPos();
}

void SceneBaseCard::DrawCell() {
    if (!object_) return;
    _moveTween.Finish();
    Tweens().Stop(*object_);
    object_->SetScale(DefaultScale);
    object_->SetRotation(0);
    if (HasCell()) object_->SetLocalPosition(Grid2Screen(gridPos));
}

CountDown SceneBaseCard::DrawMove(Cell target, float seconds, Ease ease) {
    if (!Draws()) return {};
    _moveTween.Finish();
    SetAddSortLayer(MoveLayer);
    ResetScale();
    _moveTween = Tweens().Move(*object_, Grid2Screen(target), seconds).SetEase(ease);
    return Ending(_moveTween, [self = shared_from_this()] { self->ResetSortLayer(MoveLayer); });
}

CountDown SceneBaseCard::DrawSlideIn(Cell from) {
    if (!Draws()) return {};
    DrawCell();
    object_->SetLocalPosition(Grid2Screen(from));
    return DrawMove(gridPos, 0.25f, Ease::OutCubic);
}

void SceneBaseCard::ResetScale() {
    if (object_) Tweens().Scale(*object_, DefaultScale, 0.06f);
}

void SceneBaseCard::Shake() {
    if (!object_ || _shakeTween.IsRunning()) return;
    _shakeTween = Tweens().ShakePosition(*contentUI, 0.32f, {0.2f, 0.12f}, 26);
    Tweens().ShakeRotation(*contentUI, 0.32f, 5, 20);
}

void SceneBaseCard::Flash(Color color) {
    if (!object_) return;
    for (Image* image : {cardBgUI.Get(), picUI.Get()}) {
        Tweens().Stop(*image);
        image->color = color;
        Tweens().Tint(*image, {}, 0.22f).SetEase(Ease::OutQuad);
    }
}

void SceneBaseCard::Bounce() {
    if (object_) Tweens().ShakeRotation(*contentUI, 0.3f, 5, 10);
}

CountDown SceneBaseCard::Lunge(Vec2 worldTarget, float seconds) {
    if (!object_ || !isShow) return {};
    // Draws back, strikes, and is home again after as long; the hit is when it touches.
    const Vec2 way = object_->ToLocal(worldTarget) * 0.55f;
    SetAddSortLayer(MoveLayer);
    const auto self = shared_from_this();
    return Ending(Tweens().Move(*contentUI, way, seconds).SetEase(Ease::InBack)).End([self, seconds] {
        if (!self->object_) return;
        Ending(Tweens().Move(*self->contentUI, {}, seconds).SetEase(Ease::OutCubic),
               [self] { self->ResetSortLayer(MoveLayer); });
    });
}

// ---- Above and below -----------------------------------------------------------------------------------------------

void SceneBaseCard::Sort(unsigned flags) {
    currentLayer = flags;
    if (!contentUI) return;
    // What is chosen stands above the veil over the board, and what a guide points at above all of that.
    constexpr int below = 320, guide = 410, boss = 20, move = 100, firstLook = 10, nextLook = 2;
    int offset = BaseLayer() - below;
    if (Has(GuideLayer)) {
        offset = guide;
    } else if (Has(SelectLayer)) {
        offset = BaseLayer() - 10;
    } else {
        if (Has(BossLayer)) offset += boss;
        if (Has(MoveLayer)) offset += move;
        int looks = 0;
        for (SortFlag look : {GrayLayer, BurningLayer, DollLayer, FreezeLayer}) looks += Has(look);
        if (looks > 0) offset += firstLook + nextLook * (looks - 1);
    }
    contentUI->orderShift = offset;
    // A guide's taps are for its own window, which lies over the board.
    object_->touchable = !Has(GuideLayer);
}

void SceneBaseCard::SetSelect(int iconType) {
    SetAddSortLayer(SelectLayer);
    // An empty cell can be chosen too: then there is only the frame.
    if (!Draws()) return;
    if (!isShow) {
        object_->SetActive(true);
        for (Image* image : {cardBgUI.Get(), picUI.Get()}) image->SetEnabled(false);
    }
    Keep(selectBorder, true, *contentUI, c.get());
    selectBorder->Show(iconType);
}

void SceneBaseCard::ResetSelect() {
    ResetSortLayer(SelectLayer);
    selectBorder.reset();
    if (!object_ || isShow) return;
    object_->SetActive(false);
    cardBgUI->SetEnabled(true);
    picUI->SetEnabled(true);
}

void SceneBaseCard::OnAttack(MoveDir dir, float pro, const std::vector<ViewPtr>& targets) {
    if (!Draws()) return;
    Keep(arrow, true, *contentUI);
    arrow->SetDir(dir);
    attacks.resize(targets.size());
    for (std::size_t i = 0; i < targets.size(); ++i) {
        Keep(attacks[i], true, *cardLayer_);
        attacks[i]->SetPro(pro);
        if (const auto* target = dynamic_cast<SceneBaseCard*>(targets[i].get()))
            attacks[i]->object().SetLocalPosition(target->LocalPos());
    }
}

void SceneBaseCard::StopAttack() {
    attacks.clear();
    arrow.reset();
}

}  // namespace duskvale
