#include <functional>

#include "engine/base/Log.h"
#include "server/store/PhoneCodes.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

const std::string phone = "13812345678";

// Hears the codes that the server tells its log.
class PhoneTest : public ServerTest {
  protected:
    PhoneTest() {
        engine::Log::SetReceiver([this](engine::LogKind, const std::string& text, const std::string&) {
            const std::size_t at = text.find("5678: ");
            if (at != std::string::npos) code = text.substr(at + 6, 6);
        });
    }
    ~PhoneTest() override { engine::Log::SetReceiver({}); }

    std::string Wrong() const { return code == "123456" ? "654321" : "123456"; }
    engine::Json PhoneLogin(const std::string& with, const std::string& number = phone) {
        return Data(Send("loginZone", {{"loginType", 1}, {"account", number}, {"code", with}, {"deviceId", "d"}}),
                    10000);
    }
    std::string code;
};

TEST_F(PhoneTest, ABoundPhoneLeadsToItsAccount) {
    const int ann = Login("ann")["userId"];
    ASSERT_TRUE(StartRun().is_object()) << "else she would give the phone up";
    EXPECT_EQ(Codes(Read(Get("bindCode?phoneNo=" + phone))), std::vector<int>{10004});
    EXPECT_NE(Send("bindPhone", {{"phoneNo", phone}, {"code", Wrong()}})[0].code, 0);
    const auto bound = Send("bindPhone", {{"phoneNo", phone}, {"code", code}});
    EXPECT_EQ(Data(bound, 200010)["data"]["phoneNo"], phone);

    Read(Get("loginCode?phoneNo=" + phone));
    EXPECT_TRUE(PhoneLogin(Wrong()).is_null());
    EXPECT_EQ(PhoneLogin(code)["userId"], ann);
    EXPECT_TRUE(PhoneLogin(code).is_null()) << "a code serves once";

    Login("bob");
    Read(Get("bindCode?phoneNo=" + phone));
    EXPECT_NE(Send("bindPhone", {{"phoneNo", phone}, {"code", code}})[0].code, 0) << "it is ann's";
}

TEST_F(PhoneTest, AnUnknownPhoneGetsAnAccountOfItsOwn) {
    const int ann = Login("ann")["userId"];
    engine::Json thief = Credentials(phone);
    thief["channelId"] = 0;
    EXPECT_TRUE(Data(Send("loginZone", thief), 10000).is_null()) << "nobody takes its name before";
    Read(Get("loginCode?phoneNo=" + phone));
    const engine::Json login = PhoneLogin(code);
    ASSERT_TRUE(login.is_object());
    EXPECT_NE(login["userId"], ann);
    token = login["token"];
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 200010)["data"]["phoneNo"], phone);
}

// Who logs in by phone on a new device, before he has bound it on the old one, gets an empty account.
TEST_F(PhoneTest, AnAccountThatWasNeverPlayedGivesItsPhoneUp) {
    struct Case {
        std::string phone;
        std::function<void()> play;
        bool isPlayed;
    };
    const Case cases[] = {{"13112345678", [this] { ASSERT_TRUE(StartRun().is_object()) << "never reported"; }, true},
                          {"13212345678", [this] { Read(Post("guide", "1")); }, false},
                          {"13312345678", [this] { Read(Post("nickname", "3_17")); }, false}};
    for (const auto& [number, play, isPlayed] : cases) {
        Read(Get("loginCode?phoneNo=" + number));
        token = PhoneLogin(code, number)["token"];
        play();
        const std::string newDevice = token;
        Login("ann of " + number);
        Read(Get("bindCode?phoneNo=" + number));
        EXPECT_EQ(Send("bindPhone", {{"phoneNo", number}, {"code", code}})[0].code != 0, isPlayed) << number;
        token = newDevice;
        EXPECT_EQ(Get("sd/hunhuo").status, isPlayed ? 200 : 401) << "nobody plays on where no way leads back";
    }
}

