#include "game/ui/lobby/AdventurePanel.h"

#include "engine/assets/Fields.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/rules/run/EndLessMapData.h"
#include "game/ui/ImageSize.h"
#include "game/ui/WindowsToCome.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/lobby/Progress.h"

namespace duskvale {

void AdventurePanel::Describe(engine::Fields& fields) {
    fields("bg", bg)("btnClose", btnClose)("btnPve", btnPve)("btnChallenge", btnChallenge)("btnEndless", btnEndless);
}

void AdventurePanel::OnCreated() {
    btnClose->SetClick([] { UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog); });
    btnPve->SetClick([] { GameTips::Open("暂未开放，尽请期待"); });
    btnChallenge->SetClick([] {
        if (IsPastNormal(2))
            UIM::Open<ChallengePanel>();
        else
            GameTips::Open("击败诅咒女巫后开启");
    });
    btnEndless->SetClick([] {
        if (!HasEndless(1)) return GameTips::Open("击败兽人头领后开启");
        EndLessMapData::SetActive();
        UIM::Switch<EndlessSelectWindow>(WindowSwitchMode::EndlessFrog);
    });
}

void AdventurePanel::OnOpen() {
    SetImageSize(*bg);
    PlayMusic(SoundConfig::Bg::bg_story_c_2);
}

}  // namespace duskvale
