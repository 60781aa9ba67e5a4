#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace duskvale::server {

// Live matches, on a thread of their own.
class MatchServer {
  public:
    // The player whose login a token proves. Called on the thread of the matches.
    using WhoIs = std::function<std::optional<int>(const std::string& token)>;

    // Throws when the port is taken; 0 takes a free one.
    MatchServer(int port, WhoIs whoIs);
    ~MatchServer();

    int Port() const;

  private:
    struct Content;
    std::unique_ptr<Content> content;
};

}  // namespace duskvale::server
