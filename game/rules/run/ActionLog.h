#pragma once
#include <cstddef>
#include <deque>
#include <optional>
#include <vector>

#include "game/rules/run/PlayerAction.h"

namespace duskvale {

// What the players of a run have done, and what they chose meanwhile. With the run's start record it is the whole run:
// TurnFlow::Replay plays it again.
class ActionLog {
  public:
    void Begin(PlayerAction action, By by);
    // Something was asked and answered.
    void Note(Choice choice);

    // What the running action's record answers to the next question, of which at most `most` can be taken. None when
    // the player is to be asked.
    std::optional<Choice> Answer(std::size_t most);
    // The same where one of a list is taken.
    std::size_t AnswerOr(std::size_t usual);
    bool HasAnswer() const { return !answers.empty(); }
    bool IsFromRecord() const { return by == By::Record; }

    const std::vector<PlayerAction>& All() const { return actions; }

  private:
    std::vector<PlayerAction> actions;
    By by = By::Player;
    // What the record still has to say.
    std::deque<Choice> answers;
};

}  // namespace duskvale
