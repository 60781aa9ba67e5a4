#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/data/goods/GameGoods.h"
#include "game/protocol/records/LotteryRecords.h"

namespace duskvale {

struct LotteryCfg;
struct NetEventData;

enum class ChouKaType { One = 0, Five = 1 };

// The player's draws or what he may draw have changed.
struct LotteryChanged {
    static constexpr const char* Name = "lotteryChange";
};

// The lottery: what the server told of it, and the running draw. The reveal waits for the portal and for the answer,
// whichever comes later; a player in a hurry skips the portal.
class ChouKaManager {
  public:
    static constexpr int lotteryId = 1;

    static inline int lotteryFreeTimes = 0;  // a day
    static inline int maxCount = 0;          // within so many draws, one of the best prizes comes
    static inline std::shared_ptr<UserLotteryVo> userLotteryVo;
    static inline bool resultState = false;  // the running draw is answered
    static inline bool effectState = false;  // its portal is open
    static inline std::vector<GameGoods> resultList;

    static int FreeCount() { return GetFreeLeft(); }
    // The odds in percent, the most common rarity first, and those of the best with the promised prizes.
    static std::vector<float> GetRate();
    static float GetBestRate();
    // Draws left until the promised prize, and its rarity.
    static std::pair<int, int> GetBiChu();
    // Today's draws, and the most a day.
    static std::pair<int, int> GetCurrentCount();
    static std::pair<int, int> BiChuShuoMing() { return {maxCount, bestRarity}; }
    static std::string TypeToImageName(int rarity) { return "icon_xiyoudu_lv" + std::to_string(rarity); }

    static void Start(ChouKaType type);
    static void Skip();
    // The server has not drawn, or its answer is lost.
    static void Fail();
    static void OpenReward();
    static void ClearEffect();

    // The server's answers.
    static void LotteryDataResult(const NetEventData& event);
    static void ChouKaResult(const NetEventData& event);

  private:
    static constexpr int bestRarity = 5;

    static int GetFreeLeft();
    static void PortalOpened();
    static void ShowReward();
};

}  // namespace duskvale
