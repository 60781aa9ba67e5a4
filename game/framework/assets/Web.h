#pragma once

namespace engine {
class HttpClient;
}

namespace duskvale {

// For what the game asks others than its own server. Answers come within the ticks of FM.
engine::HttpClient& Web();

}  // namespace duskvale
