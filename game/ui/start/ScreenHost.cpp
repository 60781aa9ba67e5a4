#include "game/ui/start/ScreenHost.h"

#include <utility>

#include "game/data/goods/HunHuoManager.h"
#include "game/framework/base/Session.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/StartTrouble.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/framework/window/WindowMovie.h"
#include "game/net/NetEventManager.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/protocol/records/LoginRecords.h"
#include "game/protocol/records/RunEnd.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/ItemTips.h"
#include "game/ui/challenge/ChallengePanel.h"
#include "game/ui/collection/SoulPanel.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/run/RunFlow.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/start/GameMain.h"
#include "game/ui/title/IndexPanel.h"

namespace duskvale {

void ScreenHost::OpenWait(int seconds, const std::string& text) {
    UIWait::Open(seconds, text);
}

void ScreenHost::CloseWait() {
    UIWait::Close();
}

void ScreenHost::Tip(const std::string& text, int delayMs) {
    GameTips::Open(text, delayMs);
}

void ScreenHost::Ask(const std::string& text, bool canCancel, std::function<void(bool)> answered) {
    Confirm::Open(text, std::move(answered), canCancel);
}

void ScreenHost::StartFailed(const std::string& why, std::function<void()> retry) {
    UIWait::Close();
    StartTrouble::Show(why, std::move(retry));
}

void ScreenHost::ShowLogin(bool relogin) {
    if (!relogin && UIM::IsShow<MainUI>()) {
        // A fresh list of zones may also come while the player is in the game. Without a login he cannot stay there.
        if (NetEventManager::LoginToken.empty()) LoginEnded("登录已失效", [this] { BackToTitle(); });
        return;
    }
    IndexPanel::ShowLogin(relogin);
}

void ScreenHost::BackToTitle() {
    WindowMovie::DoNormalFrog(
        [] {
            UIM::CloseAllWindow(true);
            ItemTips::Hide();
            PvpManagement::Disconnected();
            Session::EndPlayer();
            IndexPanel::ShowLogin(true);
        },
        {});
}

void ScreenHost::LoginEnded(const std::string& why, std::function<void()> leave) {
    RunFlow::LoginEnded(why, std::move(leave));
}

void ScreenHost::LoggedIn(const LoginResult& result) {
    if (result.hunHuo) HunHuoManager::UpdateData(*result.hunHuo);
    HunHuoManager::Init();
    RunFlow::brokenOff = result.givenBack;
    PvpManagement::hasMatch = result.hasMatch;
    SoulPanel::UpdateSoulTime(result.lastSoulTime);
    ChallengePanel::challengeTime = result.challengeTime;
    GuideManager::Reset(static_cast<std::uint64_t>(result.guideState));
}

void ScreenHost::StaminaChanged(const HunHuoDataVo& stamina) {
    HunHuoManager::UpdateData(stamina);
}

void ScreenHost::SyncPlayerDataOver() {
    GameMain::SyncPlayerDataOver();
}

bool ScreenHost::IsTutorialRun() {
    return BaseMapData::isGaming && Run().chapterId < 1;
}

void ScreenHost::GameStart(const GameStartResult& start) {
    RunFlow::Start(start);
}

void ScreenHost::GameStartFailed() {
    if (auto* roles = UIM::Get<RoleSelectWindow>()) roles->SetBtnEnable(true);
}

void ScreenHost::GameOver(int gameId, const GameOverResult& result) {
    if (result.challengeTime != DateTime()) ChallengePanel::challengeTime = result.challengeTime;
    RunFlow::Received(gameId, result);
}

void ScreenHost::ShowReward(const std::vector<RewardItemVo>& items) {
    RewardPanel::Goods goods;
    for (const RewardItemVo& item : items) goods.push_back(GameGoods::Create(item));
    if (!goods.empty()) RewardPanel::Open(std::move(goods));
}

}  // namespace duskvale
