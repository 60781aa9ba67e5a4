#include "game/ui/run/SettlementWindow.h"

#include "engine/assets/Fields.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/data/LangTools.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/config/DailyChallengeCfg.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

void SettlementWindow::Describe(engine::Fields& fields) {
    fields("stepText", stepText)("expText", expText)("titleText", titleText)("hint", hint)("avatar", avatar);
    fields("rays", rays)("panel", panel)("exp", exp);
}

void SettlementWindow::OnOpen() {
    ResultWindow::OnOpen();
    const BaseMapData& run = Run();
    const DailyChallengeCfg* challenge = run.Challenge();
    const bool isLesson = run.chapterId < 1;
    // A trial is no node, whatever its number.
    const ChapterNodeVo* node =
        challenge || isLesson ? nullptr : ChapterCfgManager::GetChapterNode(run.chapterId, run.nodeNo);
    titleText->SetText(challenge ? challenge->name : node ? node->nodeName : LangTools::GetLocalString("guide.title"));
    stepText->SetText(std::to_string(run.stepCount));
    expText->SetText("+" + std::to_string(run.exp));
    // The first lesson gives none.
    exp->SetActive(run.exp > 0);
    avatar->sprite = RM::GetSprite(RoleCard::Me->Pic() + "_L");
    _canTouch = false;

    constexpr float readSeconds = 2;
    TimeUtil::Delay(*opening, readSeconds).Call([this] {
        _canTouch = true;
        Tweens().Fade(hint->object(), 1, 0.4f);
    });
    hint->object().SetAlpha(0);

    PlaySound(SoundConfig::Effect::cheer, 0.3f);
    mask->color = origin.WithAlpha(0);
    Tweens().Tint(*mask, origin, 0.4f);
    rays->SetAlpha(0);
    Tweens().Fade(*rays, 1, 0.6f).SetDelay(0.2f);
    avatar->object().SetAlpha(0);
    avatar->object().SetScale(0.7f);
    Tweens().Fade(avatar->object(), 1, 0.2f).SetDelay(0.15f);
    Tweens().Scale(avatar->object(), 1, 0.55f).SetEase(Ease::OutBack).SetDelay(0.15f);
    panel->SetScale(0.0f);
    Tweens().Scale(*panel, 1, 0.45f).SetEase(Ease::OutBack).SetDelay(0.45f);
    CardEffectParticles::Play("particleLuckyExplosion", object().worldPosition() + Vec2{0, 180}, 1.5f, 250);
}

}  // namespace duskvale
