#include "game/framework/spare/CometClient.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "game/framework/assets/Web.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"

namespace duskvale {

using engine::Log;

void CometClient::Connect(const std::string& address, std::int32_t timeoutMs) {
    const std::string kept = address;  // it may be this client's own
    Stop();
    url = kept;
    timeout = timeoutMs;
    run = true;
    tick = engine::Clock::MonotonicMs();
    Log::Info("url======>:" + url);

    engine::HttpRequest stream{.url = url, .timeoutSeconds = 0, .idleSeconds = 0};
    stream.onPiece = [this](std::string_view piece) {
        if (piece.empty()) EM::Send(Event, std::string(Opened), false);
        if (piece.find_first_not_of("\r\n") != std::string_view::npos) tick = engine::Clock::MonotonicMs();
    };
    request = Web().Send(std::move(stream), [this](const engine::HttpResponse& answer) {
        request = 0;
        Log::Info("comet end" + answer.error);
        if (answer.status / 100 == 2) return;  // its end: silence follows
        Stop();
        EM::Send(Event, std::string(Failed), false);
    });
    FM::RegisterUpdate({life, [this] { CheckSilence(); }});
}

void CometClient::CheckSilence() {
    if (engine::Clock::MonotonicMs() - tick <= timeout) return;
    Stop();
    EM::Send(Event, std::string(Silent));
}

void CometClient::Stop() {
    if (request) Web().Cancel(std::exchange(request, 0));
    run = false;
    life.Renew();
}

}  // namespace duskvale
