/*
 * Buys from the shops of a running server and checks what is paid, what arrives and how often.
 * Open builds five small offers that differ in price, limit and delivery, and starts a server on
 * the same database, so that tests can restart it or take an offer away. Buy tells whether a
 * purchase went through, Owned what the player has afterwards, and TakeLetters collects what comes
 * by mail. The clock is held, since limits, stock and daily letters depend on it.
 */
#include "engine/base/Clock.h"
#include "server/store/Sql.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

enum { Cards = 2, Diamonds = 15, Money = 1000 };
// The two shops, as mallType of an offer and of a request.
enum { Packages = 1, Mystery = 2 };
// Ids of the offers. They are not the places in mallConfig, which start at 0.
enum { Gift = 1, Dust = 2, Pack = 5, Monthly = 6, Dear = 7 };

class MallTest : public ServerTest {
  protected:
    static constexpr std::int64_t hour = 3600000, day = 24 * hour;

    MallTest() {
        engine::Clock::Hold(1'700'000'000'000);
        Open();
        Login();
    }
    ~MallTest() override { engine::Clock::Reset(); }

    void Open(bool isSoldMonthly = true) {
        Json tables = SmallTables();
        tables["goods"].push_back({{"id", Diamonds}, {"goodsType", 1}, {"subType", 2}});
        tables["goods"].push_back({{"id", Money}, {"goodsType", 1}, {"subType", 3}});
        // Level 1 needs 10 paid cards to rise and gives a present of 1 card, level 2 needs 50 and
        // gives 2.
        tables["mallLv"] = {{{"lv", 1}, {"exp", 10}, {"rewards", {{{"type", 1}, {"id", Cards}, {"num", 1}}}}},
                            {{"lv", 2}, {"exp", 50}, {"rewards", {{{"type", 1}, {"id", Cards}, {"num", 2}}}}}};
        const auto offer = [](int id, int shop, int limit, int times, int price, int paidWith, int delivery) {
            return Json{
                {"id", id},           {"mallType", shop},         {"limitsType", limit},
                {"limitsNum", times}, {"price", price},           {"promotion", -1},
                {"goodId", paidWith}, {"deliveryType", delivery}, {"items", {{{"type", 3}, {"id", 3}, {"num", 5}}}}};
        };
        // Two offers stand in the Mystery shop, as many as its places, so both are in stock
        // whenever it is filled. Delivery 2 spreads a purchase over daily letters.
        tables["mallConfig"] = {offer(Gift, Mystery, 1, 1, 0, Cards, 4), offer(Dust, Mystery, 1, 2, 4, Cards, 1),
                                offer(Pack, Packages, 2, 1, 6, Money, 1), offer(Monthly, Packages, 3, 1, 30, Money, 2),
                                offer(Dear, Packages, 0, 0, 500, Cards, 1)};
        // Place 3 is Monthly, so the order of the list above must stay as it is.
        if (!isSoldMonthly) tables["mallConfig"].erase(3);
        Json rules = SmallRules();
        // The former share of 4 differs from the 5 of the offers, which lets a test see from the
        // sum which of them was given.
        rules["mall"] = {{"places", 2}, {"hours", 8}, {"formerShare", {{{"type", 3}, {"id", 3}, {"num", 4}}}}};
        rules["settings"]["mallMaxLevel"] = 2;
        rules["settings"]["mallRefreshCost"] = 3;
        rules["settings"]["mallRefreshCostGoodId"] = Cards;
        rules["newPlayer"]["user"]["mallLv"] = 1;
        rules["newPlayer"]["goods"] = {{std::to_string(Cards), 40}};
        // The old server has to let go of players.db before the new one opens it.
        server.reset();
        StartServer(tables, rules);
    }

    int Owned(int goods) {
        return Data(Read(Get("sd/syncData?gameGoodsVersion=0")), 20009)["data"].value(std::to_string(goods), 0);
    }
    std::vector<Envelope> Look(int shop, int version = 0) {
        return Read(Get("sd/mallData?version=" + std::to_string(version) + "&mallType=" + std::to_string(shop)));
    }
    // Whether the server sells it.
    bool Buy(int offer) {
        // The answer holds several envelopes, and 10009 is the one with the verdict. Without it
        // the offer counts as not sold.
        for (const Envelope& envelope : Send("buyGoods", offer)) {
            if (envelope.event == 10009) return envelope.code == 0;
        }
        return false;
    }
    void TakeLetters() {
        // Letters already emptied are sent along too, which brings nothing a second time.
        std::vector<int> letters;
        for (const Json& letter : Data(Read(Get("mail/list")), 20028)) letters.push_back(letter["id"]);
        Send("mail/reward", letters);
    }
};

