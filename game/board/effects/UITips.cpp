#include "game/board/effects/UITips.h"

#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "engine/scene/PartOf.h"
#include "engine/tween/Tween.h"
#include "game/board/effects/EffectLayers.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {
namespace {

engine::Ref<engine::Object> ins;

}  // namespace

void UITips::Open() {
    static constexpr const char* tipsText[] = {
        "Tips：“<color=#FFE400>卡牌强化</color>”可以增强卡牌实力",
        "Tips：“<color=#FFE400>无尽模式</color>”可以获取大量“<color=#FFE400>异界卡</color>”",
        "Tips：播放广告获取“<color=#FFE400>异界卡</color>”时有机会暴击。",
    };
    constexpr int layer = 4;
    if (!ins) ins = TakeEffect("UITips", layer, {0, -470});
    if (!ins) return;
    ins->SetActive(true);
    // It comes after the veil on which it is read.
    constexpr float appear = 0.4f, veil = 0.7f;
    engine::Tweens& tweens = Tweens();
    tweens.Stop(*ins);
    ins->SetAlpha(0);
    tweens.Fade(*ins, 1, appear).SetDelay(veil);
    engine::PartOf<engine::Text>(*ins, "text").SetText(tipsText[RandomTools::Next(0, 3)]);
}

void UITips::Close() {
    if (ins) ins->SetActive(false);
}

}  // namespace duskvale
