#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/net/Http.h"

namespace engine {
namespace {

TEST(Http, KnowsThisMachineByItsAddress) {
    const std::pair<const char*, bool> cases[] = {
        {"http://127.0.0.1:8080/server/client/", true},
        {"http://localhost/", true},
        {"https://[::1]:4/x", true},
        {"http://127.0.0.1.example.com/", false},
        {"http://127.0.0.1@example.com/", false},
        {"http://example.com/127.0.0.1", false},
        {"http://10.0.0.1/", false},
        {"", false},
    };
    for (const auto& [url, loopback] : cases) EXPECT_EQ(IsLoopbackUrl(url), loopback) << url;
}

TEST(Http, EncodesWhatAQueryCannotHold) {
    EXPECT_EQ(UrlEncode("1_3-a b&=é"), "1_3-a%20b%26%3D%C3%A9");
}

TEST(Http, ARefusedConnectionIsReportedOnceAndNeverInsideSend) {
    const auto client = MakeHttpClient();
    int calls = 0;
    HttpResponse response;
    client->Send({.url = "http://127.0.0.1:1/"}, [&](const HttpResponse& answer) {
        ++calls;
        response = answer;
    });
    EXPECT_EQ(calls, 0);
    const int cancelled = client->Send({.url = "http://127.0.0.1:1/"}, [&](const HttpResponse&) { calls += 100; });
    client->Cancel(cancelled);
    for (int i = 0; i < 2000 && calls == 0; ++i) {
        client->Poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    for (int i = 0; i < 10; ++i) client->Poll();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(response.status, 0);
    EXPECT_FALSE(response.error.empty());
}

}  // namespace
}  // namespace engine
