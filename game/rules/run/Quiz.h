#pragma once
#include <optional>

#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"
#include "game/rules/run/QuestionManage.h"

namespace duskvale {

// One question to a role, and what comes of its answer. A panel only shows it. The run's log notes both: questions are
// dealt by luck that no seed tells.
class Quiz {
  public:
    // In frames.
    static int TimeLimit();
    // Right answers in a row, in this run.
    static int Combo();

    // The role has stepped on the card.
    Quiz(NormalCardPtr card, CardPtr user, std::size_t asked = QuestionManage::GetQuestion());
    // Answers and ends as the running action's record tells, or leaves a question unanswered.
    static CountDown Replay(const NormalCardPtr& card, const CardPtr& user);

    const Question& question() const { return QuestionManage::List.at(asked); }

    // None when the time has run out. Answers whether it is right.
    bool Answer(std::optional<bool> answer);
    // The player has seen the result: rewards come, and the sage reacts. Ends with all of it.
    CountDown End() const;

  private:
    CountDown Reward() const;
    CountDown CallMaster() const;

    NormalCardPtr card;
    CardPtr user;
    std::size_t asked;
    bool isCorrect = false;
};

}  // namespace duskvale
