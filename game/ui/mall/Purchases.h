#pragma once
#include <string>
#include <vector>

#include "game/protocol/MallKinds.h"
#include "game/protocol/records/MallGoodVo.h"
#include "game/protocol/records/PlayerRecords.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace duskvale {

struct NetEventData;

// An offer of a shop, and what the player has bought of it.
struct MallOffer {
    MallGoodVo good;
    int price = 0;
    int bought = 0;

    bool IsSoldOut() const { return good.limitsType != 0 && bought >= good.limitsNum; }
    // Why nobody can buy it now, or nothing.
    std::string Refusal() const { return IsSoldOut() ? good.SoldOutText() : ""; }
    bool IsFree() const { return price <= 0; }
};

// What all shops have in common.
class Purchases {
  public:
    // Asks the player, where that is due, and then the server.
    static void Buy(int mallGoodsId);
    static void Buy(const MallOffer& offer);
    // The server's answer.
    static void BuyGoodsResult(const NetEventData& event);

    // In the order of the list. Offers that the game does not know, or that hold nothing, are left out.
    static std::vector<MallOffer> Offers(const std::vector<UserMallVo>& list);

    static bool CanPay(const MallGoodVo& good, int price);
    // The icon stays hidden for what is free or would cost money.
    static void ShowPrice(engine::Image& icon, engine::Text& text, const MallGoodVo& good, int price);

    // A free gift may wait in the mystery shop: from the first look on each day until the list shows that it is taken.
    static bool CheckMysteryRedPoint();
    static void SetDailyGift(bool isThere);
};

struct DailyGiftChanged {
    static constexpr const char* Name = "PurchaseDailyGift";
};

}  // namespace duskvale
