#pragma once
#include <sys/types.h>

#include <string>
#include <utility>

namespace duskvale {

// The game server of this machine as a child of the game: it starts on a free port and ends with the game.
class LocalServer {
  public:
    struct Files {
        std::string program;
        // Where the players are kept.
        std::string database;
        std::string tables;
        std::string rules;
        // Takes the server's messages.
        std::string log;
    };

    // Waits until the server answers. Throws when it does not start, with the reason in words for the player.
    explicit LocalServer(const Files& files);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    // Starts the server again, at the same address, if it has ended. Call it now and then.
    void KeepAlive();
    void Stop();

    // For Release::server.
    const std::string& Address() const { return address; }
    // What the server told the player at its start, such as that his data comes from a copy; mostly nothing. Once.
    std::string TakeNotice() { return std::exchange(notice, {}); }

  private:
    void Start();
    bool HasEnded();

    Files files;
    // 0 while no server runs.
    pid_t process = 0;
    // The port of the first start; later ones use it again.
    std::string port = "0";
    std::string address;
    std::string notice;
};

}  // namespace duskvale
