#include <algorithm>
#include <array>

#include "game/framework/time/TimeUtil.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/MailInfo.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/Rewards.h"
#include "server/matches/Standings.h"
#include "server/ranks/WeekScores.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;

// Beside the states that the game knows. A letter that was thrown away is remembered, so that it never comes again.
constexpr int thrownAway = 3;

// The letters for how a player stood when a week ended: the rules list them, each for a tier or up to a place.
struct WeekPrizes {
    // The letter has the week's number and this.
    int letters;
    const char* rule;
    WeekBoard board;
};
constexpr int weekLetters = 100000;
constexpr std::array weekPrizes = {WeekPrizes{weekLetters, "endlessWeek", WeekBoard::Endless},
                                   WeekPrizes{2 * weekLetters, "matchTiers", WeekBoard::Matches},
                                   WeekPrizes{3 * weekLetters, "matchWeek", WeekBoard::Matches}};
// Which of them it is, and what is in it if not all that the rules say.
constexpr const char *prizeKey = "prize", *goodsKey = "goods";

// A letter of the rules, as this player has it.
struct Letter {
    int id;
    const Json& text;
    std::int64_t sent, expires;  // Unix milliseconds
    int status;
    Json goods;
};

// By id. "days" later a letter is gone; it is sent once the boss "after" is beaten, or at once.
const Json& Letters(const Call& call) {
    return MemberOf(call.catalogue.Rules(), "letters");
}

const Json& ListOf(const Call& call, const WeekPrizes& prizes) {
    return MemberOf(call.catalogue.Rules(), prizes.rule);
}

const Json& TextOf(const Call& call, int id, const Json& held) {
    if (id <= weekLetters) return MemberOf(Letters(call), std::to_string(id).c_str());
    const auto kind = static_cast<std::size_t>(id / weekLetters - 1);
    return At(ListOf(call, weekPrizes.at(kind)), IntOf(held, prizeKey, -1));
}

// None where the player has no such letter, or no longer.
std::optional<Letter> Find(const Call& call, int id) {
    constexpr std::int64_t dayMs = 86400000;
    const Json& held = call.player->Get(Block::Mail, id);
    if (held.is_null()) return std::nullopt;
    const Json& text = TextOf(call, id, held);
    if (text.is_null()) return std::nullopt;
    const auto sent = held["sent"].get<std::int64_t>(), expires = sent + dayMs * IntOf(text, "days", 30);
    const int status = IntOf(held, "status");
    if (status == thrownAway || call.now >= expires) return std::nullopt;
    return Letter{id, text, sent, expires, status, MemberOf(held.contains(goodsKey) ? held : text, goodsKey)};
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

// Which of the prizes he has won, -1 for none.
int PrizeFor(const Call& call, const WeekPrizes& prizes, const WeekScore& reached) {
    const int place = PlaceAtEndOf(call, prizes.board, reached), tier = TierOf(reached.score, call.catalogue);
    const Json& list = ListOf(call, prizes);
    for (int i = 0; i < static_cast<int>(list.size()); ++i) {
        if (place > 0 && place <= IntOf(At(list, i), "lastPlace")) return i;
        if (tier == IntOf(At(list, i), "tier")) return i;
    }
    return -1;
}

// For each week that has ended and in which the player played, once.
void DeliverPrizes(Call& call, const WeekPrizes& prizes) {
    const Json& list = ListOf(call, prizes);
    for (const WeekScore& reached : WeekScoresOf(call, prizes.board)) {
        const int id = prizes.letters + reached.week;
        if (list.empty() || reached.week >= WeekOf(call.now) || !call.player->Get(Block::Mail, id).is_null()) continue;
        const int prize = PrizeFor(call, prizes, reached);
        // Without one, too, the week is done with.
        Json letter = {{"sent", call.now}, {"status", thrownAway}, {prizeKey, prize}};
        if (prize >= 0) {
            letter["status"] = int{MailInfo::Unread};
            letter[goodsKey] = WithoutOwnedAdornments(*call.player, MemberOf(At(list, prize), goodsKey));
        }
        call.player->Set(Block::Mail, id, std::move(letter));
    }
}

void Deliver(Call& call) {
    for (const WeekPrizes& prizes : weekPrizes) DeliverPrizes(call, prizes);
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
    mail.SetGoods(engine::FromJson<std::vector<RewardItemVo>>(letter.goods));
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
        if (!letter || letter->goods.empty()) continue;
        // Also one that was taken before: the game may have missed that.
        taken.push_back(id);
        if (letter->status == MailInfo::Done) continue;
        SetStatus(call, *letter, MailInfo::Done);
        goods.insert(goods.end(), letter->goods.begin(), letter->goods.end());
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
