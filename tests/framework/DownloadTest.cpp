/*
 * Tests downloads against a web server that the fixture starts, with a cache folder of its own for
 * each test. Fetch starts a Download, waits for one of its callbacks and gives back the bytes or
 * "failed". The tests judge by that, by the requests and ranges the server noted and by the files
 * left in the cache. The last two cover disposal and the queue that shares transfers.
 */
#include "game/framework/assets/Download.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/ThreadTools.h"
#include "tests/framework/TestFolder.h"
#include "tests/framework/WebServer.h"

namespace duskvale {
namespace {

class DownloadTest : public testing::Test {
  protected:
    void SetUp() override {
        Session::EndGame();
        Global::CachePath = folder.path + "cache/";
        server.Get("/file", [this](WebServer::Visit& visit) {
            ++requests;
            lastRange = visit.range;
            visit.Answer(content);
        });
        // Sends everything, whatever was asked for.
        server.Get("/whole", [this](WebServer::Visit& visit) {
            visit.range.clear();
            visit.Answer(content);
        });
        server.Get("/slow", [](WebServer::Visit& visit) {
            // Promises 1000 bytes but sends one every 20 ms, so a whole transfer would take some
            // 20 seconds. The loop ends when writing fails.
            visit.out << "HTTP/1.1 200 \r\nContent-Length: 1000\r\n\r\n";
            while (visit.out << "x" << std::flush) std::this_thread::sleep_for(std::chrono::milliseconds(20));
        });
        server.Start();
    }
    // This runs before the members are destroyed, so the game ends while folder and server still
    // exist.
    void TearDown() override { Session::EndGame(); }

    // The file, or "failed".
    std::string Fetch(const std::string& path, const std::string& code) {
        std::string result;
        Download download;
        download.Success = [&](const std::string& bytes) { result = bytes; };
        download.Error = [&] { result = "failed"; };
        download.Load(server.address + path, code);
        // An empty result means that no answer has come yet, so a file without bytes could not be
        // fetched this way.
        WaitFor([&] { return !result.empty(); });
        return result;
    }
    std::size_t FilesLeft() const {
        return static_cast<std::size_t>(std::distance(std::filesystem::directory_iterator(Global::CachePath), {}));
    }

    TestFolder folder;
    // The last three bytes differ from the rest, so a file cut short or put together wrongly does
    // not match.
    std::string content = std::string(300000, 'a') + "end";
    std::atomic<int> requests = 0;
    std::string lastRange;
    // Declared last and so destroyed first, before the content and counters that its handlers use.
    WebServer server;
};

TEST_F(DownloadTest, ChecksWhatItFetched) {
    EXPECT_EQ(Fetch("/file", ""), content);
    EXPECT_EQ(Fetch("/file", Des::Md5(content)), content);
    EXPECT_EQ(Fetch("/file", Des::Md5("another")), "failed");
    EXPECT_EQ(Fetch("/missing", ""), "failed");
    // The code also names the file in the cache, so one that leads out of the folder has to fail
    // although the hash in it is right.
    EXPECT_EQ(Fetch("/file", "../../" + Des::Md5(content)), "failed");
    EXPECT_EQ(FilesLeft(), 0u);
}

TEST_F(DownloadTest, TellsBeforehandHowLongAFileIs) {
    Download download;
    EXPECT_EQ(download.CheckNetState(server.address + "/file"), 1);
    EXPECT_EQ(download.total, static_cast<std::int64_t>(content.size()));
    // The handler reads content anew for each visit, so "/file" is now empty, which must count as
    // a failure just like a missing file.
    content.clear();
    for (const char* path : {"/missing", "/file"}) EXPECT_EQ(download.CheckNetState(server.address + path), -1) << path;
    EXPECT_EQ(download.CheckNetState("http://127.0.0.1:1/"), -1);
}

TEST_F(DownloadTest, ContinuesAnInterruptedFile) {
    std::string code = Des::Md5(content);
    for (std::string path : {"/file", "/whole"}) {
        // Interrupted on the way, and just before its end was noticed.
        for (std::size_t held : {std::size_t{1000}, content.size()}) {
            // Leaves the beginning of the file in the cache under its code, where the next
            // download with that code looks for it. "/whole" sends everything despite the range,
            // so its answer must replace this part and not be added to it.
            FileUtil::SaveFile(Global::CachePath, code, content.substr(0, held));
            EXPECT_EQ(Fetch(path, code), content) << path << held;
        }
    }
    FileUtil::SaveFile(Global::CachePath, code, "wrong");
    EXPECT_EQ(Fetch("/file", code), "failed");
    // "wrong" has five bytes, so the download asks for the rest from byte 5. The joined file does
    // not match its code, and the bad part has to be dropped, or the next fetch would fail as
    // well.
    EXPECT_EQ(lastRange, "bytes=5-");
    EXPECT_EQ(Fetch("/file", code), content);
}

TEST_F(DownloadTest, ADisposedDownloadStaysSilent) {
    Download download;
    bool isCalled = false;
    download.Success = [&](const std::string&) { isCalled = true; };
    download.Error = [&] { isCalled = true; };
    download.Load(server.address + "/slow");
    download.Dispose();
    // Waiting for the threads first and updating afterwards gives a late callback the chance to
    // come; checking right after Dispose would prove little.
    ThreadTools::JoinAll();
    FM::Update();
    EXPECT_FALSE(isCalled);
}

TEST_F(DownloadTest, TheQueueSharesTransfersAndSurvivesFailures) {
    std::vector<std::string> results;
    auto note = [&](const std::string& name) {
        return [&results, name](const std::string&, const std::string* bytes) {
            results.push_back(name + (bytes ? "" : " failed"));
        };
    };
    DownloadCallback first = note("first");
    // A callback that throws must not keep the next one for the same address from being told, nor
    // stop the queue.
    ListDownload::Load(server.address + "/missing", [](const std::string&, const std::string*) {
        throw std::runtime_error("expected by the test");
    });
    ListDownload::Load(server.address + "/missing", note("missing"));
    ListDownload::Load(server.address + "/file", first);
    // The same callback given twice for one address is told once: "first" appears a single time in
    // the results.
    ListDownload::Load(server.address + "/file", first);
    ListDownload::Load(server.address + "/file", [&](const std::string& url, const std::string*) {
        results.push_back("again");
        ListDownload::Load(url, note("second"));
    });
    WaitFor([&] { return results.size() == 4; });
    EXPECT_EQ(results, (std::vector<std::string>{"missing failed", "first", "again", "second"}));
    // Counts visits to "/file" alone: one shared by first and the lambda, and one for the load
    // that the lambda starts from within its callback.
    EXPECT_EQ(requests, 2);
}

}  // namespace
}  // namespace duskvale
