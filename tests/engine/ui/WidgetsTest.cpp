/*
 * Drives lists, sliders, toggles, layouts and text fields through a whole Engine that neither
 * draws nor sounds. Tests post touches, wheel turns and keys into its input, run frames so that
 * the widgets can react, and then check positions, texts and callbacks. The common fixture builds
 * touchable boxes and turns canvas points into pixels; lists and text fields add fixtures of their
 * own. Layouts are also arranged directly, without any input.
 */
#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

Engine::Options Undrawn() {
    Engine::Options options;
    options.output = Engine::Output::None;
    // The path is relative, so the tests have to be run from a folder that lies beside content.
    options.contentFolder = "../content";
    options.sound = false;
    return options;
}

struct WidgetsTest : testing::Test {
    Engine engine{Undrawn()};

    Object& Make(Object& parent, const char* name, Vec2 size, Vec2 at = {}) {
        Object& made = parent.AddChild(name);
        made.SetSize(size);
        made.SetAnchoredPosition(at);
        // Without a touch target on the box, the posted touches would have nothing to hit.
        made.Add<Image>().touchTarget = true;
        return made;
    }
    Object& Make(const char* name, Vec2 size, Vec2 at = {}) { return Make(engine.scene().root(), name, size, at); }

    void Post(Input::Kind kind, Vec2 at, std::string text = "", float wheel = 0) {
        // Tests give points in canvas units from the middle, while the input takes pixels from a
        // corner. On a canvas 1000 wide shown on 2000 pixels, x = -100 becomes (-100 + 500) * 2 =
        // 800. The scale comes from the widths alone and is used for both axes.
        const float pixels = engine.screen().x / engine.canvas().x;
        engine.input().Post({kind, (at + engine.canvas() / 2) * pixels, std::move(text), wheel});
    }
    void Frames(int count = 1) {
        while (count-- > 0) engine.Frame(1.0 / 60);
    }
    void Tap(Vec2 at) {
        // Press and release are posted back to back with no frame between them, as a very quick
        // tap would arrive.
        Post(Input::Kind::Down, at);
        Post(Input::Kind::Up, at);
        Frames(2);
    }
    // Pulls from one point to another, a little every frame.
    void Pull(Vec2 from, Vec2 to, int frames = 10) {
        Post(Input::Kind::Down, from);
        Frames();
        // The finger is still down when Pull returns: callers post the Up themselves and can look
        // at the state before it. A way of 100 in 10 frames moves it by 10 a frame, which is the
        // speed a list has on release.
        for (int i = 1; i <= frames; ++i) {
            Post(Input::Kind::Move, from + (to - from) * (float(i) / float(frames)));
            Frames();
        }
    }
};

// --- Lists

struct ScrollViewTest : WidgetsTest {
    // The view is 300 high and its content 1000, so the offset can go from 0 to 700.
    Object& list = Make("list", {200, 300});
    Object& content = Make(list, "content", {200, 1000});
    ScrollView& view = list.Add<ScrollView>();

    ScrollViewTest() {
        // Anchor and pivot both sit at the top middle, so the offset is 0 when the upper edges
        // meet and grows as the content moves up.
        content.SetAnchors({0.5f, 1}, {0.5f, 1});
        content.SetPivot({0.5f, 1});
        view.content = content;
    }
    float Offset() const { return content.anchoredPosition().y; }
};

TEST_F(ScrollViewTest, FollowsTheFingerAndGlidesOn) {
    Pull({0, -50}, {0, 50});
    // The finger travels 100. The list may lose some of that before it starts to follow, but must
    // not run ahead of the finger.
    EXPECT_GT(Offset(), 75);
    EXPECT_LE(Offset(), 100);
    const float released = Offset();
    Post(Input::Kind::Up, {0, 50});
    Frames(10);
    EXPECT_GT(Offset(), released + 10);
    Frames(300);
    const float rested = Offset();
    Frames(10);
    // The comparison is exact, so the glide has to come to a full stop and not creep on by tiny
    // steps.
    EXPECT_EQ(Offset(), rested);

    Pull({0, -50}, {0, 50});
    Post(Input::Kind::Up, {0, 50});
    Frames(2);
    Post(Input::Kind::Down, {0, 0});  // a finger stops it
    Frames();
    const float stopped = Offset();
    Frames(10);
    EXPECT_EQ(Offset(), stopped);
}

