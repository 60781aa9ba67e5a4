#include "tests/trials/Ways.h"

#include <cstdlib>
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/base/Json.h"
#include "game/net/NetEventManager.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/RunEnd.h"
#include "game/protocol/records/RunStart.h"

namespace {

bool TapAny(Game& game, std::initializer_list<const char*> buttons) {
    for (const char* button : buttons) {
        if (!game.Shows(button)) continue;
        try {
            game.Tap(button);
            return true;
        } catch (const std::exception&) {
            // Something lies in front of it.
        }
    }
    return false;
}

duskvale::GameStartReq FirstNode() {
    duskvale::GameStartReq start;
    start.gameMode = duskvale::GameMode::Level;
    start.chapter = start.nodeNo = start.roleId = start.cardSet = 1;
    return start;
}

}  // namespace

std::string ReachLobby(Game& game) {
    constexpr int patience = 120;
    for (int i = 0; i < patience; ++i) {
        if (game.Shows("nameSelectPanel")) {
            TapAny(game, {"重试", "确定"});
            game.Wait(0.5);
            TapAny(game, {"item1"});
            TapAny(game, {"item5"});
            game.Wait(0.3);
            TapAny(game, {"就叫这个"});
        } else if (game.Shows("storyStart")) {
            game.TapAt({0, 0});
        } else if (!TapAny(game, {"重试", "确定", "跳过", "开始游戏"}) && game.Shows("lobby")) {
            return game.Read("playerName");
        }
        game.Wait(1);
    }
    game.Picture("no-way-to-the-lobby");
    throw std::runtime_error("no way leads to the lobby");
}

void ReachRun(Game& game) {
    for (int i = 0; i < 5; ++i) {
        if (!game.Shows("lobby")) ReachLobby(game);
        duskvale::SendEventLogic::Ask(duskvale::Requests::GameStart{FirstNode()});
        game.Wait(4);
        if (game.Shows("handCardPanel")) return;
    }
    game.Picture("no-way-into-a-run");
    throw std::runtime_error("no way leads into a run");
}

int StartQuietly(Game& game) {
    namespace Codes = duskvale::Constants::ReceiveEventCode;
    int started = 0;
    const auto nothing = [](const duskvale::NetEventData&) {};
    duskvale::NetEventManager::RegisterEvent(Codes::GameOver, nothing);
    duskvale::NetEventManager::RegisterEvent(Codes::GameStart, [&](const duskvale::NetEventData& event) {
        if (event.code == 0)
            started = engine::FromJson<duskvale::GameStartResult>(engine::Json::parse(event.data)).gameId;
    });
    duskvale::SendEventLogic::Ask(duskvale::Requests::GameStart{FirstNode()});
    game.Wait(0.1);
    duskvale::NetEventManager::RegisterEvent(Codes::GameStart, nothing);
    return started;
}

void WinQuietly(int run) {
    duskvale::GameOverReq report;
    report.gameId = run;
    report.stepCount = 20;
    report.mapLv = 1;
    report.overType = 1;
    report.exp = 5;
    duskvale::SendEventLogic::GameOver(report, {});
}

int Times(int usually) {
    const char* wanted = std::getenv("TRIALS");
    return wanted ? std::atoi(wanted) : usually;
}
