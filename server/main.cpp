#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>
#include <thread>

#include "engine/base/Json.h"
#include "server/GameServer.h"

namespace {

constexpr const char* usage =
    "duskvale-server [options]\n"
    "Keeps the players of this machine and answers the game's requests.\n"
    "  --database FILE      where the players are kept (duskvale.db)\n"
    "  --tables FILE        the configuration tables that the game downloads (content/config.json)\n"
    "  --rules FILE         what a new player owns, prices and rewards (content/server.json)\n"
    "  --port N             listen on this port in place of a free one\n"
    "  --end-with-parent    end when the program that started this one has ended\n";

volatile std::sig_atomic_t stopped = 0;

struct Options {
    std::string database = "duskvale.db";
    std::string tables = "content/config.json";
    std::string rules = "content/server.json";
    int port = 0;
    bool endWithParent = false;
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
        } else if (name == "--end-with-parent") {
            options.endWithParent = true;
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

}  // namespace

int main(int count, char** arguments) {
    const pid_t parent = getppid();
    try {
        const Options options = ReadOptions(count, arguments);
        if (options.help) {
            std::cout << usage;
            return 0;
        }
        duskvale::server::GameServer server(options.database, ReadJson(options.tables), ReadJson(options.rules));
        std::signal(SIGTERM, [](int) { stopped = 1; });
        std::signal(SIGINT, [](int) { stopped = 1; });
        server.Start(options.port);
        std::cout << "listening on " << server.Address() << std::endl;
        while (!stopped && !(options.endWithParent && getppid() != parent)) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        // Without waiting for connections that the game holds open: what was answered is in the database.
        std::_Exit(0);
    } catch (const std::exception& error) {
        std::cerr << "duskvale-server: " << error.what() << "\n";
        return 1;
    }
}
