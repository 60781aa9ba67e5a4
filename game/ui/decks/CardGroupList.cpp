#include "game/ui/decks/CardGroupList.h"

#include "engine/assets/Fields.h"
#include "game/data/TutorialCues.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/GroupManager.h"
#include "game/data/stores/UserCardsData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/CardPictures.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/pvp/PvpWindow.h"
#include "game/ui/role/RoleSelectWindow.h"

namespace duskvale {

// --- A deck

void CardGroupBtn::Describe(engine::Fields& fields) {
    fields("deckBox", deckBox)("addBox", addBox)("useState", useState)("cards", cards)("groupName", groupName);
    fields("useBtn", useBtn);
}

void CardGroupBtn::OnLoaded() {
    Extends::AddClick(object(), [this] { OnClick(); });
    useBtn->SetClick([this] { SendEventLogic::Ask(Requests::SwitchCardSet{data->id}); });
}

void CardGroupBtn::SetGroupData(std::shared_ptr<CardSetNode> deck) {
    data = std::move(deck);
    const bool isNamed = data && !data->setName.empty();
    deckBox->SetActive(isNamed);
    addBox->SetActive(!isNamed);
    if (!isNamed) return;
    groupName->SetText(data->setName);
    useBtn->object().SetActive(data->isUsing != 1);
    useState->SetActive(data->isUsing == 1);
    ShowCardPictures(*cards, data->cardId);
}

void CardGroupBtn::OnClick() {
    UIM::Open<EditCardGroup>(
        [deck = data](EditCardGroup& editor) { editor.OpenSuccess(deck.get(), CardSetData::Instance->GetIndex()); });
}

// --- The list

void CardGroupList::Describe(engine::Fields& fields) {
    fields("btn", btn)("scoreText", scoreText);
    engine::Ref<engine::Object> groups;
    fields("groups", groups);
    groupBtns = groups->GetAllBelow<CardGroupBtn>();
}

void CardGroupList::OnCreated() {
    constexpr int readyCards = 20;
    LeaveWith(*btn, *this, [this] { OnClickClose(); });
    RM::CreateCache("upgradeItem", readyCards);
}

void CardGroupList::OnOpen() {
    Listen<CardSetsChanged>([this] { RefreshGroupData(); });
    Listen<CardSetSelected>([this] { RefreshGroupData(); });
    Listen<CardScoreChanged>([this] { RefreshCardScore(); });
    Listen<CardLevelsChanged>([] { SendEventLogic::Ask(Requests::CardScore{}); });
    SendEventLogic::Ask(Requests::CardScore{});
    RefreshCardScore();
    RefreshGroupData();
    EM::Send(TutorialCues::DeckListOpened, {}, false);
}

void CardGroupList::RefreshCardScore() {
    scoreText->SetText("卡牌评分: <color=#1DD422>" + std::to_string(GroupManager::allCardScore) + "</color>");
}

void CardGroupList::RefreshGroupData() {
    std::vector<CardSetData::Deck> decks;
    for (const auto& [id, deck] : CardSetData::Instance->allSet) decks.push_back(deck);
    decks.resize(groupBtns.size());
    for (std::size_t i = 0; i < groupBtns.size(); ++i) groupBtns[i]->SetGroupData(decks[i]);
}

void CardGroupList::OnClickClose() {
    // Over the choice of a role it was only a look aside.
    if (UIM::IsShow<RoleSelectWindow>()) return UIM::Close(*this);
    isForMatches ? UIM::Switch<PvpWindow>(WindowSwitchMode::Frog) : UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog);
}

}  // namespace duskvale
