#pragma once
#include <vector>

#include "game/rules/Fwd.h"

namespace duskvale {

// Whether a player decides now, or did so before: earlier in the same run, or at the other end of a match.
enum class By { Player, Record };

// What a player has taken of what he was offered: cells of the board, counted row by row, or places in a list.
using Choice = std::vector<int>;

// A card of a hand. Other players' hands are only counted, so theirs are known by kind, level and value alone.
struct CardRef {
    int id = 0;
    int level = 0;
    int extraVal = 0;
    // Food that has been roasted does other things.
    bool isRoast = false;
    // In the local player's hand.
    int place = -1;
    bool operator==(const CardRef&) const = default;
};

// Something that a player does in a run. Whoever plays, a finger, a computer, automatic play, a record or the opponent
// in a match, does it by TurnFlow::Do.
struct PlayerAction {
    enum class Kind { Move, Attack, HandCard, Timeout, Gift, Revival, Undo };

    static PlayerAction Move(const RoleCard& role, MoveDir dir);
    static PlayerAction Attack(const RoleCard& role, MoveDir dir);
    static PlayerAction HandCard(const RoleCard& role, const NormalCardPtr& card);
    // The role's turn in a match has run out: the run goes back to that step.
    static PlayerAction Timeout(const RoleCard& role, int step);
    // The role is given a card of that kind, which acts at once.
    static PlayerAction Gift(const RoleCard& role, int cardId);
    // The role goes on with the run that it has lost.
    static PlayerAction Revival(const RoleCard& role);
    // The role's last step is taken back.
    static PlayerAction Undo(const RoleCard& role);

    Kind kind = Kind::Move;
    // Whose role it is.
    int userId = 0;
    MoveDir dir = MoveDir::None;
    CardRef card = {};
    int step = 0;
    // The answers to what was asked until the next action, in order.
    std::vector<Choice> choices = {};
    bool operator==(const PlayerAction&) const = default;
};

}  // namespace duskvale
