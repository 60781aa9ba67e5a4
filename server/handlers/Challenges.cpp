#include "server/handlers/Challenges.h"

#include <iterator>

#include "game/data/config/DailyChallengeCfg.h"
#include "game/framework/time/TimeUtil.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/store/Player.h"

namespace duskvale::server {

int ChallengeOf(const Catalogue& catalogue, std::int64_t now) {
    const auto& challenges = catalogue.Table<DailyChallengeCfg>();
    return challenges.empty() ? 0 : std::next(challenges.begin(), DayOf(now) % std::ssize(challenges))->first;
}

DateTime LastChallengeReward(const Player& player) {
    const engine::Json& time = player.Get(Block::Challenge, "rewarded");
    return time.is_null() ? DateTime() : TimeUtil::NetTimeToLocalDateTime(time.get<std::int64_t>());
}

void Answer(Call& call, const Requests::GetTodayChallenge&) {
    call.reply.Add(Constants::ReceiveEventCode::TodayChallenge, ChallengeOf(call.catalogue, call.now));
}

}  // namespace duskvale::server
