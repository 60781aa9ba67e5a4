#pragma once

// How the shops' offers differ.
namespace duskvale {

enum class MallType { None = 0, LiBao = 1, ShenMi = 2, HuanShi = 3, ZhaoHuan = 4 };

// The period within which an offer may be bought so many times.
enum class LimitsType { None = 0, Day = 1, Week = 2, Month = 3, Total = 4 };

enum class DeliveryType {
    AtOnce = 1,
    // A share on each of 30 days.
    Daily = 2,
    // Opens the better row of the supply pass as well.
    SupplyPass = 3,
    // What the offer holds follows the player's shop level.
    FreeGift = 4,
};

}  // namespace duskvale
