#include <gtest/gtest.h>

#include "game/data/stores/MallData.h"
#include "game/framework/base/Session.h"
#include "game/ui/mall/Purchases.h"

using namespace duskvale;

// A shelf shows what each offer holds.
TEST(Mall, LeavesOutOffersThatHoldNothing) {
    MallData::Instance = std::make_shared<MallData>();
    MallData::Instance->mallGoods[1].items.resize(1);
    MallData::Instance->mallGoods[2] = {};
    const auto offers = Purchases::Offers({{1, 0, 5}, {2, 0, 5}, {3, 0, 5}});
    ASSERT_EQ(offers.size(), 1u);
    EXPECT_EQ(offers[0].good.items.size(), 1u);
    Session::EndPlayer();
}
