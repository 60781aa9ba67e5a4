#include "game/rules/cards/CardUtils.h"

#include <algorithm>
#include <memory>

#include "game/framework/base/Callback.h"
#include "game/framework/base/Session.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

// A hide or show of a view that is going on: whoever asks for it again shares it.
struct Running {
    std::weak_ptr<CardView> view;
    CountDown token;
};
using Runnings = std::vector<Running>;
Runnings disappearing, appearing;

// Exchanges by position that have started and not ended, and the one that started last.
int exchangeCount = 0;
CountDown exchangeCd;
const ResetWithRun reset(disappearing, appearing, exchangeCount, exchangeCd);

const CountDown* Find(Runnings& running, const ViewPtr& view) {
    std::erase_if(running, [](const Running& item) { return item.token.IsFinished() || item.view.expired(); });
    const auto found =
        std::find_if(running.begin(), running.end(), [&](const Running& item) { return item.view.lock() == view; });
    return found == running.end() ? nullptr : &found->token;
}

CountDown Remember(Runnings& running, const ViewPtr& view, const std::vector<CountDown>& tokens) {
    const CountDown token = CountDown::Start(tokens);
    if (!token.IsFinished()) running.push_back({view, token});
    return token;
}

// A role keeps its view; any other card gets that of the cell in which it stands now.
ViewPtr NewViewOf(const CardPtr& card) {
    return card->IsRole() ? Board().GetCardView(card) : Board().GetCellView(card->Pos());
}

CountDown Exchange(const CardPtr& a, const CardPtr& b) {
    const ViewPtr viewA = Board().GetCardView(a);
    const ViewPtr viewB = Board().GetCardView(b);
    Run().ExchangeCard(a, b);
    const CountDown gone = CountDown::Start({CardUtils::CardDisappear(viewA), CardUtils::CardDisappear(viewB)});
    return gone.End([a, b] {
        const CountDown first = CardUtils::CardAppear(NewViewOf(b));
        return CountDown::Start({first, CardUtils::CardAppear(NewViewOf(a))});
    });
}

}  // namespace

// ---- Directions ---------------------------------------------------------------------------------------------------

Cell CardUtils::MoveToNext(Cell pos, MoveDir dir) {
    switch (dir) {
        case MoveDir::Up:
            return {pos.row - 1, pos.col};
        case MoveDir::Down:
            return {pos.row + 1, pos.col};
        case MoveDir::Left:
            return {pos.row, pos.col - 1};
        case MoveDir::Right:
            return {pos.row, pos.col + 1};
        default:
            return pos;
    }
}

MoveDir CardUtils::Reverse(MoveDir dir) {
    switch (dir) {
        case MoveDir::Up:
            return MoveDir::Down;
        case MoveDir::Down:
            return MoveDir::Up;
        case MoveDir::Left:
            return MoveDir::Right;
        case MoveDir::Right:
            return MoveDir::Left;
        default:
            return dir;
    }
}

MoveDir CardUtils::CalDirByPos(Cell from, Cell to) {
    if (from == to) return MoveDir::None;
    if (from.row != to.row) return to.row > from.row ? MoveDir::Down : MoveDir::Up;
    return to.col < from.col ? MoveDir::Left : MoveDir::Right;
}

// ---- Going and coming ---------------------------------------------------------------------------------------------

CountDown CardUtils::CardDisappear(Cell cell) {
    return CardDisappear(Board().GetCardView(cell));
}

CountDown CardUtils::CardDisappear(const ViewPtr& view) {
    if (!view) return {};
    RunLog("卡片", view->gridPos.row, ",", view->gridPos.col, "消失");
    if (const CountDown* running = Find(disappearing, view)) {
        RunLog("消失动画进行中，key:", view->gridPos.row, ",", view->gridPos.col);
        return *running;
    }
    if (!view->isShow) return {};
    Show().PlaySound("moveIn");
    const CountDown effect = Show().PlayEffect(CardEffectName::MoveIn, view, 0.75f);
    const CountDown hidden = CountDown::Start({effect, Board().Hide(view, CardDisplayType::Scale)});
    if (hidden.IsFinished()) return {};
    const Cell cell = view->gridPos;
    RunLog("CardDisappearCd add ", cell.row, ",", cell.col);
    const CountDown gone = hidden.End([cell] {
        const auto isOpen = [](const Running& item) { return !item.token.IsFinished(); };
        const auto others = std::ranges::count_if(disappearing, isOpen) - 1;
        RunLog("CardDisappearCd remove ", cell.row, ",", cell.col, " size:", static_cast<int>(others));
    });
    return Remember(disappearing, view, {gone});
}

CountDown CardUtils::CardAppear(Cell cell) {
    return CardAppear(Board().GetCardView(cell));
}

CountDown CardUtils::CardAppear(const ViewPtr& view) {
    if (!view) return {};
    RunLog("卡片", view->gridPos.row, ",", view->gridPos.col, "出现");
    if (const CountDown* running = Find(appearing, view)) return *running;
    if (view->isShow) return {};
    if (view->IsRoleView()) {
        Board().RefreshRole(view);
    } else {
        const CardPtr card = Run().GetBaseData(view->gridPos, true);
        if (!card || card->IsRole()) return {};
        RunLog("设置显示数据 ", view->gridPos.row, " ", view->gridPos.col);
        Board().SetData(view, card);
    }
    Show().PlaySound("moveOut");
    const CountDown effect = Show().PlayEffect(CardEffectName::MoveOut, view, 0.75f);
    return Remember(appearing, view, {effect, Board().Show(view, CardDisplayType::Scale)});
}

