#include "game/ui/ads/AdConfirm.h"

#include <cmath>

#include "engine/assets/Fields.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/net/ads/AdCallBack.h"

namespace duskvale {
namespace {

constexpr float length = 6;

struct Picture {
    const char* sprite;
    const char* headline;
    const char* line;
};
constexpr Picture pictures[] = {
    {"ad_tavern", "歇脚酒馆", "热汤，软床，不问来路。"},
    {"ad_smith", "老铁匠铺", "卷刃的剑，今晚就能修好。"},
    {"ad_ferry", "黄昏渡船", "日落之后，只此一班。"},
};

}  // namespace

// ---- The window ----------------------------------------------------------------------------------------------------

void AdConfirm::Describe(engine::Fields& fields) {
    fields("picture", picture)("headline", headline)("line", line)("countdown", countdown)("progress", progress);
    fields("closeAdBtn", closeAdBtn);
}

void AdConfirm::OnCreated() {
    closeAdBtn->SetClick([this] { Leave(); });
    closeAdBtn->leadsBack = true;
}

void AdConfirm::OnOpen() {
    const Picture& shown = pictures[static_cast<std::size_t>(next++) % std::size(pictures)];
    picture->sprite = RM::GetSprite(shown.sprite);
    headline->SetText(shown.headline);
    line->SetText(shown.line);
    secondsLeft = length;
    OnFrame(0);
}

void AdConfirm::Show(const std::string& slot) {
    slotId = slot;
    AdCallBack::AdShowSuc(slotId);
}

void AdConfirm::OnFrame(float seconds) {
    if (!isOpen) return;
    const bool wasOver = secondsLeft <= 0;
    secondsLeft -= seconds;
    const bool isOver = secondsLeft <= 0;
    SetBar(*progress, isOver ? 1 : 1 - secondsLeft / length);
    countdown->SetText(isOver ? "奖励已获得，请关闭"
                              : std::to_string(static_cast<int>(std::ceil(secondsLeft))) + "秒后获得奖励");
    if (isOver && !wasOver) AdCallBack::AdReward(slotId);
}

void AdConfirm::Leave() {
    if (secondsLeft <= 0) return UIM::Close(*this);
    Confirm::Open(
        "现在离开将得不到奖励，确定离开吗？",
        [this, alive = WeakOwner(this)](bool isOk) {
            if (isOk && alive.IsAlive() && isOpen) UIM::Close(*this);
        },
        true);
}

void AdConfirm::OnClosed() {
    AdCallBack::AdClose(slotId);
}

// ---- The advertisement ---------------------------------------------------------------------------------------------

void AdObject::LoadAd(const std::string& slot) {
    slotId = slot;
    FM::Nextframe([slot] { AdCallBack::AdLoadSuc(slot); });
}

void AdObject::Show() {
    UIM::Open<AdConfirm>([slot = slotId](AdConfirm& window) { window.Show(slot); });
}

}  // namespace duskvale
