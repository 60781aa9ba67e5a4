#include "server/Lottery.h"

#include <algorithm>

#include "game/framework/time/TimeUtil.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/LotteryCfg.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/LotteryRecords.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Count.h"
#include "server/Periods.h"
#include "server/Rewards.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;
namespace Status = Constants::ReplyStatus;

// Beside the record that the game knows: the draws of each day, and the free ones among them.
constexpr const char *drawnKey = "drawnOn", *freeKey = "freeOn";

// The player's draws, as they count today.
UserLotteryVo DrawsOf(const Call& call, int lottery) {
    UserLotteryVo draws;
    const Json& held = call.player->Get(Block::Lottery, lottery);
    if (!held.is_null()) draws = engine::FromJson<UserLotteryVo>(held);
    draws.userId = call.player->Id();
    draws.lotteryId = lottery;
    draws.curCount = CountIn(MemberOf(held, drawnKey), DayOf(call.now));
    draws.todayFree = CountIn(MemberOf(held, freeKey), DayOf(call.now));
    return draws;
}

void Save(Call& call, const UserLotteryVo& draws) {
    const Json& held = call.player->Get(Block::Lottery, draws.lotteryId);
    Json entry = engine::ToJson(draws);
    const auto count = [&](const char* key, int today) {
        Json days = MemberOf(held, key);
        AddTo(days, DayOf(call.now), today - CountIn(days, DayOf(call.now)));
        entry[key] = std::move(days);
    };
    count(drawnKey, draws.curCount);
    count(freeKey, draws.todayFree);
    call.player->Set(Block::Lottery, draws.lotteryId, std::move(entry));
}

void SendLotteries(Call& call) {
    std::vector<LotteryData> list;
    for (const auto& [id, lottery] : call.catalogue.Table<LotteryCfg>()) {
        LotteryData data;
        data.lotteryId = lottery.id;
        data.freeTimes = lottery.freeTimes;
        data.maxCount = lottery.maxCount;
        data.userLotteryVo = std::make_shared<UserLotteryVo>(DrawsOf(call, lottery.id));
        list.push_back(std::move(data));
    }
    call.reply.Add(Codes::LotteryData, engine::ToJson(list));
}

// With the free draws of the day if they are enough, also where the game did not ask for them. Who asks for a free one
// never pays a ticket for it.
bool Pay(Call& call, const Requests::ChouKa& request, const LotteryCfg& lottery, UserLotteryVo& draws) {
    const bool isFree = lottery.freeTimes - draws.todayFree >= request.count;
    if (isFree && (request.isFree || request.count > 1)) {
        draws.todayFree += request.count;
        return true;
    }
    constexpr int ticket = 1;
    const int goods = call.catalogue.GoodsId(GoodsType::UpgradeMaterial, ticket);
    return !request.isFree && call.player->Pay({{goods, request.count}});
}

}  // namespace

void Answer(Call& call, const Requests::GetLotteryData&) {
    SendLotteries(call);
}

void Answer(Call& call, const Requests::ChouKa& request) {
    const bool isKnown = call.catalogue.Has<LotteryCfg>(request.lotteryId);
    if (!isKnown || (request.count != 1 && request.count != 5)) throw BadRequest("召唤不存在");
    const auto& lottery = call.catalogue.Row<LotteryCfg>(request.lotteryId);
    UserLotteryVo draws = DrawsOf(call, lottery.id);
    const auto refuse = [&](int status, const char* why) {
        call.reply.Fail(Codes::ChouKaReceived, status, why);
        SendLotteries(call);
    };
    const int dayMax = call.catalogue.Rules().settings.lotteryDayMax;
    if (dayMax > 0 && draws.curCount + request.count > dayMax) return refuse(Status::Refused, "今日召唤次数已达上限");
    if (!Pay(call, request, lottery, draws))
        return request.isFree ? refuse(Status::Refused, "今日免费次数已用完")
                              : refuse(Status::GoodsMissing, "物品数量不足");

    LotteryResult result;
    for (int i = 0; i < request.count; ++i) result.items.push_back(DrawPrize(lottery, draws.drawCount));
    draws.curCount += request.count;
    draws.lastDraw = TimeUtil::NetTimeToLocalDateTime(call.now);
    Save(call, draws);
    Grant(call, engine::ToJson(result.items));
    call.player->SendChanges(call.reply);
    Count(call, Counters::Summons, request.count);
    result.userLottery = std::make_shared<UserLotteryVo>(draws);
    call.reply.Add(Codes::ChouKaReceived, engine::ToJson(result));
}

}  // namespace duskvale::server
