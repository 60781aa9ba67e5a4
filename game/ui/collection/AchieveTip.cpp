#include "game/ui/collection/AchieveTip.h"

#include <deque>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/data/config/CfgManager.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"

namespace duskvale {
namespace {

constexpr const char* name = "achieveTip";

std::deque<const AchieveCfg*> waiting;
engine::Ref<AchieveTip> now;
const ResetWithPlayer reset(waiting, now);

}  // namespace

void AchieveTip::Describe(engine::Fields& fields) {
    fields("box", box)("icon", icon)("title", title)("content", content);
}

void AchieveTip::PlayTip(int achievement) {
    const AchieveCfg* cfg = CfgManager::GetAchieveCfg(achievement);
    if (!cfg) return;
    waiting.push_back(cfg);
    if (!now) Next();
}

void AchieveTip::Next() {
    now = nullptr;
    if (waiting.empty()) return;
    const AchieveCfg& achievement = *waiting.front();
    waiting.pop_front();
    now = RM::GetPrefab<AchieveTip>(name);
    if (now) now->Play(achievement);
}

void AchieveTip::Play(const AchieveCfg& achievement) {
    constexpr float coming = 0.3f, stay = 1.8f, going = 0.3f, way = -150;
    title->SetText(achievement.name);
    content->SetText(achievement.remark);
    icon->sprite = RM::GetSprite(achievement.res);
    Extends::SetParentInSpriteGroup(object(), UIM::Layer(5));
    object().SetActive(true);
    object().SetAnchoredPosition({0, 0});
    engine::Log::Info("成就提示动画开始");
    PlaySound(SoundConfig::Effect::light2);
    box->SetAnchoredPosition({0, 0});
    box->SetScale(1.0f);
    box->SetAlpha(0);
    Tweens().MoveY(*box, way, coming).SetEase(engine::Ease::OutCubic);
    Tweens().Fade(*box, 1, coming);
    Tweens().Wait(object(), stay).OnEnd([this] {
        Tweens().Scale(*box, 0, going);
        Tweens().Fade(*box, 0, going).OnEnd([this] { RM::BackToCache(name, object()); });
        if (now.Get() == this) Next();
    });
}

}  // namespace duskvale
