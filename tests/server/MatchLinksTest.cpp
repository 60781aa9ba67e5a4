/*
 * Tests how players stay connected to live matches, from single bytes on a socket up to a whole
 * match between two of them. The first fixture runs PlayerLinks and its clients on one io_context,
 * so nothing moves unless a test runs that context, and what the callbacks report gathers as short
 * strings in events. The second fixture uses the whole server: it logs in over HTTP and takes the
 * token from there to the match port. Both hold the clock, so the waiting helpers count passes of
 * the context and do not ask the engine for the time.
 */
#include <algorithm>
#include <chrono>
#include <functional>
#include <map>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/framework/text/Des.h"
#include "game/protocol/link/Asio.h"
#include "server/matches/PlayerLinks.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using asio::ip::tcp;

// Both ends on one thread: the server's side of live matches, and sockets that a test cuts, delays and breaks as it
// likes. The token of a player is his number.
class MatchLinksTest : public testing::Test {
  protected:
    // The notes are "+7" for a player who came, "7:text" for what he said and "-7" for one who
    // left. Tests compare these lists, so they also check the order of the callbacks.
    MatchLinksTest()
        : links(context, 0,
                {[](const std::string& token) -> std::variant<int, std::string> {
                     // A string in the variant refuses the login and a number accepts it, so the
                     // token "7" makes player 7. The empty token must be caught first, as
                     // std::stoi throws when it finds no number.
                     if (token.empty()) return "no login";
                     return std::stoi(token);
                 },
                 [this](int player) { events.push_back("+" + std::to_string(player)); },
                 [this](int player, const Frame& frame) {
                     events.push_back(std::to_string(player) + ":" + frame.text);
                     // Sent from within the callback, while the link is still handing over the
                     // frame that asked for it.
                     if (!answer.empty()) links.Send(player, 603, answer);
                 },
                 [this](int player, bool) { events.push_back("-" + std::to_string(player)); }},
                {2000, silence}) {
        // A fixed instant, so that silence grows only by what a test adds with Advance.
        engine::Clock::Hold(1'700'000'000'000);
        engine::Log::SetReceiver([](engine::LogKind, const std::string&, const std::string&) {});
    }
    ~MatchLinksTest() override {
        engine::Log::SetReceiver({});
        engine::Clock::Reset();
    }

    // Lets what is on its way arrive until something has come of it, however busy the machine is. The clock stands
    // still.
    template <class Done>
    void Until(Done done) {
        // run_one_for returns after one handler or after a millisecond without any, so done is
        // asked again after each step and an idle wait gives up after about a minute. ASSERT_TRUE
        // leaves only this function: the calling test goes on with the failure noted.
        for (int i = 0; i < 60000 && !done(); ++i) context.run_one_for(std::chrono::milliseconds(1));
        ASSERT_TRUE(done());
    }
    tcp::socket Connect() {
        const std::size_t before = links.Count();
        tcp::socket socket(context);
        // The blocking connect can succeed while the connection still waits in the queue of the
        // listening port. Waiting for the count makes sure that the server's side has its link
        // before the caller goes on.
        socket.connect({asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(links.Port())});
        Until([&] { return links.Count() > before; });
        return socket;
    }
    tcp::socket Login(int player) {
        const std::size_t before = events.size();
        tcp::socket socket = Connect();
        Write(socket, Frame::Pack(101, std::to_string(player)));
        // Both conditions are needed. When player 1 comes back, his old "+1" may still be the last
        // note, which the size rules out, and the "-1" of his old link makes the list longer
        // without being the login.
        Until([&] { return events.size() > before && events.back() == "+" + std::to_string(player); });
        return socket;
    }
    static void Write(tcp::socket& socket, const std::string& bytes) { asio::write(socket, asio::buffer(bytes)); }
    // Hands over all that has gathered, which may be more than count, and leaves the list empty
    // for the next step. Events(0) does not wait.
    std::vector<std::string> Events(std::size_t count) {
        Until([&] { return events.size() >= count; });
        return std::exchange(events, {});
    }
    // Reads everything that has come and not just the expected length, so surplus bytes fail the
    // comparison too.
    void ExpectRead(tcp::socket& socket, const std::string& expected) {
        Until([&] { return socket.available() >= expected.size(); });
        std::string text(socket.available(), ' ');
        text.resize(socket.read_some(asio::buffer(text)));
        EXPECT_EQ(text, expected);
    }

