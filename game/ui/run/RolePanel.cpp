#include "game/ui/run/RolePanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "game/board/BoardPicture.h"
#include "game/board/effects/CardEffects.h"
#include "game/board/effects/TextType.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CfgManager.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/ShieldTags.h"
#include "game/rules/tags/TagIds.h"
#include "game/ui/GoodsImage.h"

namespace duskvale {

using engine::Color;
using engine::Ease;
using engine::Vec2;

void RolePanel::Describe(engine::Fields& fields) {
    fields("avatar", avatar)("border", border)("nameText", nameText)("hpText", hpText)("hcText", hcText);
    fields("hpBar", hpBar)("dollHpBar", dollHpBar)("avatarParticle", avatarParticle)("isReverse", isReverse);
}

void RolePanel::Init(const RolePtr& of) {
    role = of;
    object().SetActive(role != nullptr);
    if (!role) return;
    if (const StartRoleInfo* user = Run().GetGameUserCfg(role->userId)) {
        ShowGoods(*avatar, user->avatar);
        ShowGoods(*border, user->avatarBorder);
        nameText->SetText(CfgManager::GetName(user->nickName));
    }
    ShowHp();
    ShowHandCount();
    ShowDoll();
}

void RolePanel::SetHp(const RoleHpChangeData&) {
    if (!object().activeSelf()) return;
    const float most = static_cast<float>(std::max(role->originalMaxHp, 1));
    PlayHpPiece(static_cast<float>(shownHp) / most, static_cast<float>(role->nowHp) / most);
    ShowHp();
}

void RolePanel::PlayHpPiece(float from, float to) {
    constexpr const char* name = "hpBarEffect";
    constexpr float seconds = 0.5f, tilt = 15;
    engine::Object* piece = from == to ? nullptr : RM::GetPrefab(name);
    if (!piece) return;
    const bool isGain = to > from;
    Extends::SetParentInSpriteGroup(*piece, *hpBar);
    const auto [least, most] = std::minmax({std::clamp(from, 0.0f, 1.0f), std::clamp(to, 0.0f, 1.0f)});
    piece->SetAnchors({isReverse ? 1 - most : least, 0}, {isReverse ? 1 - least : most, 1});
    piece->SetAnchoredPosition({});
    piece->SetSizeDelta({0, -10});
    piece->SetRotation(0);
    piece->SetActive(true);
    engine::Image& image = *piece->Get<engine::Image>();
    image.color = isGain ? Color{0.15f, 0.85f, 0.04f, 1} : Color{0.8f, 0.03f, 0.04f, 1};
    if (isGain) {
        PlaySound(SoundConfig::Effect::heal);
    } else {
        const float side = isReverse ? -1 : 1;
        Tweens().Rotate(*piece, -tilt * side, seconds).SetEase(Ease::OutCubic);
        Tweens().Move(*piece, piece->localPosition() + Vec2{5 * side, -10}, seconds).SetEase(Ease::OutCubic);
    }
    Tweens().Fade(image, 0, seconds).OnEnd([piece] { RM::BackToCache(name, *piece); });
}

void RolePanel::SetMaxHp(const RoleMaxHpChangeData&) {
    if (object().activeSelf()) ShowHp();
}

void RolePanel::ShowHp() {
    shownHp = role->nowHp;
    SetBar(*hpBar, static_cast<float>(shownHp) / static_cast<float>(std::max(role->originalMaxHp, 1)));
    SetText(0);
}

void RolePanel::SetText(int dollHp) {
    std::string text = std::to_string(role->nowHp) + " / " + std::to_string(role->originalMaxHp);
    if (dollHp > 0) text += "  <color=#FF0>(" + std::to_string(dollHp) + ")</color>";
    hpText->SetText(text);
}

void RolePanel::SetHc(const HandCardChangeData& change) {
    if (!object().activeSelf()) return;
    ShowHandCount();
    CardEffects::PlayNumberEffect(change.add ? 1 : -1, TextType::Of(NumberStyle::HandCard), PlaceOf(Spot::Hand));
}

void RolePanel::ShowHandCount() {
    if (!role) return;
    const int count = static_cast<int>(role->handCards.size());
    const bool isTooMany = count > role->maxHandCards;
    hcText->SetText(std::to_string(count) + "/" + std::to_string(role->maxHandCards));
    hcText->color = isTooMany ? Color{1, 0.25f, 0.2f, 1} : Color{};
    if (isTooMany && role == RoleCard::Me) EM::Send(TutorialCues::TooManyHandCards);
}

void RolePanel::SetDoll(const RoleDollChangeData&) {
    if (object().activeSelf()) ShowDoll();
}

void RolePanel::ShowDoll() {
    const auto doll = role->GetTag<DollTag>(TagIds::BiHu);
    const int left = doll ? std::max(doll->Left(), 0) : 0;
    dollHpBar->SetActive(left > 0);
    avatarParticle->SetActive(left > 0);
    if (left > 0) SetBar(*dollHpBar, static_cast<float>(left) / static_cast<float>(std::max(doll->Max, 1)));
    SetText(left);
    if (SceneBaseCard* view = BoardPicture::Of(Board().GetRoleCardView(role))) view->SetDollEffect();
}

Vec2 RolePanel::PlaceOf(Spot::Part part) const {
    switch (part) {
        case Spot::HpBar:
            return hpBar->worldPosition() + Vec2{hpBar->size().x / 2, 0};
        case Spot::Hand:
            return hcText->object().worldPosition();
        default:
            return avatar->object().worldPosition();
    }
}

void RolePanel::FlashHpBar() {
    // On the red of the bar it is a pale red.
    constexpr Color pale{1.3f, 3, 3, 1};
    engine::Image& fill = engine::PartOf<engine::Image>(*hpBar, "fill");
    Tweens().Stop(fill);
    fill.color = pale;
    Tweens().Tint(fill, {}, 2).SetEase(Ease::OutCubic);
    Tweens().ShakePosition(*hpBar, 0.3f, {6, 3}, 20);
}

}  // namespace duskvale
