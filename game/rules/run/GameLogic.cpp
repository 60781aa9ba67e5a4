#include "game/rules/run/GameLogic.h"

#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/protocol/records/RunStart.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/EatFilters.h"
#include "game/rules/run/FuwenManager.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {

template <class Filter>
void FilterManager<Filter>::Add(std::vector<FilterPtr>& list, const FilterPtr& filter) {
    if (std::find(list.begin(), list.end(), filter) != list.end()) return;
    list.push_back(filter);
    needUpdate = true;
}

template <class Filter>
typename FilterManager<Filter>::Chain FilterManager<Filter>::AllFilter() {
    const auto isInvalid = [](const FilterPtr& filter) { return !filter->IsValid(); };
    if (needUpdate || std::any_of(temporary.begin(), temporary.end(), isInvalid)) {
        std::erase_if(temporary, isInvalid);
        std::vector<FilterPtr> filters = regular;
        filters.insert(filters.end(), temporary.begin(), temporary.end());
        // Stable, so that both sides of a match ask in the same order.
        std::stable_sort(filters.begin(), filters.end(),
                         [](const FilterPtr& a, const FilterPtr& b) { return a->Order() < b->Order(); });
        _allFilter = std::make_shared<std::vector<FilterPtr>>(std::move(filters));
        needUpdate = false;
    }
    return _allFilter;
}

template class FilterManager<ICardEatFilter>;
template class FilterManager<ICardEffectFilter>;

FilterManager<ICardEatFilter> GameLogic::cardEatFilters;
FilterManager<ICardEffectFilter> GameLogic::cardEffectFilters;
static const ResetWithGame reset(GameLogic::cardEatFilters, GameLogic::cardEffectFilters);

void GameLogic::Init() {
    ArmorTagFilter::AddFilter();
    FuwenManager::Init();
    Ninja2Filter::AddFilter();
    TurnFlow::Init();
    GameData::RegisterEvent();
}

void GameLogic::SetGameFilter() {
    cardEatFilters.Enable();
    cardEffectFilters.Enable();
}

void GameLogic::StartNewGame(const GameStartResult& startInfo) {
    switch (startInfo.gameMode) {
        case GameMode::Level:
            return LevelMapData::StartLevelGame(startInfo);
        case GameMode::EndLess:
            return EndLessMapData::StartEndlessGame(startInfo);
        case GameMode::DailyChallenge:
            return DailyMapData::StartDailyGame(startInfo);
        case GameMode::PvP:
            return PvpMapData::StartPvpGame(startInfo);
        case GameMode::None:
        case GameMode::Count:
            break;
    }
}

GameLogic::Eat GameLogic::DoCardEat(const RolePtr& roleCard, const CardPtr& targetCard, Cell fromGrid) {
    if (targetCard->isDead) return {};
    const auto filters = cardEatFilters.AllFilter();
    for (const auto& filter : *filters) {
        if (filter->DoFilter(roleCard, targetCard)) continue;
        // A card that has gone to the hand instead must not act from its old place.
        BaseMapData& run = Run();
        if (run.GetBaseData(targetCard->Pos(), true) != targetCard) run.RemoveCard(targetCard);
        return {false, {}};
    }
    EM::Send(CardBeEatenData{targetCard, roleCard});
    if (const auto card = std::dynamic_pointer_cast<NormalCard>(targetCard)) {
        return {true, DoCardEffect(card, Board().GetCellView(card->Pos()), roleCard)};
    }
    if (const auto monster = std::dynamic_pointer_cast<BaseMonster>(targetCard)) {
        return {true, monster->Eaten(roleCard, fromGrid)};
    }
    return {};
}

namespace {

CountDown UseCard(const NormalCardPtr& card, const ViewPtr& view, const CardPtr& user, bool isHandCard) {
    if (card->isDead) return {};
    MovieHold hold = Board().HoldMovie();
    const auto filters = GameLogic::cardEffectFilters.AllFilter();
    const bool isUsed = std::all_of(filters->begin(), filters->end(),
                                    [&](const auto& filter) { return filter->DoFilter(card, view, user); });
    const CountDown effect = isUsed ? card->CardEffect(view, user) : CountDown();
    return effect.End([=] { return card->EffectEnd(user, isHandCard); }).End([=]() mutable {
        hold.Release();
        EM::Send(CardEffectData{card, user, isHandCard, isUsed});
    });
}

}  // namespace

CountDown GameLogic::DoCardEffect(const NormalCardPtr& card, const ViewPtr& view, const CardPtr& user) {
    return UseCard(card, view, user, false);
}

CountDown GameLogic::DoHandCardEffect(const NormalCardPtr& card, const CardPtr& user) {
    // One that imitates another is that one when it leaves the hand: the other side of a match knows no more.
    const NormalCardPtr real = card->RealEffectCard();
    return UseCard(real, Board().GetSpareView(real), user, true);
}

}  // namespace duskvale
