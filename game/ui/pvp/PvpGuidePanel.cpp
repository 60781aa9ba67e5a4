#include "game/ui/pvp/PvpGuidePanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CardTables.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/ui/GoodsImage.h"

namespace duskvale {

void PvpGuidePanel::Describe(engine::Fields& fields) {
    fields("roleHeadImage", roleHeadImage)("roleHeadBorder", roleHeadBorder)("roleCardImage", roleCardImage);
    fields("roleCardBorder", roleCardBorder)("nameTxt", nameTxt)("selfTurn", selfTurn)("otherTurn", otherTurn);
    fields("selfMark", selfMark)("otherMark", otherMark)("selfRole", selfRole)("targetMark", targetMark);
    fields("timeFill", timeFill);
}

void PvpGuidePanel::OnOpen() {
    if (const auto& profile = UserInfoData::Instance) {
        ShowGoods(*roleHeadImage, profile->avatar);
        ShowGoods(*roleHeadBorder, profile->avatarBorder);
        roleCardBorder->object().SetActive(ShowGoods(*roleCardBorder, profile->roleBorder));
        nameTxt->SetText(UserInfoData::GetName(profile->nickName));
    }
    if (const RoleVo* role = CardTables::GetRole(std::max(PvpManagement::GetRoleId(), 1)))
        roleCardImage->sprite = RM::GetSprite(role->res + "_L");
    if (!start) start = selfRole->localPosition();
    selfRole->SetLocalPosition(*start);
    targetMark->SetActive(true);
    ShowSelfTurn();
    EM::Send(TutorialCues::MatchGuideOpened);
}

void PvpGuidePanel::ShowTurn(bool isMine) {
    selfMark->SetActive(isMine);
    selfTurn->SetActive(isMine);
    otherMark->SetActive(!isMine);
    otherTurn->SetActive(!isMine);
    timeFill->sprite = RM::GetSprite(isMine ? "pvp_timeline_blue" : "pvp_timeline_red");
}

void PvpGuidePanel::Move() {
    constexpr float seconds = 0.3f;
    targetMark->SetActive(false);
    Tweens().Move(*selfRole, targetMark->localPosition(), seconds);
    PlaySound(SoundConfig::Effect::cardMove1);
}

}  // namespace duskvale
