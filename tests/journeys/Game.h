#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

namespace duskvale {
class LocalServer;
class RunningGame;
}  // namespace duskvale

namespace engine {
class Engine;
class Object;
struct HttpResponse;
}  // namespace engine

// A player at the real program, which runs offscreen on its own clock: a minute passes in a moment.
//
//     TEST(Lobby, OpensFromTheTitle) {
//         Game game;
//         game.Tap("开始");
//         game.WaitFor("lobby");
//         game.Picture("lobby");
//     }
//
// Things are named by their object's name or by a text that they show. Only what a player could see counts. Whatever
// doesn't work out ends the test with an explanation, and with a picture of the screen at that moment. An error in the
// game's log fails it too.
class Game {
  public:
    // The size of the screen in pixels. The player starts without any saved data, and with a server of his own.
    explicit Game(int width = 750, int height = 1334);
    // Plays on with the data of a folder, and with the game's own server.
    explicit Game(std::string folder);
    // With a server that somebody else has started.
    Game(std::string folder, std::string server);
    ~Game();

    void Tap(const std::string& what);
    // The server does what this tap asks for, but its answer gets lost.
    void TapWithoutAnswer(const std::string& what, const std::string& request);
    void TapAt(engine::Vec2 place);  // canvas units, from the middle of the screen
    void Hold(const std::string& what, double seconds);
    void Drag(const std::string& what, const std::string& onto, double seconds = 0.3);
    void Swipe(engine::Vec2 from, engine::Vec2 to, double seconds = 0.3);
    void Type(const std::string& text);  // into the field that has the focus
    void Press(const std::string& key);  // "Backspace", "Return", "Escape" ...
    void Back();                         // the phone's back key

    // Ends the program and starts it again, with the data that it has saved. `meanwhile` runs in between.
    void Restart(const std::function<void()>& meanwhile = {});

    void Restart(const std::string& contentFolder);  // the same, with other bundles

    // From now on, errors in the log that contain this text belong to the journey.
    void Expect(std::string error);

    void Resize(int width, int height);  // of the screen, in pixels

    void ServeItself();  // from the next start on the game has its own server, as a player's has
    void StopServer();   // as if the network were gone
    void StartServer();
    std::string ServerAddress() const;

    // The rules and tables of servers that start from now on.
    static inline std::string serverRules = "content/server.json", serverTables = "content/config.json";

    // Changes what the server answers before the game hears it; the address tells the request.
    static inline std::function<void(const std::string& url, engine::HttpResponse&)> onAnswer;
    // How many milliseconds the game waits longer for it.
    static inline std::function<int(const std::string& url)> lateness;

    void Wait(double seconds);
    void WaitFor(const std::string& what, double atMost = 10);
    void WaitUntilGone(const std::string& what, double atMost = 10);
    void WaitUntil(const std::function<bool()>& happened, const std::string& description, double atMost = 10);

    bool Shows(const std::string& what) const;
    int Count(const std::string& what) const;
    // All texts on and below an object, separated by spaces, without markup.
    std::string Read(const std::string& what) const;
    engine::Object& Find(const std::string& what) const;

    // Saves what the screen shows as pictures/<name>.png in the build folder. It may not cost too many draw calls.
    void Picture(const std::string& name);
    engine::Engine& engine() { return *engine_; }
    engine::Vec2 ToScreen(engine::Vec2 place) const;  // pixels

  private:
    void Watch();
    void Start(int width, int height);
    void End();
    void Step();
    engine::Vec2 PlaceOf(const std::string& what) const;
    [[noreturn]] void Fail(const std::string& why) const;

    std::string contentFolder_ = "content";
    std::string folder_;
    std::vector<std::string> expected_;
    double clock_ = 0;  // parts of a millisecond that the clock has still to move on
    std::string foreignServer_;
    std::unique_ptr<duskvale::LocalServer> server_;
    std::unique_ptr<engine::Engine> engine_;
    std::unique_ptr<duskvale::RunningGame> game_;
};
