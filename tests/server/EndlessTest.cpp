#include "engine/base/Clock.h"
#include "game/framework/time/TimeUtil.h"
#include "server/Calendar.h"
#include "server/store/Sql.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

// The small world with endless floors: two in the first chapter, one in the second.
class EndlessTest : public ServerTest {
  protected:
    EndlessTest() {
        const Json floor = Json::parse(R"({"starConfig": [10, 20, 30], "superMonsterStep": 10, "rewards": [
            [{"type": 1, "id": 2, "num": 5}], [{"type": 1, "id": 2, "num": 7}], [{"type": 3, "id": 3, "num": 1}]]})");
        tables["chapterCfg"][0]["endless"] = {floor, floor};
        tables["chapterCfg"][1]["endless"] = Json::array({floor});
        rules["staminaMax"] = 500;
        rules["settings"]["endlessCost"] = 8;
        rules["run"]["maxEndlessSteps"] = 200;
        rules["run"]["firstFloorNode"] = 1;
        StartServer(tables, rules);
        Login();
    }

    Json tables = SmallTables(), rules = SmallRules();

    void WinChapter() {
        Send("gameOver", Report(StartRun(1), 1, 2));
        Send("gameOver", Report(StartRun(2), 1, 1));
    }
    Json Begin(int chapter, int floor) {
        const Json request = {{"gameMode", 2}, {"chapter", chapter}, {"nodeNo", floor}, {"roleId", 1}, {"cardSet", 1}};
        return Data(Send("gameStart", request), 30002);
    }
    std::vector<Envelope> End(const Json& start, int steps, const Json& loot = Json::array()) {
        Json report = Report(start, 1, 1);
        report["stepCount"] = steps;
        report["exp"] = 0;
        report["gameData"] = Tools::EncodeStringData({{"mr", loot.dump()}, {"mmk", "1"}}, true);
        return Send("gameOver", report);
    }
};

TEST_F(EndlessTest, FloorsOpenWithTheChapterAndTheStarsBefore) {
    EXPECT_EQ(Begin(1, 1), nullptr) << "no boss is beaten";
    Send("gameOver", Report(StartRun(1), 1, 2));
    End(Begin(1, 1), 10);
    EXPECT_EQ(Begin(1, 2), nullptr) << "the chapter is not won";
    Send("gameOver", Report(StartRun(2), 1, 1));
    End(Begin(1, 2), 10);
    EXPECT_EQ(Begin(1, 3), nullptr) << "there is none";
    EXPECT_EQ(Begin(2, 1), nullptr) << "its chapter is not won";
    Send("gameOver",
         Report(Data(Send("gameStart", {{"gameMode", 1}, {"chapter", 2}, {"nodeNo", 1}, {"roleId", 1}, {"cardSet", 1}}),
                     30002),
                1, 1));
    EXPECT_NE(Begin(2, 1), nullptr);
}

TEST_F(EndlessTest, StarsPayAndTheBestRunIsKept) {
    WinChapter();
    const auto goods = [this] { return Data(Read(Get("sd/syncData")), 20009)["data"].value("2", 0); };
    const int before = goods();
    const auto over = End(Begin(1, 1), 25);
    EXPECT_EQ(goods(), before + 5 + 7);
    EXPECT_EQ(Data(over, 30004)["reward"].size(), 2u);
    const Json best = Data(over, 20019)["data"][0];
    EXPECT_EQ(best["sp"], Json::parse("[25]"));
    EXPECT_EQ(best["sa"], Json::parse("[2]"));
    EXPECT_EQ(best["el"], 2) << "a star opens the next floor";
    EXPECT_EQ(Data(End(Begin(1, 1), 12), 20019), nullptr) << "worse than before";
    EXPECT_EQ(Data(End(Begin(1, 1), 1000000), 20019)["data"][0]["sp"], Json::parse("[200]"));
}

