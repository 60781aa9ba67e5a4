#include "game/ui/run/Modes.h"

#include <algorithm>
#include <array>

#include "game/data/config/CardTables.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/config/MonsterVo.h"
#include "game/data/stores/ChapterData.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/protocol/ModeGates.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/protocol/records/RunStart.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/ui/challenge/ChallengePanel.h"
#include "game/ui/chapter/ChapterSelectWindow.h"
#include "game/ui/endless/EndlessOverPanel.h"
#include "game/ui/endless/EndlessSelectWindow.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/pvp/PvpResultWindow.h"
#include "game/ui/pvp/PvpWindow.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/run/GameOverPanel.h"
#include "game/ui/run/RunFlow.h"
#include "game/ui/run/SettlementWindow.h"
#include "game/ui/run/UnlockCardPanel.h"

namespace duskvale {
namespace {

int ChapterCost(const GameStartReq& run) {
    const ChapterInfoCfg* chapter = ChapterCfgManager::GetChapterInfo(run.chapter);
    return chapter ? chapter->cost : 0;
}

template <int DuskvaleGameConfig::*cost>
int Setting(const GameStartReq& /*run*/) {
    const auto& settings = DuskvaleGameConfig::Now;
    return settings ? (*settings).*cost : 0;
}

void RememberNode(const GameStartReq& run) {
    const auto node =
        ChapterData::Instance->GetUserChapterNode(run.chapter, run.nodeNo, static_cast<int>(run.difficultyMode));
    node->roleId = run.roleId;
    node->cardSet = run.cardSet;
    ChapterData::Instance->Save();
}

// He is on the picture of the chapter's last node.
std::string LastBossOf(int chapterId) {
    const std::string& picture = ChapterCfgManager::GetChapterInfo(chapterId)->nodes.back().res;
    const auto isHe = [&picture](const auto& row) { return row.second.res == picture; };
    const auto& all = CardTables::AllMonsters();
    const auto found = std::ranges::find_if(all, isHe);
    return found == all.end() ? "首领" : found->second.monsterName;
}

// The sign for a level without end stands among the digits.
std::string StepsLeft(const RoleCard& me) {
    return me.StepLeft() == -1 ? "&" : std::to_string(std::max(me.StepLeft(), 0));
}

// No run: the lobby's hero leads to the roles.
const Mode roles = {
    .choose =
        [] {
            UIM::Switch<RoleSelectWindow>(WindowSwitchMode::Frog, [](RoleSelectWindow& window) { window.SetRun({}); });
        },
    .cost = [](const GameStartReq&) { return -1; },
    .needsDeck = false,
};

const Mode chapter = {
    .choose =
        [] {
            LevelMapData::SetActive();
            UIM::Switch<ChapterSelectWindow>(WindowSwitchMode::Frog);
        },
    .cost = ChapterCost,
    .remember = RememberNode,
    .head = Mode::Head::Level,
    .stepText = StepsLeft,
    .stepHint = [] { return LevelMapData::Instance()->bossMode ? "tips.step.lv" : "tips.step.boss"; },
    // The run stays as it is, since its board still shows; the next one begins anew.
    .leave =
        [] {
            // The first lesson leads into the game.
            if (Run().chapterId < 1) return UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog);
            UnlockCardPanel::Open([] { UIM::Switch<ChapterSelectWindow>(WindowSwitchMode::Frog); });
        },
};

void ChooseFloor() {
    EndLessMapData::SetActive();
    UIM::Switch<EndlessSelectWindow>(WindowSwitchMode::EndlessFrog);
}

const Mode endless = {
    .choose = ChooseFloor,
    .cost = Setting<&DuskvaleGameConfig::endlessCost>,
    .back = [] { UIM::Switch<LobbyWindow>(WindowSwitchMode::EndlessFrog); },
    .head = Mode::Head::Steps,
    .hasBuffs = true,
    .stepText = [](const RoleCard&) { return std::to_string(EndLessMapData::Instance()->GetBuffCount()); },
    .quitQuestion = "tips.endless.ex",
    .quit = [] { EndLessMapData::Instance()->GameOver(); },
    .won = [] { UIM::Open<EndlessOverPanel>(); },
    .leave = ChooseFloor,
};

const Mode challenge = {
    .choose = ChallengePanel::Show,
    .cost = Setting<&DuskvaleGameConfig::challengeCost>,
    .needsDeck = false,
    .ownRole = true,
    .head = Mode::Head::Goals,
    .stepText = [](const RoleCard&) { return std::to_string(Run().stepCount); },
    .stepHint = [] { return "tips.step.trial"; },
    .hasExtraReward = false,
};

void ToMatches() {
    UIM::Switch<PvpWindow>(WindowSwitchMode::Frog);
}

const Mode match = {
    .choose = ToMatches,
    .cost = [](const GameStartReq&) { return -1; },
    .needsDeck = false,
    // The run begins when an opponent is found.
    .start =
        [](const GameStartReq& run) {
            PvpManagement::UpdateRoleId(run.roleId);
            ToMatches();
        },
    .back = ToMatches,
    .background = "pvp_bg",
    .environment = "environmentPvp",
    .music = SoundConfig::Bg::bg_pvp_b_2,
    .stepHint = [] { return "tips.step.pvp"; },
    .quitQuestion = "tips.pvp.ex",
    .quit = [] { PvpLink::Now().SendGameOver(); },
    .won = [] { PvpResultWindow::Show(true); },
    .lost = [] { PvpResultWindow::Show(false); },
    .leave = ToMatches,
};

}  // namespace

const Mode& Mode::Of(GameMode mode) {
    // In the order of GameMode.
    static constexpr std::array modes = {&roles, &chapter, &endless, &challenge, &match};
    static_assert(modes.size() == static_cast<std::size_t>(GameMode::Count));
    return *modes.at(static_cast<std::size_t>(mode));
}

const Mode& Mode::Now() {
    return Of(BaseMapData::NowGameMode());
}

bool Mode::IsOpen(GameMode mode) {
    const ModeGate* gate = ModeGate::Of(mode);
    if (!gate) return true;
    return ChapterData::Instance && gate->isOpen(*ChapterData::Instance->GetUserChapter(gate->chapter));
}

void Mode::Enter(GameMode mode) {
    if (IsOpen(mode)) return Of(mode).choose();
    const ModeGate& gate = *ModeGate::Of(mode);
    GameTips::Open(gate.Hint(LastBossOf(gate.chapter)));
}

void Mode::AskForRun(const GameStartReq& run) {
    SendEventLogic::Ask(Requests::GameStart{run});
}

void Mode::Quit() {
    RunFlow::ReportAndLeave(RunFlow::Over::Quit);
}

void Mode::ShowSettlement() {
    UIM::Open<SettlementWindow>();
}

void Mode::ShowGameOver() {
    UIM::Open<GameOverPanel>();
}

void Mode::ToLobby() {
    UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog);
}

}  // namespace duskvale
