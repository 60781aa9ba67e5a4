#include "server/Chapters.h"

#include <algorithm>
#include <utility>

#include "game/data/config/ChapterCfg.h"
#include "server/Catalogue.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

void SetChapterRecord(Player& player, const ChapterDataVo& record) {
    player.Set(Block::Chapters, record.chapterId, engine::ToJson(record));
}

int Mode(const ChapterDataVo& record) {
    return static_cast<int>(record.unlockMode);
}

std::shared_ptr<ChapterNodeDataVo> FindNode(const ChapterDataVo& record, const NodeKey& key) {
    for (const auto& node : record.nodes) {
        if (node->nodeNo == key.node && node->difficult == key.difficulty) return node;
    }
    return nullptr;
}

// Opens the first node of a difficulty once everything before it is done.
void OpenFirstNode(Player& player, int chapter, int difficulty) {
    ChapterDataVo record = ChapterRecord(player, chapter);
    if (Mode(record) != difficulty || record.unlockNodeNo != 0) return;
    const bool previousDone = chapter == 1 || Mode(ChapterRecord(player, chapter - 1)) > difficulty;
    if (!previousDone) return;
    record.unlockNodeNo = 1;
    SetChapterRecord(player, record);
}

}  // namespace

ChapterDataVo ChapterRecord(const Player& player, int chapter) {
    const engine::Json& held = player.Get(Block::Chapters, chapter);
    ChapterDataVo record;
    record.chapterId = chapter;
    if (!held.is_null()) engine::FromJson(held, record);
    return record;
}

bool IsNodeOpen(const Player& player, const NodeKey& key) {
    const ChapterDataVo record = ChapterRecord(player, key.chapter);
    return key.difficulty < Mode(record) || (key.difficulty == Mode(record) && key.node <= record.unlockNodeNo);
}

bool IsNodeCleared(const Player& player, const NodeKey& key) {
    return IsNodeOpen(player, {key.chapter, key.node + 1, key.difficulty});
}

ChapterNodeDataVo NodeRecord(const Player& player, const NodeKey& key) {
    if (const auto held = FindNode(ChapterRecord(player, key.chapter), key)) return *held;
    ChapterNodeDataVo record;
    record.nodeNo = key.node;
    record.difficult = key.difficulty;
    return record;
}

void SetNodeRecord(Player& player, const NodeKey& key, const ChapterNodeDataVo& record) {
    ChapterDataVo chapter = ChapterRecord(player, key.chapter);
    if (const auto held = FindNode(chapter, key)) {
        *held = record;
    } else {
        chapter.nodes.push_back(std::make_shared<ChapterNodeDataVo>(record));
    }
    SetChapterRecord(player, chapter);
}

void ClearNode(Player& player, const Catalogue& catalogue, const NodeKey& key) {
    ChapterDataVo record = ChapterRecord(player, key.chapter);
    if (Mode(record) != key.difficulty || record.unlockNodeNo != key.node) return;
    const bool isLast = !catalogue.Node(key.chapter, key.node + 1);
    record.unlockNodeNo = isLast ? 0 : key.node + 1;
    if (isLast) record.unlockMode = static_cast<LevelDifficultyMode>(key.difficulty + 1);
    SetChapterRecord(player, record);
    if (isLast) OpenChapters(player, catalogue);
    OpenFloors(player, catalogue);
}

void OpenChapters(Player& player, const Catalogue& catalogue) {
    for (const auto& [id, chapter] : catalogue.Table<ChapterInfoCfg>())
        for (int difficulty = 0; difficulty < chapter.state; ++difficulty) OpenFirstNode(player, id, difficulty);
}

bool IsFloorOpen(const Player& player, int chapter, int floor) {
    return floor >= 1 && floor <= ChapterRecord(player, chapter).unlockEndlessLv;
}

void OpenFloors(Player& player, const Catalogue& catalogue) {
    // The very first floor does not wait for its whole chapter.
    const bool hasMode = IsNodeCleared(player, {1, catalogue.Rules().run.firstFloorNode, 0});
    bool hasStarBefore = true;
    for (const auto& [id, chapter] : catalogue.Table<ChapterInfoCfg>()) {
        const int floors = static_cast<int>(chapter.endless.size());
        if (chapter.state <= 0 || floors == 0) continue;
        ChapterDataVo record = ChapterRecord(player, id);
        const int openBefore = record.unlockEndlessLv;
        for (int floor = 0; floor < floors; ++floor) {
            if (floor >= record.unlockEndlessLv) {
                const bool isWon = Mode(record) > 0 || (hasMode && record.chapterId == 1 && floor == 0);
                if (!isWon || !hasStarBefore) break;
                record.unlockEndlessLv = floor + 1;
            }
            hasStarBefore =
                floor < static_cast<int>(record.stars.size()) && record.stars[static_cast<std::size_t>(floor)] > 0;
        }
        if (record.unlockEndlessLv < floors) hasStarBefore = false;
        if (record.unlockEndlessLv != openBefore) SetChapterRecord(player, record);
    }
}

void KeepBest(Player& player, int chapter, int floor, int steps, int stars) {
    ChapterDataVo record = ChapterRecord(player, chapter);
    const auto raise = [floor](std::vector<int>& marks, int mark) {
        const auto place = static_cast<std::size_t>(floor - 1);
        if (marks.size() <= place) marks.resize(place + 1);
        return mark > std::exchange(marks[place], std::max(marks[place], mark));
    };
    const bool hasMoreSteps = raise(record.steps, steps), hasMoreStars = raise(record.stars, stars);
    if (hasMoreSteps || hasMoreStars) SetChapterRecord(player, record);
}

}  // namespace duskvale::server
