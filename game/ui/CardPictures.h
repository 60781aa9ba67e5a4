#pragma once
#include <vector>

namespace engine {
class Object;
}

namespace duskvale {

// Shows cards in the pictures of a row, one after the other, as far as it has room. An id of 0 leaves its place out.
void ShowCardPictures(engine::Object& row, const std::vector<int>& cards);

}  // namespace duskvale
