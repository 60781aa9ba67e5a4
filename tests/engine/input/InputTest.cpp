#include <gmock/gmock.h>

#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Panel : Graphic {
    Panel() { touchTarget = true; }
    void Draw(DrawList&) override {}
};

struct Target : Component, TouchTarget, KeyTarget {
    Target(std::vector<std::string>& log, std::string id, bool drags = false)
        : log(log), id(std::move(id)), drags(drags) {}
    void Note(const char* what) { log.push_back(id + what); }
    void OnPointerDown(const Pointer&) override { Note("down"); }
    void OnPointerUp(const Pointer&) override { Note("up"); }
    void OnPointerClick(const Pointer&) override { Note("click"); }
    bool TakesDrag(Vec2 way) const override { return drags && std::abs(way.y) > std::abs(way.x); }
    void OnPointerDrag(const Pointer&) override { Note("drag"); }
    void OnDragEnd(const Pointer&) override { Note("end"); }
    bool OnWheel(const Pointer&, float) override {
        if (drags) Note("wheel");
        return drags;
    }
    void OnText(const std::string& text) override { Note(text.c_str()); }
    void OnComposing(const std::string&) override {}
    void OnKey(const std::string& key) override { Note(key.c_str()); }
    std::vector<std::string>& log;
    std::string id;
    bool drags;
};

// A list of 200 x 200 in the middle with a button of 100 x 100 in it, on a screen of twice the canvas's pixels.
struct InputTest : testing::Test {
    std::vector<std::string> log;
    Scene scene;
    Input input;
    Object& list = Add(scene.root(), "list", {200, 200});
    Object& button = Add(list, "button", {100, 100});

    InputTest() {
        list.Add<Target>(log, "list.", true);
        button.Add<Target>(log, "button.");
    }
    static Object& Add(Object& parent, const char* name, Vec2 size) {
        Object& made = parent.AddChild(name);
        made.SetSize(size);
        made.Add<Panel>();
        return made;
    }
    void Post(Input::Kind kind, Vec2 at, const char* text = "") { input.Post({kind, at * 2 + Vec2{750, 1334}, text}); }
    std::vector<std::string> Frame() {
        log.clear();
        input.Frame(scene, {750, 1334}, {1500, 2668});
        return log;
    }
};

TEST_F(InputTest, SplitsAQuickTapOverFrames) {
    Post(Input::Kind::Down, {10, 20});
    Post(Input::Kind::Up, {12, 20});
    Post(Input::Kind::Down, {300, 300});
    EXPECT_THAT(Frame(), ElementsAre("button.down"));
    EXPECT_TRUE(input.held() && input.wentDown());
    EXPECT_LT((input.pointer().world - Vec2{10, 20}).Length(), 0.01f);
    EXPECT_THAT(Frame(), ElementsAre("button.up", "button.click"));
    EXPECT_TRUE(!input.held() && input.wentUp());
    EXPECT_THAT(Frame(), IsEmpty());
    EXPECT_TRUE(input.held());
    EXPECT_FALSE(input.touched());
}

TEST_F(InputTest, ClicksOnlyWhereThePressBegan) {
    Post(Input::Kind::Down, {48, 0});
    EXPECT_THAT(Frame(), ElementsAre("button.down"));
    Post(Input::Kind::Up, {54, 0});
    EXPECT_THAT(Frame(), ElementsAre("button.up"));
}

TEST_F(InputTest, PullsAListByItsButton) {
    Post(Input::Kind::Down, {0, 0});
    Frame();
    Post(Input::Kind::Move, {0, 9});
    EXPECT_THAT(Frame(), IsEmpty());
    Post(Input::Kind::Move, {0, 15});
    EXPECT_THAT(Frame(), ElementsAre("button.up", "list.drag"));
    Post(Input::Kind::Up, {0, 20});
    EXPECT_THAT(Frame(), ElementsAre("list.drag", "list.end"));

    // Sideways the list does not move, so the press stays with the button.
    Post(Input::Kind::Down, {0, 0});
    Post(Input::Kind::Move, {40, 0});
    Post(Input::Kind::Up, {40, 0});
    Frame();
    EXPECT_THAT(Frame(), ElementsAre("button.up", "button.click"));

    Post(Input::Kind::Wheel, {0, 0});
    EXPECT_THAT(Frame(), ElementsAre("list.wheel"));
}

