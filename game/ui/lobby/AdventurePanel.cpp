#include "game/ui/lobby/AdventurePanel.h"

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/ui/ImageSize.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/run/Modes.h"

namespace duskvale {

void AdventurePanel::Describe(engine::Fields& fields) {
    fields("bg", bg)("btnClose", btnClose)("btnPve", btnPve)("btnChallenge", btnChallenge)("btnEndless", btnEndless);
}

void AdventurePanel::OnCreated() {
    LeaveWith(*btnClose, *this, [] { UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog); });
    btnPve->SetClick([] { GameTips::Open("暂未开放，敬请期待"); });
    btnChallenge->SetClick([] { Mode::Enter(GameMode::DailyChallenge); });
    btnEndless->SetClick([] { Mode::Enter(GameMode::EndLess); });
}

void AdventurePanel::OnOpen() {
    SetImageSize(*bg);
    engine::PartOf(btnEndless->object(), "lock").SetActive(!Mode::IsOpen(GameMode::EndLess));
    engine::PartOf(btnChallenge->object(), "lock").SetActive(!Mode::IsOpen(GameMode::DailyChallenge));
    PlayMusic(SoundConfig::Bg::bg_story_c_2);
}

}  // namespace duskvale
