#include "game/ui/ads/AdWindow.h"

#include "engine/assets/Fields.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/net/ads/AdOffer.h"
#include "game/protocol/Requests.h"

namespace duskvale {

void AdWindow::Open(AdType type) {
    UIM::Open<AdWindow>([type](AdWindow& window) {
        window.type = type;
        window.Refresh();
    });
}

void AdWindow::Describe(engine::Fields& fields) {
    fields("icon", icon)("border", border)("goodsName", goodsName)("description", description)("timeText", timeText);
    fields("closeBtn", closeBtn)("getBtn", getBtn);
}

void AdWindow::OnCreated() {
    CloseWith(*closeBtn, *this);
    getBtn->SetClick([this] { AdOffer::Watch(adData.reward, {this, [this] { UIM::Close(*this); }}); });
}

void AdWindow::OnOpen() {
    AdOffer::Prepare();
    Listen<StaminaChanged>([this] { Refresh(); });
    // A new day may have begun.
    SendEventLogic::Ask(Requests::GetHunHuo{});
}

void AdWindow::Refresh() {
    adData = AdManager::GetAdData(type);
    icon->sprite = RM::GetSprite(adData.res);
    border->sprite = RM::GetSprite(adData.border);
    goodsName->SetText(adData.title);
    description->SetText(adData.description);
    getBtn->DisableFor(adData.Refusal());
    OnFrame(0);
}

void AdWindow::OnFrame(float) {
    if (!isOpen) return;
    const std::int64_t wait = adData.Wait();
    timeText->SetText(adData.views == 0 ? "今日免费次数已用完"
                      : wait > 0        ? "冷却中 " + TimeUtil::FormatTime(wait)
                                        : "");
    if (getBtn->Disable() && adData.MayWatch()) getBtn->Disable(false);
}

}  // namespace duskvale
