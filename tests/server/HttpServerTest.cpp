/*
 * Sends an HttpServer well-formed, odd and endless requests and checks what reaches its handler
 * and when it ends a connection. The handler Tell echoes each request as text, so that a test can
 * compare the body of the answer with what it sent. WebClient serves for ordinary requests, bare
 * sockets for those that break off, dawdle or never end. The last two tests use a whole GameServer
 * for its pages and its port.
 */
#include <boost/asio/read.hpp>
#include <chrono>
#include <fstream>
#include <thread>

#include "game/protocol/link/Asio.h"
#include "server/HttpServer.h"
#include "tests/server/Fixture.h"

namespace duskvale::server {
namespace {

using asio::ip::tcp;
using namespace std::chrono_literals;

// The echo is method, path, the query pairs, token and body with blanks between. An empty token
// and body leave two blanks at the end: "GET /b  " has 8 characters.
void Tell(const HttpServer::Request& request, const HttpServer::Answer& answer) {
    // 64 MiB are far more than socket buffers hold, so sending stalls when the other side does not
    // read.
    if (request.path == "/long") return answer({.body = std::string(64 << 20, 'x')});
    std::string told = request.method + " " + request.path;
    for (const auto& [name, value] : request.query) told += " " + name + "=" + value;
    answer({.body = told + " " + request.Header("ClientToken") + " " + request.body});
}

// Strangers who send what no game does.
class HttpServerTest : public testing::Test {
  protected:
    // With an empty text the connection is opened and stays silent.
    tcp::socket Connect(const std::string& text = {}) {
        tcp::socket socket(context);
        socket.connect({asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(server->Port())});
        asio::write(socket, asio::buffer(text));
        return socket;
    }
    // All that comes until the server ends the connection.
    static std::string ReadToEnd(tcp::socket& socket) {
        std::string text;
        asio::error_code end;
        // The end of the connection arrives as an error. It is caught in a variable because it is
        // the expected way out, and what was read before stays in the text.
        asio::read(socket, asio::dynamic_buffer(text), end);
        return text;
    }
    void Start(HttpServer::Limits limits) {
        // Port 0 lets the system choose a free one, which Port then tells. So a test may call
        // Start again with other limits while the former server still runs.
        server = std::make_unique<HttpServer>(0, Tell, limits);
        http = std::make_unique<WebClient>("http://127.0.0.1:" + std::to_string(server->Port()));
    }
    HttpServerTest() { Start({}); }

