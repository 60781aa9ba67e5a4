/*
 * Gives rules a receiver for finds that is never null.
 */
#include "game/rules/border/Finds.h"

#include "game/framework/base/Session.h"
#include "game/rules/border/PvpLink.h"

namespace duskvale {
namespace {
Finds* used = nullptr;
const ResetWithGame reset(used);
}  // namespace

Finds& Finds::Now() {
    static Finds none;
    // A match shown again gets the silent one, so nothing counts twice.
    return used && !PvpLink::Now().IsPlayback() ? *used : none;
}

void Finds::Use(Finds* finds) {
    used = finds;
}

}  // namespace duskvale
