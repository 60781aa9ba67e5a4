#include "game/ui/run/DelCardPanel.h"

#include "engine/assets/Fields.h"
#include "engine/ui/ScrollView.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/ListCard.h"

namespace duskvale {

void DelCardPanel::Open() {
    UIM::Open<DelCardPanel>([](DelCardPanel& panel) { panel.SetData(); });
}

void DelCardPanel::Describe(engine::Fields& fields) {
    fields("numText", numText)("cards", cardParent);
}

void DelCardPanel::OnOpen() {
    if (auto* scroll = cardParent->GetAbove<engine::ScrollView>()) scroll->JumpToStart();
}

void DelCardPanel::SetData() {
    constexpr float between = 0.05f;
    ClearCards();
    isComplete = false;
    float delay = 0;
    for (const CardPtr& card : LevelMapData::Instance()->tempHc) {
        ListCard* shown = ListCard::Create(card, *cardParent);
        if (!shown) continue;
        shown->clickCall = [this](ListCard& chosen) { ChoiceCard(chosen); };
        shown->Show(CardDisplayType::Up, delay);
        cards.push_back(shown);
        delay += between;
    }
    constexpr float remarkHeight = 50;
    window->SetSize({window->size().x, ListCard::PanelHeight(cards.size()) + remarkHeight});
    RefreshNum();
    CheckComplete();
}

void DelCardPanel::RefreshNum() {
    const RoleCard& role = *RoleCard::Me;
    numText->SetText(std::to_string(role.handCards.size()) + "/" + std::to_string(role.maxHandCards));
}

void DelCardPanel::ChoiceCard(ListCard& chosen) {
    if (!chosen.isShow() || isComplete) return;
    const auto card = std::static_pointer_cast<NormalCard>(chosen.card());
    if (!LevelMapData::Instance()->KeepHandCard(card)) return;
    const engine::Vec2 from = chosen.object().worldPosition();
    chosen.Hide();
    if (auto* run = UIM::Get<GameWindow>()) run->hand().DrawHandCard(card, from, true);
    RefreshNum();
    CheckComplete();
}

void DelCardPanel::CheckComplete() {
    const RoleCard& role = *RoleCard::Me;
    const bool isFull = static_cast<int>(role.handCards.size()) >= role.maxHandCards;
    if (isComplete || (!isFull && !LevelMapData::Instance()->tempHc.empty())) return;
    isComplete = true;
    constexpr float seconds = 1.5f;
    std::vector<CountDown> burning;
    for (const auto& card : cards)
        if (card->isShow()) burning.push_back(card->Burning(seconds));
    if (!burning.empty()) PlaySound(SoundConfig::Effect::dissolve);
    CountDown::Start(burning).End([window = engine::Ref(*this)] {
        if (window && window->isOpen) UIM::Close(*window);
    });
}

void DelCardPanel::ClearCards() {
    for (const auto& card : std::exchange(cards, {}))
        if (card) card->Back();
}

void DelCardPanel::OnClosed() {
    ClearCards();
    // Not when the run was left in the middle of the choice.
    if (isComplete && BaseMapData::isGaming) LevelMapData::Instance()->EndDiscard();
}

}  // namespace duskvale
