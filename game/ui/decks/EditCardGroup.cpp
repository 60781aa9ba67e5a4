#include "game/ui/decks/EditCardGroup.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "engine/ui/ScrollView.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/HttpEventSender.h"
#include "game/net/NetEvents.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/ui/ItemTips.h"
#include "game/ui/decks/CardFilter.h"
#include "game/ui/decks/CardGroupPage.h"
#include "game/ui/decks/CardGroupRename.h"

namespace duskvale {

using engine::Ease;

namespace {

constexpr float stripStep = 62.5f;  // cards in the strip overlap

engine::Vec2 StripPlace(std::size_t index) {
    constexpr float first = CardGroupPage::cardWidth * EditCardGroup::scale / 2;
    return {first + stripStep * static_cast<float>(index), 0};
}

std::string NewName(int index) {
    constexpr std::array setNames = {"卡组一", "卡组二", "卡组三", "卡组四", "卡组五", "卡组六"};
    return setNames[static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(setNames.size()) - 1))];
}

}  // namespace

// --- Opening and closing

void EditCardGroup::Describe(engine::Fields& fields) {
    fields("groupName", groupName)("groupCount", groupCount)("pageNum", pageNum)("ingroup", ingroup);
    fields("effectBox", effectBox)("hideObj", hideObj)("stripHint", stripHint)("caiLiaoGroup", caiLiaoGroup)(
        "cardFilter", cardFilter);
    fields("cardScroll", cardScroll)("rename", rename)("back", back)("next", next)("previous", previous);
}

void EditCardGroup::OnCreated() {
    rename->SetClick([] { UIM::Open<CardGroupRename>(); });
    LeaveWith(*back, *this, [this] { ClickClose(); });
    next->SetClick([this] { ShowPage(curPage + 1); });
    previous->SetClick([this] { ShowPage(curPage - 1); });
    cardFilter->onSelect = [this](int) { RefreshList(true); };
    cardScroll->makeCell = CardGroupPage::Make;
    BuildAllCards();
    // The window is closed by then.
    EM::Add<RequestFailed>(this, [this](const RequestFailed& request) {
        const bool mayArriveYet = request.end == RequestEnd::Lost || request.end == RequestEnd::Failed;
        if (request.at == &Requests::EditCardSet::at && mayArriveYet) AskToSendAgain();
    });
}

void EditCardGroup::OnOpen() {
    Listen<GoodsChanged>([this] {
        RefreshCaiLiao();
        cardScroll->ForceRefresh();
    });
    Listen<CardLevelsChanged>([this] {
        RefreshList(false);
        RefreshInGroup(false);
    });
    Listen<DeckCardAdded>([this](const DeckCardAdded& event) { EquipCard(event.card); });
    Listen<DeckCardRemoved>([this](const DeckCardRemoved& event) { UnloadCard(event.card); });
    Listen<DeckRenamed>([this](const DeckRenamed& event) {
        setNode.setName = event.name;
        groupName->SetText(event.name);
    });
}

void EditCardGroup::OnClosed() {
    for (const auto& item : std::exchange(inGroupItem, {}))
        if (item) item->Back();
}

void EditCardGroup::OnResize() {
    if (isOpen) RefreshList(false);
}

void EditCardGroup::OpenSuccess(const CardSetNode* deck, int index) {
    stored = deck ? *deck : CardSetNode{-1, NewName(index), std::vector<int>(maxCard), 0, 0};
    setNode = stored;
    groupName->SetText(setNode.setName);
    cardFilter->Reset();
    inGroupCards.clear();
    for (const DeckCard& card : _allCards) {
        const auto& ids = setNode.cardId;
        card->isEquip = std::find(ids.begin(), ids.end(), card->cardData->Id()) != ids.end();
        if (card->isEquip) inGroupCards.push_back(card);
    }
    RefreshList(true);
    RefreshCaiLiao();
    RefreshInGroup(true);
    PlaySound(SoundConfig::Effect::cardUnfold);
    EM::Send(TutorialCues::DeckEditorOpened, {}, false);
}

// --- The collection

void EditCardGroup::BuildAllCards() {
    for (const auto& [id, card] : CardTables::AllCards()) {
        if (card.cardHiddenMode == 1 || card.evaluate == 0) continue;
        if (const NormalCardPtr made = CardFactory::CreateCard(id))
            _allCards.push_back(std::make_shared<UpgradeItemData>(UpgradeItemData{made}));
    }
    std::stable_sort(_allCards.begin(), _allCards.end(), [](const DeckCard& a, const DeckCard& b) {
        return std::pair(a->cardData->DataType(), a->cardData->Id()) <
               std::pair(b->cardData->DataType(), b->cardData->Id());
    });
}

