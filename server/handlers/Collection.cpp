#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Player.h"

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

}  // namespace duskvale::server
