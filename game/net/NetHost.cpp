#include "game/net/NetHost.h"

#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

struct Installed {
    std::unique_ptr<NetHost> host = std::make_unique<NetHost>();
};
PerGame<Installed> installed;

}  // namespace

NetHost& NetHost::Now() {
    return *installed->host;
}

void NetHost::Install(std::unique_ptr<NetHost> host) {
    installed->host = std::move(host);
}

}  // namespace duskvale