    static constexpr std::int64_t silence = 2000;
    // The order of these members matters: the callbacks of links use events and answer, and its
    // sockets need context. Being last, links is built after them and destroyed before them.
    asio::io_context context;
    std::vector<std::string> events;
    // To whatever a player says.
    std::string answer;
    PlayerLinks links;
};

using Texts = std::vector<std::string>;

TEST_F(MatchLinksTest, HearsWholeFramesFromThoseWhoAreLoggedIn) {
    tcp::socket ann = Login(1), bob = Login(2);
    EXPECT_EQ(Events(2), (Texts{"+1", "+2"}));
    const std::string frame = Frame::Pack(103, "暮谷"), beat = Frame::Pack(1, "beat");
    // The first five bytes of a frame follow a whole heartbeat. Only the heartbeat comes back; the
    // server has to keep the rest until the next write completes it.
    Write(ann, beat + frame.substr(0, 5));
    ExpectRead(ann, beat);
    // One write ends the first frame, carries a whole heartbeat and begins another frame.
    // Heartbeats are answered without a note, so the list below holds the message alone.
    Write(ann, frame.substr(5) + beat + frame.substr(0, 9));
    EXPECT_EQ(Events(1), Texts{"1:暮谷"});
    ExpectRead(ann, beat);
    // Cut in the middle of a frame.
    ann.close();
    // The nine bytes of the unfinished frame cause no note, only the departure does.
    EXPECT_EQ(Events(1), Texts{"-1"});
    // Player 1 has no link any more. This must do nothing, and above all not reach bob, whose read
    // below would show the extra bytes.
    links.Send(1, 603, "nobody hears it");
    links.Send(2, 603, "go");
    ExpectRead(bob, Frame::Pack(603, "go"));
}

// Each opening gets a connection of its own, and the count falling to 0 shows that the server has
// closed it. The two strings written by hand give their length as 8, because a string made from
// the literal alone would end at its first zero byte.
TEST_F(MatchLinksTest, PartsWithWhoeverMakesNoSense) {
    for (const std::string& bytes :
         {Frame::Pack(103, "before the login"), Frame::Pack(101, ""), std::string("@@\0\x65\xFF\xFF\xFF\xFF", 8),
          std::string("@@\0\x65\0\x10\0\0", 8), std::string(3000, 'x')}) {
        SCOPED_TRACE(bytes.substr(0, 20));
        tcp::socket stranger = Connect();
        Write(stranger, bytes);
        Until([this] { return links.Count() == 0; });
    }
    // None of them was logged in, so neither a coming nor a going is reported.
    EXPECT_EQ(Events(0), Texts{});
    tcp::socket flood = Login(1);
    // All thousand are written before the context runs again, so the server cannot close the
    // socket in the middle of it. With the clock held they also count as sent at one moment.
    for (int i = 0; i < 1000; ++i) Write(flood, Frame::Pack(103, ""));
    Until([this] { return links.Count() == 0; });
    // 101 notes are "+1", 99 messages and "-1". The other 901 messages are dropped with the link.
    EXPECT_EQ(Events(0).size(), 101u) << "with his coming and going";
}

// The old link is reported gone before the new one is reported there, so whoever keeps one state
// for each player ends with him present.
TEST_F(MatchLinksTest, AReturningPlayerTakesThePlaceOfHisOldConnection) {
    tcp::socket old = Login(1), back = Login(1);
    EXPECT_EQ(Events(3), (Texts{"+1", "-1", "+1"}));
    links.Send(1, 603, "go");
    ExpectRead(back, Frame::Pack(603, "go"));
    // The heartbeats keep one, silence ends another.
    tcp::socket silent = Login(2), stranger = Connect();
    // Eight steps of 500 ms make 4000 ms, twice the silence allowed. The one who came back is
    // never quiet for more than 500 ms, and reading the echo makes sure that the server has heard
    // him before the clock moves.
    for (int i = 0; i < 8; ++i) {
        Write(back, Frame::Pack(1, ""));
        ExpectRead(back, Frame::Pack(1, ""));
        engine::Clock::Advance(silence / 4);
    }
    Until([this] { return links.Count() == 1; });
    // The stranger is dropped as well, but without a login he leaves no note.
    EXPECT_EQ(Events(2), (Texts{"+2", "-2"}));
}

