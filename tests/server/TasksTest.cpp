#include "engine/base/Clock.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

class TasksTest : public ServerTest {
  protected:
    static constexpr std::int64_t day = 24 * 3600000;

    TasksTest() {
        engine::Clock::Hold(1'700'000'000'000);  // a Tuesday in the middle of a month
        Json tables = SmallTables();
        tables["taskConfig"] = Json::parse(R"({
            "dayTask": [{"id": 1, "targetType": 3, "targetValue": 2,
                         "rewards": [{"type": 8, "id": 90, "num": 60}, {"type": 1, "id": 2, "num": 5}]},
                        {"id": 2, "targetType": 3, "targetValue": 3, "rewards": [{"type": 8, "id": 90, "num": 60}]}],
            "weekTask": [{"id": 3, "targetType": 8, "targetValue": 100, "rewards": [{"type": 1, "id": 2, "num": 7}]}],
            "activeTask": [{"id": 4, "targetValue": 50,
                            "rewards": [{"type": 1, "id": 2, "num": 10}, {"type": 1, "id": 2, "num": 100}]},
                           {"id": 5, "targetValue": 120,
                            "rewards": [{"type": 1, "id": 2, "num": 20}, {"type": 1, "id": 2, "num": 200}]}],
            "loginTask": [{"id": 6, "targetType": 4, "targetValue": 1, "rewards": [{"type": 1, "id": 2, "num": 1}]},
                          {"id": 7, "targetType": 4, "targetValue": 2, "rewards": [{"type": 1, "id": 2, "num": 2}]}]
        })");
        tables["mallConfig"] = Json::parse(R"([{"id": 14, "limitsType": 3, "limitsNum": 1, "price": 30, "goodId": 1000,
            "items": [{"type": 1, "id": 2, "num": 1}], "mallType": 1, "deliveryType": 3}])");
        tables["goods"].push_back({{"id", 1000}, {"goodsType", 1}, {"subType", 3}});
        server.reset();
        StartServer(tables, SmallRules());
        Login();
    }
    ~TasksTest() override { engine::Clock::Reset(); }

    void Win() { Send("gameOver", Report(StartRun(), 1, 2)); }

    int Progress(int list, int task) {
        for (const Json& status : Data(Send("taskData", nullptr), list))
            if (status["taskId"] == task) return status["completeValue"];
        return -1;
    }
    // What has come in all; 0 when the server has refused.
    static int Sum(const std::vector<Envelope>& answer) {
        int sum = 0;
        for (const Json& item : Data(answer, 30000))
            if (item["id"] == 2) sum += item["num"].get<int>();
        return sum;
    }
    int Take(const char* list, int task) {
        return Sum(Send("receiveTaskReward", {{"taskType", list}, {"taskId", task}}));
    }
    int TakeSupply() { return Sum(Read(Get("receiveActiveReward"))); }
};

TEST_F(TasksTest, RewardOnceWhatThePlayerHasDone) {
    EXPECT_EQ(Take("dayTask", 1), 0);
    Win();
    EXPECT_EQ(Progress(30007, 1), 1);
    const Json told = Data(Send("gameOver", Report(StartRun(), 1, 2)), 30007);
    ASSERT_EQ(told.size(), 2u) << "the run's own answer brings the task forward";
    EXPECT_EQ(told[0]["completeValue"], 2);

    EXPECT_EQ(Take("dayTask", 1), 5);
    EXPECT_EQ(Take("dayTask", 1), 0);
    EXPECT_EQ(TakeSupply(), 10);
    EXPECT_EQ(TakeSupply(), 0);
    EXPECT_EQ(Take("weekTask", 3), 0) << "60 of 100 points";
    Win();
    Take("dayTask", 2);
    EXPECT_EQ(Take("weekTask", 3), 7);
    EXPECT_EQ(Take("nonsense", 3), 0);

    Send("buyGoods", 14);
    EXPECT_EQ(Data(Read(Get("getUserActiveStatus")), 30019)["superiorStatus"], 1);
    EXPECT_EQ(TakeSupply(), 20 + 100 + 200) << "the better row brings what was reached before, too";
    EXPECT_EQ(TakeSupply(), 0);
}

TEST_F(TasksTest, LeadNobodyIntoAModeThatIsStillClosed) {
    Json tables = SmallTables();
    tables["taskConfig"] = Json::parse(R"({"dayTask": [
        {"id": 1, "targetType": 1, "targetValue": 1}, {"id": 2, "targetType": 2, "targetValue": 1}]})");
    tables["chapterCfg"][0]["endless"] = {{{"mapCardCfg", 1}}};
    Json rules = SmallRules();
    rules["run"]["firstFloorNode"] = 1;
    server.reset();
    StartServer(tables, rules);
    Login();
    EXPECT_EQ(Progress(30007, 1), -1);
    Win();
    EXPECT_EQ(Progress(30007, 1), 0) << "the first floor is open";
    EXPECT_EQ(Progress(30007, 2), -1) << "trials come after the second chapter";
}

