#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "game/framework/save/IStorable.h"
#include "game/framework/time/DateTime.h"

namespace duskvale {

// An account that has logged in on this device.
struct AccountInfo {
    std::int32_t userId = 0;
    std::string account;
    std::string phoneNo;
    DateTime birthday;

    void Members(engine::JsonMembers& json);
};

// Things done once that a window remembers.
enum class UserWindowAction {
    // The player has looked at the levels of the purchase window.
    ClickPurchaseWindowInfo,
};

// What the device settings switch, set by the rooms that own it before the settings are loaded.
struct DeviceHooks {
    // Takes a moment of fixed work and returns its milliseconds: a slow device starts without effects.
    std::function<std::int64_t()> probeSpeed = [] { return 0; };
    std::function<void(bool on)> switchBloom = [](bool) {};
    std::function<void()> resetVolumes = [] {};
};

// What belongs to the device and not to one player: the accounts, the current user, sound and effects.
class GlobalData : public IStorable {
  public:
    // The loaded settings.
    static std::shared_ptr<GlobalData> Instance;

    // The platform's ids of the running login; never saved.
    static inline std::string NowPlatformUserId;
    static inline std::string NowSessionId;

    static inline DeviceHooks hooks;

    void Members(engine::JsonMembers& json) override;
    void LoadSuc() override;
    // Waits for the next flush like any save.
    void Save() const;

    // Whether that user is logged in on this device.
    static bool IsNowUser(std::int32_t userId) { return Instance && Instance->nowUserId == userId; }
    // The current user's account, or none.
    const AccountInfo* GetNowAccount() const;
    bool GetWindowActionState(UserWindowAction action);
    void SetWindowActionState(UserWindowAction action, bool state);

    std::map<std::int32_t, AccountInfo> accounts;
    std::optional<std::int32_t> nowUserId;
    // The last login was by phone, into an account other than this device's own. The next one takes a new code.
    bool isByPhone = false;
    bool agree = false;
    bool music = true;
    bool sound = true;
    // Graphics effects: 0 not chosen yet, 1 on, 2 off.
    std::int32_t lightState = 0;
    // By the action's name.
    std::map<std::string, bool> userWindowActionState;
};

}  // namespace duskvale