TEST_F(ScrollViewTest, GivesAtItsEdgesAndComesBack) {
    Pull({0, 100}, {0, -100});
    // The finger goes 200 past the start, yet the content gives way by less than 100: beyond an
    // edge it follows less than half as far.
    EXPECT_LT(Offset(), -20);
    EXPECT_GT(Offset(), -100);
    Post(Input::Kind::Up, {0, -100});
    Frames(120);
    EXPECT_NEAR(Offset(), 0, 0.5f);

    content.SetSize({200, 100});  // smaller than the view: still keeps to the top
    // With 100 of content in a view of 300 there is no room to scroll, so the range has to shrink
    // to 0 and not turn negative. The pull starts at 140, just inside the upper edge at 150.
    Pull({0, 140}, {0, 200});
    EXPECT_GT(Offset(), 5);
    Post(Input::Kind::Up, {0, 200});
    Frames(120);
    EXPECT_NEAR(Offset(), 0, 0.5f);
}

TEST_F(ScrollViewTest, ObeysWheelLockAndJump) {
    int moves = 0;
    view.onMove = [&] { ++moves; };
    Post(Input::Kind::Wheel, {}, "", -1);
    Frames();
    EXPECT_EQ(Offset(), view.wheelStep);
    EXPECT_GT(moves, 0);
    Post(Input::Kind::Wheel, {}, "", -100);
    Frames();
    // The wheel stops at the end, 1000 - 300 = 700, without the give that a finger gets.
    EXPECT_NEAR(Offset(), 700, 0.01f);
    view.locked = true;
    Post(Input::Kind::Wheel, {}, "", 1);
    Pull({0, 0}, {0, -100});
    Post(Input::Kind::Up, {0, -100});
    Frames(10);
    EXPECT_NEAR(Offset(), 700, 0.01f);
    // The lock holds off wheel and finger, but a jump asked for by code still works.
    view.JumpToStart();
    EXPECT_EQ(Offset(), 0);
}

// --- Sliders and toggles

TEST_F(WidgetsTest, SliderFollowsThePointer) {
    Object& bar = Make("bar", {200, 20});
    Object& handle = Make(bar, "handle", {20, 20});
    Slider& slider = bar.Add<Slider>();
    slider.handle = handle;
    slider.most = 10;
    slider.whole = true;
    std::vector<float> told;
    slider.onChange = [&](float value) { told.push_back(value); };
    slider.SetValue(2, false);
    // The bar reaches from -100 to 100, so 2 of 10 lies at -100 + 200 * 0.2 = -60. The false keeps
    // this change out of told.
    EXPECT_NEAR(handle.worldPosition().x, -60, 0.01f);
    // A tap at 1 means 101 / 200 * 10 = 5.05, which whole turns into 5. The pull then presses at
    // 0, which is 5 again and must not be told twice, and ends far outside the bar, where the
    // value is held at 10.
    Tap({1, 0});
    Pull({0, 0}, {500, 300}, 1);
    Post(Input::Kind::Up, {500, 300});
    Frames();
    EXPECT_THAT(told, ElementsAre(5, 10));
    EXPECT_NEAR(handle.worldPosition().x, 100, 0.01f);
}

TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
    ToggleGroup& group = Make("group", {1, 1}).Add<ToggleGroup>();
    std::vector<std::string> told;
    const auto make = [&](const char* name, float x) -> Toggle& {
        Object& object = Make(name, {50, 50}, {x, 0});
        Toggle& toggle = object.Add<Toggle>();
        toggle.mark = object.AddChild("mark");
        toggle.OnLoaded();
        toggle.SetGroup(&group);
        // The callback is set last, so nothing that happens while the toggle is set up gets into
        // told.
        toggle.onChange = [&told, name](bool on) { told.push_back(std::string(name) + (on ? " on" : " off")); };
        return toggle;
    };
    Toggle &a = make("a", -100), &b = make("b", 0);
    a.Set(true, false);
    EXPECT_THAT(told, IsEmpty());
    EXPECT_TRUE(a.mark->activeSelf());
    Tap({0, 0});
    // The old toggle tells its change before the new one does. The exchange also empties told for
    // the next check.
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("a off", "b on"));
    EXPECT_FALSE(a.mark->activeSelf());
    // Tapping the toggle that is on changes nothing while the group needs one; with mayBeNone the
    // same tap turns it off.
    Tap({0, 0});
    EXPECT_THAT(told, IsEmpty());
    EXPECT_EQ(group.Chosen(), &b);
    group.mayBeNone = true;
    Tap({0, 0});
    EXPECT_EQ(group.Chosen(), nullptr);
    a.Set(true, false);
    b.Set(true, false);
    EXPECT_FALSE(a.isOn());
    // The one entry comes from the tap above. Setting b silently also turns a off silently, or "a
    // off" would be here too.
    EXPECT_THAT(told, ElementsAre("b off"));
}

