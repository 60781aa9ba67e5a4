/*
 * Runs the balls that grow each turn and burst when they die. TurnEffect raises the value and the
 * amount together, and Die hands that amount to the Effect of the derived class, which works on
 * the cards that Around finds. One ball turns its neighbours dark, one hurts them and one gives
 * them value. Effect gets its centre as a parameter and does not ask the ball where it stands, so
 * it can also be called for a ball that is not on the board.
 */
#include <algorithm>
#include <cstdlib>

#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/DirtyBall.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {

// Value and amount stop growing together, because the early return at "maxVal" comes before both.
// With "turnAdd" at 2, the amount goes from 1 to 7 in three growing turns.
CountDown DirtyBall::TurnEffect() {
    const int most = IntAttr("maxVal");
    if (GetFinalVal() >= most) return {};
    const int growth = IntAttr("turnAdd");
    ValChangeInfo change = CausedBySoul(growth);
    // The limit travels with the change, so the last step does not carry the value past "maxVal".
    change.max = most;
    ValChange(change);
    amount += growth;
    return {};
}

CountDown DirtyBall::Die(const ValChangeInfo& changeInfo) {
    // The flag is set in the same step that tests it, before Effect runs. Take two balls side by
    // side: the first bursts and kills the second, whose burst strikes the first again; that
    // second call finds the flag set and returns, so the two do not set each other off without
    // end. The flag is not cleared afterwards.
    if (isDead || std::exchange(isBursting, true)) return {};
    CountDown end;
    // What the others send out in death finds it dead.
    Volley::AtOnce([&] {
        Effect(Pos(), amount);
        // The result is passed out through a variable of the outer function, which relies on the
        // volley running this block before AtOnce returns.
        end = BaseMonster::Die(changeInfo);
    });
    return end;
}

// Rows and columns may each differ by at most 1, so corners count. Around cell (2, 2) a card at
// (3, 1) is found and one at (4, 2) is not. Another card on the centre itself is found too.
std::vector<CardPtr> DirtyBall::Around(Cell centre) const {
    return RunCards().GetBaseData([this, centre](const BaseData& card) {
        return &card != this && !card.isDead && std::abs(card.row - centre.row) <= 1 &&
               std::abs(card.col - centre.col) <= 1;
    });
}

namespace {

// Darkens the cards around it: each becomes a dark one of its kind.
class ZangZangQiuAn : public DirtyBall {
  public:
    using DirtyBall::DirtyBall;

    // The amount plays no part here: a neighbour either turns or stays. Roles are passed over
    // before a dark card is looked for.
    void Effect(Cell centre, int /*amount*/) override {
        Show().PlaySound("magicPath3");
        Show().PlayParticle("particleDarkExplosionPurple", Board().GetCellView(centre));
        bool isAny = false;
        for (const CardPtr& card : Around(centre)) {
            const int dark = card->IsRole() ? 0 : GetDarkCardType(*card);
            if (dark == 0) continue;
            // The view is fetched while the old card is still in its place; after the exchange it
            // serves as the spot where the replacement is shown.
            const ViewPtr view = Board().GetCardView(card);
            CardPtr fresh;
            if (card->IsMonster()) {
                // A dark monster takes the level of the ball, not that of the monster it replaces.
                fresh = CardFactory::CreateMonster(dark, lv);
            } else {
                fresh = CardFactory::CreateCard(dark);
            }
            // A card that could not be made or exchanged leaves the old one standing, without
            // sparks and without counting for the closing sound.
            if (!fresh || !RunCards().ReplaceCard(card, fresh)) continue;
            Show().PlayParticle("particleDarkSpark", view);
            Board().DoReplaceEffect(view, fresh, {1, 0, 1, 1}, false);
            isAny = true;
        }
        if (isAny) Show().PlaySound("dissolve");
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "会成长，死亡后将周围的卡转化成暗黑系同种类卡"};
    }

  private:
    // 0 for what does not turn.
    static int GetDarkCardType(const BaseData& card) {
        static const std::vector<int> darkEquip = {CardIds::AnHeiFaPao, CardIds::AnHeiDun},
                                      darkWeapon = {CardIds::AnHeiJian},
                                      darkProp = {CardIds::AnHeiShengBei, CardIds::AnHeiFu},
                                      darkMagic = {CardIds::AnHeiMoJing, CardIds::AnHeiFeiDan},
                                      darkMonster = {
                                          MonsterIds::VoidRift,   MonsterIds::ShadowHusk,   MonsterIds::ShadowWolf,
                                          MonsterIds::Shade,      MonsterIds::ShadowArcher, MonsterIds::DarkWisp,
                                          MonsterIds::DarkKnight, MonsterIds::ChaosOoze,    MonsterIds::NightBloom,
                                          MonsterIds::EvilEye,    MonsterIds::LostBean,     MonsterIds::LostRobe,
                                          MonsterIds::LostCharm};
        const std::vector<int>* table = nullptr;
        if (card.IsMonster() && !card.IsBoss()) table = &darkMonster;
        if (card.DataType() == CardType::Equip) {
            if (IsWeapon(card)) table = &darkWeapon;
            if (card.SubType() == static_cast<int>(EquipType::Armour)) table = &darkEquip;
        }
        if (card.DataType() == CardType::Prop) table = &darkProp;
        if (card.DataType() == CardType::Magic) table = &darkMagic;
        const bool isDark = table && std::find(table->begin(), table->end(), card.Id()) != table->end();
        return table && !isDark ? RandomTools::RandomOne(*table, &Dice()) : 0;
    }
};

// Explodes.
class ZangZangQiuHuo : public DirtyBall {
  public:
    using DirtyBall::DirtyBall;

    // The amount arrives as a positive number and is turned into a loss, so 4 becomes a change of
    // -4. All neighbours are hit in one volley.
    void Effect(Cell centre, int hurt) override {
        Show().PlaySound("explosive4");
        Show().PlayParticle("particleFireBallExplosion", Board().GetCellView(centre));
        Volley::AtOnce([&] {
            for (const CardPtr& card : Around(centre)) {
                Show().PlayParticle("particleFireBallExplosionSmall", Board().GetCardView(card));
                ChangeValue(card, Caused(-hurt));
            }
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "会成长，引发大爆炸，波及周围，造成", {amount, RemarkTextColor::Nerf}, "点伤害"};
    }
};

// Gives value.
class ZangZangQiuLv : public DirtyBall {
  public:
    using DirtyBall::DirtyBall;

    // Nothing here asks who the neighbours are: monsters gain value just as roles do.
    void Effect(Cell centre, int addVal) override {
        Show().PlaySound("heal");
        Show().PlayParticle("particlePurify", Board().GetCellView(centre));
        for (const CardPtr& card : Around(centre)) {
            Show().PlayParticle("particlePurify", Board().GetCardView(card));
            ChangeValue(card, Caused(addVal));
        }
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "会成长，死亡后周围卡片数值增加", {amount, RemarkTextColor::Nerf}, "点"};
    }
};

}  // namespace

// The three balls are hidden in this file and can be reached through this list.
std::vector<MonsterClass> DirtyBalls() {
    return {
        MonsterClass::Of<ZangZangQiuAn>("ZangZangQiuAn"),
        MonsterClass::Of<ZangZangQiuHuo>("ZangZangQiuHuo"),
        MonsterClass::Of<ZangZangQiuLv>("ZangZangQiuLv"),
    };
}

}  // namespace duskvale
