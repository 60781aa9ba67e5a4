/*
 * Checks the lottery twice: by statistics on DrawPrize with the shipped prizes, and through the
 * server with a tiny lottery whose outcome is known beforehand. For the second part Begin starts a
 * server in which luck brings only the common prize and every fourth draw the rare one, so that
 * exact numbers can be expected. The clock is held and moved by hand, because free draws and the
 * daily maximum depend on the day.
 */
#include <cmath>

#include "engine/base/Clock.h"
#include "game/protocol/LotteryCfg.h"
#include "server/Lottery.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

// Nobody would notice by playing: the shipped prizes come as often as the help page says.
TEST(LotteryOdds, AreThoseOfTheHelpPage) {
    const auto lottery = engine::FromJson<LotteryCfg>(ReadContent("config.json")["lottery"][0]);
    const std::size_t best = lottery.tiers.size() - 1;
    // Finds the tier by type, id and att, not by the number given. A prize in no tier yields best
    // + 1, for which drawn has one place more than there are tiers.
    const auto tierOf = [&](const RewardItemVo& prize) {
        for (std::size_t tier = 0; tier <= best; ++tier) {
            for (const RewardItemVo& each : lottery.tiers[tier].prizes)
                if (each.type == prize.type && each.id == prize.id && each.att == prize.att) return tier;
        }
        return best + 1;
    };
    constexpr int draws = 100000;
    std::vector<int> drawn(best + 2);
    int unpromised = 0, bestInAll = 0;
    for (int i = 0, count = 0; i < draws; ++i) {
        // Has to be asked before the draw, because DrawPrize moves the count on. With a maxCount
        // of 4 the draw that starts at count 3 is the promised one.
        const bool isPromised = count == lottery.maxCount - 1;
        const std::size_t tier = tierOf(DrawPrize(lottery, count));
        ASSERT_LT(count, lottery.maxCount);
        bestInAll += tier == best;
        if (isPromised) {
            ASSERT_EQ(tier, best);
            // A promised prize says nothing about luck, so it is kept out of the shares by tier
            // and counts only in bestInAll.
            continue;
        }
        ++drawn[tier];
        ++unpromised;
    }
    // Five deviations: a wrong share of the table is seen, chance is not.
    const auto isNear = [](int count, int of, float percent) {
        // The root is the standard deviation of a count with this share. For 50 percent of 100000
        // it is about 158, so up to 790 more or less than 50000 pass. A share of exactly 0 or 100
        // percent would leave no room and fail.
        const double share = percent / 100;
        return std::abs(count - share * of) < 5 * std::sqrt(share * (1 - share) * of);
    };
    const std::vector<float> rates = lottery.GetRate();
    for (std::size_t tier = 0; tier <= best; ++tier)
        EXPECT_TRUE(isNear(drawn[tier], unpromised, rates[tier])) << tier << ": " << drawn[tier];
    EXPECT_TRUE(isNear(bestInAll, draws, lottery.GetBestRate())) << bestInAll;
}

class LotteryTest : public ServerTest {
  protected:
    static constexpr int ticket = 79, common = 3, rare = 7;

    LotteryTest() {
        engine::Clock::Hold(1'700'000'000'000);
        Begin(2);
    }
    // The clock is shared by the whole process, so the next test must find it running again.
    ~LotteryTest() override { engine::Clock::Reset(); }

