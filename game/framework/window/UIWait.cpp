#include "game/framework/window/UIWait.h"

#include <limits>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/scene/Scene.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {
namespace {

engine::Ref<UIWait> shared, ofWindows;
int waitCount = 0;
const ResetWithGame reset(waitCount);

void Hide(const engine::Ref<UIWait>& ins) {
    if (ins) ins->object().SetActive(false);
}

}  // namespace

UIWait* UIWait::Make(engine::Ref<UIWait>& ins) {
    if (!ins) {
        ins = RM::GetPrefab<UIWait>("UIWait");
        if (ins) Extends::SetParentInSpriteGroup(ins->object(), engine::Engine::Get().scene().root());
    }
    if (ins) ins->object().SetActive(true);
    return ins.Get();
}

void UIWait::Open(int time, const std::string& t, Callback closed) {
    UIWait* wait = Make(shared);
    if (!wait) return;
    wait->closed = std::move(closed);
    if (wait->text) wait->text->SetText(t);
    wait->SetDeadline(time);
}

void UIWait::Close() {
    if (shared) shared->closed = nullptr;
    Hide(shared);
}

bool UIWait::IsShow() {
    return shared && shared->object().activeSelf();
}

void UIWait::SetDeadline(int time) {
    closeTime = time == 0 ? std::numeric_limits<double>::infinity() : engine::Engine::Get().time() + time;
}

void UIWait::Describe(engine::Fields& fields) {
    fields("loading", loading)("text", text);
}

void UIWait::OnFrame(float) {
    constexpr float degrees = 6;
    if (engine::Engine::Get().time() <= closeTime) {
        if (loading) loading->SetRotation(loading->rotation() - degrees);
        return;
    }
    object().SetActive(false);
    // Taken out first: it may open the overlay again with a callback of its own.
    const Callback passed = std::move(closed);
    closed = nullptr;
    if (passed) passed();
}

void UIMWait::Open(int time) {
    UIWait* wait = UIWait::Make(ofWindows);
    if (!wait) return;
    if (wait->text) wait->text->SetText("正在加载...");
    wait->SetDeadline(time);
}

void UIMWait::Close() {
    Hide(ofWindows);
}

bool UIMWait::IsShow() {
    return ofWindows && ofWindows->object().activeSelf();
}

int UIMWait::Wait() {
    return waitCount;
}

void UIMWait::Wait(int count) {
    waitCount = count;
    if (count > 0 && !IsShow()) Open(0);
    if (count == 0) Close();
}

}  // namespace duskvale
