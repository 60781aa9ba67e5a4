/*
 * Follows letters from their arrival through reading and taking to deletion, and checks that a
 * gift is paid out once. Open starts a server with three letters on the same database, so a test
 * can call it again to see what survives a restart. The clock is held, which lets a letter expire
 * to the millisecond.
 */
#include "engine/base/Clock.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using engine::Json;

// A letter with a gift, one without, and one that comes after the first boss.
class MailTest : public ServerTest {
  protected:
    static constexpr std::int64_t day = 86'400'000;
    // The names without a number count on from List: Info is 20029, Taken 20030, Deleted 20031.
    enum Code { List = 20028, Info, Taken, Deleted, Popup = 30000 };

    MailTest() {
        engine::Clock::Hold(1'700'000'000'000);
        Open();
        Login();
    }
    ~MailTest() override { engine::Clock::Reset(); }

    void Open() {
        const Json gift = {{{"type", 1}, {"id", 2}, {"num", 5}}};
        Json rules = SmallRules();
        rules["letters"] = {{"1", {{"title", "gift"}, {"content", "hello"}, {"days", 3}, {"goods", gift}}},
                            {"2", {{"title", "plain"}, {"content", "words"}, {"days", 9}}},
                            {"3", {{"title", "boss"}, {"after", {{"chapter", 1}, {"node", 1}}}, {"goods", gift}}}};
        server.reset();
        StartServer(SmallTables(), rules);
    }
    // "id:status" of all letters.
    std::string Box() {
        // Status 0 is unread, 1 read with the gift still waiting, 2 read with nothing left to
        // take.
        std::string text;
        for (const Json& mail : Data(Read(Get("mail/list")), List))
            text += std::to_string(mail["id"].get<int>()) + ":" + std::to_string(mail["status"].get<int>()) + " ";
        return text;
    }
    int Cards() { return Data(Read(Get("sd/syncData")), 20009)["data"]["2"]; }
};

TEST_F(MailTest, GiftsAreTakenOnceAndLettersGoForGood) {
    EXPECT_EQ(Box(), "1:0 2:0 ");
    const Json letter = Data(Send("mail/read", 1), Info);
    EXPECT_EQ(letter["content"], "hello");
    // The goods are JSON in a string within the payload, so they are parsed a second time.
    EXPECT_EQ(Json::parse(letter["goods"].get<std::string>())[0]["num"], 5);
    Send("mail/read", 2);
    EXPECT_EQ(Box(), "1:1 2:2 ") << "nothing is left in a letter without a gift once it is read";
    EXPECT_EQ(Send("mail/del", {1}).front().code, 1) << "its gift waits";

    const int before = Cards();
    // Letter 1 is named twice and confirmed twice but pays its 5 only once. Letter 2 has no gift
    // and letter 3 has not come yet, so neither is confirmed.
    EXPECT_EQ(Data(Send("mail/reward", {1, 1, 2, 3}), Taken), Json({1, 1}));
    const auto again = Send("mail/reward", {1});
    EXPECT_EQ(Data(again, Taken), Json({1})) << "the game may have missed it";
    EXPECT_EQ(Data(again, Popup), nullptr);
    EXPECT_EQ(Cards(), before + 5);

    Open();
    Login();
    EXPECT_EQ(Box(), "1:2 2:2 ") << "after a restart";
    EXPECT_EQ(Data(Send("mail/del", {1, 2}), Deleted), Json({1, 2}));
    EXPECT_EQ(Box(), "");
    // A deleted letter must not come back to be taken again.
    EXPECT_NE(Send("mail/reward", {1}).front().code, 0);
    EXPECT_EQ(Cards(), before + 5);
}

TEST_F(MailTest, LettersComeWithTheStoryAndGoWithTime) {
    Box();
    // One millisecond before its three days are over the letter is there, at exactly three days it
    // is gone.
    engine::Clock::Advance(3 * day - 1);
    EXPECT_EQ(Box(), "1:0 2:0 ");
    engine::Clock::Advance(1);
    EXPECT_EQ(Box(), "2:0 ");
    const int before = Cards();
    const auto late = Send("mail/reward", {1});
    EXPECT_NE(late.front().code, 0);
    EXPECT_EQ(Data(late, List).size(), 1u) << "the game learns what is left";
    EXPECT_EQ(Cards(), before);
    // Letter 3 waits for node 1 of chapter 1, which StartRun plays unless told otherwise.
    Send("gameOver", Report(StartRun(), 1, 1));
    EXPECT_EQ(Box(), "2:0 3:0 ");
}

}  // namespace
}  // namespace duskvale::server
