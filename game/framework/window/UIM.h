#pragma once
#include <array>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"
#include "game/framework/base/Callback.h"
#include "game/framework/window/UICfg.h"
#include "game/framework/window/Window.h"

namespace duskvale {

// The window manager: all code opens, switches, closes and finds windows here.
//
//     UIM::Open<MailInfoPanel>([mail](MailInfoPanel& window) { window.Show(mail); });
//
// Every window says what it is in its `info`, and can also be named by the key there.
class UIM {
  public:
    using Windows = std::vector<Window*>;
    // None when the window could not be had.
    using Ready = std::function<void(Window*)>;

    // The layers of the screen, the place of windows that are not open, and what blocks touches while one moves.
    static void MakeLayers(engine::Object& root);
    static engine::Object& Layer(int index) { return *layers[static_cast<std::size_t>(index)]; }

    // Makes windows known, before the first of them opens.
    template <class... T>
    static void Know() {
        (Config(T::info, &Make<T>), ...);
    }

    // `ready` gets the window once it is open, also where it has been open before; it then only comes to the front.
    // Where the window opens behind a transition, `ready` runs before that. It is not called where the window could not
    // be had. `None` means the movie of its `info`.
    template <class T>
    static void Open(std::function<void(T&)> ready = {}, WindowOpenMovie movie = WindowOpenMovie::None) {
        OpenWindow(T::info.name, When(std::move(ready)), movie);
    }
    static void OpenWindow(const std::string& key, const Ready& success = {},
                           WindowOpenMovie movie = WindowOpenMovie::None);

    // Closes all windows but the base and opens this one when they are gone. `ready` runs before that where a closing
    // takes time, and where the new window opens behind a transition.
    template <class T>
    static void Switch(WindowSwitchMode mode = WindowSwitchMode::None, std::function<void(T&)> ready = {}) {
        SwitchWindow(T::info.name, mode, When(std::move(ready)));
    }
    template <class T>
    static void Switch(WindowCloseMovie outMovie, WindowOpenMovie inMovie, std::function<void(T&)> ready = {}) {
        SwitchWindow(T::info.name, outMovie, inMovie, When(std::move(ready)));
    }
    static void SwitchWindow(const std::string& key, WindowCloseMovie outMovie, WindowOpenMovie inMovie,
                             const Ready& success = {});
    static void SwitchWindow(const std::string& key, WindowSwitchMode mode = WindowSwitchMode::None,
                             const Ready& success = {});

    // Nothing where the window is not open.
    template <class T>
    static void Close(WindowCloseMovie movie = WindowCloseMovie::None) {
        CloseWindow(T::info.name, movie);
    }
    static void Close(Window& window) { CloseWindow(window.cfg.name); }
    static void CloseWindow(const std::string& key, WindowCloseMovie movie = WindowCloseMovie::None);
    // At once. With `includeBase`, at a logout, the base window goes too. Then none of them is kept, and nothing that
    // they have set going opens another.
    static void CloseAllWindow(bool includeBase);

    // The window while it is open, also while it closes; else none.
    template <class T>
    static T* Get() {
        return IsShow(T::info.name) ? static_cast<T*>(GetWindow(T::info.name)) : nullptr;
    }
    template <class T>
    static bool IsShow() {
        return IsShow(T::info.name);
    }
    static bool IsShow(const std::string& key);
    static Window* GetWindow(const std::string& key);           // open or not; none when it was never opened
    static Window* NowWindow(const Window* besides = nullptr);  // the one opened last, `besides` left out
    static bool IsCovered(const Window* window);                // another lies in front of it
    static bool IsMoving();                                     // one opens or closes, and touches wait

    // Hear of every change of the open windows, which come in the order of their opening.
    static inline std::vector<BasicCallback<const Windows&>> WindowChangeCall;

    // Fits all windows to the canvas. MakeLayers does it too.
    static void Layout();

  private:
    friend class Window;
    static void WindowDestroyed(Window& window);
    static void Enter(Window& window, WindowOpenMovie movie);
    static void DoOpen(Window& window);
    static CountDown Leave(Window& window, WindowCloseMovie movie);  // finishes when the window is gone
    static void CloseEnd(Window& window);

    // Makes an instance of its template a window.
    using Maker = Window& (*)(engine::Object&);
    template <class T>
    static Window& Make(engine::Object& root) {
        Window& window = root.Add<T>();
        window.Bind();
        return window;
    }
    static void Config(const UICfg& cfg, Maker make);
    template <class T>
    static Ready When(std::function<void(T&)> ready) {
        if (!ready) return {};
        return [ready = std::move(ready)](Window* window) {
            if (window) ready(static_cast<T&>(*window));
        };
    }

    static inline std::array<engine::Ref<engine::Object>, 6> layers;
};

}  // namespace duskvale
