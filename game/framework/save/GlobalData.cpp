#include "game/framework/save/GlobalData.h"

#include "game/framework/base/Session.h"
#include "game/framework/save/PlayerPrefsTools.h"

namespace duskvale {
namespace {

// A device that needs longer than this for the probe starts without effects.
constexpr std::int64_t slowProbeMs = 5;

std::string NameOf(UserWindowAction action) {
    switch (action) {
        case UserWindowAction::ClickPurchaseWindowInfo:
            return "ClickPurchaseWindowInfo";
    }
    return {};
}

}  // namespace

std::shared_ptr<GlobalData> GlobalData::Instance;

namespace {
const ResetWithGame reset(GlobalData::Instance, GlobalData::hooks, GlobalData::NowPlatformUserId,
                          GlobalData::NowSessionId);
}  // namespace

void AccountInfo::Members(engine::JsonMembers& json) {
    json("userId", userId);
    json("account", account);
    json("phoneNo", phoneNo);
    json("birthday", birthday);
}

void GlobalData::Members(engine::JsonMembers& json) {
    // A stored file without a switch, or with null for it, means off.
    if (json.IsReading()) music = sound = false;
    json("accounts", accounts);
    json.OrNull("nowUserId", nowUserId);
    json("isByPhone", isByPhone);
    json("agree", agree);
    json("music", engine::Flag{music});
    json("sound", engine::Flag{sound});
    json("lightState", lightState);
    json("save_time_1946_2_28", save_time_1946_2_28);
    json("userWindowActionState", userWindowActionState);
}

void GlobalData::LoadSuc() {
    Instance = std::static_pointer_cast<GlobalData>(shared_from_this());
    if (lightState == 0) {
        lightState = hooks.probeSpeed() > slowProbeMs ? 2 : 1;
        Save();
    }
    hooks.switchBloom(lightState == 1);
    hooks.resetVolumes();
}

void GlobalData::Save() const {
    PlayerPrefsTools::Save(*this);
}

const AccountInfo* GlobalData::GetNowAccount() const {
    auto found = nowUserId ? accounts.find(*nowUserId) : accounts.end();
    return found == accounts.end() ? nullptr : &found->second;
}

bool GlobalData::GetWindowActionState(UserWindowAction action) {
    return userWindowActionState[NameOf(action)];
}

void GlobalData::SetWindowActionState(UserWindowAction action, bool state) {
    userWindowActionState[NameOf(action)] = state;
}

}  // namespace duskvale
