#include "game/ui/role/RoleView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/assets/Fields.h"
#include "game/data/LangTools.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/RoleVo.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/FuwenManager.h"
#include "game/ui/role/FuWenBtn.h"
#include "game/ui/role/FuwenEquip.h"
#include "game/ui/role/UpgradeRolePanel.h"
#include "game/ui/run/Modes.h"
#include "game/ui/runes/FuWenMainPanel.h"

namespace duskvale {
namespace {

std::string UnlockTip(const RoleVo& role, int slot) {
    const auto& slots = role.fuWenSlotCount;
    const auto level = std::find_if(slots.begin(), slots.end(), [=](int count) { return count > slot; });
    return "角色升级到<color=#EAB936>" + std::to_string(level - slots.begin() + 1) + "</color>级自动解锁";
}

std::string Bonus(int value) {
    return value > 0 ? "+" + std::to_string(value) : "";
}

}  // namespace

void RoleView::Describe(engine::Fields& fields) {
    fields("avatar", avatar)("card", card)("nameText", nameText)("skillRemark", skillRemark)("roleRemark", roleRemark);
    fields("blood", blood)("bloodEx", bloodEx)("armor", armor)("armorEx", armorEx)("handCard", handCard);
    fields("handCardEx", handCardEx)("lvText", lvText)("content", content)("lvProgress", lvProgress)("runes", runes);
    fields("upgrade", upgrade)("fuwenEquip", fuwenEquip);
}

void RoleView::OnLoaded() {
    const auto buttons = runes->GetAllBelow<FuWenBtn>();
    for (std::size_t i = 0; i < fuwenBtns.size(); ++i) {
        fuwenBtns[i] = buttons.at(i);
        buttons[i]->Button().SetClick([this, i] { ClickRune(static_cast<int>(i)); });
        buttons[i]->Button().OnLongTouch = [this, i] {
            fuwenEquip->OnSelect(fuwenBtns[i]->ItemId());
            fuwenEquip->Show();
        };
    }
    upgrade->SetClick([this] { ClickUpgrade(); });
    EM::Add<RoleUpgraded>(this, [this] {
        if (object().activeInScene() && roleData) SetData(*roleData->cfg, *mode);
    });
}

void RoleView::SetRotation(float angle) {
    constexpr float step = 13, smaller = 0.1f;
    object().SetRotation(angle);
    content->SetScale(1 - smaller * std::abs(angle / step));
}

void RoleView::SetData(const RoleVo& role, const Mode& runMode) {
    mode = &runMode;
    // The record may belong to the one that is shown so far.
    const auto before = std::exchange(roleData, CardFactory::CreateRole(role.id));
    avatar->sprite = RM::GetSprite(role.res + "_L");
    card->sprite = RM::GetSprite("juese_bg_" + role.res);
    nameText->SetText(roleData->GetName());
    skillRemark->SetText(LangTools::GetLocalSkillRemark(*roleData));
    roleRemark->SetText(LangTools::GetLocalRemark(*roleData));
    roleDataVo = UserRoleData::GetUserRoleData(role.id);
    RefreshFuwen();
    RefreshUpgradeRed();
}

void RoleView::RefreshFuwen() {
    std::vector<RoleCard::Rune> worn;
    const auto ids = roleDataVo ? UserFuWenData::GetRoleRunes(roleDataVo->roleId) : std::vector<int>();
    for (std::size_t i = 0; i < fuwenBtns.size(); ++i) {
        const bool isOpen = roleDataVo && !mode->ownRole && roleDataVo->CheckSlotUnlock(static_cast<int>(i));
        fuwenBtns[i]->SetLockState(!isOpen);
        fuwenBtns[i]->SetData(isOpen && i < ids.size() ? ids[i] : 0);
    }
    for (const int id : ids)
        if (const auto rune = UserFuWenData::GetRuneData(id)) worn.push_back(rune);
    roleData->SetRuneProperties(worn);
    RefreshView();
}

void RoleView::RefreshView() {
    const RoleVo& cfg = *roleData->cfg;
    const int level = roleData->GetNowLv();
    std::array base = {cfg.GetMaxHp(level), cfg.GetArmor(level), cfg.GetHandCardCount(level)};
    const RuneBonus worn = FuwenManager::GetRuneAttr(*roleData);
    std::array bonus = {worn.MaxHp(base[0]), worn.Armor(base[1]), worn.HandCards()};
    if (mode->ownRole) {
        const RolePtr fixed = CardFactory::CreateRole(cfg.id);
        fixed->ResetProperties({});
        base = {fixed->originalMaxHp, fixed->armor, fixed->maxHandCards};
        bonus = {};
    } else if (const auto& user = UserInfoData::Instance) {
        bonus[0] += user->maxHp;
        bonus[1] += user->armor;
        bonus[2] += user->handCardCount;
    }
    blood->SetText(std::to_string(base[0]));
    armor->SetText(std::to_string(base[1]));
    handCard->SetText(std::to_string(base[2]));
    bloodEx->SetText(Bonus(bonus[0]));
    armorEx->SetText(Bonus(bonus[1]));
    handCardEx->SetText(Bonus(bonus[2]));
}

void RoleView::RefreshUpgradeRed() {
    const int id = roleData->Id(), level = roleDataVo ? roleDataVo->lv : 1, exp = roleDataVo ? roleDataVo->exp : 0;
    upgrade->object().SetActive(roleDataVo != nullptr);
    lvText->SetText("LV." + std::to_string(level));

    const UpgradeCostManager::Cost* cost = UpgradeCostManager::GetRoleUpgradeCost(id, level);
    const auto costOf = [&](int goods) {
        const int* count = cost ? cost->Get(goods) : nullptr;
        return count ? *count : 0;
    };
    const int need = costOf(GoodsManager::RoleExp());
    const int owned = UserGoodsData::GetGoodsNum(GoodsManager::RoleExp());
    SetBar(*lvProgress, cost ? static_cast<float>(exp) / static_cast<float>(std::max(1, need)) : 1);

    const GoodsCfg* fragment = GoodsManager::GetByTypeAndSubType(GoodsType::RoleFragment, id);
    const int fragments = fragment ? fragment->id : 0, cards = GoodsManager::YiJieKa();
    upgrade->SetNew(roleDataVo && cost && owned >= std::max(0, need - exp) &&
                    UserGoodsData::GetGoodsNum(cards) >= costOf(cards) &&
                    UserGoodsData::GetGoodsNum(fragments) >= costOf(fragments));
}

void RoleView::ClickUpgrade() {
    UIM::Open<UpgradeRolePanel>([id = roleData->Id()](UpgradeRolePanel& window) { window.SetRole(id); });
}

void RoleView::ClickRune(int slot) {
    const auto place = static_cast<std::size_t>(slot);
    if (!roleDataVo) return GameTips::Open("还未获得该角色");
    if (mode->ownRole) return;
    if (!fuwenBtns[place]->IsLocked())
        return UIM::Open<FuWenMainPanel>(
            [role = roleData->Id(), slot](FuWenMainPanel& window) { window.OpenSuccess(role, slot); });
    GameTips::Open(UnlockTip(*roleData->cfg, slot));
    Tweens().ShakeRotation(upgrade->object(), 0.3f, 20);
}

}  // namespace duskvale
