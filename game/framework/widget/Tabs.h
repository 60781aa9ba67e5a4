#pragma once
#include <array>
#include <cstddef>

#include "engine/ui/Toggle.h"

namespace duskvale {

// Calls `chosen` with the place of each tab that the player turns on.
template <std::size_t Count, class Call>
void OnTab(std::array<engine::Ref<engine::Toggle>, Count>& tabs, Call chosen) {
    for (std::size_t i = 0; i < Count; ++i) {
        tabs[i]->onChange = [chosen, i](bool isOn) {
            if (isOn) chosen(i);
        };
    }
}

}  // namespace duskvale
