#pragma once
#include "game/data/config/GuideVo.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/guide/GuideManager.h"
#include "tests/journeys/Game.h"

// A newcomer's way through the story and the choice of a name. The first lesson follows.
inline void ChooseName(Game& game) {
    game.WaitFor("storyStart");
    for (int i = 0; i < 8 && !game.Shows("nameSelectPanel"); ++i) {
        game.TapAt({0, 0});
        game.Wait(0.5);
    }
    game.WaitFor("nameSelectPanel");
    game.Wait(0.5);
    game.Tap("item1");
    game.Tap("item5");
    game.Wait(0.5);
    game.Tap("就叫这个");
}

inline void SkipLesson(Game& game) {
    game.Tap("跳过");
    game.WaitFor("是否直接跳过新手引导？");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitFor("lobby");
    game.Wait(2);
    if (!game.Shows("GuidePanel")) return;
    // The lobby has its own word for newcomers.
    game.Tap("跳过");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitUntilGone("GuidePanel");
}

// The way to the lobby of somebody who knows the game and needs no lesson, or only some, one bit each.
inline void BeginStory(Game& game, std::int64_t missingLessons = 0) {
    game.WaitFor("storyStart");
    duskvale::SendEventLogic::Ask(duskvale::Requests::GuideComplete{~missingLessons});
    duskvale::GuideManager::Reset(static_cast<std::uint64_t>(~missingLessons));
    ChooseName(game);
    game.WaitFor("lobby");
    game.Wait(0.5);
}

// The bit of one lesson. The title must show, since the lessons are read by then.
inline std::int64_t Missing(const char* lesson) {
    return std::int64_t(1) << (duskvale::GuideManager::Lesson(lesson)->id - 1);
}

// The same, from the title.
inline void Arrive(Game& game, std::int64_t missingLessons = 0) {
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    BeginStory(game, missingLessons);
}
