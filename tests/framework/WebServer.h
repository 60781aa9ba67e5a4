#pragma once
#include <gtest/gtest.h>
#include <httplib.h>

#include <chrono>
#include <string>
#include <thread>

#include "game/framework/time/FM.h"

namespace duskvale {

// A web server on this machine for one test, which says what it answers and then starts it. As the last member of its
// fixture it ends before whatever its answers use.
class WebServer : public httplib::Server {
  public:
    ~WebServer() override {
        stop();
        if (thread.joinable()) thread.join();
    }

    void Start() {
        address = "http://127.0.0.1:" + std::to_string(bind_to_any_port("127.0.0.1"));
        thread = std::thread([this] { listen_after_bind(); });
        while (!is_running()) std::this_thread::yield();
    }

    std::string address;

  private:
    std::thread thread;
};

// Lets the game's frames pass until something from the network has come.
template <class Done>
void WaitFor(Done done) {
    for (int i = 0; i < 10000 && !done(); ++i) {
        FM::Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(done());
}

}  // namespace duskvale
