#include <gtest/gtest.h>

#include "tests/journeys/Arrive.h"

TEST(Screens, FitEveryShape) {
    const struct {
        const char* name;
        int width, height;
    } screens[] = {{"1080", 1080, 1920}, {"4to3", 750, 1000}, {"21to9", 750, 1750}};
    for (const auto& screen : screens) {
        Game game(screen.width, screen.height);
        game.WaitFor("开始游戏");
        game.Wait(1);
        game.Picture(std::string("title-") + screen.name);
        Arrive(game);
        game.Wait(1);
        game.Picture(std::string("lobby-") + screen.name);
        game.Tap("征途");
        game.WaitFor("出发");
        game.Wait(1.5);
        game.Picture(std::string("chapters-") + screen.name);
        game.Tap("出发");
        game.WaitFor("roleSelect");
        game.Wait(1.5);
        game.Picture(std::string("roles-") + screen.name);
    }
}
