#include "server/handlers/Souls.h"

#include <algorithm>

#include "game/data/config/MonsterVo.h"
#include "game/framework/base/OrderedMap.h"
#include "game/framework/time/TimeUtil.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/protocol/records/TaskRecords.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Count.h"
#include "server/Rewards.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

namespace Codes = Constants::ReceiveEventCode;

constexpr std::int64_t hourMs = 3600000;
enum SoulKind { Boss = 1, Normal = 2 };

// Since when the souls have gathered, in Unix milliseconds; 0 until the player has taken something.
std::int64_t Since(Player& player, std::int64_t now) {
    const engine::Json& stored = player.Get(Block::Souls, "since");
    const std::int64_t since = stored.is_null() ? 0 : stored.get<std::int64_t>();
    if (since <= now) return since;
    // The clock was set back. Stored at once, or nothing would gather until the old time has come again.
    player.Set(Block::Souls, "since", now);
    return now;
}

// What the player's souls of each kind bring in an hour: `num` for every `souls` of them, the first ones included.
OrderedMap<int, std::vector<RewardItemVo>> Production(const Call& call) {
    int bosses = 0, others = 0;
    for (const auto& [id, flags] : call.player->All(Block::Monsters).items()) {
        if (!(flags.get<int>() & soulFlag)) continue;
        ++(call.catalogue.Row<MonsterVo>(std::stoi(id)).bossType == MonsterType::Boss ? bosses : others);
    }
    OrderedMap<int, std::vector<RewardItemVo>> production;
    const SoulRules& rules = call.catalogue.Rules().souls;
    for (const auto& [kind, products, souls] :
         {std::tuple{Boss, &rules.bosses, bosses}, std::tuple{Normal, &rules.others, others}}) {
        if (souls == 0) continue;
        for (SoulProduct item : *products) {
            item.num *= (souls + item.souls - 1) / item.souls;
            production[kind].push_back(item);
        }
    }
    return production;
}

}  // namespace

DateTime LastSoulTime(Player& player, std::int64_t now) {
    const std::int64_t since = Since(player, now);
    return since == 0 ? DateTime() : TimeUtil::NetTimeToLocalDateTime(since);
}

void Answer(Call& call, const Requests::SycSoulReward&) {
    call.reply.Add(Codes::SoulProduceChange, engine::ToJson(Production(call)));
}

void Answer(Call& call, const Requests::GetSoulReward&) {
    Player& player = *call.player;
    const std::int64_t most = call.catalogue.Rules().souls.hours;
    const std::int64_t since = Since(player, call.now);
    const std::int64_t passed = (call.now - since) / hourMs, hours = std::min(passed, most);
    engine::Json rewards = engine::Json::array();
    for (const auto& [kind, items] : Production(call)) {
        for (RewardItemVo item : items) {
            item.num *= static_cast<int>(hours);
            if (item.num > 0) rewards.push_back(engine::ToJson(item));
        }
    }
    SoulRewardResult result;
    result.suc = !rewards.empty();
    if (result.suc) {
        // The hour that has begun goes on, unless the souls had stopped.
        player.Set(Block::Souls, "since", passed >= most ? call.now : since + hours * hourMs);
        Grant(call, rewards);
        player.SendChanges(call.reply);
        call.reply.Add(Codes::RewardResult, rewards);
        Count(call, Counters::SoulHours, static_cast<int>(hours));
        Count(call, Counters::SoulHarvests);
    } else {
        result.msg = hours > 0 ? "还没有怪物之魂，先去战胜怪物吧" : "怪物之魂每1小时产出一次，请稍后再来";
    }
    result.lastTime = LastSoulTime(player, call.now);
    call.reply.Add(Codes::GetSoulReward, engine::ToJson(result));
}

}  // namespace duskvale::server
