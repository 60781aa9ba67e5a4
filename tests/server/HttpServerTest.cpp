#include <fstream>

#include "engine/base/Clock.h"
#include "game/protocol/link/Asio.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using asio::ip::tcp;

const std::string bundle = "/server/configFileInfo/download/";

// Strangers who send what no game does.
class HttpServerTest : public ServerTest {
  protected:
    int Port() const { return std::stoi(server->Address().substr(std::string("http://127.0.0.1:").size())); }
    tcp::socket Connect() {
        tcp::socket socket(context);
        socket.connect({asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(Port())});
        return socket;
    }

    asio::io_context context;
};

TEST_F(HttpServerTest, PartsWithRequestsWithoutEnd) {
    const std::string post = "POST /server/client/loginZone HTTP/1.1\r\n", line(0x10000, 'x');
    const std::pair<std::string, std::string> requests[] = {
        {post + "Transfer-Encoding: chunked\r\n\r\n", "10000\r\n" + line + "\r\n"},
        {post + "\r\n", line},
        {post, "a: b\r\n"},
        {"GET /", line},
    };
    for (const auto& [begin, more] : requests) {
        tcp::socket socket = Connect();
        asio::write(socket, asio::buffer(begin));
        std::string piece;
        while (piece.size() < 1u << 20) piece += more;
        asio::error_code error;
        for (int i = 0; i < 100 && !error; ++i) asio::write(socket, asio::buffer(piece), error);
        EXPECT_TRUE(error) << begin << more.substr(0, 10);
    }
}

TEST_F(HttpServerTest, PartsWithWhoeverSendsLetterByLetter) {
    engine::Clock::Hold(engine::Clock::UnixMs());
    tcp::socket socket = Connect();
    asio::error_code error;
    for (int i = 0; i < 100 && !error; ++i) {
        asio::write(socket, asio::buffer("G", 1), error);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        engine::Clock::Advance(1000);
    }
    EXPECT_TRUE(error);
    engine::Clock::Reset();
}

TEST_F(HttpServerTest, HandsOutThePrivacyPolicyAsAPage) {
    const std::string file = folder / "policy.txt";
    std::ofstream(file) << "隐私 <1> & 2\n一、";
    server->ServePolicy(file);
    const auto page = http->Get("/server/privacyPolicy");
    ASSERT_TRUE(page);
    EXPECT_EQ(page->get_header_value("Content-Type"), "text/html; charset=utf-8");
    EXPECT_NE(page->body.find("<title>隐私 &lt;1> &amp; 2</title>"), std::string::npos) << page->body;
    EXPECT_NE(page->body.find("2\n一、</body>"), std::string::npos);
}

TEST_F(HttpServerTest, SharesItsPortWithNobody) {
    GameServer other((folder / "other.db").string(), SmallTables(), SmallRules());
    EXPECT_THROW(other.Start(Port()), std::runtime_error);
}

TEST_F(HttpServerTest, NeitherUnpacksNorRepeats) {
    for (const bool isPacked : {true, false}) {
        http->set_compress(isPacked);
        EXPECT_EQ(Data(Send("loginZone", Credentials()), 10000).is_null(), isPacked);
    }

    std::string ranges = "bytes=0-";
    for (int i = 0; i < 1000; ++i) ranges += ",0-";
    const std::size_t size = http->Get(bundle)->body.size();
    const httplib::Result repeated = http->Get(bundle, httplib::Headers{{"Range", ranges}});
    ASSERT_TRUE(repeated);
    EXPECT_EQ(repeated->body.size(), size);
    const httplib::Result rest = http->Get(bundle, httplib::Headers{{"Range", "bytes=10-"}});
    ASSERT_TRUE(rest);
    EXPECT_EQ(rest->body.size(), size - 10) << "a broken download goes on";
}

}  // namespace
}  // namespace duskvale::server
