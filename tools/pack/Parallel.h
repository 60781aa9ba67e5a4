#pragma once
#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace duskvale::pack {

// Calls `work(i)` for every i below `count`, on all processors, and returns when all are done.
// The work must not throw.
template <class Work>
void ParallelFor(size_t count, Work work) {
    std::atomic<size_t> next = 0;
    auto run = [&] {
        for (size_t i = next++; i < count; i = next++) work(i);
    };
    std::vector<std::thread> threads;
    const size_t wanted = std::min<size_t>(count, std::max(1u, std::thread::hardware_concurrency()));
    for (size_t i = 1; i < wanted; ++i) threads.emplace_back(run);
    run();
    for (std::thread& thread : threads) thread.join();
}

}  // namespace duskvale::pack
