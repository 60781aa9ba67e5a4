#include <gmock/gmock.h>

#include "game/framework/base/OrderedMap.h"

namespace duskvale {
namespace {

TEST(OrderedMap, KeepsTheOrderOfFirstAdding) {
    OrderedMap<int, int> map{{3, 1}, {1, 1}, {2, 1}};
    int& kept = map[1];
    map[3] = 5;
    map.erase(2);
    map[2] = 7;
    const OrderedMap<int, int> copy = map;
    EXPECT_THAT(copy, testing::ElementsAre(testing::Pair(3, 5), testing::Pair(1, 1), testing::Pair(2, 7)));
    kept = 9;
    EXPECT_EQ(*map.Get(1), 9);
    EXPECT_EQ(*copy.Get(1), 1);
    EXPECT_EQ(map.Get(4), nullptr);
}

}  // namespace
}  // namespace duskvale
