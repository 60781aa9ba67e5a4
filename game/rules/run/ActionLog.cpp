#include "game/rules/run/ActionLog.h"

#include <algorithm>
#include <utility>

#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseFood.h"

namespace duskvale {

PlayerAction PlayerAction::Move(const RoleCard& role, MoveDir dir) {
    return {.kind = Kind::Move, .userId = role.userId, .dir = dir};
}

PlayerAction PlayerAction::Attack(const RoleCard& role, MoveDir dir) {
    return {.kind = Kind::Attack, .userId = role.userId, .dir = dir};
}

PlayerAction PlayerAction::HandCard(const RoleCard& role, const NormalCardPtr& card) {
    const auto& hand = role.handCards;
    const auto held = std::find(hand.begin(), hand.end(), card);
    const NormalCardPtr real = card->RealEffectCard();
    const int place = held == hand.end() ? -1 : static_cast<int>(held - hand.begin());
    const auto food = std::dynamic_pointer_cast<BaseFood>(real);
    return {.kind = Kind::HandCard,
            .userId = role.userId,
            .card = {real->Id(), real->GetNowLv(), real->ExtraVal(), food && food->isRoast, place}};
}

PlayerAction PlayerAction::Timeout(const RoleCard& role, int step) {
    return {.kind = Kind::Timeout, .userId = role.userId, .step = step};
}

PlayerAction PlayerAction::Gift(const RoleCard& role, int cardId) {
    return {.kind = Kind::Gift, .userId = role.userId, .card = {.id = cardId}};
}

PlayerAction PlayerAction::Revival(const RoleCard& role) {
    return {.kind = Kind::Revival, .userId = role.userId};
}

PlayerAction PlayerAction::Undo(const RoleCard& role) {
    return {.kind = Kind::Undo, .userId = role.userId};
}

void ActionLog::Begin(PlayerAction action, By by) {
    this->by = by;
    answers.clear();
    if (by == By::Record) answers.assign(action.choices.begin(), action.choices.end());
    // They are noted again as they are given.
    action.choices.clear();
    actions.push_back(std::move(action));
}

void ActionLog::Note(Choice choice) {
    if (!actions.empty()) actions.back().choices.push_back(std::move(choice));
}

std::optional<Choice> ActionLog::Answer(std::size_t most) {
    if (answers.empty()) return std::nullopt;
    // The messages of a match tell all that was chosen in one row: what is left answers the next question.
    Choice& next = answers.front();
    const auto end = next.begin() + static_cast<std::ptrdiff_t>(std::min(most, next.size()));
    Choice answer(next.begin(), end);
    next.erase(next.begin(), end);
    if (next.empty()) answers.pop_front();
    return answer;
}

std::size_t ActionLog::AnswerOr(std::size_t usual) {
    const std::optional<Choice> answer = Answer(1);
    return answer && !answer->empty() ? static_cast<std::size_t>(answer->front()) : usual;
}

}  // namespace duskvale
