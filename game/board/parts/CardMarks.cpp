#include "game/board/parts/CardMarks.h"

#include "engine/draw/Belt.h"
#include "engine/particles/Particles.h"
#include "engine/scene/PartOf.h"
#include "engine/tween/Tween.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/cards/BaseData.h"

namespace duskvale {

using engine::Ease;
using engine::Object;

namespace {

const char* TemplateOf(BorderEffectType type) {
    switch (type) {
        case BorderEffectType::Boss:
            return "particleBossBorder";
        case BorderEffectType::Mysterious:
            return "particleMysteriousBorder";
        case BorderEffectType::Lv5:
            return "borderLevel5GameObject";
        case BorderEffectType::WuXuPai:
            return "particleGlitter";
        default:
            return "particleEliteBorder";
    }
}

}  // namespace

void CardQuality::SetQualityRes(const CardVo& record) {
    SetSprite("iconUI", record.GetCardQualityIcon());
    constexpr int highest = 5;
    if (record.GetCardQuality() < highest) return effect.reset();
    if (!effect) effect = std::make_unique<ParticlePart>("QualityEffect", object());
    engine::PartOf<engine::Image>(effect->object(), "icon").sprite = Picture("iconUI").sprite;
}

CardBorder::CardBorder(Object& parent, BorderEffectType type) : CardPart(TemplateOf(type), parent), type(type) {}

void CardBorder::SetColor(engine::Color color) {
    if (type == BorderEffectType::WuXuPai) Part("Glow").Get<engine::Particles>()->startColor = color;
}

CardSelectBorder::CardSelectBorder(Object& parent, const BaseData* card) : CardPart("CardSelectBorder", parent) {
    const engine::Color own = card ? card->BaseColor() : engine::Color{};
    Picture("lightUI").color = own.WithAlpha(1);
    Object& light = Part("lightUI");
    light.SetScale(1);
    Tweens().Scale(light, 1.06f, 0.5f).SetEase(Ease::InOutSine).SetLoops(-1, true);
}

void CardSelectBorder::Show(int iconType) {
    constexpr int frameOnly = 1;
    for (const char* icon : {"attIcon1UI", "attIcon2UI"}) Part(icon).SetActive(iconType != frameOnly);
}

Arrow::Arrow(Object& parent) : CardPart("Arrow", parent) {}

void Arrow::SetDir(MoveDir dir) {
    const float degrees = dir == MoveDir::Right ? 270 : dir == MoveDir::Down ? 180 : dir == MoveDir::Left ? 90 : 0;
    Part("contentUI").SetRotation(degrees);
}

Attack::Attack(Object& parent, const char* name, float reach) : CardPart(name, parent), reach(reach) {}

void Attack::SetPro(float pro) {
    const float apart = (1 - pro) * reach;
    object().SetAlpha(pro);
    Part("image1").SetLocalPosition({-apart, -apart});
    Part("image2").SetLocalPosition({apart, -apart});
}

AttackAim::AttackAim(Object& parent, Object& from) : Attack(parent, "attackAim", 50) {
    Part("line").Get<engine::Belt>()->from = from;
}

CardCrystal::CardCrystal(Object& parent) : CardPart("CardCrystal", parent) {}

void CardCrystal::SetData(const std::vector<int>& kinds) {
    static constexpr const char* frames[] = {"crystal1UI", "crystal2UI", "crystal3UI"};
    static constexpr const char* names[] = {"particleFlameRedGame", "particleFlameYellowGame", "particleFlameBlueGame"};
    for (std::size_t i = 0; i < flames.size(); ++i) {
        const int kind = i < kinds.size() ? kinds[i] : -1;
        if (flames[i].kind == kind) continue;
        flames[i] = {kind, nullptr};
        if (kind < 0 || kind >= 3) continue;
        flames[i].particles = std::make_unique<ParticlePart>(names[kind], Part(frames[i]));
        flames[i].particles->object().SetLocalPosition({});
    }
}

CardTeam::CardTeam(Object& parent, bool isRed) : CardPart("CardTeam", parent) {
    SetSprite("iconUI", isRed ? "group_red" : "group_blue");
    Part("frame").SetActive(isRed);
}

RoleGameMark::RoleGameMark(Object& parent, bool self) : CardPart("RoleGameMark", parent) {
    SetSprite("iconUI", self ? "icon_teamblue" : "icon_teamred");
    Object& icon = Part("iconUI");
    icon.SetScale(1);
    icon.SetLocalPosition({});
    constexpr float pace = 0.8f;
    Tweens().Scale(icon, engine::Vec2{0.8f, 1}, pace).SetLoops(-1, true);
    Tweens().MoveY(icon, 0.3f, pace).SetLoops(-1, true);
}

}  // namespace duskvale
