#include "game/ui/run/SettlementWindow.h"

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/config/DailyChallengeCfg.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/ads/AdOffer.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/run/Modes.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/run/RunFlow.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

void SettlementWindow::Describe(engine::Fields& fields) {
    fields("stepText", stepText)("expText", expText)("titleText", titleText)("hint", hint)("avatar", avatar);
    fields("rays", rays)("panel", panel);
}

void SettlementWindow::OnCreated() {
    Extends::AddClick(
        mask->object(), [this] { Tap(); }, false);
}

void SettlementWindow::OnOpen() {
    const BaseMapData& run = *BaseMapData::Instance;
    const ChapterNodeVo* node = ChapterCfgManager::GetChapterNode(run.chapterId, run.nodeNo);
    const DailyChallengeCfg* challenge = run.Challenge();
    titleText->SetText(challenge ? challenge->name : node ? node->nodeName : "");
    stepText->SetText(std::to_string(run.stepCount));
    expText->SetText("+" + std::to_string(run.exp));
    avatar->sprite = RM::GetSprite(RoleCard::Me->Pic() + "_L");
    _reward.reset();
    _canTouch = _isWait = false;
    waitTime = 0;
    opening.emplace();
    AdOffer::Prepare();
    // The tutorial's run is nobody's business.
    if (run.chapterId > 0)
        RunFlow::Report(RunFlow::Over::Won);
    else
        _reward.emplace();

    constexpr float readSeconds = 2;
    TimeUtil::Delay(*opening, readSeconds).Call([this] {
        _canTouch = true;
        Tweens().Fade(hint->object(), 1, 0.4f);
    });
    hint->object().SetAlpha(0);

    PlaySound(SoundConfig::Effect::win);
    PlaySound(SoundConfig::Effect::cheer, 0.3f);
    mask->color = origin.WithAlpha(0);
    Tweens().Tint(*mask, origin, 0.4f);
    rays->SetAlpha(0);
    Tweens().Fade(*rays, 1, 0.6f).SetDelay(0.2f);
    avatar->object().SetAlpha(0);
    avatar->object().SetScale(0.7f);
    Tweens().Fade(avatar->object(), 1, 0.2f).SetDelay(0.15f);
    Tweens().Scale(avatar->object(), 1, 0.55f).SetEase(Ease::OutBack).SetDelay(0.15f);
    panel->SetScale(0.0f);
    Tweens().Scale(*panel, 1, 0.45f).SetEase(Ease::OutBack).SetDelay(0.45f);
    CardEffectParticles::Play("particleLuckyExplosion", object().worldPosition() + Vec2{0, 180}, 1.5f, 250);
}

void SettlementWindow::GameOver(const std::vector<RewardItemVo>& reward) {
    _reward = reward;
    patience.reset();
    if (!std::exchange(_isWait, false)) return;
    UIWait::Close();
    Tap();
}

void SettlementWindow::Tap() {
    if (!_canTouch || !isOpen || _isWait) return;
    _reward ? ShowRewards() : Wait();
}

void SettlementWindow::Wait() {
    constexpr int seconds = 10;
    _isWait = true;
    if (waitTime++ > 0) {
        engine::Log::Info("重新发送结算请求");
        RunFlow::Report(RunFlow::Over::Won);
    }
    UIWait::Open(seconds, "正在请求数据...");
    // A time of its own: the overlay is everybody's, and may go before that.
    patience.emplace();
    TimeUtil::Delay(*patience, seconds).Call([this] { AskToWait(); });
}

void SettlementWindow::AskToWait() {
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

void SettlementWindow::ShowRewards() {
    RewardPanel::Goods goods;
    for (const RewardItemVo& item : *_reward) goods.push_back(GameGoods::Create(item));
    UIM::Close(*this);
    if (goods.empty()) return RunFlow::Leave();
    const auto leave = [] { RunFlow::Leave(); };
    if (!Mode::Now().hasExtraReward) return RewardPanel::Open(std::move(goods), leave);
    // The button goes when the reward comes.
    const auto watch = [gameId = std::to_string(BaseMapData::Instance->gameId)](RewardPanel&) {
        AdOffer::Watch(AdRewardType::Settlement, {}, {{"gameId", gameId}});
        return false;
    };
    RewardPanel::Open(std::move(goods), leave, MoreBtnType::More, watch);
}

void SettlementWindow::OnClosed() {
    opening.reset();
    patience.reset();
}

}  // namespace duskvale
