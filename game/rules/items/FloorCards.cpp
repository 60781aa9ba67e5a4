#include "game/data/ids/CardIds.h"
#include "game/framework/base/EM.h"
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// Terrain: all picture, no tags. Its settings say whether a role can step onto it.
class FloorCard : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool TagEnable() const override { return false; }
    std::string Pic() const override { return {}; }
    std::string Border() const override { return cfg->res; }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override { return {}; }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {}; }
};

// The volcano spreads into every gap when it is stepped on.
class LanYanHuoShanFloor : public FloorCard {
  public:
    using FloorCard::FloorCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override {
        BaseMapData& run = Run();
        for (int r = 0; r < BaseMapData::RowCount; ++r) {
            for (int c = 0; c < BaseMapData::ColCount; ++c) {
                const Cell cell{r, c};
                if (run.GetBaseData(cell, true) || (RoleCard::Me && RoleCard::Me->Pos() == cell)) continue;
                const NormalCardPtr floor = CardFactory::CreateCard(Id());
                if (run.AddCard(floor, cell)) Board().SetData(Board().GetCellView(cell), floor);
            }
        }
        return {};
    }
};

// A mountain that cannot decide between fire and ice. While it is warm or cold, it works on everybody.
class BuWenDingDeShan : public FloorCard {
  public:
    explicit BuWenDingDeShan(const CardVo& cfg) : FloorCard(cfg), _pic(cfg.res) {}

    bool ValEnable() const override { return true; }
    std::string Border() const override { return _pic; }
    int GetBaseVal() const override { return _turnLeft; }
    // Nothing that others do touches it.
    ValChangeResult DoValChange(const ValChangeInfo& /*info*/) override {
        ValChangeResult refused;
        refused.status = ResultStatus::Immune;
        return refused;
    }
    void Init(const std::vector<int>& /*initParam*/) override { Enter(TemperatureEffect::Normal, cfg->res, calmTurns); }
    void LoadSuc() override {
        FloorCard::LoadSuc();
        Board().SetTemperature(state);
    }
    void OnHide(const ViewPtr& view) override {
        FloorCard::OnHide(view);
        if (!Run().GetCardByDataId(dataId)) Board().SetTemperature(TemperatureEffect::Normal);
    }
    CountDown TurnEffect() override {
        return CallTemperature().End([this, self = Self()] {
            if (--_turnLeft == 0) ChangeTemperature();
            ValChangeResult result;
            result.before = _turnLeft + 1;
            result.changeVal = -1;
            EM::Send(CardValChangeData{self, result, {self, -1, self}});
        });
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"不稳定的山，随时可能喷发。什么？还能喷冰？啥玩意儿"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const char* mood = "";
        if (state == TemperatureEffect::Warm) mood = "周围弥漫火山灰和热浪，食物腐败变快，需要找东西降温。";
        if (state == TemperatureEffect::Cold) mood = "太冷了，装备变得易碎，需要找东西取暖才行。";
        return {"免疫所有伤害，", mood, {_turnLeft, RemarkTextColor::Nerf}, "回合后改变活动状态"};
    }

  private:
    static constexpr int calmTurns = 5;

    void Enter(TemperatureEffect next, const std::string& pic, int turns) {
        state = next;
        _pic = pic;
        _turnLeft = turns;
        Board().SetTemperature(next);
    }
    void ChangeTemperature() {
        TinyMT32Random& random = Run().Random;
        const double draw = random.NextDouble();
        const ViewPtr view = Board().GetCardView(Self());
        if (draw < 0.4f) {
            Enter(TemperatureEffect::Warm, "cardbg_floor_huoshan_c", random.Next(5) + 3);
            Announce(view, "warmWind", "particleFrogWarm", "轰隆隆～～～！呼呼呼～～～！");
        } else if (draw < 0.8f) {
            Enter(TemperatureEffect::Cold, "cardbg_floor_huoshan_b", random.Next(5) + 3);
            Announce(view, "coldWind", "particleSnowFly", "嗖嗖嗖～～呜呜呜～～～！");
        } else {
            Enter(TemperatureEffect::Normal, "cardbg_floor_huoshan_a", calmTurns);
        }
        if (view) Board().SetData(view, Self());
    }
    static void Announce(const ViewPtr& view, const char* sound, const char* particle, const char* words) {
        Show().PlaySound(sound);
        Show().PlayParticle(particle, Spot::Middle());
        Show().CardTalk(view, words);
    }

    CountDown CallTemperature() const {
        if (state == TemperatureEffect::Normal) return {};
        const bool isWarm = state == TemperatureEffect::Warm;
        const NatureType nature = isWarm ? NatureType::Fire : NatureType::Ice;
        const int favoured = isWarm ? MonsterManager::HuoYanGroup : MonsterManager::LanYanGroup;
        constexpr int cap = 10;
        ValChangeInfo hurt(Self(), -1, nullptr, ChangeType::Magic, nature, ChangeWay::Space, cap);
        ValChangeInfo heal = hurt;
        heal.val = 1;
        BaseMapData& run = Run();
        Volley::AtOnce([&] {
            for (const MonsterPtr& monster : run.GetMonsters()) {
                ChangeValue(monster, monster->SubType() == favoured ? heal : hurt);
            }
            const CardType perishable = isWarm ? CardType::Food : CardType::Equip;
            for (const NormalCardPtr& card :
                 run.GetNormalCards([perishable](const NormalCard& card) { return card.DataType() == perishable; })) {
                ChangeValue(card, hurt);
            }
            if (const RolePtr role = RoleCard::Me) {
                const int change = IsProtected(*role, isWarm) ? 2 : -2;
                ChangeValue(role, {Self(), change, nullptr, ChangeType::Physical, nature, ChangeWay::Space});
            }
        });
        // Its next mood is drawn after all that this has set going.
        return CountDown::Start({Show().Wait(0.5f), run.Settled()});
    }
    // Frost protects from heat, and fire from cold.
    static bool IsProtected(const RoleCard& role, bool isWarm) {
        const int weapon = isWarm ? CardIds::ShuiQiu : CardIds::HuoBa;
        return role.HasTag(isWarm ? TagIds::DongShang : TagIds::RanShao) ||
               (role.NowWeapon && role.NowWeapon->Id() == weapon);
    }

    TemperatureEffect state = TemperatureEffect::Normal;
    // Turns until the next change; the card shows them.
    int _turnLeft = 0;
    std::string _pic;
};

}  // namespace

std::vector<NormalCardClass> FloorCards() {
    return {
        NormalCardClass::Of<FloorCard>("floor.FloorCard"),
        NormalCardClass::Of<LanYanHuoShanFloor>("floor.LanYanHuoShanFloor"),
        NormalCardClass::Of<BuWenDingDeShan>("floor.BuWenDingDeShan"),
    };
}

}  // namespace duskvale
