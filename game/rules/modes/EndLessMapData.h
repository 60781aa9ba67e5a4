#pragma once
#include <string>
#include <vector>

#include "game/framework/base/OrderedMap.h"
#include "game/rules/modes/EndlessBuffLogic.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

struct EndlessCfg;

// A run on one floor of a chapter's endless mode: the board refills, and the run lasts until the role dies or the
// player has enough. On the way there are stars for steps, buffs for turns, and masters with loot.
class EndLessMapData : public BaseMapData {
  public:
    static std::shared_ptr<EndLessMapData> Instance() { return ModelOf<EndLessMapData>(GameMode::EndLess); }
    static void SetActive() { BaseMapData::Instance = Instance(); }
    static void StartEndlessGame(const GameStartResult& startInfo);

    void ResetData() override;
    void TryTurnStart() override;
    bool MayOverfillHand() const override { return false; }
    void GameStart() override;
    bool CheckDead(const RolePtr& roleCard) override;
    void CheckNoWayOut(const RolePtr& /*roleCard*/) override {}
    CountDown TurnOver() override;
    CountDown CheckGameOver() override;
    bool SetData(const CardPtr& card, Cell cell) override;
    MoveEndAddCardWay GetAddCardWay(Cell pos, MoveDir dir) const override;
    int GetCardLv(int cId) const override;
    int EndlessMonsterGrow() const override;
    int EndlessSuperMonsterStep() const override;
    int GetTempTypeValAdd(const BaseData& card) const override;
    std::map<std::string, std::string> GetGameData() const override;

    // The floor that is played; null when it is not configured.
    const EndlessCfg* NowEndLessCfg() const;
    // Whether the next card that is dealt should be an elite monster, or a buff card.
    bool CheckNeedSuperMonster() const;
    bool CheckNeedBuff() const;
    // Also when the player has had enough.
    void GameOver();
    bool HasKillRewards() const override { return true; }
    void Strengthen(BaseMonster& monster) const override;
    void MasterMonsterKilled(const BaseMonster& monster, const ViewPtr& view) override;
    std::vector<RewardItemVo> GetAllRewardList() const;

    // The player takes one of the offers, which were drawn so many times for him; and what he took in the record.
    void TakeBuff(const EndlessBuffVo& offer, int draws);
    void TakeBuffAgain();
    void AddBuff(const EndlessBuffVo& offer);
    // The strength taken under that key so far.
    int GetBuffVal(const std::string& key) const;
    int GetBuffCount() const { return static_cast<int>(_allBuff.size()); }
    // A description of each.
    std::vector<std::string> GetBuffs() const;

    void Members(engine::JsonMembers& json) override;

    // The energy that the next buff card needs, and what there is of it.
    int maxEnergy = 0;
    int nowEnergy = 0;
    // Step stars reached.
    int nowStar = 0;

  protected:
    std::any ModeState() const override;
    void SetModeState(const std::any& state) override;

  private:
    struct State;

    void AddBuffEnergy();
    void CheckStar();
    void RaiseRune(int runeId, int by);

    // The step from which the next elite monster is counted.
    int superMonsterNo = 0;
    // Buff cards dealt so far.
    int _playerBuffLv = 0;
    std::vector<RewardItemVo> _monsterReward;
    std::vector<RewardItemVo> _nowStarReward;
    OrderedMap<std::string, EndlessBuffVo> _allBuff;
};

}  // namespace duskvale