TEST_F(EndlessTest, LootIsWhatMastersCanCarry) {
    WinChapter();
    const auto rewards = [this](const Json& loot) { return Data(End(Begin(1, 1), 9 + 1, loot), 30004)["reward"]; };
    const Json star = {{"type", 1}, {"id", 2}, {"num", 5}};
    const auto cards = [](int count) { return Json{{"type", 1}, {"id", 2}, {"num", count}}; };
    const auto list = [](std::vector<Json> items) { return Json(std::move(items)); };
    EXPECT_EQ(rewards(list({cards(3)})), list({star, cards(3)}));
    EXPECT_EQ(rewards(list({cards(5000), cards(1)})), list({star, cards(8)})) << "one master has come in ten steps";
    const Json rune = {{"type", 7}, {"id", 7}, {"num", 1}}, unknown = {{"type", 1}, {"id", 99}, {"num", 1}};
    EXPECT_EQ(rewards(list({rune, unknown, cards(-4)})), list({star}));
}

// Two prizes: for the first place, and for the second and third. One rival has done 20 steps.
class EndlessWeekTest : public EndlessTest {
  protected:
    static constexpr std::int64_t day = 86'400'000, week = 7 * day;
    // Its noon, wherever the tests run: days begin at the players' midnight.
    const std::int64_t monday = TimeUtil::LocalTimeToUtcLong({2023, 11, 13, 12});

    EndlessWeekTest() {
        engine::Clock::Hold(1'700'000'000'000);
        tables["rivals"] = Json::parse(R"([{"id": 1, "nickName": "r", "results": {"steps": {"1": [15], "2": [5]}}}])");
        rules["endlessWeek"] = Json::parse(R"([
            {"lastPlace": 1, "title": "first", "goods": [{"type": 1, "id": 2, "num": 9}]},
            {"lastPlace": 3, "title": "third", "goods": [{"type": 1, "id": 2, "num": 4}]}])");
        server.reset();
        StartServer(tables, rules);
    }
    ~EndlessWeekTest() override { engine::Clock::Reset(); }

    void Run(const std::string& user, int steps) {
        Login(user);
        Send("gameOver", Report(StartRun(1), 1, 2));
        End(Begin(1, 1), steps);
    }
    std::string Letters(const std::string& user) {
        Login(user);
        std::string titles;
        for (const Json& mail : Data(Read(Get("mail/list")), 20028)) titles += mail["title"].get<std::string>() + " ";
        return titles;
    }
};

TEST_F(EndlessWeekTest, BringsALetterForThePlaceAtItsEnd) {
    Run("ann", 25);
    Run("bob", 15);
    Run("cid", 10);
    Run("dan", 5);
    EXPECT_EQ(Letters("ann"), "") << "the week goes on";
    engine::Clock::Advance(week);
    Run("bob", 90);
    EXPECT_EQ(Letters("ann"), "first ") << "what comes after the week changes nothing";
    EXPECT_EQ(Letters("bob"), "third ");
    EXPECT_EQ(Letters("cid"), "") << "the fourth";
    EXPECT_EQ(Letters("eve"), "") << "has not played";

    Login("ann");
    const int id = Data(Read(Get("mail/list")), 20028)[0]["id"];
    EXPECT_EQ(Data(Send("mail/reward", {id}), 30000)[0]["num"], 9);
    EXPECT_EQ(Data(Send("mail/reward", {id}), 30000), nullptr);
    Send("mail/del", {id});
    engine::Clock::Advance(-week);
    EXPECT_EQ(Letters("ann"), "");
    engine::Clock::Advance(2 * week);
    EXPECT_EQ(Letters("ann"), "") << "she has not played since";
    EXPECT_EQ(Letters("bob"), "third first ");
}

TEST_F(EndlessWeekTest, WhatACalendarThatWasAheadHasGivenIsStillToBeWon) {
    Run("ann", 5);
    Run("bob", 15);
    engine::Clock::Advance(week);
    EXPECT_EQ(Letters("ann"), "third ");
    EXPECT_EQ(Letters("bob"), "third ");
    const int id = Data(Read(Get("mail/list")), 20028)[0]["id"];
    Send("mail/reward", {id});
    engine::Clock::Advance(-week);
    EXPECT_EQ(Letters("ann"), "");
    EXPECT_EQ(Letters("bob"), "third ") << "he has taken it";
    Run("ann", 90);
    engine::Clock::Advance(week);
    EXPECT_EQ(Letters("ann"), "first ");
    EXPECT_EQ(Letters("bob"), "third ");
}

