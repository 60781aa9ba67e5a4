// Damages one file of the content after the other: the game either says so or reaches the lobby without it.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <string>
#include <vector>

#include "tests/journeys/Arrive.h"

namespace {

namespace fs = std::filesystem;

const fs::path folder = "damaged-bundles";

std::string Read(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

void Write(const fs::path& file, const std::string& bytes) {
    fs::remove(file);  // first: it is a link to the good one
    std::ofstream(file, std::ios::binary) << bytes;
}

// Ninety files, from all bundles.
std::vector<fs::path> Victims() {
    constexpr std::size_t count = 90;
    std::vector<fs::path> all, some;
    for (const auto& entry : fs::recursive_directory_iterator(folder / "bundles"))
        if (entry.is_regular_file()) all.push_back(entry.path());
    std::sort(all.begin(), all.end());
    for (std::size_t i = 0; i < count; ++i) some.push_back(all[i * all.size() / count]);
    return some;
}

}  // namespace

TEST(Bundles, AreDamaged) {
    const std::function<void(const fs::path&, const std::string&)> damages[] = {
        [](const fs::path& file, const std::string&) { fs::remove(file); },
        [](const fs::path& file, const std::string&) { Write(file, ""); },
        [](const fs::path& file, const std::string& good) { Write(file, good.substr(0, good.size() / 2)); },
        [](const fs::path& file, std::string good) {
            if (!good.empty()) good[good.size() / 2] ^= 4;
            Write(file, good);
        }};
    fs::remove_all(folder);
    fs::copy("content", folder, fs::copy_options::recursive | fs::copy_options::create_hard_links);
    Game game;
    for (const char* error : {"damaged", "can't read", "ab加载失败", "is broken", "sound", "parse error", "no sprite"})
        game.Expect(error);
    Arrive(game);
    int told = 0, played = 0;
    for (const fs::path& file : Victims()) {
        const std::string good = Read(file);
        for (const auto& damage : damages) {
            SCOPED_TRACE(file.string());
            damage(file, good);
            game.Restart(folder);
            game.WaitUntil([&] { return game.Shows("重试") || game.Shows("开始游戏"); }, file.string(), 20);
            if (game.Shows("重试")) {
                ++told;
            } else {
                game.Tap("开始游戏");
                game.WaitFor("lobby");
                game.Wait(1);
                game.Tap("征途");
                game.WaitFor("出发");
                ++played;
            }
            Write(file, good);
        }
    }
    std::printf("%d told, %d played\n", told, played);
    fs::remove_all(folder);
}
