/*
 * Implements props that pick cards on the board and change their value, either down to nothing or
 * up towards a ceiling. CardEffect first lets AddTagCard do its part, then gathers candidates, and
 * a user with the DianKuang tag stops in between. The pick comes from the player through
 * Board().GetTargets or from the run's Random, and both ways end in the same private method, Kill
 * or Raise. Targets and CardEffect draw on the same candidate method, so what is offered
 * beforehand matches what can be hit.
 */
#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/cards/generic/GenericCards.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/tags/TagIds.h"

// Props for whose targets the player is asked.
namespace duskvale {
namespace {

// Kills monsters outright.
class AnHeiFuProp : public AddTagCard {
  public:
    using AddTagCard::AddTagCard;

    // Offers victims only when the player may choose; the random kind has none to show in advance.
    std::vector<CardPtr> Targets(const RolePtr& /*role*/) const override {
        return IsChosen() ? Victims() : std::vector<CardPtr>();
    }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        AddTagCard::CardEffect(cardView, user);
        const int count = IntAttr("count");
        if (user->HasTag(TagIds::DianKuang) || count <= 0) return {};
        const std::vector<CardPtr> candidates = Victims();
        if (candidates.empty()) return {};
        // Choosing needs both a role and a prop of the chosen type. Any other user of such a prop
        // falls through to the random draw below.
        if (const RolePtr role = AsRole(user); role && IsChosen()) {
            return Board().GetTargets(role, candidates, count, 0).End([this, self = Self(), user](const auto& views) {
                return Kill(views, user);
            });
        }
        std::vector<ViewPtr> views;
        // Draws from the run's own Random, with the same candidates and count that the player
        // would have been given.
        for (const CardPtr& card : RandomTools::Sampling(candidates, count, &RunCards().Random)) {
            views.push_back(Board().GetCardView(card));
        }
        return Kill(views, user);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {"消灭", {IntAttr("count"), RemarkTextColor::Buff}, "个", IsChosen() ? "指定" : "随机"};
        if (!TakesUnhurt()) text.push_back("受伤");
        text.push_back("怪物");
        const ColorTexts tags = AddTagCard::GetSkillRemark_ZH_CN();
        if (!tags.empty()) text.push_back(",");
        return text += tags;
    }

  private:
    bool IsChosen() const { return IntAttr("type") == 1; }
    bool TakesUnhurt() const { return IntAttr("hurtType") == 1; }
    std::vector<CardPtr> Victims() const {
        const auto found = RunCards().GetMonsters([all = TakesUnhurt()](const BaseMonster& monster) {
            // Bosses are never victims. Unless unhurt monsters are allowed as well, only those
            // with a negative ExtraVal qualify.
            return !monster.IsBoss() && (all || monster.ExtraVal() < 0);
        });
        return {found.begin(), found.end()};
    }

    // Takes the views from either way of choosing. An empty list makes no sound and adds nothing
    // to the volley.
    CountDown Kill(const std::vector<ViewPtr>& views, const CardPtr& user) const {
        if (!views.empty()) Show().PlaySound("kill");
        Volley volley;
        for (const ViewPtr& view : views) {
            Show().Shake(view);
            Show().PlayParticle("particleKill", view, 1.5f);
            // The card is taken from the view now but its value is read only after the wait, so
            // the blow matches what the card has left at that moment.
            volley.Add(Show().Wait(0.6f), [self = Self(), card = view->c, user] {
                if (!card) return;
                const ValChangeResult result = ChangeValue(
                    card, {self, -card->GetFinalVal(), user, ChangeType::Soul, NatureType::None, ChangeWay::Space});
                // Counts the change that really took place, and only for the player's own role:
                // -100 is enough, -99 is not.
                if (user == RoleCard::Me && result.changeVal <= -100)
                    Finds::Now().Achievement(AchieveIds::GiantKilledOutright);
            });
        }
        return volley.End();
    }
};

// Raises the value of a card that no other cup has raised yet.
class AnHeiShengBeiCard : public AddTagCard {
  public:
    using AddTagCard::AddTagCard;

