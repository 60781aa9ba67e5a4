#include "engine/Window.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/draw/gl/Context.h"
#include "engine/input/Input.h"

namespace engine {

struct Window::System {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool inBackground = false;

    ~System() {
        gl::LeaveContext();
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
};

Window::Window(const Engine::Options& options) {
    const bool visible = options.output == Engine::Output::Window;
    if (visible)
        SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    else
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "Portrait");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    SDL_SetMainReady();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(std::string("no screen to draw on: ") + SDL_GetError());

    system_ = std::make_unique<System>();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    SDL_GL_SetAttribute(SDL_GL_FRAMEBUFFER_SRGB_CAPABLE, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, visible ? 16 : 0);

    int width = options.width, height = options.height;
    SDL_Rect desktop;
    if (visible && SDL_GetDisplayUsableBounds(0, &desktop) == 0 && height > desktop.h * 9 / 10) {
        width = width * (desktop.h * 9 / 10) / height;  // upright, but not taller than the desktop
        height = desktop.h * 9 / 10;
    }
    system_->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                       height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!system_->window) throw std::runtime_error(std::string("no window: ") + SDL_GetError());
    system_->context = SDL_GL_CreateContext(system_->window);
    if (!system_->context) throw std::runtime_error(std::string("no OpenGL ES 3: ") + SDL_GetError());
    gl::EnterContext();
    SDL_GL_SetSwapInterval(visible ? 1 : 0);
    SDL_StopTextInput();
}

Window::~Window() = default;

Vec2 Window::pixels() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(system_->window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

bool Window::IsMinimized() const {
    return system_->inBackground;
}

void Window::Resize(int width, int height) {
    SDL_SetWindowSize(system_->window, width, height);
}

void Window::Present() {
    SDL_GL_SwapWindow(system_->window);
}

void Window::ReadEvents(Engine& engine) {
    Input& input = engine.input();
    const auto call = [](const std::function<void()>& hook) {
        if (hook) Log::Guard(hook);
    };
    // From the window's points, downwards, to the pixels of the canvas's area, upwards.
    const auto point = [&](int x, int y) {
        int width = 1, height = 1;
        SDL_GetWindowSize(system_->window, &width, &height);
        const Vec2 all = pixels();
        const Vec2 margin = (all - engine.screen()) / 2;
        return Vec2{(x + 0.5f) * all.x / width, all.y - (y + 0.5f) * all.y / height} - margin;
    };
    const auto setBackground = [&](bool background) {
        if (system_->inBackground == background) return;
        system_->inBackground = background;
        engine.audio().Pause(background);
        // The screen stays awake while the game is played, and no longer.
        if (background)
            SDL_EnableScreenSaver();
        else
            SDL_DisableScreenSaver();
        call(background ? engine.onPause : engine.onResume);
    };

    // A phone shows its keyboard for as long as something listens to it.
    const bool typing = static_cast<bool>(input.keyboardFocus);
    if (typing != (SDL_IsTextInputActive() == SDL_TRUE)) typing ? SDL_StartTextInput() : SDL_StopTextInput();

    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT:
                engine.Quit();
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                setBackground(true);
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                setBackground(false);
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) setBackground(true);
                if (event.window.event == SDL_WINDOWEVENT_RESTORED) setBackground(false);
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                    input.Post({Input::Kind::Lost, {}});  // the button may go up over another window
                    call(engine.onFocusLost);
                }
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) call(engine.onFocusGained);
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT) {
                    const bool down = event.type == SDL_MOUSEBUTTONDOWN;
                    SDL_CaptureMouse(down ? SDL_TRUE : SDL_FALSE);  // a drag may end outside the window
                    input.Post({down ? Input::Kind::Down : Input::Kind::Up, point(event.button.x, event.button.y), ""});
                }
                break;
            case SDL_MOUSEMOTION:
                input.Post({Input::Kind::Move, point(event.motion.x, event.motion.y), ""});
                break;
            case SDL_MOUSEWHEEL: {
                int x = 0, y = 0;
                SDL_GetMouseState(&x, &y);
                input.Post({Input::Kind::Wheel, point(x, y), "", event.wheel.preciseY});
                break;
            }
            case SDL_TEXTEDITING:
                input.Post({Input::Kind::Composing, {}, event.edit.text});
                break;
            case SDL_TEXTINPUT:
                input.Post({Input::Kind::Text, {}, event.text.text});
                break;
            case SDL_KEYDOWN:
                input.Post({Input::Kind::Key, {}, SDL_GetKeyName(event.key.keysym.sym)});
                if (event.key.keysym.sym == SDLK_v && (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)))
                    input.Post({Input::Kind::Text, {}, engine.clipboard()});
                if (event.key.keysym.sym == SDLK_AC_BACK || event.key.keysym.sym == SDLK_ESCAPE)
                    if (!event.key.repeat) call(engine.onBack);
                break;
        }
    }
}

}  // namespace engine
