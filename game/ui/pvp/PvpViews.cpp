#include "game/ui/pvp/PvpViews.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/protocol/records/RunStart.h"
#include "game/ui/GoodsImage.h"

namespace duskvale {

// ---- The tier ------------------------------------------------------------------------------------------------------

void PvpTierView::Describe(engine::Fields& fields) {
    fields("levelPanelImage", levelPanelImage)("levelStarImage", levelStarImage)("levelStarText", levelStarText);
    fields("levelTierName", levelTierName)("levelFlameBox", levelFlameBox);
}

void PvpTierView::SetData(int tier, int star) {
    constexpr int highest = 5;
    const bool isRanked = tier >= 1 && tier <= highest;
    if (!isRanked && tier != 0) engine::Log::Error("段位等级错误");
    const std::string level = std::to_string(isRanked ? tier : 0);
    levelPanelImage->sprite = RM::GetSprite("pvp_lv" + level);
    levelStarImage->sprite = RM::GetSprite("pvp_star_lv" + level);
    levelStarText->SetText(star == 0 ? "--" : std::to_string(star));
    levelTierName->SetText(isRanked ? PvpManagement::GetTierName(tier) : "暂无段位");
    MakeFlames(isRanked ? tier : 0);
}

void PvpTierView::Refresh() {
    const UserPvpInfo* standing = PvpManagement::CurrData();
    standing ? SetData(standing->tier, standing->star) : SetData(0, 0);
}

void PvpTierView::SetFlames(bool burn) {
    levelFlameBox->SetActive(burn);
}

void PvpTierView::MakeFlames(int tier) {
    if (!levelFlameBox || tier == flameTier) return;
    const auto name = [](int of) { return "particleFlameLevel" + std::to_string(of); };
    if (levelFlame) RM::BackToCache(name(flameTier), *levelFlame);
    flameTier = tier;
    levelFlame = tier > 0 ? engine::Ref(RM::GetPrefab(name(tier))) : nullptr;
    if (levelFlame) Extends::SetParentInSpriteGroup(*levelFlame, *levelFlameBox);
}

// ---- A number ------------------------------------------------------------------------------------------------------

struct PvpInfoTextBox::Number {
    const char* name;
    int UserPvpInfo::*value;
    Kind kind;
};

void PvpInfoTextBox::Describe(engine::Fields& fields) {
    fields("number", number)("val", val)("rise", rise);
}

void PvpInfoTextBox::RefreshAll(engine::Object& root) {
    for (PvpInfoTextBox* box : root.GetAllBelow<PvpInfoTextBox>()) box->Refresh();
}

void PvpInfoTextBox::Refresh() {
    static constexpr Number numbers[] = {
        {"tierRank", &UserPvpInfo::tierRank, Kind::Rank},  {"allRank", &UserPvpInfo::allRank, Kind::Rank},
        {"maxRank", &UserPvpInfo::maxRank, Kind::Rank},    {"winWeek", &UserPvpInfo::winWeek, Kind::Count},
        {"winTotal", &UserPvpInfo::winTotal, Kind::Count}, {"winMaxStreak", &UserPvpInfo::winMaxStreak, Kind::Count},
        {"winRate", &UserPvpInfo::winRate, Kind::Rate},
    };
    const auto* shown = std::ranges::find(numbers, number, &Number::name);
    const UserPvpInfo* now = PvpManagement::CurrData();
    const UserPvpInfo* before = PvpManagement::PrevData();
    // Who has just lost is not praised for a place that others have left him.
    const bool praises = now && now->winStreak > 0;
    SetVal(now ? now->*shown->value : 0, before ? std::optional(before->*shown->value) : std::nullopt, shown->kind,
           praises);
}

void PvpInfoTextBox::SetVal(int value, std::optional<int> before, Kind kind, bool praises) {
    val->SetText(value == 0 ? "--" : std::to_string(value) + (kind == Kind::Rate ? "%" : ""));
    const bool hasChanged = before && *before != value;
    // The first place is the best one, and 0 is none.
    const bool isHigher = hasChanged && value > *before, isNewPlace = hasChanged && *before == 0;
    const bool isPlaceLost = value == 0;
    const bool isBetter = kind != Kind::Rank ? isHigher : isNewPlace || (!isHigher && !isPlaceLost);
    rise->object().SetActive(hasChanged && (praises || !isBetter));
    rise->sprite = RM::GetSprite(isBetter ? "pvp_icon_up" : "pvp_icon_down");
}

// ---- A player ------------------------------------------------------------------------------------------------------

void PvpRoleCardView::Describe(engine::Fields& fields) {
    fields("card", card)("avatar", avatar)("groupEffect", groupEffect)("group", group)("head", head);
    fields("headBorder", headBorder)("nameText", nameText)("hp", hp)("armor", armor)("handCard", handCard);
}

void PvpRoleCardView::SetData(const StartRoleInfo& role, bool isMe) {
    if (const RoleVo* hero = CardTables::GetRole(role.roleId)) {
        card->sprite = groupEffect->sprite = RM::GetSprite("juese_bg_" + hero->res);
        avatar->sprite = RM::GetSprite(hero->res + "_L");
    }
    group->sprite = RM::GetSprite(isMe ? "group_blue" : "group_red");
    const std::string glow = isMe ? "Blue" : "Red";
    groupEffect->material = engine::Engine::Get().assets().FindMaterial("shaders/materials/MTLightRoleActive" + glow);
    head->object().SetActive(ShowGoods(*head, role.avatar));
    headBorder->object().SetActive(ShowGoods(*headBorder, role.avatarBorder));
    nameText->SetText(CfgManager::GetName(role.nickName));
    hp->SetText(std::to_string(role.maxHp));
    armor->SetText(std::to_string(role.armor));
    handCard->SetText(std::to_string(role.handCardCount));
}

}  // namespace duskvale
