#include "game/ui/decks/SelectCardGroup.h"

#include "engine/assets/Fields.h"
#include "game/data/stores/CardSetData.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/decks/EditCardGroup.h"

namespace duskvale {

// --- A deck

void CardGroupBtn2::Describe(engine::Fields& fields) {
    fields("setting", setting)("current", current)("selected", selected)("groupName", groupName);
}

void CardGroupBtn2::OnLoaded() {
    current->SetClick([this] { SendEventLogic::Ask(Requests::SwitchCardSet{data->id}); });
    setting->SetClick([this] {
        // The editor fills the screen, below the layer of this.
        UIM::Close<SelectCardGroup>();
        UIM::Open<EditCardGroup>([deck = data](EditCardGroup& editor) { editor.OpenSuccess(deck.get(), 0); });
    });
}

void CardGroupBtn2::SetGroupData(std::shared_ptr<CardSetNode> deck, bool isSelected) {
    data = std::move(deck);
    object().SetActive(data != nullptr);
    if (!data) return;
    groupName->SetText(data->setName);
    current->object().SetActive(!isSelected);
    selected->SetActive(isSelected);
}

// --- The picker

void SelectCardGroup::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn);
    groupBtns = object().GetAllBelow<CardGroupBtn2>();
}

void SelectCardGroup::OnCreated() {
    CloseWith(*closeBtn, *this);
}

void SelectCardGroup::OnOpen() {
    Listen<CardSetSelected>([this] { UIM::Close(*this); });
}

void SelectCardGroup::Open(int deckId) {
    std::vector<CardSetData::Deck> decks;
    for (const auto& [id, deck] : CardSetData::Instance->allSet) decks.push_back(deck);
    constexpr float frame = 144, line = 100;
    window->SetSize({window->size().x, frame + line * static_cast<float>(decks.size())});
    decks.resize(groupBtns.size());
    for (std::size_t i = 0; i < groupBtns.size(); ++i)
        groupBtns[i]->SetGroupData(decks[i], decks[i] && decks[i]->id == deckId);
}

}  // namespace duskvale
