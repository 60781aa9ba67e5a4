#include <algorithm>

#include "game/framework/time/TimeUtil.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/MailInfo.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/EndlessWeeks.h"
#include "server/Player.h"
#include "server/Rewards.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;

// Beside the states that the game knows. A letter that was thrown away is remembered, so that it never comes again.
constexpr int thrownAway = 3;

// The letter for a week on the endless board has the week's number and this.
constexpr int weekLetters = 100000;
// Which of them it is, by the place.
constexpr const char* prizeKey = "prize";

// A letter of the rules, as this player has it.
struct Letter {
    int id;
    const Json& text;
    std::int64_t sent, expires;  // Unix milliseconds
    int status;

    const Json& Goods() const { return MemberOf(text, "goods"); }
};

// By id. "days" later a letter is gone; it is sent once the boss "after" is beaten, or at once.
const Json& Letters(const Call& call) {
    return MemberOf(call.catalogue.Rules(), "letters");
}

const Json& WeekPrizes(const Call& call) {
    return MemberOf(call.catalogue.Rules(), "endlessWeek");
}

// None where the player has no such letter, or no longer.
std::optional<Letter> Find(const Call& call, int id) {
    constexpr std::int64_t dayMs = 86400000;
    const Json& held = call.player->Get(Block::Mail, id);
    const Json& text = id > weekLetters ? At(WeekPrizes(call), IntOf(held, prizeKey, -1))
                                        : MemberOf(Letters(call), std::to_string(id).c_str());
    if (text.is_null() || held.is_null()) return std::nullopt;
    const auto sent = held["sent"].get<std::int64_t>(), expires = sent + dayMs * IntOf(text, "days", 30);
    const int status = IntOf(held, "status");
    if (status == thrownAway || call.now >= expires) return std::nullopt;
    return Letter{id, text, sent, expires, status};
}

void SetStatus(Call& call, const Letter& letter, int status) {
    if (letter.status == status) return;
    Json held = call.player->Get(Block::Mail, letter.id);
    held["status"] = status;
    call.player->Set(Block::Mail, letter.id, std::move(held));
}

bool IsDue(const Call& call, const Json& letter) {
    const Json& after = MemberOf(letter, "after");
    return after.is_null() || IsNodeCleared(*call.player, {IntOf(after, "chapter"), IntOf(after, "node"), 0});
}

// For each week that has ended and in which the player was on the endless road, once.
void DeliverPrizes(Call& call) {
    const Json& prizes = WeekPrizes(call);
    for (const int week : EndlessWeeksOf(call)) {
        const int id = weekLetters + week;
        if (prizes.empty() || week >= WeekOf(call.now) || !call.player->Get(Block::Mail, id).is_null()) continue;
        const int place = EndlessPlace(call, week);
        int prize = 0;
        while (prize < static_cast<int>(prizes.size()) && place > IntOf(At(prizes, prize), "lastPlace")) ++prize;
        const bool hasWon = place > 0 && prize < static_cast<int>(prizes.size());
        // Without one, too, the week is done with.
        call.player->Set(
            Block::Mail, id,
            {{"sent", call.now}, {"status", hasWon ? int{MailInfo::Unread} : thrownAway}, {prizeKey, prize}});
    }
}

void Deliver(Call& call) {
    DeliverPrizes(call);
    for (const auto& [id, letter] : Letters(call).items()) {
        if (call.player->Get(Block::Mail, id).is_null() && IsDue(call, letter))
            call.player->Set(Block::Mail, id, {{"sent", call.now}, {"status", MailInfo::Unread}});
    }
}

MailInfo Heading(const Letter& letter) {
    MailInfo mail;
    mail.id = letter.id;
    mail.mailType = 1;
    mail.title = letter.text.value("title", "");
    mail.status = letter.status;
    mail.createTime = TimeUtil::NetTimeToLocalDateTime(letter.sent);
    mail.invalidTime = TimeUtil::NetTimeToLocalDateTime(letter.expires);
    mail.SetGoods(engine::FromJson<std::vector<RewardItemVo>>(letter.Goods()));
    return mail;
}

void SendList(Call& call) {
    std::vector<MailInfo> list;
    for (const auto& [id, held] : call.player->All(Block::Mail).items()) {
        if (const auto letter = Find(call, std::stoi(id))) list.push_back(Heading(*letter));
    }
    call.reply.Add(Codes::UserMailList, engine::ToJson(list));
}

// The game then also learns which letters there still are.
void Refuse(Call& call, int code, const char* why) {
    call.reply.Fail(code, Constants::ReplyStatus::Refused, why);
    SendList(call);
}

}  // namespace

void Answer(Call& call, const Requests::GetMailList&) {
    Deliver(call);
    SendList(call);
}

void Answer(Call& call, const Requests::ReadMail& request) {
    const auto letter = Find(call, request.mailId);
    if (!letter) return Refuse(call, Codes::MailInfo, "邮件已过期");
    MailInfo mail = Heading(*letter);
    mail.content = letter->text.value("content", "");
    if (mail.status == MailInfo::Unread) mail.status = mail.HasGoods() ? MailInfo::Read : MailInfo::Done;
    SetStatus(call, *letter, mail.status);
    call.reply.Add(Codes::MailInfo, engine::ToJson(mail));
}

void Answer(Call& call, const Requests::GetMailGoods& request) {
    Json goods = Json::array();
    std::vector<int> taken;
    for (const int id : request.mailIds) {
        const auto letter = Find(call, id);
        if (!letter || letter->Goods().empty()) continue;
        // Also one that was taken before: the game may have missed that.
        taken.push_back(id);
        if (letter->status == MailInfo::Done) continue;
        SetStatus(call, *letter, MailInfo::Done);
        goods.insert(goods.end(), letter->Goods().begin(), letter->Goods().end());
    }
    if (taken.empty()) return Refuse(call, Codes::MailRewardResult, "邮件已过期");
    if (!goods.empty()) Give(call, goods);
    call.reply.Add(Codes::MailRewardResult, taken);
}

void Answer(Call& call, const Requests::DelMail& request) {
    std::vector<int> gone;
    for (const int id : request.mailIds) {
        const auto letter = Find(call, id);
        if (letter && letter->status != MailInfo::Done) continue;
        if (letter) SetStatus(call, *letter, thrownAway);
        gone.push_back(id);
    }
    if (gone.empty()) return Refuse(call, Codes::MailDelResult, "物品还未领取，请领取后再删除");
    call.reply.Add(Codes::MailDelResult, gone);
}

}  // namespace duskvale::server
