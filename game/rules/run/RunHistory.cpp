// Steps that can be undone.
#include "engine/base/Log.h"
#include "game/framework/base/EM.h"
#include "game/framework/save/GlobalData.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/MapHistory.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/TurnTempData.h"

namespace duskvale {

int BaseMapData::GetStep() const {
    return static_cast<int>(mapHistory.size());
}

void BaseMapData::AddHistory() {
    MapHistory& snap = mapHistory.emplace_back();
    for (std::size_t row = 0; row < data.size(); ++row) {
        for (std::size_t col = 0; col < data[row].size(); ++col) {
            if (const CardPtr& card = data[row][col]) snap.datas[row][col] = card->DeepCopy(true);
        }
    }
    for (const CardPtr& card : hideCards) snap.hideCards.push_back(card->DeepCopy(true));
    snap.randomState = Random.count;
    snap.counts = *this;
    snap.turnMarks = TurnTempData::marks;
    snap.deck = cardGenerator->deck;
    if (gameData) snap.statistics = *gameData;
    snap.mode = ModeState();
}

void BaseMapData::RecoverStep(int count) {
    engine::Log::Error("回退" + std::to_string(count) + "步");
    if (count > GetStep()) return;
    if (count > 0) {
        const auto first = mapHistory.end() - count;
        const MapHistory snap = std::move(*first);
        mapHistory.erase(first, mapHistory.end());
        Restore(snap);
    }
    ++version;
    EM::Send(RunRecovered{});
    EM::Send(HandsReplaced{});
}

void BaseMapData::Restore(const MapHistory& snap) {
    Board().ForgetCards();
    for (const RolePtr& role : roleInfoList) {
        for (const NormalCardPtr& card : role->handCards) _allCard.erase(card->dataId);
    }
    while (!hideCards.empty()) RemoveFromHideCard(CardPtr(hideCards.back()));
    RemoveAllCards();

    std::vector<CardPtr> restored;
    for (int row = 0; row < RowCount; ++row) {
        for (int col = 0; col < ColCount; ++col) {
            const CardPtr& card = snap.datas[static_cast<std::size_t>(row)][static_cast<std::size_t>(col)];
            if (!card) continue;
            // The plain rule: nothing that a mode counts when a card is placed happens again.
            BaseMapData::SetData(card, {row, col});
            restored.push_back(card);
        }
    }
    for (const CardPtr& card : snap.hideCards) {
        AddIntoHideCard(card);
        restored.push_back(card);
    }
    Random.Recover(snap.randomState);
    static_cast<RunCounts&>(*this) = snap.counts;
    TurnTempData::marks = snap.turnMarks;
    cardGenerator->deck = snap.deck;
    if (gameData) *gameData = snap.statistics;
    SetModeState(snap.mode);

    for (const CardPtr& card : restored) {
        const RolePtr role = std::dynamic_pointer_cast<RoleCard>(card);
        if (!role) continue;
        ReplaceRole(role);
        if (role != RoleCard::Me) continue;
        for (const NormalCardPtr& held : role->handCards) _allCard[held->dataId] = held;
    }
    for (const CardPtr& card : restored) card->LoadSuc();
}

void BaseMapData::ReplaceRole(const RolePtr& roleCard, const StartRoleInfo* startRoleInfo) {
    for (RolePtr& role : roleInfoList) {
        if (role->userId != roleCard->userId) continue;
        // Also when the player's role does not carry the player's id, as in the daily challenge.
        if (role == RoleCard::Me || GlobalData::IsNowUser(roleCard->userId)) RoleCard::Me = roleCard;
        RunLog("userId ", roleCard->userId, " 替换为新的对象 ", roleCard->dataId);
        role = roleCard;
        if (startRoleInfo) {
            roleCard->SetRuneTrigger(RunesOf(*startRoleInfo));
            _userInfos[roleCard->userId] = *startRoleInfo;
        }
        EM::Send(RoleHpChangeData{nullptr, nullptr, roleCard, 0});
        return;
    }
}

}  // namespace duskvale
