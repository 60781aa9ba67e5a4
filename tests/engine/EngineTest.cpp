/*
 * Runs the engine without a window and checks its outer behaviour: the fixed rate of steps, the
 * shape of the canvas, the hooks a game can set, and how SDL events reach it. Make builds the
 * options for each engine. The plain tests call Frame with made-up durations, so no real time
 * passes. Those on the EngineEvents fixture push events into SDL's global queue and then run one
 * frame, which picks them up.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"

namespace engine {
namespace {

// The content folder is relative, so the tests have to run from a directory that lies beside it.
// The default size has the canvas's own 750 units of width, so one pixel is one unit.
Engine::Options Make(Engine::Output output, int width = 750, int height = 1334) {
    Engine::Options options;
    options.output = output;
    options.width = width;
    options.height = height;
    options.contentFolder = "../content";
    options.sound = false;
    return options;
}

TEST(EngineLoop, StepsSixtyTimesASecondWhateverTheDisplayDoes) {
    for (double display : {30.0, 60.0, 75.0, 144.0, 0.1}) {
        Engine engine(Make(Engine::Output::None));
        int steps = 0;
        engine.onTick = [&] { ++steps; };
        // Twenty seconds of frames. At 144 Hz these are 2880 frames with fewer steps than frames;
        // at 0.1 Hz they are two frames of ten seconds, each of which must make up about 600
        // steps, so a limit on the steps of one frame would fail here.
        const int frames = static_cast<int>(display * 20);
        for (int i = 0; i < frames; ++i) engine.Frame(1 / display);
        EXPECT_NEAR(steps, 1200, 1) << display;
        EXPECT_NEAR(engine.time(), 20, 0.02) << display;
    }
}

TEST(EngineLoop, TheCanvasFollowsTheScreensShapeWithinLimits) {
    struct {
        int width, height;
        float canvasHeight;
        Vec2 screen;
    } cases[] = {
        {750, 1334, 1334, {750, 1334}}, {1080, 1920, 1333.33f, {1080, 1920}}, {900, 1200, 1000, {900, 1200}},
        {900, 2100, 1750, {900, 2100}}, {900, 900, 1000, {675, 900}},         {600, 2000, 1750, {600, 1400}},
    };
    // The canvas is 750 wide and 750 * height / width high, held between 1000 and 1750. For 900 x
    // 900 that gives 750, raised to 1000, so the picture takes 900 * 750 / 1000 = 675 pixels of
    // the width. For 600 x 2000 it gives 2500, cut to 1750, which leaves 600 x 1400.
    for (const auto& c : cases) {
        Engine engine(Make(Engine::Output::None, c.width, c.height));
        EXPECT_FLOAT_EQ(engine.canvas().x, 750);
        EXPECT_NEAR(engine.canvas().y, c.canvasHeight, 0.01) << c.width << 'x' << c.height;
        EXPECT_EQ(engine.screen(), c.screen) << c.width << 'x' << c.height;
        EXPECT_NEAR(engine.scene().root().size().y, c.canvasHeight, 0.01);
    }
}

TEST(EngineLoop, OnlyWebPagesReachTheBrowser) {
    Engine engine(Make(Engine::Output::None));
    EXPECT_FALSE(engine.OpenUrl("https://example.org")) << "without one";
    std::string opened;
    engine.browser = [&](const std::string& url) {
        opened += url + " ";
        return true;
    };
    // The whole scheme counts, not its first letters: "httpx" is refused too. None of these may
    // reach the hook, which the comparison of opened at the end confirms.
    for (const char* url : {"file:///etc/passwd", "/bin/sh", "", "httpx://a", "javascript:a", "mailto:a"})
        EXPECT_FALSE(engine.OpenUrl(url)) << url;
    EXPECT_TRUE(engine.OpenUrl("https://example.org"));
    EXPECT_TRUE(engine.OpenUrl("http://127.0.0.1:8080/server/page"));
    EXPECT_EQ(opened, "https://example.org http://127.0.0.1:8080/server/page ");
}

TEST(EngineLoop, AMistakeInOneHookStopsNothingElse) {
    struct Thrower : Component {
        bool WantsFrames() const override { return true; }
        void OnFrame(float) override { throw std::runtime_error("frame"); }
    };
    struct Counter : Component {
        int frames = 0;
        bool WantsFrames() const override { return true; }
        void OnFrame(float) override { ++frames; }
    };
    Engine engine(Make(Engine::Output::None));
    std::vector<std::string> log;
    // The receiver is global and refers to the local log, so it has to be taken away again before
    // the test ends.
    Log::SetReceiver([&](LogKind, const std::string& text, const std::string&) { log.push_back(text); });
    engine.onTick = [] { throw std::runtime_error("tick"); };
    Object& object = engine.scene().root().AddChild("object");
    object.Add<Thrower>();
    const Counter& counter = object.Add<Counter>();
    int ends = 0;
    engine.tweens().Run(object, 1, [](float) { throw std::runtime_error("tween"); });
    // With a duration of 0 this tween ends in the first frame, although the one started before it
    // throws there.
    engine.tweens().Run(object, 0, [](float) {}).OnEnd([&] { ++ends; });
    for (int i = 0; i < 2; ++i) engine.Frame(1.0 / 60);
    Log::SetReceiver({});
    EXPECT_EQ(counter.frames, 2);
    EXPECT_EQ(ends, 1);
    // Within a frame the tick comes first, then the components, then the tweens. The second frame
    // has no "tween": a tween that throws is dropped, while the tick hook and the component are
    // called again.
    EXPECT_EQ(log, (std::vector<std::string>{"tick", "frame", "tween", "tick", "frame"}));
}

TEST(EngineLoop, KeepsTheClipboardWithAndWithoutAScreen) {
    for (auto output : {Engine::Output::None, Engine::Output::Offscreen}) {
        Engine engine(Make(output));
        engine.SetClipboard("邀请码 42");
        EXPECT_EQ(engine.clipboard(), "邀请码 42");
    }
}

class EngineEvents : public testing::Test {
  protected:
    Engine engine{Make(Engine::Output::Offscreen, 900, 900)};  // with bars to the left and the right

    // SDL copies the event into its queue, and the frame that follows handles it before Send
    // returns.
    void Send(SDL_Event event) {
        SDL_PushEvent(&event);
        engine.Frame(1.0 / 60);
    }
    void Press(int x, int y) {
        SDL_Event event{};
        event.type = SDL_MOUSEBUTTONDOWN;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        Send(event);
    }
};

TEST_F(EngineEvents, APressLandsWhereThePlayerSeesIt) {
    Press(450, 450);
    EXPECT_TRUE(engine.input().held());
    EXPECT_NEAR(engine.input().pointer().world.x, 0, 1);
    EXPECT_NEAR(engine.input().pointer().world.y, 0, 1);
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = 113;  // the canvas begins after a bar of 112.5 pixels
    event.motion.y = 0;
    Send(event);
    // The picture is 675 pixels wide for 750 units, or 0.9 pixels a unit. Pixel 113 lies 0.5
    // pixels past the bar, which is about 0.6 units right of the left edge at -375. The world's
    // origin is the centre and y grows upwards, so the top row is at 500.
    EXPECT_NEAR(engine.input().pointer().world.x, -375, 2);
    EXPECT_NEAR(engine.input().pointer().world.y, 500, 2);
}

TEST_F(EngineEvents, TellsTheGameOfPausesFocusBackAndQuit) {
    std::string told;
    engine.onPause = [&] { told += "pause "; };
    engine.onResume = [&] { told += "resume "; };
    engine.onFocusLost = [&] { told += "lost "; };
    engine.onFocusGained = [&] { told += "gained "; };
    engine.onBack = [&] { told += "back "; };
    engine.onQuit = [&] { told += "quit "; };
    const auto window = [](Uint8 what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = what;
        return event;
    };
    const auto key = [](Uint8 repeat) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = SDLK_AC_BACK;
        event.key.repeat = repeat;
        return event;
    };
    // The first frame may bring events from the start of the engine; what they told is thrown
    // away, so that the text below holds just the events sent here.
    engine.Frame(1.0 / 60);
    told.clear();
    EXPECT_FALSE(SDL_IsScreenSaverEnabled()) << "whoever thinks about his next step touches nothing";
    Send(window(SDL_WINDOWEVENT_FOCUS_LOST));
    Send(window(SDL_WINDOWEVENT_MINIMIZED));
    // A second message of the same kind must not pause again: told has a single "pause".
    Send(window(SDL_WINDOWEVENT_MINIMIZED));
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    Send(window(SDL_WINDOWEVENT_RESTORED));
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    Send(window(SDL_WINDOWEVENT_FOCUS_GAINED));
    Send(key(0));
    Send(key(1));  // held down
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    Send(quit);
    EXPECT_EQ(told, "lost pause resume gained back quit ");
    // The quit event was already handled by a frame, and Run has to remember it, or this test
    // would hang.
    engine.Run();  // returns at once
}

TEST_F(EngineEvents, DrawsTheCanvasWithoutItsBars) {
    engine.Frame(1.0 / 60);
    // The window is 900 x 900, but the picture read back leaves out the two bars of 112.5 pixels.
    EXPECT_EQ(engine.renderer()->ReadPicture().width, 675);
    EXPECT_EQ(engine.renderer()->ReadPicture().height, 900);
}

}  // namespace
}  // namespace engine
