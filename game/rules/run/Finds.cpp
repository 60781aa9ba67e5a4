/*
 * Hands out the Finds object last given to Use, or a shared default one when none is set or during
 * playback.
 */
#include "game/rules/run/Finds.h"

#include "game/framework/base/Session.h"
#include "game/rules/run/PvpLink.h"

namespace duskvale {
namespace {
Finds* used = nullptr;
const ResetWithGame reset(used);
}  // namespace

Finds& Finds::Now() {
    static Finds none;
    return used && !PvpLink::Now().IsPlayback() ? *used : none;
}

void Finds::Use(Finds* finds) {
    used = finds;
}

}  // namespace duskvale
