#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "server/GameServer.h"
#include "server/store/PlayersFile.h"
#include "server/store/Sql.h"

namespace {

constexpr const char* usage =
    "duskvale-server [options]\n"
    "Keeps the players of this machine and answers the game's requests.\n"
    "  --database FILE      where the players are kept (duskvale.db)\n"
    "  --tables FILE        the configuration tables that the game downloads (content/config.json)\n"
    "  --rules FILE         what a new player owns, prices and rewards (content/server.json)\n"
    "  --port N             listen on this port in place of a free one\n"
    "  --end-with PROCESS   end when the program of this number has ended, which has started this one\n"
    "The first line of output says \"listening on ADDRESS\". Lines before it are for the player, and the last one "
    "says\n"
    "why the server ends when it cannot start.\n";

volatile std::sig_atomic_t stopped = 0;

struct Options {
    std::string database = "duskvale.db";
    std::string tables = "content/config.json";
    std::string rules = "content/server.json";
    int port = 0;
    pid_t parent = 0;
    bool help = false;
};

Options ReadOptions(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        const auto value = [&]() -> std::string {
            if (++i == count) throw std::invalid_argument(name + " needs a value");
            return arguments[i];
        };
        if (name == "--database") {
            options.database = value();
        } else if (name == "--tables") {
            options.tables = value();
        } else if (name == "--rules") {
            options.rules = value();
        } else if (name == "--port") {
            options.port = std::stoi(value());
        } else if (name == "--end-with") {
            options.parent = std::stoi(value());
        } else if (name == "--help") {
            options.help = true;
        } else {
            throw std::invalid_argument("unknown option " + name + "; see --help");
        }
    }
    return options;
}

engine::Json ReadJson(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + " cannot be read");
    try {
        return engine::Json::parse(file);
    } catch (const std::exception& error) {
        throw std::runtime_error(path + ": " + error.what());
    }
}

// Each player of a live match keeps one open.
void AllowManyConnections() {
    rlimit handles{};
    if (getrlimit(RLIMIT_NOFILE, &handles) != 0) return;
    handles.rlim_cur = handles.rlim_max;
    setrlimit(RLIMIT_NOFILE, &handles);
}

// What the log tells must not fill the disk: one that has become long is begun anew. That works only for a file that is
// appended to.
void KeepLogShort() {
    constexpr off_t longest = 5 << 20;
    struct stat log {};
    const bool isLong = fstat(STDERR_FILENO, &log) == 0 && S_ISREG(log.st_mode) && log.st_size > longest;
    const bool isAppended = isLong && (fcntl(STDERR_FILENO, F_GETFL) & O_APPEND) != 0;
    if (isAppended && ftruncate(STDERR_FILENO, 0) != 0) std::cerr << "the log cannot be begun anew\n";
}

}  // namespace

int main(int count, char** arguments) {
    using duskvale::server::PlayersFile;
    try {
        const Options options = ReadOptions(count, arguments);
        if (options.help) {
            std::cout << usage;
            return 0;
        }
        if (const std::string notice = PlayersFile::Rescue(options.database); !notice.empty()) {
            std::cout << notice << std::endl;
        }
        duskvale::server::GameServer server(options.database, ReadJson(options.tables), ReadJson(options.rules));
        const std::filesystem::path content = std::filesystem::path(options.tables).parent_path();
        server.ServePictures(content / "pictures");
        server.ServePolicy(content / "privacyPolicy.txt");
        std::signal(SIGTERM, [](int) { stopped = 1; });
        std::signal(SIGINT, [](int) { stopped = 1; });
        AllowManyConnections();
        server.Start(options.port);
        std::cout << "listening on " << server.Address() << std::endl;
        PlayersFile::Copy(options.database);
        constexpr std::int64_t aDay = 24 * 3600 * 1000;
        std::int64_t copied = engine::Clock::MonotonicMs();
        while (!stopped && (options.parent == 0 || getppid() == options.parent)) {
            // Who runs a server for others keeps its log himself.
            if (options.parent != 0) KeepLogShort();
            if (engine::Clock::MonotonicMs() - copied > aDay) {
                PlayersFile::Copy(options.database);
                copied = engine::Clock::MonotonicMs();
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        PlayersFile::Copy(options.database);
        server.Rest();
        // Without waiting for connections that the game holds open: what was answered is in the database.
        std::_Exit(0);
    } catch (const duskvale::server::SqlError& error) {
        std::cerr << "duskvale-server: " << error.what() << "\n";
        std::cout << error.Advice() << std::endl;
    } catch (const std::exception& error) {
        std::cerr << "duskvale-server: " << error.what() << "\n";
    }
    return 1;
}
