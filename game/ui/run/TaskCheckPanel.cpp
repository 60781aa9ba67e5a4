#include "game/ui/run/TaskCheckPanel.h"

#include "engine/assets/Fields.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/UIM.h"
#include "game/rules/modes/DailyMapData.h"

namespace duskvale {

void TaskCheckPanel::Describe(engine::Fields& fields) {
    fields("textTaskName", textTaskName)("textTaskDetails", textTaskDetails);
}

void TaskCheckPanel::OnCreated() {
    Extends::AddClick(
        mask->object(), [this] { UIM::Close(*this); }, false)
        .leadsBack = true;
}

void TaskCheckPanel::OnOpen() {
    const auto run = DailyMapData::Instance();
    const DailyChallengeCfg* challenge = run->NowCfg();
    if (!challenge) return;
    textTaskName->SetText(challenge->name);
    std::string details = challenge->remark;
    if (challenge->showDetail) {
        details += "\n\n进度";
        for (const GameGoalNode& goal : challenge->gameGoals) details += "\n" + run->GetGoalRemark(goal);
    }
    textTaskDetails->SetText(details);
}

}  // namespace duskvale
