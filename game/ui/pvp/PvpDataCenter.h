#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/protocol/records/PvpRecords.h"
#include "game/rules/border/PvpLink.h"

namespace engine {
class Object;
}

namespace duskvale {

// Stands between the run of a match and the server: numbers what the player does and tells it, and has the board play
// what the server tells of, unless it has been done here already. The server's order holds.
class PvpDataCenter : public PvpLink {
  public:
    // Once for the game: from then on it hears what the server says.
    static void Init();

    // Opens the run of a match. With actions it has gone on already, and is caught up at once, also where it is open.
    // The pictures of both roles fly to the board from where they are. The run ends with RunOver, once the board has
    // shown the last blow.
    static void OnServerGameStart(const GameStartResult& start, const std::vector<PvpActionVo>& actions = {},
                                  engine::Object* own = nullptr, engine::Object* opponent = nullptr);

    void StarNewGame() override;
    void SendOperation(const PvpActionVo& action) override;
    void SendTurnEnd() override;
    void SendGameOver() override;

  private:
    // The link is back, and the match has gone on.
    void Resume(const PvpNetReconnectVo& match);
    void ResumeWhenOpen(const GameStartResult& start);
    void CatchUp();
    void OnServerOperation(const PvpActionVo& action);
    void DoServerOperation(const PvpActionVo& action);
    bool IsEcho(const PvpActionVo& action) const;
    void TakeDeadline(const PvpActionVo& echo);
    void OnResult(bool isWon);
    void WaitForEnd(bool isWon, std::int64_t since, std::int64_t restSince);
    // Adds how the match stands.
    static void Send(PvpActionVo action);

    // What this player has done, by its number.
    std::map<int, PvpActionVo> SendList;
    int msgSerial = 0;
    // What is to be played once the board is open: the players may still be shown to each other, or its pictures
    // loaded.
    std::optional<std::vector<PvpActionVo>> early;
    bool isOver = false;
};

}  // namespace duskvale