// Each short question brings an answer of one MiB. While answers lie unread the server stops
// reading that player's questions, and it takes them up again when he reads.
TEST_F(MatchLinksTest, WhoTakesNoAnswersIsNotHeardUntilHeDoes) {
    constexpr std::size_t count = 30;
    answer = std::string(1 << 20, '!');
    const auto ask = [this](tcp::socket& socket) {
        for (std::size_t i = 0; i < count; ++i) Write(socket, Frame::Pack(103, "?"));
        // The first note is the login, so a second one means that a question was heard and answers
        // are on their way.
        Until([this] { return events.size() > 1; });
    };
    tcp::socket ann = Login(1);
    ask(ann);
    std::string part(answer.size(), ' ');
    std::size_t taken = 0;
    Until([&] {
        while (ann.available() > 0) taken += ann.read_some(asio::buffer(part));
        // The exact sum shows that no answer was lost or sent twice around the pauses.
        return taken == count * Frame::Pack(603, answer).size();
    });
    // The login and all thirty questions: the pause delays them but drops none.
    EXPECT_EQ(Events(0).size(), 1 + count);

    tcp::socket bob = Login(2);
    ask(bob);
    bob.close();
    Until([this] { return links.Count() == 1; });
    // The notes include "+2" and "-2", so fewer than 30 means that at most 27 of his 30 questions
    // were heard before he went.
    EXPECT_LT(Events(0).size(), count);

    // More than anybody may leave lying.
    answer.resize(5 << 20);
    // A single unread answer of five MiB costs her the link, while thirty of one MiB merely made
    // the server pause.
    Write(ann, Frame::Pack(103, "?"));
    Until([this] { return links.Count() == 0; });
}

// The server itself, with a thousand players who stay connected.
class MatchServerTest : public ServerTest {
  protected:
    // No new week begins meanwhile.
    MatchServerTest() { engine::Clock::Hold(engine::Clock::UnixMs()); }
    ~MatchServerTest() override { engine::Clock::Reset(); }

    // The match port is the one after the HTTP port, so 8080 leads to 8081. The link uses context,
    // which therefore has to outlive it.
    std::shared_ptr<FrameLink> MatchPlayerLink(asio::io_context& context) {
        const int port = std::stoi(server->Address().substr(std::string("http://127.0.0.1:").size())) + 1;
        tcp::socket socket(context);
        socket.connect({asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(port)});
        return std::make_shared<FrameLink>(std::move(socket), nullptr, 100000);
    }
    // The server's first word, with its type, about a login or the search that follows it.
    std::string Answer(const std::string& login, const std::string& tables = {}) {
        asio::io_context context;
        std::string text;
        const auto link = MatchPlayerLink(context);
        // The search goes out only after 601, which accepts the login. The kept reply is its
        // number followed by its text, so a plain "606" is that type with an empty text.
        link->Open({[&](const Frame& frame) {
                        const engine::Json search = {{"roleId", 1}, {"cardSet", 1}, {"tables", tables}};
                        if (frame.type == 601) link->Send(102, search.dump());
                        for (const int type : {606, 607, 901})
                            if (frame.type == type) text = std::to_string(type) + frame.text;
                    },
                    [](const std::string&) {}});
        link->Send(101, login);
        // Gives up after about ten seconds with an empty string, which fails each comparison made
        // with it.
        for (int i = 0; i < 1000 && text.empty(); ++i) context.run_for(std::chrono::milliseconds(10));
        link->Close();
        return text;
    }
};

