/*
 * Shows the price of a rune's next star, asks for the upgrade and celebrates the gain. The button
 * only sends a request; the outcome arrives as RunesChanged, where the new rune is compared with
 * the one in data before OpenSuccess replaces it. A change of goods redraws the price alone.
 * Closing drops data, and both listeners take a null there as nothing to draw.
 */
#include "game/ui/runes/FuWenUpgrade.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/PriceText.h"
#include "game/ui/RewardItem.h"
#include "game/ui/Shortage.h"
#include "game/ui/runes/FuWenTips.h"

namespace duskvale {

void FuWenUpgrade::Describe(engine::Fields& fields) {
    fields("fuWenItem", fuWenItem)("expItem", expItem)("yijiekaItem", yijiekaItem)("exp", exp)("yijieka", yijieka);
    fields("nameTxt", nameTxt)("propertyName", propertyName)("propertyValue", propertyValue);
    fields("propertyAddValue", propertyAddValue)("fullText", fullText)("btnStar", btnStar);
    fields("upgradeBtn", upgradeBtn)("closeBtn", closeBtn)("noProperties", noProperties)("lightBurst", lightBurst);
}

void FuWenUpgrade::OnCreated() {
    CloseWith(*closeBtn, *this);
    upgradeBtn->SetClick([this] {
        // Puts out the light of the last upgrade, so that the next burst belongs to this request.
        lightBurst->SetActive(false);
        SendEventLogic::Ask(Requests::FuWenUpgrade{data->itemId});
    });
}

void FuWenUpgrade::OnOpen() {
    lightBurst->SetActive(false);
    Listen<RunesChanged>([this] { OnRunesChanged(); });
    Listen<GoodsChanged>([this] {
        // Goods can change while no rune is set, and ShowCost reads data without a check.
        if (data) ShowCost();
    });
}

void FuWenUpgrade::OnClosed() {
    data = nullptr;
    lightBurst->SetActive(false);
}

void FuWenUpgrade::OpenSuccess(const std::shared_ptr<FuWenData>& rune) {
    data = rune;
    const GameGoods goods = GameGoods::CreateByFuWenData(rune->itemId);
    fuWenItem->SetData(goods);
    nameTxt->SetText("<color=#" + goods.color + ">" + goods.name + "</color>");
    btnStar->sprite = RM::GetSprite(RuneGrade{rune->quality, rune->star}.StarSprite());
    const PropertyLines lines(*rune);
    noProperties->SetActive(rune->property.empty());
    propertyName->SetText(lines.names);
    propertyValue->SetText(lines.values);
    // Wipes the gain of an earlier upgrade. OnRunesChanged therefore writes its text after calling
    // this method.
    propertyAddValue->SetText("");
    ShowCost();
}

void FuWenUpgrade::ShowCost() {
    const UpgradeCostManager::Cost* cost = UpgradeCostManager::GetFuWenUpgradeCost(data->quality, data->star);
    upgradeBtn->object().SetActive(cost != nullptr);
    upgradeBtn->DisableFor(cost ? Shortage(*cost) : "");
    fullText->object().SetActive(!cost);
    // The cost is copied to a vector to reach its parts by slot number: the first goes to expItem,
    // the second to yijiekaItem.
    std::vector<std::pair<int, int>> needs;
    if (cost) needs.assign(cost->begin(), cost->end());
    const std::pair<RewardItem*, engine::Text*> slots[] = {{expItem.Get(), exp.Get()},
                                                           {yijiekaItem.Get(), yijieka.Get()}};
    std::size_t next = 0;
    for (const auto& [item, text] : slots) {
        // A slot without a need gets null and is hidden. At the last star there is no cost, so
        // both slots vanish and fullText stands in for the button.
        const GoodsCfg* goods = next < needs.size() ? GoodsManager::GetGameGoods(needs[next].first) : nullptr;
        item->object().SetActive(goods != nullptr);
        text->object().SetActive(goods != nullptr);
        if (goods) {
            item->SetData(GameGoods::Create(*goods, -1));
            text->SetText(PriceText(UserGoodsData::GetGoodsNum(goods->id), std::max(0, needs[next].second)));
        }
        ++next;
    }
}

void FuWenUpgrade::OnRunesChanged() {
    // data still holds the rune as last drawn. The comparison works only if the store replaces a
    // changed rune with a new object instead of altering the shared one.
    const auto now = data ? UserFuWenData::GetRuneData(data->itemId) : nullptr;
    if (!now) return;
    // What the new star has added.
    std::string added;
    for (const auto& [property, amount] : now->property) {
        const auto before = data->property.find(property);
        // A property that the rune lacked counts from 0: 12 now and 8 before give 4, while 12 now
        // and none before give 12.
        const int gain = amount - (before == data->property.end() ? 0 : before->second);
        // The break is added even where nothing was gained, so that each gain stays level with its
        // property in the column beside it.
        if (property != now->property.begin()->first) added += "\n";
        if (gain != 0) added += FuWenData::GetPropertyValue(property, gain);
    }
    // Worked out before OpenSuccess, which sets data to the new rune and would make the two equal.
    // If the properties are the same, the window is redrawn without a celebration.
    const bool isBetter = now->property != data->property;
    OpenSuccess(now);
    if (!isBetter) return;
    propertyAddValue->SetText(added);
    Celebrate();
}

void FuWenUpgrade::Celebrate() {
    constexpr int burstMs = 1500;
    for (const auto sound : {SoundConfig::Effect::explosive3, SoundConfig::Effect::explosive6,
                             SoundConfig::Effect::light_x2, SoundConfig::Effect::flash_x3})
        PlaySound(sound);
    Tweens().ShakePosition(UIM::Layer(cfg.layer), 0.25f, {3, 3}, 12);
    // Once more from the start.
    lightBurst->SetActive(false);
    lightBurst->SetActive(true);
    // Each burst takes its own number, and a timer puts out the light only if no later burst has
    // begun. With bursts at 0 and 1000 ms, the timer at 1500 does nothing and the one at 2500 ends
    // the light.
    FM::Delay(burstMs, {this, [this, mine = ++celebrations] {
                            if (mine == celebrations) lightBurst->SetActive(false);
                        }});
}

}  // namespace duskvale
