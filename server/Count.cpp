#include "server/Count.h"

#include "game/protocol/Codes.h"
#include "server/Call.h"
#include "server/handlers/Tasks.h"
#include "server/store/Player.h"

namespace duskvale::server {

void Count(Call& call, const char* counter, int by) {
    const engine::Json& counted = call.player->Get(Block::Counters, counter);
    call.player->Set(Block::Counters, counter, (counted.is_null() ? 0 : counted.get<int>()) + by);
    call.reply.Add(Constants::ReceiveEventCode::UserStatisticsChange, {{counter, by}});
    SendTasksOf(call, counter);
}

}  // namespace duskvale::server