    asio::io_context context;
    std::unique_ptr<HttpServer> server;
    std::unique_ptr<WebClient> http;
};

TEST_F(HttpServerTest, ReadsWhatIsAsked) {
    // The pairs are expected in the order of their names, the empty name first. A name without "="
    // has an empty value, an escape that is cut short stays as it was sent, and the token is found
    // whatever the case of its header.
    EXPECT_EQ(http->Post("/a/b?x=%E6%9A%AE%20&y&=1&z=%2", {{"clienttoken", "ann"}}, "body").body,
              "POST /a/b =1 x=暮  y= z=%2 ann body");
    const std::string packed = "\x1f\x8b\x08";
    EXPECT_EQ(http->Post("/", {{"Content-Encoding", "gzip"}}, packed).body, "POST /  " + packed)
        << "nothing is unpacked";
    // A body of 1 MiB and a header of 60000 characters must still pass, so the limits tested
    // further down may not sink below these.
    const std::string longest(1u << 20, 'x');
    EXPECT_EQ(http->Post("/", {{"Long", std::string(60000, 'x')}}, longest).body, "POST /  " + longest);
}

TEST_F(HttpServerTest, AnswersTheHeadAlone) {
    // Both requests travel in one piece over one connection. The second is HTTP/1.0, after which
    // the server closes, and so ReadToEnd comes to an end.
    tcp::socket socket = Connect("HEAD /a HTTP/1.1\r\n\r\nGET /b HTTP/1.0\r\n\r\n");
    const std::string text = ReadToEnd(socket);
    EXPECT_NE(text.find("Content-Length: 8\r\n"), std::string::npos) << text;
    EXPECT_EQ(text.find("GET /a"), std::string::npos);
    EXPECT_EQ(text.substr(text.size() - 8), "GET /b  ");
}

TEST_F(HttpServerTest, GoesOnWhereADownloadBroke) {
    // The file is the echo "GET /file  " of 11 characters. From byte 4 on "/file  " is left, and
    // 9999 lies behind the end. The other forms of a range, a thousand of them in one header
    // included, get the whole file with status 200.
    const std::string whole = http->Get("/file").body;
    std::string ranges = "bytes=0-";
    for (int i = 0; i < 1000; ++i) ranges += ",0-";
    const std::pair<std::string, WebClient::Answer> cases[] = {{"bytes=4-", {206, "", whole.substr(4)}},
                                                               {"bytes=9999-", {416, "", ""}},
                                                               {"bytes=-5", {200, "", whole}},
                                                               {"bytes=1-2", {200, "", whole}},
                                                               {ranges, {200, "", whole}}};
    for (const auto& [range, expected] : cases) {
        const WebClient::Answer answer = http->Get("/file", {{"Range", range}});
        EXPECT_EQ(answer.status, expected.status) << range.substr(0, 20);
        EXPECT_EQ(answer.body, expected.body) << range.substr(0, 20);
    }
}

TEST_F(HttpServerTest, PartsWithRequestsWithoutEnd) {
    // 0x10000 characters fit the chunk size "10000", which is hexadecimal.
    const std::string post = "POST / HTTP/1.1\r\n", line(0x10000, 'x');
    const std::pair<std::string, std::string> requests[] = {
        {post + "Transfer-Encoding: chunked\r\n\r\n", "10000\r\n" + line + "\r\n"},
        {post + "Content-Length: 99999999999\r\n\r\n", line},
        {post + "Transfer-Encoding: chunked\r\n\r\n0\r\n", "a: b\r\n"},
        {post, "a: b\r\n"},
        {"GET /", line},
    };
    // Each beginning leaves a different part open: chunks, a body of known length, the fields
    // after the last chunk, the header, the request line.
    for (const auto& [begin, more] : requests) {
        tcp::socket socket = Connect(begin);
        std::string piece;
        while (piece.size() < 1u << 20) piece += more;
        asio::error_code error;
        // The first writes may succeed though the server has given up, as the system buffers them.
        // With pieces of at least 1 MiB the error has to show within 100 of them.
        for (int i = 0; i < 100 && !error; ++i) asio::write(socket, asio::buffer(piece), error);
        EXPECT_TRUE(error) << begin << more.substr(0, 10);
    }
}

TEST_F(HttpServerTest, PartsWithWhoeverTakesTooLong) {
    Start({.request = 200, .answer = 200});
    tcp::socket silent = Connect(), slow = Connect(), deaf = Connect("GET /long HTTP/1.1\r\n\r\n");
    asio::error_code error;
    // A letter every 10 ms means the connection is never idle for long, so the limit must hold for
    // the request as a whole and not for each pause.
    for (int i = 0; i < 1000 && !error; ++i) {
        asio::write(slow, asio::buffer("G", 1), error);
        std::this_thread::sleep_for(10ms);
    }
    EXPECT_TRUE(error) << "it comes letter by letter";
    EXPECT_EQ(ReadToEnd(silent), "");
    std::this_thread::sleep_for(500ms);
    // Nobody has read the answer until now. Less than the 64 MiB of its body shows that the server
    // stopped sending.
    EXPECT_LT(ReadToEnd(deaf).size(), 64u << 20);
}

TEST_F(HttpServerTest, SilentConnectionsKeepNobodyWaiting) {
    Start({.request = 60000, .connections = 300});
    std::vector<tcp::socket> silent;
    // The 299 silent ones and the connection of http make 300, so the next client finds no room.
    // The long request limit keeps the silent ones from being dropped meanwhile.
    for (int i = 0; i < 299; ++i) silent.push_back(Connect());
    EXPECT_EQ(http->Get("/").status, 200);
    EXPECT_EQ(WebClient("http://127.0.0.1:" + std::to_string(server->Port())).Get("/").status, 0) << "too many";
    silent.clear();
    int status = 0;
    // The server learns of the closed sockets a little later, so the test asks again with a new
    // client until one is let in.
    for (int i = 0; i < 1000 && status == 0; ++i) {
        std::this_thread::sleep_for(10ms);
        status = WebClient("http://127.0.0.1:" + std::to_string(server->Port())).Get("/").status;
    }
    EXPECT_EQ(status, 200) << "there is room again";
}

using PagesTest = ServerTest;

TEST_F(PagesTest, HandsOutPicturesAndThePrivacyPolicyAsAPage) {
    // The streams are temporaries, closed and written out at the end of each statement, before a
    // server reads the files. The first line of the policy becomes the title.
    std::ofstream(folder / "policy.txt") << "隐私 <1> & 2\n一、";
    std::ofstream(folder / "a.png") << "a picture";
    GameServer other((folder / "other.db").string(), SmallTables(), SmallRules());
    other.ServePolicy(folder / "policy.txt");
    other.ServePictures(folder);
    other.Start();
    WebClient visitor(other.Address());
    const WebClient::Answer page = visitor.Get("/server/privacyPolicy");
    EXPECT_EQ(page.type, "text/html; charset=utf-8");
    EXPECT_NE(page.body.find("<title>隐私 &lt;1> &amp; 2</title>"), std::string::npos) << page.body;
    EXPECT_NE(page.body.find("2\n一、</body>"), std::string::npos);
    EXPECT_EQ(visitor.Get("/server/pictures/a.png").body, "a picture");
    EXPECT_EQ(visitor.Get("/server/pictures/b.png").status, 404);
}

TEST_F(PagesTest, SharesItsPortWithNobody) {
    const std::string address = server->Address();
    GameServer other((folder / "other.db").string(), SmallTables(), SmallRules());
    // The port is what follows the last colon of the address. The fixture's server still holds it,
    // so Start has to throw.
    EXPECT_THROW(other.Start(std::stoi(address.substr(address.rfind(':') + 1))), std::runtime_error);
}

}  // namespace
}  // namespace duskvale::server
