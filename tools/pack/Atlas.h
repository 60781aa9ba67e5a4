#pragma once
#include <vector>

namespace duskvale::pack {

struct Place {
    int page = 0, x = 0, y = 0;
};
struct Box {
    int width = 0, height = 0;
};
struct Layout {
    std::vector<Place> places;  // in the order of the boxes
    std::vector<Box> pages;     // their sizes, trimmed to what is used
};

// Places boxes with `gap` pixels around each on as few pages as it can, none wider or higher than `limit`.
// A box above the limit throws std::runtime_error.
Layout ArrangeBoxes(const std::vector<Box>& boxes, int limit, int gap);

}  // namespace duskvale::pack