TEST_F(TasksTest, AskNobodyForUpgradesThatAreNoLongerPossible) {
    Json tables = SmallTables();
    tables["taskConfig"] = Json::parse(R"({
        "dayTask": [{"id": 1, "targetType": 12, "targetValue": 1, "rewards": [{"type": 1, "id": 2, "num": 5}]}],
        "weekTask": [{"id": 3, "targetType": 12, "targetValue": 2, "rewards": [{"type": 1, "id": 2, "num": 7}]}]})");
    tables["cardUpgrade"] = {{"1", {{{"2", 1}}, {{"2", 1}}, {{"2", 1}}}}};
    tables["card"][0]["maxLv"] = 3;
    server.reset();
    StartServer(tables, SmallRules());
    Login();
    Send("cardUpgrade", {1, 1});
    engine::Clock::Advance(7 * day);
    EXPECT_EQ(Progress(30007, 1), 0);
    EXPECT_EQ(Progress(30008, 3), 1) << "a single one is left of the two";
    Send("cardUpgrade", {1, 2});
    EXPECT_EQ(Take("dayTask", 1), 5);
    EXPECT_EQ(Take("weekTask", 3), 7);
    engine::Clock::Advance(day);
    EXPECT_EQ(Take("dayTask", 1), 5) << "everything is at its height";
    EXPECT_EQ(Take("dayTask", 1), 0);
}

TEST_F(TasksTest, BeginAnewWithEachPeriodAndNeverTwice) {
    const struct {
        int days;
        bool isNewDay, isNewWeek;
    } moves[] = {{0, true, true},    {1, true, false},   {-1, false, false},
                 {1, false, false},  {6, true, true},  // the next Tuesday
                 {-6, false, false}, {-1, false, false}, {2, true, false}};
    for (const auto& move : moves) {
        SCOPED_TRACE(move.days);
        engine::Clock::Advance(move.days * day);
        EXPECT_EQ(Progress(30008, 3) == 0, move.isNewWeek);
        EXPECT_EQ(Progress(30007, 1) == 0, move.isNewDay);
        if (move.isNewDay) {
            Win();
            Win();
        }
        EXPECT_EQ(Take("dayTask", 1), move.isNewDay ? 5 : 0);
    }
}

// As after another system's start, which may have the clock in another zone.
TEST_F(TasksTest, WaitWhileTheCalendarIsAhead) {
    Win();
    Send("buyGoods", 14);
    for (const int days : {1, 31}) {
        SCOPED_TRACE(days);
        engine::Clock::Advance(days * day);
        EXPECT_EQ(Progress(30007, 1), 0);
        Win(), Win();
        EXPECT_EQ(Take("dayTask", 1), 5);
        engine::Clock::Advance(-days * day);
        EXPECT_EQ(Progress(30007, 1), 1) << "what was done on another day counts there";
    }
    Win();
    EXPECT_EQ(Take("dayTask", 1), 5);
    EXPECT_EQ(Data(Read(Get("getUserActiveStatus")), 30019)["superiorStatus"], 1) << "the month's pass";
    EXPECT_EQ(TakeSupply(), 10 + 20 + 100 + 200) << "of this month and its two days";
    engine::Clock::Advance(day);
    EXPECT_EQ(Progress(30007, 1), 2);
    EXPECT_EQ(Take("dayTask", 1), 0) << "he had it yesterday";
}

TEST_F(TasksTest, BeginOnEachDayThatFollowsAWeekWithTheCalendarAhead) {
    const auto isGiven = [this] {
        Win(), Win();
        return Take("dayTask", 1) == 5;
    };
    constexpr int ahead = 10, week = 7;
    EXPECT_EQ(Progress(30007, 1), 0);
    engine::Clock::Advance(ahead * day);
    for (int i = 0; i < week; ++i) {
        EXPECT_TRUE(isGiven());
        engine::Clock::Advance(day);
    }
    engine::Clock::Advance(-(ahead + week) * day);
    for (int today = 0; today < ahead; ++today) {
        SCOPED_TRACE(today);
        EXPECT_TRUE(isGiven());
        // Another mistake, for a short while.
        engine::Clock::Advance(day);
        EXPECT_EQ(Take("dayTask", 1), 0);
        engine::Clock::Advance(-day);
        EXPECT_EQ(Progress(30007, 1), 2);
        engine::Clock::Advance(day);
    }
    EXPECT_FALSE(isGiven()) << "he had it in that week";
}

TEST_F(TasksTest, BeginAlsoInAPeriodThatTheCalendarHasShownTooEarly) {
    const std::int64_t start = engine::Clock::UnixMs();
    engine::Clock::Advance(365 * day);
    EXPECT_EQ(Progress(30007, 1), 0);
    for (const int today : {0, 30, 60, 91, 121, 152, 182, 213, 243, 274, 304, 335, 365}) {
        SCOPED_TRACE(today);
        engine::Clock::Hold(start + today * day);
        Win(), Win();
        EXPECT_EQ(Take("dayTask", 1), 5);
        Send("buyGoods", 14);
        EXPECT_EQ(TakeSupply(), 10 + 100);
    }
}

TEST_F(TasksTest, GreetThePlayerOnEachDayAndThenFromTheBeginning) {
    EXPECT_EQ(Take("loginTask", 6), 1);
    EXPECT_EQ(Take("loginTask", 7), 0) << "tomorrow's";
    Login();
    EXPECT_EQ(Progress(30009, 7), 1) << "a second login on one day";
    engine::Clock::Advance(3 * day);
    EXPECT_EQ(Take("loginTask", 7), 2);
    EXPECT_EQ(Take("loginTask", 6), 0);
    engine::Clock::Advance(day);
    EXPECT_EQ(Take("loginTask", 6), 1);
    EXPECT_EQ(Take("loginTask", 7), 0);
}

}  // namespace
}  // namespace duskvale::server
