#include "game/data/stores/ChapterData.h"

namespace duskvale {

namespace {

ChapterData::Node* FindNode(std::vector<ChapterData::Node>& nodes, int nodeNo, int difficult) {
    const auto found = std::find_if(nodes.begin(), nodes.end(), [&](const ChapterData::Node& node) {
        return node->nodeNo == nodeNo && node->difficult == difficult;
    });
    return found == nodes.end() ? nullptr : &*found;
}

// The role and deck of a node are chosen on this device; the server may not know them.
void KeepChoices(const ChapterDataVo& held, ChapterDataVo& received) {
    for (const ChapterData::Node& node : held.nodes) {
        ChapterData::Node* update = FindNode(received.nodes, node->nodeNo, node->difficult);
        if (!update) continue;
        if ((*update)->roleId == 0) (*update)->roleId = node->roleId;
        if ((*update)->cardSet == 0) (*update)->cardSet = node->cardSet;
    }
}

}  // namespace

void ChapterData::UpdateAll(const std::vector<Chapter>& chapters, int version) {
    ChapterData& store = Loaded();
    OrderedMap<int, Chapter> received;
    for (const Chapter& chapter : chapters) {
        if (!chapter) continue;
        if (const Chapter* held = store._chapterInfoIndex.Get(chapter->chapterId)) KeepChoices(**held, *chapter);
        received[chapter->chapterId] = chapter;
    }
    store._chapterInfoIndex = std::move(received);
    store.Changed<ChaptersChanged>(version);
}

void ChapterData::UpdateData(const std::vector<Chapter>& chapters, int version) {
    ChapterData& store = Loaded();
    for (const Chapter& chapter : chapters) {
        if (!chapter) continue;
        if (const Chapter* held = store._chapterInfoIndex.Get(chapter->chapterId)) {
            KeepChoices(**held, *chapter);
            std::vector<Node> merged = (*held)->nodes;
            for (const Node& node : chapter->nodes) {
                if (Node* known = FindNode(merged, node->nodeNo, node->difficult)) {
                    *known = node;
                } else {
                    merged.push_back(node);
                }
            }
            chapter->nodes = std::move(merged);
        }
        store._chapterInfoIndex[chapter->chapterId] = chapter;
    }
    store.Changed<ChaptersChanged>(std::max(store.version, version));
}

ChapterData::Chapter ChapterData::GetUserChapter(int chapterId) {
    Chapter& chapter = _chapterInfoIndex[chapterId];
    if (!chapter) {
        chapter = std::make_shared<ChapterDataVo>();
        chapter->chapterId = chapterId;
    }
    return chapter;
}

ChapterData::Node ChapterData::GetUserChapterNode(int chapterId, int nodeNo, int difficult) {
    const Chapter chapter = GetUserChapter(chapterId);
    if (const Node* known = FindNode(chapter->nodes, nodeNo, difficult)) return *known;
    auto node = std::make_shared<ChapterNodeDataVo>();
    node->nodeNo = nodeNo;
    node->difficult = difficult;
    chapter->nodes.push_back(node);
    return node;
}

bool ChapterData::ChapterNodeLockState(int chapterId, int nodeNo, LevelDifficultyMode difficulty) {
    const Chapter chapter = GetUserChapter(chapterId);
    return difficulty < chapter->unlockMode || (difficulty == chapter->unlockMode && chapter->unlockNodeNo >= nodeNo);
}

std::pair<int, int> ChapterData::GetEndlessStat(int chapterId, int floor) {
    const Chapter chapter = GetUserChapter(chapterId);
    if (floor < 1) return {0, 0};
    return {MarkOf(chapter->steps, floor - 1), MarkOf(chapter->stars, floor - 1)};
}

int ChapterData::MostEndlessSteps() {
    int most = 0;
    if (!Instance) return most;
    for (const auto& [id, chapter] : Instance->_chapterInfoIndex)
        for (const int steps : chapter->steps) most = std::max(most, steps);
    return most;
}

int ChapterData::GetMaxUnlockChapter() const {
    int highest = 0;
    for (const auto& [id, chapter] : _chapterInfoIndex) {
        if (chapter->unlockMode >= LevelDifficultyMode::Normal && chapter->unlockNodeNo > 0) {
            highest = std::max(highest, id);
        }
    }
    return highest;
}

int ChapterData::GetLastChapter() const {
    return lastSelectChapter != 0 ? lastSelectChapter : GetMaxUnlockChapter();
}

void ChapterData::SetLastChapter(int chapterId) {
    if (chapterId == lastSelectChapter) return;
    lastSelectChapter = chapterId;
    Save();
}

int ChapterData::GetChapterDifficulty(int chapterId) const {
    const int* difficulty = chapterDifficultyMode.Get(chapterId);
    return difficulty ? *difficulty : 0;
}

void ChapterData::SetChapterDifficulty(int chapterId, int difficulty) {
    chapterDifficultyMode[chapterId] = difficulty;
    Save();
}

void ChapterData::Members(engine::JsonMembers& json) {
    json("data", _chapterInfoIndex);
    json("version", version);
    json("cdm", chapterDifficultyMode);
    json("lsc", lastSelectChapter);
}

}  // namespace duskvale
