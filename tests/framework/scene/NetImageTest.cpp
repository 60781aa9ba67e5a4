#include "engine/draw/Image.h"
#include "engine/draw/Picture.h"
#include "game/framework/assets/Download.h"
#include "game/framework/assets/NetImage.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/time/ThreadTools.h"
#include "tests/framework/WebServer.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

class NetImageTest : public Stage {
  protected:
    NetImageTest() {
        Global::CachePath = folder.path + "cache/";
        const std::string file = folder.path + "picture.png";
        engine::SavePng({.width = 3, .height = 2, .rgba = std::vector<uint8_t>(24, 255)}, file);
        server.Get("/good", [this, png = *FileUtil::ReadFile(file)](WebServer::Visit& visit) {
            ++asked;
            visit.Answer(png);
        });
        server.Get("/broken", [](WebServer::Visit& visit) { visit.Answer("no picture"); });
        server.Start();
    }
    ~NetImageTest() override { Session::EndGame(); }
    NetImage& Make() {
        NetImage& image = Picture(Root(), "picture").object().Add<NetImage>();
        image.onLoadComplete = [this](bool isSuccess, NetImage&) { results.push_back(isSuccess); };
        return image;
    }
    void WaitForResults(std::size_t count) {
        for (int i = 0; i < 5000 && results.size() < count; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Frames();
        }
        ASSERT_EQ(results.size(), count);
    }

    std::vector<bool> results;
    std::atomic<int> asked = 0;
    WebServer server;
};

TEST_F(NetImageTest, FetchesEachPictureOnce) {
    NetImage& first = Make();
    first.LoadImage(server.address + "/good");
    first.LoadImage(server.address + "/good");
    WaitForResults(1);
    EXPECT_TRUE(results[0]);
    EXPECT_TRUE(first.object().Get<engine::Image>()->sprite);
    EXPECT_EQ(first.nativeSize, (engine::Vec2{3, 2}));

    NetImage& second = Make();
    second.LoadImage(server.address + "/good");
    EXPECT_TRUE(second.object().Get<engine::Image>()->sprite);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(results.size(), 2u) << "told of what was there already";
    second.LoadImage(server.address + "/good");
    EXPECT_EQ(results.size(), 3u);
    second.LoadImage("");
    EXPECT_FALSE(second.object().Get<engine::Image>()->sprite);
}

TEST_F(NetImageTest, TriesAgainAfterAFailure) {
    NetImage& image = Make();
    for (const char* path : {"/missing", "/missing", "/broken", "/broken"}) {
        image.LoadImage(server.address + path);
        WaitForResults(results.size() + 1);
        EXPECT_FALSE(results.back());
    }
    image.LoadImage(server.address + "/good");
    WaitForResults(5);
    EXPECT_TRUE(results.back());
}

}  // namespace
}  // namespace duskvale
