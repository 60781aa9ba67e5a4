#include <SDL.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "engine/Engine.h"
#include "game/app/StartGame.h"
#include "game/ui/AllWindows.h"

namespace {

constexpr const char* usage =
    "duskvale [options]\n"
    "  --size WIDTHxHEIGHT  the window's size in pixels (750x1334)\n"
    "  --data FOLDER        where the player's data lies (duskvale in the XDG data folder)\n"
    "  --server ADDRESS     the game server's base address, such as https://example.org/server/client/;\n"
    "                       without it the game starts one of its own and ends it again\n"
    "  --canvas-board       plays runs on the board that lies in their window\n"
    "  --silent             without sound\n"
    "  --help               this list\n";

struct Arguments {
    engine::Engine::Options engine;
    duskvale::StartOptions game;
    bool help = false;
};

Arguments Read(int count, char** words) {
    Arguments read;
    // Content lies beside the program.
    read.engine.contentFolder = (std::filesystem::path(words[0]).parent_path() / "content").string();
    for (int i = 1; i < count; ++i) {
        const std::string name = words[i];
        const auto value = [&]() -> std::string {
            if (++i == count) throw std::invalid_argument(name + " needs a value");
            return words[i];
        };
        if (name == "--size") {
            const std::string size = value();
            int& width = read.engine.width;
            int& height = read.engine.height;
            if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width <= 0 || height <= 0)
                throw std::invalid_argument("--size needs WIDTHxHEIGHT, not " + size);
        } else if (name == "--data") {
            read.engine.dataFolder = value();
        } else if (name == "--server") {
            read.game.server = value();
        } else if (name == "--canvas-board") {
            duskvale::UIConfigs::canvasBoard = true;
        } else if (name == "--silent") {
            read.engine.sound = false;
        } else if (name == "--help") {
            read.help = true;
        } else {
            throw std::invalid_argument("unknown option " + name + "; see --help");
        }
    }
    if (read.engine.dataFolder.empty() && !read.help) {
        char* folder = SDL_GetPrefPath("", "duskvale");
        if (!folder) throw std::runtime_error(std::string("no place for the player's data: ") + SDL_GetError());
        read.engine.dataFolder = folder;
        SDL_free(folder);
    }
    return read;
}

int Play(Arguments arguments) {
    try {
        engine::Engine engine(arguments.engine);
        const duskvale::RunningGame game(engine, std::move(arguments.game));
        engine.Run();
        return 0;
    } catch (const std::exception& error) {
        // Without a picture the game cannot say it itself.
        const std::string text = std::string("游戏无法显示。请更新显卡驱动，或重新安装游戏。\n") + error.what();
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Duskvale", text.c_str(), nullptr);
        throw;
    }
}

}  // namespace

int main(int count, char** words) {
    try {
        Arguments arguments = Read(count, words);
        if (arguments.help) {
            std::fputs(usage, stdout);
            return 0;
        }
        return Play(std::move(arguments));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "duskvale: %s\n", error.what());
        return 1;
    }
}
