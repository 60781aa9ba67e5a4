#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/data/config/Enums.h"
#include "game/data/config/MonsterVo.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/rules/cards/BaseData.h"

namespace duskvale {

class TinyMT32Random;
struct GuideVo;

// A monster. A role that steps onto it takes its value as damage and, if it lives, kills it.
class BaseMonster : public BaseData {
  public:
    explicit BaseMonster(const MonsterVo& cfg) : _cfg(&cfg), MonsterType(cfg.bossType) {}

    CardType DataType() const override { return CardType::Monster; }
    // Its group; see MonsterManager::Group.
    int SubType() const override;
    int Id() const override { return _cfg->id; }
    std::string NameKey() const override { return _cfg->nameKey; }
    std::string Pic() const override { return _cfg->res; }
    std::string Border() const override { return GetMonsterBorder(MonsterType); }
    BorderEffectType GetBorderEffectType() const override;
    engine::Color BaseColor() const override { return {0.81f, 0.24f, 0.24f, 0.89f}; }
    ColorTexts GetRemark_ZH_CN() const override { return {_cfg->remark}; }
    ColorTexts GetSkillRemark_ZH_CN() const override;

    // Refuses what its kind is immune to, and weighs the rest by its group's factors.
    ValChangeResult DoValChange(const ValChangeInfo& info) override;
    // Only a dead monster can be taken off the board.
    CountDown Destroy(const CardPtr& source) override;
    CountDown AddTag(const std::string& tId, int turnCount, bool addNow = false,
                     const std::vector<int>& initParam = {}) override;
    void OnShow(const ViewPtr& view) override;
    void LoadSuc() override;

    // Level, number in the run, tags and value. The parameters belong to the subclass.
    virtual void Init(const std::vector<int>& param);
    virtual void InitTags(const std::vector<int>& param);
    virtual void InitVal(const std::vector<int>& param);
    // Grows the value with the progress of an endless run.
    virtual void InitEndlessVal(const std::vector<int>& initParams);
    // A role steps onto the monster; it came from that cell.
    virtual CountDown Eaten(const CardPtr& user, Cell fromGrid);
    // The hit that the one who steps onto it takes.
    virtual ValChangeResult DoHurtWhenEaten(const CardPtr& user);

    // In an endless run: stronger, and with loot.
    void ChangeToSuper();

    int HideMode() const { return _cfg->cardHiddenMode; }
    const std::vector<int>& Coins() const { return _cfg->GetCoinArr(); }
    bool HasSole() const { return _cfg->hasSoul; }
    // A step of the boss's talk calls this with its `callFunName`, and may be told here what to point at.
    virtual void GuideCall(const std::string& /*function*/, GuideVo& /*step*/) {}
    // "火焰生物：" and the like, for the rules texts of a family.
    std::string GetGroupName() const;
    static std::string GetMonsterBorder(duskvale::MonsterType bossType);

    void Members(engine::JsonMembers& json) override;
    static MonsterPtr FromJson(const engine::Json& in) {
        return std::dynamic_pointer_cast<BaseMonster>(BaseData::FromJson(in));
    }

    const MonsterVo* _cfg;
    int lv = 0;
    duskvale::MonsterType MonsterType;
    // The loot of an endless run's master.
    std::vector<RewardItemVo> reward;

  protected:
    // Registers the monster with the forwarders of the bus events that its class follows.
    virtual void Listen() {}

    // Draws that both sides of a match make alike.
    static TinyMT32Random& Dice();
    // Draws apart from those, see BaseMapData::Aside.
    TinyMT32Random Aside() const;
    ViewPtr View() const;
    // A change that this monster causes.
    ValChangeInfo Caused(int change, ChangeType type = ChangeType::Physical, NatureType nature = NatureType::None,
                         ChangeWay way = ChangeWay::Near) const;
    // One that nothing weakens.
    ValChangeInfo CausedBySoul(int change) const {
        return Caused(change, ChangeType::Soul, NatureType::None, ChangeWay::Space);
    }
    // Says one of the lines `key`1 to `key`count.
    void Say(const std::string& key, int count, TinyMT32Random* random = &Dice()) const;
    // Whether the change is the local player's doing.
    static bool IsByMe(const ValChangeInfo& change);
    // What happens to somebody who is spared.
    static ValChangeResult Harmless(const BaseData& user);

    int IntAttr(std::string_view name) const { return _cfg->GetIntAttr(lv, name); }
    double DoubleAttr(std::string_view name) const { return _cfg->GetDoubleAttr(lv, name); }
    template <class T>
    const T* CfgAttr(std::string_view name) const {
        return _cfg->GetAttrCfg<T>(lv, name);
    }
    // Empty when absent.
    template <class T>
    const std::vector<T>& ListAttr(std::string_view name) const {
        return _cfg->attrConfig.List<T>(name, lv);
    }
};

}  // namespace duskvale
