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
#include "server/RoleLevels.h"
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
    constexpr int forTheFirstTime = 2;
    engine::Json items = Written(*rewards);
    for (engine::Json& item : items) item["isEx"] = forTheFirstTime;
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
    const auto next = NextLevelOf(call.catalogue, record);
    if (!next) throw BadRequest("角色已满级");
    if (!call.player->Pay(next->price)) return MissGoods(call, Codes::RoleUpgradeResult);
    const int level = record.lv++;
    record.exp -= next->gathered;
    if (const int* slots = At(call.catalogue.Row<RoleVo>(role).fuWenSlotCount, level)) record.slotCount = *slots;
    call.player->Set(Block::Roles, role, engine::ToJson(record));
    call.player->SendChanges(call.reply);
    Count(call, Counters::Upgrades);
    call.reply.Add(Codes::RoleUpgradeResult, true);
}

}  // namespace duskvale::server
