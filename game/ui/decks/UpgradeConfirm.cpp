#include "game/ui/decks/UpgradeConfirm.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/base/Json.h"
#include "engine/input/Input.h"
#include "engine/scene/PartOf.h"
#include "engine/ui/ScrollView.h"
#include "game/board/effects/CardEffects.h"
#include "game/data/LangTools.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetEvents.h"
#include "game/net/ReceiveEventLogic.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/tags/TagFactory.h"
#include "game/ui/PriceText.h"
#include "game/ui/RewardItem.h"
#include "game/ui/Shortage.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/decks/LuckyHelp.h"

namespace duskvale {

namespace {

constexpr engine::Color gainedColor{1, 0.95f, 0.8f, 1};
constexpr engine::Color unGainedColor{0.55f, 0.52f, 0.62f, 1};

// Looks at a card as it is at another level.
template <class Look>
void AtLevel(NormalCard& card, int level, Look look) {
    const int before = std::exchange(card.baseLv, level);
    look();
    card.baseLv = before;
}

bool IsDeckFull() {
    const auto* editor = UIM::Get<EditCardGroup>();
    return editor && editor->IsFull();
}

}  // namespace

void UpgradeConfirm::CardUpgradeResult(const NetEventData& event) {
    if (event.code != 0) ReceiveEventLogic::DoErrorCodeHandle(event);
    const auto asked = ReadRequest<Requests::CardUpgrade>(event.request, {});
    auto* window = UIM::Get<UpgradeConfirm>();
    // It may come late, when he looks at another card.
    if (!window || !window->card || window->card->cardData->Id() != asked.cardId) return;
    window->UpgradeResult(event.code == 0 && event.data == "true", asked.level);
}

// --- Opening and closing

void UpgradeConfirm::Describe(engine::Fields& fields) {
    fields("cardBox", cardBox)("btn", btn)("closeButton", closeButton)("groupBtn", groupBtn)("describe", describe);
    fields("btnText", btnText)("groupText", groupText)("contentBox", contentBox)("cailiaoBox", cailiaoBox);
    fields("PlusInfoBox", PlusInfoBox)("PlusInfoText", PlusInfoText)("helpBtn", helpBtn);
}

void UpgradeConfirm::OnCreated() {
    btn->SetClick([this] { ClickUpgrade(); });
    groupBtn->SetClick([this] { ClickGroup(); });
    helpBtn->SetClick([] { UIM::Open<LuckyHelp>(); });
    LeaveWith(*closeButton, *this, [this] { ClickClose(); });
    int level = 0;
    for (const auto& row : contentBox->children())
        Extends::AddClick(
            *row, [this, level = ++level] { ShowTags(level); }, false);
}

void UpgradeConfirm::OnOpen() {
    _isAnimation = _isPlusInfoBoxShow = false;
    PlusInfoBox->SetActive(false);
    const auto refresh = [this] {
        if (!_isAnimation && card) Refresh();
    };
    Listen<GoodsChanged>(refresh);
    Listen<CardLevelsChanged>(refresh);
    Listen<RequestFailed>([this](const RequestFailed& request) {
        if (request.at == &Requests::CardUpgrade::at) Refresh();
    });
}

void UpgradeConfirm::OnPopup() {
    EM::Send(TutorialCues::CardUpgradeOpened);
}

void UpgradeConfirm::ClickClose() {
    if (!_isAnimation) UIM::Close(*this);
}

// --- What is shown

void UpgradeConfirm::SetData(UpgradeItem& opener) {
    item = opener;
    card = opener.card();
    contentBox->GetAbove<engine::ScrollView>()->JumpToStart();
    Refresh();
}

void UpgradeConfirm::Refresh() {
    _isAnimation = false;
    closeButton->object().SetAlpha(1);
    playerLv = UserCardsData::GetUserCardLv(card->cardData->Id());
    cardBox->SetData(card, UpgradeItem::Large);
    describe->SetText(LangTools::GetLocalRemark(*card->cardData));
    SetLevelData();
    SetCostData();
    SetUpgradeButton();
    groupText->SetText(card->isEquip ? "移出卡组" : "放入卡组");
    groupBtn->object().SetActive(playerLv > 0);
    groupBtn->DisableFor(card->isEquip || !IsDeckFull() ? "" : EditCardGroup::fullTip);
}

void UpgradeConfirm::SetLevelData() {
    NormalCard& data = *card->cardData;
    int level = 0;
    for (const auto& row : contentBox->children()) {
        ++level;
        row->SetActive(level <= data.MaxLevel());
        if (level > data.MaxLevel()) continue;
        auto& title = engine::PartOf<engine::Text>(*row, "title");
        auto& content = engine::PartOf<engine::Text>(*row, "content");
        title.SetText("等级" + std::to_string(level));
        AtLevel(data, level, [&] { content.SetText(LangTools::GetLocalSkillRemark(data)); });
        constexpr float least = 44, margin = 16;
        const float height = content.PreferredHeight(content.object().size().x) + margin;
        row->SetSize({row->size().x, std::max(least, height)});
        title.color = content.color = level <= playerLv ? gainedColor : unGainedColor;
    }
}

void UpgradeConfirm::SetCostData() {
    const auto* cost = UpgradeCostManager::GetCardUpgradeCost(card->cardData->Id(), playerLv);
    std::vector<std::pair<const GoodsCfg*, int>> goods;
    if (cost && playerLv < card->cardData->MaxLevel())
        for (const auto& [id, count] : *cost)
            if (const GoodsCfg* cfg = GoodsManager::GetGameGoods(id)) goods.emplace_back(cfg, count);
    std::stable_sort(goods.begin(), goods.end(),
                     [](const auto& a, const auto& b) { return a.first->goodsType < b.first->goodsType; });
    std::size_t place = 0;
    for (const auto& shown : cailiaoBox->children()) {
        shown->SetActive(place < goods.size());
        if (place >= goods.size()) continue;
        const auto& [cfg, needed] = goods[place++];
        const int owned = UserGoodsData::GetGoodsNum(cfg->id);
        engine::PartOf<RewardItem>(*shown, "item").SetData(GameGoods::Create(*cfg, -1));
        engine::PartOf<engine::Text>(*shown, "nameText").SetText(cfg->goodsName);
        engine::PartOf<engine::Text>(*shown, "count").SetText(PriceText(owned, needed));
    }
}

void UpgradeConfirm::SetUpgradeButton() {
    const auto* cost = UpgradeCostManager::GetCardUpgradeCost(card->cardData->Id(), playerLv);
    btn->object().SetActive(playerLv < card->cardData->MaxLevel());
    btnText->SetText(playerLv > 0 ? "强化" : "合成");
    btn->DisableFor(cost ? Shortage(*cost) : "这张牌还不能合成");
}

// --- What a level's effects mean

void UpgradeConfirm::ShowTags(int level) {
    std::string text;
    AtLevel(*card->cardData, level, [&] {
        for (const InitTagVo& info : card->cardData->ExistTags()) {
            const TagPtr tag = TagFactory::CreateTag(info.tagId, info.tagTurn, info.InitParam());
            if (!tag) continue;
            text +=
                (text.empty() ? "<b>" : "\n<b>") + info.GetTagDisplayName() + "</b>:" + LangTools::GetLocalRemark(*tag);
        }
    });
    if (text.empty()) return;
    PlusInfoText->SetText(text);
    Tweens().Stop(*PlusInfoBox);  // it may still fade out
    PlusInfoBox->SetActive(true);
    PlusInfoBox->SetAlpha(0);
    Tweens().Fade(*PlusInfoBox, 1, 0.5f).OnEnd([this] { _isPlusInfoBoxShow = true; });
}

void UpgradeConfirm::OnFrame(float) {
    if (!_isPlusInfoBoxShow || !engine::Engine::Get().input().wentDown()) return;
    _isPlusInfoBoxShow = false;
    Tweens().Fade(*PlusInfoBox, 0, 0.5f).OnEnd([this] { PlusInfoBox->SetActive(false); });
}

// --- The next level

void UpgradeConfirm::ClickUpgrade() {
    if (_isAnimation) return;
    _isAnimation = true;
    btn->object().SetActive(false);
    SendEventLogic::Ask(Requests::CardUpgrade{card->cardData->Id(), playerLv});
}

void UpgradeConfirm::UpgradeResult(bool success, int before) {
    constexpr int composeMs = 1000, order = 350;
    constexpr float seconds = 2;
    if (!success) return Refresh();
    _isAnimation = true;
    btn->object().SetActive(false);
    const engine::Vec2 place = cardBox->object().worldPosition();
    const auto refresh = [self = engine::Ref(*this)] {
        if (self && self->isOpen) self->Refresh();
    };
    if (before > 0) {
        PlaySound(SoundConfig::Effect::flash6);
        CardEffects::PlayBurst(Burst::Upgrade, place, card->cardData->BaseColor(), order, 2).End(refresh);
        return;
    }
    closeButton->object().SetAlpha(0);  // back with the next refresh
    CardEffectParticles::Play("particleShockBig", place, seconds, order);
    PlaySound(SoundConfig::Effect::magic12);
    FM::Delay(composeMs, {this, [refresh] {
                              PlaySound(SoundConfig::Effect::explosive2);
                              Tweens().ShakePosition(UIM::Layer(3), 0.25f, {15, 15}, 12);
                              refresh();
                          }});
}

// --- The deck

void UpgradeConfirm::ClickGroup() {
    if (_isAnimation) return;
    const bool isAdded = !card->isEquip;
    if (item && item->card() == card) item->DoEffect(isAdded);
    if (isAdded) {
        EM::Send(DeckCardAdded{card});
    } else {
        EM::Send(DeckCardRemoved{card});
    }
    UIM::Close(*this);
}

}  // namespace duskvale
