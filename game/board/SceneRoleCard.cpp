/*
 * Draws the card of a role: picture, border, armor, weapon and crystals, and in a match its team
 * and turn marks. DrawData brings these parts in line with the role, while UpdateArmor,
 * RefreshWeapon and UpdateTagIcon carry single changes and their effects. The parts are made when
 * first needed and reset when there is nothing to show, so an empty pointer means the part is not
 * on the card. The weapon last drawn is remembered, which is how RefreshWeapon tells new values
 * from another weapon.
 */
#include "game/board/SceneRoleCard.h"

#include "engine/scene/PartOf.h"
#include "game/board/SceneResource.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/parts/CardMarks.h"
#include "game/board/parts/NumberBadges.h"
#include "game/board/parts/TagBox.h"
#include "game/data/config/GoodsManager.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

using engine::Vec2;

SceneRoleCard::SceneRoleCard(engine::Object& cardLayer) : SceneBaseCard(cardLayer) {}

SceneRoleCard::~SceneRoleCard() {
    // In a destructor a virtual call goes no further than this class. The qualified name makes
    // that plain.
    SceneRoleCard::DropParts();
}

RolePtr SceneRoleCard::RoleInfo() const {
    // Null when the view holds no card or one of another kind, so the callers test the result.
    return std::dynamic_pointer_cast<RoleCard>(c);
}

void SceneRoleCard::DrawPicture() {
    const RolePtr role = RoleInfo();
    if (!role) return;
    picUI->sprite = SceneResource::GetSprite(role->Pic());
    // Without a run, or without settings for this user, the plain border below is used.
    const StartRoleInfo* info = BaseMapData::Instance ? Run().GetGameUserCfg(role->userId) : nullptr;
    const GoodsCfg* border = info ? GoodsManager::GetGameGoods(info->roleBorder) : nullptr;
    cardBgUI->sprite = SceneResource::GetSprite(border ? border->res : "cardbg_role");
    // Both may play the same role, in the same border.
    constexpr engine::Color own{0.31f, 0.85f, 0.94f, 1}, opponent{1, 0.25f, 0.2f, 1};
    engine::PartOf<engine::Image>(*contentUI, "glow").color = role == RoleCard::Me ? own : opponent;
}

void SceneRoleCard::DrawData() {
    SceneBaseCard::DrawData();
    const RolePtr role = RoleInfo();
    if (!role || !isShow || !object()) return;
    // A change of 0 sets the value alone, without particles or a flying number.
    SetArmor(0);
    SetDollEffect();
    SetFreezeEffect();
    RefreshCrystal();
    _nowWeapon = role->NowWeapon;
    if (!_nowWeapon) {
        equip.reset();
    } else {
        if (!equip) equip = std::make_unique<CardEquip>(*contentUI);
        equip->SetData(*_nowWeapon);
    }
    if (!BaseMapData::InMatch()) {
        team.reset();
        return SetGameMark(false);
    }
    // The side is fixed when the part is made, so later redraws keep it as it is.
    if (!team) team = std::make_unique<CardTeam>(*contentUI, role != RoleCard::Me);
    SetGameMark(role == Run().RoleInTurn());
}

void SceneRoleCard::DropParts() {
    SceneBaseCard::DropParts();
    armor.reset();
    equip.reset();
    cardCrystal.reset();
    shieldPurple.reset();
    team.reset();
    gameMark.reset();
    countDown.reset();
}

Vec2 SceneRoleCard::WorldPos(Spot::Part part) const {
    if (!object()) return WorldPos();
    // Offsets in the card's own space, turned into world points by the object, so they follow the
    // card wherever it is drawn.
    if (part == Spot::Weapon) return object()->ToWorld({-0.95f, -1.45f});
    if (part == Spot::Crystals) return object()->ToWorld({0.95f, 0.75f});
    return WorldPos();
}

void SceneRoleCard::SetArmor(int change) {
    const RolePtr role = RoleInfo();
    const int now = role ? role->armor : 0;
    // Without armor, a part or a loss there is nothing to draw. A loss must pass even at 0, or the
    // break would not be seen: going from 3 to 0 arrives as now 0 and change -3, plays the break
    // and the number, and then drops the part.
    if (!contentUI || (now <= 0 && !armor && change >= 0)) return armor.reset();
    if (!armor) armor = std::make_unique<CardArmor>(*contentUI);
    armor->SetValue(now, change);
    if (change != 0) {
        const Vec2 at = armor->object().worldPosition();
        if (change > 0) CardEffectParticles::Play("particleArmorAdd", at);
        if (now <= 0) CardEffectParticles::Play("particleArmorBroken", at);
        Show().PlayNumber(change, NumberStyle::Armor, Spot(shared_from_this(), Spot::View, {46, -60}));
    }
    if (now <= 0) armor.reset();
}

