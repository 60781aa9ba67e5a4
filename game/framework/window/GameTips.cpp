#include "game/framework/window/GameTips.h"

#include <vector>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/text/LocalText.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"

namespace duskvale {
namespace {

constexpr const char* path = "Tips";
constexpr engine::Vec2 posi{0, 300};

std::vector<engine::Ref<GameTips>> list;  // those on the screen, the oldest first

}  // namespace

void GameTips::Open(const std::string& text, engine::Color color, int delay) {
    if (delay > 0) {
        FM::Delay(delay, [=] { Open(text, color); });
        return;
    }
    if (GameTips* tip = AssetModule::GetPrefab<GameTips>(path)) tip->Show(LocalText::Get(text), color);
}

void GameTips::Show(const std::string& message, engine::Color color) {
    constexpr float life = 3, small = 0.6f, growing = 0.5f;
    if (text1) text1->SetText(message);
    if (text2) {
        text2->SetText(message);
        text2->color = color;
        constexpr float edges = 64;
        if (plate) plate->SetSize({text2->PreferredWidth() + edges, plate->size().y});
    }
    Extends::SetParentInSpriteGroup(object(), UIM::Layer(5));
    object().SetAnchoredPosition(posi);
    object().SetScale(small);
    height = object().localPosition().y;
    Tweens().Scale(object(), 1, growing).SetEase(engine::Ease::OutBack);
    Tweens().Wait(object(), life).OnEnd([this] { End(); });

    std::erase_if(list, [](const auto& each) { return !each; });
    for (const auto& before : list) before->MoveUp();
    list.push_back(*this);
}

void GameTips::MoveUp() {
    constexpr float way = 50, seconds = 0.5f;
    tween.Kill();
    height += way;
    tween = Tweens().MoveY(object(), height, seconds);
}

void GameTips::End() {
    tween.Kill();
    std::erase(list, engine::Ref<GameTips>(*this));
    AssetModule::BackPrefab(path, object());
}

void GameTips::Describe(engine::Fields& fields) {
    fields("plate", plate)("text1", text1)("text2", text2);
}

}  // namespace duskvale
