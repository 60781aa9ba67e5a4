// Monsters that split into several, and cards that merge into one.
#include <cmath>

#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/TurnTempData.h"

namespace duskvale {
namespace {

// Counts copies placed in free cells and copies made by pushing together.
constexpr int MaxCopies = 2;

// True for a cell that CardDivide has given to a copy and noted in TurnTempData.
bool IsTaken(Cell cell) {
    return TurnTempData::CheckData(TurnTempData::Divide, cell);
}

// A card that a splitting monster can push along.
CardPtr Movable(Cell cell) {
    const CardPtr card = RunCards().GetBaseData(cell);
    // A boss and a fresh copy both end a line, and as they keep their cell they also block it.
    return card && !card->IsBoss() && !IsTaken(cell) ? card : nullptr;
}

// The cards in a row from a cell on, and the cell beyond them.
struct Line {
    // Nearest first. With the monster in cell 0, cards in 1 and 2 and nothing in 3, this holds two
    // cards and beyond is 3.
    std::vector<CardPtr> cards;
    Cell beyond;

    Line(Cell from, MoveDir dir) : beyond(CardUtils::MoveToNext(from, dir)) {
        while (const CardPtr card = Movable(beyond)) {
            cards.push_back(card);
            beyond = CardUtils::MoveToNext(beyond, dir);
        }
    }
    // Whether the last card has nowhere to go.
    bool IsBlocked() const { return !CardsOfRun::CheckRange(beyond) || IsTaken(beyond) || !RunCards().IsFree(beyond); }
    // Only the last card of a blocked line is lost, so a role there forbids the push, while a role
    // further in merely moves along.
    bool CanBePushed() const { return !cards.empty() && !(cards.back()->IsRole() && IsBlocked()); }
};

std::string CombineKey(const BaseData& card, const std::string& given) {
    static constexpr const char* names[] = {"Role", "Monster", "Food", "Prop", "Equip", "Magic", "Special", "Floor"};
    // Without a given key, a food with id 12 yields "Food_12". The names are picked by the number
    // of the CardType, so their order must follow that enum.
    return given.empty() ? names[static_cast<int>(card.DataType())] + ("_" + std::to_string(card.Id())) : given;
}

}  // namespace

// ---- Splitting ----------------------------------------------------------------------------------------------------

CountDown CardUtils::CardDivide(const MonsterPtr& card, int divideLeft, const std::vector<int>& initData) {
    if (divideLeft <= 0) return {};
    const Cell own = card->Pos();
    std::vector<Cell> free;
    // MoveDir::None puts the monster's own cell on the list, which counts as free once the monster
    // is dead.
    for (MoveDir dir : {MoveDir::None, MoveDir::Up, MoveDir::Left, MoveDir::Down, MoveDir::Right}) {
        const Cell cell = MoveToNext(own, dir);
        if (CardsOfRun::CheckRange(cell) && RunCards().IsFree(cell) && !IsTaken(cell)) free.push_back(cell);
    }
    // Drawn from the run's generator, as are the directions below, so the order of these two draws
    // is part of the run's course.
    const std::vector<Cell> chosen = RandomTools::Sampling(free, MaxCopies, &RunCards().Random);
    const int placed = static_cast<int>(chosen.size());
    RunLog("[", own.row, ",", own.col, "]找到可以直接分裂的位置数量:", placed);

    // Copies get divideLeft first and then the caller's data. It is passed on as it came, not
    // lowered here.
    std::vector<int> copyData = {divideLeft};
    copyData.insert(copyData.end(), initData.begin(), initData.end());
    std::vector<CountDown> tokens;
    for (Cell cell : chosen) {
        // Noted before the copy is made. The pushes below then treat the cell as taken and do not
        // shove a new copy along.
        TurnTempData::AddData(TurnTempData::Divide, cell);
        const MonsterPtr copy = CardFactory::CreateMonster(card->Id(), card->lv, copyData);
        if (!copy) continue;
        RunCards().AddCard(copy, cell);
        const ViewPtr view = Board().GetCellView(cell);
        // The cell's view may still show an earlier card, so it is hidden before it gets the copy.
        Board().Hide(view);
        Board().SetData(view, copy);
        tokens.push_back(Board().Show(view, CardDisplayType::Scale));
    }
    // Pushes make up what free cells could not give: with one free cell, one direction is asked
    // for.
    for (MoveDir dir : FindDividePosition(card, MaxCopies - placed)) {
        RunLog("[", own.row, ",", own.col, "]找到可以移动分裂的方向:", static_cast<int>(dir));
        tokens.push_back(DivideMove(card, dir, copyData));
    }
    Show().PlaySound("divide");
    return CountDown::Start(tokens);
}

std::vector<MoveDir> CardUtils::FindDividePosition(const CardPtr& card, int count) {
    std::vector<MoveDir> dirs;
    for (MoveDir dir : {MoveDir::Up, MoveDir::Left, MoveDir::Down, MoveDir::Right}) {
        // A neighbouring cell that is empty gives an empty line and no direction; such cells are
        // served by the direct placing.
        if (Line(card->Pos(), dir).CanBePushed()) dirs.push_back(dir);
    }
    return RandomTools::Sampling(dirs, count, &RunCards().Random);
}

// The run model changes at once and the views follow, so that nothing else can take a cell that is on its way to be
// filled.
CountDown CardUtils::DivideMove(const MonsterPtr& card, MoveDir dir, const std::vector<int>& initData) {
    BoardViews& board = Board();
    const Cell own = card->Pos();
    Line line(own, dir);
    // An earlier push of this turn may have changed the line.
    if (!line.CanBePushed()) return {};
    // Made before anything on the board changes, so a failure leaves the line as it was.
    const MonsterPtr copy = CardFactory::CreateMonster(card->Id(), card->lv, initData);
    if (!copy) return {};
    // Taken after the early returns and moved into the last step below, which releases it when all
    // movement is over.
    auto hold = board.HoldMovie();
    std::vector<CountDown> tokens;

    if (line.IsBlocked()) {
        // Pushed off the board, or crushed. It burns in a view of its own, as another card comes into its place.
        const CardPtr lost = line.cards.back();
        line.cards.pop_back();
        // Blocked means either that the line ends at the edge or that something immovable stands
        // beyond. With cards A and B before the edge, B is lost, A moves into B's cell and the
        // copy into A's.
        const bool isOff = !CardsOfRun::CheckRange(line.beyond);
        if (isOff && lost->DataType() == CardType::Food) GameData::RuanNiFoodOut();
        const ViewPtr burning = board.GetSpareView(lost);
        // The spare view starts where the lost card stood, so the change of views does not show as
        // a jump.
        burning->gridPos = lost->Pos();
        board.Show(burning);
        board.Hide(board.GetCellView(lost->Pos()));
        RunCards().RemoveCard(lost);
        tokens.push_back(board.CardMove(burning, line.beyond, false, MoveEase::OutCubic));
        tokens.push_back(board.Burning(burning, isOff ? 1.5f : 0.5f));
    }

    struct Push {
        CardPtr card;
        ViewPtr view;
        Cell target;
    };
    std::vector<Push> pushes;
    for (auto it = line.cards.rbegin(); it != line.cards.rend(); ++it) {
        // View and target are noted while the cards still stand in their old cells, because the
        // steps below change the model.
        pushes.push_back({*it, board.GetCardView(*it), MoveToNext((*it)->Pos(), dir)});
    }
    // All cards leave before the first is put back, so no cell has to hold two at once.
    for (const Push& push : pushes) RunCards().RemoveCard(push.card);
    for (const Push& push : pushes) RunCards().AddCard(push.card, push.target);
    // Goes into the cell that the nearest card has just left.
    RunCards().AddCard(copy, MoveToNext(own, dir));

    const ViewPtr passing = board.GetSpareView(copy);
    // Starts from the splitting monster's cell, so the copy seems to come out of it.
    passing->gridPos = own;
    board.Show(passing, CardDisplayType::Scale);
    // Last in the list, as it is nearest. copy->Pos() is right only after AddCard above.
    pushes.push_back({copy, passing, copy->Pos()});
    // From the far end, so that each view has left when the next card comes.
    Volley arrivals;
    for (const Push& push : pushes) {
        // Without a view there is nothing to animate; the model has already moved the card.
        if (!push.view) continue;
        arrivals.Add(board.CardMove(push.view, push.target, false, MoveEase::OutCubic), [push] {
            // A role keeps its moving view, while any other card is handed over to the view of its
            // new cell.
            if (push.card->IsRole()) return Board().RefreshRole(push.view);
            RunLog("隐藏", push.view->gridPos.row, ",", push.view->gridPos.col);
            RunLog("设置卡片", push.target.row, ",", push.target.col);
            Board().HandOver(push.view, push.target);
        });
    }
    tokens.push_back(arrivals.End());
    return CountDown::Start(tokens).End([hold = std::move(hold)]() mutable { hold.Release(); });
}

// ---- Merging ------------------------------------------------------------------------------------------------------

std::vector<CardPtr> CardUtils::CheckCombine(const CardPtr& card, int count, const std::string& combineKey) {
    // A key that has merged is refused for as long as TurnTempData keeps it.
    if (TurnTempData::CheckData(TurnTempData::Combine, CombineKey(*card, combineKey))) return {};
    if (!RunCards().GetCardByDataId(card->dataId)) return {};
    std::vector<CardPtr> found = {card};
    // Directions add up: a corner counts like a line.
    for (MoveDir dir : {MoveDir::Right, MoveDir::Down, MoveDir::Left, MoveDir::Up}) {
        Cell cell = card->Pos();
        // Each direction starts again from the card and adds to the same list, which stops at
        // count. For a count of 3, one match to the right and one below are enough.
        while (static_cast<int>(found.size()) < count) {
            cell = MoveToNext(cell, dir);
            const CardPtr next = RunCards().GetBaseData(cell);
            // The type is compared as well, since ids of different tables can coincide.
            if (!next || next->Id() != card->Id() || next->DataType() != card->DataType()) break;
            found.push_back(next);
        }
        if (static_cast<int>(found.size()) >= count) return found;
    }
    return {};
}

// Takes the card nearest to the mean cell. A row in columns 0, 1 and 2 gives column 1; the corner
// (0,0), (0,1), (1,0) has a mean of a third each way and gives (0,0). The list must not be empty.
CardPtr CardUtils::GetMiddleCard(const std::vector<CardPtr>& cards) {
    double row = 0, col = 0;
    for (const CardPtr& card : cards) {
        row += card->row;
        col += card->col;
    }
    const auto count = static_cast<double>(cards.size());
    // Halves go to the even neighbour.
    const Cell middle{static_cast<int>(std::nearbyint(row / count)), static_cast<int>(std::nearbyint(col / count))};
    for (const CardPtr& card : cards) {
        if (card->Pos() == middle) return card;
    }
    // A wide corner can have its mean outside itself: (0,0), (0,1), (0,2), (1,0), (2,0) gives
    // (1,1), where none of them stands. The first card, from which CheckCombine searched, then
    // serves.
    return cards.front();
}

CountDown CardUtils::CardCombine(const std::vector<CardPtr>& cards, int count, const std::string& combineKey,
                                 const std::function<void(const CardPtr& middle)>& sucCall) {
    if (cards.empty() || static_cast<int>(cards.size()) < count) return {};
    const CardPtr middle = GetMiddleCard(cards);
    const Cell target = middle->Pos();
    const ViewPtr targetView = Board().GetCellView(target);
    Show().PlaySound("flash5");
    std::vector<CountDown> tokens;
    for (const CardPtr& card : cards) {
        const ViewPtr view = Board().GetCellView(card->Pos());
        // The model gives up the cards at once, while their views are still flying to the middle.
        RunCards().RemoveCard(card);
        if (card != middle && view) tokens.push_back(Board().CardMove(view, target, true, MoveEase::InBack));
    }
    // Runs when the cells are empty and not yet refilled, so it can put the merged card into the
    // middle cell.
    if (sucCall) sucCall(middle);
    for (const CardPtr& card : cards) {
        // Skips cells that sucCall has filled. This relies on the removed cards still knowing
        // their last cell.
        if (RunCards().GetBaseData(card->Pos())) continue;
        // When the generator has no card to give, the cell stays empty.
        if (const CardPtr next = RunCards().cardGenerator->GetNextToMap()) RunCards().AddCard(next, card->Pos());
    }
    TurnTempData::AddData(TurnTempData::Combine, CombineKey(*middle, combineKey));
    return CountDown::Start(tokens).End([target, targetView] {
        RunLog("合成完成");
        Board().Hide(targetView);
        // Asked only now, when the flights are over, so the view shows what stands in the cell at
        // that moment, or stays hidden when nothing does.
        const CardPtr merged = RunCards().GetBaseData(target);
        if (!merged) return CountDown();
        Show().PlaySound("bounce1");
        Board().SetData(targetView, merged);
        Show().PlayParticle("particleBananaBurst", targetView);
        return Board().Show(targetView, CardDisplayType::Scale);
    });
}

}  // namespace duskvale
