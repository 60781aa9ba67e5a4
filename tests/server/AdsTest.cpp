#include "engine/base/Clock.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

enum { Diamonds = 1, Settlement = 2, Stamina = 3, Revive = 4 };

class AdsTest : public ServerTest {
  protected:
    AdsTest() {
        engine::Clock::Hold(1'700'000'000'000);
        Json tables = SmallTables();
        tables["goods"].push_back({{"id", 15}, {"goodsType", 1}, {"subType", 2}});
        tables["goods"].push_back({{"id", 1}, {"goodsType", 2}, {"subType", 0}});
        Json rules = SmallRules();
        rules["settings"]["hunhuoFreeCount"] = 2;
        rules["settings"]["hunHuoAdRewardCount"] = 10;
        rules["settings"]["adLimit"] = 3;
        rules["adCards"] = {7};
        rules["newPlayer"]["user"]["diamond"] = 12;
        server.reset();
        StartServer(tables, rules);
        Login();
    }
    ~AdsTest() override { engine::Clock::Reset(); }

    std::vector<Envelope> Claim(int type, const std::string& more = "") {
        return ClaimAgain(type, "n" + std::to_string(++claims), more);
    }
    std::vector<Envelope> ClaimAgain(int type, const std::string& number, const std::string& more = "") {
        return Read(Get("ad/reward?busNo=" + number + "&type=" + std::to_string(type) + more));
    }
    int Owned(int goods) {
        return Data(Read(Get("sd/syncData?gameGoodsVersion=0")), 20009)["data"].value(std::to_string(goods), 0);
    }

    int claims = 0;
};

TEST_F(AdsTest, AViewIsRewardedOnceAndCounted) {
    const auto first = ClaimAgain(Diamonds, "x");
    EXPECT_EQ(Data(first, 30003), Diamonds);
    EXPECT_EQ(Data(first, 20021)["Diamonds_ad"], 12);
    const auto again = ClaimAgain(Diamonds, "x");
    EXPECT_EQ(Data(again, 30003), Diamonds) << "the answer may have been lost";
    EXPECT_EQ(Data(again, 30000), Data(first, 30000)) << "and with it the sight of the goods";
    EXPECT_EQ(Owned(15), 12);
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 20011)["diamondAds"], 1) << "another device must know";
}

TEST_F(AdsTest, ViewsAreLimitedByTheDay) {
    const auto stamina = [this] { return Data(Claim(Stamina), 20011); };
    stamina();
    EXPECT_EQ(stamina()["adUseTimes"], 2);
    EXPECT_TRUE(stamina().is_null()) << "refused";
    engine::Clock::Advance(24 * 3600 * 1000);
    const Json next = stamina();
    EXPECT_EQ(next["adUseTimes"], 1);
    EXPECT_EQ(next["now"], 20 + 2 * 10 + 10);
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 20011), next) << "the answer may have been lost";
}

TEST_F(AdsTest, ASettledRunHasOneMoreReward) {
    const Json first = StartRun(), second = StartRun();
    const auto claim = [this](const Json& start) {
        return Data(Claim(Settlement, "&gameId=" + std::to_string(start["id"].get<int>())), 30000);
    };
    EXPECT_TRUE(claim(first).is_null()) << "it still runs";
    for (const Json& start : {first, second}) Send("gameOver", Report(start, 1, 2));
    const int before = Owned(2);
    EXPECT_EQ(claim(second)[0]["isEx"], 1);
    EXPECT_TRUE(claim(second).is_null());
    EXPECT_FALSE(claim(first).is_null()) << "the claim of another device comes late";
    EXPECT_TRUE(claim(first).is_null());
    EXPECT_EQ(Owned(2), before + 2 * 7);
}

TEST_F(AdsTest, WhatLiesInTheRunIsOnlyConfirmed) {
    EXPECT_EQ(Data(Claim(Revive), 30003), Revive);
    EXPECT_TRUE(Data(Read(Get("ad/reward?type=1")), 30003).is_null()) << "without a view";
}

}  // namespace
}  // namespace duskvale::server