// Of the players on the endless board, the best first.
TEST_F(EndlessWeekTest, ScoresBeginAnewEachWeek) {
    const auto board = [this] {
        std::vector<int> scores;
        const Json page = {{"rankType", 3}, {"start", 0}, {"end", 9}, {"self", 0}};
        const Json pages = Data(Send("sd/rank", Json::array({page})), 10006);
        for (const Json& entry : pages[0]["list"]) scores.push_back(entry["score"]);
        return scores;
    };
    using Scores = std::vector<int>;
    engine::Clock::Hold(monday);
    WinChapter();
    End(Begin(1, 1), 25);
    End(Begin(1, 1), 12);
    EXPECT_EQ(board(), (Scores{25, 15})) << "the rival walks one floor a day";
    End(Begin(1, 2), 4);
    engine::Clock::Advance(6 * day);
    EXPECT_EQ(board(), (Scores{29, 20}));
    engine::Clock::Advance(day);
    EXPECT_EQ(board(), Scores{15});
    End(Begin(1, 1), 3);
    server.reset();
    StartServer(tables, rules);
    Login();
    EXPECT_EQ(board(), (Scores{15, 3}));
}

TEST_F(EndlessWeekTest, NobodyFallsWhenTheRunningWeekComesFromAnOlderFile) {
    const int ann = Login("ann")["userId"];
    server.reset();
    Database((folder / "players.db").string())
        .Run("INSERT INTO endless_weeks VALUES (?, ?, 30)", ann, WeekOf(engine::Clock::UnixMs()));
    StartServer(tables, rules);
    Run("ann", 5);
    engine::Clock::Advance(week);
    EXPECT_EQ(Letters("ann"), "first ");
}

TEST_F(EndlessWeekTest, EachDayBringsPrizesOnce) {
    rules["strengthDay"] = Json::parse(R"([{"lastPlace": 1, "title": "strong"}])");
    rules["endlessDay"] = Json::parse(R"([{"lastPlace": 1, "title": "far"}, {"lastPlace": 2, "title": "near"}])");
    rules["newPlayer"]["cards"]["1"] = 2;
    server.reset();
    StartServer(tables, rules);
    engine::Clock::Hold(monday);
    for (const char* user : {"bob", "cid"}) {
        Run(user, user[0] == 'b' ? 25 : 29);
        Read(Post("nickname", "1_2"));
    }
    EXPECT_EQ(Letters("bob"), "") << "the day goes on";
    struct Moment {
        int days;
        const char* letters;
    };
    const char *first = "strong near ", *both = "strong near strong near ";
    for (const auto& [days, letters] : {Moment{1, first}, {1, first}, {2, both}, {0, both}, {1, both}, {2, both}}) {
        engine::Clock::Hold(monday + days * day);
        server.reset();
        StartServer(tables, rules);
        EXPECT_EQ(Letters("bob"), letters) << days;
    }
    EXPECT_EQ(Letters("cid"), "far ");
}

TEST_F(EndlessWeekTest, DailyPrizesDoNotPileUp) {
    rules["strengthDay"] = Json::parse(R"([{"lastPlace": 1, "title": "strong", "days": 7}])");
    rules["newPlayer"]["cards"]["1"] = 2;
    server.reset();
    StartServer(tables, rules);
    engine::Clock::Hold(monday);
    Login("bob");
    Read(Post("nickname", "1_2"));
    server.reset();
    StartServer(tables, rules);
    std::set<int> numbers;
    constexpr int days = 70;
    for (int today = 1; today <= days; ++today) {
        engine::Clock::Hold(monday + today * day);
        Login("bob");
        const Json letters = Data(Read(Get("mail/list")), 20028);
        ASSERT_EQ(letters.size(), static_cast<std::size_t>(std::min(today, 7))) << today;
        for (const Json& letter : letters) numbers.insert(letter["id"].get<int>());
    }
    EXPECT_LT(numbers.size(), days / 2U) << "they serve again";
}

}  // namespace
}  // namespace duskvale::server
