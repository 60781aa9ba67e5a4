#include "game/ui/decks/UpgradeItem.h"

#include "engine/assets/Fields.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/rules/cards/NormalCard.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/decks/UpgradeConfirm.h"

namespace duskvale {

using engine::Ease;

namespace {

constexpr const char* name = "upgradeItem";

// The player can pay for the next step.
bool IsAffordable(int cardId, int level) {
    const auto* cost = UpgradeCostManager::GetCardUpgradeCost(cardId, level);
    return cost && UserGoodsData::CanPay(*cost);
}

}  // namespace

void UpgradeItem::Describe(engine::Fields& fields) {
    fields("title", title)("cardVal", cardVal)("lvBadge", lvText)("image", image)("border", border);
    fields("cardValBg", cardValBg)("quality", quality)("redPoint", redPoint)("unlock", unlock);
    fields("keHeCheng", keHeCheng)("equipState", equipState);
    fields("progress", progress);
}

void UpgradeItem::OnLoaded() {
    progress->SetActive(false);
    button = object().Get<UIButton>();
    if (!button) return;
    button->isLongTouch = true;
    button->OnLongTouchProgress = [this](float part) {
        progress->SetActive(true);
        SetBar(*progress, part);
    };
    button->onPointerUp = [this] { progress->SetActive(false); };
    button->OnLongTouch = [this] { OnLongTouch(); };
    button->SetClick([this] { UIM::Open<UpgradeConfirm>([this](UpgradeConfirm& window) { window.SetData(*this); }); });
}

UpgradeItem* UpgradeItem::Take(engine::Object& parent, const DeckCard& card, Kind kind) {
    auto* item = RM::GetPrefab<UpgradeItem>(name);
    if (!item) return nullptr;
    Extends::SetParentInSpriteGroup(item->object(), parent);
    item->object().SetActive(true);
    item->object().SetAlpha(1);
    item->object().SetScale(1);
    item->SetData(card, kind);
    return item;
}

void UpgradeItem::Back() {
    Tweens().Stop(object());
    object().SetOrder({});
    object().touchable = true;
    card_.reset();
    RM::BackToCache(name, object());
}

void UpgradeItem::SetData(const DeckCard& card, Kind kind) {
    card_ = card;
    kind_ = kind;
    const NormalCard& data = *card->cardData;
    const int level = UserCardsData::GetUserCardLv(data.Id());
    const bool isOwned = level > 0, isLarge = kind == Large;
    const bool hasValue = (isOwned || isLarge) && data.ValEnable();
    image->sprite = RM::GetSprite(data.Pic());
    border->sprite = RM::GetSprite(data.Border());
    quality->sprite = RM::GetSprite(data.cfg->GetCardQualityIcon());
    quality->object().SetActive(isOwned || !isLarge);
    title->SetText(isOwned || isLarge ? data.GetName() : "");
    cardValBg->object().SetActive(hasValue);
    if (hasValue) {
        cardValBg->sprite = RM::GetSprite(data.Border() + "_1");
        cardVal->SetText(std::to_string(data.GetFinalVal()));
    }
    for (const auto& part : {image, border, quality, cardValBg}) part->material = isOwned ? nullptr : GrayMaterial();

    const bool canCompose = !isOwned && IsAffordable(data.Id(), 0);
    unlock->SetActive(!isOwned && !canCompose && !isLarge);
    keHeCheng->SetActive(canCompose && !isLarge);
    SetLv(kind == Collection ? level : 0);
    equipState->SetActive(kind == Collection && card->isEquip);
}

void UpgradeItem::SetLv(int level) {
    const int highest = card_->cardData->MaxLevel();
    lvText->SetLv(level, highest);
    redPoint->SetActive(level > 0 && level < highest && IsAffordable(card_->cardData->Id(), level));
}

bool UpgradeItem::CanUpgrade() const {
    return redPoint->activeSelf();
}

void UpgradeItem::OnLongTouch() {
    if (!isEffectCompleted) return;
    if (card_->isEquip) {
        if (kind_ == Collection) return GameTips::Open("已经装配在卡组中");
        DoEffect(false);
        return EM::Send(DeckCardRemoved{card_});
    }
    const auto* editor = UIM::Get<EditCardGroup>();
    if (!editor || editor->IsFull()) return GameTips::Open(EditCardGroup::fullTip);
    if (UserCardsData::GetUserCardLv(card_->cardData->Id()) <= 0) return GameTips::Open("解锁之后才能装配");
    DoEffect(true);
    EM::Send(DeckCardAdded{card_});
}

void UpgradeItem::DoEffect(bool isAdded) {
    constexpr float flight = 0.5f, fade = 0.3f;
    constexpr int order = 250;
    const auto* editor = UIM::Get<EditCardGroup>();
    UpgradeItem* copy = editor ? Take(editor->EffectBox(), card_, Deck) : nullptr;
    if (!copy) return;
    isEffectCompleted = false;
    PlaySound(isAdded ? SoundConfig::Effect::cardMove : SoundConfig::Effect::cardDiscard);
    engine::Object& flying = copy->object();
    flying.touchable = false;
    flying.SetOrder(order);
    flying.SetWorldPosition(object().worldPosition());
    flying.SetScale(isAdded ? 1 : EditCardGroup::scale);
    const engine::Vec2 target = isAdded ? editor->GetCardGroupFirstPos() : editor->CollectionPos();
    Tweens().MoveWorld(flying, target, flight).SetEase(Ease::OutCubic);
    Tweens().Scale(flying, isAdded ? EditCardGroup::scale : 1, flight).SetEase(Ease::OutCubic);
    const auto land = [self = engine::Ref(*this), copy] {
        if (self) self->isEffectCompleted = true;
        copy->Back();
    };
    Tweens().Fade(flying, 0, fade).SetDelay(flight - fade).SetEase(Ease::OutCubic).OnEnd(land);
    if (isAdded) DoAddEffect(order + 1);
}

// A ring of light opens over the card.
void UpgradeItem::DoAddEffect(int order) const {
    constexpr float seconds = 1;
    constexpr const char* light = "upgradeItemEffect";
    for (const auto sound :
         {SoundConfig::Effect::sparkle, SoundConfig::Effect::cardConfirm, SoundConfig::Effect::cardConfirm2})
        PlaySound(sound);
    CardEffectParticles::Play(light, object().worldPosition(), seconds, order);
}

}  // namespace duskvale
