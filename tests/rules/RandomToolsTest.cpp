/*
 * Checks weighted choice, sampling and the spreading of damage, each for its result and for the
 * number of random draws it takes. The fixture owns a generator with a fixed seed and collects log
 * texts, so both can be compared exactly. The draw counts matter as much as the results: one draw
 * more or less shifts everything a seeded run draws afterwards.
 */
#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {
namespace {

using testing::ElementsAre;

class RandomToolsTest : public testing::Test {
  protected:
    RandomToolsTest() {
        engine::Log::SetReceiver([this](engine::LogKind, const std::string& text, const std::string&) { log += text; });
    }
    // The receiver holds a pointer to this fixture, so it has to go before the fixture does.
    ~RandomToolsTest() override { engine::Log::SetReceiver(nullptr); }

    // The draws that have been made.
    int Draws() const { return random.count - 1; }

    TinyMT32Random random{7, true};
    std::string log;
};

// Keys count up from 0, so a chosen node's key is also its index in the list.
std::vector<IntScoreNode> Weights(std::initializer_list<int> scores) {
    std::vector<IntScoreNode> nodes;
    for (int score : scores) nodes.emplace_back(static_cast<int>(nodes.size()), score);
    return nodes;
}

TEST_F(RandomToolsTest, WeightsDecideAndNothingIsNeverChosen) {
    const auto nodes = Weights({0, 1, 3, -5});
    std::array<int, 4> hits{};
    for (int i = 0; i < 4000; ++i) ++hits[static_cast<std::size_t>(RandomTools::ChoiceByScore(nodes, &random)->key)];
    EXPECT_EQ(Draws(), 4000);
    EXPECT_EQ(hits[0] + hits[3], 0);
    // Weights 1 and 3 share the 4000 choices, so the third node should get 3/4 of them, 3000.
    EXPECT_NEAR(hits[2], 3000, 120);
}

TEST_F(RandomToolsTest, AChoiceWithoutAlternativeDrawsNothing) {
    const auto single = Weights({0});
    // A lone node is taken even with weight 0, while two nodes of weight 0 give nullptr and a log
    // entry.
    EXPECT_EQ(RandomTools::ChoiceByScore(single, &random), &single[0]);
    EXPECT_EQ(RandomTools::ChoiceByScore(Weights({0, 0}), &random), nullptr);
    EXPECT_EQ(log, "权重结果为0");
    EXPECT_EQ(Draws(), 0);
    // A single item is still drawn, unlike a single node.
    EXPECT_EQ(RandomTools::RandomOne(std::vector<int>{5}, &random), 5);
    EXPECT_EQ(Draws(), 1);
}

TEST_F(RandomToolsTest, SamplesAreDifferentItems) {
    const std::vector<int> items = {1, 2, 3, 4, 5};
    EXPECT_EQ(RandomTools::Sampling(items, 9, &random), items);
    EXPECT_EQ(Draws(), 0);
    for (int i = 0; i < 50; ++i) {
        std::vector<int> sample = RandomTools::Sampling(items, 3, &random);
        // adjacent_find sees only neighbours, so equal items must first be brought together.
        std::sort(sample.begin(), sample.end());
        EXPECT_EQ(std::adjacent_find(sample.begin(), sample.end()), sample.end());
        // Seeded runs count on this odd rule: the last item always comes when one is left out.
        EXPECT_THAT(RandomTools::Sampling(items, 4, &random), testing::Contains(5));
    }
    // Of five items, taking 3 costs two draws and taking 4 costs one: as many as are left out.
    EXPECT_EQ(Draws(), 50 * (2 + 1));
}

TEST_F(RandomToolsTest, DamageIsSpreadOverWhatCanTakeIt) {
    struct Case {
        int sum;
        std::vector<int> pools, shares;
    };
    // Shares never exceed their pool, and a negative pool counts as empty. With 8 over {1, 9, 2}
    // the small pools fill up and the middle one takes the remaining 5; with 10 over {5, 2, 0} the
    // last 3 are lost.
    for (const Case& c : {Case{10, {5, 2, 0}, {5, 2, 0}}, Case{3, {5, 5, 5}, {1, 1, 1}}, Case{0, {5}, {0}},
                          Case{-3, {5}, {0}}, Case{7, {-1, 9}, {0, 7}}, Case{8, {1, 9, 2}, {1, 5, 2}}}) {
        EXPECT_EQ(RandomTools::DistributeHurt(c.sum, c.pools, &random), c.shares) << c.sum;
    }
    EXPECT_EQ(Draws(), 0);
    // Two points for three pools: one draw decides who gets none.
    EXPECT_THAT(RandomTools::DistributeHurt(2, {5, 5, 5}, &random), testing::UnorderedElementsAre(0, 1, 1));
    EXPECT_EQ(Draws(), 1);
}

}  // namespace
}  // namespace duskvale
