#pragma once
#include <functional>

namespace duskvale {

// Background threads. They hand their results to the main thread through FM::Nextframe and touch nothing else of it.
class ThreadTools {
  public:
    // The thread that the program started on.
    static bool IsMainThread();
    // From the main thread: runs the routine on a new thread. From any other: runs it here and now.
    static void Run(std::function<void()> routine);
    // Waits for all threads, as the end of the game does by itself.
    static void JoinAll();
    // For a service that gives work to threads and cancels it at its own end: they are there until then.
    static void Prepare();
};

}  // namespace duskvale
