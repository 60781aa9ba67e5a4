#include "engine/base/Clock.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

// One soul of each kind, and hours that pass at once.
class SoulsTest : public ServerTest {
  protected:
    static constexpr std::int64_t minute = 60000, hour = 60 * minute;

    SoulsTest() {
        engine::Clock::Hold(1'700'000'000'000);
        Json rules = SmallRules();
        rules["souls"] = {{"hours", 7},
                          {"bosses", {{{"type", 1}, {"id", 2}, {"num", 2}, {"souls", 5}}}},
                          {"others", {{{"type", 3}, {"id", 3}, {"num", 3}, {"souls", 1}}}}};
        server.reset();
        StartServer(SmallTables(), rules);
        Login();
    }
    ~SoulsTest() override { engine::Clock::Reset(); }

    // What is taken after a while, goods id to count; null when there is nothing.
    Json TakeAfter(std::int64_t ms) {
        engine::Clock::Advance(ms);
        const auto answer = Send("getSoulReward", nullptr);
        const Json taken = Data(answer, 30000), result = Data(answer, 30005);
        EXPECT_EQ(result["suc"], taken.is_null() ? 0 : 1);
        EXPECT_EQ(result["msg"].get<std::string>().empty(), !taken.is_null()) << "the player learns why";
        Json counts;
        for (const Json& item : taken) counts[std::to_string(item["id"].get<int>())] = item["num"];
        return counts;
    }
};

TEST_F(SoulsTest, ProduceByTheHourForSevenHours) {
    EXPECT_EQ(Data(Send("sycSoulReward", nullptr), 30013), Json::object());
    EXPECT_EQ(TakeAfter(9 * hour), Json()) << "without souls";

    Send("soul", 5);
    const Json production = Data(Send("sycSoulReward", nullptr), 30013);
    EXPECT_EQ(production.size(), 1u);
    EXPECT_EQ(production["2"][0]["num"], 3);
    EXPECT_EQ(TakeAfter(0), (Json{{"3", 21}})) << "what was never taken is there in full";
    Send("soul", 9);
    const struct {
        std::int64_t wait;
        Json taken;
    } harvests[] = {{59 * minute, nullptr},
                    {1 * minute, {{"2", 2}, {"3", 3}}},
                    {0, nullptr},
                    {2 * hour + 40 * minute, {{"2", 4}, {"3", 6}}},
                    {20 * minute, {{"2", 2}, {"3", 3}}},  // what had begun went on
                    {30 * hour, {{"2", 14}, {"3", 21}}},
                    {59 * minute, nullptr}};
    for (const auto& harvest : harvests) {
        SCOPED_TRACE(harvest.wait / minute);
        EXPECT_EQ(TakeAfter(harvest.wait), harvest.taken);
    }
    EXPECT_EQ(Login()["lastSoulTime"].size(), 6u);
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 20020)["yjk_soul"], 18) << "hours that were taken";
}

TEST_F(SoulsTest, AClockThatWasSetBackBeginsAnew) {
    Send("soul", 5);
    TakeAfter(0);
    engine::Clock::Advance(-100 * hour);
    EXPECT_EQ(Login()["lastSoulTime"], Login("new")["hunHuo"]["lastTime"]) << "the game counts from now on";
    Login();
    EXPECT_EQ(TakeAfter(hour), (Json{{"3", 3}}));
}

}  // namespace
}  // namespace duskvale::server
