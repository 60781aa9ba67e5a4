#include <array>

#include "game/data/ids/CardIds.h"
#include "game/data/ids/FragmentIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"

// Monsters that give and take.
namespace duskvale {
namespace {

// The quiz master brings a present for right answers in a row. Each kind of present comes once in a run.
class ChengDaShi : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void InitVal(const std::vector<int>& param) override {
        BaseMonster::InitVal(param);
        _combo = param.empty() ? 0 : param[0];
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead && RewardLevel() >= 0) {
            Give(changeInfo.sourceOwner);
            GameData::GainChenDaShiReward(RewardLevel());
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        if (RewardLevel() < 0) return {"玩家回答问题之书连击达到一定数量后会为玩家带来特殊的礼物"};
        const Reward* reward = GetReward();
        return {GetGroupName(),
                "玩家回答问题之书连击数达到",
                {_combo, RemarkTextColor::Buff},
                "，成大师给你带来了",
                {reward ? reward->name : "一张随机卡牌", RemarkTextColor::Special}};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("combo", _combo);
    }

  private:
    struct Reward {
        const char* name;
        // 0: a fragment of a memory, or the next card of the deck for who has it.
        int cardId;
    };

    // Below 0 for no reward.
    int RewardLevel() const { return _combo < 5 ? -1 : _combo / 5 - 1; }
    // Null for a random card.
    const Reward* GetReward() const {
        static constexpr std::array<Reward, 5> rewards{{{"一张炸弹卡", CardIds::LieZhiZhaYao},
                                                        {"一张时间回溯卡", CardIds::ShiJianHuiSu},
                                                        {"一张痊愈药水卡", CardIds::QuanYuYaoShui},
                                                        {"一张扩充卡", CardIds::KuoRong},
                                                        {"一个神秘奖励", 0}}};
        const auto level = static_cast<std::size_t>(RewardLevel());
        const bool isKnown = level < rewards.size() && GameData::GetChenDaShiReward(RewardLevel()) == 0;
        return isKnown ? &rewards[level] : nullptr;
    }
    void Give(const CardPtr& killer) const {
        const RolePtr taker = Run().PlayerBehind(AsRole(killer));
        if (!taker) return;
        const Reward* reward = GetReward();
        // In a match it is a card for everybody: the other side does not know what a player has collected.
        const bool maybeFragment = reward && reward->cardId == 0 && !BaseMapData::InMatch();
        if (maybeFragment && !Run().player.fragments.contains(FragmentIds::FromQuizMaster)) {
            return Run().FoundFragment(FragmentIds::FromQuizMaster);
        }
        const bool isKnown = reward && reward->cardId != 0;
        const NormalCardPtr card =
            isKnown ? CardFactory::CreateCard(reward->cardId) : Run().cardGenerator->GetNextUserCard(taker->userId);
        if (card) Board().AddHandCard(taker, card, Board().GetCardView(killer));
    }

    // Right answers in a row that have called it.
    int _combo = 0;
};

// The imp with the bag steals coins, and is worth some.
class DaiZhongXiaoGui : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        const RolePtr role = Run().GetAliveRandomRole();
        if (!role) return {};
        ++currentTurn;
        const int period = IntAttr("turnCount");
        const bool steals = period == -1 || (period != 0 && currentTurn % period == 0);
        const int coins = IntAttr("stealNum");
        if (!steals || role->AddCoins(-coins) == 0) return {};
        Show().PlayCoins(coins, Board().GetCardView(role), View()).End([this, self = Self()] {
            if (!isDead) Say("monster.dzxg.talk", 3, nullptr);
        });
        return {};
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        const int coins = Dice().Next(IntAttr("giveNumMin"), IntAttr("giveNumMax"));
        const RolePtr killer = AsRole(changeInfo.sourceOwner);
        if (killer) CardUtils::AddRoleCoin(killer, 5, coins, Board().GetCardView(killer));
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const std::string worth = std::to_string(IntAttr("giveNumMin")) + "-" + std::to_string(IntAttr("giveNumMax"));
        return {GetGroupName(),
                "每",
                {IntAttr("turnCount"), RemarkTextColor::Nerf},
                "回合偷取玩家",
                {IntAttr("stealNum"), RemarkTextColor::Nerf},
                "金币，死亡时获得",
                {worth, RemarkTextColor::Buff},
                "金币"};
    }

  private:
    // Turns that it has taken part in.
    int currentTurn = 0;
};

// Eats the food around it, and grows by it.
class TieZui : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        const std::vector<CardPtr> foods = LivingCards(
            [this](const BaseData& card) { return card.DataType() == CardType::Food && Distance(*this, card) == 1; });
        if (foods.empty()) return {};
        Volley volley;
        for (const CardPtr& food : foods) {
            if (food->GetFinalVal() == 0) continue;
            const auto reach = [this, self = Self(), view = Board().GetCardView(food)] {
                Show().PlaySound("eat2");
                Show().PlayStreak("particleEat", View(), view, 1, 0);
                return Show().PlayLunge(View(), view, 0.25f).End([] { return Show().Wait(0.25f); });
            };
            volley.Add(Show().Wait(static_cast<float>(volley.Count())).End(reach),
                       [this, self = Self(), food] { return Eat(food); });
        }
        Show().Wait(static_cast<float>(foods.size() - 1)).End([this, self = Self()] {
            if (!isDead) Say("monster.tiezui.talk", 3, nullptr);
        });
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {GetGroupName(), "会吃掉周围的食物提升自身数值"}; }

  private:
    CountDown Eat(const CardPtr& food) {
        if (food->isDead || isDead) return {};
        Show().PlaySound("food1");
        Show().PlayEffect(CardEffectName::Heal, View());
        const ValChangeResult eaten = ChangeValue(food, Caused(-food->GetFinalVal()));
        ChangeValue(Self(), Caused(-eaten.changeVal));
        return eaten.cd;
    }
};

}  // namespace

std::vector<MonsterClass> GreedyMonsters() {
    return {
        MonsterClass::Of<ChengDaShi>("ChengDaShi"),
        MonsterClass::Of<DaiZhongXiaoGui>("DaiZhongXiaoGui"),
        MonsterClass::Of<TieZui>("TieZui"),
    };
}

}  // namespace duskvale