TEST_F(MallTest, APurchaseIsPaidAndBookedOnce) {
    // The repeated request costs nothing more: 40 - 4 = 36 cards, and 5 goods instead of 10. The
    // stored answer can also be fetched by its id, while an unknown id gives a single envelope
    // with event 0.
    const std::string first = Post("buyGoods", std::to_string(Dust), "one").body;
    EXPECT_EQ(Post("buyGoods", std::to_string(Dust), "one").body, first);
    EXPECT_EQ(Get("sd/answer", "one").body, first);
    EXPECT_EQ(Codes(Read(Get("sd/answer", "another"))), std::vector<int>{0});
    EXPECT_EQ(Owned(Cards), 36);
    EXPECT_EQ(Owned(3), 5);
    // The price of 500 is beyond the 36 cards left, and a refusal must not touch them.
    EXPECT_FALSE(Buy(Dear));
    EXPECT_EQ(Owned(Cards), 36);
    EXPECT_FALSE(Buy(12345));
}

TEST_F(MallTest, LimitsCountWithinTheirPeriod) {
    // Each wait is added to the ones before, and the purchase follows it. The second Pack is tried
    // after 8 hours and the third 7 days later.
    const struct {
        int offer;
        std::int64_t wait;
        bool isSold;
    } purchases[] = {{Dust, 0, true},
                     {Dust, 0, true},
                     {Dust, 0, false},
                     {Dust, 8 * hour, true},
                     {Gift, 0, true},
                     {Gift, hour, false},
                     {Gift, day, true},
                     {Pack, 0, true},
                     {Pack, 8 * hour, false},
                     {Pack, 7 * day, true},
                     // A clock that goes forward and back.
                     {Gift, 0, true},
                     {Gift, day, true},
                     {Gift, -day, false},
                     {Gift, day, false}};
    for (const auto& purchase : purchases) {
        SCOPED_TRACE(&purchase - purchases);
        engine::Clock::Advance(purchase.wait);
        EXPECT_EQ(Buy(purchase.offer), purchase.isSold);
    }
}

TEST_F(MallTest, ARefusalThatGotLostIsNotTheLastWord) {
    // Uses up the one gift of the day, so that the next request is refused.
    Buy(Gift);
    const auto ask = [this] { return Post("buyGoods", std::to_string(Gift), "one").body; };
    const std::string refusal = ask();
    EXPECT_EQ(ask(), refusal);
    engine::Clock::Advance(day);
    // Unlike a purchase, a refusal is not final: the same id is judged anew once the gift is to be
    // had again.
    EXPECT_NE(ask(), refusal);
}

