#pragma once
#include <functional>
#include <memory>
#include <string>

#include "game/net/ads/IAdObject.h"

namespace duskvale {

// Leads an advertisement from its loading to its reward. Whoever offers something for one uses AdOffer.
class RewardAdManager {
  public:
    using Success = std::function<void(const std::string& busNo)>;

    // How the platform makes an advertisement.
    static inline std::function<std::unique_ptr<IAdObject>()> make;

    // Loads the slot's next advertisement ahead of its view.
    static IAdObject& Cache(const std::string& slotId);
    // `succeeded` runs once, after the advertisement has been watched and closed. One that has still to be loaded shows
    // as soon as it is. False: it was being loaded already.
    static bool ShowRewardAd(Success succeeded, const std::string& slotId);

    // What the platform tells.
    static void LoadSuc(const std::string& slotId);
    static void LoadError(const std::string& slotId, const std::string& reason);
    static void OnAdShow();
    static void OnAdShowFail(const std::string& slotId, const std::string& reason);
    static void OnAdClose(const std::string& slotId);
    static void AdReward(const std::string& slotId, bool isEarned);

  private:
    static void Show(IAdObject& ad);
    static void AdEnd(const std::string& slotId);
    static void Pay(const std::string& slotId);
};

}  // namespace duskvale
