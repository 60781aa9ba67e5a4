#include <gmock/gmock.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <cstdio>
#include <cstdlib>
#include <functional>

#include "engine/base/Json.h"
#include "game/data/config/GameConfig.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/Tools.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/net/pvp/SocketClient.h"
#include "game/protocol/link/Asio.h"
#include "game/protocol/link/FrameLink.h"
#include "tests/net/NetTest.h"

namespace duskvale {
namespace {

using asio::ip::tcp;
using testing::_;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// The game's side of live matches against a server of the test's own, over real sockets. Time passes by hand.
class PvpLinkTest : public NetTest {
  protected:
    PvpLinkTest() : acceptor(context, {asio::ip::address_v4::loopback(), 0}) {
        engine::Clock::Hold(1'700'000'000'000);
        NetEventManager::LoginToken = "token-1234";
        UseHost("127.0.0.1");
        UserLocalData::Instance = std::make_shared<UserLocalData>();
        UserLocalData::Instance->lastSelectRoleId = 3;
        CardSetNode deck;
        deck.id = 2;
        CardSetData::Instance = std::make_shared<CardSetData>();
        CardSetData::UpdateAll({deck}, 1);
        Accept();
    }
    ~PvpLinkTest() override {
        Session::EndPlayer();
        NetEventManager::LoginToken.clear();
    }

    void UseHost(const std::string& ip, const std::string& tlsName = "") {
        const engine::Json host = {
            {"ip", ip}, {"port", acceptor.local_endpoint().port()}, {"serverType", 1}, {"tlsName", tlsName}};
        GameConfig::ParseCfg(Tools::EncodeStringData({{"host", {host}}}, true));
    }
    void Accept() {
        acceptor.async_accept([this](const asio::error_code& error, tcp::socket socket) {
            if (error) return;
            link = std::make_shared<FrameLink>(std::move(socket), tls ? &*tls : nullptr, 100000);
            link->Open({[this](const Frame& frame) {
                            heard.push_back(std::to_string(frame.type) + ":" + frame.text);
                            if (answersLogins && frame.type == 101) link->Send(601, R"({"tier": 2})");
                            if (answersHeartBeats && frame.type == 1) link->Send(1, frame.text);
                        },
                        [](const std::string&) {}});
            Accept();
        });
    }
    // Lets what is on its way arrive, while the clock stands still.
    void Settle() {
        for (int i = 0; i < 30; ++i) {
            context.restart();
            context.poll();
            FM::Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void Wait(int ms) {
        engine::Clock::Advance(ms);
        Settle();
    }
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }

    asio::io_context context;
    std::optional<asio::ssl::context> tls;
    tcp::acceptor acceptor;
    std::shared_ptr<FrameLink> link;
    std::vector<std::string> heard;
    bool answersLogins = true, answersHeartBeats = true;
};

TEST_F(PvpLinkTest, LogsInAndAsksForWhatWasWantedMeanwhile) {
    EXPECT_TRUE(PvpManagement::Match());
    Settle();
    const std::string search = R"(102:{"roleId":3,"cardSet":2,"tables":")" + GameConfig::digest + "\"}";
    EXPECT_THAT(Heard(), ElementsAre("101:token-1234", search, R"(1:{"count":1})"));
    ASSERT_TRUE(PvpManagement::CurrData());
    EXPECT_EQ(PvpManagement::CurrData()->tier, 2);
    PvpManagement::SendCancelMatch();
    EXPECT_TRUE(host->isWaitOpen);
    Settle();
    EXPECT_THAT(Heard(), ElementsAre("104:\"\""));

