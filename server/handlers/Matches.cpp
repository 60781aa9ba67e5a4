#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/matches/Standings.h"
#include "server/store/Player.h"

namespace duskvale::server {

// Also when the game holds them already: it waits for the answer to show them.
void Answer(Call& call, const Requests::GetPvpReports&) {
    call.reply.Add(Constants::ReceiveEventCode::PvpReport, engine::ToJson(MatchReports(*call.player)));
}

void Answer(Call& call, const Requests::GetPvpRecord& wanted) {
    constexpr int code = Constants::ReceiveEventCode::PvpRecord;
    engine::Json record = MatchRecord(call.database, call.player->Id(), wanted.record);
    // Later matches have taken its place since the reports were opened.
    if (record.is_null()) return call.reply.Fail(code, Constants::ReplyStatus::Refused, "这场对战的回放已过期");
    if (!PlaysAsItDid(record, call.catalogue))
        return call.reply.Fail(code, Constants::ReplyStatus::Refused, "这场对战来自旧版本，已无法回放");
    call.reply.Add(code, std::move(record));
}

}  // namespace duskvale::server
