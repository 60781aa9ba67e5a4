#include "game/rules/match/ComputerPlayer.h"

#include <algorithm>

#include "game/rules/border/CardView.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/Sight.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

constexpr int foresight = 5;

// Steps, up to `most`, that lead on from a cell without coming back to one that is left empty.
int LongestWay(Cell cell, Cell from, unsigned visited, int most) {
    const auto bit = [](Cell at) { return 1u << (at.row * CardsOfRun::ColCount + at.col); };
    visited |= bit(cell) | bit(from);
    int longest = 0;
    for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
        const Cell next = CardUtils::MoveToNext(cell, dir);
        if (longest >= most) break;
        if (!CardsOfRun::CheckRange(next) || (visited & bit(next)) || !RunCards().GetBaseData(next, true)) {
            continue;
        }
        longest = std::max(longest, 1 + LongestWay(next, cell, visited, most - 1));
    }
    return longest;
}

int ScoreOf(const BaseData& card) {
    const RoleCard& me = *RoleCard::Me;
    if (card.isDead) return 0;
    if (card.IsMonster()) {
        if (card.HasTag(TagIds::JuWu)) return -1000;
        const int hurt = card.GetFinalVal() - me.armor;
        if (hurt >= me.nowHp) return -1000;
        return (card.IsBoss() ? 15 : 5) - std::max(hurt, 0);
    }
    const bool isHurt = me.nowHp * 3 < me.MaxHp() * 2;
    if (card.DataType() == CardType::Food) return isHurt ? 12 : 3;
    if (card.DataType() == CardType::Equip) return 8;
    return 6;
}

// The other player of a match; none in other runs.
RolePtr Opponent() {
    return RunCards().GetRole([](const RoleCard& role) { return &role != RoleCard::Me.get(); });
}

// Who is armed seeks the other player.
int Approach(Cell to) {
    const RolePtr opponent = RoleCard::Me->NowWeapon ? Opponent() : nullptr;
    if (!opponent) return 0;
    const auto distance = [at = opponent->Pos()](Cell from) {
        return std::abs(from.row - at.row) + std::abs(from.col - at.col);
    };
    return 4 * (distance(RoleCard::Me->Pos()) - distance(to));
}

int HandScore(const NormalCard& card) {
    const RoleCard& me = *RoleCard::Me;
    if (card.DataType() == CardType::Food) return me.nowHp * 2 < me.MaxHp() ? 20 : -5;
    if (card.DataType() == CardType::Equip) return me.NowWeapon ? -2 : 9;
    // Against a monster there is always another way, against another player these decide.
    return Opponent() ? 7 : 1;
}

// The weapon is aimed.
int AttackScore() {
    const auto& targets = RoleCard::Me->NowWeapon->targets;
    const bool strikesPlayer =
        std::any_of(targets.begin(), targets.end(), [](const ViewPtr& target) { return target->c->IsRole(); });
    if (strikesPlayer) return 30;
    return Opponent() ? 4 : 12;
}

}  // namespace

std::optional<PlayerAction> ComputerPlayer::Choose() {
    std::optional<PlayerAction> best;
    int bestScore = 0;
    const auto offer = [&](const PlayerAction& action, int score) {
        score += random.Next(whims);
        if (!best || score > bestScore) {
            best = action;
            bestScore = score;
        }
    };
    const RolePtr me = RoleCard::Me;
    for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
        if (const CardPtr target = RunCards().CheckMove(*me, dir)) {
            // Somewhere to go on from there matters more than what lies there.
            const int ahead = std::min(me->StepLeft() - 1, foresight);
            const int missing = ahead - LongestWay(target->Pos(), me->Pos(), 0, ahead);
            offer(PlayerAction::Move(*me, dir), ScoreOf(*target) + Approach(target->Pos()) - 50 * std::max(missing, 0));
        }
        if (TurnFlow::Aim(me, dir)) offer(PlayerAction::Attack(*me, dir), AttackScore());
    }
    for (const NormalCardPtr& card : me->handCards)
        if (Sight::AllowsCard(me, *card)) offer(PlayerAction::HandCard(*me, card), HandScore(*card));
    return best;
}

}  // namespace duskvale