    // The opponent was found a moment before.
    std::vector<int> seeds;
    EM::Add<PvpMatchFound>({}, [&seeds](const PvpMatchFound& found) { seeds.push_back(found.start.seed); });
    link->Send(602, "no record");
    link->Send(602, R"({"seed": 77})");
    link->Send(605, "");
    Settle();
    EXPECT_THAT(seeds, ElementsAre(77));
    EXPECT_THAT(host->tips, ElementsAre("游戏开始失败"));
    EXPECT_FALSE(host->isWaitOpen);
    EXPECT_THAT(log, HasSubstr("未处理的消息：605"));
    EXPECT_THAT(log, Not(HasSubstr("token-1234")));

    UserLocalData::Instance->lastSelectRoleId = 0;
    EXPECT_FALSE(PvpManagement::Match());
    EXPECT_FALSE(PvpManagement::IsMatching());
    EXPECT_EQ(host->tips.back(), "请选择出战角色");
}

TEST_F(PvpLinkTest, ALostConnectionComesBackWithItsSearch) {
    PvpManagement::Match();
    Settle();
    Heard();
    link->Send(602, R"({"seed": 1})");
    link->Close();
    Settle();
    PvpManagement::Match();
    EXPECT_FALSE(PvpManagement::IsConnected());
    EXPECT_THAT(Heard(), IsEmpty()) << "half a second later";
    Wait(500);
    EXPECT_TRUE(PvpManagement::IsConnected());
    EXPECT_EQ(Heard().at(0), "101:token-1234");

    // A server that is there but says nothing.
    answersHeartBeats = false;
    for (int i = 0; i < 3; ++i) Wait(6000);
    EXPECT_FALSE(PvpManagement::IsConnected());
    answersHeartBeats = true;
    Wait(500);
    EXPECT_TRUE(PvpManagement::IsConnected());
    for (int i = 0; i < 10; ++i) Wait(6000);
    EXPECT_TRUE(PvpManagement::IsConnected());

    EXPECT_TRUE(PvpManagement::IsMatching());
    link->Send(608, R"({"startResult": {"seed": 1}})");
    Settle();
    EXPECT_FALSE(PvpManagement::IsMatching()) << "he goes on with the match that he is in";
}

TEST_F(PvpLinkTest, ALoginWithoutAnswerIsTriedAgainButNotARefusedOne) {
    answersLogins = false;
    PvpManagement::StartConnect();
    Wait(9000);
    Heard();
    Wait(1500);
    Wait(500);
    EXPECT_THAT(Heard(), ElementsAre("101:token-1234"));
    link->Send(901, "令牌无效");
    Settle();
    EXPECT_THAT(host->tips, ElementsAre("连接失败：令牌无效"));
    for (int i = 0; i < 5; ++i) Wait(5000);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(host->returns, 1) << "nobody is left before a match that has ended for him";
}

TEST_F(PvpLinkTest, NothingIsHeardAfterTheEnd) {
    PvpManagement::StartConnect();
    Settle();
    int found = 0;
    EM::Add<PvpMatchFound>({}, [&found] { ++found; });
    link->Send(602, R"({"seed": 1})");
    PvpManagement::Disconnected();
    Settle();
    EXPECT_EQ(found, 0);
    EXPECT_FALSE(SocketClient::Instance->Send(1, ""));
    // While it is about to come back.
    PvpManagement::StartConnect();
    Settle();
    link->Close();
    Settle();
    PvpManagement::Disconnected();
    Heard();
    Wait(20000);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(PvpLinkTest, ASearchEndsWithAReasonAndWithoutTheServer) {
    PvpManagement::Match();
    Settle();
    link->Send(607, "角色尚未解锁");
    Settle();
    EXPECT_FALSE(PvpManagement::IsMatching());
    EXPECT_THAT(host->tips, ElementsAre("角色尚未解锁"));
    PvpManagement::Match();
    PvpManagement::SendCancelMatch();
    Wait(9000);
    EXPECT_TRUE(host->isWaitOpen);
    Wait(1000);
    EXPECT_FALSE(host->isWaitOpen);
    EXPECT_THAT(host->tips, ElementsAre("角色尚未解锁", "对战服务器没有回应，已停止匹配"));
}

TEST_F(PvpLinkTest, AResultThatStaysAwayEndsTheWaiting) {
    PvpManagement::StartConnect();
    Settle();
    std::vector<bool> results;
    EM::Add<PvpMatchOver>({}, [&results](const PvpMatchOver& over) { results.push_back(over.result.has_value()); });
    PvpManagement::SendGameOver();
    Wait(9000);
    EXPECT_THAT(results, IsEmpty());
    Wait(1000);
    EXPECT_THAT(results, ElementsAre(false));
    link->Send(604, R"({"userPvpVo": {"tier": 3}, "win": true})");
    Settle();
    EXPECT_THAT(results, ElementsAre(false, true));
    EXPECT_EQ(PvpManagement::CurrData()->tier, 3);
    EXPECT_EQ(PvpManagement::PrevData()->tier, 2);
}

// A certificate for a name that vouches for itself, as files.
void MakeCertificate(const std::string& name, const std::string& certFile, const std::string& keyFile) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* cert = X509_new();
    X509_set_version(cert, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(cert), 1);
    X509_gmtime_adj(X509_getm_notBefore(cert), -3600);
    X509_gmtime_adj(X509_getm_notAfter(cert), 3600);
    X509_set_pubkey(cert, key);
    X509_NAME* subject = X509_get_subject_name(cert);
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(name.c_str()), -1,
                               -1, 0);
    X509_set_issuer_name(cert, subject);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + name).c_str());
    X509_add_ext(cert, names, -1);
    X509_EXTENSION_free(names);
    X509_sign(cert, key, EVP_sha256());
    std::FILE* file = std::fopen(certFile.c_str(), "w");
    PEM_write_X509(file, cert);
    std::fclose(file);
    file = std::fopen(keyFile.c_str(), "w");
    PEM_write_PrivateKey(file, key, nullptr, nullptr, 0, nullptr, nullptr);
    std::fclose(file);
    X509_free(cert);
    EVP_PKEY_free(key);
}

