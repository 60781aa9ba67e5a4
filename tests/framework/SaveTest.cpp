#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <random>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/save/PlayerPrefsTools.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"
#include "tests/framework/TestFolder.h"

namespace duskvale {
namespace {

using engine::Json;

template <int>
struct Store : IStorable {
    static inline std::shared_ptr<Store> Instance;
    std::int64_t version = 0;
    std::vector<std::int64_t> items;

    void Members(engine::JsonMembers& json) override {
        json("version", version);
        json("items", items);
    }
    void LoadSuc() override { Instance = std::static_pointer_cast<Store>(shared_from_this()); }
};
using Goods = Store<0>;
using Cards = Store<1>;

class SaveTest : public testing::Test {
  protected:
    void SetUp() override {
        Restart();
        engine::Clock::Hold(1'700'000'000'000);
        engine::Log::SetReceiver(
            [this](engine::LogKind, const std::string& text, const std::string&) { log += text + "\n"; });
    }
    void TearDown() override {
        engine::Log::SetReceiver(nullptr);
        Session::EndGame();
        engine::Clock::Reset();
    }

    // What a new start of the game finds.
    void Restart() {
        Session::EndGame();
        Global::savePath = folder.path;
    }
    void LogIn(std::int32_t userId) {
        PlayerPrefsTools::ResetNowUser(userId);
        PlayerPrefsTools::InitSaveNode<Goods>("goods");
    }
    void PassSecond() {
        engine::Clock::Advance(1000);
        FM::Update();
    }
    std::string PathOf(const std::string& name, const std::string& user = "12/") const {
        return folder.path + user + Des::Md5(name);
    }
    // Lets seconds pass until the file holds the version; the writer works beside the game.
    bool IsFlushed(const std::string& name, std::int64_t version) {
        for (int i = 0; i < 5000; ++i) {
            PassSecond();
            auto text = FileUtil::ReadFile(PathOf(name));
            if (text && Tools::DecodeStringDataJson(*text)["version"] == version) return true;
            usleep(1000);
        }
        return false;
    }
    static void Save(std::int64_t version) {
        Goods::Instance->version = version;
        PlayerPrefsTools::Save(*Goods::Instance);
    }

