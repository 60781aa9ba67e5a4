#pragma once
#include <string>
#include <vector>

#include "game/data/stores/PlayerStore.h"

namespace duskvale {

class HttpEventConfig;

// Requests that must reach the server even if it is gone now or the game ends first: the results of runs and what was
// found in them. All of them may safely arrive twice. They are kept with the player's saves until they are answered.
class Outbox : public PlayerStore<Outbox> {
  public:
    static void Keep(const HttpEventConfig& at, const std::string& data);
    static void Answered(const HttpEventConfig& at, const std::string& data);
    // Sends everything that is still unanswered.
    static void SendAgain();

    void Members(engine::JsonMembers& json) override;

  private:
    struct Request {
        std::string name;
        std::string data;

        void Members(engine::JsonMembers& json) {
            json("name", name);
            json("data", data);
        }
    };
    std::vector<Request> requests;
};

}  // namespace duskvale
