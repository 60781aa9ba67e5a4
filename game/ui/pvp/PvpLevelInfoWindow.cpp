#include "game/ui/pvp/PvpLevelInfoWindow.h"

#include "engine/assets/Fields.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/ui/CardPictures.h"
#include "game/ui/pvp/PvpViews.h"

namespace duskvale {

void PvpLevelInfoWindow::Describe(engine::Fields& fields) {
    fields("btnClose", btnClose)("tier", tier)("levelMaxInfoBox", levelMaxInfoBox);
    fields("popularCardListBox", popularCardListBox)("noCards", noCards)("levelMaxStarImage", levelMaxStarImage);
    fields("levelMaxStarText", levelMaxStarText)("levelMaxTierName", levelMaxTierName);
}

void PvpLevelInfoWindow::OnCreated() {
    CloseWith(*btnClose, *this);
}

void PvpLevelInfoWindow::OnOpen() {
    Listen<PvpStandingChanged>([this] { SetData(); });
    SetData();
}

void PvpLevelInfoWindow::SetData() {
    static const UserPvpInfo unknown;
    const UserPvpInfo* standing = PvpManagement::CurrData();
    const UserPvpInfo& now = standing ? *standing : unknown;
    tier->Refresh();
    PvpInfoTextBox::RefreshAll(object());
    const bool hasBest = now.maxRank > 0 && now.maxTier > 0;
    levelMaxInfoBox->SetActive(hasBest);
    if (hasBest) {
        levelMaxStarImage->sprite = RM::GetSprite("pvp_star_lv" + std::to_string(now.maxTier));
        levelMaxStarText->SetText(now.maxStar == 0 ? "--" : std::to_string(now.maxStar));
        levelMaxTierName->SetText("(" + PvpManagement::GetTierName(now.maxTier) + ")");
    }
    noCards->SetActive(now.popularCards.empty());
    ShowCardPictures(*popularCardListBox, now.popularCards);
}

}  // namespace duskvale
