#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/data/config/RoleVo.h"
#include "game/rules/cards/BaseData.h"

namespace duskvale {

class IShield;
struct FuWenData;
struct StartRoleInfo;

// Where a role stands in the turn. The next turn starts when every role has reached TurnEnd.
enum class RoleGameState { Waiting = 0, Playing = 1, Move = 2, TurnSettlement = 3, TurnEnd = 4 };

enum class ArmorChangeSource { Other = 0, Equip = 1, Magic = 2, Role = 3, Tag = 4, Question = 5, Hurt = 6, Prop = 7 };

// A player's character, with everything that the player owns in a run. Its value is its HP.
class RoleCard : public BaseData {
  public:
    using Rune = std::shared_ptr<FuWenData>;

    static constexpr float SoulPro = 0.005f;
    static constexpr int MaxArmor = 999;
    static constexpr int MaxCrystals = 3;
    // HP that a role loses when the player lets a turn of a match run out.
    static constexpr int TimeoutLife = 2;

    // The local player's role; none without a run. Whether a role is the player's is asked of this, not of its user id:
    // the role of a daily challenge has an id of its own.
    static RolePtr Me;

    // The record is the role's own: a run changes its numbers.
    explicit RoleCard(std::shared_ptr<const RoleVo> cfg) : cfg(std::move(cfg)) {}

    CardType DataType() const override { return CardType::Role; }
    int SubType() const override { return -1; }
    int Id() const override { return cfg->id; }
    std::string NameKey() const override { return cfg->nameKey; }
    std::string Pic() const override { return cfg->res; }
    std::string Border() const override { return {}; }
    engine::Color BaseColor() const override { return gitterColor; }
    ColorTexts GetRemark_ZH_CN() const override { return {cfg->remark}; }

    int GetBaseVal() const override { return originalMaxHp; }
    int GetFinalVal() const override { return nowHp; }
    int ExtraVal() const override { return nowHp - originalMaxHp; }
    ValChangeResult DoValChange(const ValChangeInfo& change) override;
    CountDown TurnEffect() override;
    CountDown TurnOver() override;
    void RemoveTag(const std::string& tagId) override;
    void LoadSuc() override;
    CardPtr DeepCopy(bool isHistory) const override;

    // The names of the role's voice lines.
    virtual std::vector<std::string> Voices() const = 0;
    // Steps of a level that sets none.
    virtual int TurnStep() const { return 10; }
    virtual void Init(const std::vector<int>& initParam);
    virtual void NewGameStart();
    virtual ValChangeResult Hurt(const ValChangeInfo& change);
    virtual ValChangeResult Resume(const ValChangeInfo& change);
    // These three answer what really changed.
    virtual int AddArmor(int amount, ArmorChangeSource source = ArmorChangeSource::Other,
                         const CardPtr& card = nullptr);
    int AddCoins(int coin);
    int AddMaxHp(int addVal, const CardPtr& source, const CardPtr& user, int resumeVal);

    // Gives the role a weapon, or none. One of the same kind as the held one merges into it.
    void SetWeapon(const WeaponPtr& weapon);
    // Back to life with full HP and no bad tags.
    void Resurrection();
    // Whether the hit would kill. Changes nothing.
    bool CheckCanSkill(const ValChangeInfo& change) const;

    void AddScapegoat(const std::shared_ptr<IShield>& shield);
    bool RemoveScapegoat(const IShield* shield);

    // False when the role already holds three.
    bool AddCrystal(int color);
    void ClearCrystal() { crystalArray.clear(); }
    const std::vector<int>& Crystals() const { return crystalArray; }

    int GetNowLv() const;
    int MaxHp() const { return originalMaxHp; }
    // Whether the run ends for the role. isDead is set by the same blow, and is what cards and tags go by. Only a
    // Resurrection undoes either.
    bool IsOutOfHp() const { return nowHp <= 0; }
    int StepLeft() const { return _stepLeft; }
    void SetStepLeft(int steps);
    void TurnStart() { gameState = RoleGameState::Waiting; }
    void TimeoutAdd() { ++timeoutCount; }
    void PlayVoice();
    void StopVoice();

    // The numbers that the server gave the role for the run.
    void SetProperties(const StartRoleInfo& info);
    // At the start of a run; on a role shown outside of one; and to set a run's role back to its start.
    void SetRuneTrigger(const std::vector<Rune>& runes);
    void SetRuneProperties(const std::vector<Rune>& runes);
    void ResetProperties(const std::vector<Rune>& runes);
    void AddPropertiesPro(PlayerPropertyType property, int pro) { propertiesAdditionPro[property] += pro; }

    void Members(engine::JsonMembers& json) override;
    static RolePtr FromJson(const engine::Json& in);

    std::shared_ptr<const RoleVo> cfg;
    engine::Color gitterColor;
    WeaponPtr NowWeapon;
    // The role's tags that take damage off it, in the order in which they are asked.
    std::vector<std::shared_ptr<IShield>> shields;
    int originalMaxHp = 0;
    int nowHp = 0;
    int coins = 0;
    int armor = 0;
    std::vector<NormalCardPtr> handCards;
    int maxHandCards = 0;
    // Colour digits in the order in which they were taken.
    std::vector<int> crystalArray;
    // The runes by their kind, and the step in which each last acted.
    FlatMap<int, Rune> nowFuWen;
    FlatMap<int, int> fuWenTriggerTurn;
    // What runes add to a property, in percent.
    FlatMap<PlayerPropertyType, int> propertiesAdditionPro;
    // Chance that a killed monster yields a soul that the player has not got yet.
    float soulPro = SoulPro;
    int userId = 0;
    // With which its player entered the run; 0 for a role that is only shown, whose level is the player's of now.
    int lv = 0;
    int crazyTurn = 0;
    RoleGameState gameState = RoleGameState::Waiting;
    int timeoutCount = 0;

  private:
    // What the shields leave of a change.
    ValChangeInfo PassShields(ValChangeInfo change, bool isMock) const;
    // What armour takes of a hit.
    int ArmorShare(const ValChangeInfo& change) const;
    void RegisterRunes(const std::vector<Rune>& runes);
    void TakeBaseProperties();
    void TakeChallengeProperties();

    int _stepLeft = 0;
};

}  // namespace duskvale
