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
void AddRoll(const Json& rules, UserRuneVo& rune) {
    const bool isFull = static_cast<int>(rune.property.size()) >= IntOf(rules, "mostRolls");
    std::vector<const Json*> choices;
    int weights = 0;
    for (const Json& roll : MemberOf(rules, "rolls")) {
        if (isFull && !rune.property.contains(IntOf(roll, "property"))) continue;
        choices.push_back(&roll);
        weights += IntOf(roll, "weight");
    }
    if (choices.empty()) return;
    int left = Draw(1, weights);
    const auto chosen = std::find_if(choices.begin(), choices.end(),
                                     [&left](const Json* roll) { return (left -= IntOf(*roll, "weight")) <= 0; });
    const auto amount = [&](const char* member) { return At(MemberOf(**chosen, member), rune.quality).get<int>(); };
    rune.property[IntOf(**chosen, "property")] += Draw(amount("least"), amount("most"));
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
    const Json price = call.catalogue.Cost("fuWenUpgrade", rune.quality, rune.star);
    if (price.is_null()) throw BadRequest("符文已满星");
    if (!player.Pay(price))
        return call.reply.Fail(Codes::FuWenUpgradeResult, Constants::ReplyStatus::GoodsMissing, "物品数量不足");
    const Json& rules = MemberOf(call.catalogue.Rules(), "runes");
    ++rune.star;
    AddRoll(rules, rune);
    player.Set(Block::Runes, rune.id, engine::ToJson(rune));

    // The first rune with all its stars tells something.
    Json found = Json::array();
    if (call.catalogue.Cost("fuWenUpgrade", rune.quality, rune.star).is_null()) {
        for (const Json& fragment : MemberOf(rules, "fullStarReward"))
            if (player.Number(Block::Fragments, IntOf(fragment, "id")) == 0) found.push_back(fragment);
    }
    Grant(call, found);
    player.SendChanges(call.reply);
    Count(call, Counters::RuneUpgrades);
    call.reply.Add(Codes::FuWenUpgradeResult, true);
    if (!found.empty()) call.reply.Add(Codes::RewardResult, found);
}

void Answer(Call& /*call*/, const Requests::FuWenMerge&) {
    throw BadRequest("符文不能合成，可以升星或回收");
}

// A rune that is taken apart gives dust for its quality, and all that its stars have cost of it.
void Answer(Call& call, const Requests::FuWenHuiShou& request) {
    Player& player = *call.player;
    const int dust = DustId(call.catalogue);
    const Json& back = MemberOf(MemberOf(call.catalogue.Rules(), "runes"), "dustBack");
    int gained = 0;
    for (const int id : std::set<int>(request.itemIds.begin(), request.itemIds.end())) {
        const UserRuneVo rune = OwnedRune(player, id);
        if (rune.roleId > 0) throw BadRequest("符文正在使用中");
        if (const Json& worth = At(back, rune.quality); worth.is_number_integer()) gained += worth.get<int>();
        for (int star = 0; star < rune.star; ++star)
            gained += IntOf(call.catalogue.Cost("fuWenUpgrade", rune.quality, star), std::to_string(dust).c_str());
        player.RemoveRune(id);
    }
    Json rewards = Json::array();
    if (gained > 0) rewards.push_back({{"type", RewardType::UpgradeMaterial}, {"id", dust}, {"num", gained}});
    Grant(call, rewards);
    player.SendChanges(call.reply);
    if (gained > 0) call.reply.Add(Codes::RewardResult, rewards);
}

}  // namespace duskvale::server
