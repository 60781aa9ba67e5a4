#include "tools/pack/SpriteBundle.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>

#include "engine/base/Json.h"
#include "engine/draw/PagePlan.h"
#include "engine/draw/Picture.h"
#include "tools/pack/Expression.h"
#include "tools/pack/Parallel.h"
#include "tools/pack/Picture.h"
#include "tools/pack/Report.h"
#include "tools/pack/Store.h"

namespace duskvale::pack {
namespace {

using engine::PagePlan;
using Size = PagePlan::Size;

constexpr int kPageLimit = 2048;
// Wide enough that a picture shows nothing of its neighbours on a small screen, where the page is shrunk.
constexpr int kGap = 5;
// A large picture gets a page of its own: the game loads only the pages that it shows.
constexpr int kLargePicture = 220 * 1000;
// Raise when the drawing itself changes, so that stored pictures are drawn anew.
constexpr const char* kDrawingVersion = "2";

std::string KeyOf(const SpriteRecipe& recipe) {
    return Fingerprint(
        {kDrawingVersion, recipe.svg, ToText(recipe.width), ToText(recipe.height), ToText(recipe.scale)});
}

int Area(const Size& box) {
    return box.width * box.height;
}

// The part of a picture that hides whatever lies behind it, as x, y, width and height: most are cards and panels, with
// a clear or soft rim. Empty when there is none worth telling.
std::vector<int> SolidPart(const Picture& picture) {
    constexpr int rim = 4;  // shrunk pictures mix their neighbours
    constexpr int smallest = 60;
    const auto isSolid = [&](int inset) {
        for (int y = inset; y < picture.height - inset; ++y)
            for (int x = inset; x < picture.width - inset; ++x)
                if (picture.at(x, y)[3] != 255) return false;
        return true;
    };
    int inset = 0;
    const auto side = [&] { return std::min(picture.width, picture.height) - 2 * (inset + rim); };
    while (side() >= smallest && !isSolid(inset)) ++inset;
    if (side() < smallest) return {};
    if (inset > 0) inset += rim;
    return {inset, inset, picture.width - 2 * inset, picture.height - 2 * inset};
}

// Pictures with more than `mostShared` pixels lie alone.
PagePlan Arrange(const std::vector<Size>& boxes, int mostShared) {
    std::vector<Size> small;
    std::copy_if(boxes.begin(), boxes.end(), std::back_inserter(small),
                 [&](const Size& box) { return Area(box) <= mostShared; });
    PagePlan layout = engine::ArrangeBoxes(small, kPageLimit, kGap);
    for (size_t i = 0; i < boxes.size(); ++i) {
        if (Area(boxes[i]) <= mostShared) continue;
        layout.places.insert(layout.places.begin() + static_cast<ptrdiff_t>(i),
                             {static_cast<int>(layout.pages.size()), 0, 0});
        layout.pages.push_back(boxes[i]);
    }
    return layout;
}

}  // namespace

void DrawSprites(const std::vector<const SpriteRecipe*>& recipes, Store& store, Report& report) {
    // Equal drawings are drawn once.
    std::unordered_map<std::string, const SpriteRecipe*> missing;
    for (const SpriteRecipe* recipe : recipes) {
        const std::string key = KeyOf(*recipe);
        if (!missing.contains(key) && !store.Has(key)) missing.emplace(key, recipe);
    }
    const std::vector<std::pair<std::string, const SpriteRecipe*>> work(missing.begin(), missing.end());
    ParallelFor(work.size(), [&](size_t i) {
        const auto& [key, recipe] = work[i];
        try {
            store.Put(key, DrawSvg(recipe->svg, recipe->width, recipe->height, recipe->scale).ToBytes());
        } catch (const std::exception& error) {
            report.Error(recipe->file, recipe->line, "sprite \"" + recipe->name + "\": " + error.what());
        }
    });
}

engine::Json WriteSprites(const std::vector<SpriteRecipe>& recipes, const std::filesystem::path& folder, Store& store,
                          bool apart) {
    std::vector<Picture> pictures;
    std::vector<Size> boxes;
    std::unordered_map<std::string, size_t> indexOf;  // of the picture, by its key
    std::vector<size_t> pictureOf;                    // by recipe
    for (const SpriteRecipe& recipe : recipes) {
        const std::string key = KeyOf(recipe);
        const auto [entry, isNew] = indexOf.emplace(key, pictures.size());
        pictureOf.push_back(entry->second);
        if (!isNew) continue;
        const auto bytes = store.Get(key);
        pictures.push_back(bytes ? Picture::FromBytes(*bytes) : Picture(1, 1));  // a failed one is reported already
        boxes.push_back({pictures.back().width, pictures.back().height});
    }
    const int mostShared = apart ? 0 : kLargePicture;
    const PagePlan layout = Arrange(boxes, mostShared);
    std::vector<Picture> pages;
    for (const Size& page : layout.pages) pages.emplace_back(page.width, page.height);
    std::vector<int> holders(pages.size());  // how many pictures each page has
    for (size_t i = 0; i < pictures.size(); ++i) {
        const PagePlan::Place& place = layout.places[i];
        ++holders[static_cast<size_t>(place.page)];
        pages[static_cast<size_t>(place.page)].Paste(pictures[i], place.x, place.y);
    }

    engine::Json index = {{"pages", engine::Json::array()}, {"items", engine::Json::object()}};
    const auto fileOf = [](size_t page) { return "page" + std::to_string(page) + ".pixels"; };
    for (size_t i = 0; i < pages.size(); ++i) {
        const Size& size = layout.pages[i];
        if (Area(size) > mostShared && holders[i] == 1)
            index["pages"].push_back({{"later", fileOf(i)}, {"size", {size.width, size.height}}});
        else
            index["pages"].push_back(fileOf(i));
    }
    ParallelFor(pages.size(), [&](size_t i) { WriteFile(folder / fileOf(i), pages[i].ToPage()); });
    std::vector<std::vector<int>> solids(pictures.size());
    ParallelFor(pictures.size(), [&](size_t i) { solids[i] = SolidPart(pictures[i]); });
    for (size_t i = 0; i < recipes.size(); ++i) {
        const SpriteRecipe& recipe = recipes[i];
        const PagePlan::Place& place = layout.places[pictureOf[i]];
        const Size& box = boxes[pictureOf[i]];
        engine::Json item;
        if (place.page != 0) item["page"] = place.page;
        item["at"] = {place.x, place.y, box.width, box.height};
        item["size"] = {recipe.width, recipe.height};
        if (recipe.border != std::array<double, 4>{}) item["border"] = recipe.border;
        if (const std::vector<int>& solid = solids[pictureOf[i]]; !solid.empty()) item["solid"] = solid;
        index["items"][recipe.name] = std::move(item);
    }
    return index;
}

void WritePictures(const std::vector<SpriteRecipe>& recipes, const std::filesystem::path& folder, Store& store) {
    std::filesystem::create_directories(folder);
    for (const SpriteRecipe& recipe : recipes) {
        const std::string file = (folder / (recipe.name + ".png")).string();
        const std::string written = Fingerprint({"png", KeyOf(recipe)});
        const auto bytes = store.Get(KeyOf(recipe));
        if (!bytes || (store.Has(written) && std::filesystem::exists(file))) continue;
        Picture picture = Picture::FromBytes(*bytes);
        if (!engine::SavePng({.width = picture.width, .height = picture.height, .rgba = std::move(picture.pixels)},
                             file))
            throw std::runtime_error(file + " cannot be written");
        store.Put(written, "");
    }
}

}  // namespace duskvale::pack
