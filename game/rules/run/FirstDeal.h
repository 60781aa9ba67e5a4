#pragma once
#include <array>
#include <optional>
#include <vector>

#include "game/rules/run/BaseCardGenerator.h"

namespace duskvale {

// Deals the first board of a level: the roles, the configured cards, the level's number of monsters, and cards for the
// cells that are left. Every draw comes from the run's generator, so that all who play the seed see the same board.
class FirstDeal {
  public:
    FirstDeal(BaseCardGenerator& generator, const LvConfigVo& level, TinyMT32Random& random);
    // The roles, then the cards in the order in which they were made; none for a cell that stays empty.
    std::vector<CardPtr> Deal();

  private:
    void PlaceFixed();
    void PlaceRoles();
    void PlaceRelative();
    void PlaceRandom();
    void PlaceMonsters();
    void PlaceCards();
    void FillUp();

    void Make(const FixedNode& node, Cell cell);
    void Put(const CardPtr& card, Cell cell);
    void PutAnywhere(const CardPtr& card);

    bool Take(Cell cell);
    std::vector<Cell> FreeCells() const;
    // One draw; none when the board is full.
    std::optional<Cell> TakeRandom();
    std::vector<Cell> AroundBase(const std::vector<int>& distance) const;
    int CellsLeft() const;

    struct Entry {
        CardPtr card;
        Cell cell;
    };

    BaseCardGenerator& generator;
    const LvConfigVo& level;
    TinyMT32Random& random;
    std::vector<CardPtr> roles;
    // Roles that have a cell.
    std::size_t placedRoles = 0;
    // Relative nodes stand around it: the cell of a role.
    Cell base;
    std::array<bool, 16> isFree;
    std::vector<Entry> entries;
    std::vector<const FixedNode*> relativeNodes;
    std::vector<const FixedNode*> randomNodes;
    BaseCardGenerator::Counts cardCount;
    BaseCardGenerator::Counts monsterCount;
};

}  // namespace duskvale
