#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Handlers.h"
#include "server/Player.h"

namespace duskvale::server {
namespace {

// Marks an entry of a flag block. The answer names it even when it was marked before, so that a game that missed the
// first answer learns of it.
void Mark(Call& call, Block block, const char* table, int flag) {
    const int id = call.Integer();
    if (call.catalogue.Row(table, id).is_null()) throw BadRequest("请求无法识别");
    call.player->Set(block, id, call.player->Number(block, id) | flag);
    call.player->SendChanges(call.reply);
}

}  // namespace

void AchievementComplete(Call& call) {
    Mark(call, Block::Achievements, "achieve", 1);
}

void FragmentFound(Call& call) {
    Mark(call, Block::Fragments, "jiyi", 1);
}

void SoulCollected(Call& call) {
    constexpr int alreadyCollected = 306;
    const int monster = call.Integer();
    if (call.player->Number(Block::Monsters, monster) & soulFlag) {
        call.reply.Fail(20006, alreadyCollected, "", monster);
        return;
    }
    Mark(call, Block::Monsters, "monster", soulFlag);
}

}  // namespace duskvale::server
