#pragma once
#include <array>
#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Handle.h"
#include "game/framework/base/Callback.h"
#include "game/framework/window/UICfg.h"
#include "game/framework/window/Window.h"

namespace duskvale {

// The window manager. Windows are known by the keys of the window table (see UIConfigs); all code opens, switches,
// closes and finds them here.
class UIM {
  public:
    using Windows = std::vector<Window*>;
    // None when the window's template is nowhere to be found.
    using Ready = std::function<void(Window*)>;

    // The layers' parents from back to front, and the hidden place of windows that are not open. Once, at the start.
    static void Init(const std::array<engine::Object*, 6>& parents, engine::Object& hidden);
    // Blocks the player's touches while a window moves.
    static inline engine::Ref<engine::Object> touchMask;
    static engine::Object& Layer(int index) { return *layers[static_cast<std::size_t>(index)]; }

    // The first record of a key wins.
    static void Config(UICfg cfg);

    // `success` gets the window once it is open, also where it has been open before; it then only comes to the front.
    // An unknown key throws. `None` means the movie of the window table.
    static void OpenWindow(const std::string& key, const Ready& success = {},
                           WindowOpenMovie movie = WindowOpenMovie::None);
    template <class T>
    static void OpenWindow(const std::string& key, std::function<void(T*)> success,
                           WindowOpenMovie movie = WindowOpenMovie::None) {
        OpenWindow(
            key, [success = std::move(success)](Window* window) { success(Cast<T>(window)); }, movie);
    }

    // Closes all windows but the base and opens this one when they are gone. `success` runs before that where a
    // closing takes time, and where the new window opens behind a transition.
    static void SwitchWindow(const std::string& key, WindowCloseMovie outMovie, WindowOpenMovie inMovie,
                             const Ready& success = {});
    static void SwitchWindow(const std::string& key, WindowSwitchMode mode = WindowSwitchMode::None,
                             const Ready& success = {});

    // Nothing where the window is not open.
    static void CloseWindow(const std::string& key, WindowCloseMovie movie = WindowCloseMovie::None);
    // At once. The base window only with `includeBase`, at a logout.
    static void CloseAllWindow(bool includeBase);

    static bool IsShow(const std::string& key);   // also while it closes
    static bool CanOpen(const std::string& key);  // in the table, and its template is there
    // None when it was never opened.
    template <class T = Window>
    static T* GetWindow(const std::string& key) {
        return Cast<T>(Find(key));
    }
    static Window* NowWindow();  // the one opened last

    // Hear of every change of the open windows, which come in the order of their opening.
    static inline std::vector<BasicCallback<const Windows&>> WindowChangeCall;

    // Fits all windows to the canvas. Init does it too.
    static void Layout();
    static void Reset();

  private:
    friend class Window;
    static void WindowDestroyed(Window& window);
    static void Open(Window& window, WindowOpenMovie movie);
    static void DoOpen(Window& window);
    static CountDown Close(Window& window, WindowCloseMovie movie);  // finishes when the window is gone
    static void CloseEnd(Window& window);

    template <class T>
    static T* Cast(Window* window) {
        if (!window) return nullptr;
        return &dynamic_cast<T&>(*window);  // another class than the table's is a mistake: throws
    }
    static Window* Find(const std::string& key);

    static inline std::array<engine::Ref<engine::Object>, 6> layers;
};

}  // namespace duskvale
