#include "game/framework/widget/Extends.h"

#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/SpriteGroup.h"
#include "game/framework/widget/SpriteText.h"

namespace duskvale {
namespace {

// From the object upwards.
std::vector<SpriteGroup*> GroupsAbove(engine::Object& object) {
    std::vector<SpriteGroup*> groups;
    for (engine::Object* at = &object; at; at = at->parent())
        if (SpriteGroup* group = at->Get<SpriteGroup>()) groups.push_back(group);
    return groups;
}

}  // namespace

void Extends::SetParentInSpriteGroup(engine::Object& object, engine::Object& parent, bool keepWorldPosition) {
    for (SpriteGroup* group : GroupsAbove(object)) group->ChildRemoved(object);
    const engine::Ref<engine::Object> moved = object;
    object.SetParent(parent, keepWorldPosition);
    if (!moved) return;  // it destroyed itself as it was shown
    for (SpriteGroup* group : GroupsAbove(object)) group->ChildAdded(object);
}

engine::Graphic* Extends::SpriteOf(const engine::Object& object) {
    engine::Graphic* graphic = object.Get<engine::Graphic>();
    const bool isSprite = dynamic_cast<engine::Image*>(graphic) || dynamic_cast<engine::Text*>(graphic) ||
                          dynamic_cast<SpriteText*>(graphic);
    return isSprite ? graphic : nullptr;
}

UIButton& Extends::AddClick(engine::Object& object, UIButton::Handler handler, bool useScale) {
    UIButton& button = object.GetOrAdd<UIButton>();
    button.useScale = useScale;
    button.SetClick(std::move(handler));
    return button;
}

UIButton& Extends::AddClick(engine::Object& object, UIButton::Handler handler) {
    UIButton* button = object.Get<UIButton>();
    if (!button) return AddClick(object, std::move(handler), false);
    button->SetClick(std::move(handler));
    return *button;
}

void Extends::RemoveClick(engine::Object& object, const UIButton::Handler& handler) {
    if (UIButton* button = object.Get<UIButton>()) button->RemoveClick(handler);
}

void Extends::SetLayer(engine::Object& object, int sortingOrder, bool touchEvents) {
    object.touchable = touchEvents || (object.order() && object.touchable);
    object.SetOrder(sortingOrder);
}

void Extends::RemoveLayer(engine::Object& object) {
    object.touchable = true;
    object.SetOrder(std::nullopt);
}

engine::Tween Extends::DOFade(SpriteGroup& group, float alpha, float seconds) {
    const float from = group.Alpha();
    return Tweens().Run(group, seconds,
                        [&group, from, alpha](float part) { group.Alpha(from + (alpha - from) * part); });
}

}  // namespace duskvale
