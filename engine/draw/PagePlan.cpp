#include "engine/draw/PagePlan.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <stdexcept>

namespace engine {
namespace {

using Place = PagePlan::Place;
using Size = PagePlan::Size;

// The upper edge of what is placed so far, as steps from left to right. A box goes where it lies lowest.
class Skyline {
  public:
    Skyline(int width, int height) : width_(width), height_(height), steps_{{0, 0, width}} {}

    std::optional<Place> Add(const Size& box) {
        int bestX = -1, bestY = height_ + 1;
        for (const Step& step : steps_) {
            const int y = RestAt(step.x, box.width);
            if (y >= 0 && y + box.height <= height_ && y < bestY) {
                bestX = step.x;
                bestY = y;
            }
        }
        if (bestX < 0) return std::nullopt;
        Raise(bestX, box.width, bestY + box.height);
        return Place{0, bestX, bestY};
    }
    int used() const {
        int top = 0;
        for (const Step& step : steps_) top = std::max(top, step.y);
        return top;
    }

  private:
    struct Step {
        int x, y, width;
    };

    int RestAt(int x, int width) const {
        if (x + width > width_) return -1;
        int y = 0;
        for (const Step& step : steps_) {
            if (step.x < x + width && step.x + step.width > x) y = std::max(y, step.y);
        }
        return y;
    }
    void Raise(int x, int width, int y) {
        std::vector<Step> next;
        for (const Step& step : steps_) {
            if (step.x + step.width <= x || step.x >= x + width) {
                next.push_back(step);
                continue;
            }
            if (step.x < x) next.push_back({step.x, step.y, x - step.x});
            if (step.x + step.width > x + width) next.push_back({x + width, step.y, step.x + step.width - x - width});
        }
        next.push_back({x, y, width});
        std::sort(next.begin(), next.end(), [](const Step& a, const Step& b) { return a.x < b.x; });
        steps_ = std::move(next);
    }

    int width_, height_;
    std::vector<Step> steps_;
};

}  // namespace

PagePlan ArrangeBoxes(const std::vector<Size>& boxes, int limit, int gap) {
    PagePlan plan;
    plan.places.resize(boxes.size());
    double area = 0;
    int widest = 0;
    for (const Size& box : boxes) {
        if (box.width + 2 * gap > limit || box.height + 2 * gap > limit)
            throw std::runtime_error("a sprite of " + std::to_string(box.width) + " x " + std::to_string(box.height) +
                                     " pixels is larger than a page");
        area += static_cast<double>(box.width + gap) * (box.height + gap);
        widest = std::max(widest, box.width + 2 * gap);
    }
    // Nearly square pages; the height is trimmed afterwards.
    int width = 64;
    while (width < limit && (width < widest || static_cast<double>(width) * width < area)) width *= 2;
    width = std::min(width, limit);

    std::vector<size_t> order(boxes.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
        return std::pair(boxes[a].height, boxes[a].width) > std::pair(boxes[b].height, boxes[b].width);
    });
    std::vector<Skyline> pages;
    for (size_t index : order) {
        const Size padded{boxes[index].width + gap, boxes[index].height + gap};
        for (size_t page = 0;; ++page) {
            if (page == pages.size()) pages.emplace_back(width - gap, limit - gap);
            if (const auto place = pages[page].Add(padded)) {
                plan.places[index] = {static_cast<int>(page), place->x + gap, place->y + gap};
                break;
            }
        }
    }
    for (const Skyline& page : pages) plan.pages.push_back({width, (page.used() + gap + 3) / 4 * 4});
    return plan;
}

}  // namespace engine
