#include "game/rules/run/RunScreen.h"

#include "game/framework/base/StillToCome.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/EndLessMapData.h"
#include "game/rules/run/EndlessBuffLogic.h"
#include "game/rules/run/LevelMapData.h"

namespace duskvale {
namespace {

RunScreen nobody;

}  // namespace

RunScreen* RunScreen::used = nullptr;

RunScreen::~RunScreen() {
    if (used == this) used = nullptr;
}

RunScreen& RunScreen::Now() {
    return used && !BaseMapData::isFastMode ? *used : nobody;
}

void RunScreen::Use(RunScreen* window) {
    used = window;
}

void RunScreen::Missing(const char* feature) const {
    if (this != &nobody) StillToCome::Missing(std::string("run ") + feature);
}

void RunScreen::ChooseHandCards() {
    LevelMapData& run = *LevelMapData::Instance();
    while (!run.tempHc.empty() && static_cast<int>(RoleCard::Me->handCards.size()) < RoleCard::Me->maxHandCards) {
        run.KeepHandCard(run.tempHc.front());
    }
    run.EndDiscard();
}

CountDown RunScreen::ChooseBuff() {
    Missing("ChooseBuff");
    for (const auto& offer : EndlessBuffLogic::RandomBuff()) {
        if (!offer) continue;
        EndLessMapData::Instance()->AddBuff(*offer);
        break;
    }
    return {};
}

CountDown RunScreen::OpenStore(int /*cardId*/) {
    Missing("OpenStore");
    return {};
}

CountDown RunScreen::OpenQuiz(const NormalCardPtr& /*card*/, const CardPtr& /*user*/) {
    Missing("OpenQuiz");
    return {};
}

CountDown RunScreen::BossTalk(const MonsterPtr& /*boss*/) {
    Missing("BossTalk");
    return {};
}

void RunScreen::ShowStepStars(int /*reached*/) {
    Missing("ShowStepStars");
}

void RunScreen::PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, int /*star*/) {
    Missing("PlayRewards");
}

void RunScreen::PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, const Spot& /*from*/) {
    Missing("PlayRewards");
}

void RunScreen::ShowStore(const ViewPtr& /*view*/) {
    Missing("ShowStore");
}

void RunScreen::SetPart(const JiYiPartCfg* part) {
    if (part) Missing("SetPart");
}

}  // namespace duskvale
