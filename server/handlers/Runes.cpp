#include <algorithm>
#include <set>

#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/PlayerRecords.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Count.h"
#include "server/Luck.h"
#include "server/Rewards.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;
namespace Codes = Constants::ReceiveEventCode;

UserRuneVo OwnedRune(const Player& player, int id) {
    const Json& rune = player.Get(Block::Runes, id);
    if (rune.is_null()) throw BadRequest("没有找到这枚符文");
    return engine::FromJson<UserRuneVo>(rune);
}

void Put(Player& player, UserRuneVo rune, int role, int slot) {
    rune.roleId = role;
    rune.index = slot;
    player.Set(Block::Runes, rune.id, engine::ToJson(rune));
}

int DustId(const Catalogue& catalogue) {
    constexpr int runeDust = 6;
    return catalogue.GoodsId(GoodsType::UpgradeMaterial, runeDust);
}

int Draw(int least, int most) {
    return least + Luck(std::max(0, most - least) + 1);
}

// With each star a rune gains a property, or more of one that it has.
void AddRoll(const RuneRules& rules, UserRuneVo& rune) {
    const bool isFull = static_cast<int>(rune.property.size()) >= rules.mostRolls;
    std::vector<const RuneRoll*> choices;
    int weights = 0;
    for (const RuneRoll& roll : rules.rolls) {
        if (roll.weight == 0 || (isFull && !rune.property.contains(roll.property))) continue;
        choices.push_back(&roll);
        weights += roll.weight;
    }
    if (choices.empty()) return;
    int left = Draw(1, weights);
    const RuneRoll& chosen = **std::find_if(choices.begin(), choices.end(),
                                            [&left](const RuneRoll* roll) { return (left -= roll->weight) <= 0; });
    const auto quality = static_cast<std::size_t>(rune.quality);
    rune.property[chosen.property] += Draw(chosen.least.at(quality), chosen.most.at(quality));
}

}  // namespace

void Answer(Call& call, const Requests::FuWenEquip& request) {
    Player& player = *call.player;
    const UserRuneVo rune = OwnedRune(player, request.fuWenId);
    if (request.roleId <= 0) {
        Put(player, rune, 0, -1);
        return player.SendChanges(call.reply);
    }
    const Json& role = player.Get(Block::Roles, request.roleId);
    if (role.is_null()) throw BadRequest("角色尚未解锁");
    if (request.slotIndex < 0 || request.slotIndex >= IntOf(role, "ss")) throw BadRequest("符文槽尚未解锁");
    // The rune that was there goes back to the others.
    const Json runes = player.All(Block::Runes);
    for (const Json& each : runes) {
        if (IntOf(each, "roleId") == request.roleId && IntOf(each, "index") == request.slotIndex)
            Put(player, engine::FromJson<UserRuneVo>(each), 0, -1);
    }
    Put(player, rune, request.roleId, request.slotIndex);
    player.SendChanges(call.reply);
}

void Answer(Call& call, const Requests::FuWenUpgrade& request) {
    Player& player = *call.player;
    UserRuneVo rune = OwnedRune(player, request.itemId);
    const auto* price = call.catalogue.PriceOf(Upgrade::Rune, rune.quality, rune.star);
    if (!price) throw BadRequest("符文已满星");
    if (!player.Pay(*price))
        return call.reply.Fail(Codes::FuWenUpgradeResult, Constants::ReplyStatus::GoodsMissing, "物品数量不足");
    const RuneRules& rules = call.catalogue.Rules().runes;
    ++rune.star;
    AddRoll(rules, rune);
    player.Set(Block::Runes, rune.id, engine::ToJson(rune));

    // The first rune with all its stars tells something.
    std::vector<RewardItemVo> found;
    if (!call.catalogue.PriceOf(Upgrade::Rune, rune.quality, rune.star)) {
        for (const RewardItemVo& fragment : rules.fullStarReward)
            if (player.Number(Block::Fragments, fragment.id) == 0) found.push_back(fragment);
    }
    Grant(call, Written(found));
    player.SendChanges(call.reply);
    Count(call, Counters::RuneUpgrades);
    call.reply.Add(Codes::FuWenUpgradeResult, true);
    if (!found.empty()) call.reply.Add(Codes::RewardResult, Written(found));
}

void Answer(Call& /*call*/, const Requests::FuWenMerge&) {
    throw BadRequest("符文不能合成，可以升星或回收");
}

// A rune that is taken apart gives dust for its quality, and all that its stars have cost of it.
void Answer(Call& call, const Requests::FuWenHuiShou& request) {
    Player& player = *call.player;
    const int dust = DustId(call.catalogue);
    int gained = 0;
    for (const int id : std::set<int>(request.itemIds.begin(), request.itemIds.end())) {
        const UserRuneVo rune = OwnedRune(player, id);
        if (rune.roleId > 0) throw BadRequest("符文正在使用中");
        if (const int* worth = At(call.catalogue.Rules().runes.dustBack, rune.quality)) gained += *worth;
        for (int star = 0; star < rune.star; ++star)
            gained += OrBlank(OrBlank(call.catalogue.PriceOf(Upgrade::Rune, rune.quality, star)).Get(dust));
        player.RemoveRune(id);
    }
    Json rewards = Json::array();
    if (gained > 0) rewards.push_back({{"type", RewardType::UpgradeMaterial}, {"id", dust}, {"num", gained}});
    Grant(call, rewards);
    player.SendChanges(call.reply);
    if (gained > 0) call.reply.Add(Codes::RewardResult, rewards);
}

}  // namespace duskvale::server
