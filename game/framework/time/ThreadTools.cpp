#include "game/framework/time/ThreadTools.h"

#include <atomic>
#include <list>
#include <memory>
#include <thread>

#include "engine/base/Log.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

const std::thread::id mainThread = std::this_thread::get_id();

struct Worker {
    std::thread thread;
    std::shared_ptr<std::atomic<bool>> isDone;
};
struct Workers {
    std::list<Worker> running;

    // What they bring home goes through the scheduler.
    Workers() { FM::CancelNexframe({}); }
    ~Workers() { JoinAll(); }
    void JoinAll() {
        for (Worker& worker : running) worker.thread.join();
        running.clear();
    }
};
PerGame<Workers> workers;

}  // namespace

bool ThreadTools::IsMainThread() {
    return std::this_thread::get_id() == mainThread;
}

void ThreadTools::Run(std::function<void()> routine) {
    if (!IsMainThread()) {
        engine::Log::Guard(routine);
        return;
    }
    workers->running.remove_if([](Worker& worker) {
        bool isDone = *worker.isDone;
        if (isDone) worker.thread.join();
        return isDone;
    });
    auto isDone = std::make_shared<std::atomic<bool>>(false);
    std::thread thread([routine = std::move(routine), isDone] {
        engine::Log::Guard(routine);
        *isDone = true;
    });
    workers->running.push_back({std::move(thread), isDone});
}

void ThreadTools::JoinAll() {
    workers->JoinAll();
}

void ThreadTools::Prepare() {
    *workers;
}

}  // namespace duskvale
