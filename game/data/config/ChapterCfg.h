#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/data/config/LevelConfig.h"
#include "game/protocol/records/RewardItemVo.h"

// The story map: chapters, their boss nodes, and the levels of a node at each difficulty.
namespace duskvale {

struct UnlockInfo {
    int cardId = 0;
    bool needShow = false;
    // Only this chapter unlocks the card.
    bool exclusive = false;
    void Members(engine::JsonMembers& json) {
        json("cardId", cardId);
        json("needShow", engine::Flag{needShow});
        json("exclusive", engine::Flag{exclusive});
    }
};

// One board of a node.
struct ChapterLvCfg {
    // The role's steps for the level; 0 or less leaves the role's own step count.
    int step = 0;
    int chapterId = 0;
    int chapterNodeId = 0;
    int lv = 0;
    // Weighted numbers of monsters, see LvConfigVo::ParseMonsterCount.
    std::string initMonster;
    bool isBossLv = false;
    // The level passes by itself when cleared.
    bool autoPass = false;
    std::vector<UnlockInfo> unlockCards;
    int mapCardCfg = 0;
    // 0 means record 1.
    int storeCfg = 0;
    std::map<int, int> monsterLv;

    virtual ~ChapterLvCfg() = default;
    virtual LvConfigVo GetLvConfig() const { return LvConfigVo::CreateLevelCfg(*this); }
    const StoreCfgVo* GetStoreCfg() const;
    // The cards that passing the level unlocks, with or without those that only this chapter does.
    std::vector<int> UnlockCard(bool withExclusive = true) const;

    void Members(engine::JsonMembers& json) {
        json("step", step);
        json("chapterId", chapterId);
        json("chapterNodeId", chapterNodeId);
        json("lv", lv);
        json("initMonster", initMonster);
        json("isBossLv", engine::Flag{isBossLv});
        json("autoPass", engine::Flag{autoPass});
        json("unlockCards", unlockCards);
        json("mapCardCfg", mapCardCfg);
        json("storeCfg", storeCfg);
        json("monsterLv", monsterLv);
    }
};

// A level of the tutorial: its board is given here, not by the tables.
struct GuideLvCfg : ChapterLvCfg {
    std::vector<FixedNode> fixedNodes;
    std::vector<RandomNode> monsterNodes;
    std::vector<RandomNode> cardNodes;
    int monsterCount = 0;

    LvConfigVo GetLvConfig() const override;
};

// One floor of a chapter's endless mode.
struct EndlessCfg {
    int MonsterStrengthStart = 0;
    int chapterId = 0;
    int lvNo = 0;
    // Steps needed for each star.
    std::vector<int> starConfig;
    std::string initMonster;
    int mapCardConfig = 0;
    int storeConfig = 0;
    int storeStep = 0;
    int monsterGrow = 0;
    int superMonsterStep = 0;
    // What each star gives.
    std::vector<std::vector<RewardItemVo>> rewards;

    LvConfigVo GetLvCfgVo() const { return LvConfigVo::CreateEndlessCfg(*this); }
    const StoreCfgVo* GetStoreCfg() const;

    void Members(engine::JsonMembers& json) {
        json("MonsterStrengthStart", MonsterStrengthStart);
        json("chapterId", chapterId);
        json("lvNo", lvNo);
        json("starConfig", starConfig);
        json("initMonster", initMonster);
        json("mapCardConfig", mapCardConfig);
        json("storeConfig", storeConfig);
        json("storeStep", storeStep);
        json("monsterGrow", monsterGrow);
        json("superMonsterStep", superMonsterStep);
        json("rewards", rewards);
    }
};

// One boss node of a chapter.
struct ChapterNodeVo {
    int chapterId = 0;
    int no = 0;
    std::string nodeName;
    std::string res;
    // The levels by difficulty. Shared pointers, because the tutorial's levels are of a class of their own.
    std::vector<std::vector<std::shared_ptr<ChapterLvCfg>>> lvArray;
    // First-clear rewards by difficulty.
    std::vector<std::vector<RewardItemVo>> fReward;

    // Those of all its levels, each once.
    std::vector<int> UnlockCard() const;
    // Only Nightmare has a picture of its own. Each has one more that shows it chosen.
    std::string GetIconRes(LevelDifficultyMode difficulty, bool isChosen = false) const {
        return "gk_" + res + (difficulty == LevelDifficultyMode::Nightmare ? "_H" : "") + (isChosen ? "_L" : "");
    }

    void Members(engine::JsonMembers& json) {
        json("chapterId", chapterId);
        json("no", no);
        json("nodeName", nodeName);
        json("res", res);
        json("lvArray", lvArray);
        json("fReward", fReward);
    }
};

struct ChapterInfoCfg {
    int chapterId = 0;
    std::string name;
    // Background, foreground and music of the chapter's scene.
    std::string bg;
    std::string fg;
    std::string bgm;
    std::string cover;
    int cost = 0;
    int state = 0;
    std::vector<ChapterNodeVo> nodes;
    std::vector<EndlessCfg> endless;

    int Id() const { return chapterId; }
    // Those of all its nodes, each once.
    std::vector<int> PubUnlockCard() const;

    void Members(engine::JsonMembers& json) {
        json("chapterId", chapterId);
        json("name", name);
        json("bg", bg);
        json("fg", fg);
        json("bgm", bgm);
        json("cover", cover);
        json("cost", cost);
        json("state", state);
        json("nodes", nodes);
        json("endless", endless);
    }
};

// The chapters of the table "chapterCfg" and the built-in tutorial, chapter -1. Nodes, levels and floors are numbered
// from 1. What is unknown is logged and answered with null.
class ChapterCfgManager {
  public:
    static const ChapterInfoCfg* GetChapterInfo(int chapterId);
    // In ascending id, without the tutorial.
    static std::vector<const ChapterInfoCfg*> AllChapter();
    static const ChapterNodeVo* GetChapterNode(int chapterId, int node);
    // A level past the end is the last one.
    static const ChapterLvCfg* GetLvCfg(int chapterId, int node, LevelDifficultyMode difficulty, int level);
    static const EndlessCfg* GetEndlessCfg(int chapterId, int floor);
    // The number under which players know an endless floor: it runs on over all chapters.
    static int EndlessCeng(int chapterId, int floor);
};

}  // namespace duskvale
