#pragma once
#include <string>

namespace duskvale {

// One rewarded advertisement of the platform, from its loading to its only view. What becomes of it the platform tells
// AdCallBack.
class IAdObject {
  public:
    enum State { Failed = -1, Loading = 0, Loaded = 1 };

    virtual ~IAdObject() = default;
    virtual bool IsValid() const = 0;
    virtual std::string GetSlotId() const = 0;
    // Who pays for it, and how much for a thousand views.
    virtual std::string GetAdnName() const = 0;
    virtual double GetEcpm() const = 0;
    virtual void Show() = 0;
    virtual void LoadAd(const std::string& slotId) = 0;

    State CacheState = Loading;
    int TryCount = 0;  // failed loads
    // Proves the view to the server.
    std::string BusNo;
};

}  // namespace duskvale
