#include "game/board/effects/NumberEffects.h"

#include <deque>

#include "game/board/SceneBaseCard.h"
#include "game/board/effects/CardEffects.h"
#include "game/board/effects/TextType.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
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
// The card of the last number, the frames that it can still be read, and how many are to be seen there already.
std::weak_ptr<CardView> lastView;
int readable = 0, crowd = 0;
const ResetWithRun reset(MsgQueue, _nextCall, lastView, readable, crowd);

void Step() {
    constexpr int framesBetween = 10, framesToRead = 45, rows = 3;
    constexpr float row = 50;
    if (readable > 0) --readable;
    if (_nextCall > 0) {
        --_nextCall;
        return;
    }
    if (MsgQueue.empty()) return;
    const NumberItem item = MsgQueue.front();
    MsgQueue.pop_front();
    const auto view = std::dynamic_pointer_cast<SceneBaseCard>(item.view.lock());
    if (!view) return;
    crowd = readable > 0 && lastView.lock() == view ? (crowd + 1) % rows : 0;
    lastView = view;
    readable = framesToRead;
    const engine::Vec2 below{0, -row * static_cast<float>(crowd)};
    CardEffects::PlayNumberEffect(item.num, TextType::Of(item.style), view->WorldPos() + below, item.scale);
    _nextCall = framesBetween;
}

}  // namespace

void NumberEffects::PlayPlayerNumber(const ViewPtr& view, int value, NumberStyle style, float scale) {
    if (!BaseMapData::isGaming) return;
    static const char owner = 0;
    FM::RegisterUpdate({&owner, "NumberEffects", Step});
    MsgQueue.push_back({view, value, style, scale});
}

}  // namespace duskvale
