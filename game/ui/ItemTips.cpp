#include "game/ui/ItemTips.h"

#include "engine/assets/Fields.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/ui/RewardItem.h"

namespace duskvale {

using engine::Ease;

namespace {

constexpr float maskAlpha = 0.58f;

// Tables write line breaks as two characters.
std::string WithLineBreaks(std::string text) {
    for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    return text;
}

}  // namespace

void ItemTips::Describe(engine::Fields& fields) {
    fields("mask", mask)("icon", icon)("border", border)("light", light)("nameTxt", nameTxt)("remark", remark);
    fields("nowHave", nowHave)("window", window)("starsLayer", starsLayer)("fragment", fragment);
    fields("closeBtn", closeBtn);
}

void ItemTips::OnLoaded() {
    closeBtn->SetClick([this] { OnClickClose(); });
    Extends::AddClick(
        mask->object(), [this] { OnClickClose(); }, false)
        .leadsBack = true;
}

void ItemTips::Open(const GameGoods& goods) {
    if (!ins) {
        ins = RM::GetPrefab<ItemTips>("ItemTips");
        if (!ins) return;
        constexpr int aboveWindows = 4;
        Extends::SetParentInSpriteGroup(ins->object(), UIM::Layer(aboveWindows));
    }
    ins->Show(goods);
}

void ItemTips::Hide() {
    if (ins) ins->object().SetActive(false);
}

void ItemTips::Show(const GameGoods& goods) {
    icon->sprite = RM::GetSprite(goods.res);
    icon->SetEnabled(icon->sprite != nullptr);
    const std::string color = goods.color.empty() ? "FFFFFF" : goods.color;
    nameTxt->SetText("<color=#" + color + ">" + goods.name + "</color>");
    remark->SetText(WithLineBreaks(goods.remark));
    nowHave->object().SetActive(goods.getNowCount != nullptr);
    if (goods.getNowCount)
        nowHave->SetText("拥有: <color=#" + color + ">" + std::to_string(goods.getNowCount()) + "</color>");
    border->object().SetActive(goods.border && goods.Level() > 0);
    border->sprite = RM::GetSprite(RewardItem::BorderSprite(goods));
    light->object().SetActive(goods.Level() > 4);
    fragment->SetActive(goods.type == GoodsType::CardFragment);
    RewardItem::ShowStars(*starsLayer, goods);

    object().SetActive(true);
    object().MoveToFront();
    mask->color = {0, 0, 0, 0.1f};
    Tweens().Fade(*mask, maskAlpha, 0.2f);
    window->SetScale(0.0f);
    Tweens().Scale(*window, 1, 0.25f).SetEase(Ease::OutBack);
}

void ItemTips::OnClickClose() {
    Tweens().Fade(*mask, 0.1f, 0.2f);
    Tweens().Scale(*window, 0.0f, 0.25f).SetEase(Ease::InBack).OnEnd([this] { object().SetActive(false); });
}

}  // namespace duskvale
