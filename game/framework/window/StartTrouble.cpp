#include "game/framework/window/StartTrouble.h"

#include <utility>
#include <vector>

#include "engine/Engine.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "engine/scene/Scene.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/UIButton.h"

namespace duskvale {
namespace {

using engine::Color;
using engine::Object;
using engine::Vec2;

constexpr Color shade{0.03f, 0.02f, 0.05f, 0.86f}, gold{0.79f, 0.64f, 0.36f, 1}, night{0.13f, 0.1f, 0.18f, 1},
    ember{0.55f, 0.24f, 0.13f, 1}, paper{0.96f, 0.93f, 0.85f, 1};

struct Trouble {
    std::string text;
    std::function<void()> retry;
};

engine::Ref<Object> shown;
PerGame<std::vector<Trouble>> troubles;  // what it tells of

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
    std::vector<Trouble> all = IsShown() ? *troubles : std::vector<Trouble>();
    std::erase_if(all, [&](const Trouble& each) { return each.text == text; });
    all.push_back({text, std::move(retry)});
    Close();
    *troubles = all;
    std::string words;
    for (const Trouble& each : all) words += (words.empty() ? "" : "\n") + each.text;
    Object& root = engine::Engine::Get().scene().root().AddChild("startTrouble");
    shown = root;
    root.SetAnchors({0, 0}, {1, 1});
    root.SetOrder(inFront);
    Fill(root, "shade", shade).touchTarget = true;

    Object& panel = Framed(root, "panel", {}, {620, 480}, night);
    Write(panel, "title", {0, 178}, {540, 60}, "暂时无法继续", 36, gold);
    Write(panel, "text", {0, 24}, {540, 210}, words, 28, paper);
    Object& button = Framed(panel, "retry", {0, -162}, {260, 84}, ember);
    Write(button, "label", {}, {240, 70}, "重试", 32, paper);
    UIButton& tap = button.Add<UIButton>();
    tap.playSound = false;  // there may be none yet
    tap.SetClick([] {
        const std::vector<Trouble> tried = std::move(*troubles);
        Close();
        for (const Trouble& each : tried)
            if (each.retry) each.retry();
    });
}

bool StartTrouble::IsShown() {
    return static_cast<bool>(shown);
}

void StartTrouble::Close() {
    if (shown) shown->Destroy();
    troubles->clear();
}

}  // namespace duskvale
