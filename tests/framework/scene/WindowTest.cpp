/*
 * Opens, switches and closes windows through UIM and compares the order of their callbacks with
 * what is expected. The test windows write each callback into one shared list, which a test takes
 * and empties at every check. They are built from templates in code, and their settings differ in
 * layer, movies and resources, or contain a deliberate mistake. The later tests use the real
 * Confirm, UIWait, GameTips and UIMWait. Time passes in frames of a sixtieth of a second, so a
 * test can stop in the middle of a movie.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <thread>
#include <vector>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

using engine::Object;

// Global because UIM makes the windows itself and a test cannot hand them a list.
std::vector<std::string> calls;

struct Called {
    static constexpr const char* Name = "called";
};

// Registers its listener at each opening, so a listener that outlived its window would be heard
// twice the next time. The note is written before the exception, which shows that the opening got
// that far.
class NotingWindow : public Window {
  public:
    void OnCreated() override { Note("created"); }
    void OnOpen() override {
        Note("open");
        Listen<Called>([this] { Note("heard"); });
        if (cfg.name == "Broken") throw std::runtime_error("a mistake");
    }
    void OnPopup() override { Note("popup"); }
    void OnClosed() override { Note("closed"); }

  private:
    void Note(const std::string& what) { calls.push_back(cfg.name + " " + what); }
};

// A base window stays when others are switched, and closes only when CloseAllWindow is told to
// include it.
struct Base : NotingWindow {
    static inline const UICfg info{.name = "Base", .path = "note", .isBase = true};
};
// Without movies, opening and closing are finished within the call.
struct Plain : NotingWindow {
    static inline const UICfg info{.name = "Plain", .path = "note"};
};
struct Panel : NotingWindow {
    static inline const UICfg info{.name = "Panel",
                                   .path = "note",
                                   .layer = 1,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};
};
struct Broken : NotingWindow {
    static inline const UICfg info{.name = "Broken", .path = "note"};
};
// No template has this path, so the window cannot be made.
struct Lost : NotingWindow {
    static inline const UICfg info{.name = "Lost", .path = "nowhere"};
};
// Asks for a part that the template does not have, so making the window throws.
struct Lacking : NotingWindow {
    static inline const UICfg info{.name = "Lacking", .path = "note"};
    void Describe(engine::Fields& fields) override {
        fields("misspelt", part);
        part->SetActive(false);
    }
    engine::Ref<Object> part;
};
// Needs a bundle that must be loaded first, so it cannot open within the call the first time.
struct Rich : NotingWindow {
    static inline const UICfg info{.name = "Rich", .path = "note", .resConfigs = Atlases({"extra"})};
};

// One template for all: it has the parts that any of the classes here look for.
void Build(Object& root) {
    // The half transparent black is compared again after a movie has changed the mask.
    root.AddChild("mask").Add<engine::Image>().color = {0, 0, 0, 0.5f};
    root.AddChild("title");
    root.AddChild("content").AddChild("window");
    root.AddChild("text").Add<engine::Text>();
    for (const char* part : {"ok", "cancel"}) root.AddChild(part).Add<UIButton>();
}
// UIWait and GameTips are not made known to UIM below, so their templates bring the component
// along and start it themselves.
template <class T>
void BuildWith(Object& root) {
    Build(root);
    root.Add<T>().OnLoaded();
}

class WindowTest : public Stage {
  protected:
    WindowTest() {
        UIM::MakeLayers(engine.scene().root());
        const auto bundle = std::make_shared<CodeBundle>("prefabs");
        bundle->templates = {
            {"note", Build}, {"confirm", Build}, {"UIWait", BuildWith<UIWait>}, {"Tips", BuildWith<GameTips>}};
        RM::AddBundle(bundle);
        UIM::Know<Base, Plain, Panel, Broken, Lacking, Lost, Rich, Confirm>();
        // The list outlives a test, so notes from the one before must go.
        calls.clear();
    }

    // Rounds up to whole frames: 0.1 seconds take at least six.
    void Pass(double seconds) {
        for (; seconds > 0; seconds -= 1.0 / 60) engine.Frame(1.0 / 60);
    }
    // Hands out the notes and leaves the list empty, so each check sees only what is new.
    static std::vector<std::string> Calls() { return std::exchange(calls, {}); }
    bool IsBlocked() { return engine.scene().root().FindPath("touchMask")->activeSelf(); }
};

using Names = std::vector<std::string>;

TEST_F(WindowTest, IsMadeOnceAndOpensWithinTheCall) {
    Window* first = nullptr;
    UIM::Open<Plain>([&](Plain& window) {
        // With no movie and nothing to load, the callback runs last, after OnPopup.
        EXPECT_EQ(Calls(), (Names{"Plain created", "Plain open", "Plain popup"}));
        first = &window;
    });
    ASSERT_TRUE(first);
    // Opening an open window hands out the same object and calls none of its callbacks.
    UIM::Open<Plain>([&](Plain& window) { EXPECT_EQ(&window, first); });
    EXPECT_EQ(Calls(), Names{});
    UIM::Close<Plain>();
    EXPECT_FALSE(UIM::IsShow<Plain>());
    UIM::Open<Plain>();
    // "created" is missing, because closing keeps the window for the next opening.
    EXPECT_EQ(Calls(), (Names{"Plain closed", "Plain open", "Plain popup"}));
    EXPECT_FALSE(IsBlocked());
}

TEST_F(WindowTest, ListensWhileItIsOpen) {
    // The second round would hear the event twice if closing left the listener in place.
    for (int times = 0; times < 2; ++times) {
        UIM::Open<Plain>();
        Calls();
        EM::Send(Called{});
        EXPECT_EQ(Calls(), Names{"Plain heard"});
        UIM::Close<Plain>();
        Calls();
        EM::Send(Called{});
        EXPECT_EQ(Calls(), Names{});
    }
}

TEST_F(WindowTest, MoviesBlockTouchesUntilTheyEnd) {
    UIM::Open<Panel>();
    // The popup is missing until the opening movie has ended.
    EXPECT_EQ(Calls(), (Names{"Panel created", "Panel open"}));
    EXPECT_TRUE(IsBlocked());
    Pass(0.5);
    EXPECT_EQ(Calls(), Names{"Panel popup"});
    EXPECT_FALSE(IsBlocked());

    UIM::Close<Panel>();
    Pass(0.2);
    // While it shrinks, a window still counts as shown but is no longer the current one.
    EXPECT_TRUE(UIM::IsShow<Panel>());
    EXPECT_EQ(UIM::NowWindow(), nullptr);
    Pass(0.3);
    EXPECT_FALSE(UIM::IsShow<Panel>());
    EXPECT_FALSE(IsBlocked());
}

TEST_F(WindowTest, ComesBackWholeAfterAnyMovie) {
    UIM::Open<Panel>();
    UIM::Close<Panel>();  // while it still grows
    UIM::Open<Panel>();   // while it shrinks
    Pass(0.5);
    // Movies that are cut short still deliver their popup and closed callbacks, once each and
    // before the next opening.
    EXPECT_EQ(Calls(),
              (Names{"Panel created", "Panel open", "Panel popup", "Panel closed", "Panel open", "Panel popup"}));
    EXPECT_TRUE(UIM::IsShow<Panel>());

    UIM::Close<Panel>();
    Pass(0.5);
    // Without a movie nothing grows it back.
    UIM::Switch<Panel>(WindowCloseMovie::None, WindowOpenMovie::None);
    Window* panel = UIM::NowWindow();
    ASSERT_TRUE(panel);
    // The closing movie changed scale and mask, so an opening without a movie has to restore both.
    EXPECT_EQ(panel->window->scale(), (engine::Vec2{1, 1}));
    EXPECT_EQ(panel->mask->color, (engine::Color{0, 0, 0, 0.5f}));
}

TEST_F(WindowTest, SwitchesAllButTheBase) {
    UIM::Open<Base>();
    UIM::Open<Panel>();
    Pass(0.5);
    Calls();
    // A switch runs its callback earlier than Open does: the new window is made, but the old one
    // has not closed and the new one has not opened.
    UIM::Switch<Plain>(WindowCloseMovie::Left, WindowOpenMovie::None,
                       [](Plain&) { EXPECT_EQ(Calls(), Names{"Plain created"}); });
    Pass(0.4);
    EXPECT_EQ(Calls(), (Names{"Panel closed", "Plain open", "Plain popup"}));
    EXPECT_TRUE(UIM::IsShow<Base>());

    // Switching to the window that is already open closes it and opens it again.
    UIM::Switch<Plain>();  // to itself
    EXPECT_EQ(Calls(), (Names{"Plain closed", "Plain open", "Plain popup"}));

    UIM::Switch<Panel>(WindowSwitchMode::Frog);
    Pass(0.3);
    // The old window stays until the transition covers it, so it still shows after 0.3 seconds.
    EXPECT_TRUE(UIM::IsShow<Plain>());
    Pass(1);
    EXPECT_FALSE(UIM::IsShow<Plain>());
    EXPECT_TRUE(UIM::IsShow<Panel>());
    EXPECT_FALSE(IsBlocked());

    UIM::CloseAllWindow(false);
    EXPECT_TRUE(UIM::IsShow<Base>());
    UIM::CloseAllWindow(true);
    EXPECT_FALSE(UIM::IsShow<Base>());
}

TEST_F(WindowTest, SurvivesMistakes) {
    EXPECT_THROW(UIM::OpenWindow("Nobody"), std::invalid_argument);
    EXPECT_THROW(UIM::SwitchWindow("Nobody"), std::invalid_argument);
    // A missing template is no exception: the callback is just not called.
    UIM::Open<Lost>([](Lost&) { ADD_FAILURE() << "it has no template"; });
    EXPECT_FALSE(UIM::IsShow<Lost>());
    UIM::Open<Broken>();
    // A mistake in OnOpen does not undo the opening.
    EXPECT_TRUE(UIM::IsShow<Broken>());
    // The new window is made before the old one closes, so a failure here leaves the old one
    // standing and touches free.
    EXPECT_THROW(UIM::Switch<Lacking>(), std::invalid_argument);
    EXPECT_TRUE(UIM::IsShow<Broken>()) << "nothing takes its place";
    EXPECT_FALSE(IsBlocked());

    int changes = 0;
    // An exception in one listener must not keep the next from being called.
    UIM::WindowChangeCall.push_back([] { throw std::runtime_error("a listener's mistake"); });
    UIM::WindowChangeCall.push_back([&](const UIM::Windows& open) { changes += static_cast<int>(open.size()); });
    UIM::Open<Plain>();
    // One call with Broken and Plain in the list adds 2.
    EXPECT_EQ(changes, 2);
    // Destroyed behind the back of UIM, the window must count as closed and be made anew at the
    // next opening.
    UIM::Get<Plain>()->object().Destroy();
    EXPECT_FALSE(UIM::IsShow<Plain>());
    UIM::Open<Plain>();
    EXPECT_TRUE(UIM::IsShow<Plain>());
}

TEST_F(WindowTest, LoadsWhatAWindowNeedsBeforeItShows) {
    Write("bundles/extra/index.json", "{}");
    UIM::Open<Rich>();
    EXPECT_EQ(Calls(), Names{});
    // Loading takes real time, which frames alone do not give, hence the sleep. The limit keeps a
    // failed load from hanging the test.
    for (int i = 0; i < 5000 && !UIM::IsShow<Rich>(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Frames();
    }
    EXPECT_EQ(Calls(), (Names{"Rich created", "Rich open", "Rich popup"}));
    UIM::Close<Rich>();
    // The bundle is there by now, so the window opens within the call.
    UIM::Open<Rich>();
    EXPECT_TRUE(UIM::IsShow<Rich>());
}

// Calls the button directly, without a touch that has to hit it. Confirm must exist, since nothing
// here checks for null.
void Press(const char* name) {
    UIButton* button = UIM::Get<Confirm>()->object().FindPath(name)->Get<UIButton>();
    button->OnPointerDown({});
    button->OnPointerClick({});
    button->OnPointerUp({});
}

TEST_F(WindowTest, AsksOneQuestionAfterTheOther) {
    Names answers;
    const auto note = [&](bool ok) { answers.push_back(ok ? "ok" : "cancel"); };
    Confirm::Open(
        "lost", [&](bool) { ADD_FAILURE() << "replaced questions get no answer"; }, true);
    Confirm::Open(
        "first",
        [&](bool ok) {
            note(ok);
            // The window is closed before the answer is given, so that the answer may ask the next
            // question in it.
            EXPECT_FALSE(UIM::IsShow<Confirm>());
            Confirm::Open("second", note, false);
        },
        true);
    // Lets the movie end before the button is pressed.
    Pass(0.5);
    Press("ok");
    Pass(0.5);
    EXPECT_TRUE(UIM::IsShow<Confirm>());
    // The last argument of Open decides whether there is a cancel button.
    EXPECT_FALSE(UIM::Get<Confirm>()->object().FindPath("cancel")->activeSelf());
    Press("ok");
    EXPECT_EQ(answers, (Names{"ok", "ok"}));
}

TEST_F(WindowTest, ATransitionClosesOnlyWhatWasOpenBefore) {
    UIM::Open<Panel>();
    Pass(0.5);
    UIM::Switch<Broken>(WindowSwitchMode::Frog);
    // The second transition starts while the first is under way, and its window is the one that
    // must remain.
    UIM::Switch<Plain>(WindowSwitchMode::Frog);
    Pass(0.3);
    bool isAnswered = false;
    // Opened in the middle of the transition, so it must not be swept away with the older windows.
    Confirm::Open(
        "?", [&](bool) { isAnswered = true; }, true);
    Pass(1);
    EXPECT_FALSE(UIM::IsShow<Panel>());
    EXPECT_FALSE(UIM::IsShow<Broken>());
    EXPECT_TRUE(UIM::IsShow<Plain>());
    ASSERT_TRUE(UIM::IsShow<Confirm>());
    Press("ok");
    EXPECT_TRUE(isAnswered);
}

// As a match that comes back while the player is on his way to another screen.
TEST_F(WindowTest, ALaterSwitchHolds) {
    // Two ways to be caught halfway: the old window still slides out, or a transition is covering
    // the screen.
    const auto slow = [] { UIM::Switch<Broken>(WindowCloseMovie::Left, WindowOpenMovie::None); };
    const auto covered = [] { UIM::Switch<Broken>(WindowSwitchMode::Frog); };
    for (const auto& first : std::vector<std::function<void()>>{slow, covered}) {
        // Plain is either new to the screen or the very window that the unfinished switch is about
        // to close.
        for (const bool comesBackToItself : {false, true}) {
            comesBackToItself ? UIM::Open<Plain>() : UIM::Open<Panel>();
            Pass(0.5);
            first();
            // Short enough that the first switch is not finished.
            Pass(0.1);
            UIM::Switch<Plain>();
            Pass(2);
            EXPECT_EQ(UIM::NowWindow(), UIM::Get<Plain>());
            EXPECT_FALSE(UIM::IsShow<Broken>());
            EXPECT_FALSE(IsBlocked());
            UIM::CloseAllWindow(false);
        }
    }
}

TEST_F(WindowTest, WaitsUntilItsDeadline) {
    int late = 0;
    UIWait::Open(2, "early", [&] { ++late; });
    UIWait::Close();
    Pass(3);
    // Closing in time cancels the deadline, even after its moment has passed.
    EXPECT_EQ(late, 0);
    UIWait::Open(2, "late", [&] {
        ++late;
        // Opening again from the deadline's own callback must hold: the wait that just ended may
        // not close the new one.
        if (late == 1) UIWait::Open(2, "again", [&] { ++late; });
    });
    Pass(2.1);
    EXPECT_EQ(late, 1);
    EXPECT_TRUE(UIWait::IsShow());
    Pass(2.1);
    EXPECT_EQ(late, 2);
    EXPECT_FALSE(UIWait::IsShow());
    // A time of 0 means no deadline.
    UIWait::Open(0, "endless");
    Pass(60);
    EXPECT_TRUE(UIWait::IsShow());
}

TEST_F(WindowTest, ToastsPushEachOtherUp) {
    // Heights of the toasts that are still alive, in the order of the layer's children. They are
    // rounded because movement leaves fractions.
    const auto heights = [] {
        std::vector<int> all;
        for (const auto& tip : UIM::Layer(5).children())
            if (!tip->IsDestroyed()) all.push_back(static_cast<int>(std::lround(tip->anchoredPosition().y)));
        return all;
    };
    for (const char* text : {"one", "two", "three"}) GameTips::Open(text);
    Pass(0.6);
    // Each new toast starts at 300 and pushes the earlier ones up by 50, so the oldest is on top.
    EXPECT_EQ(heights(), (std::vector<int>{400, 350, 300}));
    Pass(2.5);
    EXPECT_EQ(heights(), std::vector<int>{});
    GameTips::Open("again");
    EXPECT_EQ(heights(), std::vector<int>{300});
}

TEST_F(WindowTest, TheLoadingOverlayCountsWhoWaits) {
    const auto isShown = [this] {
        // The overlay may not exist yet, which counts as hidden.
        const Object* overlay = Root().FindPath("UIWait");
        return overlay && overlay->activeSelf();
    };
    // Without an argument Wait reads the count, with one it sets it. Two up and one down leave one
    // waiting, so the overlay stays until CloseAll.
    UIMWait::Wait(UIMWait::Wait() + 1);
    UIMWait::Wait(UIMWait::Wait() + 1);
    UIMWait::Wait(UIMWait::Wait() - 1);
    EXPECT_TRUE(isShown());
    UIMWait::CloseAll();
    EXPECT_FALSE(isShown());
}

}  // namespace
}  // namespace duskvale
