#include <unistd.h>

#include <deque>
#include <filesystem>

#include "engine/base/Clock.h"
#include "game/data/config/GameConfig.h"
#include "game/data/config/GoodsManager.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Release.h"
#include "game/framework/save/FileUtil.h"
#include "tests/data/Bundle.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ConfigSyncTest : public BundleTest {
  protected:
    ConfigSyncTest() {
        engine::Clock::Hold(0);
        Global::savePath = folder + "/";
        GameConfig::outside.fetch = [this](const std::string& url, std::function<void(const std::string*)> done) {
            urls.push_back(url);
            waiting.push_back(std::move(done));
        };
        GameConfig::outside.confirm = [this](const std::string& text, std::function<void()> closed) {
            questions.push_back(text);
            closeQuestion = std::move(closed);
        };
        EM::Add<ConfigSynced>({}, [this] { ++ready; });
    }
    ~ConfigSyncTest() override {
        std::filesystem::remove_all(folder);
        engine::Clock::Reset();
    }

    void Answer(const std::string* body) {
        auto done = std::move(waiting.front());
        waiting.pop_front();
        done(body);
    }
    void Pass(int ms) {
        engine::Clock::Advance(ms);
        FM::Update();
    }
    std::string File(const std::string& name) { return FileUtil::ReadFile(Global::savePath + name).value_or("none"); }

    const std::string folder = std::filesystem::temp_directory_path() / ("config-test-" + std::to_string(getpid()));
    std::vector<std::string> urls, questions;
    std::deque<std::function<void(const std::string*)>> waiting;
    std::function<void()> closeQuestion;
    int ready = 0;
};

TEST_F(ConfigSyncTest, DownloadsAnnouncesAndKeepsACopy) {
    Release::server = "https://play.example/server/client/";
    GameConfig::SyncConfig();
    EXPECT_THAT(urls, ElementsAre("https://play.example/server/configFileInfo/download/"));
    const std::string body = Pack(R"({"goods": [{"id": 15, "goodsName": "gem"}]})");
    Answer(&body);
    EXPECT_EQ(ready, 1);
    EXPECT_EQ(File(".cfg"), body);
    EXPECT_EQ(File(".cfg_version"), "10");
    EXPECT_EQ(GoodsManager::GetGameGoods(15)->goodsName, "gem");
}

TEST_F(ConfigSyncTest, AsksAfterThreeFailuresAndStartsAnewTwoSecondsLater) {
    GameConfig::SyncConfig();
    const std::string old = "old copy", damaged = "#damaged#";
    FileUtil::SaveFile(Global::savePath, ".cfg", old);
    Answer(nullptr);
    Answer(&damaged);  // what does not decode is a failed attempt too, and leaves the copy alone
    EXPECT_THAT(questions, IsEmpty());
    Answer(nullptr);
    EXPECT_THAT(questions, ElementsAre("请检查网络链接，稍后重试"));
    EXPECT_EQ(urls.size(), 3u);
    EXPECT_EQ(File(".cfg"), old);
    closeQuestion();
    Pass(1999);
    EXPECT_EQ(urls.size(), 3u);
    Pass(1);
    EXPECT_EQ(urls.size(), 4u);
    const std::string body = Pack("{}");
    Answer(nullptr);
    Answer(&body);
    EXPECT_EQ(questions.size(), 1u);
    EXPECT_EQ(ready, 1);
}

TEST_F(ConfigSyncTest, ABundleWithoutAllItsTablesIsAFailure) {
    GameConfig::outside.tables = {"goods", "names"};
    GameConfig::SyncConfig();
    for (const char* text : {"{}", R"({"goods": [{"id": 1}]})", R"({"goods": [{"id": 1}], "names": null})"}) {
        const std::string body = Pack(text);
        Answer(&body);
    }
    EXPECT_EQ(questions.size(), 1u);
    EXPECT_EQ(ready, 0);
    closeQuestion();
    Pass(2000);
    const std::string body = Pack(R"({"goods": [{"id": 1}], "names": []})");
    Answer(&body);
    EXPECT_EQ(ready, 1) << "an empty one is there";
}

TEST_F(ConfigSyncTest, TablesAskedForTooEarlyComeLater) {
    EXPECT_EQ(GoodsManager::GetGameGoods(1), nullptr);
    EXPECT_THAT(questions, ElementsAre("配置加载失败,请重启游戏尝试"));
    Load(R"({"goods": [{"id": 1}]})");
    EXPECT_NE(GoodsManager::GetGameGoods(1), nullptr);
}

TEST_F(ConfigSyncTest, HandsEachTableOutOnce) {
    struct Row {
        int id = 0;
        int Id() const { return id; }
        void Members(engine::JsonMembers& json) { json("id", id); }
    };
    Load(R"({"rows": [{"id": 2}, {"id": 1}], "nothing": null, "broken": [{"id": "x"}]})");
    EXPECT_EQ((GameConfig::LoadKeyed<int, Row>("rows").begin()->first), 2);
    EXPECT_TRUE((GameConfig::LoadKeyed<int, Row>("rows").empty()));
    EXPECT_TRUE((GameConfig::LoadKeyed<int, Row>("nothing").empty()));
    EXPECT_THAT(errors, ElementsAre("没有找到配置:rows", "加载配置文件失败:nothing"));
    EXPECT_TRUE((GameConfig::LoadKeyed<int, Row>("broken").empty()));
}

}  // namespace
}  // namespace duskvale
