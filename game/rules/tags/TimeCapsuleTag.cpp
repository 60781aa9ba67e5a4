/*
 * Takes a snapshot of the player's role when added and rolls the role back to it once the turns
 * are used up. The snapshot is saved with the tag, so a loaded run can still restore it.
 */
#include "game/rules/tags/TimeCapsuleTag.h"

#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/TagTexts.h"

namespace duskvale {

RolePtr TimeCapsuleTag::Remembered() const {
    return Run().PlayerBehind(OwnerRole());
}

void TimeCapsuleTag::ShowClock() const {
    Show().PlaySound("clock");
    Show().PlayParticle("particleTimeCapsule", Spot::Middle());
}

CountDown TimeCapsuleTag::OnAdd() {
    ShowClock();
    if (const RolePtr role = Remembered()) backData = BackData::BackUp(*role);
    return {};
}

// Replaces the turns instead of adding them: 2 left and 5 appended gives 5. The snapshot is taken
// anew too.
CountDown TimeCapsuleTag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return OnAdd();
}

CountDown TimeCapsuleTag::TurnAdd(int val) {
    turnCount += val;
    if (turnCount > 0) return {};
    // Fetched before the rollback, which may detach this tag from its card.
    const CardPtr owner = Owner();
    if (const RolePtr role = Remembered(); role && backData) {
        // The capsule goes with the tags that are purified.
        const BackData remembered = *backData;
        remembered.RollBack(role);
    }
    ShowClock();
    // The restored tags have their turn now.
    if (owner) owner->ResetTurnTag();
    return {};
}

ColorTexts TimeCapsuleTag::GetRemark_ZH_CN() const {
    return {TextOrX(turnCount, RemarkTextColor::Special), "回合后,你将回到记录点状态"};
}

void TimeCapsuleTag::OwnMembers(engine::JsonMembers& json) {
    json("bd", backData);
}

}  // namespace duskvale
