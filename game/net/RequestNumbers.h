#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/protocol/HttpEventConfig.h"

namespace duskvale {

// A request that takes or gives something keeps its number until it is answered, also while the game is closed. Whoever
// asks for the same again is then told what the first one has brought, and pays once.
class RequestNumbers : public PlayerStore<RequestNumbers> {
  public:
    // That of the same request, if it was asked a short while ago and got no answer.
    static std::optional<std::string> Find(const HttpEventConfig& at, const std::string& data);
    static void Keep(const HttpEventConfig& at, const std::string& data, const std::string& number);
    static void Answered(const std::string& number);

    void Members(engine::JsonMembers& json) override;

  private:
    struct Request {
        std::string subject;
        std::string number;
        std::int64_t asked = 0;  // Unix milliseconds

        void Members(engine::JsonMembers& json) {
            json("subject", subject);
            json("number", number);
            json("asked", asked);
        }
    };
    std::vector<Request> requests;
};

}  // namespace duskvale
