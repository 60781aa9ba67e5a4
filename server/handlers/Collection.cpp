#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Handlers.h"
#include "server/Player.h"

namespace duskvale::server {
namespace {

// Marks an entry of a flag block. The answer names it even when it was marked before, so that a game that missed the
// first answer learns of it.
void Mark(Call& call, Block block, int changeCode, const char* table, int flag) {
    const int id = call.Integer();
    if (call.catalogue.Row(table, id).is_null()) {
        // A gap in the tables, which is none of the player's business.
        call.reply.Fail(changeCode, 1, "");
        return;
    }
    call.player->Set(block, id, call.player->Number(block, id) | flag);
    call.player->SendChanges(call.reply);
}

}  // namespace

void AchievementComplete(Call& call) {
    Mark(call, Block::Achievements, 20002, "achieve", 1);
}

void FragmentFound(Call& call) {
    Mark(call, Block::Fragments, 20004, "jiyi", 1);
}

void SoulCollected(Call& call) {
    constexpr int alreadyCollected = 306;
    const int monster = call.Integer();
    if (call.player->Number(Block::Monsters, monster) & soulFlag) {
        call.reply.Fail(20006, alreadyCollected, "", monster);
        return;
    }
    Mark(call, Block::Monsters, 20006, "monster", soulFlag);
}

}  // namespace duskvale::server
