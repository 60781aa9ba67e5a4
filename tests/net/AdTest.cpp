#include "game/net/NetEvents.h"
#include "game/net/ads/AdCallBack.h"
#include "game/net/ads/AdConstants.h"
#include "game/net/ads/AdOffer.h"
#include "game/net/ads/RewardAdManager.h"
#include "game/protocol/Requests.h"
#include "tests/net/NetTest.h"

namespace duskvale {
namespace {

int loads = 0, shows = 0;

struct TestAd : IAdObject {
    bool IsValid() const override { return true; }
    std::string GetSlotId() const override { return AdConstants::Slot; }
    std::string GetAdnName() const override { return "test"; }
    double GetEcpm() const override { return 0; }
    void Show() override { ++shows; }
    void LoadAd(const std::string&) override { ++loads; }
};

class AdTest : public NetTest {
  protected:
    AdTest() {
        engine::Clock::Hold(1700000000000);
        loads = shows = 0;
        RewardAdManager::make = [] { return std::make_unique<TestAd>(); };
    }
    void Watch() {
        RewardAdManager::ShowRewardAd([this](const std::string& busNo) { paid.push_back(busNo); }, slot);
    }
    void Tell(const std::string& messages) {
        for (const char message : messages) {
            if (message == 'L') AdCallBack::AdLoadSuc(slot);
            if (message == 'l') AdCallBack::AdLoadFail(slot + "$@$no network");
            if (message == 'S') AdCallBack::AdShowSuc(slot);
            if (message == 's') AdCallBack::AdShowFail(slot + "$@$broken");
            if (message == 'C') AdCallBack::AdClose(slot);
            if (message == 'R') AdCallBack::AdReward(slot);
            if (message == 'r') AdCallBack::AdRewardFail(slot);
        }
    }

    const std::string slot = AdConstants::Slot;
    std::vector<std::string> paid;
};

TEST_F(AdTest, PaysOnceForEachRewardAndNotBeforeTheAdvertisementIsClosed) {
    const struct {
        const char* messages;
        std::size_t paid;
        const char* tip;
    } watches[] = {{"LSR", 0, ""},
                   {"LSRC", 1, ""},
                   {"LSRCC", 1, ""},
                   {"LSC", 0, ""},
                   {"LSCR", 1, ""},
                   {"LSCRR", 1, "广告奖励获取失败"},
                   {"LSCr", 0, "广告奖励获取失败"},
                   {"Ls", 0, "广告展示失败:broken"},
                   {"lLSRC", 1, ""},
                   {"ll", 0, "广告加载失败:no network"}};
    for (const auto& watch : watches) {
        SCOPED_TRACE(watch.messages);
        Session::EndPlayer();
        paid.clear();
        host->tips.clear();
        Watch();
        Tell(watch.messages);
        EXPECT_EQ(paid.size(), watch.paid);
        EXPECT_EQ(host->tips.empty() ? "" : host->tips.front(), watch.tip);
        EXPECT_FALSE(host->isWaitOpen);
    }
}

TEST_F(AdTest, EveryViewHasANumberOfItsOwn) {
    GlobalData::Instance->nowUserId = 123456;
    for (int i = 0; i < 3; ++i) {
        Watch();
        Tell("LSRC");
    }
    ASSERT_EQ(paid.size(), 3u);
    EXPECT_EQ(paid[0].substr(0, 16), "1234560028333333");
    EXPECT_EQ(paid[0].size(), 18u);
    EXPECT_NE(paid[0], paid[1]);
    EXPECT_NE(paid[1], paid[2]);
    EXPECT_EQ(loads, 3);
}

TEST_F(AdTest, OneThatLoadsTooLongDoesNotSurpriseThePlayer) {
    Watch();
    Pass(0);
    Pass(15000);
    EXPECT_FALSE(host->isWaitOpen);
    Tell("L");
    EXPECT_EQ(shows, 0);
    Watch();
    EXPECT_EQ(loads, 2);
}

TEST_F(AdTest, WhoeverHasLeftOneEarlyGetsNoOtherUnasked) {
    Watch();
    Tell("LSC");
    RewardAdManager::Cache(slot);
    Tell("L");
    EXPECT_EQ(shows, 1);
    RewardAdManager::Cache(slot);
    Tell("ll");
    EXPECT_TRUE(host->tips.empty()) << "he does not wait for it";
    Watch();
    Tell("L");
    EXPECT_EQ(shows, 2);
}

TEST_F(AdTest, TheServersWordGrantsWhatWasWatchedFor) {
    int revived = 0;
    AdOffer::Watch(AdRewardType::Revive, [&] { ++revived; });
    Tell("LSRC");
    EXPECT_EQ(revived, 0);
    const auto confirm = [](const char* type) { AdOffer::AdCheckResult({30003, 0, "", type}); };
    confirm("5");
    EXPECT_EQ(revived, 0);
    confirm("4");
    confirm("4");
    EXPECT_EQ(revived, 1);

    AdOffer::Watch(AdRewardType::Revive, [&] { ++revived; });
    Tell("LSRC");
    EM::Send(RequestFailed{&Requests::AdReward::at});
    EXPECT_EQ(revived, 2) << "the server is away, and the run must go on";
}

}  // namespace
}  // namespace duskvale
