#include "game/ui/summon/ChouKaManager.h"

#include <algorithm>

#include "engine/draw/Image.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/EffectLayers.h"
#include "game/data/config/CfgManager.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/NetHost.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/LotteryCfg.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/summon/ChouKaPanel.h"
#include "game/ui/summon/ChouKaRewardPanel.h"

namespace duskvale {
namespace {

constexpr int stepMs = 1000;
constexpr const char* portalOut = "particlePortalLightOut";

const ResetWithPlayer reset(ChouKaManager::lotteryFreeTimes, ChouKaManager::maxCount, ChouKaManager::userLotteryVo,
                            ChouKaManager::resultState, ChouKaManager::effectState, ChouKaManager::resultList);

// What the running draw does next, unless the player skips the time until then.
struct NextStep {
    using Step = void (*)();
    Step step = nullptr;
    FM::Timer timer;
    bool isSkipped = false;

    ~NextStep() { Cancel(); }
    void Later(Step next) {
        Cancel();
        step = next;
        timer = FM::Delay(isSkipped ? 0 : stepMs, [this] { Now(); });
    }
    void Now() {
        const Step due = step;
        Cancel();
        if (due) due();
    }
    void Cancel() {
        if (timer) FM::DelDelay(timer);
        timer = nullptr;
        step = nullptr;
    }
};
PerPlayer<NextStep> next;

// What the player last asked for.
PerPlayer<Requests::ChouKa> last;

engine::Ref<engine::Object> effect;

bool IsToday(const DateTime& time) {
    return time >= TimeUtil::DateOf(TimeUtil::Now());
}

}  // namespace

// ---- What the server told ------------------------------------------------------------------------------------------

int ChouKaManager::GetFreeLeft() {
    if (!userLotteryVo || !IsToday(userLotteryVo->lastDraw)) return lotteryFreeTimes;
    return std::max(0, lotteryFreeTimes - userLotteryVo->todayFree);
}

std::vector<float> ChouKaManager::GetRate() {
    const LotteryCfg* lottery = CfgManager::GetLotteryCfg(lotteryId);
    return lottery ? lottery->GetRate() : std::vector<float>{};
}

float ChouKaManager::GetBestRate() {
    const LotteryCfg* lottery = CfgManager::GetLotteryCfg(lotteryId);
    return lottery ? lottery->GetBestRate() : 0;
}

std::pair<int, int> ChouKaManager::GetBiChu() {
    return {userLotteryVo ? maxCount - userLotteryVo->drawCount : 0, bestRarity};
}

std::pair<int, int> ChouKaManager::GetCurrentCount() {
    const bool hasDrawn = userLotteryVo && IsToday(userLotteryVo->lastDraw);
    const auto& config = DuskvaleGameConfig::Now;
    return {hasDrawn ? userLotteryVo->curCount : 0, config ? config->lotteryDayMax : 0};
}

void ChouKaManager::LotteryDataResult(const NetEventData& event) {
    const auto lotteries = PayloadOf<std::vector<LotteryData>>(event);
    if (!lotteries || lotteries->empty()) return;
    lotteryFreeTimes = lotteries->front().freeTimes;
    maxCount = lotteries->front().maxCount;
    userLotteryVo = lotteries->front().userLotteryVo;
    EM::Send(LotteryChanged{});
}

void ChouKaManager::ChouKaResult(const NetEventData& event) {
    const auto result = PayloadOf<LotteryResult>(event);
    // Refused, and the player has been told why.
    if (!result) return Fail();
    userLotteryVo = result->userLottery;
    EM::Send(LotteryChanged{});
    auto* panel = UIM::Get<ChouKaPanel>();
    const bool isWaiting = panel && panel->IsWaiting();
    if (!isWaiting || resultState || event.request != WriteRequest(*last)) {
        // It comes late, and tells how often he had drawn then.
        SendEventLogic::Ask(Requests::GetLotteryData{});
        // He may be somewhere else, draw again or look at other cards.
        if (!panel || isWaiting || UIM::IsShow<ChouKaRewardPanel>()) return NetHost::Now().ShowReward(result->items);
    }
    resultList.clear();
    for (const RewardItemVo& item : result->items) resultList.push_back(GameGoods::Create(item));
    resultState = true;
    if (!isWaiting) {
        effectState = true;
        panel->SetButtons(false);
    }
    if (!effectState) return;
    UIWait::Close();
    OpenReward();
}

// ---- A draw --------------------------------------------------------------------------------------------------------

void ChouKaManager::Start(ChouKaType type) {
    constexpr float portalSeconds = 2;
    constexpr int order = 235;
    last->lotteryId = lotteryId;
    last->count = type == ChouKaType::Five ? 5 : 1;
    last->isFree = type == ChouKaType::One && FreeCount() > 0;
    resultState = effectState = false;
    next->isSkipped = false;
    PlaySound(SoundConfig::Effect::flash_x2);
    PlaySound(SoundConfig::Effect::light_x4);
    if (auto* panel = UIM::Get<ChouKaPanel>()) {
        panel->ChangeState(1);
        CardEffectParticles::Play("particlePortalLightIn", panel->DoorPlace(), portalSeconds, order, 0, 1.8f).End([] {
            auto* still = UIM::Get<ChouKaPanel>();
            if (still && !still->IsWaiting()) still->ChangeState(0);
        });
    }
    next->Later(PortalOpened);
    SendEventLogic::Ask(*last);
}

void ChouKaManager::Skip() {
    next->isSkipped = true;
    next->Now();
}

void ChouKaManager::PortalOpened() {
    constexpr int deadline = 10;
    effectState = true;
    const bool isHere = UIM::IsShow<ChouKaPanel>();
    if (resultState) return isHere ? OpenReward() : ShowReward();
    if (!isHere) return;
    UIWait::Open(deadline, "数据获取中...", Fail);
}

void ChouKaManager::Fail() {
    if (effectState && !resultState) UIWait::Close();
    next->Cancel();
    auto* panel = UIM::Get<ChouKaPanel>();
    if (!panel) return;
    panel->ChangeState(0);
    panel->SetButtons(true);
}

void ChouKaManager::OpenReward() {
    constexpr int order = 236;
    for (const auto sound :
         {SoundConfig::Effect::explosive2, SoundConfig::Effect::light_x2, SoundConfig::Effect::magic10})
        PlaySound(sound);
    Tweens().ShakePosition(UIM::Layer(2), 0.3f, {20, 20}, 10);
    ClearEffect();
    if (auto* panel = UIM::Get<ChouKaPanel>()) effect = TakeEffect(portalOut, 1, panel->DoorPlace());
    if (effect) {
        effect->SetOrder(order);
        effect->SetScale(2.4f);
    }
    next->Later(ShowReward);
}

void ChouKaManager::ShowReward() {
    auto* panel = UIM::Get<ChouKaPanel>();
    // He has left before his cards came.
    if (!panel) return RewardPanel::Open(resultList);
    UIM::Open<ChouKaRewardPanel>([](ChouKaRewardPanel& reward) { reward.SetData(resultList); });
    panel->ChangeState(0);
    panel->SetButtons(true);
}

void ChouKaManager::ClearEffect() {
    if (effect) Return(portalOut, *effect);
    effect = {};
}

}  // namespace duskvale
