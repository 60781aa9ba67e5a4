#pragma once
#include <optional>
#include <vector>

#include "game/framework/base/TinyMT32Random.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

// Plays by simple sense: avoids what would kill, strikes what a weapon reaches, eats when hurt, and else takes what
// looks best, sometimes anything. Its own seed, so that it never touches the run's numbers.
class ComputerPlayer {
  public:
    explicit ComputerPlayer(std::uint32_t seed) : random(seed) {}

    // None when there is nothing that it can do.
    std::optional<PlayerAction> Choose() {
        std::optional<PlayerAction> best;
        int bestScore = 0;
        const auto offer = [&](const PlayerAction& action, int score) {
            score += random.Next(4);
            if (!best || score > bestScore) {
                best = action;
                bestScore = score;
            }
        };
        const RolePtr me = RoleCard::Me;
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            if (const CardPtr target = BaseMapData::Instance->CheckMove(*me, dir)) {
                // Somewhere to go on from there matters more than what lies there.
                const int ahead = std::min(me->StepLeft() - 1, foresight);
                const int missing = ahead - LongestWay(target->Pos(), me->Pos(), 0, ahead);
                offer(PlayerAction::Move(*me, dir), ScoreOf(*target) - 50 * std::max(missing, 0));
            }
            if (TurnFlow::Aim(me, dir)) offer(PlayerAction::Attack(*me, dir), 12);
        }
        for (const NormalCardPtr& card : me->handCards) offer(PlayerAction::HandCard(*me, card), HandScore(*card));
        return best;
    }

  private:
    static constexpr int foresight = 5;

    // Steps, up to `most`, that lead on from a cell without coming back to one that is left empty.
    static int LongestWay(Cell cell, Cell from, unsigned visited, int most) {
        const auto bit = [](Cell at) { return 1u << (at.row * BaseMapData::ColCount + at.col); };
        visited |= bit(cell) | bit(from);
        int longest = 0;
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            const Cell next = CardUtils::MoveToNext(cell, dir);
            if (longest >= most) break;
            if (!BaseMapData::CheckRange(next) || (visited & bit(next)) || !BaseMapData::Instance->GetBaseData(next)) {
                continue;
            }
            longest = std::max(longest, 1 + LongestWay(next, cell, visited, most - 1));
        }
        return longest;
    }

    static int ScoreOf(const BaseData& card) {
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

    static int HandScore(const NormalCard& card) {
        const RoleCard& me = *RoleCard::Me;
        if (card.DataType() == CardType::Food) return me.nowHp * 2 < me.MaxHp() ? 20 : -5;
        if (card.DataType() == CardType::Equip) return me.NowWeapon ? -2 : 9;
        return 1;
    }

    TinyMT32Random random;
};

}  // namespace duskvale
