#pragma once
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/MallKinds.h"
#include "game/protocol/records/MallGoodVo.h"
#include "game/protocol/records/PlayerRecords.h"

namespace duskvale {

struct MallChanged {
    static constexpr const char* Name = "RefreshMallData";
};

struct MallPurchased {
    static constexpr const char* Name = "userMallData";
    MallType shop;
    std::vector<UserMallVo> purchases;
};

// What the shops offer.
class MallData : public PlayerStore<MallData> {
  public:
    static constexpr std::shared_ptr<MallData>& ins = Instance;
    OrderedMap<int, MallGoodVo> mallGoods;
    // When the mystery shop changes its goods, in Unix seconds.
    long long refreshTime = 0;

    static void UpdateMallGoods(std::vector<MallGoodVo> goods, int version);
    // What a shop offers to this player. Not kept here: it concerns only the shop's own page.
    static void UpdateUserMall(MallType shop, const std::vector<UserMallVo>& purchases);
    static void UpdateMtime(long long unixSeconds);

    void Members(engine::JsonMembers& json) override;
};

}  // namespace duskvale
