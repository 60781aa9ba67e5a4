#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <limits>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "server/GameServer.h"
#include "server/store/PlayersFile.h"
#include "server/store/Sql.h"

namespace {

constexpr const char* usage = R"(duskvale-server [options]
Keeps the players of this machine and answers the game's requests.
  --database FILE      where the players are kept (duskvale.db)
  --tables FILE        the configuration tables that the game downloads (content/config.json)
  --rules FILE         what a new player owns, prices and rewards (content/server.json)
  --port N             listen on this port in place of a free one, and on the next for live matches
  --end-with PROCESS   end when the program of this number has ended, which has started this one
One line of output says "listening on ADDRESS". All others are for the player, as when his data cannot be used.
What happens is told on the standard error output.
)";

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
        const auto number = [&](int least, int most) {
            const std::string text = value();
            int given = 0;
            const char* const end = text.data() + text.size();
            const auto [stop, error] = std::from_chars(text.data(), end, given);
            if (error != std::errc() || stop != end || given < least || given > most)
                throw std::invalid_argument(name + " needs a number from " + std::to_string(least) + " to " +
                                            std::to_string(most) + ", not \"" + text + "\"");
            return given;
        };
        if (name == "--database") {
            options.database = value();
        } else if (name == "--tables") {
            options.tables = value();
        } else if (name == "--rules") {
            options.rules = value();
        } else if (name == "--port") {
            options.port = number(0, 65534);
        } else if (name == "--end-with") {
            options.parent = number(1, std::numeric_limits<pid_t>::max());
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

// Unlike std::cerr, this writes again after a failure, such as a full disk.
void WriteLine(const std::string& line) {
    std::fputs((line + "\n").c_str(), stderr);
}

// With the time, so that a player's question can be looked up.
void WriteLog(engine::LogKind, const std::string& text, const std::string&) {
    const std::time_t now = engine::Clock::UnixMs() / 1000;
    std::tm local{};
    localtime_r(&now, &local);
    std::ostringstream line;
    line << std::put_time(&local, "%F %T ") << text;
    WriteLine(line.str());
}

// What the log tells must not fill the disk: one that has become long is begun anew. That works only for a file that is
// appended to.
void KeepLogShort() {
    constexpr off_t longest = 5 << 20;
    struct stat log {};
    const bool isLong = fstat(STDERR_FILENO, &log) == 0 && S_ISREG(log.st_mode) && log.st_size > longest;
    const bool isAppended = isLong && (fcntl(STDERR_FILENO, F_GETFL) & O_APPEND) != 0;
    if (isAppended && ftruncate(STDERR_FILENO, 0) != 0) WriteLine("the log cannot be begun anew");
}

}  // namespace

int main(int count, char** arguments) {
    using duskvale::server::PlayersFile;
    try {
        std::signal(SIGPIPE, SIG_IGN);  // whoever reads the log may end first
        engine::Log::SetReceiver(WriteLog);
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
            if (server.HasFailed()) throw std::runtime_error("the disk has failed; start the server again");
            // Who runs a server for others keeps its log himself.
            if (options.parent != 0) KeepLogShort();
            if (engine::Clock::MonotonicMs() - copied > aDay) {
                PlayersFile::Copy(options.database);
                copied = engine::Clock::MonotonicMs();
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        PlayersFile::Copy(options.database);
        return 0;
    } catch (const duskvale::server::SqlError& error) {
        WriteLine("duskvale-server: " + std::string(error.what()));
        std::cout << error.Advice() << std::endl;
    } catch (const std::exception& error) {
        WriteLine("duskvale-server: " + std::string(error.what()));
    }
    return 1;
}
