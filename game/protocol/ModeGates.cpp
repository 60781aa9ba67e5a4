#include "game/protocol/ModeGates.h"

#include <map>

#include "game/protocol/records/ChapterDataVo.h"

namespace duskvale {
namespace {

bool HasFloors(const ChapterDataVo& record) {
    return record.unlockEndlessLv != 0;
}

bool IsWon(const ChapterDataVo& record) {
    return record.unlockMode > LevelDifficultyMode::Normal;
}

const std::map<GameMode, ModeGate> gates = {
    {GameMode::EndLess, {1, HasFloors, "兽人头领"}},
    {GameMode::DailyChallenge, {2, IsWon}},
    {GameMode::PvP, {1, IsWon}},
};

}  // namespace

std::string ModeGate::Hint(const std::string& lastBoss) const {
    return "击败" + (boss ? boss : lastBoss) + "后开启";
}

const ModeGate* ModeGate::Of(GameMode mode) {
    const auto found = gates.find(mode);
    return found == gates.end() ? nullptr : &found->second;
}

}  // namespace duskvale
