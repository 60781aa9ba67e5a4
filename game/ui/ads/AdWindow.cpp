#include "game/ui/ads/AdWindow.h"

#include "engine/assets/Fields.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/UIM.h"
#include "game/net/ads/AdOffer.h"

namespace duskvale {

void AdWindow::Open(AdType type) {
    UIM::Open<AdWindow>([type](AdWindow& window) { window.SetData(AdManager::GetAdData(type)); });
}

void AdWindow::Describe(engine::Fields& fields) {
    fields("icon", icon)("border", border)("goodsName", goodsName)("description", description)("timeText", timeText);
    fields("closeBtn", closeBtn)("getBtn", getBtn);
}

void AdWindow::OnCreated() {
    const auto close = [this] { UIM::Close(*this); };
    closeBtn->SetClick(close);
    Extends::AddClick(mask->object(), close, false);
    getBtn->SetClick([this] { AdOffer::Watch(adData.reward, {this, [this] { UIM::Close(*this); }}); });
}

void AdWindow::SetData(AdData data) {
    AdOffer::Prepare();
    adData = std::move(data);
    icon->sprite = RM::GetSprite(adData.res);
    border->sprite = RM::GetSprite(adData.border);
    goodsName->SetText(adData.title);
    description->SetText(adData.description);
    OnFrame(0);
}

void AdWindow::OnFrame(float) {
    if (!isOpen) return;
    const std::int64_t wait = adData.Wait();
    timeText->SetText(wait > 0 ? "冷却中 " + TimeUtil::FormatTime(wait) : "");
    if (getBtn->Disable() != (wait > 0)) getBtn->Disable(wait > 0);
}

}  // namespace duskvale
