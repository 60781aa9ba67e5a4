#include "server/handlers/Challenges.h"

#include <iterator>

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

int ChallengeOf(const Catalogue& catalogue, std::int64_t now) {
    const auto& challenges = catalogue.Table<DailyChallengeCfg>();
    return challenges.empty() ? 0 : std::next(challenges.begin(), DayOf(now) % std::ssize(challenges))->first;
}

bool HasChallengeReward(const Player& player, int day) {
    // Older files hold only the time of the last one.
    const engine::Json& last = player.Get(Block::Challenge, "rewarded");
    return CountIn(player.Get(Block::Challenge, challengeRewards), day) > 0 ||
           (!last.is_null() && DayOf(last.get<std::int64_t>()) == day);
}

DateTime ChallengeRewardTime(const Player& player, std::int64_t now) {
    return HasChallengeReward(player, DayOf(now)) ? TimeUtil::NetTimeToLocalDateTime(now) : DateTime();
}

void Answer(Call& call, const Requests::GetTodayChallenge&) {
    call.reply.Add(Constants::ReceiveEventCode::TodayChallenge, ChallengeOf(call.catalogue, call.now));
}

}  // namespace duskvale::server
