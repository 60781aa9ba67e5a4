#pragma once
#include <cstdint>
#include <string>

#include "game/framework/base/Callback.h"

namespace duskvale {

// Keeps one answer of a server open that never ends; every line in it is a sign of life. How it stands, the bus hears
// by the event "1009".
class CometClient {
  public:
    static constexpr const char* Event = "1009";
    // Its payload, as a text.
    static constexpr const char* Silent = "3";  // for longer than the time-out
    static constexpr const char* Failed = "4";
    static constexpr const char* Opened = "6";

    ~CometClient() { Stop(); }

    void Connect(const std::string& url, std::int32_t timeoutMs);
    void ReConnect() { Connect(url, timeout); }
    void Stop();
    bool isRun() const { return run; }

  private:
    void CheckSilence();

    std::string url;
    std::int32_t timeout = 0;
    bool run = false;
    int request = 0;
    std::int64_t tick = 0;  // of the last sign of life
    Lifetime life;
};

}  // namespace duskvale
