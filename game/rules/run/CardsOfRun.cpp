/*
 * Holds the cards of a run on a grid of cells and answers the rules' questions about them: which
 * cards match a filter, where a card may go, who is whose enemy, whose turn it is. The grid,
 * hideCards and roleInfoList hold the cards, while _allCard finds them by dataId and has to be
 * kept in step with them. Queries walk the grid row by row and change nothing. Changes to the
 * board go through SetData or write the cells directly, set the card's own position along with the
 * cell, and raise version, by which BoardPresence notices that its views are out of date.
 */
#include "game/rules/run/CardsOfRun.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

constexpr std::array AllDirs = {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left};

// Row by row, left to right: (0,0), (0,1) and so on. The order of the query results, and the order
// in which AddCards draws from the generator, both rest on it.
template <class F>
void EachCell(F call) {
    for (int row = 0; row < CardsOfRun::RowCount; ++row) {
        for (int col = 0; col < CardsOfRun::ColCount; ++col) call(Cell{row, col});
    }
}

// The cards that have been put together from lists, each number once.
void AddOnce(std::vector<CardPtr>& cards, const CardPtr& card) {
    // Two objects with one dataId count as the same card. The one already in the list stays, so
    // whatever was put in first wins.
    const bool isThere = std::any_of(cards.begin(), cards.end(), [&card](const CardPtr& held) {
        return held == card || held->dataId == card->dataId;
    });
    if (!isThere) cards.push_back(card);
}

}  // namespace

// Null for a cell outside the board, so callers may pass a neighbour's cell without checking it. A
// dead card that still lies in its cell is given only with includeDead.
CardPtr CardsOfRun::GetBaseData(Cell cell, bool includeDead) const {
    if (!CheckRange(cell)) return nullptr;
    const CardPtr& card = At(cell);
    return card && card->isDead && !includeDead ? nullptr : card;
}

CardPtr CardsOfRun::GetCardByDataId(int dataId) const {
    const auto found = _allCard.find(dataId);
    return found == _allCard.end() ? nullptr : found->second;
}

// Dead cards are included unless the filter rejects them; without a filter every occupied cell
// counts.
std::vector<CardPtr> CardsOfRun::GetBaseData(const std::function<bool(const BaseData&)>& filter) const {
    std::vector<CardPtr> cards;
    EachCell([&](Cell cell) {
        const CardPtr& card = At(cell);
        if (card && (!filter || filter(*card))) cards.push_back(card);
    });
    return cards;
}

// Decides by groupType first; only Default goes on to dataType, targetID and the types. The user
// matters only for AllEnemy and CardUser. With a null user AllEnemy gives an empty list, since
// CheckIsEnemy is false for null.
std::vector<CardPtr> CardsOfRun::GetBaseData(const CardFilterCfg& cfg, const CardPtr& user) const {
    const auto living = [this](const auto& filter) {
        return GetBaseData([&filter](const BaseData& card) { return !card.isDead && filter(card); });
    };
    const auto isNormalCard = [](const BaseData& card) { return !card.IsRole() && !card.IsMonster(); };
    const auto hasSubType = [&cfg](const BaseData& card) { return cfg.subType == -1 || card.SubType() == cfg.subType; };
    const auto isWanted = [&cfg](const BaseData& card) { return cfg.includeBoss == 1 || !card.IsBoss(); };

    switch (cfg.groupType) {
        case TargetGroupSelectorType::AllEnemy: {
            std::vector<CardPtr> cards = GetAllEffectCard(false);
            std::erase_if(cards, [&](const CardPtr& card) { return !CheckIsEnemy(card, user); });
            return cards;
        }
        case TargetGroupSelectorType::CardUser:
            // Given as it is, even if the user is dead or stands on no cell.
            return {user};
        case TargetGroupSelectorType::AllCardExceptRoleAndBoss:
            return living([](const BaseData& card) { return !card.IsRole() && !card.IsBoss(); });
        case TargetGroupSelectorType::Default:
            break;
    }
    // A targetID above 0 names one kind of card and overrides the sub type, main type and boss
    // conditions. A boss asked for by its id is therefore found even when includeBoss is 0.
    const bool hasTarget = cfg.targetID > 0;
    switch (cfg.dataType) {
        case static_cast<int>(CardDataType::Role):
            return living(
                [&](const BaseData& card) { return card.IsRole() && (!hasTarget || card.Id() == cfg.targetID); });
        case static_cast<int>(CardDataType::Monster):
            return living([&](const BaseData& card) {
                if (!card.IsMonster()) return false;
                return hasTarget ? card.Id() == cfg.targetID : hasSubType(card) && isWanted(card);
            });
        // Any living card, roles too; bosses only when includeBoss is 1.
        case -1:
            return living(isWanted);
        default:
            return living([&](const BaseData& card) {
                if (hasTarget) return isNormalCard(card) && card.Id() == cfg.targetID;
                // Without a main type any living card that is neither role nor monster will do,
                // and subType is not looked at.
                if (cfg.mainType == CardType::None) return isNormalCard(card);
                return card.DataType() == cfg.mainType && hasSubType(card);
            });
    }
}

