#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/draw/Image.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/board/Handle.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

using engine::Vec2;
using testing::ElementsAre;
using testing::IsEmpty;

class HandleTest : public testing::Test {
  protected:
    HandleTest() {
        engine.onTick = Handle::Frame;
        AddScreen().Add<Handle>();
        Note<HandleTouched>("Touch", [](const HandleTouched&) { return MoveDir::None; });
        Note<HandleClicked>("Click", [](const HandleClicked&) { return MoveDir::None; });
        Note<HandleTurned>("DirChange", [](const HandleTurned& event) { return event.dir; });
        Note<HandleMoved>("Move", [](const HandleMoved& event) { return event.drag.dir; });
        Note<HandleMoveCancelled>("CancelMove", [](const HandleMoveCancelled&) { return MoveDir::None; });
        Note<HandleMoveEnded>("EndMove", [](const HandleMoveEnded& event) { return event.drag.dir; });
    }
    ~HandleTest() override {
        engine.input().Post({engine::Input::Kind::Up, {}});
        engine.Frame(1.0 / 60);
        Session::EndGame();
    }
    // Takes touches all over the screen.
    engine::Object& AddScreen() {
        engine::Object& screen = engine.scene().root().AddChild("screen");
        screen.SetAnchors({0, 0}, {1, 1});
        screen.Add<engine::Image>().touchTarget = true;
        return screen;
    }
    template <class Event>
    void Note(const char* name, MoveDir (*direction)(const Event&)) {
        EM::Add<Event>(life, [this, name, direction](const Event& event) {
            const MoveDir dir = direction(event);
            events.push_back(dir == MoveDir::None ? name : name + (" " + std::to_string(static_cast<int>(dir))));
        });
    }
    void Post(engine::Input::Kind kind, Vec2 at) {
        engine.input().Post({kind, at});
        engine.Frame(1.0 / 60);
    }
    // A press, the places to which the pointer is drawn from there, and its release.
    std::vector<std::string> Draw(const std::vector<Vec2>& ways) {
        constexpr Vec2 start{300, 300};
        events.clear();
        Post(engine::Input::Kind::Down, start);
        Vec2 at = start;
        for (Vec2 way : ways) Post(engine::Input::Kind::Move, at = start + way);
        Post(engine::Input::Kind::Up, at);
        return events;
    }

    engine::Engine engine{{.output = engine::Engine::Output::None, .sound = false}};
    std::vector<std::string> events;
    Lifetime life;
};

TEST_F(HandleTest, TellsTapsFromDrags) {
    EXPECT_THAT(Draw({{4, 0}}), ElementsAre("Touch", "Click"));
    EXPECT_THAT(Draw({{8, 0}}), ElementsAre("Touch", "CancelMove"));
    EXPECT_THAT(Draw({{6, 0}, {26, 0}, {46, 0}}), ElementsAre("Touch", "DirChange 2", "Move 2", "EndMove 2"));
}

TEST_F(HandleTest, FixesADragToTheAxisOnWhichItBegins) {
    // Counted from where it became a drag.
    constexpr Vec2 begun{6, 0};
    const struct {
        Vec2 way;
        const char* dir;
    } cases[] = {
        {{12, 11}, "DirChange 2"}, {{11, 11}, "DirChange 1"}, {{-11, -11}, "DirChange 3"}, {{-12, 3}, "DirChange 4"}};
    for (const auto& each : cases) EXPECT_EQ(Draw({begun, begun + each.way})[1], each.dir);
}

TEST_F(HandleTest, TurnsRoundAndBeginsAnewNearItsStart) {
    constexpr Vec2 begun{6, 0};
    EXPECT_THAT(Draw({begun, begun + Vec2{20, 0}, begun + Vec2{-20, 5}}),
                ElementsAre("Touch", "DirChange 2", "DirChange 4", "Move 4", "EndMove 4"));
    EXPECT_THAT(Draw({begun, begun + Vec2{20, 0}, begun + Vec2{3, 0}, begun + Vec2{0, 30}}),
                ElementsAre("Touch", "DirChange 2", "CancelMove", "DirChange 1", "EndMove 1"));
}

TEST_F(HandleTest, LeavesAloneWhatBeginsOnAWindowBeforeIt) {
    engine::Object& window = AddScreen();
    EXPECT_THAT(Draw({{6, 0}, {46, 0}}), IsEmpty());
    window.SetActive(false);
    EXPECT_THAT(Draw({{4, 0}}), ElementsAre("Touch", "Click"));
}

TEST_F(HandleTest, IsSilentAfterACancelUntilTheNextPress) {
    EM::Add<HandleTouched>(life, [] { Handle::Cancel(); });
    EXPECT_THAT(Draw({{6, 0}, {46, 0}}), ElementsAre("Touch", "CancelMove"));
    EXPECT_THAT(Draw({}), ElementsAre("Touch", "CancelMove"));
}

TEST_F(HandleTest, MeansNothingByAPressThatAnotherProgramEnds) {
    constexpr Vec2 start{300, 300};
    for (const bool isDragged : {false, true}) {
        events.clear();
        Post(engine::Input::Kind::Down, start);
        if (isDragged) {
            Post(engine::Input::Kind::Move, start + Vec2{60, 0});
            Post(engine::Input::Kind::Move, start + Vec2{120, 0});
        }
        Post(engine::Input::Kind::Lost, {});
        engine.Frame(1.0 / 60);
        EXPECT_FALSE(Handle::IsHeld());
        EXPECT_EQ(events.back(), "CancelMove");
        EXPECT_THAT(events, testing::Not(testing::Contains(testing::AnyOf("Click", testing::StartsWith("EndMove")))));
        EXPECT_THAT(Draw({}), ElementsAre("Touch", "Click")) << "the next press counts again";
    }
}

}  // namespace
}  // namespace duskvale
