#include <fstream>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "server/store/LogOnDisk.h"
#include "server/store/PlayersFile.h"
#include "server/store/Sql.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

namespace fs = std::filesystem;

class SafetyTest : public ServerTest {
  protected:
    const std::string players = (folder / "players.db").string();

    int Stamina() { return Data(Read(Get("sd/hunhuo")), 20011)["now"]; }
    std::string Name() { return Data(Read(Get("sd/syncData")), 200010)["data"]["nickName"]; }
    void Play(const std::string& name) {
        Login();
        Read(Post("nickname", name));
    }
    // As the program begins.
    std::string StartAgain() {
        server.reset();
        const std::string notice = PlayersFile::Rescue(players);
        Restart();
        return notice;
    }
};

void Write(const std::string& path, const std::string& text) {
    std::ofstream(path, std::ios::trunc | std::ios::binary) << text;
}

TEST_F(SafetyTest, ADamagedFileIsReplacedByItsCopy) {
    Play("3_17");
    PlayersFile::Copy(players);
    EXPECT_EQ(StartAgain(), "");
    const auto spoil = [&](const std::string& word) {
        std::ifstream file(players, std::ios::binary);
        std::string text((std::istreambuf_iterator<char>(file)), {});
        ASSERT_NE(text.find(word), std::string::npos);
        for (std::size_t at = 0; (at = text.find(word, at)) != std::string::npos;) text[at] = '"';
        Write(players, text);
    };
    const std::function<void()> damages[] = {
        [&] { Write(players, ""); },
        [&] { Write(players, "no database"); },
        [&] { fs::remove(players); },
        [&] { fs::resize_file(players, fs::file_size(players) / 2); },
        [&] { spoil("nickName"); },
        [&] {
            fs::remove(players);
            fs::create_directory(players);
        },
    };
    for (const auto& damage : damages) {
        server.reset();
        damage();
        EXPECT_NE(StartAgain(), "") << "the player must know";
        Login();
        EXPECT_EQ(Name(), "3_17") << &damage - damages;
    }
}

// It holds what the copy has never seen, and counts its changes as the server does.
TEST_F(SafetyTest, AGameThatStayedOpenFollowsItsPlayerBack) {
    Play("3_17");
    PlayersFile::Copy(players);
    Read(Post("nickname", "1_2"));
    const engine::Json held = Data(Read(Get("sd/syncData")), 200010);
    ASSERT_EQ(held["data"]["nickName"], "1_2");
    server.reset();
    fs::remove(players);
    std::string log;
    engine::Log::SetReceiver([&log](engine::LogKind, const std::string& text, const std::string&) { log += text; });
    StartAgain();
    engine::Log::SetReceiver({});
    EXPECT_NE(log.find("its copy"), std::string::npos);
    EXPECT_EQ(Get("sd/hunhuo").status, 401);
    Login();
    Read(Post("guide", "1"));
    const auto news = Read(Get("sd/syncData?userInfoVersion=" + held["version"].dump()));
    EXPECT_EQ(Data(news, 200010)["data"]["nickName"], "3_17");
}

TEST_F(SafetyTest, WithoutACopyADamagedFileIsPutAside) {
    EXPECT_EQ(StartAgain(), "") << "nobody has played yet";
    server.reset();
    Write(players, "no database");
    EXPECT_NE(StartAgain(), "");
    Login();
    EXPECT_EQ(fs::file_size(players + ".damaged"), 11u);
}

TEST_F(SafetyTest, ADamagedCopyIsToldAboutAndCostsNothingElse) {
    Write(players + ".damaged", "of use");
    Write(players + ".bak", "no database");
    EXPECT_NE(StartAgain(), "") << "somebody may have put it there to go back to";
    EXPECT_EQ(fs::file_size(players + ".damaged"), 6u);
}

TEST_F(SafetyTest, ACopyThatWasNeverFinishedGoes) {
    Play("3_17");
    PlayersFile::Copy(players);
    const std::string copy = players + ".bak", own = copy + "2026", unfinished = copy + "4711";
    fs::copy_file(copy, own);
    for (const std::string& file : {unfinished, unfinished + "-journal"}) Write(file, "half");
    StartAgain();
    EXPECT_FALSE(fs::exists(unfinished) || fs::exists(unfinished + "-journal"));
    EXPECT_TRUE(fs::exists(copy) && fs::exists(own)) << "that one is whole, and the player's";
}

TEST_F(SafetyTest, ALockedFileIsNotTakenForADamagedOne) {
    Play("3_17");
    PlayersFile::Copy(players);
    server.reset();
    Database other(players);
    Transaction writing(other);
    try {
        PlayersFile::Rescue(players);
        ADD_FAILURE() << "nobody can write";
    } catch (const SqlError& error) {
        EXPECT_FALSE(error.IsDamage());
        EXPECT_NE(std::string(error.Advice()).find("占用"), std::string::npos);
    }
}

TEST_F(SafetyTest, ADiskThatFailedIsNotBelievedAgain) {
    // Nothing can be written there for good.
    fs::create_symlink("/dev/null", folder / "failing-wal");
    LogOnDisk disk((folder / "failing").string(), [] {});
    EXPECT_NO_THROW(disk.Wait(0));
    EXPECT_FALSE(disk.HasFailed());
    for (int i = 0; i < 2; ++i) EXPECT_THROW(disk.Wait(1), std::runtime_error);
    EXPECT_TRUE(disk.HasFailed());
}

TEST_F(SafetyTest, NothingIsToldThatTheDiskDoesNotKeep) {
    server.reset();
    // The database keeps its log beside the file itself, and the server waits for the one beside the link.
    fs::rename(players, folder / "elsewhere.db");
    fs::create_symlink("elsewhere.db", players);
    fs::create_symlink("/dev/null", players + "-wal");
    Restart();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Post("loginZone", Credentials().dump()).status, 500);
    EXPECT_TRUE(server->HasFailed());
}

TEST_F(SafetyTest, StaminaGrowsAgainAfterTheClockWasSetBack) {
    constexpr std::int64_t now = 1700000000000, day = 86400000, interval = 300000;
    engine::Clock::Hold(now + day);
    Login();
    StartRun();
    EXPECT_EQ(Stamina(), 15);
    engine::Clock::Hold(now);
    EXPECT_EQ(Stamina(), 15);
    engine::Clock::Hold(now + 2 * interval);
    EXPECT_EQ(Stamina(), 17);
    engine::Clock::Reset();
}

TEST_F(SafetyTest, AnUnplayedRunIsGivenBackOnce) {
    engine::Clock::Hold(1700000000000);
    Login();
    const engine::Json lost = StartRun();
    EXPECT_EQ(Stamina(), 15);
    const engine::Json next = StartRun();
    EXPECT_EQ(Stamina(), 15) << "the first was never played";
    Login();
    EXPECT_EQ(Stamina(), 20) << "nor was the second";
    Login();
    EXPECT_EQ(Stamina(), 20);
    // It was played all the same: its report had only been waiting.
    Send("gameOver", Report(next, 1, 2));
    EXPECT_EQ(Stamina(), 15);
    Send("gameOver", Report(next, 1, 2));
    Login();
    EXPECT_EQ(Stamina(), 15);
    engine::Clock::Reset();
}

}  // namespace
}  // namespace duskvale::server