std::vector<MonsterPtr> CardsOfRun::GetMonsters(const std::function<bool(const BaseMonster&)>& filter) const {
    std::vector<MonsterPtr> monsters;
    EachCell([&](Cell cell) {
        const CardPtr& card = At(cell);
        if (!card || card->isDead || !card->IsMonster()) return;
        // The cast is unchecked and holds only because IsMonster was tested just before.
        auto monster = std::static_pointer_cast<BaseMonster>(card);
        if (!filter || filter(*monster)) monsters.push_back(std::move(monster));
    });
    return monsters;
}

std::vector<NormalCardPtr> CardsOfRun::GetNormalCards(const std::function<bool(const NormalCard&)>& filter) const {
    std::vector<NormalCardPtr> cards;
    EachCell([&](Cell cell) {
        const CardPtr& card = At(cell);
        // What is neither monster nor role is taken to be a NormalCard; the unchecked cast below
        // depends on it.
        if (!card || card->isDead || card->IsMonster() || card->IsRole()) return;
        auto normal = std::static_pointer_cast<NormalCard>(card);
        if (!filter || filter(*normal)) cards.push_back(std::move(normal));
    });
    return cards;
}

std::vector<CardPtr> CardsOfRun::GetRowCards(int row) const {
    std::vector<CardPtr> cards;
    for (int col = 0; col < ColCount; ++col) {
        if (CardPtr card = GetBaseData({row, col})) cards.push_back(std::move(card));
    }
    return cards;
}

std::vector<CardPtr> CardsOfRun::GetColCards(int col) const {
    std::vector<CardPtr> cards;
    for (int row = 0; row < RowCount; ++row) {
        if (CardPtr card = GetBaseData({row, col})) cards.push_back(std::move(card));
    }
    return cards;
}

std::vector<CardPtr> CardsOfRun::GetAllEffectCard(bool includeHide) const {
    std::vector<CardPtr> cards = GetBaseData([](const BaseData& card) { return !card.isDead; });
    // Hidden cards come after those of the board and are not tested for death. One whose dataId is
    // already listed from the board is left out.
    if (includeHide) {
        for (const CardPtr& card : hideCards) AddOnce(cards, card);
    }
    return cards;
}

// A dead card gives up its cell, but a dead role keeps it. The cell must be on the board, as
// nothing here checks it.
bool CardsOfRun::IsFree(Cell cell) const {
    const CardPtr& card = At(cell);
    return !card || (card->isDead && !card->IsRole());
}

// Free cells that hold a dead card or touch an occupied cell. An empty (0,0) is left out while
// (0,1) and (1,0) are empty too. Dead neighbours count as occupied.
std::vector<Cell> CardsOfRun::GetEmptyPos() const {
    std::vector<Cell> cells;
    EachCell([&](Cell cell) {
        const bool isOpen = At(cell) || std::any_of(AllDirs.begin(), AllDirs.end(), [&](MoveDir dir) {
                                return GetBaseData(CardUtils::MoveToNext(cell, dir), true) != nullptr;
                            });
        if (isOpen && IsFree(cell)) cells.push_back(cell);
    });
    return cells;
}

// Unlike GetEmptyPos this also gives cells with living cards in them, so the caller has to deal
// with whoever stands there.
std::vector<Cell> CardsOfRun::GetCanTelepotPos(const BaseData& user) const {
    const Cell me = user.Pos();
    std::vector<Cell> cells;
    EachCell([&](Cell cell) {
        if (cell == me) return;
        const bool isOpen = At(cell) || std::any_of(AllDirs.begin(), AllDirs.end(), [&](MoveDir dir) {
                                const Cell next = CardUtils::MoveToNext(cell, dir);
                                // The user is about to leave its cell, so it does not count as a
                                // neighbour: with the user at (1,1), an empty (0,1) is offered
                                // only if (0,0) or (0,2) holds a card.
                                return next != me && GetBaseData(next, true) != nullptr;
                            });
        if (isOpen) cells.push_back(cell);
    });
    return cells;
}