// Owned cards first, then those that could be had now.
std::vector<DeckCard> EditCardGroup::ShownCards() const {
    constexpr std::array kinds = {CardType::Equip, CardType::Food, CardType::Prop, CardType::Magic};
    std::vector<DeckCard> owned, composable, others;
    for (const DeckCard& card : _allCards) {
        const int kind = cardFilter->Selected(), id = card->cardData->Id();
        if (kind != CardFilter::All && card->cardData->DataType() != kinds[static_cast<std::size_t>(kind)]) continue;
        const auto* cost = UpgradeCostManager::GetCardUpgradeCost(id, 0);
        if (UserCardsData::GetUserCardLv(id) > 0)
            owned.push_back(card);
        else if (cost && UserGoodsData::CanPay(*cost))
            composable.push_back(card);
        else
            others.push_back(card);
    }
    owned.insert(owned.end(), composable.rbegin(), composable.rend());
    owned.insert(owned.end(), others.begin(), others.end());
    return owned;
}

void EditCardGroup::RefreshList(bool backToStart) {
    const int rows = std::max(3, static_cast<int>(cardScroll->object().size().y / CardGroupPage::cardHeight));
    const std::vector<DeckCard> cards = ShownCards();
    const auto onPage = static_cast<std::size_t>(rows * CardGroupPage::columns);
    std::vector<ScrollData> pages;
    for (std::size_t at = 0; at < cards.size(); at += onPage) {
        const std::size_t end = std::min(cards.size(), at + onPage);
        pages.push_back(ScrollData::Of(CardGroupPage::Cards(cards.begin() + static_cast<std::ptrdiff_t>(at),
                                                            cards.begin() + static_cast<std::ptrdiff_t>(end))));
    }
    maxPage = static_cast<int>(pages.size());
    cardScroll->ClearData();
    cardScroll->AddDataList(pages);
    cardScroll->ForceRefresh();
    if (!backToStart && curPage < maxPage) return ShowPage(curPage);
    curPage = 0;
    pageTween.Kill();
    cardScroll->scroll->content->SetAnchoredPosition({0, 0});
    ShowPage(0);
}

void EditCardGroup::ShowPage(int page) {
    constexpr float seconds = 0.3f;
    if (page != curPage) {
        PlaySound(SoundConfig::Effect::pageRoll);
        pageTween.Kill();
        pageTween = Tweens()
                        .MoveAnchored(*cardScroll->scroll->content,
                                      {-CardGroupPage::width * static_cast<float>(page), 0}, seconds)
                        .SetEase(Ease::OutCubic);
    }
    curPage = page;
    previous->object().SetActive(page > 0);
    next->object().SetActive(page + 1 < maxPage);
    ShowPageNum();
}

// A mark for each page.
void EditCardGroup::ShowPageNum() {
    const auto& marks = pageNum->children();
    while (static_cast<int>(marks.size()) < maxPage) {
        engine::Object* made = RM::GetPrefab("pageNum");
        if (!made) return;
        Extends::SetParentInSpriteGroup(*made, *pageNum);
    }
    for (int i = 0; i < static_cast<int>(marks.size()); ++i) {
        const auto& mark = marks[static_cast<std::size_t>(i)];
        mark->SetActive(i < maxPage);
        engine::PartOf(*mark, "mark").SetActive(i == curPage);
    }
}

engine::Vec2 EditCardGroup::CollectionPos() const {
    return cardScroll->object().worldPosition();
}

void EditCardGroup::RefreshCaiLiao() {
    std::vector<const GoodsCfg*> materials = GoodsManager::GetAllByType(GoodsType::UpgradeMaterial);
    std::erase_if(materials, [](const GoodsCfg* goods) { return goods->subType < 2 || goods->subType > 5; });
    for (std::size_t i = 0; i < materials.size(); ++i) {
        if (i >= caiLiaoGroup->children().size()) {
            engine::Object* made = RM::GetPrefab("iconCount");
            if (!made) return;
            Extends::SetParentInSpriteGroup(*made, *caiLiaoGroup);
            engine::PartOf<engine::Image>(*made, "icon").sprite = RM::GetSprite(materials[i]->res);
            Extends::AddClick(
                *made, [goods = materials[i]] { ItemTips::Open(GameGoods::Create(*goods, -1)); }, true);
        }
        const std::string count = Tools::GetNumStr(UserGoodsData::GetGoodsNum(materials[i]->id));
        engine::PartOf<engine::Text>(*caiLiaoGroup->children()[i], "text").SetText(count);
    }
}

