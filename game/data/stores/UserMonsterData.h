#pragma once
#include <string>
#include <vector>

#include "game/data/stores/PlayerStore.h"

namespace duskvale {

struct SoulsChanged {
    static constexpr const char* Name = "soulChange";
};

// The monsters that the player has met, and whose souls he has collected.
class UserMonsterData : public PlayerStore<UserMonsterData> {
  public:
    // Collected souls.
    static inline int BossCount = 0;
    static inline int NormalCount = 0;

    // Whether the monster has been met.
    static bool CheckUnlock(int monsterId);
    // 1 when the soul is collected.
    static int GetSoul(int monsterId);

    // Two bits for each id: the soul, and the meeting.
    static void UpdateAll(const std::string& flags, int version);
    // Pairs of monster id and the same two bits. A collected soul stays.
    static void Update(const std::vector<std::vector<int>>& changes, int version);
    // The server says that this soul was collected before. It counts once more until the next recount.
    static void AddSoul(int monsterId);
    static void ResetSoulCount();

    void LoadSuc() override;
    void Members(engine::JsonMembers& json) override;

  private:
    void MakeRoom();

    std::vector<int> _nowSoul;
    std::vector<int> unlockMonster;
};

}  // namespace duskvale
