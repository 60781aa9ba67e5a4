#include <gtest/gtest.h>

#include "game/framework/base/TinyMT32Random.h"
#include "game/framework/spare/MersenneRandom.h"

namespace duskvale {
namespace {

TEST(TinyMT32Random, DrawsThePublishedSequence) {
    // The check values that the algorithm's authors publish for this seed and these parameters.
    TinyMT32Random random;
    random.Init(1, 0x8f7011ee, 0xfc78ff1f, 0x3793fdff);
    for (std::uint32_t expected : {2545341989u, 981918433u, 3715302833u, 2387538352u, 3591001365u}) {
        EXPECT_EQ(random.NextUInt(), expected);
    }
}

TEST(TinyMT32Random, ScalesADrawWithinItsRange) {
    TinyMT32Random random(7), raw(7);
    for (int i = 0; i < 1000; ++i) {
        std::uint64_t draw = raw.NextUInt();
        switch (i % 5) {
            case 0:
                EXPECT_EQ(random.Next(), static_cast<std::int32_t>(draw & 0x7FFFFFFF));
                break;
            case 1:
                EXPECT_EQ(random.Next(1000), static_cast<std::int32_t>(draw * 1000 >> 32));
                break;
            case 2:
                EXPECT_EQ(random.Next(-50, 50), static_cast<std::int32_t>(draw * 100 >> 32) - 50);
                break;
            case 3:
                EXPECT_EQ(random.NextDouble() * 0x1p32, static_cast<double>(draw));
                break;
            case 4:
                EXPECT_EQ(random.NextFloat() * 0x1p24f, static_cast<float>(draw >> 8));
                break;
        }
    }
    EXPECT_EQ(random.Next(0), 0);
    EXPECT_EQ(random.Next(5, 5), 5);
    EXPECT_LE(random.Next(-10), 0);
}

TEST(TinyMT32Random, RewindsAndReplays) {
    TinyMT32Random random(1, true);
    EXPECT_EQ(random.count, 1);
    std::vector<std::uint32_t> draws;
    for (int i = 0; i < 10; ++i) draws.push_back(random.NextUInt());
    EXPECT_EQ(random.count, 11);
    random.Recover(4);
    EXPECT_EQ(random.count, 4);
    for (int i = 3; i < 6; ++i) EXPECT_EQ(random.NextUInt(), draws[static_cast<std::size_t>(i)]);
    random.Recover(11);
    std::uint32_t eleventh = random.NextUInt();
    random.Recover(4);
    random.Recover(11);
    EXPECT_EQ(random.NextUInt(), eleventh);
    EXPECT_THROW(random.Recover(0), std::out_of_range);
    TinyMT32Random plain(1), same(1);
    EXPECT_THROW(plain.Recover(3), std::logic_error);
    plain.Recover(plain.count);
    EXPECT_EQ(plain.NextUInt(), same.NextUInt()) << "where it stands already there is nothing to recover";
}

TEST(TinyMT32Random, ShowsItsStateWithoutAStep) {
    TinyMT32Random random(7);
    const std::uint32_t draw = random.NextUInt();
    EXPECT_EQ(random.NextFloat2(), 1 + static_cast<float>(draw >> 9) * 0x1p-23f);
    EXPECT_EQ(random.NextFloat2(), random.NextFloat2());
}

TEST(MT19937Random, DrawsThePublishedSequence) {
    MT19937Random random(5489);
    for (int i = 1; i < 10000; ++i) random.NextUInt();
    EXPECT_EQ(random.NextUInt(), 4123659995u);
    MT19937Random same(4327);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(MTRandom::NextDouble(), same.NextDouble());
}

}  // namespace
}  // namespace duskvale
