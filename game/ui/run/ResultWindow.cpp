#include "game/ui/run/ResultWindow.h"

#include <string>
#include <utility>

#include "engine/base/Log.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/ads/AdOffer.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/endless/EndlessOverPanel.h"
#include "game/ui/run/Modes.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/run/RunFlow.h"
#include "game/ui/run/SettlementWindow.h"

namespace duskvale {

ResultWindow* ResultWindow::Now() {
    if (auto* settlement = UIM::Get<SettlementWindow>()) return settlement;
    return UIM::Get<EndlessOverPanel>();
}

void ResultWindow::OnCreated() {
    Extends::AddClick(
        mask->object(), [this] { Tap(); }, false)
        .leadsBack = true;
}

void ResultWindow::OnOpen() {
    _reward.reset();
    _isWait = false;
    waitTime = 0;
    opening.emplace();
    // The fanfare is in another key than most music.
    constexpr float quiet = 0.25f;
    if (SoundManager::Instance) SoundManager::Instance->ChangeBgVolume(quiet);
    PlaySound(SoundConfig::Effect::win);
    AdOffer::Prepare();
    // The tutorial's run is nobody's business.
    if (Run().chapterId > 0)
        RunFlow::Report(RunFlow::Over::Won);
    else
        _reward.emplace();
}

void ResultWindow::GameOver(const std::vector<RewardItemVo>& reward) {
    _reward = reward;
    patience.reset();
    if (!std::exchange(_isWait, false)) return;
    UIWait::Close();
    Tap();
}

void ResultWindow::Tap() {
    if (!isOpen || _isWait || !CanLeave()) return;
    _reward ? ShowRewards() : Wait();
}

void ResultWindow::Wait() {
    if (RunFlow::LeaveForLogin()) return;
    _isWait = true;
    if (waitTime++ > 0) {
        engine::Log::Info("重新发送结算请求");
        RunFlow::Report(RunFlow::Over::Won);
    }
    UIWait::Open(waitSeconds, waitText);
    // A time of its own: the overlay is everybody's, and may go before that.
    patience.emplace();
    TimeUtil::Delay(*patience, waitSeconds).Call([this] { AskToWait(); });
}

void ResultWindow::AskToWait() {
    _isWait = false;
    UIWait::Close();
    Confirm::Open(
        "暂时无法连接服务器。结果已经保存，联网后会自动结算。要继续等待吗？",
        [alive = WeakOwner(*opening), this](bool isOk) {
            if (!alive.IsAlive()) return;
            // The answer may have come meanwhile.
            isOk || _reward ? Tap() : RunFlow::LeaveWithoutResult();
        },
        true);
}

void ResultWindow::ShowRewards() {
    RewardPanel::Goods goods;
    for (const RewardItemVo& item : *_reward) goods.push_back(GameGoods::Create(item));
    UIM::Close(*this);
    if (goods.empty()) return RunFlow::Leave();
    const auto leave = [] { RunFlow::Leave(); };
    if (!Mode::Now().hasExtraReward) return RewardPanel::Open(std::move(goods), leave);
    // The button goes when the reward comes.
    const auto watch = [gameId = std::to_string(Run().gameId)](RewardPanel&) {
        AdOffer::Watch(AdRewardType::Settlement, {}, {{"gameId", gameId}});
        return false;
    };
    RewardPanel::Open(std::move(goods), leave, MoreBtnType::More, watch);
}

void ResultWindow::OnClosed() {
    opening.reset();
    patience.reset();
    if (SoundManager::Instance) SoundManager::Instance->ResetBgVolume();
}

}  // namespace duskvale
