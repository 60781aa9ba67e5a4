#include "game/ui/run/TaskCheckPanel.h"

#include "engine/assets/Fields.h"
#include "game/framework/window/CloseWith.h"
#include "game/rules/modes/DailyMapData.h"

namespace duskvale {

void TaskCheckPanel::Describe(engine::Fields& fields) {
    fields("closeButton", closeButton)("textTaskName", textTaskName)("textTaskDetails", textTaskDetails);
}

void TaskCheckPanel::OnCreated() {
    CloseWith(*closeButton, *this);
}

void TaskCheckPanel::OnOpen() {
    const auto run = DailyMapData::Instance();
    const DailyChallengeCfg* challenge = run->NowCfg();
    if (!challenge) return;
    textTaskName->SetText(challenge->name);
    std::string details = "<size=34>" + challenge->remark + "</size>";
    if (challenge->showDetail) {
        details += "\n\n进度";
        for (const GameGoalNode& goal : challenge->gameGoals) details += "\n" + run->GetGoalRemark(goal);
    }
    textTaskDetails->SetText(details);
}

}  // namespace duskvale
