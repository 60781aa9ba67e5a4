#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/draw/PagePlan.h"

namespace engine {
namespace {

TEST(PagePlanTest, KeepsBoxesApartAndOnTheirPages) {
    std::vector<PagePlan::Size> boxes;
    for (int i = 0; i < 300; ++i) boxes.push_back({5 + i * 37 % 90, 5 + i * 53 % 70});
    const int limit = 512, gap = 2;
    const PagePlan plan = ArrangeBoxes(boxes, limit, gap);
    double filled = 0, pages = 0;
    for (const PagePlan::Size& page : plan.pages) {
        EXPECT_LE(page.width, limit);
        EXPECT_LE(page.height, limit);
        pages += page.width * page.height;
    }
    for (size_t i = 0; i < boxes.size(); ++i) {
        const PagePlan::Place& a = plan.places[i];
        const PagePlan::Size& page = plan.pages.at(static_cast<size_t>(a.page));
        EXPECT_GE(std::min(a.x, a.y), gap);
        EXPECT_LE(a.x + boxes[i].width + gap, page.width);
        EXPECT_LE(a.y + boxes[i].height + gap, page.height);
        filled += boxes[i].width * boxes[i].height;
        for (size_t j = 0; j < i; ++j) {
            const PagePlan::Place& b = plan.places[j];
            const bool apart = a.page != b.page || a.x + boxes[i].width + gap <= b.x ||
                               b.x + boxes[j].width + gap <= a.x || a.y + boxes[i].height + gap <= b.y ||
                               b.y + boxes[j].height + gap <= a.y;
            ASSERT_TRUE(apart) << i << " lies over " << j;
        }
    }
    EXPECT_GT(filled / pages, 0.7);
}

TEST(PagePlanTest, RefusesWhatNoPageHolds) {
    EXPECT_THROW(ArrangeBoxes({{510, 10}}, 512, 2), std::runtime_error);
}

}  // namespace
}  // namespace engine
