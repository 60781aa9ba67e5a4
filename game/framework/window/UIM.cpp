#include "game/framework/window/UIM.h"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/StartTrouble.h"
#include "game/framework/window/UIWait.h"
#include "game/framework/window/WindowMovie.h"

namespace duskvale {
namespace {

using engine::Object;
using engine::Ref;
using engine::Vec2;

// Where the title and the content of every window go.
struct Places {
    float scaleY = 1;
    Vec2 header, contentPosi, contentSize, NoScaleSize;
};

struct Known {
    UICfg cfg;
    Window& (*make)(Object&);
};
std::map<std::string, Known> known;
std::map<std::string, Ref<Window>> windows;
std::vector<Ref<Window>> _openedWindows;  // in the order of their opening
Ref<Object> cache;                        // where the others wait
Ref<Object> touchMask;                    // blocks the player's touches while a window moves
Places places;
// Renewed when all windows go at a logout. None while they go.
std::optional<Lifetime> stay;
int switches = 0;  // that have begun
const ResetWithGame reset(known, windows, _openedWindows, places, stay, switches, UIM::WindowChangeCall);

// What still waits to open a window when all of them go never opens it: the next player has not asked for it.
template <class F>
auto WhileStaying(F open) {
    return [here = stay ? std::optional<WeakOwner>(*stay) : std::nullopt, open = std::move(open)] {
        if (here && here->IsAlive()) open();
    };
}

// What a switch does at its end. Nothing once another has begun, whose window it would hide.
template <class F>
auto UntilNextSwitch(F open) {
    return WhileStaying([own = ++switches, open = std::move(open)] {
        if (own == switches) open();
    });
}

// A window's mistake must neither leave the screen blocked nor stop the one that opens it.
template <class F>
void RunHook(const Window& window, F&& hook) {
    engine::Log::Guard(hook, window.cfg.name + ":");
}

void Block(bool on) {
    if (touchMask) touchMask->SetActive(on);
}

UIM::Windows Opened() {
    UIM::Windows living;
    for (const Ref<Window>& each : _openedWindows)
        if (each) living.push_back(each.Get());
    return living;
}

UIM::Windows GetNowOpenedNormalWindow() {
    UIM::Windows normal = Opened();
    std::erase_if(normal, [](const Window* each) { return each->cfg.isBase; });
    return normal;
}

void Forget(const Window& window) {
    std::erase_if(_openedWindows, [&](const Ref<Window>& each) { return !each || each.Get() == &window; });
}

void TryCallWindowChange() {
    const UIM::Windows opened = Opened();
    const auto listeners = UIM::WindowChangeCall;
    for (const auto& listener : listeners) engine::Log::Guard([&] { listener(opened); });
}

void Place(Window& window) {
    if (window.title) window.title->SetAnchoredPosition(places.header);
    if (!window.content) return;
    window.content->SetAnchoredPosition(places.contentPosi);
    window.content->SetSizeDelta(window.cfg.Noscale ? places.NoScaleSize : places.contentSize);
    window.content->SetScale(window.cfg.Noscale ? 1 : places.scaleY);
}

Window* GetOrCreate(const std::string& key) {
    if (Window* made = UIM::GetWindow(key)) return made;
    const auto& [cfg, make] = known.at(key);
    Object* root = RM::GetPrefab(cfg.path);
    if (!root) {
        engine::Log::Error("窗口模板缺失:" + cfg.path);
        return nullptr;
    }
    root->name = key;
    Extends::SetParentInSpriteGroup(*root, *cache);
    Window* window = &make(*root);
    window->cfg = cfg;
    if (window->mask) window->origin = window->mask->color;
    RunHook(*window, [&] { window->OnCreated(); });
    Place(*window);
    windows[key] = window;
    return window;
}

void DelRes(const std::vector<ResLoadManager::ResConfig>& configs) {
    for (const auto& config : configs) {
        if (!config.unload) continue;
        RM::RemoveBundle(config.path);
        ResLoadManager::Unloaded(config.path);
        for (const auto& item : config.caches)
            if (item.type == ResLoadManager::ResType::Sprite) RM::RemoveAtlas(item.name, true);
    }
}

// Runs `next` when everything that the window needs is there; at once where it is. Not at all when a logout
// closes all windows meanwhile.
void CheckResLoadComplete(const std::string& key, std::function<void()> next) {
    if (!stay) return;
    const auto found = known.find(key);
    if (found == known.end()) throw std::invalid_argument("没有window配置 " + key);
    const auto& configs = found->second.cfg.resConfigs;
    if (configs.empty() || ResLoadManager::CheckList(configs)) return next();
    UIMWait::Open(0);
    ResLoadManager::LoadGroup(configs, [next = WhileStaying(std::move(next))](const auto& bundles) {
        // It opens all the same, with gaps.
        if (std::find(bundles.begin(), bundles.end(), nullptr) != bundles.end())
            GameTips::Open(StartTrouble::damagedFiles);
        engine::Log::Guard(next);
        UIMWait::Close();
    });
}

}  // namespace

// --- The layout

void UIM::MakeLayers(Object& root) {
    // Far enough apart for what a window sorts between its own parts.
    constexpr int orderStep = 100, maskOrder = 900;
    known.clear();
    windows.clear();
    _openedWindows.clear();
    stay.emplace();
    const auto fill = [&root](const std::string& name) -> Object& {
        Object& child = root.AddChild(name);
        child.SetAnchors({0, 0}, {1, 1});
        return child;
    };
    for (std::size_t i = 0; i < layers.size(); ++i) {
        layers[i] = fill("layer" + std::to_string(i));
        layers[i]->SetOrder(static_cast<int>(i) * orderStep);
    }
    cache = fill("closedWindows");
    cache->SetActive(false);
    touchMask = fill("touchMask");
    touchMask->SetOrder(maskOrder);
    touchMask->SetActive(false);
    engine::Image& mask = touchMask->Add<engine::Image>();
    mask.color = {0, 0, 0, 0};
    mask.touchTarget = true;
    Layout();
}

void UIM::Layout() {
    constexpr float designHeight = 1334, TITLE_HEIGHT = 1, BOTTOM = 20;
    // Not a layer's: while the screen changes its size, they still have the one before.
    const float canvasHeight = engine::Engine::Get().canvas().y;
    places = {};
    places.scaleY = canvasHeight / designHeight;
    if (places.scaleY > 0.9f) {
        float LIU_HAI = 80;  // kept free for a notch
        if (places.scaleY > 1) {
            places.scaleY = 1;
            LIU_HAI = 100;
        }
        places.header = {0, -LIU_HAI};
        places.contentPosi = {0, -LIU_HAI - TITLE_HEIGHT};
        places.contentSize = places.NoScaleSize = {0, canvasHeight - TITLE_HEIGHT - LIU_HAI - BOTTOM};
    } else {
        constexpr float margin = 10;
        places.header = {0, -margin};
        places.contentPosi = {0, -margin - TITLE_HEIGHT};
        places.contentSize = {0, designHeight - TITLE_HEIGHT - margin - BOTTOM};
        places.NoScaleSize = {0, canvasHeight - TITLE_HEIGHT - margin - BOTTOM};
    }
    for (const auto& [key, window] : windows)
        if (window) Place(*window);
}

void UIM::Config(const UICfg& cfg, Maker make) {
    known.try_emplace(cfg.name, Known{cfg, make});
}

// --- Opening

void UIM::OpenWindow(const std::string& key, const Ready& success, WindowOpenMovie movie) {
    CheckResLoadComplete(key, [key, success, movie] {
        Window* window = GetOrCreate(key);
        if (window) {
            if (window->isClosing) WindowMovie::Finish(*window);
            if (!window->isOpen && !window->isOpening)
                Enter(*window, movie == WindowOpenMovie::None ? window->cfg.openMovie : movie);
            window->object().MoveToFront();
        }
        if (success) success(window);
    });
}

void UIM::Enter(Window& window, WindowOpenMovie movie) {
    Block(true);
    if (window.isClosing) WindowMovie::Finish(window);
    const Ref<Window> kept = window;
    const auto open = WhileStaying([kept] {
        if (kept) DoOpen(*kept);
    });
    CountDown moved;
    switch (movie) {
        case WindowOpenMovie::Scale:
            open();
            if (kept) moved = WindowMovie::ScaleIn(window);
            break;
        case WindowOpenMovie::FrogIn:
        case WindowOpenMovie::EndlessFrogIn:
            WindowMovie::Restore(window);
            window.isOpening = true;
            moved =
                movie == WindowOpenMovie::FrogIn ? WindowMovie::NormalFrogIn(open) : WindowMovie::EndlessFrogIn(open);
            break;
        case WindowOpenMovie::None:
            WindowMovie::Restore(window);
            open();
    }
    moved.End([kept] {
        Block(false);
        if (kept && kept->isOpen && !kept->isClosing) RunHook(*kept, [&] { kept->OnPopup(); });
    });
}

void UIM::DoOpen(Window& window) {
    window.isOpening = false;
    Forget(window);
    _openedWindows.push_back(window);
    TryCallWindowChange();
    Extends::SetParentInSpriteGroup(window.object(), Layer(window.cfg.layer));
    if (window.isOpen) return;
    window.isOpen = true;
    RunHook(window, [&] { window.OnOpen(); });
}

// --- Closing

void UIM::CloseWindow(const std::string& key, WindowCloseMovie movie) {
    Window* window = GetWindow(key);
    if (!window || !window->isOpen) return;
    Leave(*window, movie == WindowCloseMovie::None ? window->cfg.closeMovie : movie);
}

CountDown UIM::Leave(Window& window, WindowCloseMovie movie) {
    if (window.isClosing) return window.closed;
    WindowMovie::Finish(window);  // it may still be opening
    Block(true);
    window.isClosing = true;
    Forget(window);
    TryCallWindowChange();
    CountDown moved;
    switch (movie) {
        case WindowCloseMovie::Scale:
            moved = WindowMovie::ScaleOut(window);
            break;
        case WindowCloseMovie::Left:
            moved = WindowMovie::LeftOut(window);
            break;
        case WindowCloseMovie::Right:
            moved = WindowMovie::RightOut(window);
            break;
        case WindowCloseMovie::Fade:
            moved = WindowMovie::FadeOut(window);
            break;
        case WindowCloseMovie::None:
            break;
    }
    const Ref<Window> kept = window;
    const CountDown closed = moved.End([kept] {
        if (kept) CloseEnd(*kept);
    });
    if (kept) kept->closed = closed;
    return closed;
}

void UIM::CloseEnd(Window& window) {
    Extends::SetParentInSpriteGroup(window.object(), *cache);
    for (const std::string& id : std::exchange(window.listening, {})) EM::Remove(id);
    if (window.isOpen) RunHook(window, [&] { window.OnClosed(); });
    window.isOpen = window.isClosing = false;
    Block(false);
    DelRes(window.cfg.resConfigs);
    if (!window.cfg.destroy) return;
    windows.erase(window.cfg.name);
    window.object().Destroy();
}

void UIM::CloseAllWindow(bool includeBase) {
    if (includeBase) stay.reset();
    for (Window* window : includeBase ? Opened() : GetNowOpenedNormalWindow()) Leave(*window, WindowCloseMovie::None);
    if (!includeBase) return;
    for (const auto& [key, window] : std::map(windows)) {
        if (window && window->isClosing) WindowMovie::Finish(*window);
        if (window) window->object().Destroy();
    }
    Block(false);
    stay.emplace();
}

// --- Switching

void UIM::SwitchWindow(const std::string& key, WindowCloseMovie outMovie, WindowOpenMovie inMovie,
                       const Ready& success) {
    CheckResLoadComplete(key, [=] {
        Window* window = GetOrCreate(key);
        std::vector<CountDown> closes;
        for (Window* open : GetNowOpenedNormalWindow()) closes.push_back(Leave(*open, outMovie));
        CountDown::Start(closes).End(UntilNextSwitch([next = Ref<Window>(window), inMovie] {
            if (next) Enter(*next, inMovie);
        }));
        if (success) success(window);
    });
}

void UIM::SwitchWindow(const std::string& key, WindowSwitchMode mode, const Ready& success) {
    CheckResLoadComplete(key, [=] {
        Window* window = GetOrCreate(key);
        if (mode == WindowSwitchMode::None)
            return SwitchWindow(key, WindowCloseMovie::None, window ? window->cfg.openMovie : WindowOpenMovie::None,
                                success);
        // A question or a reward that comes meanwhile is still to be seen.
        const Windows opened = GetNowOpenedNormalWindow();
        const std::vector<Ref<Window>> old(opened.begin(), opened.end());
        const auto covered = UntilNextSwitch([next = Ref<Window>(window), old] {
            for (const Ref<Window>& open : old)
                if (open && open->isOpen) Leave(*open, WindowCloseMovie::None);
            if (next) Enter(*next, WindowOpenMovie::None);
        });
        Block(true);
        const auto uncovered = [] { Block(false); };
        if (mode == WindowSwitchMode::Frog)
            WindowMovie::DoNormalFrog(covered, uncovered);
        else
            WindowMovie::DoEndlessFrog(covered, uncovered);
        if (success) success(window);
    });
}

// --- Finding

Window* UIM::GetWindow(const std::string& key) {
    const auto found = windows.find(key);
    return found == windows.end() ? nullptr : found->second.Get();
}

bool UIM::IsShow(const std::string& key) {
    const Window* window = GetWindow(key);
    return window && window->isOpen;
}

Window* UIM::NowWindow(const Window* besides) {
    Windows opened = Opened();
    std::erase(opened, besides);
    return opened.empty() ? nullptr : opened.back();
}

bool UIM::IsCovered(const Window* window) {
    Windows opened = Opened();
    std::ranges::stable_sort(opened, {}, [](const Window* each) { return each->cfg.layer; });
    return !opened.empty() && opened.back() != window;
}

bool UIM::IsMoving() {
    return touchMask && touchMask->activeSelf();
}

void UIM::WindowDestroyed(Window& window) {
    windows.erase(window.cfg.name);
    Forget(window);
}

}  // namespace duskvale
