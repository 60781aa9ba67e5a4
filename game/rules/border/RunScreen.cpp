/*
 * Answers a run's questions when no window does, from the record of actions or with a plain
 * default. Now() hands out the base object while no window is set or in fast mode, so rules ask
 * the same way in each case. A window that leaves out an override falls back to these defaults.
 */
#include "game/rules/border/RunScreen.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/EndlessBuffLogic.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/run/Quiz.h"
#include "game/rules/run/RunStore.h"

namespace duskvale {
namespace {

RunScreen nobody;

}  // namespace

RunScreen* RunScreen::used = nullptr;

RunScreen::~RunScreen() {
    // An old window may die after its successor has been set, which must stay in use.
    if (used == this) used = nullptr;
}

RunScreen& RunScreen::Now() {
    return used && !BaseMapData::isFastMode ? *used : nobody;
}

void RunScreen::Use(RunScreen* window) {
    used = window;
}

void RunScreen::Missing(const char* feature) const {
    if (this != &nobody) engine::Log::Error(std::string("missing in the window: run ") + feature);
}

void RunScreen::ChooseHandCards() {
    LevelMapData& run = *LevelMapData::Instance();
    // Each KeepHandCard must shrink tempHc or fill the hand, or this would not end.
    while (!run.tempHc.empty() && static_cast<int>(RoleCard::Me->handCards.size()) < RoleCard::Me->maxHandCards) {
        run.KeepHandCard(run.tempHc.at(run.actions.AnswerOr(0)));
    }
    run.EndDiscard();
}

CountDown RunScreen::ChooseBuff() {
    EndLessMapData& run = *EndLessMapData::Instance();
    if (run.actions.HasAnswer()) {
        run.TakeBuffAgain();
        return {};
    }
    const EndlessBuffLogic::Offers offers = EndlessBuffLogic::RandomBuff();
    // An offer may be empty; if all are, no buff is taken.
    const auto first = std::find_if(offers.begin(), offers.end(), [](const auto& offer) { return offer.has_value(); });
    if (first != offers.end()) run.TakeBuff(**first, 1);
    return {};
}

CountDown RunScreen::OpenStore(int /*cardId*/) {
    // With a recorded answer this path is expected, even in a window, so nothing is logged.
    if (!Run().actions.HasAnswer()) Missing("OpenStore");
    RunStore().Replay();
    return {};
}

CountDown RunScreen::OpenQuiz(const NormalCardPtr& card, const CardPtr& user) {
    return Quiz::Replay(card, user);
}

void RunScreen::ShowStore(const ViewPtr& /*view*/) {
    Missing("ShowStore");
}

}  // namespace duskvale
