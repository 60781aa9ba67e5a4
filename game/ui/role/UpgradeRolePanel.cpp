#include "game/ui/role/UpgradeRolePanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/data/LangTools.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/ui/PriceText.h"
#include "game/ui/RewardItem.h"
#include "game/ui/Shortage.h"

namespace duskvale {

void UpgradeRolePanel::Describe(engine::Fields& fields) {
    fields("nameText", nameText)("lvAndProText", lvAndProText)("remark", remark)("fullText", fullText)("head", head);
    fields("pro", pro)("costItem", costItem)("effect1", effect1)("effect2", effect2);
    fields("upgradeBtn", upgradeBtn)("closeBtn", closeBtn);
    fields("blood1", blood.now)("blood2", blood.next)("bloodArrow", blood.arrow);
    fields("def1", def.now)("def2", def.next)("defArrow", def.arrow);
    fields("hd1", hd.now)("hd2", hd.next)("hdArrow", hd.arrow);
    fields("expName", exp.name)("exp", exp.text)("expItem", exp.item);
    fields("yiJieName", yiJieCard.name)("yiJieCard", yiJieCard.text)("yijieItem", yiJieCard.item);
    fields("tuPoName", tuPoCard.name)("tuPoCard", tuPoCard.text)("tuPoCardItem", tuPoCard.item);
}

void UpgradeRolePanel::OnCreated() {
    upgradeBtn->SetClick([this] { Upgrade(); });
    CloseWith(*closeBtn, *this);
    EM::Add<RoleUpgraded>(this, [this](const RoleUpgraded& upgraded) {
        if (isOpen && _roleVo && upgraded.roleId == _roleVo->id) Celebrate();
    });
    Listen<UserRolesChanged>([this] { RefreshSoon(); });
}

void UpgradeRolePanel::OnOpen() {
    _isAnimation = false;
    HideEffects();
}

void UpgradeRolePanel::OnRefresh() {
    if (!_isAnimation && _roleVo) SetRole(_roleVo->id);
}

void UpgradeRolePanel::OnPopup() {
    EM::Send(TutorialCues::RoleUpgradeOpened);
}

void UpgradeRolePanel::OnClosed() {
    HideEffects();
    EM::Send(TutorialCues::RoleSelectOpened);
}

void UpgradeRolePanel::HideEffects() {
    effect1->SetActive(false);
    effect2->SetActive(false);
}

// --- What is shown

void UpgradeRolePanel::Property::Show(int value, int nextValue) const {
    now->SetText(std::to_string(value));
    next->SetText(std::to_string(nextValue));
    next->object().SetActive(nextValue > value);
    arrow->SetActive(nextValue > value);
}

std::string UpgradeRolePanel::Price::Show(int goodsId, int need) const {
    const GoodsCfg* goods = GoodsManager::GetGameGoods(goodsId);
    const int owned = UserGoodsData::GetGoodsNum(goodsId);
    const bool isNeeded = goods && need > 0;
    // Its whole column: the others close up.
    item->object().parent()->SetActive(isNeeded);
    if (isNeeded) {
        item->SetData(GameGoods::Create(*goods, -1));
        name->SetText(goods->goodsName);
        text->SetText(PriceText(owned, need));
    }
    return Shortage(goodsId, owned, need);
}

void UpgradeRolePanel::SetRole(int roleId) {
    const auto owned = UserRoleData::GetUserRoleData(roleId);
    if (!owned) return GameTips::Open("角色未解锁");
    _roleVo = CardTables::GetRole(roleId);
    const auto* cost = UpgradeCostManager::GetRoleUpgradeCost(roleId, owned->lv);
    const int next = owned->lv + (cost ? 1 : 0);
    remark->SetText(LangTools::GetLocalSkillRemark(*CardFactory::CreateRole(roleId)));
    nameText->SetText(LangTools::GetLocalString(_roleVo->nameKey));
    head->sprite = RM::GetSprite(_roleVo->res + "_TX");
    blood.Show(_roleVo->GetMaxHp(owned->lv), _roleVo->GetMaxHp(next));
    def.Show(_roleVo->GetArmor(owned->lv), _roleVo->GetArmor(next));
    hd.Show(_roleVo->GetHandCardCount(owned->lv), _roleVo->GetHandCardCount(next));

    const int* needed = cost ? cost->Get(GoodsManager::RoleExp()) : nullptr;
    const int need = needed ? *needed : 0;
    const std::string progress = std::to_string(std::min(need, owned->exp)) + "/" + std::to_string(need);
    lvAndProText->SetText("LV." + std::to_string(owned->lv) +
                          (cost ? "<color=#FFF>(" + progress + ")</color>" : std::string()));
    SetBar(*pro, need > 0 ? static_cast<float>(owned->exp) / static_cast<float>(need) : 1);
    ShowCost(cost, owned->exp);
}

void UpgradeRolePanel::ShowCost(const UpgradeCostManager::Cost* cost, int gathered) {
    costItem->SetActive(cost != nullptr);
    fullText->object().SetActive(!cost);
    upgradeBtn->Disable(true);
    if (!cost) return;
    const auto of = [&](int goodsId) {
        const int* count = cost->Get(goodsId);
        return count ? *count : 0;
    };
    const GoodsCfg* fragment = GoodsManager::GetByTypeAndSubType(GoodsType::RoleFragment, _roleVo->id);
    const int fragmentId = fragment ? fragment->id : 0;
    std::string lack = exp.Show(GoodsManager::RoleExp(), of(GoodsManager::RoleExp()) - gathered);
    for (const std::string& more : {yiJieCard.Show(GoodsManager::YiJieKa(), of(GoodsManager::YiJieKa())),
                                    tuPoCard.Show(fragmentId, of(fragmentId))}) {
        if (lack.empty()) lack = more;
    }
    upgradeBtn->DisableFor(lack);
}

// --- The step

void UpgradeRolePanel::Upgrade() {
    if (!_isAnimation) SendEventLogic::Ask(Requests::RoleUpgrade{_roleVo->id});
}

void UpgradeRolePanel::Celebrate() {
    constexpr int secondMs = 500, endMs = 1500;
    _isAnimation = true;
    upgradeBtn->Disable(true);
    PlaySound(SoundConfig::Effect::magic12);
    effect1->SetActive(true);
    FM::Delay(secondMs, {this, [this] {
                             if (!isOpen) return;
                             PlaySound(SoundConfig::Effect::star1);
                             PlaySound(SoundConfig::Effect::flash6);
                             effect2->SetActive(true);
                         }});
    FM::Delay(endMs, {this, [this] {
                          _isAnimation = false;
                          HideEffects();
                          if (isOpen) SetRole(_roleVo->id);
                      }});
}

}  // namespace duskvale
