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
    {GameMode::EndLess, {1, HasFloors, "击败兽人头领后开启"}},
    {GameMode::DailyChallenge, {2, IsWon, "击败诅咒女巫后开启"}},
    {GameMode::PvP, {1, IsWon, "通关兽人头领后开启"}},
};

}  // namespace

const ModeGate* ModeGate::Of(GameMode mode) {
    const auto found = gates.find(mode);
    return found == gates.end() ? nullptr : &found->second;
}

}  // namespace duskvale
