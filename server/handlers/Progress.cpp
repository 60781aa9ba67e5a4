#include <algorithm>

#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/Handlers.h"
#include "server/Player.h"
#include "server/Rewards.h"
#include "server/Stamina.h"

namespace duskvale::server {
namespace {

constexpr int rewardResult = 30000;
constexpr int staminaState = 20011;

}  // namespace

void NodeReward(Call& call) {
    const engine::Json body = call.Object();
    const NodeKey key = {IntOf(body, "chapter"), IntOf(body, "node"), IntOf(body, "difficult")};
    engine::Json record = NodeRecord(*call.player, key);
    const engine::Json& rewards = At(MemberOf(call.catalogue.Node(key.chapter, key.node), "fReward"), key.difficulty);
    if (!rewards.is_array() || !IsNodeCleared(*call.player, key)) throw BadRequest("奖励尚未解锁");
    if (IntOf(record, "rewardState") == 1) {
        // The game may have missed that it has the reward.
        SetNodeRecord(*call.player, key, record);
        call.player->SendChanges(call.reply);
        return;
    }
    record["rewardState"] = 1;
    SetNodeRecord(*call.player, key, record);
    Grant(call, rewards);
    call.player->SendChanges(call.reply);
    call.reply.Add(staminaState, StaminaRecord(*call.player, call.catalogue, call.now));
    call.reply.Add(rewardResult, rewards);
}

void UnlockRole(Call& call) {
    constexpr int unlockResult = 10010;
    constexpr int notEnoughGoods = 500;
    constexpr int roleFragment = 7;
    const int role = call.Integer();
    const engine::Json& row = call.catalogue.Row("role", role);
    if (row.is_null()) throw BadRequest("请求无法识别");
    if (call.player->Get(Block::Roles, role).is_null()) {
        const int fragment = call.catalogue.GoodsId(roleFragment, role);
        const int price = IntOf(row, "unlockNeed");
        if (fragment == 0 || call.player->Number(Block::Goods, fragment) < price) {
            call.reply.Fail(unlockResult, notEnoughGoods, "物品数量不足");
            return;
        }
        call.player->AddGoods(fragment, -price);
        Grant(call, {{{"type", 10002}, {"id", role}, {"num", 1}}});
    }
    call.player->SendChanges(call.reply);
    call.reply.Add(unlockResult, true);
}

void RoleUpgrade(Call& call) {
    constexpr int upgradeResult = 30001;
    constexpr int notEnoughGoods = 500;
    constexpr int material = 3;
    const int role = call.Integer();
    engine::Json record = call.player->Get(Block::Roles, role);
    if (record.is_null()) throw BadRequest("角色尚未解锁");
    const int level = IntOf(record, "lv", 1);
    engine::Json price = call.catalogue.Cost("roleUpgrade", role, level - 1);
    if (price.is_null()) throw BadRequest("角色已满级");
    // What the role has gathered itself pays for the experience first.
    const std::string experience = std::to_string(call.catalogue.GoodsId(material, 0));
    const int needed = IntOf(price, experience.c_str());
    const int gathered = std::min(IntOf(record, "exp"), needed);
    if (needed > 0) price[experience] = needed - gathered;
    if (!call.player->Pay(price)) return call.reply.Fail(upgradeResult, notEnoughGoods, "物品数量不足");
    record["lv"] = level + 1;
    record["exp"] = IntOf(record, "exp") - gathered;
    const engine::Json& slots = At(MemberOf(call.catalogue.Row("role", role), "fuWenSlotCount"), level);
    if (slots.is_number_integer()) record["ss"] = slots;
    call.player->Set(Block::Roles, role, record);
    call.player->SendChanges(call.reply);
    call.reply.Add(upgradeResult, true);
}

}  // namespace duskvale::server
