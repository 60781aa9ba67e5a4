#include "game/ui/run/CrystalRemark.h"

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/UIM.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {

using engine::Ease;

namespace {

constexpr engine::Vec2 maxSize{500, 120}, minSize{100, 120};

}  // namespace

void CrystalRemark::Describe(engine::Fields& fields) {
    fields("close", close)("content", content)("contentBox", contentBox)("contentBg", contentBg);
    fields("crystalBox", crystalBox);
    fields("crystal1", crystalList[0])("crystal2", crystalList[1])("crystal3", crystalList[2]);
}

void CrystalRemark::OnLoaded() {
    close->SetClick([this] { Hide(); });
    EM::Add<RunLeft>(this, [this] { Exit(); });
}

std::string CrystalRemark::Sprite(char color) {
    return std::string("crystal_frame_") + color + "_l";
}

void CrystalRemark::Show(const std::string& key, const std::string& text) {
    if (!ins) {
        constexpr int layer = 2;
        ins = RM::GetPrefab<CrystalRemark>("crystalRemark");
        if (!ins) return;
        Extends::SetParentInSpriteGroup(ins->object(), UIM::Layer(layer));
    }
    ins->Open(key, text);
}

void CrystalRemark::Open(const std::string& key, const std::string& text) {
    constexpr float grow = 0.8f, appear = 0.3f, fade = 0.5f, reading = 10;
    for (std::size_t i = 0; i < crystalList.size(); ++i) crystalList[i]->sprite = RM::GetSprite(Sprite(key[i]));
    content->SetText(text);
    for (engine::Object* part : {contentBox.Get(), crystalBox.Get(), &content->object(), &contentBg->object()})
        Tweens().Stop(*part);
    contentBox->SetSize(minSize);
    object().SetActive(true);
    object().MoveToFront();
    isShow = true;
    Tweens().Resize(*contentBox, maxSize, grow).SetEase(Ease::OutCubic);
    contentBg->object().SetAlpha(0);
    Tweens().Fade(contentBg->object(), 1, appear);
    for (engine::Object* part : {crystalBox.Get(), &content->object()}) {
        part->SetAlpha(0);
        Tweens().Fade(*part, 1, fade).SetDelay(appear);
    }
    TimeUtil::Delay(this, reading).Call([this] { Hide(); });
}

void CrystalRemark::Hide() {
    constexpr float fade = 0.3f, wait = 0.3f, shrink = 0.5f;
    if (!isShow) return;
    isShow = false;
    for (engine::Object* part : {crystalBox.Get(), &content->object()}) Tweens().Fade(*part, 0, fade);
    Tweens().Fade(contentBg->object(), 0, fade).SetDelay(shrink);
    Tweens().Resize(*contentBox, minSize, shrink).SetDelay(wait).SetEase(Ease::OutCubic).OnEnd([this] {
        object().SetActive(false);
    });
}

void CrystalRemark::Exit() {
    isShow = false;
    object().SetActive(false);
}

void CrystalRemark::OnLateFrame(float) {
    if (engine::Engine::Get().input().held()) Hide();
}

}  // namespace duskvale