void SceneRoleCard::UpdateArmor(int change) {
    // A hidden card skips the effects. DrawData reads the armor afresh when the card is shown.
    if (change != 0 && isShow) SetArmor(change);
}

void SceneRoleCard::RefreshCrystal() {
    const RolePtr role = RoleInfo();
    if (!role || !contentUI) return;
    if (role->Crystals().empty()) return HideCrystal();
    if (!cardCrystal) cardCrystal = std::make_unique<CardCrystal>(*contentUI);
    cardCrystal->SetData(role->Crystals());
}

void SceneRoleCard::HideCrystal() {
    cardCrystal.reset();
}

void SceneRoleCard::RefreshWeapon() {
    const RolePtr role = RoleInfo();
    if (!role || !isShow || !contentUI) return;
    // The member already names the new weapon while the old one may still be on the card. The same
    // Id before and after means that only its values have changed, which needs no exchange of
    // pictures.
    const WeaponPtr before = std::exchange(_nowWeapon, role->NowWeapon);
    if (!equip) {
        TakeUpWeapon();
    } else if (before && _nowWeapon && before->Id() == _nowWeapon->Id()) {
        equip->SetData(*_nowWeapon);
    } else if (!equip->IsHiding()) {  // else the end of that shows what the role holds by then
        // The break is played only when no other weapon follows. An exchange just hides the old
        // one and shows the next.
        if (!_nowWeapon) CardEffectParticles::Play("particleArmorBroken", equip->object().worldPosition());
        equip->WeaponHide([this] { TakeUpWeapon(); });
    }
    CheckDarkness();
}

void SceneRoleCard::TakeUpWeapon() {
    // Reached at once when no weapon was on the card, otherwise when the old one has finished
    // hiding. By then the role may hold nothing.
    if (!_nowWeapon) return equip.reset();
    if (!equip) equip = std::make_unique<CardEquip>(*contentUI);
    equip->WeaponShow(*_nowWeapon);
}

void SceneRoleCard::WeaponValueChange() {
    // While the old weapon hides, _nowWeapon is already the next one, and its value must not
    // appear on the old picture.
    if (equip && _nowWeapon && !equip->IsHiding()) equip->SetValue(*_nowWeapon);
}

void SceneRoleCard::UpdateTagIcon(bool doAnimation) {
    SceneBaseCard::UpdateTagIcon(doAnimation);
    if (!c || !isShow || !contentUI) return;
    SetDollEffect();
    SetFreezeEffect();
    // The particles last as long as the tag. Further updates leave a running shield alone instead
    // of starting it again.
    const bool shielded = c->HasTag(TagIds::FaDun);
    if (!shielded)
        shieldPurple.reset();
    else if (!shieldPurple)
        shieldPurple = std::make_unique<ParticlePart>("particleShieldPurple", *contentUI);
    CheckDarkness();
}

void SceneRoleCard::CheckDarkness() {
    // The screen follows the player's own role, so changes to an opponent's weapon or tags leave
    // it as it is.
    if (c == RoleCard::Me) RunScreen::Now().SetDarkness();
}

void SceneRoleCard::SetViewOrientation(MoveDir direction) {
    if (!picUI) return;
    // The picture faces left as drawn, and mirroring its x axis turns it right. Up and down match
    // neither line, so the role keeps the way it last faced.
    if (direction == MoveDir::Left) picUI->object().SetScale(1);
    if (direction == MoveDir::Right) picUI->object().SetScale(Vec2{-1, 1});
}

void SceneRoleCard::SetGameMark(bool on) {
    // A mark that is already there stays, so this can be called on every redraw.
    if (!on || !contentUI)
        gameMark.reset();
    else if (!gameMark)
        gameMark = std::make_unique<RoleGameMark>(*contentUI, c == RoleCard::Me);
}

void SceneRoleCard::ShowCountDown(int milliseconds) {
    if (!isShow || !contentUI) return;
    // Made at the first call. Later ones only set the time, until HideCountDown or DropParts
    // removes it.
    if (!countDown) countDown = std::make_unique<CardCountDown>(*contentUI);
    countDown->SetTime(milliseconds);
}

void SceneRoleCard::HideCountDown() {
    countDown.reset();
}

}  // namespace duskvale
