#pragma once
#include <string>
#include <vector>

namespace duskvale {

// How a request travels. Every request of Requests.h has one, which makes itself known under its name.
class HttpEventConfig {
  public:
    enum Method { Get, Post };
    enum Trait : unsigned {
        // May go out before a player has logged in.
        NoLogin = 1,
        // The player waits for the answer: the busy overlay covers the screen from the moment in which he asks.
        Busy = 2,
        // Holds accounts, phone numbers or codes, so its text never reaches the log.
        Secret = 4,
        // Must reach the server even if that is gone now or the game ends first. May safely arrive twice.
        Lasting = 8,
        // Carries a whole state, or that of its "id": an older one must not go out after a newer one.
        WholeState = 16,
        // Takes or gives something. Whoever asks again after a lost answer means the same, and must not pay again.
        Once = 32,
    };

    // The game's logs and saves know a request by its name, the server by its method and path.
    HttpEventConfig(std::string name, Method method, std::string path, unsigned traits = 0);
    HttpEventConfig(const HttpEventConfig&) = delete;

    bool Is(Trait trait) const { return traits & trait; }

    // Null for an unknown name.
    static const HttpEventConfig* Find(const std::string& name);
    static const std::vector<const HttpEventConfig*>& All();

    const std::string name;
    const Method method;
    // Appended to the server's base address.
    const std::string path;

  private:
    const unsigned traits;
};

}  // namespace duskvale
