#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <string>

#include "engine/Engine.h"
#include "engine/draw/Graphic.h"
#include "engine/scene/Scene.h"
#include "tests/journeys/Arrive.h"

namespace {

using engine::Object;
using engine::Vec2;

// Where everything that can be touched stands, by its path.
std::map<std::string, Vec2> Places(Game& game) {
    std::map<std::string, Vec2> places;
    game.engine().scene().root().Walk(
        [&](Object& object) {
            const auto* graphic = object.Get<engine::Graphic>();
            if (object.alpha() <= 0.01f || !graphic || !graphic->touchTarget) return;
            std::string path;
            for (const Object* at = &object; at; at = at->parent()) path = "/" + at->name + path;
            places[path] = object.ToWorld(object.rect().Center());
        },
        false);
    return places;
}

void ExpectSamePlaces(const std::map<std::string, Vec2>& now, const std::map<std::string, Vec2>& right) {
    EXPECT_GT(right.size(), 10u);
    for (const auto& [path, place] : right) {
        const auto found = now.find(path);
        if (found == now.end()) {
            ADD_FAILURE() << path << " is missing";
            continue;
        }
        EXPECT_LT((found->second - place).Length(), 3)
            << path << " stands at " << found->second.x << ", " << found->second.y << " and not at " << place.x << ", "
            << place.y;
    }
}

void ThereAndBack(Game& game, int width, int height) {
    for (int i = 0; i < 30; ++i) game.Resize(300 + i * 377 % 900, 400 + i * 571 % 1400);
    game.Resize(width, height);
    game.Wait(0.3);
}

}  // namespace

// Split screens, folding phones and maximised windows: everything must stand where it would stand after a start with
// this size.
TEST(Resize, LeavesEverythingInItsPlace) {
    const struct { int width, height; } sizes[] = {{375, 870}, {320, 480}, {375, 667}, {2400, 1080}, {2011, 2700}};
    for (const auto& size : sizes) {
        SCOPED_TRACE(std::to_string(size.width) + "x" + std::to_string(size.height));
        Game game(size.width, size.height);
        Arrive(game);
        game.Wait(1);
        const auto lobby = Places(game);
        game.Picture("lobby-" + std::to_string(size.width));
        ThereAndBack(game, size.width, size.height);
        ExpectSamePlaces(Places(game), lobby);

        game.Tap("征途");
        game.WaitFor("出发");
        game.Wait(2);
        const auto chapters = Places(game);
        ThereAndBack(game, size.width, size.height);
        ExpectSamePlaces(Places(game), chapters);
    }
}
