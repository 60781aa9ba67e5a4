#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "game/rules/match/ComputerPlayer.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/BaseTag.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {

// One run from its start record to its end, played by the computer frame by frame.
class SimulatedRun {
  public:
    explicit SimulatedRun(const GameStartResult& start) : player(static_cast<std::uint32_t>(start.seed)) {
        overEvent = EM::Add<RunOver>(life, [this] { ++gameOvers; });
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
    }
    ~SimulatedRun() {
        TurnFlow::Close();
        EM::Remove(overEvent);
        FM::Update();
    }

    bool IsOver() const { return gameOvers > 0; }

    // One frame; the player acts when he may. False when nothing has happened for long.
    bool Frame() {
        FM::Update();
        TurnFlow::Idle();
        if (IsOver()) return true;
        constexpr int tooLong = 20;
        if (!TurnFlow::CanOperate()) return ++idleFrames < tooLong;
        // A few actions take no step: several may belong to one.
        if (std::exchange(step, Run().GetStep()) != Run().GetStep()) doneInStep = 0;
        std::vector<PlayerAction>& known = actions[step];
        if (doneInStep == known.size()) {
            const std::optional<PlayerAction> action = player.Choose();
            if (!action) return ++idleFrames < tooLong;
            known.push_back(*action);
        }
        idleFrames = 0;
        TurnFlow::Do(PlayerAction(known[doneInStep++]), By::Player);
        return true;
    }

    // Plays to the end. What went wrong, or nothing.
    std::string Play() {
        constexpr int endless = 5000;
        for (int frame = 0; !IsOver(); ++frame) {
            if (frame > endless) return "the run does not end";
            if (!Frame()) return "the run hangs";
            if (const std::string fault = Fault(); !fault.empty()) return fault;
            Mix(State());
        }
        const GameStatus status = Run().gameStatus;
        const bool isEnd = status == GameStatus::Suc || status == GameStatus::Die || status == GameStatus::NoWayOut;
        if (!isEnd) return "the run is over without a reason";
        return gameOvers == 1 ? "" : "the run has ended more than once";
    }

    // Undoes so many steps and plays them again as before. False when something came out differently.
    bool UndoAndReplay(int steps) {
        const int now = Run().GetStep();
        const std::uint64_t before = State();
        const auto doneAtLast = [this, now] { return step == now ? doneInStep : 0; };
        const std::size_t all = doneAtLast();
        Run().RecoverStep(steps);
        step = -1;
        while ((Run().GetStep() < now || doneAtLast() < all) && !IsOver()) {
            if (!Frame()) return false;
        }
        Settle();
        return State() == before;
    }

    // Lets everything that has begun come to its end.
    void Settle() {
        for (int frame = 0; frame < 4; ++frame) {
            FM::Update();
            if (!IsOver() && !TurnFlow::CanOperate()) TurnFlow::Idle();
        }
    }

    // Every card of the board must be where it thinks it is, and the run must find it by its number.
    static std::string Fault() {
        for (int row = 0; row < BaseMapData::RowCount; ++row) {
            for (int col = 0; col < BaseMapData::ColCount; ++col) {
                const Cell cell{row, col};
                const CardPtr card = Run().GetBaseData(cell, true);
                if (!card) continue;
                if (card->Pos() != cell) return card->GetName() + " is not in its own cell";
                if (Run().GetCardByDataId(card->dataId) != card) return card->GetName() + " is not in the index";
            }
        }
        return "";
    }

    // All that a player could see of the run, as one number.
    static std::uint64_t State() {
        std::uint64_t hash = 14695981039346656037u;
        const auto add = [&hash](int number) { hash = (hash ^ static_cast<std::uint32_t>(number)) * 1099511628211u; };
        const auto addCard = [&add](const BaseData* card) {
            add(card ? card->Id() + 1000 * static_cast<int>(card->DataType()) : -1);
            if (!card) return;
            add(card->GetFinalVal());
            add(card->isDead);
            for (const TagPtr& tag : card->tags) {
                for (char letter : tag->TagId()) add(letter);
                add(tag->GetTurnCount());
                add(tag->GetVal());
            }
        };
        for (const auto& row : Run().data) {
            for (const CardPtr& card : row) addCard(card.get());
        }
        const RoleCard& me = *RoleCard::Me;
        for (int number : {me.nowHp, me.MaxHp(), me.armor, me.coins, me.StepLeft(), Run().mapLevel, Run().stepCount,
                           Run().Random.count, static_cast<int>(Run().gameStatus)}) {
            add(number);
        }
        addCard(me.NowWeapon.get());
        for (const NormalCardPtr& card : me.handCards) addCard(card.get());
        return hash;
    }

    // All states of the run, as one number.
    std::uint64_t digest = 0;

  private:
    void Mix(std::uint64_t state) { digest = (digest ^ state) * 1099511628211u + 1; }

    ComputerPlayer player;
    // What was done at each step, to be done again after an undo.
    std::map<int, std::vector<PlayerAction>> actions;
    int step = -1;
    std::size_t doneInStep = 0;
    Lifetime life;
    std::string overEvent;
    int gameOvers = 0;
    int idleFrames = 0;
};

}  // namespace duskvale
