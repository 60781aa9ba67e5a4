#include "tools/balance/Judgement.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/Sight.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale::balance {
namespace {

constexpr int cellCount = BaseMapData::RowCount * BaseMapData::ColCount;
using Worths = std::array<double, cellCount>;

// The last HP are worth more than the first.
double Health(const RoleCard& me) {
    const double low = std::max(0.0, 0.4 * me.MaxHp() - me.nowHp);
    return me.nowHp - 0.6 * low;
}

// What stepping onto a card seems to bring, without a thought for what happens on the way there.
double AtAGlance(const BaseData& card, const RoleCard& me) {
    if (card.isDead) return 0;
    if (card.IsMonster()) return -0.8 * card.GetFinalVal();
    if (card.DataType() == CardType::Food) return me.nowHp < me.MaxHp() ? 0.5 * card.GetFinalVal() : 0;
    return card.DataType() == CardType::Equip ? 0.5 * card.GetFinalVal() : 0.5;
}

// The best way of so many steps; one that is missing counts as lost HP.
double BestWay(int place, unsigned closed, int steps, const Worths& worth) {
    if (steps == 0) return 0;
    constexpr double missing = -25;
    double best = missing * steps;
    closed |= 1u << place;
    const Cell cell = BaseMapData::CellOf(place);
    for (const MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
        const Cell to = CardUtils::MoveToNext(cell, dir);
        const int next = BaseMapData::PlaceOf(to);
        if (!BaseMapData::CheckRange(to) || closed >> next & 1) continue;
        best = std::max(best, worth[static_cast<std::size_t>(next)] + BestWay(next, closed, steps - 1, worth));
    }
    return best;
}

double WayThroughLevel(const RoleCard& me) {
    Worths worth{};
    unsigned closed = 0;
    for (int i = 0; i < cellCount; ++i) {
        const CardPtr card = Run().GetBaseData(BaseMapData::CellOf(i), true);
        if (card && !card->IsRole() && card->DataType() != CardType::Floor && !card->HasTag(TagIds::JuWu)) {
            worth[static_cast<std::size_t>(i)] = AtAGlance(*card, me);
        } else {
            closed |= 1u << i;
        }
    }
    // Farther ahead nobody plans.
    constexpr int mostSteps = 8;
    return BestWay(BaseMapData::PlaceOf(me.Pos()), closed, std::clamp(me.StepLeft(), 0, mostSteps), worth);
}

// Time spent counts a little, or the player would graze for ever.
double BossFight(const LevelMapData& run, const RoleCard& me) {
    double worth = -0.4 * run.turnInLevel;
    int nearest = 0;
    for (const MonsterPtr& boss : run.GetMonsters([](const BaseMonster& monster) { return monster.IsBoss(); })) {
        // Two halves are less than the whole: some bosses split.
        worth -= 0.3 * std::pow(std::max(boss->GetFinalVal(), 0), 1.6);
        const int distance = std::abs(boss->row - me.row) + std::abs(boss->col - me.col);
        nearest = nearest == 0 ? distance : std::min(nearest, distance);
    }
    return worth - 0.7 * nearest;
}

// What is done of the goals; the more, the nearer is the end.
double Goals(const DailyMapData& run) {
    constexpr double perGoal = 40;
    double worth = 0;
    for (const GameGoalNode& goal : run.NowCfg()->gameGoals) {
        const int now = run.GetGoalNowNum(goal);
        if (DailyMapData::CompareNum(now, goal.num, goal.comparer))
            worth += perGoal;
        else if (goal.num > now)
            worth += perGoal * now / goal.num;
    }
    return worth;
}

}  // namespace

double Judge(bool plans) {
    constexpr double won = -lost;
    const BaseMapData& run = Run();
    const RoleCard& me = *RoleCard::Me;
    if (run.gameStatus == GameStatus::Suc) return won + me.nowHp;
    if (me.IsOutOfHp() || run.IsOver()) return lost;
    double worth = Health(me) + 0.3 * me.MaxHp() + 0.7 * std::min(me.armor, 20);
    if (me.NowWeapon) worth += 0.6 * std::min(me.NowWeapon->GetFinalVal(), 20);
    worth += 1.5 * static_cast<double>(me.handCards.size()) + 0.05 * run.exp;
    // In the dark everybody likes some light.
    worth += 1.5 * std::min(Sight::Of(me).value_or(0), 2);
    for (const TagPtr& tag : me.GetBadTags()) worth -= 1 + 0.5 * std::clamp(tag->GetTurnCount(), 0, 6);
    if (const auto* challenge = dynamic_cast<const DailyMapData*>(&run)) return worth + Goals(*challenge);
    const auto* chapter = dynamic_cast<const LevelMapData*>(&run);
    if (!chapter) return worth;
    if (chapter->bossMode) return worth + BossFight(*chapter, me);
    return plans ? worth + WayThroughLevel(me) : worth;
}

}  // namespace duskvale::balance
