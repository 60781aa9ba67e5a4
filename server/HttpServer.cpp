#include "server/HttpServer.h"

#include <algorithm>
#include <atomic>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <optional>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/protocol/link/Asio.h"

namespace duskvale::server {
namespace {

namespace http = boost::beast::http;
using asio::error_code;
using asio::ip::tcp;
using Asked = http::request<http::string_body>;
using Told = http::response<http::string_body>;

// What stands before `end`, which goes from the text with it.
std::string_view Cut(std::string_view& text, char end) {
    const std::string_view piece = text.substr(0, text.find(end));
    text.remove_prefix(std::min(piece.size() + 1, text.size()));
    return piece;
}

std::string Decoded(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char code = 0;
        const char* const digits = text.data() + i + 1;
        const bool isCode =
            text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2;
        decoded += isCode ? static_cast<char>(code) : text[i];
        if (isCode) i += 2;
    }
    return decoded;
}

// The time as HTTP writes it.
std::string Date() {
    const auto now = static_cast<std::time_t>(engine::Clock::UnixMs() / 1000);
    std::tm utc{};
    gmtime_r(&now, &utc);
    char text[32];
    return {text, std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", &utc)};
}

HttpServer::Request Read(Asked& message) {
    HttpServer::Request request;
    // Who wants the head alone gets that of the answer to GET.
    request.method = message.method() == http::verb::head ? "GET" : std::string(message.method_string());
    std::string_view target(message.target().data(), message.target().size());
    request.path = Cut(target, '?');
    while (!target.empty()) {
        std::string_view value = Cut(target, '&');
        const std::string name = Decoded(Cut(value, '='));
        request.query[name] = Decoded(value);
    }
    for (const auto& field : message) request.headers[std::string(field.name_string())] = std::string(field.value());
    request.body = std::move(message.body());
    return request;
}

// A broken download goes on where it ended. Whoever asks for other parts gets the whole, or a small request could ask
// for the same file a thousand times.
void Continue(Told& response, const std::string& range) {
    const std::size_t size = response.body().size();
    std::size_t begin = 0;
    if (response.result() != http::status::ok || std::sscanf(range.c_str(), "bytes=%zu", &begin) != 1) return;
    if (range != "bytes=" + std::to_string(begin) + "-") return;
    const bool isWithin = begin < size;
    const std::string part = isWithin ? std::to_string(begin) + "-" + std::to_string(size - 1) : "*";
    response.result(isWithin ? http::status::partial_content : http::status::range_not_satisfiable);
    response.set(http::field::content_range, "bytes " + part + "/" + std::to_string(size));
    response.body().erase(0, begin);
}

}  // namespace

struct HttpServer::Content {
    // Reads a request, answers it, and reads the next. It lives as long as one of these is under way.
    class Connection : public std::enable_shared_from_this<Connection> {
      public:
        Connection(tcp::socket socket, Content& server) : server(server), stream(std::move(socket)) {
            ++server.connections;
            error_code ignored;
            stream.socket().set_option(tcp::no_delay(true), ignored);
        }
        ~Connection() { --server.connections; }

        void Read() {
            parser.emplace();
            parser->header_limit(static_cast<std::uint32_t>(server.limits.head));
            parser->body_limit(server.limits.body);
            stream.expires_after(std::chrono::milliseconds(server.limits.request));
            http::async_read(stream, buffer, *parser,
                             [self = shared_from_this()](const error_code& error, std::size_t) {
                                 if (!error) self->Handle();
                             });
        }

      private:
        void Handle() {
            Asked& message = parser->get();
            isHeadOnly = message.method() == http::verb::head;
            response = Told(http::status::ok, message.version());
            response.keep_alive(message.keep_alive());
            response.set(http::field::date, Date());
            const HttpServer::Request request = server::Read(message);
            range = request.Header("Range");
            server.handler(request, [self = shared_from_this()](HttpServer::Response answer) {
                asio::dispatch(self->stream.get_executor(),
                               [self, answer = std::move(answer)]() mutable { self->Send(std::move(answer)); });
            });
        }
        void Send(HttpServer::Response answer) {
            response.result(static_cast<unsigned>(answer.status));
            response.set(http::field::content_type, answer.type);
            response.body() = std::move(answer.body);
            Continue(response, range);
            response.prepare_payload();
            if (isHeadOnly) response.body().clear();
            serializer.emplace(response);
            Write();
        }
        void Write() {
            stream.expires_after(std::chrono::milliseconds(server.limits.answer));
            http::async_write_some(stream, *serializer,
                                   [self = shared_from_this()](const error_code& error, std::size_t) {
                                       if (error) return;
                                       if (!self->serializer->is_done()) return self->Write();
                                       if (self->response.keep_alive()) self->Read();
                                   });
        }

        Content& server;
        boost::beast::tcp_stream stream;
        // Its limit alone holds for what may follow a body.
        boost::beast::flat_buffer buffer{2 * server.limits.head};
        std::optional<http::request_parser<http::string_body>> parser;
        bool isHeadOnly = false;
        std::string range;
        Told response;
        std::optional<http::response_serializer<http::string_body>> serializer;
    };

    Content(int port, Handler given, Limits limits)
        : handler(std::move(given)),
          limits(limits),
          acceptor(context, {asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(port)}) {
        Accept();
        thread = std::thread([this] {
            while (!context.stopped()) engine::Log::Guard([this] { context.run(); });
        });
    }
    ~Content() { Stop(); }

    void Stop() {
        context.stop();
        if (thread.joinable()) thread.join();
    }

    void Accept() {
        acceptor.async_accept([this](const error_code& error, tcp::socket socket) {
            // Without a free handle the others wait until somebody has gone.
            if (error)
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            else if (connections < limits.connections)
                std::make_shared<Connection>(std::move(socket), *this)->Read();
            Accept();
        });
    }

    const Handler handler;
    const Limits limits;
    // One may end on the thread that has answered it last.
    std::atomic<int> connections = 0;
    asio::io_context context{1};
    tcp::acceptor acceptor;
    std::thread thread;
};

HttpServer::HttpServer(int port, Handler handler, Limits limits)
    : content(std::make_unique<Content>(port, std::move(handler), limits)) {}
HttpServer::~HttpServer() = default;

void HttpServer::Stop() {
    content->Stop();
}

int HttpServer::Port() const {
    return content->acceptor.local_endpoint().port();
}

}  // namespace duskvale::server
