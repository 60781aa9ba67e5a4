#include "game/net/ads/AdCallBack.h"

#include <string_view>
#include <utility>

#include "engine/base/Log.h"
#include "game/net/ads/RewardAdManager.h"

namespace duskvale {
namespace {

std::pair<std::string, std::string> Split(const std::string& text) {
    const std::size_t cut = text.find(AdCallBack::Separator);
    if (cut == std::string::npos) return {text, ""};
    return {text.substr(0, cut), text.substr(cut + std::string_view(AdCallBack::Separator).size())};
}

}  // namespace

void AdCallBack::AdLoadSuc(const std::string& slotId) {
    engine::Log::Info("广告:" + slotId + "加载成功");
    RewardAdManager::LoadSuc(slotId);
}

void AdCallBack::AdLoadFail(const std::string& slotAndReason) {
    const auto [slot, reason] = Split(slotAndReason);
    engine::Log::Warning("广告:" + slot + "加载失败:" + reason);
    RewardAdManager::LoadError(slot, reason);
}

void AdCallBack::AdShowSuc(const std::string& slotId) {
    engine::Log::Info("广告:" + slotId + "展示成功");
    RewardAdManager::OnAdShow();
}

void AdCallBack::AdShowFail(const std::string& slotAndReason) {
    const auto [slot, reason] = Split(slotAndReason);
    engine::Log::Warning("广告:" + slot + "展示失败:" + reason);
    RewardAdManager::OnAdShowFail(slot, reason);
}

void AdCallBack::AdClose(const std::string& slotId) {
    RewardAdManager::OnAdClose(slotId);
}

void AdCallBack::AdReward(const std::string& slotAndText) {
    const auto [slot, text] = Split(slotAndText);
    engine::Log::Info("广告" + slot + "回调奖励:" + text);
    RewardAdManager::AdReward(slot, true);
}

void AdCallBack::AdRewardFail(const std::string& slotAndText) {
    const auto [slot, text] = Split(slotAndText);
    engine::Log::Info("广告" + slot + "回调校验失败:" + text);
    RewardAdManager::AdReward(slot, false);
}

}  // namespace duskvale
