#include "game/rules/tags/ConcealedTag.h"

#include <stdexcept>

#include "engine/base/Log.h"

namespace duskvale {

void CarryingThingTag::Init(const std::vector<int>& initParam) {
    if (initParam.size() < 3) {
        engine::Log::Error("CarryingThingTag参数错误");
        return;
    }
    type = initParam[0];
    id = initParam[1];
    count = initParam[2];
}

CountDown CarryingThingTag::Append(int /*tagTurnCount*/, const std::vector<int>& /*initParam*/) {
    throw std::logic_error("CarryingThingTag.Append is not implemented");
}

ColorTexts CarryingThingTag::GetRemark_ZH_CN() const {
    return {"携带着", {id, RemarkTextColor::Special}, "x", {count, RemarkTextColor::Nerf}};
}

}  // namespace duskvale
