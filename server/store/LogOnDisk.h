#pragma once
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace duskvale::server {

// Brings the database's write-ahead log to the disk on a thread of its own, so that its connection need not do so while
// it is locked. All who wait at the same time share one turn of the disk.
class LogOnDisk {
  public:
    // The database is open already. The longer its log, the more is lost if it is damaged: `fold` is called on the
    // other thread when nobody has written for a second, to bring it into the database's own file.
    LogOnDisk(const std::string& databasePath, std::function<void()> fold);
    // Whoever waits is served first.
    ~LogOnDisk();
    LogOnDisk(const LogOnDisk&) = delete;
    LogOnDisk& operator=(const LogOnDisk&) = delete;

    // False for a database in memory, which has no log.
    bool IsOpen() const { return file >= 0; }
    // Calls `then` once everything is kept that was committed when the database had counted so many changes: at once,
    // or later on the other thread. False tells that the disk has failed. What it did not keep may be missing after a
    // restart, and must never be told to anybody.
    void WhenKept(std::int64_t changes, std::function<void(bool isKept)> then);
    // Waits for the same, and throws when the disk has failed.
    void Wait(std::int64_t changes);
    bool HasFailed();

  private:
    struct Waiting {
        std::int64_t changes;
        std::function<void(bool)> then;
    };
    void Work();

    const std::function<void()> fold;
    const int file;
    std::mutex mutex;
    std::condition_variable changed;
    std::vector<Waiting> waiting;
    std::int64_t kept = 0;
    bool hasFailed = false, isOver = false;
    std::thread thread;
};

}  // namespace duskvale::server
