#pragma once
#include <array>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "game/framework/base/TinyMT32Random.h"
#include "game/rules/Fwd.h"

namespace duskvale {

class BaseCardGenerator;
struct CardFilterCfg;

// The cards of one run: the 4 x 4 board, the roles and the cards that act while off it, and what new ones are drawn
// from. The run model adds the turns and all that a run counts.
class CardsOfRun {
  public:
    static constexpr int RowCount = 4;
    static constexpr int ColCount = 4;

    static bool CheckRange(Cell cell) {
        return cell.row >= 0 && cell.row < RowCount && cell.col >= 0 && cell.col < ColCount;
    }
    // The number of a cell, row by row.
    static int PlaceOf(Cell cell) { return cell.row * ColCount + cell.col; }
    static Cell CellOf(int place) { return {place / ColCount, place % ColCount}; }

    virtual ~CardsOfRun() = default;

    // ---- Searches: all lists go row by row, each row from the left -----------------------------------------------

    // None outside the board, for an empty cell, and for a dead card unless asked for.
    CardPtr GetBaseData(Cell cell, bool includeDead = false) const;
    CardPtr GetCardByDataId(int dataId) const;
    // Dead cards included.
    std::vector<CardPtr> GetBaseData(const std::function<bool(const BaseData&)>& filter = nullptr) const;
    // The cards that an effect's filter selects for its user.
    std::vector<CardPtr> GetBaseData(const CardFilterCfg& filterCfg, const CardPtr& user) const;
    std::vector<MonsterPtr> GetMonsters(const std::function<bool(const BaseMonster&)>& filter = nullptr) const;
    std::vector<NormalCardPtr> GetNormalCards(const std::function<bool(const NormalCard&)>& filter = nullptr) const;
    std::vector<CardPtr> GetRowCards(int row) const;
    std::vector<CardPtr> GetColCards(int col) const;
    // Living cards of the board, then those that act while off it.
    std::vector<CardPtr> GetAllEffectCard(bool includeHide = true) const;
    // Nobody needs the cell: the dead make room, but a fallen role may be revived.
    bool IsFree(Cell cell) const;
    // Cells where a card may be put, and where the user of a teleport may come out.
    std::vector<Cell> GetEmptyPos() const;
    std::vector<Cell> GetCanTelepotPos(const BaseData& user) const;
    // The card that the role would step onto; none when the move is not allowed.
    CardPtr CheckMove(const RoleCard& roleCard, MoveDir direction) const;
    bool CheckAround(const RoleCard& roleCard) const;
    virtual bool CheckIsEnemy(const CardPtr& card1, const CardPtr& card2) const;

    // ---- Roles, in the order of the start record -----------------------------------------------------------------

    std::vector<RolePtr> GetRoles(const std::function<bool(const RoleCard&)>& filter = nullptr) const;
    RolePtr GetRole(const std::function<bool(const RoleCard&)>& filter) const;
    RolePtr GetAliveRandomRole();
    RolePtr FindCurrentRoleCard() const;
    // The same until the turn has gone on to another.
    RolePtr RoleInTurn() const;
    RolePtr RoleOf(int userId) const;
    RolePtr FindRoleCard(int id) const;

    // ---- Changes of the board ------------------------------------------------------------------------------------

    // Puts a card on a free cell. Does not raise the version.
    virtual bool SetData(const CardPtr& card, Cell cell);
    bool AddCard(const CardPtr& card, Cell cell);
    // Fills all empty cells from the generator.
    std::vector<CardPtr> AddCards();
    // What takes a card out of a list takes it by value: the caller's may be the list's own.
    void RemoveCard(CardPtr card);
    // False when the old card does not stand in its own cell.
    bool ReplaceCard(const CardPtr& oldCard, const CardPtr& newCard);
    // Whatever stands there makes way; an empty card clears the cell.
    bool ForceReplaceCard(Cell cell, const CardPtr& newCard);
    void ExchangeCard(const CardPtr& card1, const CardPtr& card2);
    void RemoveAllCards();
    // All cards but the roles change places.
    void Shuffle();
    void AddIntoHideCard(const CardPtr& card);
    void RemoveFromHideCard(CardPtr card);

    // What the run draws by. Each draw is part of the rules.
    TinyMT32Random Random;
    std::shared_ptr<BaseCardGenerator> cardGenerator;
    std::array<std::array<CardPtr, ColCount>, RowCount> data;
    std::vector<RolePtr> roleInfoList;
    // Cards that act while off the board.
    std::vector<CardPtr> hideCards;
    // Rises with every change of who stands where. The board redraws when it shows another one.
    int version = 0;

  protected:
    CardPtr& At(Cell cell) { return data[static_cast<std::size_t>(cell.row)][static_cast<std::size_t>(cell.col)]; }
    const CardPtr& At(Cell cell) const { return const_cast<CardsOfRun*>(this)->At(cell); }
    // After the lists have been read from a snapshot.
    void IndexCards();

    // Every card of the run by its number: board, hands, hidden cards and roles.
    std::unordered_map<int, CardPtr> _allCard;
};

// The cards of the latest run, for those who need no more of it. Run() is the whole.
CardsOfRun& RunCards();

}  // namespace duskvale
