#pragma once
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>

namespace duskvale::server {

// Waits until the database's write-ahead log lies on the disk. All who wait at the same time share one turn of it, so that
// the lock of the database is free while the disk writes.
class LogOnDisk {
  public:
    explicit LogOnDisk(const std::string& databasePath);
    ~LogOnDisk();
    LogOnDisk(const LogOnDisk&) = delete;
    LogOnDisk& operator=(const LogOnDisk&) = delete;

    // A database in memory has no log.
    bool isOpen() const { return file >= 0; }
    // Throws when the disk takes nothing.
    void Wait();

  private:
    const int file;
    std::mutex mutex;
    std::condition_variable turned;
    std::int64_t asked = 0, kept = 0;
    bool isTurning = false;
};

}  // namespace duskvale::server
