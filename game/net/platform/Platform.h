#pragma once
#include <memory>

#include "game/net/platform/IPlatform.h"

namespace duskvale {

// The platform in use.
class Platform {
  public:
    static std::unique_ptr<IPlatform> Now;

    // Starts the platform once; it answers with PlatformCallBack::PlatformInitSuc. Without one given, the player has
    // an account of this machine.
    static void Init(std::unique_ptr<IPlatform> platform = nullptr);
};

}  // namespace duskvale
