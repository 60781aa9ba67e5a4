#pragma once

// Numbers that several parts of the game must agree on.
namespace duskvale::Limits {

inline constexpr long long soulMaxHours = 7;
inline constexpr int RuneMaxScore = 5;
inline constexpr int CardHeight = 208;
inline constexpr int CardWidth = 156;
inline constexpr int AdBaseCoin = 100;
inline constexpr int GameMode = 1;
inline constexpr int EndlessMaxLevel = 10;
inline constexpr int MaxCardLv = 5;
inline constexpr int QuestionRewardStep = 5;
inline constexpr int FuWenStarMax = 4;
inline constexpr int FuWenQualityMax = 4;

}  // namespace duskvale::Limits
