#include "game/rules/run/OverChecks.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/rules/run/ValueIn.h"

namespace duskvale {
namespace {

// Members are read only: what a table describes is never written back.
template <class T>
void Read(engine::JsonMembers& json, const char* key, T& value) {
    if (json.IsReading()) json(key, value);
}

}  // namespace

std::shared_ptr<IGameOverCheck> IGameOverCheck::FromJson(const engine::Json& in) {
    std::shared_ptr<IGameOverCheck> check;
    switch (in.is_object() ? in.value("$_t_$", 0) : 0) {
        case 1:
            check = std::make_shared<MonsterKillCount>();
            break;
        case 2:
            check = std::make_shared<StepCount>();
            break;
        case 3:
            check = std::make_shared<MultiCardCount>();
            break;
        case 4:
            check = std::make_shared<CardEffectCount>();
            break;
        default:
            engine::Log::Error("加载每日挑战失败");
            return nullptr;
    }
    engine::FromJson(in, *check);
    return check;
}

bool MonsterKillCount::Check() const {
    return ValueIn(DailyMapData::Instance()->monsterKillCount, id) == count;
}

void MonsterKillCount::Members(engine::JsonMembers& json) {
    Read(json, "id", id);
    Read(json, "count", count);
}

bool StepCount::Check() const {
    return DailyMapData::Instance()->stepCount == step;
}

void StepCount::Members(engine::JsonMembers& json) {
    Read(json, "step", step);
}

bool MultiCardCount::Check() const {
    std::unordered_map<int, int> standing;
    for (const CardPtr& card : DailyMapData::Instance()->GetAllEffectCard(false)) ++standing[card->Id()];
    const auto met = std::count_if(condition.begin(), condition.end(), [&standing](const auto& wanted) {
        return ValueIn(standing, wanted.first) == wanted.second;
    });
    return met == sucCount;
}

void MultiCardCount::Members(engine::JsonMembers& json) {
    Read(json, "sucCount", sucCount);
    Read(json, "condition", condition);
}

bool CardEffectCount::Check() const {
    return ValueIn(DailyMapData::Instance()->cardEffectCount, id) == count;
}

void CardEffectCount::Members(engine::JsonMembers& json) {
    Read(json, "id", id);
    Read(json, "count", count);
}

}  // namespace duskvale
