#pragma once
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/MallGoodVo.h"
#include "game/protocol/records/PlayerRecords.h"

namespace duskvale {

struct MallChanged {
    static constexpr const char* Name = "RefreshMallData";
};

struct MallPurchased {
    static constexpr const char* Name = "userMallData";
    std::vector<UserMallVo> purchases;
};

// What the shops offer.
class MallData : public PlayerStore<MallData> {
  public:
    static constexpr std::shared_ptr<MallData>& ins = Instance;
    // The delivery type of the daily free gift, whose content follows the player's shop level.
    static constexpr int FreeGift = 4;

    OrderedMap<int, MallGoodVo> mallGoods;
    // When the mystery shop changes its goods, in Unix seconds.
    long long refreshTime = 0;

    static void UpdateMallGoods(std::vector<MallGoodVo> goods, int version);
    // Not kept here: they concern only the shop that asked.
    static void UpdateUserMall(const std::vector<UserMallVo>& purchases);
    static void UpdateMtime(long long unixSeconds);

    void Members(engine::JsonMembers& json) override;
};

}  // namespace duskvale
