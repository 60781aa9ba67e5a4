#include "game/framework/widget/UIButton.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/base/Session.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/GameTips.h"

namespace duskvale {
namespace {

constexpr const char* grayPath = "shaders/materials/cardViewGray";
constexpr float pressedScale = 0.95f;
constexpr float progressStart = 0.25f;  // seconds before a long touch begins to show

float Distance(engine::Vec2 a, engine::Vec2 b) {
    return (a - b).Length();
}

// The button that a finger has clicked last, where and when that was, and when the button went, as with its window.
struct LastClick {
    engine::Ref<UIButton> button;
    engine::Vec2 place;  // canvas units
    double at = -1e9, goneAt = -1e9;
};
LastClick lastClick;
const ResetWithGame reset(lastClick);

}  // namespace

void UIButton::Describe(engine::Fields& fields) {
    fields("useScale", useScale)("playSound", playSound)("clickIntervalMs", clickIntervalMs).Optional("hasNew", hasNew);
    fields("dragDistance", _dragDistance)("isLongTouch", isLongTouch)("longTouchTime", longTouchTime);
    fields("disable", disable);
#define X(name) #name,
    fields("sound", sound, {DUSKVALE_UI_SOUNDS(X)});
#undef X
}

void UIButton::OnLoaded() {
    if (disable) SetGray();
}

void UIButton::SetClick(Handler handler) {
    if (handler) onClick.push_back(std::move(handler));
}

void UIButton::SetFirstClick(Handler handler) {
    if (handler) onClick.insert(onClick.begin(), std::move(handler));
}

void UIButton::RemoveClick(const Handler& handler) {
    // The latest of equal ones, so that adding and removing cancel each other.
    const auto found = std::find(onClick.rbegin(), onClick.rend(), handler);
    if (found != onClick.rend()) onClick.erase(std::next(found).base());
}

void UIButton::SetTouch(Handler onDown, Handler onUp) {
    onPointerDown = std::move(onDown);
    onPointerUp = std::move(onUp);
}

void UIButton::Disable(bool value) {
    if (value) {
        SetGray();
        CancelPress();
    } else {
        ResetColor();
    }
    disable = value;
    whyDisabled.clear();
}

void UIButton::DisableFor(std::string reason) {
    Disable(!reason.empty());
    whyDisabled = std::move(reason);
}

void UIButton::SetGray() {
    if (!mGray) mGray = AssetModule::GetMaterial(grayPath);
    object().Walk([this](engine::Object& each) {
        if (engine::Graphic* sprite = Extends::SpriteOf(each)) sprite->material = mGray;
    });
}

void UIButton::ResetColor() {
    object().Walk([](engine::Object& each) {
        engine::Graphic* sprite = Extends::SpriteOf(each);
        if (sprite && sprite->material && sprite->material->name.find("cardViewGray") != std::string::npos)
            sprite->material = nullptr;
    });
    if (engine::Image* own = image()) own->material = nullptr;
}

void UIButton::SetNew(bool on) {
    if (hasNew) hasNew->SetActive(on);
}

engine::Image* UIButton::image() const {
    return object().Get<engine::Image>();
}

void UIButton::PressDown() {
    if (Disable() || _isMouseDown) return;
    _isMouseDown = true;
    if (playSound && SoundManager::Instance) SoundManager::Instance->PlayUISound(sound);
    if (useScale && !isScaled) {
        isScaled = true;
        object().SetScale(object().scale() * pressedScale);
    }
    onPointerDown(*this);
}

void UIButton::PressUp() {
    if (!_isMouseDown) return;
    _isMouseDown = false;
    if (isScaled) {
        isScaled = false;
        object().SetScale(object().scale() / pressedScale);
    }
    onPointerUp(*this);
}

void UIButton::CancelPress() {
    isCancelled = true;
    PressUp();
}

bool UIButton::IsBlind(engine::Vec2 place) const {
    constexpr double glance = 0.5;    // seconds until a player has seen what there is now, and can mean it
    constexpr float sameFinger = 50;  // canvas units between two taps on one thing: less than a fingertip
    const engine::Engine& engine = engine::Engine::Get();
    if (lastClick.button.Get() == this || Distance(place, lastClick.place) >= sameFinger) return false;
    // The click has brought it here, or uncovered it.
    const double since = shownAt >= lastClick.at ? lastClick.at : lastClick.goneAt;
    if (engine.time() - since >= glance) return false;
    // Who closes one window after another may be as fast as he likes, also with taps beside them.
    const bool isBackdrop = object().size().x >= engine.canvas().x;
    return !isBackdrop && (!leadsBack || closesForGood);
}

void UIButton::OnEnable() {
    shownAt = engine::Engine::Get().time();
}

void UIButton::OnDisable() {
    CancelPress();
    if (lastClick.button == this) lastClick.goneAt = engine::Engine::Get().time();
}

void UIButton::OnPointerDown(const engine::Pointer& pointer) {
    isCancelled = disable || IsBlind(pointer.world);
    _touchPoint = pointer.screen;
    if (isCancelled) return;
    isCallLongTouch = false;
    touchTime = engine::Engine::Get().time();
    PressDown();
}

void UIButton::Tap() {
    isCallLongTouch = false;
    if (!Disable() && object().activeInScene()) CallClick();
}

void UIButton::Rest() {
    lastClickTime = engine::Engine::Get().time();
}

void UIButton::OnPointerUp(const engine::Pointer&) {
    PressUp();
}

void UIButton::OnPointerClick(const engine::Pointer& pointer) {
    if (Distance(pointer.screen, _touchPoint) >= _dragDistance) return;
    if (disable) {
        if (!whyDisabled.empty()) GameTips::Open(whyDisabled);
    } else if (!isCancelled) {
        lastClick = {*this, pointer.world, engine::Engine::Get().time()};
        CallClick();
    }
}

void UIButton::OnFrame(float) {
    if (!_isMouseDown) return;
    const engine::Input& input = engine::Engine::Get().input();
    if (Distance(input.pointer().screen, _touchPoint) > _dragDistance) {
        CancelPress();
        return;
    }
    if (!isLongTouch) return;
    const float held = static_cast<float>(engine::Engine::Get().time() - touchTime);
    const float progress = (held - progressStart) / (longTouchTime - progressStart);
    if (progress <= 0) return;
    OnLongTouchProgress(std::min(progress, 1.f));
    if (progress < 1) return;
    isCallLongTouch = true;
    PressUp();
    OnLongTouch(*this);
}

void UIButton::CallClick() {
    if (isCallLongTouch) return;
    const double now = engine::Engine::Get().time();
    if ((now - lastClickTime) * 1000 <= clickIntervalMs) return;
    lastClickTime = now;
    const std::vector<Handler> handlers = onClick;  // they may change the list, or destroy the button
    for (const Handler& handler : handlers) handler(*this);
}

}  // namespace duskvale
