#pragma once
#include "engine/base/Json.h"
#include "game/data/stores/ChapterData.h"
#include "game/net/NetEventManager.h"
#include "game/net/ReceiveEventLogic.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/RunStart.h"
#include "tests/journeys/Game.h"

// Tells the server of victories that nobody has to watch: the first nodes of a chapter, or else all.
inline void WinNodes(Game& game, int chapter, int count = 0) {
    using namespace duskvale;
    namespace Codes = Constants::ReceiveEventCode;
    NetEventManager::RegisterEvent(Codes::GameStart, [](const NetEventData& event) {
        GameOverReq report;
        report.gameId = engine::FromJson<GameStartResult>(engine::Json::parse(event.data)).gameId;
        report.overType = 1;
        SendEventLogic::GameOver(report, {});
    });
    const auto isPast = [=] {
        return ChapterData::Instance->GetUserChapter(chapter)->unlockMode > LevelDifficultyMode::Normal;
    };
    for (int node = 1; count > 0 ? node <= count : !isPast(); ++node) {
        GameStartReq start;
        start.gameMode = GameMode::Level;
        start.chapter = chapter;
        start.nodeNo = node;
        start.roleId = start.cardSet = 1;
        SendEventLogic::Ask(Requests::GameStart{start});
        const auto isWon = [=] {
            return isPast() || ChapterData::Instance->GetUserChapter(chapter)->unlockNodeNo > node;
        };
        game.WaitUntil(isWon, "the next node");
    }
    NetEventManager::RegisterEvent(Codes::GameStart, ReceiveEventLogic::GameStart);
}
