/*
 * Fills the board in stages that take cells from isFree and draw from one random generator. Fixed
 * nodes come first, and those without a fixed cell are sorted into relativeNodes and randomNodes.
 * The roles follow, because relative nodes need the base cell that a role sets. Random nodes,
 * monsters, cards and the final fill then share what is left. The order of stages and draws
 * decides the board for a given seed, so moving one changes the deal. An object deals one board,
 * as Deal resets nothing.
 */
#include "game/rules/run/FirstDeal.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

constexpr int Role = static_cast<int>(CardDataType::Role);
constexpr int Card = static_cast<int>(CardDataType::Card);
// A fixed node with this id keeps its cell empty.
constexpr int Nothing = -1;

std::size_t Index(Cell cell) {
    return static_cast<std::size_t>(cell.row * CardsOfRun::ColCount + cell.col);
}

}  // namespace

FirstDeal::FirstDeal(BaseCardGenerator& generator, const LvConfigVo& level, TinyMT32Random& random)
    : generator(generator), level(level), random(random) {
    // The run's role list must be complete by now: it is copied here, and CellsLeft counts on its
    // size.
    const auto& players = RunCards().roleInfoList;
    roles.assign(players.begin(), players.end());
    isFree.fill(true);
}

std::vector<CardPtr> FirstDeal::Deal() {
    PlaceFixed();
    PlaceRoles();
    PlaceRelative();
    PlaceRandom();
    PlaceMonsters();
    PlaceCards();
    FillUp();

    std::vector<CardPtr> board = roles;
    for (const Entry& entry : entries) board.push_back(entry.card);
    return board;
}

// All roles count from the start, placed or not, which holds their cells back. With 2 roles and 5
// entries, 16 - 2 - 5 = 9 cells are left.
int FirstDeal::CellsLeft() const {
    return static_cast<int>(isFree.size()) - static_cast<int>(roles.size()) - static_cast<int>(entries.size());
}

bool FirstDeal::Take(Cell cell) {
    // The range check must come first, as Index could otherwise lead outside the array. The
    // exchange marks the cell as taken and tells whether it was free before.
    return CardsOfRun::CheckRange(cell) && std::exchange(isFree[Index(cell)], false);
}

std::vector<Cell> FirstDeal::FreeCells() const {
    std::vector<Cell> cells;
    for (int row = 0; row < CardsOfRun::RowCount; ++row) {
        for (int col = 0; col < CardsOfRun::ColCount; ++col) {
            if (isFree[Index({row, col})]) cells.push_back({row, col});
        }
    }
    return cells;
}

std::optional<Cell> FirstDeal::TakeRandom() {
    // The draw picks by position in this list, so its row-by-row order is part of the result.
    const std::vector<Cell> cells = FreeCells();
    if (cells.empty()) {
        engine::Log::Error("没有找到可用位置");
        return std::nullopt;
    }
    const Cell cell = RandomTools::RandomOne(cells, &random);
    Take(cell);
    return cell;
}

void FirstDeal::Put(const CardPtr& card, Cell cell) {
    if (card) card->SetPos(cell);
    // A null card is stored too: its entry stands for a cell that stays empty and keeps CellsLeft
    // right.
    entries.push_back({card, cell});
}

void FirstDeal::PutAnywhere(const CardPtr& card) {
    // When no cell is free, the card is dropped.
    if (const std::optional<Cell> cell = TakeRandom()) Put(card, *cell);
}

void FirstDeal::Make(const FixedNode& node, Cell cell) {
    CardPtr card;
    if (node.dataId != Nothing) {
        const bool isCard = node.dataType == Card;
        if (isCard) {
            card = CardFactory::CreateCard(node.dataId, node.dataLv);
        } else {
            card = CardFactory::CreateMonster(node.dataId, node.dataLv);
        }
        // Tallied by id, because the generator gets these counts in PlaceMonsters and PlaceCards.
        ++(isCard ? cardCount : monsterCount)[node.dataId];
    }
    Put(card, cell);
}

void FirstDeal::PlaceFixed() {
    for (const FixedNode& node : level.mustNodes) {
        const bool isRole = node.dataType == Role;
        // Take stands last, so a cell is claimed only for an absolute node with two coordinates.
        // If that cell is off the board or already taken, a card or monster node joins the random
        // ones; a role node is passed over, and PlaceRoles finds the role a cell.
        if (node.posType == CardGenerateType::Absolute && node.pos.size() >= 2 && Take({node.pos[0], node.pos[1]})) {
            const Cell cell{node.pos[0], node.pos[1]};
            if (!isRole) {
                Make(node, cell);
                if (const CardPtr& card = entries.back().card) {
                    RunLog("设置卡片[", card->GetName(), "]位置:", cell.row, ",", cell.col);
                }
            } else if (placedRoles < roles.size()) {
                roles[placedRoles++]->SetPos(cell);
                // With several fixed roles, the last one becomes the base.
                base = cell;
            } else {
                // There are more role nodes than roles, so the cell claimed above is given back.
                isFree[Index(cell)] = true;
            }
        } else if (!isRole) {
            (node.posType == CardGenerateType::Relative ? relativeNodes : randomNodes).push_back(&node);
        }
    }
}

