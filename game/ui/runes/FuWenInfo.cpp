/*
 * Shows one rune and lets the player wear it, take it off or go on to its upgrade. OpenSuccess
 * fills the window and keeps the rune in data, which the button handlers use, so it must run
 * before a tap. The role and the slot are read from FuWenMainPanel, which has to exist whenever
 * this window draws itself or handles the equip button.
 */
#include "game/ui/runes/FuWenInfo.h"

#include "engine/assets/Fields.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/RewardItem.h"
#include "game/ui/runes/FuWenMainPanel.h"
#include "game/ui/runes/FuWenTips.h"
#include "game/ui/runes/FuWenUpgrade.h"

namespace duskvale {

void FuWenInfo::Describe(engine::Fields& fields) {
    fields("item", item)("nameTxt", nameTxt)("remark", remark)("yongyou", yongyou)("propertyName", propertyName);
    fields("propertyValue", propertyValue)("useText", useText)("equipBtn", equipBtn)("upgradeBtn", upgradeBtn);
    fields("closeBtn", closeBtn)("noProperties", noProperties);
}

void FuWenInfo::OnCreated() {
    CloseWith(*closeBtn, *this);
    equipBtn->SetClick([this] { ClickEquip(); });
    upgradeBtn->SetClick([this] {
        // The lambda takes its own share of the rune, so the upgrade window gets it whatever this
        // one does with data on closing.
        UIM::Open<FuWenUpgrade>([rune = data](FuWenUpgrade& window) { window.OpenSuccess(rune); });
        UIM::Close(*this);
    });
}

void FuWenInfo::OnOpen() {
    Listen<RunesChanged>([this] {
        // The rune is looked up anew by id, since the store may hold another object for it by now.
        // If it is gone, the window stays as it was.
        const auto now = data ? UserFuWenData::GetRuneData(data->itemId) : nullptr;
        if (now) OpenSuccess(now);
    });
}

void FuWenInfo::OpenSuccess(const std::shared_ptr<FuWenData>& rune) {
    data = rune;
    const GameGoods goods = GameGoods::CreateByFuWenData(rune->itemId);
    item->SetData(goods);
    nameTxt->SetText("<color=#" + goods.color + ">" + goods.name + "</color>");
    const int owned =
        UserFuWenData::Count([&rune](const FuWenData& each) { return each.fuWenCfgId == rune->fuWenCfgId; });
    const int role = UIM::Get<FuWenMainPanel>()->rid;
    // True if the role wears another rune of the same kind. Without the itemId test a worn rune
    // would count as its own like: if the role wears only item 11, the note shows for item 12 of
    // that kind, but not for 11.
    const bool hasItsLike = UserFuWenData::Count([&](const FuWenData& each) {
        return each.rid == role && each.fuWenCfgId == rune->fuWenCfgId && each.itemId != rune->itemId;
    });
    remark->SetText(goods.remark + (hasItsLike ? "\n同类符文只有一枚生效" : ""));
    yongyou->SetText("拥有: " + std::to_string(owned));
    const PropertyLines lines(*rune);
    noProperties->SetActive(rune->property.empty());
    propertyName->SetText(lines.names);
    propertyValue->SetText(lines.values);
    useText->SetText(rune->rid == role ? "卸下" : "装备");
    // Without a cost for this quality and star there is no upgrade to offer.
    upgradeBtn->object().SetActive(UpgradeCostManager::GetFuWenUpgradeCost(rune->quality, rune->star) != nullptr);
}

void FuWenInfo::ClickEquip() {
    const FuWenMainPanel& list = *UIM::Get<FuWenMainPanel>();
    // Role 0 and slot -1 take the rune off, which is what the button says when this role wears it.
    if (data->rid == list.rid) return SendEventLogic::Ask(Requests::FuWenEquip{0, data->itemId, -1});
    // Built before the question is asked, so that a yes applies to the role and slot of that
    // moment. A rune that nobody wears is sent without asking.
    const Requests::FuWenEquip wish{list.rid, data->itemId, list.index};
    if (data->rid <= 0) return SendEventLogic::Ask(wish);
    Confirm::Open(
        "符文已被其他角色装备，是否装备到当前角色?",
        [wish](bool isOk) {
            if (isOk) SendEventLogic::Ask(wish);
        },
        true);
}

}  // namespace duskvale
