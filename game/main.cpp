#include <SDL.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <string>

#include "engine/Engine.h"
#include "game/app/StartGame.h"

namespace {

// Content lies beside the program; saves go to the user's own folder.
engine::Engine::Options ReadOptions(int count, char** arguments) {
    engine::Engine::Options options;
    options.contentFolder = (std::filesystem::path(arguments[0]).parent_path() / "content").string();
    if (char* folder = SDL_GetPrefPath("", "duskvale")) {
        options.dataFolder = folder;
        SDL_free(folder);
    }
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        const auto value = [&]() -> std::string {
            if (++i == count) throw std::invalid_argument(name + " needs a value");
            return arguments[i];
        };
        if (name == "--size") {
            const std::string size = value();
            if (std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height) != 2)
                throw std::invalid_argument("--size needs WIDTHxHEIGHT, not " + size);
        } else if (name == "--data") {
            options.dataFolder = value();
        } else if (name == "--silent") {
            options.sound = false;
        } else {
            throw std::invalid_argument(
                "Usage: duskvale [--size WIDTHxHEIGHT] [--data FOLDER] [--silent]\n"
                "  --size    the window's size in pixels\n"
                "  --data    where saved games lie\n"
                "  --silent  without sound");
        }
    }
    return options;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        engine::Engine engine(ReadOptions(count, arguments));
        duskvale::StartGame(engine);
        engine.Run();
        duskvale::EndGame();
        return 0;
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
