#pragma once
#include <string>
#include <unordered_map>

#include "game/data/config/DailyChallengeCfg.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

// A daily challenge: a hand-made run that is won when enough of its goals are met.
class DailyMapData : public BaseMapData {
  public:
    // The role's user, whoever plays.
    static constexpr int RoleUserId = 999;

    static std::shared_ptr<DailyMapData> Instance() { return ModelOf<DailyMapData>(GameMode::DailyChallenge); }
    static void SetActive() { BaseMapData::Instance = Instance(); }
    // The lobby has chosen the challenge of the next run.
    static void Choose(int id);
    // Throws when the challenge does not exist.
    static void StartDailyGame(GameStartResult startInfo);

    DailyMapData();

    void InitRole(const GameStartResult& startInfo) override;
    void ResetData() override;
    bool MayOverfillHand() const override { return false; }
    void NewLvAddCardsSuc() override;
    CountDown TurnOver() override;
    CountDown CheckGameOver() override;
    MoveEndAddCardWay GetAddCardWay(Cell pos, MoveDir dir) const override;
    int GetCardLv(int cId) const override;
    const DailyChallengeCfg* Challenge() const override { return _cfg; }

    // The record of the run; null before the first.
    const DailyChallengeCfg* NowCfg() const { return _cfg; }
    bool CheckGameGoal() const;
    int GetGoalNowNum(const GameGoalNode& goal) const;
    std::string GetGoalRemark(const GameGoalNode& goal) const;
    static bool CompareNum(int now, int num, ComparerType comparer);
    void GameOver();

    // The challenge of the next run, 0 for the one of its start record.
    int cfgId = 0;
    // By kind: cards that have taken effect, and monsters that were not killed by monsters.
    std::unordered_map<int, int> cardEffectCount;
    std::unordered_map<int, int> monsterKillCount;

  protected:
    std::any ModeState() const override;
    void SetModeState(const std::any& state) override;

  private:
    const DailyChallengeCfg* _cfg = nullptr;
};

}  // namespace duskvale
