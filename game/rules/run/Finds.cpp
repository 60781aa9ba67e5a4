#include "game/rules/run/Finds.h"

namespace duskvale {
namespace {
Finds* used = nullptr;
}

Finds& Finds::Now() {
    static Finds none;
    return used ? *used : none;
}

void Finds::Use(Finds* finds) {
    used = finds;
}

}  // namespace duskvale
