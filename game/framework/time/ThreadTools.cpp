#include "game/framework/time/ThreadTools.h"

#include <atomic>
#include <list>
#include <memory>
#include <thread>

#include "engine/base/Log.h"

namespace duskvale {
namespace {

const std::thread::id mainThread = std::this_thread::get_id();

struct Worker {
    std::thread thread;
    std::shared_ptr<std::atomic<bool>> isDone;
};
std::list<Worker> workers;

}  // namespace

bool ThreadTools::IsMainThread() {
    return std::this_thread::get_id() == mainThread;
}

void ThreadTools::Run(std::function<void()> routine) {
    if (!IsMainThread()) {
        engine::Log::Guard(routine);
        return;
    }
    workers.remove_if([](Worker& worker) {
        bool isDone = *worker.isDone;
        if (isDone) worker.thread.join();
        return isDone;
    });
    auto isDone = std::make_shared<std::atomic<bool>>(false);
    std::thread thread([routine = std::move(routine), isDone] {
        engine::Log::Guard(routine);
        *isDone = true;
    });
    workers.push_back({std::move(thread), isDone});
}

void ThreadTools::JoinAll() {
    for (Worker& worker : workers) worker.thread.join();
    workers.clear();
}

}  // namespace duskvale
