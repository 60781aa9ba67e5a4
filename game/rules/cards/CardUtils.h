#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/framework/time/CountDown.h"
#include "game/rules/border/Effects.h"
#include "game/rules/run/ValChange.h"

namespace duskvale {

// Operations that change where cards stand, and show it. Each changes the run model first; its token ends with the
// animation.
class CardUtils {
  public:
    // May lead off the board. None stays.
    static Cell MoveToNext(Cell pos, MoveDir dir);
    static MoveDir Reverse(MoveDir dir);
    // Rows are compared first: two cells that are apart both ways are above or below each other.
    static MoveDir CalDirByPos(Cell from, Cell to);

    // A view that is already on its way shares its animation.
    static CountDown CardDisappear(const ViewPtr& view);
    static CountDown CardDisappear(Cell cell);
    // Shows a view with the card that the run model holds for it.
    static CountDown CardAppear(const ViewPtr& view);
    static CountDown CardAppear(Cell cell);

    static CountDown CardExchange(const CardPtr& a, const CardPtr& b);
    // Exchanges whoever stands in the two cells when its turn comes: one exchange at a time.
    static CountDown CardExchangeByPosi(Cell start, Cell end);
    // Onto an occupied cell it is an exchange.
    static CountDown CardTeleport(const CardPtr& card, Cell target);
    static CountDown CardReplace(const ViewPtr& view, const CardPtr& newCard);
    static CountDown AddCardInEmptyPos(const CardPtr& card);
    static CountDown AddAndShuffle();

    // A dying monster that splits: up to two copies in its own cell and free ones next to it, or in the places of
    // cards that it pushes away.
    static CountDown CardDivide(const MonsterPtr& card, int divideLeft, const std::vector<int>& initData);
    static std::vector<MoveDir> FindDividePosition(const CardPtr& card, int count);
    static CountDown DivideMove(const MonsterPtr& card, MoveDir dir, const std::vector<int>& initData);
    // Equal cards in lines from the card, the card first; empty unless there are `count` of them.
    static std::vector<CardPtr> CheckCombine(const CardPtr& card, int count, const std::string& combineKey = {});
    static CardPtr GetMiddleCard(const std::vector<CardPtr>& cards);
    // Pulls the cards into the middle one, which `sucCall` replaces.
    static CountDown CardCombine(const std::vector<CardPtr>& cards, int count, const std::string& combineKey,
                                 const std::function<void(const CardPtr& middle)>& sucCall);

    // Shows what came of a value change.
    static void PlayValChangeText(const ViewPtr& view, const ValChangeInfo& change, const ValChangeResult& result,
                                  bool playOtherEffect = true);
    static CountDown AddMaxHp(int addVal, int resumeVal, const ViewPtr& from, const RolePtr& role);
    static CountDown AddMaxHp(int addVal, const ViewPtr& from, const RolePtr& role) {
        return AddMaxHp(addVal, 0, from, role);
    }
    // `coinAnimationNum` coins fly to the role, whatever they are worth.
    static void AddRoleCoin(const RolePtr& role, int coinAnimationNum, int addVal, const ViewPtr& from);
};

}  // namespace duskvale
