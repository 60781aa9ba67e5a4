#include "server/Stamina.h"

#include <algorithm>

#include "game/framework/time/TimeUtil.h"
#include "game/protocol/AdRewardType.h"
#include "game/protocol/records/MallGoodVo.h"
#include "server/Calendar.h"
#include "server/Catalogue.h"
#include "server/handlers/Ads.h"
#include "server/handlers/Mall.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

struct State {
    int points;
    // Since when the next point grows, in Unix milliseconds.
    std::int64_t since;
};

State Recovered(Player& player, const Catalogue& catalogue, std::int64_t now) {
    const engine::Json& stored = player.Get(Block::Stamina, "points");
    const int maximum = catalogue.Rules().staminaMax;
    if (stored.is_null()) return {maximum, now};
    State state = {stored.get<int>(), player.Get(Block::Stamina, "since").get<std::int64_t>()};
    const std::int64_t interval = std::int64_t{1000} * catalogue.Rules().settings.hunHuoInterval;
    if (state.since > now) {
        // The clock was set back. Stored at once, or nothing would grow until the old time has come again.
        player.Set(Block::Stamina, "since", now);
        state.since = now;
    }
    if (state.points >= maximum) return {state.points, now};
    const std::int64_t grown = (now - state.since) / interval;
    if (state.points + grown >= maximum) return {maximum, now};
    return {static_cast<int>(state.points + grown), state.since + grown * interval};
}

}  // namespace

int StaminaNow(Player& player, const Catalogue& catalogue, std::int64_t now) {
    return Recovered(player, catalogue, now).points;
}

void AddStamina(Player& player, const Catalogue& catalogue, std::int64_t now, int points) {
    const State state = Recovered(player, catalogue, now);
    player.Set(Block::Stamina, "points", std::max(0, state.points + points));
    player.Set(Block::Stamina, "since", state.since);
}

HunHuoDataVo StaminaRecord(Player& player, const Catalogue& catalogue, std::int64_t now) {
    const State state = Recovered(player, catalogue, now);
    HunHuoDataVo record;
    record.max = catalogue.Rules().staminaMax;
    record.now = state.points;
    record.adUseTimes = AdsToday(player, AdRewardType::HunHuo, now);
    record.diamondAds = AdsToday(player, AdRewardType::ZuanShi, now);
    const int offer = catalogue.Rules().settings.hunhuoMallId;
    if (catalogue.Has<MallGoodVo>(offer)) record.bought = Bought(player, catalogue.Row<MallGoodVo>(offer), now);
    record.lastTime = TimeUtil::NetTimeToLocalDateTime(state.since);
    record.utcOffset = UtcOffsetAt(now);
    return record;
}

}  // namespace duskvale::server
