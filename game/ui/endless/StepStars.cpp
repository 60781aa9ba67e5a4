/*
 * Draws how far the steps of an endless run have come towards the stars of its floor. Refresh puts
 * the bar, the dot and the stars on one common scale; PlaceOf only reads where a star stands, so
 * Refresh has to place them first.
 */
#include "game/ui/endless/StepStars.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/data/config/ChapterCfg.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/modes/EndLessMapData.h"

namespace duskvale {

void StepStars::Describe(engine::Fields& fields) {
    fields("stepProgress", stepProgress)("stepStarts", stepStarts)("stepProgressDot", stepProgressDot);
}

void StepStars::Refresh(const EndLessMapData& run) {
    const EndlessCfg* floor = run.NowEndLessCfg();
    if (!floor || floor->starConfig.empty()) return;
    // The full bar stands for the last star or the steps taken, whichever is more, and at least 1
    // to keep the division valid. With a last star at 30, a bar 300 long and 15 steps, the dot
    // stands at 150; at 40 steps that star moves back to 225.
    const float span = static_cast<float>(std::max({run.stepCount, floor->starConfig.back(), 1}));
    const float length = stepProgress->size().x;
    const auto placeAt = [&](int steps) { return engine::Vec2{length * static_cast<float>(steps) / span, 0}; };
    const auto& stars = stepStarts->children();
    for (std::size_t i = 0; i < stars.size(); ++i) {
        stars[i]->SetActive(i < floor->starConfig.size());
        if (i >= floor->starConfig.size()) continue;
        const bool isReached = run.stepCount >= floor->starConfig[i];
        stars[i]->SetAnchoredPosition(placeAt(floor->starConfig[i]));
        stars[i]->Get<engine::Image>()->sprite =
            RM::GetSprite(isReached ? "icon_endless_star_1_2" : "icon_endless_star_1");
        if (engine::Object* effect = stars[i]->FindPath("effect")) effect->SetActive(isReached);
    }
    SetBar(*stepProgress, static_cast<float>(run.stepCount) / span);
    stepProgressDot->SetAnchoredPosition(placeAt(run.stepCount));
}

engine::Vec2 StepStars::PlaceOf(int star) const {
    const auto& stars = stepStarts->children();
    // Stars count from 1, and numbers outside the range are drawn to the nearest star. There must
    // be at least one star object.
    return stars.at(static_cast<std::size_t>(std::clamp(star, 1, static_cast<int>(stars.size())) - 1))->worldPosition();
}

}  // namespace duskvale