TEST_F(MatchServerTest, HoldsAThousandPlayersWhileItAnswersRequests) {
    asio::io_context context;
    std::vector<std::string> tokens;
    constexpr int count = 1000;
    for (int i = 0; i < count; ++i) {
        Login("player" + std::to_string(i));
        // Each login overwrites the fixture's token, so it is copied before the next one.
        tokens.push_back(token);
    }
    // Counts frames by type for all players together. The handlers run inside run_for on this
    // thread, so it needs no lock.
    std::map<int, int> heard;
    std::vector<std::shared_ptr<FrameLink>> players;
    for (const std::string& own : tokens) {
        players.push_back(MatchPlayerLink(context));
        players.back()->Open({[&heard](const Frame& frame) { ++heard[frame.type]; }, [](const std::string&) {}});
        players.back()->Send(101, own);
    }
    const auto until = [&](int type) {
        for (int i = 0; i < 1000 && heard[type] < count; ++i) context.run_for(std::chrono::milliseconds(10));
        return heard[type];
    };
    EXPECT_EQ(until(601), count);
    for (const auto& player : players) player->Send(1, "{}");
    EXPECT_EQ(until(1), count);
    // This login goes over HTTP while all the links are open, and the next check wants each of
    // them still open afterwards.
    EXPECT_FALSE(Login("one more").is_null());
    EXPECT_TRUE(std::all_of(players.begin(), players.end(), [](const auto& player) { return player->IsOpen(); }));
}

TEST_F(MatchServerTest, LetsNobodyPlayWithARoleThatIsGoneFromTheGame) {
    Login();
    engine::Json tables = SmallTables(), rules = SmallRules();
    // The player has been stored under the old tables by the first login. After the restart he
    // logs in again, and Answer still asks for role 1.
    tables["role"].erase(0);
    rules["newPlayer"]["roles"] = {{"2", {{"roleId", 2}, {"lv", 1}}}};
    server.reset();
    StartServer(tables, rules);
    Login();
    EXPECT_TRUE(StartRun().is_null());
    EXPECT_EQ(Answer(token), "607角色尚未解锁，请重新选择角色");
}

// He must hear it here: during a match his game asks the server for nothing else.
TEST_F(MatchServerTest, TellsWhoseLoginWasTakenOverAndWhoseTablesAreOld) {
    StartServer(ReadContent("config.json"), ReadContent("server.json"));
    Login("ann");
    const std::string firstDevice = token;
    // Replaces the first login. The old token is told of it, while one that was never given out
    // gets another text under the same number.
    Login("ann");
    EXPECT_EQ(Answer(firstDevice), "901账号已在其他地方登录");
    EXPECT_EQ(Answer("no login"), "901登录已失效，请重新登录");
    EXPECT_EQ(Answer(token, Des::Md5("other tables")), "607游戏内容已更新，请重新打开游戏");
    // The sum covers the tables byte for byte as the server hands them out; the same content
    // written with other spacing would give another sum.
    EXPECT_EQ(Answer(token, Des::Md5(http->Get("/server/configFileInfo/download/").body)), "606");
    EXPECT_EQ(Answer(token), "606") << "a game that does not tell";
}

