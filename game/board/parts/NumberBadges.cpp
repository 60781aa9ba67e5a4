#include "game/board/parts/NumberBadges.h"

#include <cstdlib>

#include "game/framework/widget/Shortcuts.h"
#include "game/rules/border/Picture.h"
#include "game/rules/items/BaseWeapon.h"

namespace duskvale {

using engine::Ease;
using engine::Object;

namespace {

constexpr float glyphsPerUnit = 100;

// Long numbers are smaller.
float ScaleOf(int number) {
    const int size = std::abs(number);
    return size >= 1000 ? 0.6f : size >= 100 ? 0.7f : 0.85f;
}

}  // namespace

NumberBadge::NumberBadge(const char* name, const char* textPath, Object& parent) : CardPart(name, parent) {
    layer = Part(textPath);
    text = Digits(textPath, glyphsPerUnit);
    object().SetScale(1);
}

void NumberBadge::Write(int value, bool isAnimate) {
    number = value;
    const float scale = ScaleOf(value);
    const std::string shown = std::to_string(value);
    if (text->Text() == shown) return;  // it may still swing
    Tweens().Stop(*layer);
    text->SetText(shown);
    layer->SetScale(scale);
    if (!isAnimate) return;
    // The new number is there at once: the eye follows the swing, not the wait.
    layer->SetScale(scale * 2.1f);
    Tweens().Scale(*layer, scale, 0.55f).SetEase(Ease::OutElastic);
}

void CardValue::RefreshValue(const BaseData& card, bool isAnimate) {
    const std::string border = card.Border();
    const bool isMaster = border == "cardbg_jingying" || border == "cardbg_boss";
    SetSprite("badge/valueBgUI", isMaster ? "cardbg_monster_1" : border + "_1");
    const int extra = card.ExtraVal();
    // Raised and lowered values, light enough to be read on the badge's own colour.
    Text().color = extra > 0   ? engine::Color{0.55f, 1, 0.4f, 1}
                   : extra < 0 ? engine::Color{1, 0.74f, 0.5f, 1}
                               : engine::Color{};
    Write(card.GetFinalVal(), isAnimate);
}

void CardArmor::SetValue(int value, int change) {
    if (change != 0) {
        const char* sound = change > 0 ? "equip1" : value > 0 ? "punch2" : "armorBreak";
        Show().PlaySound(sound);
        if (value > 0) {
            Tweens().Stop(object());
            object().SetScale(change > 0 ? 1.45f : 0.6f);
            Tweens().Scale(object(), 1, 0.35f).SetEase(Ease::OutBack);
        }
    }
    Write(value, change != 0);
}

void CardCountDown::SetTime(int milliseconds) {
    Write(milliseconds / 1000, false);
}

void CardEquip::SetData(const BaseWeapon& weapon) {
    SetSprite("equipUI", "w_" + weapon.Pic());
    Write(weapon.GetFinalVal(), false);
    Tweens().ShakePosition(object(), 0.2f, {0.1f, 0.1f}, 5);
}

void CardEquip::SetValue(const BaseWeapon& weapon) {
    if (weapon.GetFinalVal() < Number()) Show().PlaySound("armorBreak");
    Write(weapon.GetFinalVal(), true);
}

void CardEquip::WeaponHide(std::function<void()> then) {
    Show().PlaySound("armorBreak");
    Tweens().Stop(object());
    _weaponTween = Tweens().Scale(object(), 0.0f, 0.2f).OnEnd(std::move(then));
}

void CardEquip::WeaponShow(const BaseWeapon& weapon) {
    Tweens().Stop(object());
    SetData(weapon);
    Show().PlaySound("equip1");
    object().SetScale(0.0f);
    Tweens().Scale(object(), 1, 0.3f).SetEase(Ease::OutBack);
}

}  // namespace duskvale
