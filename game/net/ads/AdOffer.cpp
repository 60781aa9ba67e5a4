#include "game/net/ads/AdOffer.h"

#include <utility>

#include "engine/base/Json.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/net/NetEvents.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/net/ads/AdConstants.h"
#include "game/net/ads/RewardAdManager.h"
#include "game/protocol/Requests.h"

namespace duskvale {
namespace {

// Who waits for the server's word.
struct Waiting {
    std::map<AdRewardType, Callback> calls;
    Lifetime life;

    Waiting() {
        EM::Add<RequestFailed>(life, [this](const RequestFailed& request) {
            if (request.at == &Requests::AdReward::at) GrantWithoutServer();
        });
    }
    void Grant(AdRewardType type) {
        if (const Callback granted = std::exchange(calls[type], {})) granted();
    }
    // Goods come when the server is back. What lies in the run must not wait for that: the player has watched for it.
    void GrantWithoutServer() {
        for (const AdRewardType type :
             {AdRewardType::Revive, AdRewardType::StoreRefresh, AdRewardType::EndlessBuffRefresh})
            Grant(type);
    }
};
PerPlayer<Waiting> waiting;

}  // namespace

void AdOffer::Prepare() {
    RewardAdManager::Cache(AdConstants::Slot);
}

void AdOffer::Watch(AdRewardType type, Callback granted, std::map<std::string, std::string> extra) {
    const auto claim = [type, granted, extra](const std::string& busNo) {
        if (type == AdRewardType::HunHuo) UserLocalData::SaveAdTimeData(AdType::HunHuo);
        if (type == AdRewardType::ZuanShi) UserLocalData::SaveAdTimeData(AdType::ZuanShi);
        waiting->calls[type] = granted;
        SendEventLogic::AdReward(busNo, static_cast<int>(type), extra);
    };
    RewardAdManager::ShowRewardAd(claim, AdConstants::Slot);
}

void AdOffer::AdCheckResult(const NetEventData& event) {
    if (const auto type = PayloadOf<AdRewardType>(event)) waiting->Grant(*type);
}

}  // namespace duskvale