// --- The deck

engine::Vec2 EditCardGroup::GetCardGroupFirstPos() const {
    return hideObj->worldPosition();
}

void EditCardGroup::RefreshInGroup(bool animated) {
    for (const auto& item : std::exchange(inGroupItem, {}))
        if (item) item->Back();
    for (const DeckCard& card : inGroupCards)
        if (UpgradeItem* item = UpgradeItem::Take(*ingroup, card, UpgradeItem::Deck)) {
            item->object().SetAnchors({0, 0.5f}, {0, 0.5f});
            item->object().SetScale(scale);
            item->object().SetAnchoredPosition(StripPlace(0));
            inGroupItem.push_back(*item);
        }
    ShowDeck(animated);
}

void EditCardGroup::ShowDeck(bool animated) {
    constexpr float seconds = 0.3f, delay = 0.1f;
    for (std::size_t i = 0; i < inGroupItem.size(); ++i) {
        engine::Object& item = inGroupItem[i]->object();
        item.MoveToFront();  // each lies on the one to its left
        if (animated)
            Tweens().MoveAnchored(item, StripPlace(i), seconds).SetDelay(delay).SetEase(Ease::OutBack);
        else
            item.SetAnchoredPosition(StripPlace(i));
    }
    stripHint->SetActive(inGroupCards.empty());
    groupCount->SetText(std::to_string(inGroupCards.size()) + "/" + std::to_string(maxCard));
    ingroup->SetSize({stripStep * static_cast<float>(inGroupCards.size() + 1), ingroup->size().y});
    ingroup->SetAnchoredPosition({0, 0});
}

void EditCardGroup::EquipCard(const DeckCard& card) {
    if (card->isEquip) return;
    if (IsFull()) return GameTips::Open(fullTip);
    card->isEquip = true;
    inGroupCards.insert(inGroupCards.begin(), card);
    if (UpgradeItem* item = UpgradeItem::Take(*ingroup, card, UpgradeItem::Deck)) {
        item->object().SetAnchors({0, 0.5f}, {0, 0.5f});
        item->object().SetScale(scale);
        item->object().SetAnchoredPosition(StripPlace(0));
        inGroupItem.insert(inGroupItem.begin(), *item);
    }
    ShowDeck(true);
    RefreshList(false);
}

void EditCardGroup::UnloadCard(const DeckCard& card) {
    card->isEquip = false;
    std::erase(inGroupCards, card);
    std::erase_if(inGroupItem, [&](const engine::Ref<UpgradeItem>& item) {
        if (item->card() != card) return false;
        item->Back();
        return true;
    });
    ShowDeck(true);
    RefreshList(false);
}

void EditCardGroup::AddGuideCard() {
    constexpr int most = 8;
    int added = 0;
    for (const DeckCard& card : std::vector(_allCards)) {
        if (added == most || IsFull()) return;
        if (card->isEquip || UserCardsData::GetUserCardLv(card->cardData->Id()) <= 0) continue;
        EquipCard(card);
        ++added;
    }
}

// --- Leaving

void EditCardGroup::ClickClose() {
    if (IsFull()) return CloseAndSend();
    Confirm::Open(
        "卡牌未放满9张，是否放弃更改？",
        [this](bool isOk) {
            if (isOk) UIM::Close(*this);
        },
        true);
}

void EditCardGroup::CloseAndSend() {
    setNode.cardId.resize(inGroupCards.size());
    std::transform(inGroupCards.begin(), inGroupCards.end(), setNode.cardId.begin(),
                   [](const DeckCard& card) { return card->cardData->Id(); });
    if (!setNode.HasSameContent(stored)) {
        sent = setNode;
        SendEventLogic::Ask(Requests::EditCardSet{sent});
    }
    UIM::Close(*this);
}

void EditCardGroup::AskToSendAgain() {
    Confirm::Open(
        "卡组可能没有保存，是否再试一次？",
        [deck = sent](bool isOk) {
            // The answer alone may have been lost, and a new deck must not become two.
            const auto& decks = CardSetData::Instance->allSet;
            const bool isKept = std::any_of(decks.begin(), decks.end(), [&deck](const auto& each) {
                return (deck.id < 0 || deck.id == each.first) && each.second->HasSameContent(deck);
            });
            if (isOk && !isKept) SendEventLogic::Ask(Requests::EditCardSet{deck});
        },
        true);
}

}  // namespace duskvale
