#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "game/data/config/AttributeValues.h"
#include "game/data/config/LevelConfig.h"
#include "game/framework/base/TinyMT32Random.h"
#include "game/rules/Fwd.h"
#include "game/rules/run/DeckQueue.h"

namespace duskvale {

// Deals everything that enters the board: the first board of a level, refills, deck cards and store offers. Each game
// mode says in a subclass where its configuration comes from.
class BaseCardGenerator {
  public:
    // How many cards of each kind stand on the board.
    using Counts = std::unordered_map<int, int>;
    // Ids to avoid.
    using Except = std::vector<int>;

    virtual ~BaseCardGenerator() = default;

    virtual void NewGame(TinyMT32Random& random, const std::vector<int>& cardIds);
    // The next level of a chapter run.
    void NewLv();
    // All entries of the first board, each with its cell; none where a cell stays empty.
    std::vector<CardPtr> InitMap();

    // What fills an emptied cell, or none.
    CardPtr GetNextToMap();
    std::vector<CardPtr> GetNextToMap(int count);
    MonsterPtr GetNextMonster(const Except& exceptIds = {});
    std::vector<MonsterPtr> GetNextMonster(int count, const Except& exceptIds, Counts* nowMonsterCount = nullptr);
    std::vector<NormalCardPtr> GetNextCard(int count, const Except& exceptIds, Counts* cardCount = nullptr);
    // The next card of the player's deck.
    NormalCardPtr GetNextUserCard(int userId, const Except& exceptIds = {});
    // Any card of the table. None and -1 stand for any type and sub-type.
    NormalCardPtr RandomInAllCard(CardType cardType, int subType, bool forHandCard);
    // A member of a random plan.
    CardPtr RandomInGroup(int groupId, const Except& exceptIds = {});
    // As a card's effect is configured.
    CardPtr RandomData(const CardGenCfg& cardGenCfg, int userId, const Except& exceptIds, bool forHandCard);
    // For each site of the store the place of one of its nodes; -1 where there is nothing to offer.
    std::vector<int> DrawStore();
    // What was drawn so, with none for nothing.
    std::vector<NormalCardPtr> GetStoreCard(const std::vector<int>& drawn);

    // All kinds that the level can produce: their pictures are loaded before it is shown.
    virtual std::vector<int> GetMonsterCards();
    virtual std::vector<int> GetCards();

    // The player's deck. The history keeps it with each step.
    DeckQueue deck;

  protected:
    virtual CardPtr GetNextToMap(Counts& cardCount, Counts& monsterCount);
    virtual LvConfigVo GetNowLevelConfig() = 0;
    // None where there is no store.
    virtual StoreCfgVo GetNowStore() = 0;

    // The random nodes that may be drawn while so many cards stand on the board.
    std::vector<const RandomNode*> Eligible(const Counts& cardCount, const Counts& monsterCount) const;
    bool CheckCount(const RandomNode& node, const Counts& cardCount, const Counts& monsterCount) const;
    CardPtr GetNodeData(const RandomNode& node, const Except& exceptIds = {});
    // Draws one of the nodes, makes its card and counts it.
    CardPtr Draw(const std::vector<const RandomNode*>& nodes, Counts& cardCount, Counts& monsterCount);

    // Adds the kinds that a level's configuration can produce, each once.
    static void CollectIds(const LvConfigVo& cfg, std::vector<int>& monsters, std::vector<int>& cards);

    TinyMT32Random* _random = nullptr;
    LvConfigVo _vo;

  private:
    friend class FirstDeal;
    static constexpr int storeSites = 3;
    static void CountBoard(Counts* cardCount, Counts* monsterCount);
};

}  // namespace duskvale
