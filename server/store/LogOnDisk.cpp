#include "server/store/LogOnDisk.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>

namespace duskvale::server {

LogOnDisk::LogOnDisk(const std::string& databasePath)
    : file(open((databasePath + "-wal").c_str(), O_RDONLY | O_CLOEXEC)) {}

LogOnDisk::~LogOnDisk() {
    if (IsOpen()) close(file);
}

void LogOnDisk::Wait(std::int64_t changes) {
    if (!IsOpen()) return;
    std::unique_lock lock(mutex);
    asked = std::max(asked, changes);
    while (kept < changes) {
        // The system tells a failure once, and takes what was lost for written afterwards.
        if (hasFailed) throw std::runtime_error("the disk has failed");
        if (isTurning) {
            turned.wait(lock);
            continue;
        }
        isTurning = true;
        const std::int64_t last = asked;
        lock.unlock();
        const bool isKept = fdatasync(file) == 0;
        lock.lock();
        isTurning = false;
        if (isKept)
            kept = last;
        else
            hasFailed = true;
        turned.notify_all();
    }
}

}  // namespace duskvale::server
