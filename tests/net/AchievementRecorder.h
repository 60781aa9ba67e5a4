#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/net/NetEventManager.h"

namespace duskvale {

// Notes which achievements the game reports, in their order, in place of a server.
class AchievementRecorder {
  public:
    AchievementRecorder() { NetEventManager::sender = std::make_unique<Sender>(*this); }
    ~AchievementRecorder() { NetEventManager::sender.reset(); }
    AchievementRecorder(const AchievementRecorder&) = delete;

    std::vector<int> Take() { return std::exchange(reported, {}); }

  private:
    struct Sender : INetEventSender {
        explicit Sender(AchievementRecorder& recorder) : recorder(recorder) {}
        void Send(const std::string& name, const std::string& data, bool) override {
            if (name == "achieveComplete") recorder.reported.push_back(std::stoi(data));
        }
        void Clear() override {}
        AchievementRecorder& recorder;
    };

    std::vector<int> reported;
};

}  // namespace duskvale
