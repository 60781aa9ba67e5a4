#include "game/ui/guide/GuidePanel.h"

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "game/board/SceneBaseCard.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/window/UIM.h"
#include "game/ui/guide/Finger.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/run/GameWindow.h"

namespace duskvale {

void GuidePanel::Describe(engine::Fields& fields) {
    fields("continueText", continueText)("continueBtn", continueBtn);
}

void GuidePanel::OnCreated() {
    Extends::AddClick(
        mask->object(), [this] { OnClickBg(); }, false)
        .playSound = false;
    continueBtn->SetClick([this] {
        if (const auto guide = gm.lock()) guide->AskToSkip();
    });
}

void GuidePanel::Open(const std::shared_ptr<GuideManager>& guide) {
    UIM::Open<GuidePanel>([guide = std::weak_ptr(guide)](GuidePanel& panel) {
        panel.PutBack();
        panel.gm = guide;
        panel.Refresh();
    });
}

void GuidePanel::Close() {
    if (auto* panel = UIM::Get<GuidePanel>()) {
        panel->gm.reset();
        UIM::Close(*panel);
    }
}

void GuidePanel::Refresh() {
    const auto guide = gm.lock();
    if (!guide) return UIM::Close(*this);
    constexpr int role = 100000;
    const GuideVo& vo = guide->GetCurrentGuideVo();
    continueBtn->object().SetActive(guide->CanSkip());
    continueText->object().SetActive(vo.next == 0 && vo.finger == 0);
    // In a run the player's own bar lies at the bottom, and his hand above it unless a window covers that.
    constexpr float bottom = 26, abovePlayerBar = 156, aboveHand = 274;
    const Window* run = UIM::Get<GameWindow>();
    const float height = !run ? bottom : UIM::NowWindow(this) == run ? aboveHand : abovePlayerBar;
    continueText->object().SetAnchoredPosition({0, height});
    if (vo.next != 0) {
        target = GuideAnchors::Get(vo.next == role ? 0 : vo.next);
        if (!target) {
            // No step may wait for what is not there.
            engine::Log::Info("引导出现target null");
            return FM::Nextframe({this, [this] { Next(); }});
        }
        if (target.control) {
            targetButton = target.control->GetOrAdd<UIButton>();
            targetButton->SetFirstClick(OnTouchTarget());
        }
    }
    for (const int id : guide->StillLit()) Lift(GuideAnchors::Get(id), false);
    for (const int id : vo.focus) {
        const GuideAnchor anchor = GuideAnchors::Get(id);
        Lift(anchor, vo.next != 0);
        if (anchor && vo.finger != 0) Finger::Show(anchor, {static_cast<float>(vo.ox), static_cast<float>(vo.oy)}, vo);
    }
}

void GuidePanel::Lift(const GuideAnchor& anchor, bool takesTaps) {
    constexpr int aboveMask = 410;
    if (!anchor) return;
    if (anchor.card) {
        parents.push_back({anchor, {}, true});
        anchor.card->SetAddSortLayer(SceneBaseCard::GuideLayer);
    } else {
        parents.push_back({anchor, anchor.control->order(), anchor.control->touchable});
        Extends::SetLayer(*anchor.control, aboveMask, takesTaps);
    }
}

void GuidePanel::PutBack() {
    for (const Lifted& lifted : std::exchange(parents, {})) {
        if (lifted.anchor.card) {
            lifted.anchor.card->ResetSortLayer(SceneBaseCard::GuideLayer);
        } else if (lifted.anchor.control) {
            lifted.anchor.control->SetOrder(lifted.order);
            lifted.anchor.control->touchable = lifted.touchable;
        }
    }
    if (targetButton) targetButton->RemoveClick(OnTouchTarget());
    targetButton = {};
    target = {};
    Finger::Hide();
}

UIButton::Handler GuidePanel::OnTouchTarget() {
    return {this, "OnTouchTarget", [this] { Next(); }, this};
}

void GuidePanel::OnClickBg() {
    // A card on the board is behind the mask, even if it is drawn before it.
    const bool isHit = target.card && target.Contains(engine::Engine::Get().input().pointer().world);
    if (!target || isHit) Next();
}

void GuidePanel::Next() {
    if (const auto guide = gm.lock()) guide->Next();
}

void GuidePanel::OnClosed() {
    PutBack();
    // Closed with all windows, and not by its guide.
    if (const auto guide = std::exchange(gm, {}).lock()) guide->Restart();
}

}  // namespace duskvale
