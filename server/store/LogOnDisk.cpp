#include "server/store/LogOnDisk.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <future>
#include <memory>
#include <stdexcept>
#include <utility>

#include "engine/base/Log.h"

namespace duskvale::server {

LogOnDisk::LogOnDisk(const std::string& databasePath, std::function<void()> fold)
    : fold(std::move(fold)),
      file(open((databasePath + "-wal").c_str(), O_RDONLY | O_CLOEXEC)),
      thread([this] { Work(); }) {}

LogOnDisk::~LogOnDisk() {
    {
        const std::lock_guard lock(mutex);
        isOver = true;
    }
    changed.notify_one();
    thread.join();
    if (IsOpen()) close(file);
}

void LogOnDisk::WhenKept(std::int64_t changes, std::function<void(bool)> then) {
    {
        const std::lock_guard lock(mutex);
        if (IsOpen() && changes > kept) {
            waiting.push_back({changes, std::move(then)});
            changed.notify_one();
            return;
        }
    }
    then(true);
}

void LogOnDisk::Wait(std::int64_t changes) {
    const auto answer = std::make_shared<std::promise<bool>>();
    WhenKept(changes, [answer](bool isKept) { answer->set_value(isKept); });
    if (!answer->get_future().get()) throw std::runtime_error("the disk has failed");
}

bool LogOnDisk::HasFailed() {
    const std::lock_guard lock(mutex);
    return hasFailed;
}

void LogOnDisk::Work() {
    constexpr std::chrono::seconds pause(1);
    bool isFolded = true;
    std::unique_lock lock(mutex);
    while (true) {
        const auto isWanted = [this] { return isOver || !waiting.empty(); };
        if (isFolded) {
            changed.wait(lock, isWanted);
        } else if (!changed.wait_for(lock, pause, isWanted)) {
            lock.unlock();
            engine::Log::Guard(fold, "the log stays as it is: ");
            lock.lock();
            isFolded = true;
            continue;
        }
        if (waiting.empty()) return;
        const std::vector<Waiting> turn = std::exchange(waiting, {});
        lock.unlock();
        // The system tells a failure once, and takes what was lost for written afterwards.
        const bool isKept = !hasFailed && fdatasync(file) == 0;
        lock.lock();
        hasFailed = !isKept;
        for (const Waiting& each : turn)
            if (isKept) kept = std::max(kept, each.changes);
        lock.unlock();
        for (const Waiting& each : turn) engine::Log::Guard([&] { each.then(isKept); });
        lock.lock();
        isFolded = false;
    }
}

}  // namespace duskvale::server
