#pragma once

namespace duskvale {

// The number that the map has for the id, 0 when it has none.
template <class Map>
int ValueIn(const Map& numbers, int id) {
    const auto found = numbers.find(id);
    return found == numbers.end() ? 0 : found->second;
}

}  // namespace duskvale