    std::vector<CardPtr> Targets(const RolePtr& role) const override { return Candidates(role); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const CountDown given = AddTagCard::CardEffect(cardView, user);
        // The tags have been given by now, so this return and the next hand back their countdown
        // instead of dropping it.
        if (user->HasTag(TagIds::DianKuang)) return given;
        const std::vector<CardPtr> candidates = Candidates(user);
        if (candidates.empty()) return given;
        if (const RolePtr role = AsRole(user)) {
            // The callback runs once the player has answered, so self keeps the prop alive for it.
            // An empty answer raises nothing.
            return Board().GetTargets(role, candidates, 1, 0).End([this, self = Self(), user](const auto& views) {
                if (!views.empty()) Raise(views.front(), user);
            });
        }
        return Raise(Board().GetCardView(RandomTools::RandomOne(candidates, &RunCards().Random)), user);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const CardFilterCfg* filter = CfgAttr<CardFilterCfg>("filter");
        ColorTexts text = {"指定场上一张未被", GetName(),
                           "影响过的",         {filter ? filter->remark : "", RemarkTextColor::Special},
                           "数值提高",         {static_cast<int>(DoubleAttr("pro") * 100), RemarkTextColor::Buff},
                           "%最高(999)"};
        if (const auto* tag = CfgAttr<InitTagVo>("targetTag")) {
            text += {",并使其获得", {tag->remark, RemarkTextColor::Nerf}};
        }
        const ColorTexts tags = AddTagCard::GetSkillRemark_ZH_CN();
        if (!tags.empty()) text.push_back(",");
        return text += tags;
    }

  private:
    std::vector<CardPtr> Candidates(const CardPtr& user) const {
        const CardFilterCfg* filter = CfgAttr<CardFilterCfg>("filter");
        // Without a configured filter there are no candidates, and so the prop has no target at
        // all.
        if (!filter) return {};
        std::vector<CardPtr> candidates = RunCards().GetBaseData(*filter, user);
        // Removes the cards that this kind of prop has affected already, so that its raises do not
        // pile up on one card.
        std::erase_if(candidates, [this](const CardPtr& card) { return card->CheckEffectedByCId(*this); });
        return candidates;
    }
    CountDown Raise(const ViewPtr& view, const CardPtr& user) const {
        constexpr int top = 999;
        const CardPtr card = view->c;
        Show().PlaySound("magic9");
        Show().PlayParticle("particleDarkAll", Spot::Middle(), 3);
        Show().PlayParticle("particleDarkSpark", view);
        // The sound and particles have played by this point even if there is nothing to raise.
        // Going on only below the top also keeps the difference worked out next above 0.
        if (!card || card->isDead || card->GetFinalVal() >= top) return {};
        const int now = card->GetFinalVal();
        // The share is cut to a whole number, then held to the room left below 999. With pro 0.5 a
        // value of 5 gains 2, and a value of 800 gains 199 instead of 400.
        const int raise = std::min(static_cast<int>(DoubleAttr("pro") * now), top - now);
        const ValChangeResult result =
            ChangeValue(card, {Self(), raise, user, ChangeType::Physical, NatureType::Dark, ChangeWay::Near});
        const auto* tag = CfgAttr<InitTagVo>("targetTag");
        // The extra tag is tied to a raise that went through normally; otherwise the countdown of
        // the value change is the result.
        if (result.status != ResultStatus::Normal || !tag) return result.cd;
        return card->AddTag(tag->tagId, tag->tagTurn, tag->addNow, tag->InitParam());
    }
};

}  // namespace

// Lists the props of this family by name, which is how code outside the unnamed namespace gets at
// them.
std::vector<NormalCardClass> TargetProps() {
    return {
        NormalCardClass::Of<AnHeiFuProp>("prop.AnHeiFuProp"),
        NormalCardClass::Of<AnHeiShengBeiCard>("prop.AnHeiShengBeiCard"),
    };
}

}  // namespace duskvale