void FirstDeal::PlaceRoles() {
    for (; placedRoles < roles.size(); ++placedRoles) {
        std::optional<Cell> cell = TakeRandom();
        if (!cell) {
            engine::Log::Error("没有找到玩家可用位置，将强制为玩家分配一个可用位置");
            // A full board gives up its latest entry: the role takes the cell and that card is not
            // dealt.
            cell = entries.back().cell;
            entries.pop_back();
        }
        roles[placedRoles]->SetPos(*cell);
        if (base == Cell{}) base = *cell;
        RunLog("设置玩家位置:", cell->row, ",", cell->col);
    }
}

std::vector<Cell> FirstDeal::AroundBase(const std::vector<int>& distance) const {
    std::vector<Cell> cells;
    // Cells in line with the base come up twice, which makes them likelier.
    const auto add = [&](int row, int col) {
        for (const Cell cell : {Cell{base.row + row, base.col + col}, Cell{base.row + row, base.col - col},
                                Cell{base.row - row, base.col + col}, Cell{base.row - row, base.col - col}}) {
            if (CardsOfRun::CheckRange(cell) && isFree[Index(cell)]) cells.push_back(cell);
        }
    };
    // One number is a reach: row and column steps together come to at most that. From base {1,1},
    // a reach of 1 gives {1,2}, {1,0}, {2,1} and {0,1}; the base itself drops out, as a role has
    // taken it.
    if (distance.size() == 1) {
        for (int row = 0; row <= distance[0]; ++row) {
            for (int col = 0; col <= distance[0] - row; ++col) add(row, col);
        }
    } else if (distance.size() >= 2) {
        // Two numbers are an exact offset, mirrored in both directions. From base {0,0}, the
        // offset {1,2} leaves only the cell {1,2} on the board.
        add(distance[0], distance[1]);
    }
    return cells;
}

void FirstDeal::PlaceRelative() {
    for (const FixedNode* node : relativeNodes) {
        const std::vector<Cell> cells = AroundBase(node->pos);
        if (cells.empty()) {
            // With no free cell at that distance, the node joins the random ones, which are placed
            // in the next stage.
            randomNodes.push_back(node);
            continue;
        }
        const Cell cell = RandomTools::RandomOne(cells, &random);
        Take(cell);
        Make(*node, cell);
    }
}

void FirstDeal::PlaceRandom() {
    for (const FixedNode* node : randomNodes) {
        for (int i = 0; i < node->count; ++i) {
            // Cells that stay empty are counted generously.
            if (node->dataId == Nothing && CellsLeft() <= 0) break;
            const std::optional<Cell> cell = TakeRandom();
            if (!cell) break;
            Make(*node, *cell);
        }
    }
}

void FirstDeal::PlaceMonsters() {
    const IntScoreNode* wanted = RandomTools::ChoiceByScore(level.monsterCountCfg, &random);
    if (!wanted || wanted->key <= 0) return;
    const auto standing = std::count_if(entries.begin(), entries.end(),
                                        [](const Entry& entry) { return entry.card && entry.card->IsMonster(); });
    // Monsters from the configured nodes count towards the number: 5 wanted and 2 standing leave 3
    // to draw.
    const int missing = wanted->key - static_cast<int>(standing);
    if (missing <= 0) return;
    for (const MonsterPtr& monster : generator.GetNextMonster(missing, {}, &monsterCount)) PutAnywhere(monster);
}

void FirstDeal::PlaceCards() {
    if (CellsLeft() <= 0) return;
    // The amount is read once, before the loop starts to fill cells. If the generator gives fewer
    // cards, FillUp covers the rest.
    for (const NormalCardPtr& card : generator.GetNextCard(CellsLeft(), {}, &cardCount)) PutAnywhere(card);
}

void FirstDeal::FillUp() {
    const std::vector<RandomNode> nodes = level.RandomNodes();
    // Each pass takes one free cell, even if GetNodeData gives no card, so the loop is bound to
    // end.
    while (CellsLeft() > 0 && !FreeCells().empty()) {
        engine::Log::Error("刷新数量不够,随机刷新所有物品，当前数量:" + std::to_string(roles.size() + entries.size()));
        const RandomNode* node = RandomTools::ChoiceByScore(nodes, &random);
        // A level that has nothing to draw keeps its cells empty.
        if (!node) break;
        PutAnywhere(generator.GetNodeData(*node));
    }
}

}  // namespace duskvale
