#include "server/handlers/Mail.h"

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
#include "server/handlers/Mall.h"
#include "server/matches/Standings.h"
#include "server/ranks/Ranks.h"
#include "server/ranks/WeekScores.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;

// Beside the states that the game knows. A letter that was thrown away is remembered, so that it never comes again.
constexpr int thrownAway = 3;

// The letters for how a player stands on a board: the rules list them, each for a tier or up to a place. A letter has
// the number of its week or, in turn, one for its day, and before that the place of its kind in this list, from 1.
using Prizes = std::vector<Prize> ServerRules::*;
constexpr std::array<Prizes, 5> prizeKinds = {&ServerRules::endlessWeek, &ServerRules::matchTiers,
                                              &ServerRules::matchWeek, &ServerRules::strengthDay,
                                              &ServerRules::endlessDay};
constexpr int lettersOfKind = 100000;
// Those with the shares of the mall's daily offers come after all others, numbered as they were sent.
constexpr int shareLetters = 10 * lettersOfKind;
// Which prize it is, and what is in the letter if not all that the rules say.
constexpr const char *prizeKey = "prize", *goodsKey = "goods";

// A letter of the rules, as this player has it.
struct Letter {
    int id;
    const LetterRule& rule;
    std::int64_t sent, expires;  // Unix milliseconds
    int status;
    std::vector<RewardItemVo> goods;
};

const LetterRule* RuleOf(const ServerRules& rules, int id, const Json& held) {
    if (id <= lettersOfKind) return rules.letters.Get(id);
    if (id > shareLetters) return &rules.dailyShare;
    const auto kind = static_cast<std::size_t>(id / lettersOfKind - 1);
    return At(rules.*prizeKinds.at(kind), IntOf(held, prizeKey, -1));
}

// None where the player has no such letter, or no longer.
std::optional<Letter> Find(const Call& call, int id) {
    constexpr std::int64_t dayMs = 86400000;
    const Json& held = call.player->Get(Block::Mail, id);
    if (held.is_null()) return std::nullopt;
    const LetterRule* rule = RuleOf(call.catalogue.Rules(), id, held);
    if (!rule) return std::nullopt;
    const auto sent = held["sent"].get<std::int64_t>(), expires = sent + dayMs * rule->days;
    const int status = IntOf(held, "status");
    if (status == thrownAway || call.now >= expires) return std::nullopt;
    Letter letter{id, *rule, sent, expires, status, rule->goods};
    if (held.contains(goodsKey)) engine::FromJson(held[goodsKey], letter.goods);
    return letter;
}

void SetStatus(Call& call, const Letter& letter, int status) {
    if (letter.status == status) return;
    Json held = call.player->Get(Block::Mail, letter.id);
    held["status"] = status;
    call.player->Set(Block::Mail, letter.id, std::move(held));
}

bool IsDue(const Call& call, const LetterRule& letter) {
    return !letter.after || IsNodeCleared(*call.player, {letter.after->chapter, letter.after->node, 0});
}

// Which of the prizes he has won, -1 for none.
int PrizeFor(const std::vector<Prize>& list, int place, int tier = -1) {
    const auto won = std::find_if(list.begin(), list.end(), [&](const Prize& prize) {
        return (place > 0 && place <= prize.lastPlace) || tier == prize.tier;
    });
    return won == list.end() ? -1 : static_cast<int>(won - list.begin());
}

int IdOf(Prizes kind, int period) {
    const auto place = std::find(prizeKinds.begin(), prizeKinds.end(), kind) - prizeKinds.begin();
    return (static_cast<int>(place) + 1) * lettersOfKind + period;
}

// Without a prize, too, the period is done with.
void SendPrize(Call& call, Prizes kind, int period, int prize) {
    Json letter = {{"sent", call.now}, {"status", thrownAway}, {prizeKey, prize}};
    if (prize >= 0) {
        letter["status"] = int{MailInfo::Unread};
        letter[goodsKey] =
            Written(WithoutOwnedAdornments(*call.player, At(call.catalogue.Rules().*kind, prize)->goods));
    }
    call.player->Set(Block::Mail, IdOf(kind, period), std::move(letter));
}

