#include "game/ui/run/UnlockCardPanel.h"

#include "engine/assets/Fields.h"
#include "engine/ui/ScrollView.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CardTables.h"
#include "game/data/stores/UserCardsData.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/run/ListCard.h"

namespace duskvale {

void UnlockCardPanel::Open(std::function<void()> closed) {
    const auto& ids = Run().unlockCardIds;
    if (!BaseMapData::InChapter() || ids.empty()) return closed();
    OpenWith({ids.begin(), ids.end()}, std::move(closed));
}

void UnlockCardPanel::OpenGuideCard() {
    std::vector<int> ids;
    for (const auto& [id, card] : CardTables::AllCards()) {
        const bool isHidden = card.cardHiddenMode == 1 && card.evaluate == 0;
        if (!isHidden && UserCardsData::GetUserCardLv(id) > 0) ids.push_back(id);
    }
    if (!ids.empty()) OpenWith(std::move(ids), {});
}

void UnlockCardPanel::OpenWith(std::vector<int> cardIds, std::function<void()> closed) {
    UIM::Open<UnlockCardPanel>([cardIds = std::move(cardIds), closed = std::move(closed)](UnlockCardPanel& panel) {
        panel.closed = closed;
        panel.SetData(cardIds);
    });
}

void UnlockCardPanel::Describe(engine::Fields& fields) {
    fields("cards", cardParent);
}

void UnlockCardPanel::OnCreated() {
    Extends::AddClick(
        mask->object(), [this] { UIM::Close(*this); }, false)
        .leadsBack = true;
}

void UnlockCardPanel::SetData(const std::vector<int>& cardIds) {
    constexpr float first = 0.1f, between = 0.08f;
    float delay = first;
    for (const int id : cardIds) {
        const NormalCardPtr card = CardFactory::CreateCard(id, 0);
        ListCard* shown = card ? ListCard::Create(card, *cardParent) : nullptr;
        if (!shown) continue;
        shown->Show(CardDisplayType::Scale, delay);
        cards.push_back(shown);
        delay += between;
    }
    window->SetSize({window->size().x, ListCard::PanelHeight(cards.size())});
    if (auto* scroll = cardParent->GetAbove<engine::ScrollView>()) scroll->JumpToStart();
    PlaySound(SoundConfig::Effect::light2);
}

void UnlockCardPanel::OnPopup() {
    EM::Send(TutorialCues::UnlockedCardsOpened);
}

void UnlockCardPanel::OnClosed() {
    for (const auto& card : std::exchange(cards, {}))
        if (card) card->Back();
    if (const auto call = std::exchange(closed, nullptr)) call();
    EM::Send(TutorialCues::UnlockedCardsClosed);
}

}  // namespace duskvale
