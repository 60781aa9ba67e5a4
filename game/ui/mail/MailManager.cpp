#include "game/ui/mail/MailManager.h"

#include <algorithm>
#include <utility>

#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEventManager.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/mail/MailInfoPanel.h"

namespace duskvale {
namespace {

struct MailBox {
    std::optional<MailManager::List> list;     // in the order of the screen
    std::map<int, MailManager::Mail> fetched;  // whole, with what they say; the list holds the same ones
    int reading = 0;                           // the letter that was touched last
};
PerPlayer<MailBox> box;

MailManager::Mail Listed(int id) {
    if (!box->list) return nullptr;
    const auto found =
        std::find_if(box->list->begin(), box->list->end(), [id](const auto& mail) { return mail->id == id; });
    return found == box->list->end() ? nullptr : *found;
}

template <class Filter>
std::vector<int> IdsOf(Filter filter) {
    std::vector<int> ids;
    if (!box->list) return ids;
    for (const MailManager::Mail& mail : *box->list) {
        if (filter(*mail)) ids.push_back(mail->id);
    }
    return ids;
}

// Unread letters come first, then those whose gifts wait. Within each group the newest leads, but for gifts.
std::int64_t Score(const MailInfo& mail, std::int64_t now) {
    constexpr std::int64_t unread = 10'000'000, waiting = 1'000'000, gift = 100'000, hourMs = 3'600'000;
    std::int64_t score = (TimeUtil::LocalTimeToUtcLong(mail.createTime) - now) / hourMs;
    if (mail.HasGoods()) score += gift;
    if (mail.status == MailInfo::Unread) score += unread;
    if (mail.status == MailInfo::Read && mail.HasGoods()) score += waiting;
    return score;
}

void SortList() {
    if (!box->list) return;
    const std::int64_t now = TimeUtil::GetNowTime();
    std::stable_sort(box->list->begin(), box->list->end(),
                     [now](const auto& a, const auto& b) { return Score(*a, now) > Score(*b, now); });
}

}  // namespace

const std::optional<MailManager::List>& MailManager::GetList(bool update) {
    // The lobby may still open while the player is already logged out.
    const bool isLoggedIn = !NetEventManager::LoginToken.empty();
    if (isLoggedIn && (update || !box->list)) SendEventLogic::Ask(Requests::GetMailList{});
    return box->list;
}

MailManager::Mail MailManager::GetMailInfo(int id) {
    box->reading = id;
    if (const auto found = box->fetched.find(id); found != box->fetched.end()) return found->second;
    SendEventLogic::Ask(Requests::ReadMail{id});
    return nullptr;
}

void MailManager::DelAllRead() {
    const std::vector<int> done = IdsOf([](const MailInfo& mail) { return mail.status == MailInfo::Done; });
    if (!done.empty()) return SendEventLogic::Ask(Requests::DelMail{done});
    const bool isWaiting = !IdsOf([](const MailInfo& mail) { return mail.status == MailInfo::Read; }).empty();
    GameTips::Open(isWaiting ? "有没有奖励没领取哦" : "没有可删除的邮件");
}

void MailManager::RewardAll() {
    const std::vector<int> gifts = IdsOf([](const MailInfo& mail) { return mail.HasGift(); });
    if (gifts.empty()) return GameTips::Open("没有可物品领取");
    SendEventLogic::Ask(Requests::GetMailGoods{gifts});
}

bool MailManager::GetReadState() {
    return !IdsOf([](const MailInfo& mail) { return mail.status == MailInfo::Unread || mail.HasGift(); }).empty();
}

// ---- The server's answers ------------------------------------------------------------------------------------------

void MailManager::MailList(const NetEventData& event) {
    if (auto list = PayloadOf<List>(event)) ReceiveMailList(std::move(*list));
}

void MailManager::MailDetails(const NetEventData& event) {
    if (const auto mail = PayloadOf<Mail>(event)) ReceiveMailInfo(*mail);
}

void MailManager::MailRewardResult(const NetEventData& event) {
    if (const auto ids = PayloadOf<std::vector<int>>(event)) ReceiveRewardComplete(*ids);
}

void MailManager::MailDelResult(const NetEventData& event) {
    if (const auto ids = PayloadOf<std::vector<int>>(event)) ReceiveDelComplete(*ids);
}

void MailManager::ReceiveMailList(List list) {
    std::map<int, Mail> known;
    for (Mail& mail : list) {
        const auto found = box->fetched.find(mail->id);
        if (found == box->fetched.end()) continue;
        // Its gifts may have been taken on another device.
        found->second->status = mail->status;
        known[mail->id] = mail = found->second;
    }
    box->fetched = std::move(known);
    box->list = std::move(list);
    SortList();
    EM::Send(MailMsg{});
}

void MailManager::ReceiveMailInfo(const Mail& mail) {
    box->fetched[mail->id] = mail;
    if (box->list) std::replace(box->list->begin(), box->list->end(), Listed(mail->id), mail);
    SortList();
    if (mail->id == box->reading) UIM::Open<MailInfoPanel>([mail](MailInfoPanel& panel) { panel.OpenSuccess(mail); });
    EM::Send(MailMsg{});
}

void MailManager::ReceiveRewardComplete(const std::vector<int>& ids) {
    for (const int id : ids) {
        if (const Mail mail = Listed(id)) mail->status = MailInfo::Done;
    }
    SortList();
    EM::Send(MailMsg{});
}

void MailManager::ReceiveDelComplete(const std::vector<int>& ids) {
    for (const int id : ids) {
        if (box->list) std::erase(*box->list, Listed(id));
        box->fetched.erase(id);
    }
    UIM::Close<MailInfoPanel>();
    EM::Send(MailMsg{});
}

}  // namespace duskvale
