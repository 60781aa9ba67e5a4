#include "game/net/platform/TrueNameLogin.h"

#include "game/data/Release.h"
#include "game/framework/base/Tools.h"
#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/LocalAccount.h"
#include "game/net/platform/PlatformConfig.h"
#include "game/protocol/Requests.h"

namespace duskvale {

bool TrueNameLogin::Login(bool hasAgreed, const std::string& name, const std::string& identity) {
    if (!hasAgreed) {
        NetHost::Now().Tip("请同意隐私协议");
        return false;
    }
    if (name.empty() || identity.empty()) return false;
    LoginVo login;
    login.channelId = PlatformConfig::Load().ChannelId();
    login.deviceId = LocalAccount::Load().deviceId;
    login.versionCode = Tools::VersionToInt(Release::GameVersion);
    // The request brings its own busy overlay, which ends by itself when no answer comes.
    SendEventLogic::Ask(Requests::Login{login});
    return true;
}

}  // namespace duskvale
