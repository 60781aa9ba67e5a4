#include "game/ui/challenge/ChallengePanel.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/scene/PartOf.h"
#include "game/data/config/CfgManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/ui/RewardItem.h"
#include "game/ui/role/RoleSelectWindow.h"

namespace duskvale {
namespace {

constexpr engine::Color Normal{0, 0.9647059f, 1, 1};
constexpr engine::Color NotEnough{1, 0.2046183f, 0, 1};

// The last one that the server has named.
int todaysId = 0;
// The player waits for the window. An open one asks by itself, too, and may be gone when the answer comes.
bool isWanted = false;
const ResetWithPlayer reset(todaysId, isWanted, ChallengePanel::challengeTime);

// Each time: the server alone knows when its day ends.
void AskForToday() {
    SendEventLogic::Ask(Requests::GetTodayChallenge{});
}

// What a goal asks, before anything of it is done.
std::string GoalText(const GameGoalNode& goal) {
    std::string text = goal.remark;
    const auto replace = [&text](std::string_view what, const std::string& by) {
        if (const std::size_t at = text.find(what); at != std::string::npos) text.replace(at, what.size(), by);
    };
    replace("{now}/", "");
    replace("{num}", std::to_string(goal.num));
    return text;
}

}  // namespace

// ---- Today's trial -------------------------------------------------------------------------------------------------

void ChallengePanel::Show() {
    isWanted = true;
    AskForToday();
}

void ChallengePanel::ChallengeUpdate(const NetEventData& event) {
    const auto id = PayloadOf<int>(event);
    const bool isMeant = std::exchange(isWanted, false) || UIM::IsShow<ChallengePanel>();
    if (id && isMeant) UpdateChallengeCfg(*id);
}

void ChallengePanel::UpdateChallengeCfg(int id) {
    if (!CfgManager::GetChallengeCfg(id)) {
        engine::Log::Warning("未找到相关挑战配置:" + std::to_string(id));
        UIM::Close<ChallengePanel>();  // it may still show yesterday's
        return GameTips::Open("挑战配置加载失败，请重启游戏后再次尝试");
    }
    todaysId = id;
    if (auto* panel = UIM::Get<ChallengePanel>()) return panel->SetData();
    UIM::Open<ChallengePanel>();
}

int ChallengePanel::GetNowChallengeId() {
    return todaysId;
}

const DailyChallengeCfg* ChallengePanel::GetNowChallenge() {
    return CfgManager::GetChallengeCfg(todaysId);
}

bool ChallengePanel::IsRewardDue() {
    return TimeUtil::DateOf(TimeUtil::Now()) != TimeUtil::DateOf(challengeTime);
}

// ---- The window ----------------------------------------------------------------------------------------------------

void ChallengePanel::Describe(engine::Fields& fields) {
    fields("closeButton", closeButton)("playButton", playButton)("bg", bg)("textName", textName);
    fields("textRemark", textRemark)("textGoals", textGoals)("textCost", textCost)("textTime", textTime);
    fields("rewardsBox", rewardsBox);
}

void ChallengePanel::OnCreated() {
    CloseWith(*closeButton, *this);
    playButton->SetClick([this] { Play(); });
}

void ChallengePanel::OnOpen() {
    Listen<StaminaChanged>([this] { RefreshHunhuo(); });
    Listen<PlayerSynced>(AskForToday);
    day = TimeUtil::GetNowDay();
    SetData();
}

void ChallengePanel::SetData() {
    config = GetNowChallenge();
    const auto& settings = DuskvaleGameConfig::Now;
    cost = settings ? settings->challengeCost : 0;
    bg->sprite = RM::GetSprite(config->banner);
    textName->SetText(config->name);
    textRemark->SetText(config->remark);
    std::string goals;
    for (const GameGoalNode& goal : config->gameGoals) goals += (goals.empty() ? "" : "\n") + GoalText(goal);
    textGoals->SetText(goals);
    textCost->SetText(std::to_string(cost));
    RefreshHunhuo();
    SetTime();
    const bool isGained = !IsRewardDue();
    const auto& cells = rewardsBox->children();
    for (std::size_t i = 0; i < cells.size(); ++i) {
        engine::Object& cell = *cells[i];
        cell.SetActive(i < config->rewards.size());
        if (i >= config->rewards.size()) continue;
        cell.Get<RewardItem>()->SetData(GameGoods::Create(config->rewards[i]));
        engine::PartOf(cell, "isGain").SetActive(isGained);
    }
}

void ChallengePanel::RefreshHunhuo() {
    textCost->color = HunHuoManager::count < cost ? NotEnough : Normal;
}

void ChallengePanel::OnFrame(float) {
    constexpr int pause = 60;
    if (!isOpen || currentFrame-- > 0) return;
    currentFrame = pause;
    SetTime();
    // Midnight has passed.
    const int today = TimeUtil::GetNowDay();
    if (std::exchange(day, today) != today) AskForToday();
}

void ChallengePanel::SetTime() {
    constexpr std::int64_t day = 24 * 3600 * 1000;
    const DateTime now = TimeUtil::Now();
    const std::int64_t passed = TimeUtil::LocalTimeToUtcLong(now) - TimeUtil::LocalTimeToUtcLong(TimeUtil::DateOf(now));
    textTime->SetText("轮换倒计时：" + TimeUtil::FormatTime(day - passed));
}

void ChallengePanel::Play() {
    if (HunHuoManager::count < cost) return GameTips::Open("魂火不足");
    GameStartReq run;
    run.gameMode = GameMode::DailyChallenge;
    run.chapter = config->chapterId;
    run.nodeNo = config->id;
    run.roleId = config->role.roleId;
    DailyMapData::Choose(config->id);
    UIM::Close(*this);
    // Nobody to choose.
    if (run.roleId > 0) return SendEventLogic::Ask(Requests::GameStart{run});
    UIM::Switch<RoleSelectWindow>(WindowSwitchMode::Frog, [run](RoleSelectWindow& roles) { roles.SetRun(run); });
}

}  // namespace duskvale