// The card a role would step onto, or null if it cannot go that way. An empty cell, the edge of
// the board and another role, even a dead one, all block; a floor card blocks unless its
// configuration has canPass. Dead cards other than roles are returned as well.
CardPtr CardsOfRun::CheckMove(const RoleCard& roleCard, MoveDir direction) const {
    if (direction == MoveDir::None) return nullptr;
    CardPtr target = GetBaseData(CardUtils::MoveToNext(roleCard.Pos(), direction), true);
    if (!target || target->IsRole()) return nullptr;
    const bool isFloor = target->DataType() == CardType::Floor;
    const bool isOpen = !isFloor || static_cast<const NormalCard&>(*target).cfg->GetTypeCfg<FloorCardVo>().canPass;
    return isOpen ? target : nullptr;
}

bool CardsOfRun::CheckAround(const RoleCard& roleCard) const {
    return std::any_of(AllDirs.begin(), AllDirs.end(),
                       [&](MoveDir dir) { return CheckMove(roleCard, dir) != nullptr; });
}

// Only roles and monsters fight, and only against a different DataType, so two roles are not
// enemies. Death plays no part.
bool CardsOfRun::CheckIsEnemy(const CardPtr& card1, const CardPtr& card2) const {
    if (!card1 || !card2 || card1 == card2) return false;
    const auto fights = [](const BaseData& card) { return card.IsRole() || card.IsMonster(); };
    return fights(*card1) && fights(*card2) && card1->DataType() != card2->DataType();
}

// Reads roleInfoList and not the grid, so dead roles and roles off the board are included.
std::vector<RolePtr> CardsOfRun::GetRoles(const std::function<bool(const RoleCard&)>& filter) const {
    std::vector<RolePtr> roles;
    for (const RolePtr& role : roleInfoList) {
        if (!filter || filter(*role)) roles.push_back(role);
    }
    return roles;
}

// The first match in the order of roleInfoList. The filter must be set: unlike in GetRoles, an
// empty one would throw when called.
RolePtr CardsOfRun::GetRole(const std::function<bool(const RoleCard&)>& filter) const {
    for (const RolePtr& role : roleInfoList) {
        if (filter(*role)) return role;
    }
    return nullptr;
}

RolePtr CardsOfRun::GetAliveRandomRole() {
    return RandomTools::RandomOne(GetRoles([](const RoleCard& role) { return !role.isDead; }), &Random);
}

RolePtr CardsOfRun::FindCurrentRoleCard() const {
    return GetRole([](const RoleCard& role) { return role.gameState == RoleGameState::Playing; });
}

// Wider than FindCurrentRoleCard: any state between Waiting and TurnEnd counts, not just Playing.
RolePtr CardsOfRun::RoleInTurn() const {
    return GetRole([](const RoleCard& role) {
        return role.gameState != RoleGameState::Waiting && role.gameState != RoleGameState::TurnEnd;
    });
}

RolePtr CardsOfRun::RoleOf(int userId) const {
    return GetRole([userId](const RoleCard& role) { return role.userId == userId; });
}

RolePtr CardsOfRun::FindRoleCard(int id) const {
    return GetRole([id](const RoleCard& role) { return role.Id() == id; });
}

// The common step of placing a card: writes the cell, the card's position and the index together.
// It does not raise version, which is left to the caller, and expects a card that is not null and
// a cell on the board.
bool CardsOfRun::SetData(const CardPtr& card, Cell cell) {
    CardPtr& place = At(cell);
    // A card with a negative dataId may be overwritten even while it lives.
    if (place && place->dataId >= 0 && !IsFree(cell)) {
        engine::Log::Warning("卡片位置" + std::to_string(cell.row) + "," + std::to_string(cell.col) +
                             "不为空，无法替换");
        return false;
    }
    place = card;
    card->SetPos(cell);
    _allCard[card->dataId] = card;
    if (runLogEnabled) RunLog("位置:", cell.row, " ", cell.col, ",设置卡片:", card->GetName());
    return true;
}

bool CardsOfRun::AddCard(const CardPtr& card, Cell cell) {
    if (!card || !CheckRange(cell)) return false;
    // IsFree is asked first because it is stricter than SetData: here a living card with a
    // negative dataId refuses the newcomer too.
    if (!IsFree(cell) || !SetData(card, cell)) {
        if (runLogEnabled) RunLog("添加卡片[", card->GetName(), "]到:", cell.row, ",", cell.col, "失败");
        return false;
    }
    RunLog("添加卡片", cell.row, ",", cell.col, "成功");
    ++version;
    return true;
}

// Fills only cells that hold nothing; dead cards keep theirs. The generator is asked once for each
// such cell, and where it gives null the cell stays empty. Version rises even if nothing was
// added.
std::vector<CardPtr> CardsOfRun::AddCards() {
    std::vector<CardPtr> added;
    EachCell([&](Cell cell) {
        if (At(cell)) return;
        const CardPtr card = cardGenerator->GetNextToMap();
        if (card && SetData(card, cell)) added.push_back(card);
    });
    ++version;
    return added;
}

