#include "game/ui/mail/MailPanel.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/ui/mail/MailInfoPanel.h"
#include "game/ui/mail/MailManager.h"

namespace duskvale {

static std::string TimeLeft(const DateTime& end) {
    constexpr std::int64_t hour = 3'600'000, day = 24 * hour;
    const std::int64_t left = TimeUtil::LocalTimeToUtcLong(end) - TimeUtil::GetNowTime();
    if (left >= day) return std::to_string(left / day) + "天后过期";
    return left >= hour ? std::to_string(left / hour) + "小时后过期" : "即将过期";
}

void MailItemCell::Describe(engine::Fields& fields) {
    fields("titleText", titleText)("dateText", dateText)("extendTime", extendTime)("type", type);
    fields("group", group)("read", read);
}

void MailItemCell::OnLoaded() {
    Extends::AddClick(
        object(), [this] { Open(); }, true);
}

void MailItemCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* mail = data.As<MailInfo>();
    if (!mail) return;
    titleText->SetText(mail->title);
    dateText->SetText(MailInfoPanel::DateText(mail->createTime));
    extendTime->SetText(TimeLeft(mail->invalidTime));
    type->sprite = RM::GetSprite(mail->HasGoods() ? "icon_gift_email" : "btn_email");
    const bool isRead = mail->status != MailInfo::Unread;
    group->SetAlpha(isRead ? 0.6f : 1);
    read->SetActive(isRead);
}

void MailItemCell::Open() {
    const auto* listed = _data.As<MailInfo>();
    if (!listed) return;
    if (const auto mail = MailManager::GetMailInfo(listed->id))
        UIM::Open<MailInfoPanel>([mail](MailInfoPanel& panel) { panel.OpenSuccess(mail); });
}

void MailPanel::Describe(engine::Fields& fields) {
    fields("delAll", delAll)("rewardAll", rewardAll)("closeBtn", closeBtn)("noMailBox", noMailBox)("scroll", scroll);
}

void MailPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
    rewardAll->SetClick(MailManager::RewardAll);
    delAll->SetClick(MailManager::DelAllRead);
}

void MailPanel::OnOpen() {
    MailManager::GetList(true);
    Show();
    Listen<MailMsg>([this] { Show(); });
}

void MailPanel::Show() {
    const auto& list = MailManager::GetList();
    scroll->ClearData();
    noMailBox->SetActive(list && list->empty());
    if (list) scroll->AddDataList({list->begin(), list->end()});
}

}  // namespace duskvale
