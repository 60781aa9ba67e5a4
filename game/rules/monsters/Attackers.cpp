#include <cmath>

#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"

// Monsters that go for the roles by themselves.
namespace duskvale {
namespace {

// Hits every role next to it, every turn, and may leave a tag.
class AttackAheadMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        Volley volley;
        for (const RolePtr& role : Run().GetRoles()) {
            if (Distance(*this, *role) >= 2) continue;
            // One after the other.
            const CountDown before = Show().Wait(0.4f * static_cast<float>(volley.Count()));
            volley.Add(before.End([this, self = Self(), role] { return Lunge(role); }), [this, self = Self(), role] {
                const CountDown after = ChangeValue(role, Caused(-GetFinalVal())).cd;
                if (const InitTagVo* tag = CfgAttr<InitTagVo>("addTag")) GiveTag(role, *tag);
                return after;
            });
        }
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const InitTagVo* tag = CfgAttr<InitTagVo>("addTag");
        if (!tag) return {"主动攻击附近的玩家"};
        const std::vector<int> params = tag->InitParam();
        return {GetGroupName(),
                "主动攻击附近的玩家，并造成",
                {tag->GetTagDisplayName(), RemarkTextColor::Nerf},
                "。每回合",
                {params.empty() ? 0 : params[0], RemarkTextColor::Nerf},
                "点伤害，持续",
                {tag->tagTurn, RemarkTextColor::Nerf},
                "回合"};
    }

  private:
    CountDown Lunge(const RolePtr& role) const {
        const ViewPtr view = View();
        const ViewPtr target = Board().GetCardView(role);
        PlaySound(CfgAttr<SoundPlayCfgVo>("attackSound"));
        if (const auto* effect = CfgAttr<PlayParticlesCfg>("attackEffect")) Show().PlayParticles(*effect, target, view);
        return Show().PlayLunge(view, target).End([this, self = Self(), view, target] {
            if (const auto* effect = CfgAttr<PlayParticlesCfg>("hurtEffect"))
                Show().PlayParticles(*effect, target, view);
        });
    }
};

// Hits a role from afar every few turns.
class RemoteMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void Init(const std::vector<int>& param) override {
        currentTurn = 0;
        BaseMonster::Init(param);
    }
    CountDown TurnEffect() override {
        BaseMapData& run = Run();
        if (run.IsRoleDead() || ++currentTurn < IntAttr("attackCd")) return {};
        const float delay = std::fmod(static_cast<float>(Dice().NextDouble()), 0.5f);
        const RolePtr role = run.GetAliveRandomRole();
        if (!role) return {};
        currentTurn = 0;
        return Show().Wait(delay).End([this, self = Self(), role] { return Launch(role); });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const int period = IntAttr("attackCd");
        ColorTexts text = {GetGroupName()};
        if (period <= 0) {
            text += {"每回合对玩家造成"};
        } else {
            text += {{period - currentTurn, RemarkTextColor::Special}, "回合后对玩家造成"};
        }
        return text += {{HitCfg().val, RemarkTextColor::Nerf}, "点远程伤害"};
    }

  private:
    ChangeTypeValCfg HitCfg() const {
        const auto* cfg = CfgAttr<ChangeTypeValCfg>("hurtValConfig");
        return cfg ? *cfg : ChangeTypeValCfg();
    }
    CountDown Launch(const RolePtr& role) const {
        const ViewPtr view = View();
        const ViewPtr target = Board().GetCardView(role);
        PlaySound(CfgAttr<SoundPlayCfgVo>("attackSound"));
        Play("attackEffect", target, view);
        PlaySound(CfgAttr<SoundPlayCfgVo>("pathMoveSound"));
        return Play("pathMoveEffect", target, view).End([this, self = Self(), role, target, view] {
            PlaySound(CfgAttr<SoundPlayCfgVo>("hurtSound"));
            Play("hurtEffect", target, view);
            if (role->isDead) return;
            const ChangeTypeValCfg hit = HitCfg();
            ChangeValue(role, Caused(-hit.val, hit.changeType, hit.natureType, hit.changeWay));
        });
    }
    CountDown Play(const char* effect, const ViewPtr& target, const ViewPtr& view) const {
        const auto* cfg = CfgAttr<PlayParticlesCfg>(effect);
        return cfg ? Show().PlayParticles(*cfg, target, view) : CountDown();
    }

    // Turns since the last shot.
    int currentTurn = 0;
};

}  // namespace

std::vector<MonsterClass> Attackers() {
    return {
        MonsterClass::Of<AttackAheadMonster>("AttackAheadMonster"),
        MonsterClass::Of<RemoteMonster>("RemoteMonster"),
    };
}

}  // namespace duskvale