CountDown CardUtils::CardExchange(const CardPtr& a, const CardPtr& b) {
    if (!a || !b || a == b) return {};
    RunLog("开始交换卡片[", a->row, ",", a->col, "]和[", b->row, ",", b->col, "]");
    return Exchange(a, b);
}

CountDown CardUtils::CardExchangeByPosi(Cell start, Cell end) {
    // An exchange of an ended run does not end one of the next.
    auto step = [start, end, run = WeakOwner(Session::RunLife())] {
        if (!run.IsAlive()) return CountDown();
        const CardPtr a = Run().GetBaseData(start, true);
        const CardPtr b = Run().GetBaseData(end, true);
        if (!a || !b || a == b) return CountDown();
        ++exchangeCount;
        RunLog("数据 ", start.row, " ", start.col, " 交换 ", end.row, " ", end.col);
        const CountDown token = Exchange(a, b).End([run] {
            if (run.IsAlive()) --exchangeCount;
        });
        exchangeCd = token;
        return token;
    };
    return exchangeCount == 0 ? step() : exchangeCd.End(step);
}

CountDown CardUtils::CardTeleport(const CardPtr& card, Cell target) {
    if (runLogEnabled) {
        RunLog("开始传送卡片:", card->GetName(), ",开始位置:", card->row, ",", card->col, " 目标位置:", target.row, ",",
               target.col);
    }
    if (const CardPtr there = Run().GetBaseData(target, true)) return CardExchange(card, there);
    const Cell start = card->Pos();
    const ViewPtr oldView = card->IsRole() ? Board().GetCardView(card) : Board().GetCardView(start);
    Run().RemoveCard(card);
    if (!Run().AddCard(card, target)) {
        Run().AddCard(card, start);
        return {};
    }
    const ViewPtr targetView = card->IsRole() ? Board().GetCardView(card) : Board().GetCardView(target);
    if (!oldView) return CardAppear(targetView);
    return CardDisappear(oldView).End([targetView] { return CardAppear(targetView); });
}

CountDown CardUtils::CardReplace(const ViewPtr& view, const CardPtr& newCard) {
    // Refused when the board has changed meanwhile, or when the caller has replaced the card already. The view then
    // comes back with whatever stands in its cell.
    Run().ReplaceCard(view->c, newCard);
    return CardDisappear(view).End([view] { return CardAppear(view); });
}

CountDown CardUtils::AddCardInEmptyPos(const CardPtr& card) {
    const std::vector<Cell> cells = Run().GetEmptyPos();
    if (cells.empty()) return {};
    const Cell cell = RandomTools::RandomOne(cells, &Run().Random);
    const ViewPtr view = Board().GetCardView(cell);
    if (!view) return {};
    Board().Hide(view);
    Run().AddCard(card, cell);
    return CardAppear(view);
}

CountDown CardUtils::AddAndShuffle() {
    Run().AddCards();
    return Board().Refresh(50).End([] {
        Run().Shuffle();
        return Board().DoCardJumps();
    });
}

// ---- Numbers ------------------------------------------------------------------------------------------------------

void CardUtils::PlayValChangeText(const ViewPtr& view, const ValChangeInfo& change, const ValChangeResult& result,
                                  bool playOtherEffect) {
    if (!view || !view->isShow || !view->c || BaseMapData::isFastMode) return;
    Picture& picture = Show();
    if (result.status == ResultStatus::Invalid) return;
    if (result.status == ResultStatus::Dodge) return picture.PlayStamp(Stamp::Dodge, view);
    if (result.status == ResultStatus::Immune) {
        picture.PlayStamp(Stamp::Immune, view);
        picture.PlayParticle("particleImmune", view);
        return;
    }
    const CardPtr card = view->c;
    if (change.val > 0 && result.changeVal >= 0 && view->IsRoleView()) picture.PlayEffect(CardEffectName::Heal, view);
    if (result.changeVal == 0) return;
    const bool isLiving = card->IsRole() || card->IsMonster();
    picture.PlayNumber(result.changeVal, isLiving ? NumberStyle::Hp : NumberStyle::Default, view);
    if (result.changeVal < 0) {
        if (playOtherEffect) {
            if (card->IsRole() || (card->IsMonster() && change.way != ChangeWay::Move)) picture.Shake(view);
            if (change.type == ChangeType::Physical) picture.PlayEffect(CardEffectName::Blade, view, 1.5f);
        }
        if (card->IsRole()) picture.PlaySound("scratch");
        if (card->IsMonster()) picture.PlaySound("hurt2");
    } else if (playOtherEffect && view->HasCell() && !view->IsRoleView()) {
        picture.PlayBurst(Burst::Upgrade, view, card->BaseColor());
    }
}

CountDown CardUtils::AddMaxHp(int addVal, int resumeVal, const ViewPtr& from, const RolePtr& role) {
    if (!BaseMapData::isGaming) return {};
    Show().PlaySound("magicTail");
    const CardPtr source = from ? from->c : nullptr;
    // Nobody waits for the light, so the role has it already.
    role->AddMaxHp(addVal, source, role, resumeVal);
    const CountDown arrival = Show().PlayTail("particleMagicTail", from, Spot(*role, Spot::HpBar), 0.5f);
    return arrival.End([role] { RunScreen::Now().FlashHpBar(*role); });
}

void CardUtils::AddRoleCoin(const RolePtr& role, int coinAnimationNum, int addVal, const ViewPtr& from) {
    role->AddCoins(addVal);
    if (!BaseMapData::isGaming) return;
    Show().PlaySound("coin2");
    Show().PlayCoins(coinAnimationNum, from, Spot(*role, Spot::Avatar));
}

}  // namespace duskvale
