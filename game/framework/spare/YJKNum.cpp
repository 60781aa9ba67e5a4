#include "game/framework/spare/YJKNum.h"

#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/GameColors.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {

void YJKNum::Open(engine::Vec2 place, const std::string& text, engine::Object& parent) {
    constexpr const char* path = "yjkNum";
    constexpr float way = 50, rise = 0.4f, wait = 0.2f, fade = 0.2f, left = 0.2f;
    YJKNum* number = RM::GetPrefab<YJKNum>(path);
    if (!number) return;
    engine::Object& object = number->object();
    auto& shown = object.GetOrAdd<engine::Text>();
    shown.SetText(text);
    shown.color = GameColors::orange;
    Extends::SetParentInSpriteGroup(object, parent);
    object.SetLocalPosition(place);
    Tweens().Fade(shown, left, fade).SetDelay(wait);
    Tweens().MoveY(object, place.y + way, rise).OnEnd([&object] { RM::BackToCache(path, object); });
}

}  // namespace duskvale
