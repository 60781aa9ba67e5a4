#include "game/ui/shell/Progress.h"

#include <algorithm>

#include "game/data/config/ChapterCfg.h"
#include "game/data/stores/ChapterData.h"

namespace duskvale {

bool IsPastNormal(int chapterId) {
    if (!ChapterData::Instance) return false;
    return ChapterData::Instance->GetUserChapter(chapterId)->unlockMode > LevelDifficultyMode::Normal;
}

bool HasEndless(int chapterId) {
    return ChapterData::Instance && ChapterData::Instance->GetUserChapter(chapterId)->unlockEndlessLv != 0;
}

int MostEndlessSteps() {
    int most = 0;
    if (!ChapterData::Instance) return most;
    for (const ChapterInfoCfg* chapter : ChapterCfgManager::AllChapter())
        for (const int steps : ChapterData::Instance->GetUserChapter(chapter->chapterId)->steps)
            most = std::max(most, steps);
    return most;
}

}  // namespace duskvale
