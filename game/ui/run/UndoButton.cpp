#include "game/ui/run/UndoButton.h"

#include <utility>

namespace duskvale {
namespace {

const char* WhyNot(BaseMapData::Undo answer) {
    using enum BaseMapData::Undo;
    switch (answer) {
        case NoStep:
            return "还没有可以撤回的步骤";
        case Sealed:
            return "这一步的结果已经确定，不能撤回";
        case Used:
            return "本关的撤回机会已经用完";
        default:
            return "";
    }
}

}  // namespace

void UndoButton::OnFrame(float seconds) {
    UIButton::OnFrame(seconds);
    if (!BaseMapData::Instance) return;
    const BaseMapData::Undo now = Run().CanUndo();
    if (std::exchange(shown, now) != now) DisableFor(WhyNot(now));
}

}  // namespace duskvale
