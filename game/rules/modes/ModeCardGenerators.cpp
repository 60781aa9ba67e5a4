#include "game/rules/modes/ModeCardGenerators.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/Cfgm.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

const ChapterLvCfg* NowLevel() {
    const LevelMapData& run = *LevelMapData::Instance();
    return ChapterCfgManager::GetLvCfg(run.chapterId, run.nodeNo, run.levelDifficultyMode, run.mapLevel);
}

const EndlessCfg* NowFloor() {
    const EndLessMapData& run = *EndLessMapData::Instance();
    RunLog("获取章节:", run.chapterId, ",层数:", run.nodeNo);
    return ChapterCfgManager::GetEndlessCfg(run.chapterId, run.nodeNo);
}

// Two roles in opposite corners, with a monster on every other cell.
LvConfigVo FixedPvpBoard() {
    const auto fixed = [](CardDataType type, int id, int row, int col) {
        return FixedNode{static_cast<int>(type), id, 1, 1, CardGenerateType::Absolute, {row, col}};
    };
    const auto random = [](int type, int id, int lv, int score) {
        RandomNode node;
        node.type = type;
        node.cardId = id;
        node.cardLv = lv;
        node.score = score;
        return node;
    };
    LvConfigVo board;
    board.mustNodes = {fixed(CardDataType::Role, 0, 0, 0), fixed(CardDataType::Role, 0, 3, 3)};
    // The fourteen kinds from the archer on.
    int id = MonsterIds::ShadowArcher;
    for (int col = 0; col < BaseMapData::ColCount; ++col) {
        for (int row = 0; row < BaseMapData::RowCount; ++row) {
            const bool isRoleCell = row == col && (row == 0 || row == 3);
            if (!isRoleCell) board.mustNodes.push_back(fixed(CardDataType::Monster, id++, row, col));
        }
    }
    board.cardNodes = {random(RandomNode::Card, CardIds::YinCha, 5, 2),
                       random(RandomNode::Card, CardIds::YingGuangCao, 5, 2),
                       random(RandomNode::Card, CardIds::MoFaShu, 5, 3)};
    for (int i = 0; i < 3; ++i)
        board.monsterNodes.push_back(random(RandomNode::Monster, MonsterIds::VoidSwordsman + i, 1, 1));
    return board;
}

bool CanBeSuper(const RandomNode& node) {
    const MonsterVo* monster = node.type == RandomNode::Monster ? CardTables::GetMonster(node.cardId) : nullptr;
    return monster && monster->canBeSuper;
}

}  // namespace

LvConfigVo LevelCardGenerator::GetNowLevelConfig() {
    const LevelMapData& run = *LevelMapData::Instance();
    RunLog("当前章节:", run.chapterId, ",关卡:", run.nodeNo);
    const ChapterLvCfg* level = NowLevel();
    return level ? level->GetLvConfig() : LvConfigVo();
}

StoreCfgVo LevelCardGenerator::GetNowStore() {
    const ChapterLvCfg* level = NowLevel();
    const StoreCfgVo* store = level ? level->GetStoreCfg() : nullptr;
    return store ? *store : StoreCfgVo();
}

std::pair<std::vector<int>, std::vector<int>> LevelCardGenerator::AllLevels() const {
    std::pair<std::vector<int>, std::vector<int>> ids;
    const LevelMapData& run = *LevelMapData::Instance();
    const ChapterNodeVo* node = ChapterCfgManager::GetChapterNode(run.chapterId, run.nodeNo);
    const auto difficulty = static_cast<std::size_t>(run.levelDifficultyMode);
    if (!node || difficulty >= node->lvArray.size()) return ids;
    for (const auto& level : node->lvArray[difficulty]) CollectIds(level->GetLvConfig(), ids.first, ids.second);
    return ids;
}

void EndlessCardGenerator::NewGame(TinyMT32Random& random, const std::vector<int>& cardIds) {
    BaseCardGenerator::NewGame(random, cardIds);
    if (std::ranges::none_of(_vo.monsterNodes, CanBeSuper)) engine::Log::Error("没有找到可进化为精英怪的怪物");
}

LvConfigVo EndlessCardGenerator::GetNowLevelConfig() {
    const EndlessCfg* floor = NowFloor();
    return floor ? floor->GetLvCfgVo() : LvConfigVo();
}

StoreCfgVo EndlessCardGenerator::GetNowStore() {
    const EndlessCfg* floor = NowFloor();
    const StoreCfgVo* store = floor ? floor->GetStoreCfg() : nullptr;
    return store ? *store : StoreCfgVo();
}

std::vector<int> EndlessCardGenerator::GetCards() {
    std::vector<int> cards = BaseCardGenerator::GetCards();
    cards.push_back(CardIds::WuJinNengLi);
    return cards;
}

CardPtr EndlessCardGenerator::GetNextToMap(Counts& cardCount, Counts& monsterCount) {
    const EndLessMapData& run = *EndLessMapData::Instance();
    const std::vector<const RandomNode*> all = Eligible(cardCount, monsterCount);
    std::vector<const RandomNode*> nodes;
    if (run.CheckNeedSuperMonster()) {
        for (const RandomNode* node : all) {
            if (CanBeSuper(*node)) nodes.push_back(node);
        }
    }
    RandomNode buff;
    buff.type = RandomNode::Card;
    buff.cardId = CardIds::WuJinNengLi;
    buff.max = buff.score = 1;
    if (nodes.empty() && run.CheckNeedBuff() && CheckCount(buff, cardCount, monsterCount)) nodes.push_back(&buff);
    if (nodes.empty()) nodes = all;
    if (nodes.empty()) {
        engine::Log::Error("找不到可刷新数据");
        for (const auto* list : {&_vo.monsterNodes, &_vo.cardNodes}) {
            for (const RandomNode& node : *list) nodes.push_back(&node);
        }
    }
    return Draw(nodes, cardCount, monsterCount);
}

LvConfigVo PvpCardGenerator::GetNowLevelConfig() {
    const PvpMapConfig* map = Cfgm::GetPvpMap(mapId);
    if (!map) {
        engine::Log::Error("没有找到地图配置");
        return FixedPvpBoard();
    }
    LvConfigVo board = LvConfigVo::CreatePvpCfg(*map);
    // Each side knows only its own deck, so a board with deck cards would not be the same for both.
    std::erase_if(board.cardNodes, [](const RandomNode& node) { return node.type == RandomNode::DeckCard; });
    return board;
}

}  // namespace duskvale
