#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Stamina.h"
#include "server/handlers/Tasks.h"
#include "server/store/Player.h"

namespace duskvale::server {

namespace Codes = Constants::ReceiveEventCode;

void Answer(Call& call, const Requests::SyncPlayerData& held) {
    call.player->SendStale(call.reply, held);
    call.reply.Add(Codes::UserStatisticsData, call.player->All(Block::Counters));
    call.reply.Add(Codes::HunHuoData, engine::ToJson(StaminaRecord(*call.player, call.catalogue, call.now)));
    SendTasks(call);
    call.reply.Add(Codes::SyncDataResult, nullptr);
}

// An answer that is known by its number is found before this.
void Answer(Call&, const Requests::LostAnswer&) {
    throw BadRequest("没有这个请求的结果");
}

void Answer(Call& call, const Requests::AchieveData&) {
    SaveDataVersion held = call.player->Versions();
    held.achieveVersion = 0;
    call.player->SendStale(call.reply, held);
}

void Answer(Call& call, const Requests::GetHunHuo&) {
    call.reply.Add(Codes::HunHuoData, engine::ToJson(StaminaRecord(*call.player, call.catalogue, call.now)));
}

}  // namespace duskvale::server
