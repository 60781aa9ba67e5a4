#include <fcntl.h>
#include <gtest/gtest.h>
#include <linux/fs.h>
#include <signal.h>
#include <sys/ioctl.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <thread>

#include "server/store/Sql.h"
#include "tests/trials/Ways.h"

// Each file of a player's data, damaged in each way, and a disk without room.

namespace fs = std::filesystem;

namespace {

// What not even the owner of the machine can write. False where the file system knows no such thing.
bool Lock(const fs::path& file, bool on) {
    const int opened = open(file.c_str(), O_RDONLY);
    if (opened < 0) return false;
    int flags = 0;
    ioctl(opened, FS_IOC_GETFLAGS, &flags);
    flags = on ? flags | FS_IMMUTABLE_FL : flags & ~FS_IMMUTABLE_FL;
    const bool isDone = ioctl(opened, FS_IOC_SETFLAGS, &flags) == 0;
    close(opened);
    return isDone;
}

void Change(const fs::path& file, const std::function<void(std::string&)>& change) {
    std::ifstream in(file, std::ios::binary);
    std::string text((std::istreambuf_iterator<char>(in)), {});
    change(text);
    std::ofstream(file, std::ios::binary | std::ios::trunc) << text;
}

const std::pair<const char*, void (*)(const fs::path&)> damages[] = {
    {"emptied", [](const fs::path& file) { Change(file, [](auto& text) { text.clear(); }); }},
    {"halved", [](const fs::path& file) { Change(file, [](auto& text) { text.resize(text.size() / 2); }); }},
    {"bits flipped",
     [](const fs::path& file) {
         Change(file, [](auto& text) {
             for (std::size_t at = text.size() / 3; at < text.size(); at += text.size() / 3 + 1) text[at] ^= 4;
         });
     }},
    {"zeroed", [](const fs::path& file) { Change(file, [](auto& text) { text.assign(text.size(), '\0'); }); }},
    {"missing", [](const fs::path& file) { fs::remove(file); }},
    {"read-only", [](const fs::path& file) { Lock(file, true); }},
    {"a folder",
     [](const fs::path& file) {
         fs::remove(file);
         fs::create_directory(file);
     }},
};

// A folder of somebody who has played, ended by force, so that every file is there.
std::string MakePlayed(const std::string& folder) {
    fs::remove_all(folder);
    fs::create_directories(folder);
    Game game(folder);
    game.Expect("");
    const std::string name = ReachLobby(game);
    game.Restart();
    ReachLobby(game);
    ReachRun(game);
    game.Wait(2);
    fs::remove_all(folder + ".taken");
    fs::copy(folder, folder + ".taken", fs::copy_options::recursive);
    return name;
}

}  // namespace

TEST(Files, SurviveEachDamage) {
    const std::string folder = "trial-saves/files", taken = folder + ".taken";
    const std::string name = MakePlayed(folder);
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(taken)) {
        if (entry.is_regular_file()) files.push_back(fs::relative(entry.path(), taken));
    }
    int tried = 0, survived = 0;
    for (const fs::path& file : files) {
        for (const auto& [damage, make] : damages) {
            SCOPED_TRACE(file.string() + " " + damage);
            fs::remove_all(folder);
            fs::copy(taken, folder, fs::copy_options::recursive);
            make(folder / file);
            ++tried;
            try {
                Game game(folder);
                game.Expect("");
                if (std::string(damage) == "read-only") {
                    // The player may read what to do, and then does it.
                    game.Wait(5);
                    if (game.Shows("重试")) std::cout << file << " read-only: told\n";
                    Lock(folder / file, false);
                }
                EXPECT_EQ(ReachLobby(game), name);
                ReachRun(game);
                ++survived;
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
            Lock(folder / file, false);
        }
    }
    std::cout << files.size() << " files, " << tried << " damages, " << survived << " survived\n";
}

TEST(Files, SurviveAFullDisk) {
    const std::string folder = "trial-saves/disk";
    fs::create_directories(folder);
    umount(folder.c_str());
    if (mount("none", folder.c_str(), "tmpfs", 0, "size=4m") != 0) GTEST_SKIP() << "only root can make a small disk";
    const auto fill = [&] {
        std::ofstream file(folder + "/filler", std::ios::app);
        const std::string page(4096, 'x');
        while (file.write(page.data(), 4096).flush()) {
        }
    };
    try {
        for (int i = 0; i < Times(5); ++i) {
            // Full at the start of a newcomer, of a player, and during play.
            SCOPED_TRACE(i);
            for (const auto& entry : fs::directory_iterator(folder)) fs::remove_all(entry);
            fill();
            Game game(folder);
            game.Expect("");
            game.WaitFor("重试", 30);
            game.Picture("disk-full-newcomer");
            game.Tap("重试");
            game.WaitFor("重试", 30);
            fs::remove(folder + "/filler");
            const std::string name = ReachLobby(game);

            game.Restart(fill);
            game.Wait(5);
            game.Picture("disk-full-player");
            EXPECT_TRUE(game.Shows("重试") || game.Shows("开始游戏"));
            fs::remove(folder + "/filler");
            EXPECT_EQ(ReachLobby(game), name);

            const int run = StartQuietly(game);
            fill();
            WinQuietly(run);
            game.Wait(1);
            game.Picture("disk-full-victory");
            game.Wait(5);
            fs::remove(folder + "/filler");
            game.Wait(30);
            game.Restart();
            EXPECT_EQ(ReachLobby(game), name);
            {
                duskvale::server::Database players(folder + "/players.db");
                EXPECT_TRUE(players.Prepare("SELECT 1 FROM runs WHERE id = ? AND result IS NOT NULL", run).Step());
            }
            ReachRun(game);
        }
    } catch (const std::exception& error) {
        ADD_FAILURE() << error.what();
    }
    umount(folder.c_str());
}

TEST(Files, MayLieInAnyFolder) {
    const std::string odd[] = {"with a space",   "暮谷 的存档",           "quote's \"and\" `tick`",
                               "line\nbreak",    "-rf; $HOME & %s %n",    std::string(200, 'l'),
                               "deep/er/and/er", "a'; DROP TABLE players"};
    for (const std::string& name : odd) {
        SCOPED_TRACE(name);
        const std::string folder = "trial-saves/odd/" + name;
        fs::remove_all(folder);
        try {
            Game game(folder);
            game.Expect("");
            const std::string player = ReachLobby(game);
            game.Restart();
            EXPECT_EQ(ReachLobby(game), player);
            ReachRun(game);
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
    }
    // No folder at all: the game says so, and goes on once there is one.
    const std::string file = "trial-saves/file";
    for (const std::string& folder : {file, file + "/below"}) {
        fs::remove_all(file);
        std::ofstream(file) << "no folder";
        Game game(folder);
        game.Expect("");
        game.WaitFor("重试");
        fs::remove(file);
        ReachLobby(game);
    }
}

TEST(Files, MayBeSharedByTwoGames) {
    const std::string folder = "trial-saves/shared";
    fs::remove_all(folder);
    std::string name;
    {
        Game game(folder);
        name = ReachLobby(game);
    }
    for (int i = 0; i < Times(5); ++i) {
        const pid_t other = PlayElsewhere(folder, 1);
        std::this_thread::sleep_for(std::chrono::milliseconds(300 * i));
        {
            Game game(folder);
            game.Expect("");
            EXPECT_EQ(ReachLobby(game), name);
            game.Wait(20);
        }
        kill(other, SIGKILL);
        waitpid(other, nullptr, 0);
        Game game(folder);
        game.Expect("");
        EXPECT_EQ(ReachLobby(game), name);
    }
}
