#pragma once
#include <cstdint>
#include <memory>

#include "game/framework/base/Callback.h"

namespace duskvale {

// The frame scheduler: calls back every frame, on the next frame, or after some milliseconds.
// Everything runs on the main thread; only Nextframe may be called from others, and is how their results come home.
// A callback that throws is logged and disturbs no other.
class FM {
  public:
    struct TimeSp {
        std::int64_t start;
        std::int64_t end;
        Callback callback;
        bool isDel = false;
    };
    using Timer = std::shared_ptr<TimeSp>;

    // Every frame from the next tick on. Registering an equal callback again changes nothing.
    static void RegisterUpdate(const Callback& callback);
    static void CancelUpdate(const Callback& callback);

    // Once, in the next tick; from inside a tick, in the one after it.
    static void Nextframe(Callback callback);
    static void CancelNexframe(const Callback& callback);

    // Once, when the time has passed. Equal due times keep their order.
    static Timer Delay(std::int32_t ms, Callback callback);
    static void DelDelay(const Timer& timer);

    // Drops everything that waits, and from now on all that comes: nothing is called back any more in this game.
    static void Dispose();

    // One tick. The game makes one with each step of the engine; who plays runs without an engine makes his own.
    static void Update();
};

}  // namespace duskvale