TEST_F(PvpLinkTest, TheTokenLeavesTheDeviceOnlyEncrypted) {
    UseHost("192.0.2.1");
    PvpManagement::StartConnect();
    EXPECT_THAT(log, HasSubstr("only encrypted"));
}

// The server can prove to be "matches.example".
class PvpTlsTest : public PvpLinkTest {
  protected:
    PvpTlsTest() {
        const std::string cert = folder + "cert.pem", key = folder + "key.pem";
        MakeCertificate("matches.example", cert, key);
        tls.emplace(asio::ssl::context::tls_server);
        tls->use_certificate_file(cert, asio::ssl::context::pem);
        tls->use_private_key_file(key, asio::ssl::context::pem);
        setenv("SSL_CERT_FILE", cert.c_str(), 1);
    }
    ~PvpTlsTest() override { unsetenv("SSL_CERT_FILE"); }
};

TEST_F(PvpTlsTest, LogsInAtTheServerOfThatName) {
    UseHost("127.0.0.1", "matches.example");
    PvpManagement::StartConnect();
    Settle();
    EXPECT_TRUE(PvpManagement::IsConnected()) << log;
}

TEST_F(PvpTlsTest, TheLoginComesBeforeWhatWasSaidDuringTheHandshake) {
    UseHost("127.0.0.1", "matches.example");
    PvpManagement::StartConnect();
    for (int i = 0; i < 1000 && !SocketClient::Instance->Send(104, "early"); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        FM::Update();
    }
    Settle();
    EXPECT_THAT(Heard(), ElementsAre("101:token-1234", "104:early", _)) << log;
}

TEST_F(PvpTlsTest, TellsNoOtherServerTheToken) {
    UseHost("127.0.0.1", "other.example");
    PvpManagement::StartConnect();
    Settle();
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_THAT(log, HasSubstr("certificate verify failed"));
}

}  // namespace
}  // namespace duskvale
