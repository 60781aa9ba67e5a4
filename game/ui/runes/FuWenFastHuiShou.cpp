/*
 * Offers a toggle for each rune quality and asks to take apart the unworn runes of the ticked
 * ones. Refresh counts those runes into qualitys, Label writes the counts out, and ClickOk gathers
 * the ids and sends them once the player agrees. A toggle's index is also the quality it stands
 * for, and all three methods rely on that.
 */
#include "game/ui/runes/FuWenFastHuiShou.h"

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/Confirm.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"

namespace duskvale {

void FuWenFastHuiShou::Describe(engine::Fields& fields) {
    fields("choices", choices)("window", window)("mask", mask)("ok", ok);
}

void FuWenFastHuiShou::OnLoaded() {
    // The toggles must stand in the order of the qualities, four at most, since their index also
    // reaches into qualitys and the colours.
    toggles = choices->GetAllBelow<engine::Toggle>();
    ok->SetClick([this] { ClickOk(); });
    Extends::AddClick(
        *mask, [this] { Close(); }, false)
        .leadsBack = true;
    object().SetActive(false);
}

void FuWenFastHuiShou::Open(const engine::Object& anchor) {
    if (isOpen) return;
    constexpr float above = 50;
    isOpen = true;
    object().SetActive(true);
    window->SetLocalPosition(object().ToLocal(anchor.worldPosition()) + engine::Vec2{0, above});
    // The shrinking from a recent Close may still be running and would work against the growth
    // started here.
    Tweens().Stop(*window);
    window->SetScale(0.0f);
    Tweens().Scale(*window, 1, 0.25f).SetEase(engine::Ease::OutBack);
    for (engine::Toggle* toggle : toggles) toggle->Set(false);
    Refresh();
}

void FuWenFastHuiShou::Close() {
    if (!isOpen) return;
    // Cleared before the window has shrunk, so that Open works again during that quarter of a
    // second.
    isOpen = false;
    Tweens().Stop(*window);
    Tweens().Scale(*window, 0.0f, 0.25f).SetEase(engine::Ease::InBack).OnEnd([this] { object().SetActive(false); });
}

std::string FuWenFastHuiShou::Label(std::size_t quality) const {
    static constexpr std::array colours = {"蓝色", "紫色", "黄色", "红色"};
    return std::string("<color=#") + RuneGrade::TextColor(static_cast<int>(quality)) + ">" + colours[quality] +
           "</color>符文(" + std::to_string(qualitys[quality]) + ")";
}

void FuWenFastHuiShou::Refresh() {
    for (std::size_t i = 0; i < toggles.size(); ++i) {
        // Worn runes don't count: with three runes of quality 0, one of them worn, the label says
        // 2.
        qualitys[i] = UserFuWenData::Count(
            [i](const FuWenData& rune) { return rune.rid <= 0 && rune.quality == static_cast<int>(i); });
        // A recount also clears the ticks, so after a change of runes the player chooses afresh.
        toggles[i]->Set(false);
        engine::PartOf<engine::Text>(toggles[i]->object(), "label").SetText("回收" + Label(i));
    }
}

void FuWenFastHuiShou::ClickOk() {
    std::string question = "是否回收以下符文？";
    std::vector<int> chosen;
    for (std::size_t i = 0; i < toggles.size(); ++i) {
        // A ticked quality without runes is kept out of the question as well as out of the
        // request.
        if (!toggles[i]->isOn() || qualitys[i] == 0) continue;
        question += "\n" + Label(i);
        for (const auto& [id, rune] : UserFuWenData::Instance->items)
            if (rune->rid <= 0 && rune->quality == static_cast<int>(i)) chosen.push_back(id);
    }
    if (chosen.empty()) return;
    // The answer may come much later, so the callback holds its own copy of the ids and needs
    // nothing from this object.
    Confirm::Open(
        question,
        [chosen](bool isOk) {
            if (isOk) SendEventLogic::Ask(Requests::FuWenHuiShou{chosen});
        },
        true);
}

}  // namespace duskvale
