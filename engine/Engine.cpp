#include "engine/Engine.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "engine/Pace.h"
#include "engine/Window.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/draw/text/Fonts.h"
#include "engine/draw/text/GlyphPages.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"

namespace engine {
namespace {

constexpr double step = Pace::step;
constexpr float canvasWidth = 750;
// Upright screens from 4:3 to 21:9 are filled; others get bars.
constexpr float minShape = 4.f / 3, maxShape = 21.f / 9;

Engine* living = nullptr;

bool IsOnPath(const std::string& program) {
    const char* path = std::getenv("PATH");
    std::istringstream folders(path ? path : "");
    std::error_code closed;  // a folder that may not be read
    for (std::string folder; std::getline(folders, folder, ':');)
        if (std::filesystem::exists(folder + "/" + program, closed)) return true;
    return false;
}

bool OpenInBrowser(const std::string& url) {
#if defined(__linux__) && !defined(__ANDROID__)
    // The library says that it has opened a page even when the program for it is missing.
    if (!IsOnPath("xdg-open")) return false;
#endif
    return SDL_OpenURL(url.c_str()) == 0;
}

}  // namespace

struct Engine::Parts {
    Options options;
    std::unique_ptr<Window> window;  // goes last: textures and the renderer need its context
    std::unique_ptr<Renderer> renderer;
    DrawList list;
    Tweens tweens;
    std::unique_ptr<Assets> assets;
    std::unique_ptr<Audio> audio;
    Input input;
    std::unique_ptr<Scene> scene = std::make_unique<Scene>();

    double time = 0;   // of the steps played
    double ahead = 0;  // of frames, not yet played as a step
    double seen = 0;   // of frames whose window was not minimised
    bool quit = false;
    Vec2 fitted;            // the canvas that the scene's root has
    std::string clipboard;  // without a window system

    // The part of the screen that the canvas fills.
    Vec2 Screen() const {
        const Vec2 all =
            window ? window->pixels() : Vec2{static_cast<float>(options.width), static_cast<float>(options.height)};
        const float shape = all.y / all.x;
        if (shape < minShape) return {std::round(all.y / minShape), all.y};
        if (shape > maxShape) return {all.x, std::round(all.x * maxShape)};
        return all;
    }
    Vec2 Canvas() const {
        const Vec2 screen = Screen();
        return {canvasWidth, canvasWidth * screen.y / screen.x};
    }
    void FitCanvas() {
        // Compared with what was set, as the size that comes back is rounded: setting it moves the whole tree.
        if (fitted == Canvas()) return;
        fitted = Canvas();
        scene->root().SetSize(fitted);
    }
};

Engine::Engine(const Options& options) : parts_(std::make_unique<Parts>()) {
    if (living) throw std::logic_error("there is one engine at a time");
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 1 << 18);  // so that the memory of pictures goes back to the system at once
    mallopt(M_TRIM_THRESHOLD, 1 << 24);  // but not each small piece, a thousand times in one frame
#endif
    parts_->options = options;
    Fonts::Get().SetFolder(options.contentFolder + "/fonts");
    if (options.output != Output::None) {
        parts_->window = std::make_unique<Window>(options);
        parts_->renderer = MakeRenderer(options.contentFolder + "/shaders", options.output == Output::Window);
    }
    Texture::NextFrame(0, parts_->Screen().x / canvasWidth);  // so that pictures are loaded as large as needed
    parts_->assets = MakeAssets(options.contentFolder, options.dataFolder);
    parts_->audio = std::make_unique<Audio>(options.sound);
    parts_->FitCanvas();
    if (options.output == Output::Window) browser = OpenInBrowser;
    living = this;
}

Engine::~Engine() {
    parts_->scene.reset();  // first: objects may still ask for the rest while they go
    living = nullptr;
}

Engine& Engine::Get() {
    if (!living) throw std::logic_error("no engine lives");
    return *living;
}

Scene& Engine::scene() {
    return *parts_->scene;
}
Input& Engine::input() {
    return parts_->input;
}
Tweens& Engine::tweens() {
    return parts_->tweens;
}
Assets& Engine::assets() {
    return *parts_->assets;
}
Audio& Engine::audio() {
    return *parts_->audio;
}
Renderer* Engine::renderer() {
    return parts_->renderer.get();
}
const Engine::Options& Engine::options() const {
    return parts_->options;
}
double Engine::time() const {
    return parts_->time;
}
Vec2 Engine::canvas() const {
    return parts_->Canvas();
}
Vec2 Engine::screen() const {
    return parts_->Screen();
}

void Engine::Resize(int width, int height) {
    parts_->options.width = width;
    parts_->options.height = height;
    if (parts_->window) parts_->window->Resize(width, height);
}

void Engine::Frame(double seconds, bool draw) {
    Parts& p = *parts_;
    if (p.window) p.window->ReadEvents(*this);
    p.FitCanvas();

    p.ahead += seconds;
    if (p.window && !p.window->IsMinimized()) p.seen += seconds;
    // A hair less than a whole step is one: sums of frame times are never exact.
    for (; p.ahead > step * 0.999; p.ahead -= step) {
        p.time += step;
        // Whatever the game gets wrong in one of its hooks, it goes on.
        Log::Guard([&] { p.assets->Frame(); });
        p.input.Frame(*p.scene, canvas(), screen());
        if (onTick) Log::Guard(onTick);
        p.scene->Frame(static_cast<float>(step));
        p.tweens.Frame(static_cast<float>(step));
        p.audio->Frame(static_cast<float>(step));
    }

    if (!p.renderer || !draw) return;
    const Vec2 pixels = p.window->pixels();
    p.list.canvas = canvas();
    p.list.pixelsPerUnit = screen().x / canvasWidth;
    p.list.time = static_cast<float>(std::fmod(p.time, 3600));  // shaders count with few digits
    GlyphPages::Get().NextFrame();
    Texture::NextFrame(p.seen, p.list.pixelsPerUnit);
    p.list.Collect(p.scene->root());
    p.renderer->Draw(p.list, canvas(), static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    p.window->Present();
}

void Engine::Run() {
    using Seconds = std::chrono::duration<double>;
    const Parts& p = *parts_;
    const auto begin = std::chrono::steady_clock::now();
    const auto now = [begin] { return Seconds(std::chrono::steady_clock::now() - begin).count(); };
    Pace pace;
    while (!p.quit) {
        std::this_thread::sleep_for(Seconds(pace.Rest(now())));
        // Nobody sees what a minimised window draws.
        Frame(pace.Steps(now()) * Pace::step, !p.window || !p.window->IsMinimized());
    }
}

void Engine::Quit() {
    if (parts_->quit) return;
    parts_->quit = true;
    if (onQuit) onQuit();
}

bool Engine::OpenUrl(const std::string& url) {
    // Anything else might start a program.
    const bool isPage = url.rfind("http://", 0) == 0 || url.rfind("https://", 0) == 0;
    return isPage && browser && browser(url);
}

std::string Engine::clipboard() const {
    if (!parts_->window) return parts_->clipboard;
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Engine::SetClipboard(const std::string& text) {
    if (parts_->window)
        SDL_SetClipboardText(text.c_str());
    else
        parts_->clipboard = text;
}

}  // namespace engine
