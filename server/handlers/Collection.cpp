#include <algorithm>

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
void Mark(Call& call, Block block, int id, int changeCode, const char* table, int flag) {
    if (call.catalogue.Row(table, id).is_null()) {
        // A gap in the tables, which is none of the player's business.
        call.reply.Fail(changeCode, Constants::ReplyStatus::Refused, "");
        return;
    }
    call.player->Set(block, id, call.player->Number(block, id) | flag);
    call.player->SendChanges(call.reply);
}

// How much the player has of what a milestone counts.
int Collected(const Player& player, int type) {
    const Block block = type == 1 ? Block::Fragments : type == 2 ? Block::Monsters : Block::Achievements;
    // Beside its soul a monster's flags tell whether it was met.
    const auto& entries = player.All(block);
    return static_cast<int>(std::count_if(entries.begin(), entries.end(),
                                          [](const engine::Json& flags) { return (flags.get<int>() & 1) != 0; }));
}

}  // namespace

void Answer(Call& call, const Requests::AchieveComplete& request) {
    Mark(call, Block::Achievements, request.achieveId, Codes::UserAchieveChange, "achieve", 1);
}

void Answer(Call& call, const Requests::JiYiPartCollect& request) {
    Mark(call, Block::Fragments, request.partId, Codes::UserJiYiChange, "jiyi", 1);
}

void Answer(Call& call, const Requests::SoulCollect& request) {
    const int monster = request.monsterId;
    if (call.player->Number(Block::Monsters, monster) & soulFlag) {
        call.reply.Fail(Codes::UserMonsterChange, Constants::ReplyStatus::SoulKnown, "", monster);
        return;
    }
    Mark(call, Block::Monsters, monster, Codes::UserMonsterChange, "monster", soulFlag);
}

void Answer(Call& call, const Requests::CollectReward& request) {
    Player& player = *call.player;
    engine::Json rewards = engine::Json::array();
    for (const int id : request.rewardIds) {
        const engine::Json& milestone = call.catalogue.Row("shouji", id);
        if (milestone.is_null() || Collected(player, IntOf(milestone, "type")) < IntOf(milestone, "num"))
            throw BadRequest("奖励尚未解锁");
        if (player.Number(Block::Collection, id) == 0) rewards.push_back(MemberOf(milestone, "reward"));
        // Also one that was taken before: the game may have missed that.
        player.Set(Block::Collection, id, 1);
    }
    const engine::Json given = Grant(call, rewards);
    player.SendChanges(call.reply);
    if (!given.empty()) call.reply.Add(Codes::RewardResult, given);
}

}  // namespace duskvale::server