// Taken by value, because callers such as ForceReplaceCard pass a reference to the cell itself,
// which is emptied here while the card is still needed. A card off the board is left alone, index
// entry included. A removed role stays in roleInfoList.
void CardsOfRun::RemoveCard(CardPtr card) {
    if (!CheckRange(card->Pos())) return;
    if (runLogEnabled) RunLog("移除卡片[", card->GetName(), "]:", card->row, ",", card->col);
    // A dead card may have lost its cell to a new one through AddCard; removing it later must not
    // take the newcomer away.
    if (At(card->Pos()) == card) At(card->Pos()) = nullptr;
    _allCard.erase(card->dataId);
    ++version;
}

// Fails without any change if the old card no longer stands in its cell. Once RemoveCard has
// emptied the cell SetData cannot refuse, so its result is not looked at. The new card must not be
// null.
bool CardsOfRun::ReplaceCard(const CardPtr& oldCard, const CardPtr& newCard) {
    const Cell cell = oldCard->Pos();
    if (!CheckRange(cell) || At(cell) != oldCard) return false;
    RemoveCard(oldCard);
    SetData(newCard, cell);
    ++version;
    return true;
}

// Clears the cell whoever stands there, living roles included. A null newCard just leaves it
// empty.
bool CardsOfRun::ForceReplaceCard(Cell cell, const CardPtr& newCard) {
    if (!CheckRange(cell)) return false;
    if (const CardPtr& card = At(cell)) RemoveCard(card);
    if (newCard) SetData(newCard, cell);
    ++version;
    return true;
}

void CardsOfRun::ExchangeCard(const CardPtr& card1, const CardPtr& card2) {
    // Both positions are read before anything is written, since SetPos would change them. Each
    // card is expected to stand in the cell it names.
    const Cell first = card1->Pos();
    const Cell second = card2->Pos();
    if (!CheckRange(first) || !CheckRange(second)) return;
    At(first) = card2;
    At(second) = card1;
    card1->SetPos(second);
    card2->SetPos(first);
    ++version;
}

// Empties the grid only; hideCards and roleInfoList stay as they are.
void CardsOfRun::RemoveAllCards() {
    EachCell([&](Cell cell) {
        if (const CardPtr card = std::exchange(At(cell), nullptr)) _allCard.erase(card->dataId);
    });
    ++version;
}

// Roles and empty cells stay where they are, and the other cards, dead ones too, change places
// among themselves. The list and the loop below pick by the same condition, so `next` runs out
// exactly with the last place: five cards for five cells.
void CardsOfRun::Shuffle() {
    std::vector<CardPtr> cards = GetBaseData([](const BaseData& card) { return !card.IsRole(); });
    RandomTools::Shuffle(cards, &Random);
    auto next = cards.begin();
    EachCell([&](Cell cell) {
        CardPtr& place = At(cell);
        if (!place || place->IsRole()) return;
        place = *next++;
        place->SetPos(cell);
    });
    ++version;
}

// A held card with the same dataId is replaced in its place, so the list keeps its order and has
// no second entry for that number. Version does not change, as the grid is untouched.
void CardsOfRun::AddIntoHideCard(const CardPtr& card) {
    _allCard[card->dataId] = card;
    for (CardPtr& held : hideCards) {
        if (held->dataId == card->dataId) {
            held = card;
            return;
        }
    }
    hideCards.push_back(card);
}

// By value, since the argument may be the very element of hideCards that is erased here.
void CardsOfRun::RemoveFromHideCard(CardPtr card) {
    _allCard.erase(card->dataId);
    const auto found = std::find_if(hideCards.begin(), hideCards.end(),
                                    [&card](const CardPtr& held) { return held->dataId == card->dataId; });
    if (found != hideCards.end()) hideCards.erase(found);
}

// Builds the index anew from the grid and the lists, needed when these were filled without the
// methods above. Null entries are dropped first, because GetRoles and GetAllEffectCard use the
// elements unchecked. Where two objects share a dataId the later one wins, so a role in
// roleInfoList comes before one in the grid.
void CardsOfRun::IndexCards() {
    std::erase(roleInfoList, nullptr);
    std::erase(hideCards, nullptr);
    _allCard.clear();
    const auto add = [this](const auto& cards) {
        for (const auto& card : cards)
            if (card) _allCard[card->dataId] = card;
    };
    for (const auto& row : data) add(row);
    add(hideCards);
    add(roleInfoList);
    // Cards in hand stand on no cell, so they enter the index through their roles.
    for (const RolePtr& role : roleInfoList) add(role->handCards);
}

}  // namespace duskvale
