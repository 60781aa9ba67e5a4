#include "game/net/platform/TrueNameLogin.h"

#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"

namespace duskvale {

bool TrueNameLogin::Login(bool hasAgreed, const std::string& name, const std::string& identity) {
    if (!hasAgreed) {
        NetHost::Now().Tip("请同意隐私协议");
        return false;
    }
    if (name.empty() || identity.empty()) return false;
    // The request brings its own busy overlay, which ends by itself when no answer comes.
    SendEventLogic::Ask(Requests::Login{SendEventLogic::DeviceLogin()});
    return true;
}

}  // namespace duskvale
