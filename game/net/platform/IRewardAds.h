#pragma once
#include <functional>
#include <string>

namespace duskvale {

// Rewarded advertisements of the platform. A slot names the place in the game that offers one.
class IRewardAds {
  public:
    struct Result {
        // Proves the view to the server; empty when it earned nothing.
        std::string busNo;
        bool HasReward() const { return !busNo.empty(); }
    };

    virtual ~IRewardAds() = default;
    virtual void Init(const std::string& userId) = 0;
    // Loads the slot's next advertisement ahead of its view.
    virtual void Cache(const std::string& slotId) = 0;
    // `closed` runs exactly once, also when there is nothing to show.
    virtual void Show(const std::string& slotId, std::function<void(const Result&)> closed) = 0;
};

}  // namespace duskvale
