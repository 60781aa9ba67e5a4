#include "engine/anim/Animator.h"
#include "game/framework/spare/CardViewAnimatorControl.h"
#include "game/framework/spare/Movie.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/OnOff.h"
#include "game/framework/widget/SpriteGroup.h"
#include "game/framework/widget/SpriteText.h"
#include "game/framework/widget/UIButton.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

using engine::Input;
using engine::Object;
using engine::Vec2;
using testing::ElementsAre;

struct UIButtonTest : Stage {
    Object& object = Picture(Root(), "button").object();
    UIButton& button = object.Add<UIButton>();
    std::vector<std::string> log;

    UIButtonTest() {
        const auto note = [this](const char* what) { return [this, what] { log.push_back(what); }; };
        button.SetClick(note("click"));
        button.SetTouch(note("down"), note("up"));
        button.OnLongTouch = note("long");
        Frames(60);
    }
    std::vector<std::string> Take() { return std::exchange(log, {}); }
    void Tap(int frames = 2) {
        Post(Input::Kind::Down, {});
        Post(Input::Kind::Up, {});
        Frames(frames);
    }
    void Move(float pixels) {
        Post(Input::Kind::Move, {pixels * engine.canvas().x / engine.screen().x, 0});
        Frames();
    }
};

TEST_F(UIButtonTest, ClicksOnceAnInterval) {
    Post(Input::Kind::Down, {});
    Frames();
    EXPECT_FLOAT_EQ(object.scale().x, 0.95f);
    Post(Input::Kind::Up, {});
    Frames(9);
    EXPECT_FLOAT_EQ(object.scale().x, 1);
    EXPECT_THAT(Take(), ElementsAre("down", "up", "click"));
    Tap(15);  // 150 ms later
    EXPECT_THAT(Take(), ElementsAre("down", "up"));
    Tap();  // 250 ms after that
    EXPECT_THAT(Take(), ElementsAre("down", "up", "click"));
}

TEST_F(UIButtonTest, ForgetsThePressWhenTheFingerStrays) {
    Picture(Root(), "floor", {750, 1000}).object().MoveToBack();
    Post(Input::Kind::Down, {});
    Frames();
    Move(45);
    EXPECT_THAT(Take(), ElementsAre("down"));
    Move(61);
    EXPECT_THAT(Take(), ElementsAre("up"));
    EXPECT_FLOAT_EQ(object.scale().x, 1);
    Move(0);  // coming back does not help
    Post(Input::Kind::Up, {});
    Frames();
    EXPECT_THAT(Take(), ElementsAre());
}

TEST_F(UIButtonTest, AnswersToALongTouchInsteadOfAClick) {
    std::vector<float> progress;
    button.OnLongTouchProgress = [&](float part) { progress.push_back(part); };
    button.isLongTouch = true;
    Post(Input::Kind::Down, {});
    Frames(25);  // 0.4 s after the press
    ASSERT_FALSE(progress.empty());
    EXPECT_NEAR(progress.back(), (0.4f - 0.25f) / 0.35f, 0.01f);
    Frames(30);
    EXPECT_EQ(progress.back(), 1);
    Post(Input::Kind::Up, {});
    Frames();
    EXPECT_THAT(Take(), ElementsAre("down", "up", "long"));
    Tap();
    EXPECT_THAT(Take(), ElementsAre("down", "up", "click"));
}

TEST_F(UIButtonTest, EndsThePressWhenItIsDisabledOrHidden) {
    Write("shaders/materials.json", R"({"cardViewGray": {"shader": "gray"}})");
    engine::Image& icon = Picture(object, "icon");
    Post(Input::Kind::Down, {});
    Frames();
    button.Disable(true);
    EXPECT_THAT(Take(), ElementsAre("down", "up"));
    ASSERT_TRUE(icon.material);
    EXPECT_THAT(icon.material->name, testing::HasSubstr("cardViewGray"));
    button.Disable(false);
    Post(Input::Kind::Up, {});
    Frames();
    EXPECT_THAT(Take(), ElementsAre()) << "the press was over";
    button.Disable(true);
    Tap();
    EXPECT_THAT(Take(), ElementsAre());
    button.Disable(false);
    EXPECT_FALSE(icon.material);
    Post(Input::Kind::Down, {});
    Frames();
    object.SetActive(false);
    EXPECT_THAT(Take(), ElementsAre("down", "up"));
    EXPECT_FLOAT_EQ(object.scale().x, 1);
}

