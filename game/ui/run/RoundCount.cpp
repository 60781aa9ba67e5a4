#include "game/ui/run/RoundCount.h"

#include <string>

#include "engine/assets/Fields.h"
#include "engine/scene/Object.h"
#include "game/framework/window/GameTips.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

void RoundCount::Describe(engine::Fields& fields) {
    fields("text", text);
}

void RoundCount::OnFrame(float) {
    const auto& settings = DuskvaleGameConfig::Now;
    const int most = settings && BaseMapData::InMatch() ? settings->pvpRounds : 0;
    const int round = most > 0 ? Run().stepCount + 1 : 0;
    // After the last one the result comes.
    if (round == shown || round > most) return;
    shown = round;
    text->object().SetActive(round > 0);
    if (round > 0) Show(round, most);
}

void RoundCount::Show(int round, int most) {
    constexpr int warned = 3;
    text->SetText("回合 " + std::to_string(round) + "/" + std::to_string(most));
    const int left = most - round + 1;
    if (left > warned || PvpLink::Now().IsPlayback()) return;
    GameTips::Open(left == 1 ? "最后一回合！结束时生命较多的一方获胜"
                             : "还剩" + std::to_string(left) + "回合，结束时生命较多的一方获胜");
}

}  // namespace duskvale
