#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <utility>

namespace duskvale::server {

// The codes that prove who holds a phone. This server sends no messages: a code is told in its own log alone. Each
// serves once, for a few minutes, and each number bears few wrong tries a minute, from however many players.
class PhoneCodes {
  public:
    static constexpr int toLogin = 0;  // in place of a player, whom only a login will tell

    // False while the number must wait for its next code. `now` is in Unix milliseconds.
    bool Send(int player, const std::string& phoneNo, std::int64_t now);
    // Why the code proves nothing, in the player's words; nothing when it does.
    std::string Refusal(int player, const std::string& phoneNo, const std::string& code, std::int64_t now);

  private:
    struct Sent {
        std::string code;  // empty once it has served
        std::int64_t at = 0;
    };
    std::map<std::pair<int, std::string>, Sent> sent;  // by player and number
    struct Tries {
        std::int64_t since;
        int wrong = 0;
    };
    // By number. Those to log in count apart, since anybody can make them.
    std::map<std::pair<bool, std::string>, Tries> tries;
};

}  // namespace duskvale::server
