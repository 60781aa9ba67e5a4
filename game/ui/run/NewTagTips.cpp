#include "game/ui/run/NewTagTips.h"

#include <algorithm>
#include <cstdint>
#include <deque>

#include "engine/assets/Fields.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/rules/tags/BaseTag.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/StorePanel.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

namespace {

constexpr std::size_t mostTips = 20;
constexpr float outside = -240, lowest = 300, slide = 0.3f;
constexpr const char* name = "newTagTips";

std::deque<engine::Ref<NewTagTips>> nowTips;               // the newest first
std::deque<std::pair<std::string, std::string>> waitShow;  // pictures and names
std::int64_t nextShow = 0;                                 // Unix milliseconds
const ResetWithPlayer reset(nowTips, waitShow, nextShow);

}  // namespace

void NewTagTips::Describe(engine::Fields& fields) {
    fields("pic", pic)("showName", showName);
}

void NewTagTips::AddTip(const BaseTag& tag) {
    waitShow.emplace_back(tag.Pic(), tag.GetName());
    FM::RegisterUpdate({&nowTips, "Update", Update});
}

void NewTagTips::Update() {
    if (waitShow.empty()) return FM::CancelUpdate({&nowTips, "Update", Update});
    constexpr int pauseMs = 100;
    const std::int64_t now = TimeUtil::GetNowTime();
    if (now < nextShow) return;
    nextShow = now + pauseMs;
    const auto [picture, tagName] = waitShow.front();
    waitShow.pop_front();
    Show(picture, tagName);
}

void NewTagTips::Show(const std::string& picture, const std::string& tagName) {
    constexpr float stay = 5, step = 55;
    auto* tip = RM::GetPrefab<NewTagTips>(name);
    if (!tip) return;
    engine::Object& object = tip->object();
    Extends::SetParentInSpriteGroup(object, UIM::Layer(5));
    object.SetActive(true);
    tip->pic->sprite = RM::GetSprite(picture);
    tip->showName->SetText("新词缀:" + tagName);
    object.SetAnchoredPosition({outside, lowest});
    const float x = object.localPosition().x;
    Tweens().MoveX(object, x - outside, slide);
    tip->left = stay;

    nowTips.push_front(tip);
    if (nowTips.size() > mostTips) nowTips.back()->Leave();
    for (std::size_t i = 1; i < nowTips.size(); ++i) {
        NewTagTips& older = *nowTips[i];
        const float rise = lowest + step * static_cast<float>(i) - older.object().anchoredPosition().y;
        older.yMoveTween.Kill();
        older.yMoveTween = Tweens().MoveY(older.object(), older.object().localPosition().y + rise, 0.5f);
        older.yMoveTween.SetEase(Ease::OutCubic);
    }
}

void NewTagTips::OnFrame(float seconds) {
    auto* run = UIM::Get<GameWindow>();
    if (!run) return Leave();
    // It waits while the player reads something else, and doesn't cover it.
    const bool isAside = UIM::NowWindow() != run || run->store().isOpen();
    object().SetAlpha(isAside ? 0 : 1);
    if (isAside || left <= 0) return;
    left -= seconds;
    if (left > 0) return;
    Tweens().MoveX(object(), object().localPosition().x + outside, slide).OnEnd([this] { Leave(); });
}

void NewTagTips::Leave() {
    std::erase(nowTips, engine::Ref<NewTagTips>(*this));
    Tweens().Stop(object());
    RM::BackToCache(name, object());
}

void NewTagTips::OnDestroy() {
    std::erase(nowTips, engine::Ref<NewTagTips>(*this));
}

}  // namespace duskvale