// The first tap closes a cover over the button, or brings the button in its place. The second was meant for the cover,
// too, if it comes before anybody could see what is there now.
TEST_F(UIButtonTest, IsNotClickedByATapThatWasMeantForWhatLayOverIt) {
    enum Kind { Plain, WayBack, WayBackForGood, Backdrop };
    const struct {
        int frames;  // from the closing to the second tap
        float aside;
        Kind kind;
        bool isClicked;
    } cases[] = {
        {1, 0, Plain, false},  {24, 40, Plain, false},        {32, 0, Plain, true},   {1, 60, Plain, true},
        {1, 0, WayBack, true}, {1, 0, WayBackForGood, false}, {1, 0, Backdrop, true},
    };
    Object& cover = Picture(Root(), "cover", {750, 1000}).object();
    const auto uncover = [&] {
        cover.SetActive(false);
        object.SetActive(true);
    };
    UIButton& veil = Extends::AddClick(cover, uncover, false);
    for (const bool isThere : {true, false})
        for (const auto& [frames, aside, kind, isClicked] : cases) {
            button.leadsBack = kind == WayBack || kind == WayBackForGood;
            button.closesForGood = kind == WayBackForGood;
            object.SetSize({kind == Backdrop ? 750.f : 200.f, 200});
            object.SetActive(isThere);
            cover.SetActive(true);
            Frames(60);
            Tap(frames + 1);
            EXPECT_FALSE(cover.activeInScene());
            Post(Input::Kind::Down, {aside, 0});
            Post(Input::Kind::Up, {aside, 0});
            Frames(2);
            EXPECT_EQ(!Take().empty(), isClicked)
                << isThere << ", " << frames << " frames, " << aside << " aside, " << kind;
        }

    button.leadsBack = button.closesForGood = false;
    object.SetSize({200, 200});
    cover.SetActive(true);
    veil.SetClick([&] { cover.Destroy(); });
    Frames(60);
    Tap();
    Tap();
    EXPECT_THAT(Take(), ElementsAre());
    Frames(30);
    Tap();
    EXPECT_THAT(Take(), ElementsAre("down", "up", "click"));
}

// As in a list that is filled anew: who takes one after another may go on.
TEST_F(UIButtonTest, IsClickedAgainWhenItsOwnClickBringsItBack) {
    button.SetClick([this] {
        object.SetActive(false);
        object.SetActive(true);
    });
    Tap(15);
    Tap();
    EXPECT_THAT(Take(), ElementsAre("down", "up", "click", "down", "up", "click"));
}

TEST_F(UIButtonTest, HandlersAddUpAndMayDestroyTheButton) {
    int owner = 0;
    const auto named = [&](const char* name) {
        return UIButton::Handler(&owner, name, [this, name] { log.push_back(name); });
    };
    Extends::AddClick(object, named("a"));
    EXPECT_TRUE(button.useScale);
    Extends::AddClick(object, named("b"), false);
    EXPECT_FALSE(button.useScale);
    Extends::RemoveClick(object, named("a"));
    Extends::AddClick(object, [](UIButton& pressed) { pressed.object().Destroy(); });
    Extends::AddClick(object, named("last"));
    Tap();
    EXPECT_THAT(Take(), ElementsAre("down", "up", "click", "b", "last"));
}

// --- Groups of sprites

struct SpriteGroupTest : Stage {
    Object& card = Picture(Root(), "card").object();
    engine::Image& face = *card.Get<engine::Image>();
    engine::Image& border = Picture(card, "border");
    SpriteGroup& group = card.Add<SpriteGroup>();
    engine::MaterialPtr gray = std::make_shared<engine::Material>(), freeze = std::make_shared<engine::Material>(),
                        glow = std::make_shared<engine::Material>();
};

TEST_F(SpriteGroupTest, KeepsItsMembersAlike) {
    border.SetEnabled(true);
    group.Alpha(0);
    EXPECT_EQ(border.color.a, 0);
    group.Alpha(0.5f);
    face.color.a = 1;
    group.Alpha(0.50001f);
    EXPECT_EQ(face.color.a, 1) << "nothing changed that could be seen";
    group.AddSortLayer(2);
    group.AddSortLayer(5);
    EXPECT_EQ(border.object().worldOrder(), 5);
    group.ResetSortLayer();
    EXPECT_EQ(border.object().worldOrder(), 0);

    group.AddDefaultMaterial("border", glow);
    group.AddMaterial(gray);
    group.AddMaterial(freeze);
    EXPECT_EQ(border.material, freeze);
    group.RemoveMaterial(freeze);
    EXPECT_EQ(face.material, gray);
    group.RemoveMaterial(gray);
    EXPECT_EQ(border.material, glow);
    EXPECT_EQ(face.material, nullptr);
}

