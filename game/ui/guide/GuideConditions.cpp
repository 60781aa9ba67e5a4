/*
 * Decides whether a waiting guide step may begin. IsReady joins separate checks on finished
 * lessons, the player's stores and the current run, and a single unmet wish holds the step back.
 * Most wishes have a neutral value, such as -1, 0 or an absent optional, that lets their check
 * pass, so a step need state only what matters to it.
 */
#include "game/ui/guide/GuideConditions.h"

#include <algorithm>

#include "game/data/config/GoodsManager.h"
#include "game/data/config/GuideVo.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/DayRewardData.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/summon/ChouKaManager.h"

namespace duskvale {
namespace {

bool AreLessonsDone(const GuideVo& step) {
    // All earlier lessons must be complete, while a nextTask that is already complete bars the
    // step.
    return (step.prvTask.empty() || GuideManager::IsComplete(step.prvTask)) &&
           std::all_of(step.prvTasks.begin(), step.prvTasks.end(), GuideManager::IsComplete) &&
           (step.nextTask.empty() || !GuideManager::IsComplete(step.nextTask));
}

// For the members that say -1 for "any", 1 for yes and 2 for no.
bool Suits(int wanted, bool is) {
    // 0 passes as "any" too. With 2 wanted and the answer no, both sides of the comparison are
    // false, so it suits.
    return wanted < 1 || is == (wanted == 1);
}

bool CanUpgrade(const UserRoleDataVo& role) {
    const auto* cost = UpgradeCostManager::GetRoleUpgradeCost(role.roleId, role.lv);
    if (!cost) return false;
    const auto owns = [cost](int goodsId, int already) {
        const int* needed = cost->Get(goodsId);
        // Goods that the cost does not mention are no obstacle. What the role already has is taken
        // off: if 100 experience is needed and it has 30, 70 in stock are enough.
        return !needed || UserGoodsData::GetGoodsNum(goodsId) >= *needed - already;
    };
    const GoodsCfg* fragment = GoodsManager::GetByTypeAndSubType(GoodsType::RoleFragment, role.roleId);
    return owns(GoodsManager::YiJieKa(), 0) && owns(GoodsManager::RoleExp(), role.exp) &&
           (!fragment || owns(fragment->id, 0));
}

bool IsRoleReady(const GuideVo::RoleInfo& wanted) {
    const auto role = UserRoleData::GetUserRoleData(wanted.id);
    // Experience is a minimum, but the level must match exactly. A role the player does not have
    // never suits.
    return role && (wanted.exp == -1 || role->exp >= wanted.exp) && (wanted.level == -1 || role->lv == wanted.level) &&
           Suits(wanted.fuwen1, role->CheckSlotUnlock(0)) && Suits(wanted.fuwen2, role->CheckSlotUnlock(1)) &&
           Suits(wanted.fuwen3, role->CheckSlotUnlock(2)) && (wanted.upgrade != 1 || CanUpgrade(*role));
}

bool AreRunesReady(const GuideVo::FuwenInfo& wanted) {
    return UserFuWenData::Count([&wanted](const FuWenData& rune) {
               return wanted.type == -1 || rune.fuWenCfgId == wanted.type;
           }) >= wanted.count;
}

bool IsPast(int chapterId, int mode, int node) {
    const auto chapter = ChapterData::Instance->GetUserChapter(chapterId);
    const int reached = static_cast<int>(chapter->unlockMode);
    // The mode outweighs the node. For mode 1 and node 3, an unlocked mode 2 passes at any node,
    // while in mode 1 node 4 must be unlocked.
    return reached > mode || (reached == mode && chapter->unlockNodeNo > node);
}

bool IsFirstRewardReady(int wanted) {
    if (wanted == 0) return true;
    const bool isTaken = ChapterData::Instance->GetUserChapterNode(1, 1, 0)->rewardState == 1;
    // 2 wants the reward taken. Other values but 0 want it still untaken, with node 1 of chapter 1
    // already passed in mode 0.
    return wanted == 2 ? isTaken : !isTaken && IsPast(1, 0, 1);
}

bool IsRunReady(const GuideVo& step) {
    const auto& run = BaseMapData::Instance;
    // Without a run, any wish about it fails, yet a step that has none still passes.
    const auto is = [&run](int wanted, auto member) { return wanted == -1 || (run && (*run).*member == wanted); };
    // level2 is the reverse of level: the run must be on a different map level.
    return (step.success != 1 || (run && run->gameStatus == GameStatus::Suc)) &&
           (step.level2 == -1 || (run && run->mapLevel != step.level2)) && is(step.mapNo, &BaseMapData::nodeNo) &&
           (step.gameMode == 0 || (run && static_cast<int>(BaseMapData::NowGameMode()) == step.gameMode)) &&
           is(step.chapter, &BaseMapData::chapterId) && is(step.level, &BaseMapData::mapLevel) &&
           (step.gameState == -1 || (run && static_cast<int>(run->gameStatus) == step.gameState));
}

}  // namespace

bool IsReady(const GuideVo& step) {
    // Without DayRewardData the login answer counts as no, so a wish of 2 passes and a wish of 1
    // waits.
    return AreLessonsDone(step) && (!step.role || IsRoleReady(*step.role)) &&
           (!step.fuwen || AreRunesReady(*step.fuwen)) &&
           Suits(step.loginTask, DayRewardData::Instance && DayRewardData::Instance->HasLoginTaskRewards()) &&
           IsFirstRewardReady(step.firstReward1) &&
           (!step.successChapter ||
            IsPast(step.successChapter->chapter, step.successChapter->mode, step.successChapter->boss)) &&
           (step.chouka != 1 || ChouKaManager::FreeCount() > 0 ||
            UserGoodsData::GetGoodsNum(GoodsManager::Zhaohuan) > 0) &&
           IsRunReady(step);
}

}  // namespace duskvale