// --- Layout

TEST_F(WidgetsTest, LayoutsPlaceTheirChildren) {
    Object& box = Make("box", {100, 400});
    // With the pivot at the upper left, local positions count from that corner and y falls from 0
    // downwards.
    box.SetPivot({0, 1});
    std::vector<Object*> items;
    for (float size : {10, 20, 30}) items.push_back(&Make(box, "item", {size, size}));
    Object& background = Make(box, "background", {});
    // An object whose anchors span the whole box is no item of the layout: it takes no place in
    // the column and keeps covering the box.
    background.SetAnchors({0, 0}, {1, 1});
    items[1]->SetPivot({0, 0});
    Layout& layout = box.Add<Layout>();
    layout.spacing = {5, 5};
    layout.top = layout.left = 7;

    const auto corners = [&] {
        std::vector<std::pair<float, float>> all;
        for (Object* item : items) {
            // Takes the upper left corner from the rect and not the position, so the odd pivot of
            // items[1] makes no difference.
            const Vec2 corner = item->localPosition() + Vec2{item->rect().x, item->rect().Max().y};
            all.push_back({corner.x, corner.y});
        }
        return all;
    };
    using P = std::pair<float, float>;
    layout.Arrange();
    // Each item starts below the one before plus the spacing: -7 - 10 - 5 = -22, then -22 - 20 - 5
    // = -47.
    EXPECT_THAT(corners(), ElementsAre(P(7, -7), P(7, -22), P(7, -47)));
    EXPECT_EQ(background.size(), box.size());

    layout.fitHeight = true;
    layout.align = {1, 1};
    items[0]->SetActive(false);
    Frames();
    // The inactive item takes neither height nor spacing. Aligned right, the item of 20 starts at
    // 100 - 20 = 80.
    EXPECT_EQ(box.size(), (Vec2{100, 7 + 20 + 5 + 30}));
    EXPECT_THAT(corners()[1], P(80, -7));

    layout.flow = Layout::Flow::Row;
    layout.fitHeight = false;
    layout.align = {0, 1};
    layout.spacing = {-10, 0};
    layout.stretch = true;
    layout.Arrange();
    // A negative spacing lets items overlap: 7 + 20 - 10 = 17. Stretching fills the height left
    // from before, 62 - 7 = 55.
    EXPECT_THAT(corners()[2], P(17, -7));
    EXPECT_EQ(items[2]->size().y, 55);

    items[0]->SetActive(true);
    layout.flow = Layout::Flow::Grid;
    layout.cell = {40, 40};
    layout.spacing = {5, 5};
    layout.fitHeight = true;
    layout.Arrange();
    // Of the width, 100 - 7 = 93 is left. Two cells take 40 + 5 + 40 = 85 and a third would not
    // fit, so the last item begins a second row.
    EXPECT_THAT(corners(), ElementsAre(P(7, -7), P(52, -7), P(7, -52)));
    EXPECT_EQ(box.size().y, 7 + 85);
}

TEST_F(WidgetsTest, LayoutsGrowWithTheirTexts) {
    Object& box = Make("box", {200, 10});
    Layout& column = box.Add<Layout>();
    column.stretch = column.fitHeight = true;
    Object& first = box.AddChild("first");
    Text& text = first.Add<Text>();
    first.Add<FitText>();
    Object& second = Make(box, "second", {10, 10});
    text.SetText("short");
    // The column sets the width of the text, the width decides where it wraps, and the wrapped
    // lines decide the height of the box, so one Relayout has to carry the change all the way up.
    Relayout(box);
    const float small = box.size().y;
    text.SetText("a text that is so long that it needs far more than a single line of this box");
    Relayout(box);
    EXPECT_GT(box.size().y, small * 2);
    EXPECT_EQ(first.size().x, 200);
    EXPECT_NEAR(first.size().y + second.size().y, box.size().y, 0.01f);
}

