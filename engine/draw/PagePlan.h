#pragma once
#include <vector>

namespace engine {

// Where pictures lie on the pages of an atlas.
struct PagePlan {
    struct Place {
        int page = 0, x = 0, y = 0;
    };
    struct Size {
        int width = 0, height = 0;
    };
    std::vector<Place> places;  // in the order of the boxes
    std::vector<Size> pages;    // trimmed to what is used
};

// Places boxes with `gap` pixels around each on as few pages as it can, none wider or higher than `limit`.
// A box above the limit throws std::runtime_error.
PagePlan ArrangeBoxes(const std::vector<PagePlan::Size>& boxes, int limit, int gap);

}  // namespace engine
