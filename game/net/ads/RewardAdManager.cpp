#include "game/net/ads/RewardAdManager.h"

#include <cstdio>
#include <map>
#include <optional>
#include <utility>

#include "engine/base/Log.h"
#include "game/framework/base/Callback.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"
#include "game/net/ads/AdConstants.h"
#include "game/protocol/Requests.h"

namespace duskvale {
namespace {

void SetSound(bool on) {
    if (SoundManager::Instance) SoundManager::Instance->SetAllState(on);
}

struct State {
    std::map<std::string, std::unique_ptr<IAdObject>> adCache;
    std::optional<std::string> nowWatchSlot;
    RewardAdManager::Success callBack;
    bool isShowDue = false;        // the running watch still waits for its advertisement
    bool lastWatchResult = false;  // it has earned its reward
    bool adShowing = false;
    Lifetime watch;  // of the wait for an advertisement to watch

    ~State() {
        if (adShowing) SetSound(true);
    }
    IAdObject* Find(const std::string& slotId) {
        const auto found = adCache.find(slotId);
        return found == adCache.end() ? nullptr : found->second.get();
    }
    bool IsWatched(const std::string& slotId) const { return nowWatchSlot == slotId; }
    // Whoever has left one early gets no other unasked.
    bool IsAwaited(const std::string& slotId) const { return IsWatched(slotId) && isShowDue; }
    void SetShowing(bool isShowing) {
        if (isShowing != adShowing) SetSound(!isShowing);
        adShowing = isShowing;
    }
};
PerPlayer<State> state;

// It begins with the second, and no view is as short as one: so a game that starts again within the minute repeats
// none.
std::string NextBusNo() {
    constexpr int most = 98;
    static int no = static_cast<int>(TimeUtil::GetNowTime() / 1000 % 60) + 1;
    const auto& global = GlobalData::Instance;
    const std::string user = global && global->nowUserId ? std::to_string(*global->nowUserId) : "";
    char number[32];
    std::snprintf(number, sizeof number, "%010lld%02d", static_cast<long long>(TimeUtil::GetNowTime() / 60000), no);
    no = no >= most ? 1 : no + 1;
    return user + number;
}

AdDataVo Report(const IAdObject& ad) {
    AdDataVo report;
    report.busNo = ad.BusNo;
    report.appId = AdConstants::AppId;
    report.slotId = ad.GetSlotId();
    return report;
}

bool CheckAdValid(const IAdObject* ad) {
    return ad && ad->CacheState != IAdObject::Failed && (ad->CacheState == IAdObject::Loading || ad->IsValid());
}

}  // namespace

IAdObject& RewardAdManager::Cache(const std::string& slotId) {
    if (IAdObject* held = state->Find(slotId); CheckAdValid(held)) return *held;
    engine::Log::Info("开始缓存广告:" + slotId);
    std::unique_ptr<IAdObject>& ad = state->adCache[slotId];
    ad = make();
    ad->BusNo = NextBusNo();
    ad->LoadAd(slotId);
    return *ad;
}

bool RewardAdManager::ShowRewardAd(Success succeeded, const std::string& slotId) {
    constexpr int seconds = 15;
    engine::Log::Info("用户点击广告，广告位id:" + slotId);
    state->nowWatchSlot = slotId;
    state->isShowDue = true;
    state->lastWatchResult = false;
    state->callBack = std::move(succeeded);
    state->watch.Renew();
    NetHost::Now().OpenWait(seconds, "");
    // One that comes later must not surprise the player.
    FM::Delay(seconds * 1000, {state->watch, [slotId] {
                                   AdEnd(slotId);
                                   NetHost::Now().Tip("广告加载超时，请稍后再试", 0);
                               }});
    IAdObject* ad = state->Find(slotId);
    if (!CheckAdValid(ad)) {
        engine::Log::Info("没有广告，准备加载");
        SendEventLogic::Ask(Requests::AdClick{Report(Cache(slotId))});
        return true;
    }
    if (ad->CacheState == IAdObject::Loading) {
        engine::Log::Info("广告正在加载");
        return false;
    }
    Show(*ad);
    return true;
}

void RewardAdManager::Show(IAdObject& ad) {
    state->isShowDue = false;
    AdDataVo report = Report(ad);
    report.adnName = ad.GetAdnName();
    report.ecpm = ad.GetEcpm();
    SendEventLogic::Ask(Requests::AdShow{report});
    ad.Show();
}

void RewardAdManager::LoadSuc(const std::string& slotId) {
    engine::Log::Info("广告位" + slotId + "缓存成功");
    IAdObject* ad = state->Find(slotId);
    if (!ad) return;
    ad->CacheState = IAdObject::Loaded;
    if (state->IsAwaited(slotId)) Show(*ad);
}

void RewardAdManager::LoadError(const std::string& slotId, const std::string& reason) {
    IAdObject* ad = state->Find(slotId);
    if (!ad) return;
    if (++ad->TryCount <= 1) {
        ad->CacheState = IAdObject::Loading;
        return ad->LoadAd(slotId);
    }
    if (state->IsAwaited(slotId)) NetHost::Now().Tip("广告加载失败:" + reason, 0);
    AdEnd(slotId);
}

void RewardAdManager::OnAdShow() {
    state->watch.Renew();
    NetHost::Now().CloseWait();
    state->SetShowing(true);
}

void RewardAdManager::OnAdShowFail(const std::string& slotId, const std::string& reason) {
    if (!state->IsWatched(slotId)) return;
    NetHost::Now().Tip("广告展示失败:" + reason, 0);
    AdEnd(slotId);
}

void RewardAdManager::AdEnd(const std::string& slotId) {
    engine::Log::Info("广告" + slotId + "结束");
    if (state->IsWatched(slotId)) {
        state->watch.Renew();
        NetHost::Now().CloseWait();
        state->SetShowing(false);
        state->callBack = nullptr;
        state->nowWatchSlot.reset();
    }
    // None is shown twice. It may be this one that tells of its end.
    if (auto ended = state->adCache.extract(slotId))
        FM::Nextframe([ad = std::shared_ptr<IAdObject>(std::move(ended.mapped()))] {});
}

void RewardAdManager::Pay(const std::string& slotId) {
    const IAdObject* ad = state->Find(slotId);
    const std::string busNo = ad ? ad->BusNo : "";
    const Success succeeded = std::exchange(state->callBack, nullptr);
    AdEnd(slotId);
    if (succeeded) succeeded(busNo);
}

void RewardAdManager::OnAdClose(const std::string& slotId) {
    engine::Log::Info("广告" + slotId + "关闭");
    state->SetShowing(false);
    if (!state->IsWatched(slotId)) return;
    if (state->lastWatchResult) return Pay(slotId);
    // The platform may still confirm the reward. The next watch needs another advertisement all the same.
    if (IAdObject* ad = state->Find(slotId)) ad->CacheState = IAdObject::Failed;
}

void RewardAdManager::AdReward(const std::string& slotId, bool isEarned) {
    if (!isEarned || !state->IsWatched(slotId)) {
        NetHost::Now().Tip("广告奖励获取失败", 0);
        return AdEnd(slotId);
    }
    state->lastWatchResult = true;
    if (!state->adShowing) Pay(slotId);
}

}  // namespace duskvale
