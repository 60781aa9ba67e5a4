#pragma once
#include <vector>

#include "game/protocol/records/PvpRecords.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

// Something that a player of a match has done elsewhere, to be played here.
struct PvpActionData {
    static constexpr const char* Name = "ExePvpAction";
    PvpActionVo data;
};

struct PvpTimeChanged {
    static constexpr const char* Name = "PvpTimeChange";
    // False when the player's turn has ended in time.
    bool isRunning = false;
};

// While it lives a match is caught up: all that happens is done at once, unseen and unheard.
class CatchingUp {
  public:
    CatchingUp() : before(std::exchange(BaseMapData::isFastMode, true)) {}
    ~CatchingUp() { BaseMapData::isFastMode = before; }
    CatchingUp(const CatchingUp&) = delete;

  private:
    const bool before;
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
    void Tell(const PlayerAction& action, Cell at) override;
    bool CheckDead(const RolePtr& roleCard) override;
    CountDown CheckGameOver() override;
    MoveEndAddCardWay GetAddCardWay(Cell /*pos*/, MoveDir /*dir*/) const override {
        return MoveEndAddCardWay::FollowPlayer;
    }
    // The other one may clear the way. Only this device would know that there is none.
    void CheckNoWayOut(const RolePtr& /*roleCard*/) override {}
    bool CheckIsEnemy(const CardPtr& card1, const CardPtr& card2) const override;
    // Cards of the board are the same for both players, whatever either has upgraded.
    int GetCardLv(int /*cId*/) const override { return 1; }
    // Only their player holds these, and he tells their level when he plays them.
    int GetDeckCardLv(int cId) const override { return BaseMapData::GetCardLv(cId); }

    // When the running turn ends, in Unix milliseconds. The calendar may change before it does.
    void SetTurnTimeout(long long deadline);
    // Milliseconds that are left of it.
    int GetTimeout() const;
    // After the last round nobody acts any more, and the result comes.
    bool HasRoundsLeft() const;

    // Nothing moves, and the next action may come.
    void AtRest();
    // The number of the last action that has been done here.
    int lastAction = 0;

    // The player has let the turn run out.
    CountDown EndTurn(const RolePtr& role);
    // The server has decided.
    void GameOver(bool isWon);

  protected:
    bool IsMatch() const override { return true; }

  private:
    // On the clock that only goes on.
    long long turnTimeout = 0;
    // The other side is to hear of it as soon as the board is at rest.
    bool isTurnEnded = false;
};

}  // namespace duskvale
