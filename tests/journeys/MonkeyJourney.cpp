// A monkey at the phone: it touches, pulls, types and turns whatever it finds, and the game must stand it.
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <functional>
#include <random>
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "engine/draw/Graphic.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/ui/run/GameWindow.h"
#include "tests/journeys/RunPlayer.h"

using engine::Input;
using engine::Object;
using engine::Vec2;

namespace {

void AskForRun(duskvale::GameMode mode, int chapter) {
    duskvale::GameStartReq start;
    start.gameMode = mode;
    start.chapter = chapter;
    start.nodeNo = start.roleId = start.cardSet = 1;
    duskvale::SendEventLogic::Ask(duskvale::Requests::GameStart{start});
}

class Monkey {
  public:
    Monkey(Game& game, unsigned seed) : game(game), luck(seed) {}

    void Play(double minutes) {
        gestures.open(game.engine().options().dataFolder + "/gestures.txt");
        WatchForTheEnd();
        for (const double end = played + minutes * 60; played < end;) {
            const int kind = Any(1000);
            if (kind < 420)
                Do("tap a button", [&] { TapAt(PlaceOfSomething()); });
            else if (kind < 600)
                Do("tap", [&] { TapAt(AnyPlace()); });
            else if (kind < 700)
                Do("step", [&] { Step(); });
            else if (kind < 780)
                Do("drag", [&] { Drag(PlaceOfSomething(), AnyPlace()); });
            else if (kind < 840)
                Do("hold", [&] { Hold(PlaceOfSomething()); });
            else if (kind < 890)
                Do("two fingers", [&] { TwoFingers(); });
            else if (kind < 930)
                Do("back", [&] { game.Back(); });
            else if (kind < 970)
                Do("type", [&] { Type(); });
            else if (kind < 985)
                Do("resize", [&] { game.Resize(240 + Any(1000), 320 + Any(1800)); });
            else if (kind < 990)
                Do("server", [&] { SwitchServer(); });
            else
                Do("wait", [&] { Wait(Any(8)); });
            Wait(Any(30) / 30.0);
            if (isOver) StartAnew();
            ExpectChange();
        }
        if (isServerGone) SwitchServer();
    }

    // Whoever comes after the monkey finds a way on.
    void ExpectAWayOn() {
        game.WaitUntil([] { return !duskvale::UIWait::IsShow(); }, "the end of what is under way", 60);
        for (int i = 0; i < 20 && Buttons().empty(); ++i) TapAt(AnyPlace());
        game.WaitUntil([&] { return !Buttons().empty(); }, "something to touch");
    }

  private:
    int Any(int below) { return static_cast<int>(luck() % static_cast<unsigned>(below)); }
    Vec2 AnyPlace() {
        const Vec2 canvas = game.engine().canvas();
        return {static_cast<float>(Any(1000) - 500) / 1000 * canvas.x,
                static_cast<float>(Any(1000) - 500) / 1000 * canvas.y};
    }

    // Where something would take a touch.
    std::vector<Vec2> Buttons() const {
        std::vector<Vec2> places;
        const Vec2 half = game.engine().canvas() / 2;
        game.engine().scene().root().Walk(
            [&](Object& object) {
                bool isTarget = false;
                for (const auto& component : object.components())
                    isTarget |= component->enabled() && dynamic_cast<engine::TouchTarget*>(component.get());
                if (!isTarget) return;
                const Vec2 place = object.ToWorld(object.rect().Center());
                if (std::abs(place.x) > half.x || std::abs(place.y) > half.y) return;
                const engine::Graphic* hit = Input::Hit(game.engine().scene(), place);
                if (hit && (&hit->object() == &object || hit->object().IsBelow(object))) places.push_back(place);
            },
            false);
        return places;
    }
    Vec2 PlaceOfSomething() {
        const auto places = Buttons();
        return places.empty() ? AnyPlace() : places[luck() % places.size()];
    }

    void Do(const char* what, const std::function<void()>& gesture) {
        // Ends up here before the gesture, so that a crash tells what led to it.
        gestures << played << " " << what << std::endl;
        gesture();
        constexpr int betweenPictures = 40;
        if (++done % betweenPictures == 0) game.engine().Frame(0);
    }
    // Among so many touches, some lead somewhere.
    void ExpectChange() {
        constexpr double longest = 5 * 60;
        std::string now = std::to_string(Buttons().size());
        if (const auto* window = duskvale::UIM::NowWindow()) now += window->cfg.name;
        if (now != before) {
            lastChange = played;
            gestures << "  sees " << now << std::endl;
        }
        before = now;
        if (played - lastChange > longest) game.WaitUntil([] { return false; }, "any change", 0);
    }
    void Wait(double seconds) {
        game.Wait(seconds);
        played += seconds + 0.1;
    }