TEST_F(InputTest, BringsAPressBackWhoseEndNobodyTells) {
    Post(Input::Kind::Down, {0, 0});
    Frame();
    Post(Input::Kind::Move, {0, 50});
    EXPECT_THAT(Frame(), ElementsAre("button.up", "list.drag"));
    Post(Input::Kind::Lost, {});
    EXPECT_THAT(Frame(), ElementsAre("list.drag")) << "back to where it began";
    EXPECT_EQ(input.pointer().world, Vec2());
    EXPECT_THAT(Frame(), ElementsAre("list.end"));
    EXPECT_FALSE(input.held());

    Post(Input::Kind::Down, {0, 0});
    Post(Input::Kind::Lost, {});
    Frame();
    EXPECT_THAT(Frame(), ElementsAre("button.up")) << "not clicked";
    Post(Input::Kind::Lost, {});
    EXPECT_THAT(Frame(), IsEmpty());
}

TEST_F(InputTest, FindsWhatLiesInFront) {
    const auto hit = [&](Vec2 at) {
        Graphic* found = Input::Hit(scene, at);
        return found ? found->object().name : "";
    };
    EXPECT_EQ(hit({0, 0}), "button");
    EXPECT_EQ(hit({90, 0}), "list");
    Object& cover = Add(scene.root(), "cover", {20, 20});
    EXPECT_EQ(hit({0, 0}), "cover");
    cover.SetScale(0.0f);
    EXPECT_EQ(hit({0, 0}), "button") << "what has no size yet takes no touch";
    cover.SetScale(1.0f);
    list.SetOrder(1);
    EXPECT_EQ(hit({0, 0}), "button");
    button.touchable = false;
    EXPECT_EQ(hit({0, 0}), "list");
    list.SetActive(false);
    EXPECT_EQ(hit({0, 0}), "cover");
    cover.Get<Panel>()->touchTarget = false;
    EXPECT_EQ(hit({0, 0}), "");

    list.SetActive(true);
    Object& outside = Add(list, "outside", {20, 20});
    outside.SetLocalPosition({150, 0});
    EXPECT_EQ(hit({150, 0}), "outside");
    list.Add<Mask>();
    EXPECT_EQ(hit({150, 0}), "");
}

TEST_F(InputTest, GivesWhatIsNarrowerThanAFingerTheTouchesBesideIt) {
    const auto add = [&](Object& parent, const char* name, Vec2 place, Vec2 size) -> Object& {
        Object& made = Add(parent, name, size);
        made.SetLocalPosition(place);
        made.Add<Target>(log, name);
        return made;
    };
    list.SetActive(false);
    Object& ground = add(scene.root(), "ground", {}, {700, 1000});
    add(ground, "cross", {0, 300}, {40, 40});
    add(ground, "next", {50, 300}, {40, 40});
    Object& card = add(ground, "card", {0, 230}, {100, 100});
    add(card, "price", {0, -50}, {60, 20});
    const struct {
        Vec2 at;
        const char* hit;
    } cases[] = {
        {{-35, 335}, "cross"}, {{-45, 300}, "ground"}, {{23, 300}, "cross"}, {{27, 300}, "next"},
        {{0, 275}, "card"},    {{0, 200}, "price"},    {{0, 145}, "price"},  {{45, 200}, "card"},
    };
    for (const auto& [at, name] : cases) EXPECT_EQ(Input::Hit(scene, at)->object().name, name) << at.x << ", " << at.y;

    ground.Add<Mask>();
    ground.SetSize({700, 640});
    EXPECT_EQ(Input::Hit(scene, {-35, 335}), nullptr) << "what a mask hides takes nothing beside it, either";
    ground.SetSize({700, 1000});
    Add(scene.root(), "window", {700, 1000});
    EXPECT_EQ(Input::Hit(scene, {-35, 300})->object().name, "window") << "nor what lies behind another window";
}

TEST_F(InputTest, TypesIntoWhatHasTheFocus) {
    input.keyboardFocus = button.Get<Target>();
    Post(Input::Kind::Text, {}, "字");
    Post(Input::Kind::Key, {}, "Return");
    EXPECT_THAT(Frame(), ElementsAre("button.字", "button.Return"));
    Post(Input::Kind::Down, {300, 300});
    Post(Input::Kind::Text, {}, "x");
    EXPECT_THAT(Frame(), IsEmpty());
}

TEST_F(InputTest, SurvivesATargetThatDestroysItself) {
    struct Fuse : Component, TouchTarget {
        void OnPointerUp(const Pointer&) override { object().Destroy(); }
    };
    button.DestroyChildren();
    button.Remove(*button.Get<Target>());
    button.Add<Fuse>();
    Post(Input::Kind::Down, {0, 0});
    Post(Input::Kind::Up, {0, 0});
    Frame();
    EXPECT_THAT(Frame(), IsEmpty());
    scene.Frame(0);
    EXPECT_EQ(list.children().size(), 0u);
}

}  // namespace
}  // namespace engine
