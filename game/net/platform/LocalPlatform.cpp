#include "game/net/platform/LocalPlatform.h"

#include "engine/base/Log.h"
#include "game/framework/time/FM.h"
#include "game/net/platform/LocalAccount.h"
#include "game/net/platform/PlatformCallBack.h"

namespace duskvale {

void LocalPlatform::Login() {
    FM::Nextframe([] {
        try {
            const LocalAccount account = LocalAccount::Load();
            PlatformCallBack::LoginSuc(account.userId + PlatformCallBack::separator + account.sessionId);
        } catch (const std::exception& error) {
            engine::Log::Error(error.what());
            PlatformCallBack::LoginFail("本机账号无法读取");
        }
    });
}

void LocalPlatform::Logout() {
    FM::Nextframe(PlatformCallBack::Logout);
}

void LocalPlatform::CheckAge() {
    FM::Nextframe([] { PlatformCallBack::AgeCheckResult("suc"); });
}

}  // namespace duskvale
