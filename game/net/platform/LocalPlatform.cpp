#include "game/net/platform/LocalPlatform.h"

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "game/framework/base/Release.h"
#include "game/framework/time/FM.h"
#include "game/net/NetHost.h"
#include "game/net/platform/LocalAccount.h"
#include "game/net/platform/PlatformCallBack.h"

namespace duskvale {

void LocalPlatform::Login() {
    FM::Nextframe([] {
        try {
            const LocalAccount account = LocalAccount::Load();
            PlatformCallBack::LoginSuc(account.userId + PlatformCallBack::separator + account.sessionId);
        } catch (const LocalAccount::Damaged& error) {
            engine::Log::Error(error.what());
            PlatformCallBack::LoginFail("本机账号文件已损坏，备份也不可用，原有进度无法打开。重试将以新账号开始。");
        } catch (const std::exception& error) {
            engine::Log::Error(error.what());
            PlatformCallBack::LoginFail("本机账号无法读取或保存。请检查磁盘空间和存档文件夹，然后重试。");
        }
    });
}

void LocalPlatform::Logout() {
    FM::Nextframe(PlatformCallBack::Logout);
}

void LocalPlatform::CheckAge() {
    FM::Nextframe([] { PlatformCallBack::AgeCheckResult("suc"); });
}

void LocalPlatform::ShowUpgrade(const std::string& url) {
    const std::string page = Release::Absolute(url);
    if (!engine::Engine::Get().OpenUrl(page)) NetHost::Now().Tip("请在浏览器中打开 " + page);
}

}  // namespace duskvale
