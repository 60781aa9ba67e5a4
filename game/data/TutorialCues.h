#pragma once

// Moments that steps of the tutorial wait for. Its table names them by these texts and nobody else hears them, so they
// have no types: EM::Send(TutorialCues::LobbyOpened).
namespace duskvale::TutorialCues {

inline constexpr const char* LobbyOpened = "OpenLobby";
inline constexpr const char* ChapterSelectOpened = "OpenChapterSelect";
inline constexpr const char* RoleSelectOpened = "OpenRoleSelect";
inline constexpr const char* RoleUpgradeOpened = "OpenUpgradeRole";
inline constexpr const char* RunesOpened = "OpenRunes";
inline constexpr const char* CardUpgradeOpened = "OpenUpgradeConfirm";
inline constexpr const char* DeckListOpened = "OpenCardGroupList";
inline constexpr const char* DeckEditorOpened = "OpenCardGroupEdit";
inline constexpr const char* UnlockedCardsOpened = "OpenUnlockCard";
inline constexpr const char* UnlockedCardsClosed = "CloseUnlockCard";
inline constexpr const char* RewardsClosed = "CloseRewardPanel";
inline constexpr const char* CardDetailsOpened = "OpenCardDescribe";
inline constexpr const char* CardDetailsClosed = "CloseCardDescribe";
inline constexpr const char* TooManyHandCards = "CardLimit";
inline constexpr const char* RunOpened = "InGame";
inline constexpr const char* DarknessFell = "DarknessFell";
inline constexpr const char* HandCardPlayed = "PlayHandCard";
inline constexpr const char* EndlessBuffsOpened = "OpenEndlessBuffPanel";
inline constexpr const char* EndlessBuffsClosed = "CloseEndlessBuffPanel";
inline constexpr const char* EndlessSelectOpened = "OpenEndlessSelectPanel";
inline constexpr const char* EndlessRewardsOpened = "OpenEndlessRewardBoxPanel";
inline constexpr const char* GainedBuffsOpened = "OpenQianghuaShuxingPanel";

inline constexpr const char* StallOnBoard = "NormalStore";
inline constexpr const char* DayMainOpened = "OpenDayMainPanel";
inline constexpr const char* DayTasksOpened = "OpenDayPanel";
inline constexpr const char* SevenDaysOpened = "OpenDay7";
inline constexpr const char* SummoningOpened = "OpenChouKa";
inline constexpr const char* SummonedClosed = "CloseChouKaReward";
inline constexpr const char* SoulsOpened = "OpenSoulPanel";
inline constexpr const char* CollectionOpened = "OpenShoujiPanel";
inline constexpr const char* MatchOpened = "OpenPvpWindow";
inline constexpr const char* MatchGuideOpened = "OpenPvpGuideWindow";

}  // namespace duskvale::TutorialCues