TEST_F(SpriteGroupTest, MembersJoinAndLeaveByMoving) {
    engine::Image& badge = Picture(Root(), "badge");
    badge.material = glow;
    auto& digits = badge.object().AddChild("digits").Add<SpriteText>([](char) { return engine::SpritePtr(); });
    group.Alpha(0.5f);
    group.AddSortLayer(3);
    group.AddMaterial(gray);
    Extends::SetParentInSpriteGroup(badge.object(), border.object());
    EXPECT_EQ(badge.color.a, 0.5f);
    EXPECT_EQ(badge.material, gray);
    EXPECT_EQ(digits.material, gray);
    EXPECT_EQ(badge.object().worldOrder(), 3);
    Extends::SetParentInSpriteGroup(badge.object(), Root(), true);
    EXPECT_EQ(badge.color.a, 1);
    EXPECT_EQ(badge.material, glow);
    EXPECT_EQ(digits.material, nullptr);
    EXPECT_EQ(badge.object().worldOrder(), 0);
    Extends::SetParentInSpriteGroup(card, Root().AddChild("hand"));  // with its own group
    EXPECT_EQ(border.color.a, 0.5f);
    EXPECT_EQ(border.material, gray);
    face.material = freeze;
    Extends::SetParentInSpriteGroup(badge.object(), card);
    EXPECT_EQ(face.material, freeze) << "who comes later changes nothing for the others";
    border.object().Destroy();
    Extends::DOFade(group, 1, 0.1f);
    Frames(10);
    EXPECT_EQ(face.color.a, 1);
}

// --- The switch

TEST_F(Stage, SwitchSlidesAndTells) {
    Object& object = Picture(Root(), "switch", {120, 50}).object();
    OnOff& onOff = object.Add<OnOff>();
    onOff.on = Picture(object, "on");
    onOff.off = Picture(object, "off");
    onOff.layer = Picture(object, "knob", {60, 50}).object();
    onOff.on->touchTarget = onOff.off->touchTarget = false;
    int told = 0;
    onOff.OnValueChange = [&] { ++told; };
    onOff.SetState(true);
    EXPECT_EQ(onOff.layer->anchoredPosition().x, 60);
    EXPECT_EQ(onOff.on->color.a, 1);
    EXPECT_EQ(onOff.off->color.a, 0);
    EXPECT_EQ(told, 0);
    for (int taps = 0; taps < 2; ++taps) {
        Post(Input::Kind::Down, {});
        Post(Input::Kind::Up, {});
        Frames(4);
    }
    EXPECT_EQ(told, 2);
    Frames(20);
    EXPECT_EQ(onOff.layer->anchoredPosition().x, 60);
    EXPECT_EQ(onOff.on->color.a, 1);
}

TEST_F(Stage, FrameMovieEndsWithItsLastFrame) {
    engine::Image& image = Picture(Root(), "movie");
    FrameMovie& movie = image.object().Add<FrameMovie>();
    movie.isPlay = false;
    for (int i = 0; i < 4; ++i) movie.frames.push_back(std::make_shared<engine::Sprite>());
    movie.frameTime = 0.4f;
    movie.canvas = image;
    int ended = 0;
    movie.onComplete = [&] { ++ended; };
    Frames();
    movie.Play();
    Frames(17);
    EXPECT_EQ(image.sprite, movie.frames[2]);
    EXPECT_EQ(ended, 0);
    Frames(1);  // 0.3 s
    EXPECT_EQ(image.sprite, movie.frames[3]);
    Frames(30);
    EXPECT_EQ(ended, 1);
}

TEST_F(Stage, ACardHearsWhatItsAnimatorTells) {
    Object& card = Root().AddChild("card");
    auto& animator = card.Add<engine::Animator>();
    auto& control = card.Add<CardViewAnimatorControl>();
    std::vector<std::string> heard;
    control.ShakeComplete = [&] { heard.push_back("shaken"); };
    control.HideArmor = [&] { heard.push_back("bare"); };
    Frames();
    for (const char* event : {"DisplayComplete", "ArmorBrokenEnd", "SetGlitterState", "ShakeCompleted"})
        animator.onEvent(event, 0);
    EXPECT_THAT(heard, ElementsAre("bare", "shaken"));
}

}  // namespace
}  // namespace duskvale
