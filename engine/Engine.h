#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Geometry.h"

namespace engine {

class Assets;
class Audio;
class Input;
class Renderer;
class Scene;
class Tweens;

// The one engine of the process. Frame() is the only thing that moves time: input, then the game's tick, then
// components, animators and particles among them, then tweens, then drawing.
class Engine {
  public:
    enum class Output {
        Window,
        Offscreen,  // drawn without a display; pictures can be read
        None,       // everything lives, nothing is drawn
    };
    struct Options {
        Output output = Output::Window;
        std::string title = "Duskvale";
        int width = 750, height = 1334;  // pixels
        std::string contentFolder = {};  // what the packer made
        std::string dataFolder = {};     // where saves go
        bool sound = true;
    };

    explicit Engine(const Options& options);
    ~Engine();
    static Engine& Get();  // the one that lives

    Scene& scene();
    Input& input();
    Tweens& tweens();
    Assets& assets();
    Audio& audio();
    Renderer* renderer();  // none with Output::None
    const Options& options() const;

    // One frame that lasts `seconds`. Logic steps at 60 a second whatever the display does: a longer frame runs
    // several steps, and a shorter one may run none.
    // Without `draw` the picture stays as it was.
    void Frame(double seconds, bool draw = true);
    // Frames in real time until Quit() or the window is closed.
    void Run();
    void Quit();

    double time() const;  // seconds of played frames
    Vec2 canvas() const;  // 750 by the height that the screen's shape asks
    Vec2 screen() const;  // pixels
    // As if the player gave the window this size, in pixels. The next frame fits the canvas to it.
    void Resize(int width, int height);

    // The game's hooks. Each may be left empty.
    std::function<void()> onTick;  // every logic step, before the components
    std::function<void()> onPause, onResume, onFocusLost, onFocusGained, onBack, onQuit;

    // Shows a web page, http or https, in the system's browser. False when there is none.
    bool OpenUrl(const std::string& url);
    // What OpenUrl asks; only a window has one. Tests may take its place.
    std::function<bool(const std::string& url)> browser;

    std::string clipboard() const;
    void SetClipboard(const std::string& text);

  private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};

}  // namespace engine