// Two players of the shipped game find each other, and one gives up.
TEST_F(MatchServerTest, PlaysAMatchWithTheShippedTables) {
    engine::Json rules = ReadContent("server.json");
    const std::string card = rules["newPlayer"]["cardSets"]["1"]["cardId"][0].dump();
    rules["newPlayer"]["cards"][card] = 3;
    StartServer(ReadContent("config.json"), rules);
    asio::io_context context;
    std::map<std::string, std::vector<Frame>> heard;
    std::map<std::string, std::shared_ptr<FrameLink>> players;
    // Returns the content of the first frame of this type and throws away all frames before it, so
    // types must be asked for in the order of their arrival. After about ten seconds it returns a
    // null Json.
    const auto until = [&](const std::string& name, int type) {
        for (int i = 0; i < 1000; ++i) {
            std::vector<Frame>& frames = heard[name];
            const auto found =
                std::find_if(frames.begin(), frames.end(), [type](const Frame& frame) { return frame.type == type; });
            if (found != frames.end()) {
                // Parsed before the erase, which destroys the frame that found points to.
                const engine::Json content = engine::Json::parse(found->text);
                frames.erase(frames.begin(), found + 1);
                return content;
            }
            context.run_for(std::chrono::milliseconds(10));
        }
        return engine::Json();
    };
    // name is a copy, and each callback keeps its own, since the links live on after the loop.
    for (const std::string name : {"ann", "bob"}) {
        Login(name);
        players[name] = MatchPlayerLink(context);
        players[name]->Open(
            {[&heard, name](const Frame& frame) { heard[name].push_back(frame); }, [](const std::string&) {}});
        players[name]->Send(101, token);
        EXPECT_EQ(until(name, 601)["tier"], 1);
        players[name]->Send(102, R"({"roleId": 1, "cardSet": 1})");
    }
    const engine::Json start = until("ann", 602);
    ASSERT_TRUE(start.is_object());
    EXPECT_EQ(start["roleInfos"].size(), 2u);
    EXPECT_EQ(start["cardLevels"][card], 3);
    EXPECT_EQ(until("bob", 602)["seed"], start["seed"]);
    // Whose game was closed is led back to it, and only there.
    const auto isLedBack = [&](bool expected) {
        // Asks again and again, as the server may begin or end the match a little later than the
        // players' messages suggest.
        for (int i = 0; i < 1000; ++i) {
            if (Login("bob")["hasMatch"] == expected) return true;
            context.run_for(std::chrono::milliseconds(10));
        }
        return false;
    };
    EXPECT_TRUE(isLedBack(true));
    players["ann"]->Send(103, R"({"type": 9, "target": null})");
    EXPECT_EQ(until("ann", 604)["win"], false);
    EXPECT_EQ(until("bob", 604)["win"], true);
    EXPECT_TRUE(isLedBack(false));

    // It counts, also for a server that starts again.
    server.reset();
    // Starts from the file again, without the change to the card above. The record read below must
    // still show level 3.
    StartServer(ReadContent("config.json"), ReadContent("server.json"));
    Login("bob");
    players["bob"] = MatchPlayerLink(context);
    players["bob"]->Open({[&heard](const Frame& frame) { heard["bob"].push_back(frame); }, {}});
    players["bob"]->Send(101, token);
    // The calls above have discarded bob's frames up to his 604, so the 601 found now belongs to
    // this login.
    const engine::Json standing = until("bob", 601);
    EXPECT_EQ(standing["star"], 1);
    EXPECT_EQ(standing["allRank"], 1);
    const engine::Json reports = Data(Read(Post("pvpReport", "0")), 30016);
    ASSERT_EQ(reports["data"].size(), 1u);
    EXPECT_EQ(reports["data"][0]["win"], true);
    const auto askForRecord = [&] { return Read(Post("pvpRecord", reports["data"][0]["record"].dump())); };
    const engine::Json record = Data(askForRecord(), 30022)["startResult"];
    EXPECT_EQ(record["seed"], start["seed"]);
    EXPECT_EQ(record["cardLevels"][card], 3) << "as it was played, whatever is upgraded later";
    Read(Post("nickname", "1_2"));
    const engine::Json board = Data(Send("sd/rank", {{{"rankType", 5}, {"start", 0}, {"end", 9}, {"self", 1}}}), 10006);
    ASSERT_TRUE(board.is_array());
    EXPECT_EQ(board[0]["self"]["score"], 1001);

    constexpr std::int64_t week = 7 * 86'400'000;
    const auto prizes = [&] {
        const engine::Json letters = Data(Read(Get("mail/list")), 20028);
        return std::count_if(letters.begin(), letters.end(), [&](const engine::Json& letter) {
            return letter["title"] == rules["matchWeek"][0]["title"];
        });
    };
    EXPECT_EQ(prizes(), 0);
    // Exactly seven days on from the held time lies in the following week, on whatever day the
    // test runs.
    engine::Clock::Hold(engine::Clock::UnixMs() + week);
    EXPECT_EQ(prizes(), 1) << "of the week's first";

    engine::Json tables = ReadContent("config.json");
    // One changed value is enough to make these other tables, and a match recorded under the old
    // ones is then refused.
    tables["card"][0]["val"] = 99;
    StartServer(tables, ReadContent("server.json"));
    EXPECT_EQ(askForRecord()[0].msg, "这场对战来自旧版本，已无法回放");
}

}  // namespace
}  // namespace duskvale::server
