#pragma once
#include <utility>

#include "game/rules/run/BaseCardGenerator.h"

// One card generator for each game mode.
namespace duskvale {

// A node of a chapter, level by level.
class LevelCardGenerator : public BaseCardGenerator {
  public:
    // Of all levels of the node, so that pictures are loaded once.
    std::vector<int> GetMonsterCards() override { return AllLevels().first; }
    std::vector<int> GetCards() override { return AllLevels().second; }

  protected:
    LvConfigVo GetNowLevelConfig() override;
    StoreCfgVo GetNowStore() override;

  private:
    std::pair<std::vector<int>, std::vector<int>> AllLevels() const;
};

// A floor of a chapter's endless mode, with its elite monsters and buff cards.
class EndlessCardGenerator : public BaseCardGenerator {
  public:
    std::vector<int> GetCards() override;
    void NewGame(TinyMT32Random& random, const std::vector<int>& cardIds) override;

  protected:
    LvConfigVo GetNowLevelConfig() override;
    StoreCfgVo GetNowStore() override;
    CardPtr GetNextToMap(Counts& cardCount, Counts& monsterCount) override;
};

// A daily challenge, whose configuration is handed over.
class ChallengeCardGenerator : public BaseCardGenerator {
  public:
    ChallengeCardGenerator(LvConfigVo level, StoreCfgVo store) : level(std::move(level)), store(std::move(store)) {}

  protected:
    LvConfigVo GetNowLevelConfig() override { return level; }
    StoreCfgVo GetNowStore() override { return store; }

  private:
    LvConfigVo level;
    StoreCfgVo store;
};

// The board of a match. An unknown map has a fixed one.
class PvpCardGenerator : public BaseCardGenerator {
  public:
    explicit PvpCardGenerator(int mapId) : mapId(mapId) {}

  protected:
    LvConfigVo GetNowLevelConfig() override;
    // There is no store in a match.
    StoreCfgVo GetNowStore() override { return {}; }

  private:
    int mapId;
};

}  // namespace duskvale
