#include "game/framework/window/StartTrouble.h"

#include <utility>

#include "engine/Engine.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "engine/scene/Scene.h"
#include "game/framework/widget/UIButton.h"

namespace duskvale {
namespace {

using engine::Color;
using engine::Object;
using engine::Vec2;

constexpr Color shade{0.03f, 0.02f, 0.05f, 0.86f}, gold{0.79f, 0.64f, 0.36f, 1}, night{0.13f, 0.1f, 0.18f, 1},
    ember{0.55f, 0.24f, 0.13f, 1}, paper{0.96f, 0.93f, 0.85f, 1};

engine::Ref<Object> shown;

engine::Image& Fill(Object& parent, const char* name, Color color) {
    Object& object = parent.AddChild(name);
    object.SetAnchors({0, 0}, {1, 1});
    engine::Image& image = object.Add<engine::Image>();
    image.color = color;
    return image;
}

// A rectangle of one colour with a golden edge.
Object& Framed(Object& parent, const char* name, Vec2 place, Vec2 size, Color color) {
    constexpr float edge = 3;
    Object& frame = parent.AddChild(name);
    frame.SetSize(size);
    frame.SetAnchoredPosition(place);
    Fill(frame, "edge", gold).touchTarget = true;
    Fill(frame, "inside", color).object().SetSizeDelta({-2 * edge, -2 * edge});
    return frame;
}

void Write(Object& parent, const char* name, Vec2 place, Vec2 size, const std::string& words, float letters,
           Color color) {
    Object& object = parent.AddChild(name);
    object.SetSize(size);
    object.SetAnchoredPosition(place);
    engine::Text& text = object.Add<engine::Text>();
    text.color = color;
    text.size = letters;
    text.bold = letters > 30;
    text.lineSpacing = 1.2f;
    text.shrinkToFit = true;
    text.SetText(words);
}

}  // namespace

void StartTrouble::Show(const std::string& text, std::function<void()> retry) {
    constexpr int inFront = 1000;
    Close();
    Object& root = engine::Engine::Get().scene().root().AddChild("startTrouble");
    shown = root;
    root.SetAnchors({0, 0}, {1, 1});
    root.SetOrder(inFront);
    Fill(root, "shade", shade).touchTarget = true;

    Object& panel = Framed(root, "panel", {}, {620, 480}, night);
    Write(panel, "title", {0, 178}, {540, 60}, "暂时无法继续", 36, gold);
    Write(panel, "text", {0, 24}, {540, 210}, text, 28, paper);
    Object& button = Framed(panel, "retry", {0, -162}, {260, 84}, ember);
    Write(button, "label", {}, {240, 70}, "重试", 32, paper);
    UIButton& tap = button.Add<UIButton>();
    tap.playSound = false;  // there may be none yet
    tap.SetClick([retry = std::move(retry)] {
        // A copy: it goes with the button.
        const std::function<void()> again = retry;
        Close();
        if (again) again();
    });
}

bool StartTrouble::IsShown() {
    return static_cast<bool>(shown);
}

void StartTrouble::Close() {
    if (shown) shown->Destroy();
}

}  // namespace duskvale
