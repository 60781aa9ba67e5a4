#include "game/board/effects/NumberEffects.h"

#include <deque>
#include <vector>

#include "engine/Engine.h"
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
// A number, how many rows below the first of its place it stands, and until when it can be read.
struct Shown {
    Spot place;
    int row;
    double end;
};
std::vector<Shown> shown;
const ResetWithRun reset(MsgQueue, _nextCall, shown);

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
    const engine::Vec2 place = view->WorldPos() + NumberEffects::NextRow(Spot(view));
    CardEffects::PlayNumberEffect(item.num, TextType::Of(item.style), place, item.scale);
    _nextCall = framesBetween;
}

}  // namespace

engine::Vec2 NumberEffects::NextRow(const Spot& place) {
    constexpr double timeToRead = 0.75;
    constexpr int rows = 3;
    constexpr float height = 50;
    const double now = engine::Engine::Get().time();
    std::erase_if(shown, [now](const Shown& number) { return number.end <= now; });
    int row = 0;
    for (const Shown& number : shown)
        if (number.place == place) row = (number.row + 1) % rows;
    shown.push_back({place, row, now + timeToRead});
    return {0, -height * static_cast<float>(row)};
}

void NumberEffects::PlayPlayerNumber(const ViewPtr& view, int value, NumberStyle style, float scale) {
    if (!BaseMapData::isGaming) return;
    static const char owner = 0;
    FM::RegisterUpdate({&owner, "NumberEffects", Step});
    MsgQueue.push_back({view, value, style, scale});
}

}  // namespace duskvale
