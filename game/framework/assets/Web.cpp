#include "game/framework/assets/Web.h"

#include "engine/net/Http.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

struct Client {
    std::unique_ptr<engine::HttpClient> http = engine::MakeHttpClient();
    Lifetime life;

    Client() {
        FM::RegisterUpdate({life, [this] { http->Poll(); }});
    }
};
PerGame<Client> client;

}  // namespace

engine::HttpClient& Web() {
    return *client->http;
}

}  // namespace duskvale
