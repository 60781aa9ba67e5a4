#pragma once
#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace duskvale::server {

// The answer to one request: a list of envelopes, which the game handles in this order.
class Reply {
  public:
    void Add(int code, engine::Json data);
    // An envelope with a message for the player. A status other than 0 tells of an error.
    void Fail(int code, int status, const std::string& message, engine::Json data = nullptr);

    // The body as it is sent: every payload is packed text.
    std::string Body() const;
    // For the log: codes and statuses, no payloads.
    std::string Summary() const;

  private:
    struct Envelope {
        int code;
        int status;
        std::string message;
        engine::Json data;
    };
    std::vector<Envelope> envelopes;
};

}  // namespace duskvale::server
