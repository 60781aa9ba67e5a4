#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

// A player with enough cards for a choice, and prices for a step of everything.
class ProgressTest : public ServerTest {
  protected:
    ProgressTest() {
        Json tables = SmallTables(), rules = SmallRules();
        tables["role"][0]["fuWenSlotCount"] = {1, 1, 2};
        tables["roleUpgrade"] = {{"1", {{{"3", 5}}, {{"3", 20}, {"2", 4}}}}};
        tables["cardUpgrade"] = {{"1", {{{"2", 1}}, {{"2", 6}}, {{"2", 6}}}}, {"10", {{{"2", 3}}}}};
        tables["card"] = Json::array();
        for (int id = 1; id <= 10; ++id) {
            tables["card"].push_back({{"id", id}, {"maxLv", 5}});
            if (id < 10) rules["newPlayer"]["cards"][std::to_string(id)] = 1;
        }
        rules["newPlayer"]["goods"] = {{"2", 10}, {"3", 12}, {"7", 12}};
        rules["newPlayer"]["roles"]["1"]["exp"] = 10;
        rules["settings"]["cardSetMaxCount"] = 2;
        rules["settings"]["storeRefreshBaseCost"] = 2;
        server.reset();
        std::filesystem::remove(folder / "players.db");
        StartServer(tables, rules);
        Login();
    }

    std::vector<Envelope> SaveDeck(int id, const Json& cards, const std::string& name = "远行") {
        return Send("cardset", {{"id", id}, {"setName", name}, {"cardId", cards}, {"isShow", 0}, {"isUsing", 1}});
    }
    const Json nine = {9, 8, 7, 6, 5, 4, 3, 2, 1};
};

TEST_F(ProgressTest, ARoleUsesItsOwnExperienceFirst) {
    const auto up = Send("roleUpgrade", 1);
    EXPECT_EQ(Codes(up), (std::vector<int>{20040, 20015, 20021, 30001}));
    EXPECT_EQ(Data(up, 20040)["data"], (Json{{"2", 6}, {"3", 2}}));
    EXPECT_EQ(Data(up, 20015)["data"][0], (Json{{"roleId", 1}, {"lv", 3}, {"exp", 0}, {"ss", 2}}));
    EXPECT_NE(Send("roleUpgrade", 1)[0].code, 0) << "there is no fourth level";
    EXPECT_NE(Send("roleUpgrade", 2)[0].code, 0) << "not owned";
}

TEST_F(ProgressTest, ACardIsMadeAndRaisedForItsPrice) {
    const auto made = Send("cardUpgrade", {10, 0});
    EXPECT_EQ(Codes(made), (std::vector<int>{20017, 20040, 20021, 10001}));
    EXPECT_EQ(Data(made, 20017)["data"], Json::parse("[[10, 1]]"));
    EXPECT_NE(Send("cardUpgrade", {10, 0})[0].code, 0) << "a second tap pays nothing";
    EXPECT_EQ(Data(Send("cardUpgrade", {1, 1}), 20040)["data"], (Json{{"2", 1}}));
    EXPECT_EQ(Send("cardUpgrade", {1, 2})[0].code, 500) << "too expensive";
    EXPECT_NE(Send("cardUpgrade", {7})[0].code, 0);
}

TEST_F(ProgressTest, ARoleAndAStoresNewOffersArePaid) {
    const struct {
        const char* path;
        int body;
        Json left;  // null where nothing is paid
    } wishes[] = {{"refreshStore", 1, {{"2", 8}}},
                  {"refreshStore", 2, {{"2", 4}}},
                  {"refreshStore", 3, nullptr},  // too expensive by now
                  {"unlockRole", 2, {{"7", 2}}},
                  {"unlockRole", 2, nullptr}};  // he is there already
    for (const auto& wish : wishes) {
        SCOPED_TRACE(&wish - wishes);
        EXPECT_EQ(Data(Send(wish.path, wish.body), 20040)["data"], wish.left);
    }
}

