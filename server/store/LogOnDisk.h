#pragma once
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>

namespace duskvale::server {

// Waits until the database's write-ahead log lies on the disk, so that its connection need not do so while it is
// locked. All who wait at the same time share one turn of the disk.
class LogOnDisk {
  public:
    // The database is open already.
    explicit LogOnDisk(const std::string& databasePath);
    ~LogOnDisk();
    LogOnDisk(const LogOnDisk&) = delete;
    LogOnDisk& operator=(const LogOnDisk&) = delete;

    // False for a database in memory, which has no log.
    bool IsOpen() const { return file >= 0; }
    // Until everything is kept that was committed when the database had counted so many changes. Throws when the disk
    // has failed: what it did not keep then may be missing after a restart, and is never told to anybody.
    void Wait(std::int64_t changes);
    bool HasFailed() const { return hasFailed; }

  private:
    const int file;
    std::mutex mutex;
    std::condition_variable turned;
    std::int64_t asked = 0, kept = 0;
    bool isTurning = false;
    std::atomic<bool> hasFailed = false;
};

}  // namespace duskvale::server
