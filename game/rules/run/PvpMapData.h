#pragma once
#include <vector>

#include "game/protocol/records/PvpRecords.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

// Something that a player of a match has done, to be played here.
struct PvpActionData {
    static constexpr const char* Name = "ExePvpAction";
    enum ActionType { Action = 0, Timeout = 1 };
    ActionType type = Action;
    RolePtr role;
    PvpActionVo data;
};

struct PvpTimeChanged {
    static constexpr const char* Name = "PvpTimeChange";
    // False when the player's turn has ended in time.
    bool isRunning = false;
};

// A match: two roles on one board, taking turns. Both sides play the same run from the same seed and tell each other
// what their players do; who has won is for the server to say.
class PvpMapData : public BaseMapData {
  public:
    static std::shared_ptr<PvpMapData> Instance() { return ModelOf<PvpMapData>(GameMode::PvP); }
    static void SetActive() { BaseMapData::Instance = Instance(); }
    static void StartPvpGame(const GameStartResult& startInfo);

    bool MayOverfillHand() const override { return false; }
    CountDown MoveEnd(const RolePtr& roleCard, bool isTimeout) override;
    CountDown SendTurnEnd() override;
    bool CheckDead(const RolePtr& roleCard) override;
    CountDown CheckGameOver() override;
    MoveEndAddCardWay GetAddCardWay(Cell /*pos*/, MoveDir /*dir*/) const override {
        return MoveEndAddCardWay::FollowPlayer;
    }
    bool CheckIsEnemy(const CardPtr& card1, const CardPtr& card2) const override;
    // Cards of the board are the same for both players, whatever either has upgraded.
    int GetCardLv(int cId) const override;

    // When the running turn ends, in Unix milliseconds.
    void SetTurnTimeout(long long deadline);
    // Milliseconds that are left of it.
    int GetTimeout() const;

    // The cells that were chosen for the last card.
    const std::vector<Cell>& CardSelectPos() const { return _cardSelectPos; }
    void ResetLastCardSelectPos(std::vector<Cell> cells) { _cardSelectPos = std::move(cells); }

    // The player has let the turn run out.
    CountDown EndTurn(const RolePtr& role);
    void RoleAttackOver(const RolePtr& role, const CardPtr& target);
    void UseHandCardOver(const RolePtr& role, const NormalCardPtr& card);
    // The server has decided.
    void GameOver(bool isWon);

    // Where the local role's last move led.
    static Cell lastMovePos;

  protected:
    bool IsMatch() const override { return true; }

  private:
    std::vector<Cell> _cardSelectPos;
    long long turnTimeout = 0;
};

}  // namespace duskvale
