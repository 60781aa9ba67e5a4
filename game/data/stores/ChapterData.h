#pragma once
#include <utility>
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/ChapterDataVo.h"

namespace duskvale {

struct ChaptersChanged {
    static constexpr const char* Name = "userChapterChange";
};

// The player's progress on the story map, and what he last chose there.
class ChapterData : public PlayerStore<ChapterData> {
  public:
    using Chapter = std::shared_ptr<ChapterDataVo>;
    using Node = std::shared_ptr<ChapterNodeDataVo>;

    static void UpdateAll(const std::vector<Chapter>& chapters, int version);
    // Nodes that a changed chapter does not name stay.
    static void UpdateData(const std::vector<Chapter>& chapters, int version);

    // An empty record is added for a chapter or node that was never played. Whoever changes a node's role or deck
    // calls Save after it.
    Chapter GetUserChapter(int chapterId);
    Node GetUserChapterNode(int chapterId, int nodeNo, int difficult);
    // Whether the node is open.
    bool ChapterNodeLockState(int chapterId, int nodeNo, LevelDifficultyMode difficulty);
    // Steps and stars of an endless floor, from 1.
    std::pair<int, int> GetEndlessStat(int chapterId, int floor);
    // Of the best endless run on any floor; 0 before the first.
    static int MostEndlessSteps();
    int GetMaxUnlockChapter() const;

    int GetLastChapter() const;
    void SetLastChapter(int chapterId);
    int GetChapterDifficulty(int chapterId) const;
    void SetChapterDifficulty(int chapterId, int difficulty);

    void Members(engine::JsonMembers& json) override;

  private:
    OrderedMap<int, Chapter> _chapterInfoIndex;
    OrderedMap<int, int> chapterDifficultyMode;
    int lastSelectChapter = 0;
};

}  // namespace duskvale
