#include "server/handlers/Challenges.h"

#include <iterator>
#include <utility>

#include "game/data/config/DailyChallengeCfg.h"
#include "game/framework/time/TimeUtil.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Periods.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

// The days whose reward the player has won.
constexpr const char* rewardedDays = "rewards";

}  // namespace

int ChallengeOf(const Catalogue& catalogue, std::int64_t now) {
    const auto& challenges = catalogue.Table<DailyChallengeCfg>();
    return challenges.empty() ? 0 : std::next(challenges.begin(), DayOf(now) % std::ssize(challenges))->first;
}

bool HasChallengeReward(const Player& player, int day) {
    // Older files hold only the time of the last one.
    const engine::Json& last = player.Get(Block::Challenge, "rewarded");
    return CountIn(player.Get(Block::Challenge, rewardedDays), day) > 0 ||
           (!last.is_null() && DayOf(last.get<std::int64_t>()) == day);
}

void NoteChallengeReward(Player& player, int day) {
    engine::Json days = player.Get(Block::Challenge, rewardedDays);
    AddTo(days, day);
    player.Set(Block::Challenge, rewardedDays, std::move(days));
}

DateTime ChallengeRewardTime(const Player& player, std::int64_t now) {
    return HasChallengeReward(player, DayOf(now)) ? TimeUtil::NetTimeToLocalDateTime(now) : DateTime();
}

void Answer(Call& call, const Requests::GetTodayChallenge&) {
    call.reply.Add(Constants::ReceiveEventCode::TodayChallenge, ChallengeOf(call.catalogue, call.now));
}

}  // namespace duskvale::server
