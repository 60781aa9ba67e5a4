#include "engine/ui/ScrollView.h"
#include "game/framework/spare/Page.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/widget/Scroll.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

using engine::Object;
using engine::Vec2;
using testing::ElementsAre;
using testing::IsEmpty;

struct Drawn {
    int value, index;
    bool operator==(const Drawn&) const = default;
};
void PrintTo(const Drawn& drawn, std::ostream* out) {
    *out << drawn.value << "/" << drawn.index;
}

struct ScrollTest : Stage {
    static inline std::vector<Drawn> drawn;
    struct Cell : IScrollCell {
        void RefreshData(const ScrollData& data, int index) override {
            IScrollCell::RefreshData(data, index);
            drawn.push_back({data ? *data.As<int>() : -1, index});
        }
    };

    Object& window = Picture(Root(), "list", {200, 1000}).object();
    Object& content = window.AddChild("content");
    engine::ScrollView& view = window.Add<engine::ScrollView>();
    Scroll& list = window.Add<Scroll>();

    ScrollTest() {
        content.SetAnchors({0, 1}, {0, 1});
        content.SetPivot({0, 1});
        content.SetSize({200, 0});
        view.content = content;
        list.cell = "cell";
        list.spaceY = 10;
        AddBundle("prefabs")->templates["cell"] = [](Object& object) {
            object.SetSize({200, 200});
            object.Add<Cell>();
        };
        drawn.clear();
    }
    std::vector<Drawn> Draw() {
        Frames();
        return std::exchange(drawn, {});
    }
    static std::vector<ScrollData> Numbers(int from, int to) {
        std::vector<ScrollData> all;
        for (; from < to; ++from) all.push_back(ScrollData::Of(from));
        return all;
    }
    int Visible() const {
        int count = 0;
        for (const IScrollCell* cell : list.GetCells()) count += cell->object().activeSelf();
        return count;
    }
};

TEST_F(ScrollTest, ShowsManyEntriesWithFewCells) {
    list.AddDataList(Numbers(0, 100));
    EXPECT_EQ(list.GetCells().size(), 6u);
    EXPECT_EQ(content.size().y, 100 * 210 - 10);
    EXPECT_THAT(Draw(), ElementsAre(Drawn{0, 0}, Drawn{1, 1}, Drawn{2, 2}, Drawn{3, 3}, Drawn{4, 4}, Drawn{5, 5}));
    EXPECT_EQ(list.GetIndexPosition(1), (Vec2{100, -310}));
    EXPECT_THAT(Draw(), IsEmpty());

    content.SetAnchoredPosition({0, 210});  // by one line
    EXPECT_THAT(Draw(), ElementsAre(Drawn{6, 0}));
    EXPECT_EQ(list.GetCells()[0]->dataIndex, 6);
    EXPECT_EQ(list.GetCells()[0]->object().anchoredPosition(), list.GetIndexPosition(6));
}

TEST_F(ScrollTest, ShowsMoreWhenItsWindowGrows) {
    list.AddDataList(Numbers(0, 100));
    Draw();
    window.SetSize({200, 2000});
    Draw();
    EXPECT_EQ(Visible(), 11);
    for (const IScrollCell* cell : list.GetCells())
        EXPECT_EQ(cell->object().anchoredPosition(), list.GetIndexPosition(*cell->GetData().As<int>()));
}

TEST_F(ScrollTest, FollowsChangesOfItsEntries) {
    list.AddDataList(Numbers(0, 3));
    EXPECT_THAT(Draw(), ElementsAre(Drawn{0, 0}, Drawn{1, 1}, Drawn{2, 2}));
    list.AddData(ScrollData::Of(9), 5);
    EXPECT_THAT(Draw(), ElementsAre(Drawn{9, -1}));
    list.ForceRefresh();
    EXPECT_THAT(Draw(), ElementsAre(Drawn{0, 0}, Drawn{1, 1}, Drawn{2, 2}, Drawn{9, 3}));

    list.RemoveData([](const ScrollData& data) { return *data.As<int>() == 1; });
    EXPECT_THAT(Draw(), IsEmpty());
    EXPECT_EQ(Visible(), 4);
    list.ForceRefresh();
    EXPECT_THAT(Draw(), ElementsAre(Drawn{0, 0}, Drawn{2, 1}, Drawn{9, 2}));
    EXPECT_EQ(Visible(), 3) << "the removed entry must not stay";

    list.AddData(nullptr);  // a marker
    EXPECT_THAT(Draw(), ElementsAre(Drawn{-1, 0}));
    list.ClearData();
    EXPECT_EQ(Visible(), 0);
    list.ForceRefresh();
    EXPECT_EQ(content.size().y, -10);
}

TEST_F(ScrollTest, FillsGridsAcrossItsDirection) {
    AddBundle("more")->templates["small"] = [](Object& object) {
        object.SetSize({60, 100});
        object.Add<Cell>();
    };
    list.cell = "small";
    list.spaceX = 5;
    list.startX = 2;
    list.startY = 3;
    list.AddDataList(Numbers(0, 7));
    EXPECT_EQ(list.cellCount, 3);  // (200 - 2) / 65
    EXPECT_EQ(list.GetIndexPosition(4), (Vec2{2 + 65 + 30, -3 - 110 - 50}));
    EXPECT_EQ(content.size().y, 3 + 3 * 110 - 10);
}

TEST_F(ScrollTest, GrowsToTheRight) {
    view.horizontal = true;
    view.vertical = false;
    window.SetSize({500, 450});
    list.AddDataList(Numbers(0, 30));
    EXPECT_EQ(list.cellCount, 2);
    EXPECT_EQ(content.size().x, 15 * 200);
    EXPECT_EQ(list.GetIndexPosition(3), (Vec2{300, -310}));
    Draw();
    content.SetAnchoredPosition({-400, 0});
    EXPECT_THAT(Draw(), ElementsAre(Drawn{8, 0}, Drawn{9, 1}, Drawn{10, 2}, Drawn{11, 3}));
}

TEST_F(ScrollTest, APageIsAGridOfItems) {
    const auto bundle = AddBundle("pages");
    bundle->templates["item"] = [](Object& object) { object.SetSize({60, 40}); };
    bundle->templates["page"] = [](Object& object) {
        object.SetSize({200, 200});
        Page& page = object.Add<Page>();
        page.item = "item";
        page.spaceX = 5;
        page.startY = 10;
    };
    list.cell = "page";
    list.AddDataList(Numbers(0, 2));
    Frames();
    const auto* page = dynamic_cast<Page*>(list.GetCells()[1]);
    ASSERT_TRUE(page);
    EXPECT_EQ(*page->GetData().As<int>(), 1);
    ASSERT_EQ(page->GetItems().size(), 12u);  // 3 in each of 4 lines
    EXPECT_EQ(page->GetItems()[4]->anchoredPosition(), (Vec2{65, -50}));
}

}  // namespace
}  // namespace duskvale
