#include "game/ui/run/UndoButton.h"

#include <utility>

namespace duskvale {
namespace {

const char* WhyNot(BaseMapData::Undo answer) {
    using enum BaseMapData::Undo;
    switch (answer) {
        case NoStep:
            return "还没有可以撤回的步骤";
        case Used:
            return "本关的撤回机会已经用完";
        case Gain:
            return "这一步有了永久的收获，不能撤回";
        case Store:
            return "进过商店，这一步不能撤回";
        case Answer:
            return "答过题，这一步不能撤回";
        case Fall:
            return "倒下的那一步不能撤回";
        case Madness:
            return "癫狂时走的那一步不能撤回";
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