TEST_F(MallTest, AFeeBringsNewStockButNoSecondGift) {
    Buy(Gift), Buy(Dust), Buy(Dust);
    const auto fresh = Send("refreshMall", 0);
    // Place 0 is the gift, which stays bought. Place 1 is Dust, which can be bought twice again.
    EXPECT_EQ(Data(fresh, 30011)[0]["bought"], 1);
    EXPECT_EQ(Data(fresh, 30011)[1]["bought"], 0);
    // 40 cards, 1 from the gift, 4 for each Dust and 3 for the new stock leave 30.
    EXPECT_EQ(Owned(Cards), 40 + 1 - 4 - 4 - 3);
    // The time of the next stock is in seconds, while the clock counts in milliseconds. It lies
    // ahead, by at most the 8 hours of the rules.
    EXPECT_GT(Data(fresh, 30012), 1'700'000'000);
    EXPECT_LE(Data(fresh, 30012), 1'700'000'000 + 8 * 3600);
}

TEST_F(MallTest, WhatIsPaidRaisesTheShopsLevelAndItsGift) {
    const int version = Data(Look(Mystery), 30010)["version"];
    EXPECT_TRUE(Data(Look(Mystery, version), 30010).is_null()) << "the game has the offers already";
    // Dust is sold twice per stock, so the third needs the refresh. Three times 4 is 12: 10 lift
    // the shop to level 2 and 2 remain. The fee of 3 does not count, or 5 would remain.
    Buy(Dust), Buy(Dust), Send("refreshMall", 0), Buy(Dust);
    EXPECT_FALSE(Data(Look(Mystery, version), 30010).is_null());
    // At level 2 the gift is 2 cards instead of 1.
    const auto gift = Send("buyGoods", Gift);
    EXPECT_EQ(Data(gift, 30000)[0]["num"], 2);
    const Json user = Data(Read(Get("sd/syncData?userInfoVersion=0")), 200010)["data"];
    EXPECT_EQ(user["mallLv"], 2);
    EXPECT_EQ(user["mallExp"], 2);
    EXPECT_EQ(user["needExp"], 50);
}

TEST_F(MallTest, WhatWouldCostMoneyIsAPresent) {
    EXPECT_TRUE(Buy(Pack));
    // The offer is priced in Money, which the player does not have. It is handed over all the
    // same, costs no cards and does not raise the shop's level.
    EXPECT_EQ(Owned(Cards), 40);
    EXPECT_EQ(Data(Read(Get("sd/syncData?userInfoVersion=0")), 200010)["data"].value("mallExp", 0), 0);
}

TEST_F(MallTest, ADailyOfferSendsALetterForEachOfThirtyDays) {
    EXPECT_EQ(Data(Send("buyGoods", Monthly), 20028).size(), 1u) << "the game learns of the first letter at once";
    EXPECT_EQ(Owned(3), 0) << "only the letter brings it";
    // The days add up: 3, then 23, then 30. The first thirty letters end on day 29, and the
    // purchase on day 23 waits behind them, so day 30 brings the 31st. After both are through it
    // stays at 60, until a new purchase brings the 61st.
    const struct {
        const char* when;
        int daysLater;
        bool buysAgain;
        int shares;  // that have come by then
    } moments[] = {{"on the first day", 0, false, 1},
                   {"again on the same day", 0, false, 1},
                   {"after three days without a look", 3, false, 4},
                   {"bought again before the end, still one a day", 20, true, 24},
                   {"on the thirty-first day", 7, false, 31},
                   {"far later", 90, false, 60},
                   {"and no more", 90, false, 60},
                   {"bought anew", 0, true, 61}};
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.when);
        engine::Clock::Advance(moment.daysLater * day);
        // A restart before each look shows that the purchase and its letters are kept in the
        // database.
        Open();
        Login();
        if (moment.buysAgain) {
            EXPECT_TRUE(Buy(Monthly));
        }
        // Days without a look are made up for: on day 3 the letters of three days are taken
        // together.
        TakeLetters();
        EXPECT_EQ(Owned(3), 5 * moment.shares);
    }
}

TEST_F(MallTest, WhoHasBoughtADailyOfferGetsItAlsoWhenTheOfferIsGone) {
    EXPECT_TRUE(Buy(Monthly));
    engine::Clock::Advance(2 * day);
    // The share is stored with the purchase, so days 0 to 2 bring 3 times 5 although nothing of
    // the offer is left in the tables.
    Open(false);
    Login();
    TakeLetters();
    EXPECT_EQ(Owned(3), 3 * 5);

    // Purchases did not always say what they bring.
    server.reset();
    // Takes the stored share of offer 6, Monthly, out of the database. This is done while no
    // server runs, so that the next one reads the changed block.
    Database((folder / "players.db").string())
        .Run("UPDATE blocks SET data = json_remove(data, '$.\"6\".share') WHERE name = 'purchases'");
    engine::Clock::Advance(day);
    Open(false);
    Login();
    TakeLetters();
    // Neither the purchase nor the tables say what is due, so the former share of 4 is given for
    // this day.
    EXPECT_EQ(Owned(3), 3 * 5 + 4);
    engine::Clock::Advance(day);
    Open();
    Login();
    TakeLetters();
    // With the offer on sale again, its own 5 are given for the next day.
    EXPECT_EQ(Owned(3), 4 * 5 + 4);
}

TEST_F(MallTest, DailyLettersComeAlsoAfterTheCalendarWasAhead) {
    // Counts the shares received so far, at 5 goods each.
    const auto taken = [this] {
        TakeLetters();
        return Owned(3) / 5;
    };
    engine::Clock::Advance(400 * day);
    EXPECT_TRUE(Buy(Monthly));
    EXPECT_EQ(taken(), 1);
    // The purchase now lies 400 days in the future. The letters must go on from the present day,
    // one for each day: a second look brings none, the next day does.
    engine::Clock::Advance(-400 * day);
    EXPECT_EQ(taken(), 2);
    EXPECT_EQ(taken(), 2);
    engine::Clock::Advance(day);
    EXPECT_EQ(taken(), 3);
}

}  // namespace
}  // namespace duskvale::server