TEST_F(PhoneTest, AClockThatWasAheadKeepsNobodyWaiting) {
    constexpr std::int64_t minute = 60'000, hour = 60 * minute, now = 1'700'000'000'000;
    PhoneCodes codes;
    const auto tryWrong = [&codes](std::int64_t at) { return codes.Refusal(PhoneCodes::toLogin, phone, "", at); };
    EXPECT_TRUE(codes.Send(PhoneCodes::toLogin, phone, now + 3 * hour));
    const std::string wrong = tryWrong(now + 3 * hour);
    for (int tries = 0; tries < 10; ++tries) tryWrong(now + 3 * hour);
    EXPECT_TRUE(codes.Send(PhoneCodes::toLogin, phone, now));
    EXPECT_FALSE(codes.Send(PhoneCodes::toLogin, phone, now + 1));
    EXPECT_EQ(tryWrong(now), wrong);
}

// Who binds it on his new device, where he should have logged in by it.
TEST_F(PhoneTest, ANewDeviceGivesThePhoneBack) {
    const auto bind = [this] {
        Read(Get("bindCode?phoneNo=" + phone));
        return Send("bindPhone", {{"phoneNo", phone}, {"code", code}})[0].code;
    };
    const int empty = Login("new device")["userId"];
    EXPECT_EQ(bind(), 0);
    const std::string newDevice = token;
    const int ann = Login("ann")["userId"];
    EXPECT_EQ(bind(), 0);
    Read(Get("loginCode?phoneNo=" + phone));
    EXPECT_EQ(PhoneLogin(code)["userId"], ann);
    token = newDevice;
    EXPECT_EQ(Get("sd/hunhuo").status, 401) << "his game learns that the phone is gone when it logs in again";
    EXPECT_EQ(Login("new device")["userId"], empty);
    EXPECT_EQ(Data(Read(Get("sd/syncData")), 200010)["data"]["phoneNo"], "");
}

TEST_F(PhoneTest, ADeviceLeadsToItsPlatformsAccountAlone) {
    engine::Json credentials = Credentials("ann");
    credentials["deviceId"] = "annsPhone";
    const engine::Json ann = Data(Send("loginZone", credentials), 10000);
    EXPECT_EQ(Data(Send("loginZone", {{"deviceId", "annsPhone"}}), 10000)["userId"], ann["userId"]);
    EXPECT_TRUE(Data(Send("loginZone", {{"deviceId", "another"}}), 10000).is_null());
    EXPECT_TRUE(Data(Send("loginZone", {{"deviceId", "annsPhone"}, {"channelUserId", "bob"}}), 10000).is_null());
}

TEST_F(PhoneTest, CodesEndWithTimeAndUse) {
    constexpr std::int64_t minute = 60'000, start = 1;
    PhoneCodes codes;
    ASSERT_TRUE(codes.Send(7, phone, start));
    EXPECT_FALSE(codes.Send(7, phone, start + minute - 1));
    EXPECT_NE(codes.Refusal(8, phone, code, start), "") << "another player's";
    EXPECT_NE(codes.Refusal(7, phone, code, start + 5 * minute), "");
    EXPECT_EQ(codes.Refusal(7, phone, code, start + 5 * minute - 1), "");
    EXPECT_NE(codes.Refusal(7, phone, code, start + 5 * minute - 1), "");
}

// Each with a code of his own, they would guess one soon.
TEST_F(PhoneTest, ManyPlayersTogetherHaveFewTriesToGuessACode) {
    constexpr std::int64_t minute = 60'000, start = 1;
    PhoneCodes codes;
    const auto guess = [&](std::int64_t now) {
        std::map<std::string, int> answers;
        for (int stranger = 100; stranger < 200; ++stranger) {
            codes.Send(stranger, phone, now);
            ++answers[codes.Refusal(stranger, phone, Wrong(), now)];
        }
        return answers["验证码错误或已失效"];
    };
    EXPECT_EQ(guess(start), 5);
    ASSERT_TRUE(codes.Send(PhoneCodes::toLogin, phone, start));
    EXPECT_EQ(codes.Refusal(PhoneCodes::toLogin, phone, code, start), "") << "nobody is kept from his account";
    ASSERT_TRUE(codes.Send(7, phone, start));
    EXPECT_EQ(codes.Refusal(7, phone, code, start), "输错次数过多，请一分钟后再试");
    EXPECT_EQ(codes.Refusal(7, phone, code, start + minute), "") << "the owner's code is still good";
    EXPECT_EQ(guess(start + minute), 5);
}

}  // namespace
}  // namespace duskvale::server