TEST_F(ProgressTest, AStoreWithoutAPriceHasNoNewOffers) {
    Json rules = SmallRules();
    rules["settings"]["storeRefreshBaseCost"] = -1;
    server.reset();
    StartServer(SmallTables(), rules);
    Login();
    const auto refused = Send("refreshStore", 1);
    EXPECT_EQ(Codes(refused), std::vector<int>{10008});
    EXPECT_EQ(refused[0].code, 704);
}

TEST_F(ProgressTest, ADeckIsSavedTakenIntoUseAndPlayed) {
    const auto saved = SaveDeck(-1, nine);
    EXPECT_EQ(Data(saved, 20024)["data"][0],
              (Json{{"id", 2}, {"isShow", 1}, {"isUsing", 0}, {"setName", "远行"}, {"cardId", nine}}));
    const auto used = Send("changeCardSet", 2);
    EXPECT_EQ(Codes(used), (std::vector<int>{20024, 20026}));
    EXPECT_EQ(Data(used, 20024)["data"].size(), 2u);
    EXPECT_EQ(Codes(Send("changeCardSet", 2)), std::vector<int>{20026});
    const Json start =
        Data(Send("gameStart", {{"gameMode", 1}, {"chapter", 1}, {"nodeNo", 1}, {"roleId", 1}, {"cardSet", 2}}), 30002);
    EXPECT_EQ(start["cardIds"], nine);
}

TEST_F(ProgressTest, ADeckMustBeWhole) {
    const struct {
        int id;
        Json cards;
        const char* name;
    } wrong[] = {{-1, {1, 2, 3}, "短"},
                 {-1, {1, 1, 2, 3, 4, 5, 6, 7, 8}, "重复"},
                 {-1, {10, 2, 3, 4, 5, 6, 7, 8, 9}, "没有"},
                 {-1, nine, ""},
                 {-1, nine, "五个字太长"},
                 {7, nine, "没有"}};
    for (const auto& deck : wrong) EXPECT_NE(SaveDeck(deck.id, deck.cards, deck.name)[0].code, 0) << deck.name;
    EXPECT_EQ(SaveDeck(-1, nine)[0].code, 0);
    EXPECT_NE(SaveDeck(-1, nine)[0].code, 0) << "there is room for two";
    EXPECT_NE(Send("changeCardSet", 9)[0].code, 0);
}

TEST_F(ProgressTest, AMilestoneOfTheCollectionPaysOnce) {
    Json tables = SmallTables();
    const Json reward = {{"type", 1}, {"id", 2}, {"num", 30}};
    tables["shouji"] = {{{"id", 1}, {"type", 3}, {"num", 1}, {"reward", reward}},
                        {{"id", 2}, {"type", 3}, {"num", 2}, {"reward", reward}},
                        {{"id", 3}, {"type", 2}, {"num", 1}, {"reward", reward}}};
    server.reset();
    StartServer(tables, SmallRules());
    Login();
    Send("achieveComplete", 84);
    EXPECT_NE(Send("collectReward", {1, 2})[0].code, 0) << "the second is not reached, so neither is paid";
    EXPECT_NE(Send("collectReward", {3})[0].code, 0) << "achievements are no souls";

    const auto taken = Send("collectReward", {1, 1});
    EXPECT_EQ(Codes(taken), (std::vector<int>{20040, 20008, 30000}));
    EXPECT_EQ(Data(taken, 20040)["data"], (Json{{"2", 40}}));
    EXPECT_EQ(Data(taken, 20008)["data"], (Json{1}));
    EXPECT_EQ(Data(taken, 30000), (Json{reward}));
    const auto again = Send("collectReward", {1});
    EXPECT_EQ(Codes(again), (std::vector<int>{20008})) << "told again, not paid again";
}

}  // namespace
}  // namespace duskvale::server