    TestFolder folder;
    std::string log;
};

TEST_F(SaveTest, AFirstStartWritesDefaultsAndASaveWaitsForTheFlush) {
    LogIn(12);
    auto stored = [this] { return Tools::DecodeStringDataJson(*FileUtil::ReadFile(PathOf("goods")))["version"]; };
    EXPECT_EQ(stored(), 0);
    Save(1);
    Save(2);
    Goods::Instance->version = 3;
    EXPECT_EQ(stored(), 0);
    EXPECT_TRUE(IsFlushed("goods", 2));
    Save(4);
    PlayerPrefsTools::TrySaveAll();
    Restart();
    LogIn(12);
    EXPECT_EQ(Goods::Instance->version, 4);
}

TEST_F(SaveTest, ClearingGivesFirstValuesBackAndLeavesTheFiles) {
    LogIn(12);
    Save(3);
    PlayerPrefsTools::TrySaveAll();
    Save(4);
    PlayerPrefsTools::ClearAll();
    EXPECT_EQ(Goods::Instance->version, 0);
    PlayerPrefsTools::TrySaveAll();
    Restart();
    LogIn(12);
    EXPECT_EQ(Goods::Instance->version, 3);
}

TEST_F(SaveTest, PlayersOfTwoServersDoNotMix) {
    LogIn(12);
    Save(1);
    Restart();
    Global::serverFolder = "servers/other/";
    LogIn(12);
    EXPECT_EQ(Goods::Instance->version, 0);
    Save(2);
    Restart();
    Global::serverFolder.clear();
    LogIn(12);
    EXPECT_EQ(Goods::Instance->version, 1);
}

TEST_F(SaveTest, EachUserKeepsHisOwnDataAcrossASwitch) {
    LogIn(12);
    Save(1);
    std::shared_ptr<Goods> old = Goods::Instance;
    PlayerPrefsTools::ResetNowUser(13);
    // A late answer of the server still writes the old user's store.
    old->version = 99;
    PlayerPrefsTools::Save(*old);
    PlayerPrefsTools::InitSaveNode<Goods>("goods");
    EXPECT_EQ(Goods::Instance->version, 0);
    LogIn(12);
    EXPECT_EQ(Goods::Instance->version, 1);
}

TEST_F(SaveTest, AnUnregisteredStoreGetsItsNodeWithTheFirstSave) {
    LogIn(12);
    Save(5);
    PlayerPrefsTools::ResetNowUser(12);
    Goods fresh;
    fresh.version = 6;
    PlayerPrefsTools::Save(fresh);
    EXPECT_EQ(Goods::Instance->version, 5);
    Cards unknown;
    PlayerPrefsTools::Save(unknown);
    PlayerPrefsTools::TrySaveAll();
    EXPECT_EQ(Tools::DecodeStringDataJson(*FileUtil::ReadFile(PathOf("goods")))["version"], 6);
    EXPECT_TRUE(FileUtil::ReadFile(PathOf(PlayerPrefsTools::GetTypeName(typeid(Cards)))));
}

TEST_F(SaveTest, ADamagedFileGivesADefaultObjectAndStaysUntilTheNextSave) {
    const std::string damages[] = {"ab!c", "zz", Tools::EncodeStringData(Json(), false),
                                   Tools::EncodeStringData({{"version", "many"}}, false),
                                   Tools::EncodeStringData({{"version", 3}}, false).substr(0, 12)};
    for (const std::string& damage : damages) {
        Restart();
        FileUtil::SaveFile(folder.path + "12/", Des::Md5("goods"), damage);
        Goods::Instance = nullptr;
        LogIn(12);
        ASSERT_TRUE(Goods::Instance) << damage;
        EXPECT_EQ(Goods::Instance->version, 0);
        EXPECT_EQ(FileUtil::ReadFile(PathOf("goods")), damage);
    }
}

TEST_F(SaveTest, AFailedWriteIsRepeatedAndStopsNoOther) {
    LogIn(12);
    PlayerPrefsTools::InitSaveNode<Cards>("card");
    // A folder in the place of the file cannot be replaced by one. It is the first to be written.
    FileUtil::DelFile(PathOf("card"));
    std::filesystem::create_directories(PathOf("card") + "/blocked");
    Save(1);
    Cards::Instance->version = 1;
    PlayerPrefsTools::Save(*Cards::Instance);
    EXPECT_TRUE(IsFlushed("goods", 1));
    FileUtil::DelDirectory(PathOf("card"));
    EXPECT_TRUE(IsFlushed("card", 1));
}

TEST_F(SaveTest, AFullDiskStillTakesWhatMustNotBeLost) {
    const std::string disk = folder.path + "disk/";
    std::filesystem::create_directories(disk);
    if (mount("none", disk.c_str(), "tmpfs", 0, "size=1m") != 0) GTEST_SKIP() << "only root can make a small disk";
    Global::savePath = disk;
    LogIn(12);
    Save(1);
    PlayerPrefsTools::TrySaveAll();
    std::ofstream filler(disk + "filler");
    const std::string page(4096, 'x');
    while (filler.write(page.data(), 4096).flush()) {
    }
    Goods::Instance->items.assign(5000, 7);
    Save(2);
    PlayerPrefsTools::TrySaveAll();
    Session::EndGame();
    Global::savePath = disk;
    LogIn(12);
    EXPECT_EQ(Goods::Instance->version, 2);
    EXPECT_EQ(Goods::Instance->items.size(), 5000u);
    Session::EndGame();
    filler.close();
    EXPECT_EQ(umount(disk.c_str()), 0);
}

TEST_F(SaveTest, AnIgnoringNodeDropsSavesThatComeTooSoon) {
    PlayerPrefsTools::ResetNowUser(12);
    PlayerPrefsTools::InitSaveNode<Goods>("goods", 100, PlayerPrefsTools::OftenHandler::Ignore);
    auto stored = [&] {
        PlayerPrefsTools::TrySaveAll();
        return Tools::DecodeStringDataJson(*FileUtil::ReadFile(PathOf("goods")))["version"];
    };
    Save(1);
    EXPECT_EQ(stored(), 0);
    Goods::Instance->version = 2;
    PlayerPrefsTools::Save(*Goods::Instance, true);
    Save(3);
    EXPECT_EQ(stored(), 3);
    engine::Clock::Advance(100);
    Save(4);
    EXPECT_EQ(stored(), 4);
}

TEST_F(SaveTest, DeviceSettingsAreReadableAndKeepTheirSwitches) {
    bool bloom = false;
    auto start = [&] {
        GlobalData::hooks = {[] { return 6; }, [&](bool on) { bloom = on; }, [] {}};
        PlayerPrefsTools::InitSaveNode<GlobalData>("global", 100, PlayerPrefsTools::OftenHandler::SaveInMemory, true);
    };
    start();
    EXPECT_TRUE(GlobalData::Instance->music && GlobalData::Instance->sound && !bloom);
    EXPECT_EQ(GlobalData::Instance->GetNowAccount(), nullptr);
    GlobalData& settings = *GlobalData::Instance;
    settings.accounts[12] = {12, "ling", "", {2001, 2, 3}};
    settings.nowUserId = 12;
    settings.sound = false;
    settings.lightState = 1;
    settings.SetWindowActionState(UserWindowAction::ClickPurchaseWindowInfo, true);
    settings.Save();
    PlayerPrefsTools::TrySaveAll();

    Json stored = Json::parse(*FileUtil::ReadFile(PathOf("global", "")));
    EXPECT_EQ(stored["music"], 1);
    EXPECT_EQ(stored["sound"], 0);
    EXPECT_EQ(stored["accounts"]["12"]["birthday"], "2001-02-03T00:00:00");

    Restart();
    start();
    const GlobalData& again = *GlobalData::Instance;
    EXPECT_TRUE(bloom && again.music && !again.sound);
    ASSERT_NE(again.GetNowAccount(), nullptr);
    EXPECT_EQ(again.GetNowAccount()->birthday, (DateTime{2001, 2, 3}));
    EXPECT_TRUE(GlobalData::Instance->GetWindowActionState(UserWindowAction::ClickPurchaseWindowInfo));
    EXPECT_EQ(log.find("ling"), std::string::npos) << "personal data in the log";
}

// Saves as fast as it can until it is killed. The items depend on the version, so that a mixture would show.
template <class T>
void Change(std::int64_t version) {
    T::Instance->version = version;
    T::Instance->items.assign(static_cast<std::size_t>(version * 37 % 5000), version);
    PlayerPrefsTools::Save(*T::Instance);
}

template <class T>
void ExpectWhole(std::int64_t oldest) {
    const T& store = *T::Instance;
    EXPECT_GE(store.version, oldest);
    EXPECT_EQ(store.items,
              std::vector<std::int64_t>(static_cast<std::size_t>(store.version * 37 % 5000), store.version));
}

TEST_F(SaveTest, AKillAtAnyMomentLeavesEachStoreOldOrNew) {
    std::mt19937 random(1);
    std::int64_t oldest = 0, savedWhileRunning = 0;
    for (int round = 0; round < 200; ++round) {
        Restart();
        LogIn(12);
        PlayerPrefsTools::InitSaveNode<Cards>("card");
        ASSERT_EQ(log.find("失败"), std::string::npos) << log;
        ExpectWhole<Goods>(oldest);
        ExpectWhole<Cards>(oldest);
        std::int64_t now = std::max(Goods::Instance->version, Cards::Instance->version);
        savedWhileRunning += now > oldest;
        oldest = std::min(Goods::Instance->version, Cards::Instance->version);

        int begun[2];
        ASSERT_EQ(pipe(begun), 0);
        pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0) {
            for (std::int64_t version = now + 1;; ++version) {
                Change<Goods>(version);
                Change<Cards>(version);
                PlayerPrefsTools::TrySaveAll();
                if (version == now + 1 && write(begun[1], "!", 1) != 1) _exit(1);
            }
        }
        // Any moment once it is at work, however long a busy machine lets it wait.
        close(begun[1]);
        char sign;
        EXPECT_EQ(read(begun[0], &sign, 1), 1);
        close(begun[0]);
        usleep(random() % 8000);
        ::kill(game, SIGKILL);
        int status = 0;
        ASSERT_EQ(waitpid(game, &status, 0), game);
        ASSERT_TRUE(WIFSIGNALED(status));
    }
    EXPECT_GT(savedWhileRunning, 50) << "the kills came too early to mean anything";
}

}  // namespace
}  // namespace duskvale
