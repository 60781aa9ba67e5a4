#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"

// What the card generator deals a board and a store from. Built from the records of each game mode.
namespace duskvale {

struct ChapterLvCfg;
struct DailyChallengeCfg;
struct DailyCardNode;
struct EndlessCfg;
struct MapStoreDetail;
struct PvpMapConfig;

// Something that is drawn by weight; only positive weights count.
struct ScoreNode {
    int score = 0;
};

struct IntScoreNode : ScoreNode {
    int key = 0;
    IntScoreNode() = default;
    IntScoreNode(int key, int score) : ScoreNode{score}, key(key) {}
    void Members(engine::JsonMembers& json) {
        json("score", score);
        json("key", key);
    }
};

// A weighted card, monster or group of them.
struct RandomNode : ScoreNode {
    enum Type { Monster = 0, Card = 1, DeckCard = 12 };
    // 0 for a group.
    int cardId = 0;
    // 0: the run's level of that card, and level 1 for a monster.
    int cardLv = 0;
    // Drawn only while fewer of its cards stand on the board; 0 or less sets no cap.
    int max = 0;
    int type = Monster;
    // A group's members: one is drawn by weight, its cardId is created with this node's type and level.
    std::vector<RandomNode> nodes;
    void Members(engine::JsonMembers& json) {
        json("score", score);
        json("cardId", cardId);
        json("cardLv", cardLv);
        json("max", max);
        json("type", type);
        json("nodes", nodes);
    }
};

enum class CardGenerateType { Random = 0, Absolute = 1, Relative = 2 };

// A placed card of the first board.
struct FixedNode {
    // A CardDataType.
    int dataType = 0;
    // -1 keeps the cell empty.
    int dataId = 0;
    int dataLv = 0;
    int count = 0;
    CardGenerateType posType = CardGenerateType::Random;
    // Absolute: row and column. Relative: a distance, or a row and a column offset.
    std::vector<int> pos;
    void Members(engine::JsonMembers& json) {
        json("dataType", dataType);
        json("dataId", dataId);
        json("dataLv", dataLv);
        json("count", count);
        json("posType", posType);
        json("pos", pos);
    }
};

struct LvConfigVo {
    // Weighted numbers of monsters for the first board.
    std::vector<IntScoreNode> monsterCountCfg;
    bool isBossLv = false;
    bool autoPass = false;
    std::vector<FixedNode> mustNodes;
    std::vector<RandomNode> monsterNodes;
    std::vector<RandomNode> cardNodes;

    // The monster nodes, then the card nodes.
    std::vector<RandomNode> RandomNodes() const;
    std::string ToString() const;

    static LvConfigVo CreateLevelCfg(const ChapterLvCfg& level);
    static LvConfigVo CreateEndlessCfg(const EndlessCfg& floor);
    static LvConfigVo CreatePvpCfg(const PvpMapConfig& map);
    static LvConfigVo CreateDailyCfg(const DailyChallengeCfg& challenge);

    // "3:1,4:2" is three monsters with weight 1 or four with weight 2; a lone "5" weighs 1; nothing means seven.
    // An entry that is no number is logged and left out.
    static std::vector<IntScoreNode> ParseMonsterCount(const std::string& text);

    void Members(engine::JsonMembers& json) {
        json("monsterCountCfg", monsterCountCfg);
        json("isBossLv", isBossLv);
        json("autoPass", autoPass);
        json("mustNodes", mustNodes);
        json("monsterNodes", monsterNodes);
        json("cardNodes", cardNodes);
    }

  private:
    void ParseFromMapCardConfig(int mapCardCfg);
};

// The weighted offers of each slot of the in-run store.
class StoreCfgVo {
  public:
    static StoreCfgVo Create(const std::vector<MapStoreDetail>& rows);
    static StoreCfgVo Create(const std::vector<DailyCardNode>& nodes);

    // A slot without offers of its own shows those of the nearest configured slot below it, else of the lowest one.
    std::vector<RandomNode> GetSiteNodes(int site) const;

  private:
    std::map<int, std::vector<RandomNode>> _cfg;
};

}  // namespace duskvale