    void TapAt(Vec2 place) {
        gestures << "  at " << place.x << " " << place.y << std::endl;
        game.TapAt(place);
    }
    void Drag(Vec2 from, Vec2 to) { game.Swipe(from, to, Any(20) / 20.0); }
    void Hold(Vec2 place) {
        Post(Input::Kind::Down, place);
        Wait(Any(20) / 10.0);
        Post(Input::Kind::Up, place);
    }
    // The phone tells of them in any order.
    void TwoFingers() {
        for (int i = 0; i < 12; ++i) {
            constexpr Input::Kind kinds[] = {Input::Kind::Down, Input::Kind::Move, Input::Kind::Up};
            Post(kinds[Any(3)], Any(2) ? PlaceOfSomething() : AnyPlace());
            if (Any(2)) Wait(1 / 60.0);
        }
        Post(Input::Kind::Up, AnyPlace());
    }
    void Post(Input::Kind kind, Vec2 place) { game.engine().input().Post({kind, game.ToScreen(place)}); }

    // What a player does most: in a run he steps, elsewhere he goes on to the next one.
    void Step() {
        using duskvale::GameMode;
        const auto* window = duskvale::UIM::NowWindow();
        if (game.Shows("开始游戏")) return TapAt(game.Find("开始游戏").worldPosition());
        if (window && window->cfg.name == "lobby" && Any(3) == 0)
            return AskForRun(Any(3) ? GameMode::Level : GameMode::EndLess, 1 + Any(5));
        if (!duskvale::UIM::IsShow<duskvale::GameWindow>() || !duskvale::RoleCard::Me) return;
        const auto* card = duskvale::BoardPicture::Of(duskvale::Board().GetRoleCardView(duskvale::RoleCard::Me));
        if (!card) return;  // the board is still being laid
        const Vec2 from = card->WorldPos();
        constexpr Vec2 ways[] = {{150, 0}, {-150, 0}, {0, 190}, {0, -190}};
        game.Swipe(from, from + ways[Any(4)], 0.15);
    }

    void Type() {
        constexpr const char* texts[] = {"a", "1", "暮谷", "<color=red>", "\\n", "😀", " ", "'; --", "9999999999999999"};
        constexpr const char* keys[] = {"Backspace", "Return", "Escape", "Left", "Right",
                                        "Home",      "End",    "Delete", "F1"};
        Input& input = game.engine().input();
        for (int i = Any(8); i >= 0; --i) {
            if (Any(2))
                input.Post({Input::Kind::Text, {}, texts[Any(std::size(texts))]});
            else
                input.Post({Input::Kind::Key, {}, keys[Any(std::size(keys))]});
        }
        input.Post({Input::Kind::Wheel, game.ToScreen(AnyPlace()), "", static_cast<float>(Any(9) - 4)});
    }

    void SwitchServer() {
        isServerGone ? game.StartServer() : game.StopServer();
        isServerGone = !isServerGone;
    }

    void WatchForTheEnd() {
        isOver = false;
        game.engine().onQuit = [&, quit = game.engine().onQuit] {
            isOver = true;
            quit();
        };
    }
    void StartAnew() {
        gestures << "start anew" << std::endl;
        if (isServerGone) SwitchServer();
        game.Restart();
        WatchForTheEnd();
    }

    Game& game;
    std::minstd_rand luck;
    std::ofstream gestures;
    double played = 0, lastChange = 0;
    std::string before;
    int done = 0;
    bool isServerGone = false, isOver = false;
};

// A number that `./test --monkey` gives.
int Option(const char* name, int usual) {
    const char* given = std::getenv(name);
    return given ? std::atoi(given) : usual;
}

}  // namespace

TEST(Monkey, BreaksNothing) {
    const int first = Option("MONKEY_FIRST", 1), count = Option("MONKEY_SEEDS", 1);
    const int minutes = Option("MONKEY_MINUTES", 3);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("monkey " + std::to_string(seed));
        Game game;
        game.Expect("回退1步");
        Monkey monkey(game, static_cast<unsigned>(seed));
        // Some begin at the title, some in the lobby and some in a run.
        if (seed % 4 != 0) Arrive(game);
        if (seed % 2 == 1) {
            AskForRun(duskvale::GameMode::Level, 1);
            game.WaitFor("handCardPanel");
        }
        monkey.Play(minutes);
        monkey.ExpectAWayOn();
    }
}
