#include "game/net/NetHost.h"

namespace duskvale {
namespace {

std::unique_ptr<NetHost>& Installed() {
    static std::unique_ptr<NetHost> host = std::make_unique<NetHost>();
    return host;
}

}  // namespace

NetHost& NetHost::Now() {
    return *Installed();
}

void NetHost::Install(std::unique_ptr<NetHost> host) {
    Installed() = host ? std::move(host) : std::make_unique<NetHost>();
}

}  // namespace duskvale