// For each week that has ended and in which the player played, once.
void DeliverPrizes(Call& call, Prizes kind, WeekBoard board) {
    const std::vector<Prize>& list = call.catalogue.Rules().*kind;
    for (const WeekScore& reached : WeekScoresOf(call, board)) {
        const int id = IdOf(kind, reached.week);
        const Json& held = call.player->Get(Block::Mail, id);
        if (reached.week >= WeekOf(call.now)) {
            // The calendar was ahead. What he has not taken by then is still to be won.
            const bool isTaken = IntOf(held, prizeKey, -1) >= 0 && IntOf(held, "status") >= MailInfo::Done;
            if (!held.is_null() && !isTaken) call.player->Set(Block::Mail, id, nullptr);
            continue;
        }
        if (list.empty() || !held.is_null()) continue;
        const int place = PlaceAtEndOf(call, board, reached), tier = TierOf(reached.score, call.catalogue);
        SendPrize(call, kind, reached.week, PrizeFor(list, place, tier));
    }
}

void DeliverShares(Call& call) {
    int last = shareLetters;
    for (const auto& [id, letter] : call.player->All(Block::Mail).items()) last = std::max(last, std::stoi(id));
    for (const std::vector<RewardItemVo>& share : TakeDueShares(call))
        call.player->Set(Block::Mail, ++last,
                         {{"sent", call.now}, {"status", MailInfo::Unread}, {goodsKey, Written(share)}});
}

void Deliver(Call& call) {
    DeliverPrizes(call, &ServerRules::endlessWeek, WeekBoard::Endless);
    DeliverPrizes(call, &ServerRules::matchTiers, WeekBoard::Matches);
    DeliverPrizes(call, &ServerRules::matchWeek, WeekBoard::Matches);
    DeliverShares(call);
    for (const auto& [id, letter] : call.catalogue.Rules().letters) {
        if (call.player->Get(Block::Mail, id).is_null() && IsDue(call, letter))
            call.player->Set(Block::Mail, id, {{"sent", call.now}, {"status", MailInfo::Unread}});
    }
}

MailInfo Heading(const Letter& letter) {
    MailInfo mail;
    mail.id = letter.id;
    mail.mailType = 1;
    mail.title = letter.rule.title;
    mail.status = letter.status;
    mail.createTime = TimeUtil::NetTimeToLocalDateTime(letter.sent);
    mail.invalidTime = TimeUtil::NetTimeToLocalDateTime(letter.expires);
    mail.SetGoods(letter.goods);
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

void SendDayPrizes(Call& call) {
    constexpr int turn = 30;
    for (const auto& [kind, board] :
         {std::pair{&ServerRules::strengthDay, RankType::Strength}, {&ServerRules::endlessDay, RankType::Endless}}) {
        const int place = PlaceOf(call.database, board, 0, call.player->Id()).place + 1;
        const int prize = PrizeFor(call.catalogue.Rules().*kind, place);
        if (prize < 0) continue;
        // The numbers serve again, or a letter a day would pile up. None is taken from one that still lies there.
        int number = DayOf(call.now) % turn;
        while (Find(call, IdOf(kind, number))) ++number;
        SendPrize(call, kind, number, prize);
    }
}

void SendLetters(Call& call) {
    Deliver(call);
    SendList(call);
}

void Answer(Call& call, const Requests::GetMailList&) {
    SendLetters(call);
}

void Answer(Call& call, const Requests::ReadMail& request) {
    const auto letter = Find(call, request.mailId);
    if (!letter) return Refuse(call, Codes::MailInfo, "邮件已过期");
    MailInfo mail = Heading(*letter);
    mail.content = letter->rule.content;
    if (mail.status == MailInfo::Unread) mail.status = mail.HasGoods() ? MailInfo::Read : MailInfo::Done;
    SetStatus(call, *letter, mail.status);
    call.reply.Add(Codes::MailInfo, engine::ToJson(mail));
}

void Answer(Call& call, const Requests::GetMailGoods& request) {
    std::vector<RewardItemVo> goods;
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
    if (!goods.empty()) Give(call, Written(goods));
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
