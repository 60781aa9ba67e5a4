#include <algorithm>

#include "game/data/config/CfgManager.h"
#include "game/data/config/CollectionCfgManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/config/MonsterVo.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Rewards.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

namespace Codes = Constants::ReceiveEventCode;

// Marks an entry of a flag block. The answer names it even when it was marked before, so that a game that missed the
// first answer learns of it.
template <class Record>
void Mark(Call& call, Block block, int id, int changeCode, int flag) {
    if (!call.catalogue.Has<Record>(id)) {
        // A gap in the tables, which is none of the player's business.
        call.reply.Fail(changeCode, Constants::ReplyStatus::Refused, "");
        return;
    }
    call.player->Set(block, id, call.player->Number(block, id) | flag);
    call.player->SendChanges(call.reply);
}

// How much the player has of what a milestone counts.
int Collected(const Player& player, int type) {
    const Block block = type == CollectionCfg::Fragments  ? Block::Fragments
                        : type == CollectionCfg::Monsters ? Block::Monsters
                                                          : Block::Achievements;
    // Beside its soul a monster's flags tell whether it was met.
    const auto& entries = player.All(block);
    return static_cast<int>(std::count_if(entries.begin(), entries.end(),
                                          [](const engine::Json& flags) { return (flags.get<int>() & 1) != 0; }));
}

}  // namespace

void Answer(Call& call, const Requests::AchieveComplete& request) {
    Mark<AchieveCfg>(call, Block::Achievements, request.achieveId, Codes::UserAchieveChange, 1);
}

void Answer(Call& call, const Requests::JiYiPartCollect& request) {
    Mark<JiYiPartCfg>(call, Block::Fragments, request.partId, Codes::UserJiYiChange, 1);
}

void Answer(Call& call, const Requests::SoulCollect& request) {
    const int monster = request.monsterId;
    if (call.player->Number(Block::Monsters, monster) & soulFlag) {
        call.reply.Fail(Codes::UserMonsterChange, Constants::ReplyStatus::SoulKnown, "", monster);
        return;
    }
    Mark<MonsterVo>(call, Block::Monsters, monster, Codes::UserMonsterChange, soulFlag);
}

void Answer(Call& call, const Requests::CollectReward& request) {
    Player& player = *call.player;
    std::vector<RewardItemVo> rewards;
    for (const int id : request.rewardIds) {
        const auto& milestone = call.catalogue.Row<CollectionCfg>(id);
        if (!call.catalogue.Has<CollectionCfg>(id) || Collected(player, milestone.type) < milestone.num)
            throw BadRequest("奖励尚未解锁");
        if (player.Number(Block::Collection, id) == 0) rewards.push_back(milestone.reward);
        // Also one that was taken before: the game may have missed that.
        player.Set(Block::Collection, id, 1);
    }
    const engine::Json given = Grant(call, Written(rewards));
    player.SendChanges(call.reply);
    if (!given.empty()) call.reply.Add(Codes::RewardResult, given);
}

}  // namespace duskvale::server
