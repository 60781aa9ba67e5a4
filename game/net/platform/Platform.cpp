#include "game/net/platform/Platform.h"

#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/net/platform/LocalPlatform.h"
#include "game/net/platform/PlatformCallBack.h"

namespace duskvale {

std::unique_ptr<IPlatform> Platform::Now;
static const ResetWithGame reset(Platform::Now);

void Platform::Init(std::unique_ptr<IPlatform> platform) {
    if (Now) return;
    if (platform) {
        Now = std::move(platform);
        return;
    }
    Now = std::make_unique<LocalPlatform>();
    FM::Nextframe(PlatformCallBack::PlatformInitSuc);
}

}  // namespace duskvale
