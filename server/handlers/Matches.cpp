#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/matches/Standings.h"

namespace duskvale::server {

// Also when the game holds them already: it waits for the answer to show them.
void Answer(Call& call, const Requests::GetPvpReports&) {
    call.reply.Add(Constants::ReceiveEventCode::PvpReport, engine::ToJson(MatchReports(*call.player)));
}

}  // namespace duskvale::server
