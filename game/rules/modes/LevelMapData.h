#pragma once
#include <map>
#include <memory>
#include <vector>

#include "game/rules/run/BaseMapData.h"

namespace duskvale {

struct ChapterLvCfg;
struct ChapterNodeVo;

// A run through one node of a chapter: its levels in order, each dealt anew. An ordinary level lasts a number of steps,
// a boss level until its boss has fallen. The tutorial is such a run, too.
class LevelMapData : public BaseMapData {
  public:
    enum BossState { NotShown = 0, Showing = 1, Shown = 2 };

    // The chapter runs' one model.
    static std::shared_ptr<LevelMapData> Instance() { return ModelOf<LevelMapData>(GameMode::Level); }
    static void SetActive() { BaseMapData::Instance = Instance(); }
    static void StartLevelGame(const GameStartResult& startInfo);
    // The tutorial needs no server.
    static void StartGuideGame();

    LevelMapData();

    bool CanRevive() const override { return reviveCount == 0; }
    void ResetData() override;
    void TryTurnStart() override;
    CardPtr PlayerMove(const RolePtr& roleCard, MoveDir direction) override;
    void NewLvAddCardsSuc() override;
    void CheckNoWayOut(const RolePtr& roleCard) override;
    CountDown CheckGameOver() override;
    bool SetData(const CardPtr& card, Cell cell) override;
    MoveEndAddCardWay GetAddCardWay(Cell pos, MoveDir dir) const override;
    int LevelBoss() const override;
    bool HasKillRewards() const override { return true; }
    MonsterPtr Boss() const override { return bossCard; }
    void SetBoss(const MonsterPtr& boss) override { bossCard = boss; }
    void BossModeSuc(const MonsterPtr& boss) override;
    void NextLevel() override;
    void JumpLevel(int jumpCount) override;
    // Deals the level anew, for a role that is as good as new.
    void RepeatLevel();
    void LoadSuc();
    Undo CanUndo() const override;
    void UndoStep() override;

    // A card that was set aside goes back to the hand; false when the hand is at its limit.
    bool KeepHandCard(CardPtr card);
    // The player has chosen: the rest is gone, and the run goes on.
    void EndDiscard();

    // How far the boss's introduction has come.
    BossState GetBossState(int bossId) const;
    void SetBossState(int bossId, BossState state) { _bossState[bossId] = state; }
    // Coins for a beaten boss, and by how much an advertisement would multiply them. The player gets neither.
    int GetLevelCoin();
    int GetLevelAd();

    void Members(engine::JsonMembers& json) override;

    // The hand, while the player chooses what to keep of it for the next level.
    std::vector<CardPtr> tempHc;
    int reviveCount = 0;
    int levelCoin = 0;
    int levelAd = 0;
    // None in an ordinary level.
    MonsterPtr bossCard;
    // Card shops that this level has seen.
    int storeCount = 0;
    const ChapterNodeVo* nodeCfg = nullptr;
    bool bossMode = false;
    // The level is won as soon as no boss lives.
    bool autoPass = false;

  protected:
    bool IsChapter() const override { return true; }
    std::any ModeState() const override;
    void SetModeState(const std::any& state) override;

  private:
    struct State;

    void Revive();
    void QueueNextLevel();
    void CheckDiscardMode();
    void ClearCardData();
    void RefreshBossLvCfg();
    void CheckBoss();
    CountDown CheckBossModeSuc();
    CountDown BossLevelSuc(const MonsterPtr& boss);
    void AddMovePwd(MoveDir direction);
    void RewardMovePwd();
    const ChapterLvCfg* LvCfg() const;

    // The steps of the boss levels' secret that have been walked.
    std::vector<MoveDir> _movePwd;
    bool _hasInputPwd = false;
    // GetStep when the level began, and how many of its steps were taken back. The history holds neither.
    int stepsBefore = 0;
    int undone = 0;
    std::map<int, BossState> _bossState;
    // The beaten boss whose level is still to be ended.
    MonsterPtr _sucBoss;
    bool nextLevelQueued = false;
    // The discarding is over, and the next level may begin.
    bool discardDone = false;
};

}  // namespace duskvale
