#include "server/store/LogOnDisk.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>

namespace duskvale::server {

LogOnDisk::LogOnDisk(const std::string& databasePath)
    : file(open((databasePath + "-wal").c_str(), O_RDONLY | O_CLOEXEC)) {}

LogOnDisk::~LogOnDisk() {
    if (isOpen()) close(file);
}

void LogOnDisk::Wait() {
    if (!isOpen()) return;
    std::unique_lock lock(mutex);
    const std::int64_t mine = ++asked;
    while (kept < mine) {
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
        turned.notify_all();
        if (!isKept) throw std::runtime_error("the disk takes nothing");
        kept = std::max(kept, last);
    }
}

}  // namespace duskvale::server
