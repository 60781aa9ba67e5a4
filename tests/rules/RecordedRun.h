#pragma once
#include <string>
#include <vector>

#include "game/data/config/CardTables.h"
#include "game/rules/match/ComputerPlayer.h"
#include "game/rules/run/RunEvents.h"
#include "tests/rules/RunFixture.h"
#include "tests/rules/StateText.h"

namespace duskvale {

// A run that was played without a picture: what there was to see before each turn, and what the player did.
class RecordedRun {
  public:
    struct Turn {
        std::string state;
        PlayerAction action;
    };

    // All places, difficulties and roles in turn, with ever other decks.
    static GameStartResult StartOf(int seed, int maxHp) {
        GameStartResult start = RunWorld::StartAnywhere(seed);
        if (maxHp > 0) start.roleInfos[0].maxHp = maxHp;
        std::vector<int> cards;
        for (const auto& [id, card] : CardTables::AllCards())
            if (card.evaluate > 0) cards.push_back(id);
        start.cardIds.clear();
        for (int i = 0; i < 6; ++i)
            start.cardIds.push_back(cards[static_cast<std::size_t>(seed * 7 + i * 5) % cards.size()]);
        return start;
    }

    // Needs a RunWorld. Without `maxHp` the role has what is usual there.
    RecordedRun(int seed, std::size_t most, int maxHp = 0) : start(StartOf(seed, maxHp)) {
        int ends = 0;
        Lifetime life;
        EM::Add<RunOver>(life, [&ends] { ++ends; });
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
        ComputerPlayer player(static_cast<std::uint32_t>(seed));
        constexpr int tooLong = 20;
        for (int idle = 0; idle < tooLong && ends == 0 && turns.size() < most; ++idle) {
            FM::Update();
            TurnFlow::Idle();
            if (ends > 0 || !TurnFlow::CanOperate()) continue;
            const auto action = player.Choose();
            if (!action) continue;
            turns.push_back({StateText(), *action});
            TurnFlow::Do(*action, By::Player);
            idle = 0;
        }
        TurnFlow::Close();
        FM::Update();
    }

    // Where it was before that turn, and how it came there.
    std::string Describe(std::size_t turn) const {
        std::string text = "seed " + std::to_string(start.seed) + ", turn " + std::to_string(turn);
        if (turn == 0) return text;
        const Turn& before = turns[turn - 1];
        return text + ", after action " + std::to_string(static_cast<int>(before.action.kind)) + " in direction " +
               std::to_string(static_cast<int>(before.action.dir)) + " from\n" + before.state;
    }

    GameStartResult start;
    std::vector<Turn> turns;
};

}  // namespace duskvale
