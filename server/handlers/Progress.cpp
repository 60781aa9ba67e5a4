#include <algorithm>

#include "game/data/config/ChapterCfg.h"
#include "game/data/config/RoleVo.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/Count.h"
#include "server/Rewards.h"
#include "server/Stamina.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

namespace Codes = Constants::ReceiveEventCode;

void MissGoods(Call& call, int code) {
    call.reply.Fail(code, Constants::ReplyStatus::GoodsMissing, "物品数量不足");
}

}  // namespace

void Answer(Call& call, const Requests::ChapterNodeReward& request) {
    const NodeKey key = {request.chapter, request.node, request.difficult};
    ChapterNodeDataVo record = NodeRecord(*call.player, key);
    const auto* rewards = At(OrBlank(call.catalogue.Node(key.chapter, key.node)).fReward, key.difficulty);
    if (!rewards || !IsNodeCleared(*call.player, key)) throw BadRequest("奖励尚未解锁");
    if (record.rewardState == 1) {
        // The game may have missed that it has the reward.
        SetNodeRecord(*call.player, key, record);
        call.player->SendChanges(call.reply);
        return;
    }
    record.rewardState = 1;
    SetNodeRecord(*call.player, key, record);
    engine::Json items = Written(*rewards);
    for (engine::Json& item : items) item["isEx"] = 2;
    Give(call, items);
}

void Answer(Call& call, const Requests::UnlockRole& request) {
    const int role = request.roleId;
    if (!call.catalogue.Has<RoleVo>(role)) throw BadRequest("请求无法识别");
    if (call.player->Get(Block::Roles, role).is_null()) {
        const int fragment = call.catalogue.GoodsId(GoodsType::RoleFragment, role);
        const int price = call.catalogue.Row<RoleVo>(role).unlockNeed;
        if (fragment == 0 || call.player->Number(Block::Goods, fragment) < price) {
            return MissGoods(call, Codes::UnlockRoleResult);
        }
        call.player->AddGoods(fragment, -price);
        Grant(call, {{{"type", RewardType::Role}, {"id", role}, {"num", 1}}});
    }
    call.player->SendChanges(call.reply);
    call.reply.Add(Codes::UnlockRoleResult, true);
}

void Answer(Call& call, const Requests::RoleUpgrade& request) {
    const int role = request.roleId;
    const engine::Json& held = call.player->Get(Block::Roles, role);
    if (held.is_null()) throw BadRequest("角色尚未解锁");
    auto record = engine::FromJson<UserRoleDataVo>(held);
    const int level = record.lv;
    const auto* step = call.catalogue.PriceOf(Upgrade::Role, role, level - 1);
    if (!step) throw BadRequest("角色已满级");
    // What the role has gathered itself pays for the experience first.
    OrderedMap<int, int> price = *step;
    int gathered = 0;
    if (int* needed = price.Get(call.catalogue.GoodsId(GoodsType::UpgradeMaterial, 0))) {
        gathered = std::min(record.exp, *needed);
        *needed -= gathered;
    }
    if (!call.player->Pay(price)) return MissGoods(call, Codes::RoleUpgradeResult);
    record.lv = level + 1;
    record.exp -= gathered;
    if (const int* slots = At(call.catalogue.Row<RoleVo>(role).fuWenSlotCount, level)) record.slotCount = *slots;
    call.player->Set(Block::Roles, role, engine::ToJson(record));
    call.player->SendChanges(call.reply);
    Count(call, Counters::Upgrades);
    call.reply.Add(Codes::RoleUpgradeResult, true);
}

}  // namespace duskvale::server
