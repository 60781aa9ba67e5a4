// Bundles that a disk or a broken download has damaged.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include "tests/journeys/Arrive.h"

namespace {

namespace fs = std::filesystem;

std::string Read(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

void Write(const fs::path& file, const std::string& bytes) {
    fs::remove(file);  // first: it is a link to the good one
    std::ofstream(file, std::ios::binary) << bytes;
}

struct Content {
    fs::path folder = "damaged-content";
    Content() {
        fs::remove_all(folder);
        fs::copy("content", folder, fs::copy_options::recursive | fs::copy_options::create_hard_links);
    }
    ~Content() { fs::remove_all(folder); }
};

}  // namespace

TEST(Damage, IsToldAndLeavesAWayOn) {
    const Content content;
    Game game;
    game.Expect("is damaged");
    game.Expect("can't read");
    game.Expect("ab加载失败");
    const auto missing = [](const std::string&) { return std::string(); };
    const auto halved = [](const std::string& good) { return good.substr(0, good.size() / 2); };
    const auto flipped = [](const std::string& whole) {
        std::string good = whole;
        good[good.size() / 2] ^= 4;
        return good;
    };
    const struct {
        const char* file;
        std::string (*damage)(const std::string&);
    } cases[] = {
        {"boot/index.json", missing},
        {"progress/index.json", missing},
        {"prefabs/templates/button.json", halved},
        {"progress/templates/label.json", flipped},
        {"com_ui_atlas/page0.pixels", flipped},
        {"configs/texts/zh_cn.txt", halved},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.file);
        const fs::path file = content.folder / "bundles" / each.file;
        const std::string good = Read(file);
        ASSERT_FALSE(good.empty());
        if (const std::string bad = each.damage(good); bad.empty())
            fs::remove(file);
        else
            Write(file, bad);
        game.Restart(content.folder);
        game.WaitFor("重试");
        game.Wait(1);
        game.Picture("damage");
        game.Tap("重试");
        game.WaitFor("重试");
        game.Wait(0.5);
        Write(file, good);
        game.Tap("重试");
        game.WaitFor("开始游戏");
    }
}
