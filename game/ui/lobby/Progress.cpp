#include "game/ui/lobby/Progress.h"

#include "game/data/stores/ChapterData.h"

namespace duskvale {

bool IsPastNormal(int chapterId) {
    if (!ChapterData::Instance) return false;
    return ChapterData::Instance->GetUserChapter(chapterId)->unlockMode > LevelDifficultyMode::Normal;
}

bool HasEndless(int chapterId) {
    return ChapterData::Instance && ChapterData::Instance->GetUserChapter(chapterId)->unlockEndlessLv != 0;
}

}  // namespace duskvale
