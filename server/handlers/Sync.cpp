#include "server/Call.h"
#include "server/Handlers.h"
#include "server/Player.h"
#include "server/Stamina.h"

namespace duskvale::server {

void SyncData(Call& call) {
    call.player->SendStale(call.reply, call.query);
    // No request of this server counts anything yet; the game wants the counters all the same.
    call.reply.Add(20020, engine::Json::object());
    call.reply.Add(29999, nullptr);
}

void StaminaState(Call& call) {
    call.reply.Add(20011, StaminaRecord(*call.player, call.catalogue, call.now));
}

// There is no lottery yet; an empty list leaves the game's own state alone.
void LotteryState(Call& call) {
    call.reply.Add(20027, engine::Json::array());
}

}  // namespace duskvale::server
