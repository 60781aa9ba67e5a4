#include "game/data/config/ChapterCfg.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/FromBundle.h"

namespace duskvale {
namespace {

constexpr int TutorialChapter = -1;

FromBundle<OrderedMap<int, ChapterInfoCfg>> _allChapters("chapterCfg");

FixedNode Role(int row, int column) {
    return {static_cast<int>(CardDataType::Role), 0, 0, 0, CardGenerateType::Absolute, {row, column}};
}
FixedNode Monster(int id, int row, int column) {
    return {static_cast<int>(CardDataType::Monster), id, 0, 1, CardGenerateType::Absolute, {row, column}};
}
FixedNode Card(int id, int row, int column) {
    return {static_cast<int>(CardDataType::Card), id, 0, 1, CardGenerateType::Absolute, {row, column}};
}
FixedNode Cards(int id, int count) {
    return {static_cast<int>(CardDataType::Card), id, 0, count, CardGenerateType::Absolute, {}};
}
FixedNode Empty(int count) {
    return {static_cast<int>(CardDataType::Card), -1, 0, count, CardGenerateType::Random, {}};
}
RandomNode Weighted(RandomNode::Type type, int id, int max) {
    RandomNode node;
    node.score = 10;
    node.cardId = id;
    node.max = max;
    node.type = type;
    return node;
}

ChapterInfoCfg MakeTutorial() {
    const std::vector<std::pair<int, std::vector<FixedNode>>> boards = {
        {2, {Role(1, 1), Monster(2, 1, 2), Monster(2, 1, 3), Empty(13)}},
        {2, {Role(1, 3), Card(1, 1, 2), Monster(2, 1, 1), Empty(13)}},
        {3, {Role(1, 0), Card(7, 1, 1), Monster(2, 1, 2), Monster(2, 1, 3), Empty(14)}},
        {5,
         {Role(1, 1), Monster(1, 1, 2), Monster(1, 1, 3), Monster(1, 2, 3), Monster(2, 3, 3), Card(17, 3, 2),
          Card(17, 0, 3), Empty(14)}},
        {10, {Role(1, 3), Card(17, 1, 2), Cards(17, 7), Cards(1, 7)}},
        {0, {Role(0, 3), Monster(64, 3, 0)}},
    };
    ChapterNodeVo node;
    node.chapterId = TutorialChapter;
    node.no = 1;
    node.lvArray.emplace_back();
    for (const auto& [step, cards] : boards) {
        auto level = std::make_shared<GuideLvCfg>();
        level->chapterId = TutorialChapter;
        level->chapterNodeId = 1;
        level->lv = static_cast<int>(node.lvArray[0].size()) + 1;
        level->step = step;
        level->initMonster = "15";
        level->fixedNodes = cards;
        node.lvArray[0].push_back(level);
    }
    auto& boss = static_cast<GuideLvCfg&>(*node.lvArray[0].back());
    boss.initMonster.clear();
    boss.monsterCount = 4;
    boss.isBossLv = true;
    boss.autoPass = true;
    boss.monsterNodes = {Weighted(RandomNode::Monster, 1, 2)};
    boss.cardNodes = {Weighted(RandomNode::Card, 7, 0), Weighted(RandomNode::Card, 17, 0),
                      Weighted(RandomNode::Card, 37, 0)};

    ChapterInfoCfg chapter;
    chapter.chapterId = TutorialChapter;
    chapter.nodes.push_back(std::move(node));
    return chapter;
}

void AddNew(std::vector<int>& cards, const std::vector<int>& more) {
    for (const int card : more) {
        if (std::find(cards.begin(), cards.end(), card) == cards.end()) cards.push_back(card);
    }
}

const StoreCfgVo* StoreOf(int record) {
    const MapStoreCfg* store = CfgManager::GetMapStoreCfg(record == 0 ? 1 : record);
    return store ? &store->ToStoreVo() : nullptr;
}

}  // namespace

std::vector<int> ChapterLvCfg::UnlockCard(bool withExclusive) const {
    std::vector<int> cards;
    for (const UnlockInfo& unlock : unlockCards) {
        if (withExclusive || !unlock.exclusive) cards.push_back(unlock.cardId);
    }
    return cards;
}

std::vector<int> ChapterNodeVo::UnlockCard() const {
    std::vector<int> cards;
    for (const auto& levels : lvArray) {
        for (const auto& level : levels) AddNew(cards, level->UnlockCard());
    }
    return cards;
}

std::vector<int> ChapterInfoCfg::PubUnlockCard() const {
    std::vector<int> cards;
    for (const ChapterNodeVo& node : nodes) AddNew(cards, node.UnlockCard());
    return cards;
}

const StoreCfgVo* ChapterLvCfg::GetStoreCfg() const {
    return StoreOf(storeCfg);
}

const StoreCfgVo* EndlessCfg::GetStoreCfg() const {
    return StoreOf(storeConfig);
}

LvConfigVo GuideLvCfg::GetLvConfig() const {
    LvConfigVo cfg;
    cfg.monsterCountCfg = {{monsterCount, 1}};
    cfg.isBossLv = isBossLv;
    cfg.autoPass = autoPass;
    cfg.mustNodes = fixedNodes;
    cfg.monsterNodes = monsterNodes;
    cfg.cardNodes = cardNodes;
    return cfg;
}

const ChapterInfoCfg* ChapterCfgManager::GetChapterInfo(int chapterId) {
    if (chapterId < 0) {
        static ChapterInfoCfg tutorial = MakeTutorial();
        if (chapterId != TutorialChapter) return nullptr;
        // The tutorial plays in the scene of the first chapter.
        if (const ChapterInfoCfg* first = GetChapterInfo(1)) {
            tutorial.bg = first->bg;
            tutorial.fg = first->fg;
            tutorial.bgm = first->bgm;
        }
        return &tutorial;
    }
    const ChapterInfoCfg* chapter = _allChapters.Get().Get(chapterId);
    if (!chapter) engine::Log::Error("章节配置加载失败:" + std::to_string(chapterId));
    return chapter;
}

std::vector<const ChapterInfoCfg*> ChapterCfgManager::AllChapter() {
    std::vector<const ChapterInfoCfg*> chapters;
    for (const auto& [id, chapter] : _allChapters.Get()) chapters.push_back(&chapter);
    std::stable_sort(chapters.begin(), chapters.end(),
                     [](const auto* a, const auto* b) { return a->chapterId < b->chapterId; });
    return chapters;
}

const ChapterNodeVo* ChapterCfgManager::GetChapterNode(int chapterId, int node) {
    const ChapterInfoCfg* chapter = GetChapterInfo(chapterId);
    if (!chapter) return nullptr;
    if (node < 1 || node > static_cast<int>(chapter->nodes.size())) {
        engine::Log::Error("章节" + std::to_string(chapterId) + "boss节点" + std::to_string(node) + "加载失败");
        return nullptr;
    }
    return &chapter->nodes[static_cast<std::size_t>(node - 1)];
}

const ChapterLvCfg* ChapterCfgManager::GetLvCfg(int chapterId, int node, LevelDifficultyMode difficulty, int level) {
    const ChapterNodeVo* cfg = GetChapterNode(chapterId, node);
    if (!cfg) return nullptr;
    const auto row = static_cast<std::size_t>(difficulty);
    if (row >= cfg->lvArray.size() || cfg->lvArray[row].empty() || level < 1) {
        engine::Log::Error("未加载到难度配置");
        return nullptr;
    }
    const auto& levels = cfg->lvArray[row];
    return levels[std::min(static_cast<std::size_t>(level), levels.size()) - 1].get();
}

const EndlessCfg* ChapterCfgManager::GetEndlessCfg(int chapterId, int floor) {
    const ChapterInfoCfg* chapter = GetChapterInfo(chapterId);
    if (!chapter || floor < 1 || floor > static_cast<int>(chapter->endless.size())) {
        engine::Log::Error("未找到章节" + std::to_string(chapterId) + "第" + std::to_string(floor) + "层的无尽配置");
        return nullptr;
    }
    return &chapter->endless[static_cast<std::size_t>(floor - 1)];
}

int ChapterCfgManager::EndlessCeng(int chapterId, int floor) {
    for (const ChapterInfoCfg* before : AllChapter()) {
        if (before->chapterId >= chapterId) break;
        if (before->state > 0) floor += static_cast<int>(before->endless.size());
    }
    return floor;
}

}  // namespace duskvale
