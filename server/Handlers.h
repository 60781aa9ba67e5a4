#pragma once

// Every request that this server answers: one function a request, one file a family in server/handlers.
// The table in Routes.cpp gives them their paths.
namespace duskvale::server {

struct Call;

// Login.cpp
void LoginAccount(Call& call);
void LoginZone(Call& call);

// Sync.cpp
void SyncData(Call& call);
void StaminaState(Call& call);
void LotteryState(Call& call);

// Profile.cpp
void ChangeNickname(Call& call);
void GuideState(Call& call);
void GuideStep(Call& call);

// Runs.cpp
void GameStart(Call& call);
void GameOver(Call& call);
void RefreshStore(Call& call);

// Collection.cpp
void AchievementComplete(Call& call);
void SoulCollected(Call& call);
void FragmentFound(Call& call);

// Progress.cpp
void NodeReward(Call& call);
void UnlockRole(Call& call);
void RoleUpgrade(Call& call);

// Cards.cpp
void CardUpgrade(Call& call);
void EditCardSet(Call& call);
void ChangeCardSet(Call& call);

}  // namespace duskvale::server
