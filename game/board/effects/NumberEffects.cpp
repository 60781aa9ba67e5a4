#include "game/board/effects/NumberEffects.h"

#include <deque>

#include "game/board/SceneBaseCard.h"
#include "game/board/effects/CardEffects.h"
#include "game/board/effects/TextType.h"
#include "game/framework/FM.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {
namespace {

struct NumberItem {
    std::weak_ptr<CardView> view;
    int num;
    NumberStyle style;
    float scale;
};

std::deque<NumberItem> MsgQueue;
// Frames until the next may rise.
int _nextCall = 0;

void Step() {
    constexpr int framesBetween = 10;
    if (_nextCall > 0) {
        --_nextCall;
        return;
    }
    if (MsgQueue.empty()) return;
    const NumberItem item = MsgQueue.front();
    MsgQueue.pop_front();
    const auto view = std::dynamic_pointer_cast<SceneBaseCard>(item.view.lock());
    if (!view) return;
    CardEffects::PlayNumberEffect(item.num, TextType::Of(item.style), view->WorldPos(), item.scale);
    _nextCall = framesBetween;
}

}  // namespace

void NumberEffects::PlayPlayerNumber(const ViewPtr& view, int value, NumberStyle style, float scale) {
    if (!BaseMapData::isGaming || BaseMapData::isFastMode) return;
    static const char owner = 0;
    FM::RegisterUpdate({&owner, "NumberEffects", Step});
    MsgQueue.push_back({view, value, style, scale});
}

void NumberEffects::Clear() {
    MsgQueue.clear();
    _nextCall = 0;
}

}  // namespace duskvale
