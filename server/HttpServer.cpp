#include "server/HttpServer.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"

namespace duskvale::server {
namespace {

constexpr std::size_t longestBody = 1u << 20, longestHead = 64u << 10;
// In milliseconds: a client that says nothing, or little by little, must not hold its thread for long.
constexpr int idleTime = 1000, requestTime = 3000, answerTime = 5000;
constexpr int mostRequests = 1000;

// The library's inner interfaces differ from release to release: what follows fits all from 0.10 to 0.53, those of
// Debian 12 and 13 and of Ubuntu 24.04 among them.

using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue({}));  // nothing, or whether it was taken

// A thread for each open connection, made when it is needed: a kept connection holds its thread while it is idle.
class Threads : public httplib::TaskQueue {
  public:
    Taken enqueue(std::function<void()> serve) override {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(serve));
        constexpr std::size_t most = 500;
        if (idle < waiting.size() && threads.size() < most) threads.emplace_back([this] { Work(); });
        changed.notify_one();
        return Taken(true);
    }
    void shutdown() override {
        {
            const std::lock_guard lock(mutex);
            isOver = true;
        }
        changed.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

  private:
    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            ++idle;
            changed.wait(lock, [this] { return isOver || !waiting.empty(); });
            --idle;
            if (waiting.empty()) return;
            const std::function<void()> serve = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            serve();
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    std::vector<std::thread> threads;
    std::size_t idle = 0;
    bool isOver = false;
};

// What the library reads requests from. Nothing says `override`, since no release asks for all of these.
class Connection : public httplib::Stream {
  public:
    explicit Connection(int handle) : handle(handle) {}
    ~Connection() {
        shutdown(handle, SHUT_RDWR);
        close(handle);
    }

    // Whether another request begins. The limits are for each.
    bool Next() {
        if (isBroken || !wait_readable()) return false;
        left = longestHead + longestBody;
        deadline = engine::Clock::MonotonicMs() + requestTime;
        return true;
    }

    bool is_readable() const { return begin < end; }
    bool wait_readable() const { return is_readable() || Wait(POLLIN, idleTime); }
    bool is_writable() const { return wait_writable(); }
    bool wait_writable() const { return Wait(POLLOUT, answerTime); }
    ssize_t read(char* to, std::size_t size) {
        if (begin == end && !Receive()) return -1;
        size = std::min(size, end - begin);
        std::copy_n(buffer.begin() + begin, size, to);
        begin += size;
        return static_cast<ssize_t>(size);
    }
    ssize_t write(const char* from, std::size_t size) {
        for (std::size_t sent = 0; sent < size;) {
            const ssize_t now =
                wait_writable() ? send(handle, from + sent, size - sent, MSG_DONTWAIT | MSG_NOSIGNAL) : -1;
            if (now <= 0) return -1;
            sent += static_cast<std::size_t>(now);
        }
        return static_cast<ssize_t>(size);
    }
    // Nobody asks from where a request comes.
    void get_remote_ip_and_port(std::string&, int&) const {}
    void get_local_ip_and_port(std::string&, int&) const {}
    socket_t socket() const { return handle; }
    time_t duration() const { return 0; }

  private:
    bool Wait(short what, std::int64_t atMost) const {
        pollfd wanted{handle, what, 0};
        return atMost > 0 && poll(&wanted, 1, static_cast<int>(atMost)) > 0;
    }
    bool Receive() {
        const bool hasCome = left > 0 && Wait(POLLIN, deadline - engine::Clock::MonotonicMs());
        const ssize_t size = hasCome ? recv(handle, buffer.data(), std::min(buffer.size(), left), 0) : -1;
        isBroken = size <= 0;
        if (isBroken) return false;
        begin = 0;
        end = static_cast<std::size_t>(size);
        left -= end;
        return true;
    }

    const int handle;
    std::array<char, 16384> buffer;
    // What was received and not yet read.
    std::size_t begin = 0, end = 0;
    // Bytes that may still come, and until when.
    std::size_t left = 0;
    std::int64_t deadline = 0;
    bool isBroken = false;
};

// A small body may be packed from one that fills the memory, and a small request ask for the same file a thousand
// times.
void TakeAsItIs(httplib::Request& request) {
    request.headers.erase("Content-Encoding");
    if (request.ranges.size() > 1) request.ranges.clear();
}

}  // namespace

HttpServer::HttpServer() {
    new_task_queue = [] { return new Threads; };
    set_payload_max_length(longestBody);
    // It tells its clients these two.
    set_keep_alive_max_count(mostRequests);
    set_keep_alive_timeout(idleTime / 1000);
    set_tcp_nodelay(true);
}

bool HttpServer::process_and_close_socket(socket_t socket) {
    Connection connection(socket);
    bool isAnswered = true, isLast = false;
    const auto answer = [&](auto& server, bool close) {
        if constexpr (requires { server.process_request(connection, close, isLast, TakeAsItIs); })
            return server.process_request(connection, close, isLast, TakeAsItIs);
        else
            return server.process_request(connection, "", 0, "", 0, close, isLast, TakeAsItIs);
    };
    for (int left = mostRequests; isAnswered && !isLast && left > 0 && is_running() && connection.Next(); --left)
        isAnswered = answer(*this, left == 1);
    return isAnswered;
}

}  // namespace duskvale::server
