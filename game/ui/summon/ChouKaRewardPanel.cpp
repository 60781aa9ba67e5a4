#include "game/ui/summon/ChouKaRewardPanel.h"

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/data/TutorialCues.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/ui/summon/ChouKaManager.h"
#include "game/ui/summon/ChouKaRewardItem.h"

namespace duskvale {

static constexpr int pauseMs = 250;

void ChouKaRewardPanel::Describe(engine::Fields& fields) {
    fields("contentBox", contentBox)("conText", conText);
}

void ChouKaRewardPanel::OnCreated() {
    Extends::AddClick(
        mask->object(), [this] { OnClickMask(); }, false)
        .leadsBack = true;
}

void ChouKaRewardPanel::OnOpen() {
    mask->color = {0, 0, 0, 0};
    conText->SetActive(false);
    isLeaving = false;
}

void ChouKaRewardPanel::OnPopup() {
    Tweens().Fade(*mask, 0.35f, 0.5f);
}

void ChouKaRewardPanel::OnClosed() {
    FM::DelDelay(next);
}

void ChouKaRewardPanel::SetData(const std::vector<GameGoods>& list) {
    if (list.empty()) return engine::Log::Error("SetData list is null.");
    effectState = false;
    conText->SetActive(false);
    while (rewardList.size() < list.size()) {
        auto* card = RM::GetPrefab<ChouKaRewardItem>("choukaRewardItem");
        if (!card) return;
        Extends::SetParentInSpriteGroup(card->object(), *contentBox);
        card->object().SetActive(true);
        card->Init();
        rewardList.push_back(card);
    }
    const ChouKaType type = list.size() == 1 ? ChouKaType::One : ChouKaType::Five;
    for (std::size_t i = 0; i < list.size(); ++i) rewardList[i]->SetData(list[i], static_cast<int>(i), type);
    prizes = list.size();
    shown = 0;
    ShowNext();
}

void ChouKaRewardPanel::ShowNext() {
    if (shown < prizes) rewardList[shown++]->Show();
    const bool isLast = shown == prizes;
    next = FM::Delay(isLast ? 2 * pauseMs : pauseMs, {this, [this, isLast] { isLast ? Finish() : ShowNext(); }});
}

void ChouKaRewardPanel::ShowRest() {
    FM::DelDelay(next);
    while (shown < prizes) rewardList[shown++]->Show();
    Finish();
}

void ChouKaRewardPanel::Finish() {
    effectState = true;
    conText->SetActive(true);
}

void ChouKaRewardPanel::OnClickMask() {
    constexpr int hideMs = 300;
    if (!effectState) return ShowRest();
    if (isLeaving) return;
    isLeaving = true;
    conText->SetActive(false);
    for (ChouKaRewardItem* card : rewardList) card->Hide();
    FM::Delay(hideMs, {this, [this] {
                           UIM::Close(*this);
                           EM::Send(TutorialCues::SummonedClosed);
                       }});
}

}  // namespace duskvale
