#pragma once
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/data/config/Enums.h"
#include "game/framework/base/Integer.h"
#include "game/rules/run/StepCounter.h"

namespace duskvale {

struct CardVo;
class RunFacts;

// The statistics of one run. It is told what happens, and reports the achievements that follow from it.
//
// The run model makes one for each run and calls Begin. Cards, shops and runes use the static operations; the
// listeners of the run's bus events call the others, all but OnCardUsed one frame after the event.
class GameData {
  public:
    // Listens to the events of all runs, until RemoveEvent. Once is enough for a whole game.
    static void RegisterEvent();
    static void RemoveEvent();

    // The latest run's; after it has ended, too. Null before the first.
    static std::shared_ptr<GameData> nowData;
    // Makes these statistics the current ones. `run` must live until the next Begin or End.
    static void Begin(std::shared_ptr<GameData> data, const RunFacts& run);
    // The run model goes away. The statistics can still be read.
    static void End();

    // Told by cards, monsters, the in-run shop and runes. All of them do nothing, or answer 0, before the first run.
    static void RoleBeHit();
    // Hits since the last call while the role was mad.
    static int ResetCrazyBeHit();
    static void RoastFood(const CardVo& food, bool isInHand);
    static void RefreshStore();
    static void BuyCard();
    // A food card fell off the board when the level's boss split.
    static void RuanNiFoodOut();
    static int GetRuanNiOutFoodCount();
    static int GetTurnCastMagicTotal();
    static int GetLevelMonsterKillNumber();
    static int GetSuperMonsterKill();
    static int GetSnakeKill();
    // How often the quiz master's reward of that level was taken.
    static int GetChenDaShiReward(int level);
    static void GainChenDaShiReward(int level);
    static void FuWenAdGet(int count);

    // Something that the player's role did to another card.
    struct Hit {
        // The card that was hit: its number in the run, and its rank if it is a monster.
        int dataId = 0;
        std::optional<MonsterType> monster = std::nullopt;
        // What it lost; 0 or less for anything but damage.
        int damage = 0;
        bool isDead = false;
        // The kind of card that the role used, 0 for none.
        int sourceCard = 0;
    };

    void OnMonsterDie(int monsterId, MonsterType rank, bool isByRole);
    // The role stepped onto a card that is no monster.
    void OnCardEaten();
    // The role got a card, from the board or into the hand.
    void OnCardGot(const CardVo& card, bool isRoast);
    // Cards grow with each magic card of a step, also with an opponent's.
    void OnCardUsed(const CardVo& card, bool isByRole = true);
    void OnArmorChange(int change);
    void OnCoinChange(int change);
    void OnFoodHeal(int change);
    void OnMaxHpChange();
    // Whether the dodged hit would have killed is only asked when it matters.
    void OnRoleDodge(const std::function<bool()>& wouldKill);
    void OnRoleTagChange();
    void OnHit(const Hit& hit);
    void OnNextLevel();

    // Monsters of rank Master killed, and otherworld cards that runes have won: both go into the run's report.
    Integer superKilledTotal;
    Integer fuWenAdCount;
    // Magic cards used in the current step. Cards grow by it, so an undone step takes them back.
    GameTurnData turnMagicCast;

    void Members(engine::JsonMembers& json);

  private:
    void OnRoastedMeat();
    void OnMagicCast();
    void OnDamage(const Hit& hit);
    Integer& ChenDaShiReward(int level);

    // Killed by the role since it last stepped onto something else.
    Integer _monsterKilledContinuous;
    GameContinuouslyData _roleDodge;
    // Damage to monsters in the current step.
    GameTurnData _hurtInfo;
    Integer _killedTotal;
    Integer _armorTotal;
    Integer _coinTotal;
    Integer _magicCastTotal;
    // Of the current level.
    Integer _levelMagicCast;
    Integer _levelMonsterKilled;
    Integer _levelCoinCardGet;
    // Not hit in the current level, and how many levels ended so.
    bool _safe = true;
    Integer _safeLevel;
    Integer _weaponGetCount;
    Integer _footHpResume;
    // Always 0.
    Integer _lastStoreId;
    Integer _roastedMeatCount;
    Integer _refreshStoreCount;
    Integer _buyCardCount;
    Integer _ruanNiOutFoodCount;
    // The card that the last fireballs hit, and how often in a row.
    std::array<int, 2> _huoQiuLianXu{};
    // Kills of the two kinds that achievements name.
    int _snakeKilled = 0;
    int _douDouBeKill = 0;
    int _beHitWhenCrazy = 0;
    // By level; absent before the first quiz master.
    std::optional<std::vector<Integer>> _chenDaShiRewardCount;
};

}  // namespace duskvale
