#include "game/ui/role/FuwenEquip.h"

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/input/Input.h"
#include "game/data/goods/GameGoods.h"
#include "game/framework/assets/RM.h"
#include "game/ui/RewardItem.h"

namespace duskvale {

void FuwenEquip::Describe(engine::Fields& fields) {
    fields("bg", bg)("icon", icon)("fwName", fwName)("remark", remark)("stars", stars);
}

void FuwenEquip::OnSelect(int runeItemId) {
    const GameGoods rune = GameGoods::CreateByFuWenData(runeItemId);
    bg->sprite = RM::GetSprite(RewardItem::BorderSprite(rune));
    icon->sprite = RM::GetSprite(rune.res);
    fwName->SetText("<color=#" + rune.color + ">" + rune.name + "</color>");
    remark->SetText(rune.remark);
    RewardItem::ShowStars(*stars, rune);
}

void FuwenEquip::Show() {
    object().SetActive(true);
}

void FuwenEquip::Hide() {
    object().SetActive(false);
}

void FuwenEquip::OnFrame(float) {
    if (!engine::Engine::Get().input().held()) Hide();
}

}  // namespace duskvale