// --- Typing

struct InputFieldTest : WidgetsTest {
    Object& box = Make("box", {200, 40});
    InputField& field = box.Add<InputField>();
    std::vector<std::string> ended;

    InputFieldTest() {
        Object& label = box.AddChild("label");
        label.SetSize({180, 40});
        field.label = label.Add<Text>();
        field.label->align = Text::Align::Left;
        field.cursor = label.AddChild("cursor");
        field.onEnd = [this](const std::string& text) { ended.push_back(text); };
    }
    // ended is destroyed before the engine in the base class. A field that still ended its typing
    // while the engine goes would write into a dead vector.
    ~InputFieldTest() override { field.onEnd = {}; }
    std::string Type(std::initializer_list<const char*> keys) {
        for (const std::string key : keys) {
            // Longer names that begin with a capital, such as "Left", are keys and the rest is
            // text, so a word like "Hello" could not be typed here. The cast is needed because
            // isupper must not get a negative char, which the bytes of "你" can be.
            const bool named = key.size() > 1 && std::isupper(static_cast<unsigned char>(key[0]));
            Post(named ? Input::Kind::Key : Input::Kind::Text, {}, key);
        }
        Frames();
        return field.text();
    }
};

TEST_F(InputFieldTest, TakesTextAtItsCursor) {
    EXPECT_EQ(Type({"x"}), "");
    Tap({});
    // Left puts the cursor between the two letters, "a" goes in there, and after another Left the
    // Backspace removes "你". Cursor and Backspace go by whole letters, not by bytes.
    EXPECT_EQ(Type({"你", "好", "Left", "a", "Left", "Backspace", "End", "!"}), "a好!");
    // Left and Backspace at the start do nothing, and the third Right stays at the end, so the
    // last Backspace takes the "!".
    EXPECT_EQ(Type({"Home", "Delete", "Left", "Backspace", "Right", "Right", "Right", "Backspace"}), "好");
    const float end = field.cursor->anchoredPosition().x;
    EXPECT_GT(end, 0);
    Type({"Home"});
    EXPECT_EQ(field.cursor->anchoredPosition().x, 0);
    Tap({80, 0});  // behind the last letter
    EXPECT_EQ(field.cursor->anchoredPosition().x, end);
    // Return ends the typing at once: the "x" posted for the same frame no longer arrives.
    EXPECT_EQ(Type({"Return", "x"}), "好");
    EXPECT_THAT(ended, ElementsAre("好"));

    Tap({});  // focusing selects everything
    EXPECT_EQ(Type({"new"}), "new");
    Tap({300, 300});
    EXPECT_EQ(Type({"x"}), "new");
    EXPECT_THAT(ended, ElementsAre("好", "new"));
    Tap({});
    EXPECT_EQ(Type({"Backspace"}), "");
}

TEST_F(InputFieldTest, ShowsWhatIsBeingComposed) {
    Tap({});
    Type({"a"});
    Post(Input::Kind::Composing, {}, "ni");
    EXPECT_EQ(Type({"Backspace"}), "a");  // which belongs to the input method
    // What is being composed shows in the label but is not yet part of the text of the field.
    EXPECT_EQ(field.label->text(), "ani");
    Post(Input::Kind::Composing, {}, "");
    EXPECT_EQ(Type({"你"}), "a你");
    EXPECT_EQ(field.label->text(), "a你");
}

TEST_F(InputFieldTest, KeepsToItsLimits) {
    field.most = 3;
    Tap({});
    // The limit counts letters, not bytes: these three take nine bytes in UTF-8.
    EXPECT_EQ(Type({"你好吗啊"}), "你好吗");
    field.digits = true;
    // Backspace leaves "你好"; "x" and the line break are dropped, 1 takes the third place and 2
    // finds none. The letters from before stay though they are no digits.
    EXPECT_EQ(Type({"Backspace", "x1\n2"}), "你好1");
    field.secret = true;
    field.SetText("12");
    EXPECT_EQ(field.label->text(), "••");
    field.secret = false;
    field.SetText("<b>");
    const float typed = field.label->PreferredWidth();
    field.SetText("<");
    EXPECT_GT(typed, field.label->PreferredWidth() * 1.5f);  // shown, not taken as markup
}

}  // namespace
}  // namespace engine