    // Every fourth prize is promised, and luck alone brings none before.
    void Begin(int freeTimes) {
        Json tables = SmallTables();
        tables["goods"].push_back({{"id", ticket}, {"goodsType", 3}, {"subType", 1}});
        tables["lottery"] = Json::parse(R"([{"id": 1, "maxCount": 4, "tiers": [
            {"weight": 1, "prizes": [{"type": 3, "id": 3, "num": 1}]},
            {"weight": 0, "prizes": [{"type": 7, "id": 7, "num": 1}]}]}])");
        tables["lottery"][0]["freeTimes"] = freeTimes;
        Json rules = SmallRules();
        // Room for two draws of five and one single draw in a day.
        rules["settings"]["lotteryDayMax"] = 11;
        rules["newPlayer"]["goods"] = {{std::to_string(ticket), 6}};
        server.reset();
        StartServer(tables, rules);
        // A second Begin finds the same database. A name of its own gives each setting a new
        // player with 6 tickets and no draws.
        Login("player" + std::to_string(freeTimes));
    }

    static std::string Request(int count, bool isFree) {
        return Json{{"lotteryId", 1}, {"count", count}, {"f", isFree ? 1 : 0}}.dump();
    }
    // How many prizes came.
    std::size_t Draw(int count, bool isFree = false) {
        // A refusal carries no event 10011 and counts as 0 prizes.
        const Json result = Data(Read(Post("lottery", Request(count, isFree))), 10011);
        return result.is_null() ? 0 : result["items"].size();
    }
    int Owned(int goods) {
        // Goods the player does not have are missing in the answer and count as 0.
        return Data(Read(Get("sd/syncData?gameGoodsVersion=0")), 20009)["data"].value(std::to_string(goods), 0);
    }
    Json Draws() { return Data(Read(Get("sd/lottery")), 20027)[0]["userLotteryVo"]; }
};

TEST_F(LotteryTest, ADrawIsPaidAndGivenOnce) {
    // Of five draws the fourth is rare, the others common: 4 and 1, with 1 of 6 tickets left. The
    // count starts anew after the fourth, so the fifth leaves it at 1. The repeated request
    // changes nothing.
    const std::string first = Post("lottery", Request(5, false), "one").body;
    EXPECT_EQ(Post("lottery", Request(5, false), "one").body, first);
    EXPECT_EQ(Owned(ticket), 1);
    EXPECT_EQ(Owned(common), 4);
    EXPECT_EQ(Owned(rare), 1) << "the fourth is promised";
    EXPECT_EQ(Draws()["drawCount"], 1);
    // One ticket is left for five draws: the whole draw is refused, not cut down to one.
    EXPECT_EQ(Draw(5), 0u);
    EXPECT_EQ(Owned(ticket), 1);
    EXPECT_EQ(Owned(common), 4);
}

TEST_F(LotteryTest, FreeDrawsComeBackEachDayAndNeverCostATicket) {
    EXPECT_EQ(Draw(1, true), 1u);
    EXPECT_EQ(Draw(1, true), 1u);
    EXPECT_EQ(Draw(1, true), 0u);
    EXPECT_EQ(Owned(ticket), 6);
    // Two free draws and this paid one make three, so the free draw of the next day is the fourth
    // and brings the rare prize.
    EXPECT_EQ(Draw(1), 1u);
    EXPECT_EQ(Owned(ticket), 5);
    engine::Clock::Advance(24 * 3600 * 1000);
    EXPECT_EQ(Draws()["todayFree"], 0);
    EXPECT_EQ(Draws()["drawCount"], 3) << "what is promised is not forgotten";
    EXPECT_EQ(Draw(1, true), 1u);
    EXPECT_EQ(Owned(rare), 1);
    engine::Clock::Advance(-24 * 3600 * 1000);
    EXPECT_EQ(Draw(1, true), 0u) << "a clock that goes back brings none";
    // Back on the later day its free draw still counts as used, so moving the clock to and fro
    // wins nothing.
    engine::Clock::Advance(24 * 3600 * 1000);
    EXPECT_EQ(Draws()["todayFree"], 1);
}

TEST_F(LotteryTest, FiveFreeDrawsPayForFive) {
    Begin(5);
    // The draw is not marked as free, yet the five free ones are used up before any ticket. The
    // next five cost 5 of 6 tickets, the single one the last.
    EXPECT_EQ(Draw(5), 5u);
    EXPECT_EQ(Owned(ticket), 6);
    EXPECT_EQ(Draw(5), 5u);
    EXPECT_EQ(Owned(ticket), 1);
    EXPECT_EQ(Draw(1), 1u);
    for (const int count : {0, -1, 2, 1000000}) EXPECT_EQ(Draw(count), 0u) << count;
    EXPECT_EQ(Draws()["curCount"], 11);
    // A new day clears the count of 11, and with no ticket left the five free draws pay again.
    engine::Clock::Advance(24 * 3600 * 1000);
    EXPECT_EQ(Draw(5), 5u);
    EXPECT_EQ(Draws()["curCount"], 5);
}

}  // namespace
}  // namespace duskvale::server
