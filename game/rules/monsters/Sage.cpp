/*
 * Lets the answers to questions decide a fight. The sage joins an answer event when it starts to
 * listen, and each answer then leads to Lose or Win, which change values by the question's points.
 * The countdown of that change goes back to the sender through the answer's list of reactions.
 */
#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {
namespace {

// Fights with questions: a right answer hurts the sage, a wrong one the one who gave it.
class BeiTaZhiZhe : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead && IsByMe(changeInfo)) Finds::Now().Achievement(AchieveIds::Sage);
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "玩家每回答正确一个问题对智者造成题目分数的伤害，回答错误则被吸取相应生命"};
    }

  protected:
    void Listen() override {
        // One static handler serves all sages. It captures nothing and gets the sage as its card,
        // so each sage only has to add itself.
        static EventHandlerProxy<AnswerData> answers([](const CardPtr& card, const AnswerData& answer) {
            if (card->isDead) return;
            auto& sage = static_cast<BeiTaZhiZhe&>(*card);
            answer.reactions->push_back(answer.isCorrect ? sage.Lose(answer) : sage.Win(answer));
        });
        answers.AddCard(Self());
    }

  private:
    // The answering card is named as the source, so a deadly answer counts as its kill in Die. A
    // question worth 5 points costs the sage 5.
    CountDown Lose(const AnswerData& answer) {
        Say("monster.beitazhizhe.right", 5);
        Show().PlaySound("blade2");
        Show().PlayEffect(CardEffectName::Blade, View(), 1.5f);
        const CardPtr user = answer.user;
        return ChangeValue(Self(),
                           {user, -answer.question.point, user, ChangeType::Soul, NatureType::None, ChangeWay::Space})
            .cd;
    }
    CountDown Win(const AnswerData& answer) {
        Say("monster.beitazhizhe.wrong", 5);
        const CountDown hurt = ChangeValue(answer.user, CausedBySoul(-answer.question.point)).cd;
        // The sage heals only when it is below its base value, and heal.max sets that value as the
        // ceiling. The returned countdown is that of the user's loss, not of the healing.
        if (ExtraVal() < 0) {
            ValChangeInfo heal = CausedBySoul(answer.question.point);
            heal.max = GetBaseVal();
            ChangeValue(Self(), heal);
        }
        return hurt;
    }
};

}  // namespace

std::vector<MonsterClass> Sage() {
    return {MonsterClass::Of<BeiTaZhiZhe>("BeiTaZhiZhe")};
}

}  // namespace duskvale
