#include "server/RunCosts.h"

#include "game/protocol/Codes.h"
#include "server/Call.h"
#include "server/Stamina.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {

void PayRun(Call& call, Player& player, int run, int cost) {
    AddStamina(player, call.catalogue, call.now, -cost);
    call.database.Run("INSERT INTO run_costs (run, player, stamina) VALUES (?, ?, ?)", run, player.Id(), cost);
}

int GiveBackUnplayedRuns(Call& call, Player& player) {
    Statement open =
        call.database.Prepare("SELECT SUM(stamina) FROM run_costs WHERE player = ? AND NOT given_back", player.Id());
    const int owed = open.Step() ? static_cast<int>(open.Integer(0)) : 0;
    if (owed == 0) return 0;
    AddStamina(player, call.catalogue, call.now, owed);
    call.database.Run("UPDATE run_costs SET given_back = 1 WHERE player = ?", player.Id());
    return owed;
}

void SettleRunCost(Call& call, Player& player, int run) {
    Statement paid = call.database.Prepare("SELECT stamina FROM run_costs WHERE run = ? AND given_back", run);
    if (paid.Step()) {
        AddStamina(player, call.catalogue, call.now, -static_cast<int>(paid.Integer(0)));
        call.reply.Add(Constants::ReceiveEventCode::HunHuoData,
                       engine::ToJson(StaminaRecord(player, call.catalogue, call.now)));
    }
    call.database.Run("DELETE FROM run_costs WHERE run = ?", run);
}

}  // namespace duskvale::server
