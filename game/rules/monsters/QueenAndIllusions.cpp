/*
 * Runs the queen's hiding game. At the end of a turn she casts: illusions take the places of some
 * cards and of herself, and she moves to the run's hidden cards. When the real illusion dies it
 * calls TurnBack, which restores the cards under the others, and ComeBack then brings her out
 * through Appear and hurts her. TurnOver also brings her out if the real illusion has vanished
 * without that call. The illusions are remembered by data id and looked up again when needed,
 * since they may be gone by then.
 */
#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {
namespace {

// The tint of the replace effect wherever an illusion comes or goes, and when the queen returns.
constexpr engine::Color blue{0, 0, 1, 1};

// The two classes refer to each other. The queen's methods that use an illusion's members are
// therefore defined below, after both classes are complete.
class NvWangHuanXiang;
using IllusionPtr = std::shared_ptr<NvWangHuanXiang>;

// The queen hides among illusions. One of them is real: when it dies, all that are left turn back into the cards that
// they cover, in new places, and she comes out and is hurt.
class BeiTaNvWang : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        // She registers as boss whenever she is shown, which includes her return from hiding if
        // that shows her view anew.
        Run().SetBoss(std::static_pointer_cast<BaseMonster>(Self()));
    }
    CountDown TurnOver() override;
    CountDown Die(const ValChangeInfo& changeInfo) override {
        // The win is reported once and only in a chapter, before the base method deals with the
        // death itself.
        if (!isDead && BaseMapData::InChapter()) {
            Run().BossModeSuc(std::static_pointer_cast<BaseMonster>(Self()));
            Finds::Now().Achievement(AchieveIds::Queen);
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {GetGroupName(), "制造幻象"}; }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("ii", _inIllusionSkill);
        json("fki", _firstKillIllusion);
        json("idil", _illusionList);
    }

    CountDown TurnBack(const IllusionPtr& real, const CardPtr& killer);

  private:
    // Where she may come out: in the place of an ordinary card.
    static std::vector<CardPtr> Places() {
        // Roles, special cards and illusions are left out. The queen herself can be in the result
        // when she is on the board, so Cast removes her.
        return Run().GetBaseData([](const BaseData& card) {
            return !card.IsRole() && card.DataType() != CardType::Special &&
                   !(card.IsMonster() && card.Id() == MonsterIds::QueenMirage);
        });
    }
    static bool IsRoleThere(Cell cell) {
        return !Run().GetRoles([cell](const RoleCard& role) { return role.Pos() == cell; }).empty();
    }
    CountDown Cast();
    CountDown Appear(Cell cell);
    CountDown ComeBack(Cell cell, const CardPtr& killer);
    void CountFirstKill(int dead) {
        if (dead > 1) _firstKillIllusion = 1;
        if (dead == 1 && ++_firstKillIllusion == 8) Finds::Now().Achievement(AchieveIds::QueenFoundAtOnceEightTimes);
    }

    // Turns that she waits between two casts, and how many have passed.
    int callTurn = 0;
    int currentTurn = 0;
    bool _inIllusionSkill = false;
    // Casts in a row in which the real illusion was the first to die.
    int _firstKillIllusion = 0;
    // The illusions of the last cast, by their data ids.
    std::vector<int> _illusionList;
};

// Throws lightning every turn, real or not.
class NvWangHuanXiang : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // The first parameter says whether this illusion is the real one: 1 for real; another value or
    // an empty list makes it a false one.
    void InitVal(const std::vector<int>& param) override {
        BaseMonster::InitVal(param);
        isReal = !param.empty() && param[0] == 1;
        // In the first lesson there is no queen behind it.
        if (BaseMapData::InChapter() && Run().chapterId < 0) MonsterType = duskvale::MonsterType::Boss;
    }
    std::string Pic() const override { return isReal ? "nvwangjingxiang_zhen" : "nvwangjingxiang_jia"; }
    CountDown TurnEffect() override {
        // An illusion without a view has nowhere to throw from, so it skips its turn.
        const RolePtr role = View() ? Run().GetAliveRandomRole() : nullptr;
        if (!role) return {};
        Show().PlayParticle("particleElectricStart", View());
        // The short random delay, up to 0.25, spreads the bolts when several illusions strike in
        // the same turn.
        const float delay = static_cast<float>(Dice().NextDouble()) * 0.25f;
        return Show()
            .Wait(delay)
            .End([this, self = Self(), role] {
                Show().PlaySound("thunder");
                return Show().PlayMissile(Missile::Thunder, View(), Board().GetCardView(role));
            })
            .End([this, self = Self(), role] {
                Show().PlayParticle("particleElectricHit", Board().GetCardView(role));
                ChangeValue(role,
                            Caused(-IntAttr("thunderHurt"), ChangeType::Physical, NatureType::None, ChangeWay::Space));
            });
    }
    // Only the real illusion goes on to wake the queen. A false one just dies, and the card that
    // it covers is not put back here.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        // This must come before TurnBack, which counts the dead illusions and expects the real one
        // to be among them.
        BaseMonster::Die(changeInfo);
        const auto queen = std::dynamic_pointer_cast<BeiTaNvWang>(Covered());
        if (!isReal || !queen) return {};
        return queen->TurnBack(std::static_pointer_cast<NvWangHuanXiang>(Self()), changeInfo.sourceOwner);
    }
    // What an undo brings back covers a card of its own.
    CardPtr DeepCopy(bool isHistory) const override {
        const CardPtr copy = BaseMonster::DeepCopy(isHistory);
        auto& illusion = static_cast<NvWangHuanXiang&>(*copy);
        // The copied pointer still leads to the original's card, so the copy gets one of its own.
        // A real illusion holds just the queen's id, and that needs no deep copy.
        if (illusion.previousBaseCard) illusion.previousBaseCard = previousBaseCard->DeepCopy(isHistory);
        return copy;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "每回合对玩家造成", {IntAttr("thunderHurt"), RemarkTextColor::Nerf}, "点雷电伤害"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("pb", previousBaseCard);
        json("ir", isReal);
        json("queen", queenId);
    }

    // The card that it stands for.
    CardPtr Covered() const override { return isReal ? Run().GetCardByDataId(queenId) : previousBaseCard; }
    // isReal must already be set, as it decides which field is filled. The real illusion keeps an
    // id and looks the queen up; a false one owns its card directly.
    void Cover(const CardPtr& card) {
        if (isReal) {
            queenId = card->dataId;
        } else {
            previousBaseCard = card;
        }
    }

    bool isReal = false;

  private:
    // The queen lives on among the run's hidden cards.
    int queenId = 0;
    CardPtr previousBaseCard;
};

// Decides between three states: hidden with no real illusion left, which brings her out at once;
// illusions still on the board, which means waiting; and neither, which counts towards the next
// cast.
CountDown BeiTaNvWang::TurnOver() {
    BaseMonster::TurnOver();
    if (isDead) return {};
    const auto illusions =
        Run().GetMonsters([](const BaseMonster& monster) { return monster.Id() == MonsterIds::QueenMirage; });
    // She keeps her last position while hidden, so she is hidden if the card found at that cell is
    // not she.
    const bool isHidden = Run().GetBaseData(Pos(), true) != Self();
    const bool hasDouble = std::any_of(illusions.begin(), illusions.end(), [](const MonsterPtr& monster) {
        return std::static_pointer_cast<NvWangHuanXiang>(monster)->isReal;
    });
    // Something else has taken the real illusion's place: she cannot wait for its death.
    if (isHidden && !hasDouble) {
        const std::vector<CardPtr> places = Places();
        return places.empty() ? CountDown() : Appear(RandomTools::RandomOne(places, &Dice())->Pos());
    }
    if (!illusions.empty()) return {};
    // With callTurn at 2, two calls only count up and the third one casts.
    if (currentTurn < callTurn) {
        ++currentTurn;
        return {};
    }
    return Cast();
}

// Picks the cards to hide, mixes them with the queen and plans one illusion for each of their
// cells. The board itself changes later, as each part of the volley comes due.
CountDown BeiTaNvWang::Cast() {
    std::vector<CardPtr> cards = Places();
    std::erase(cards, Self());
    if (cards.empty()) return {};
    const ViewPtr here = View();
    Show().PlayParticle("particleIllusionMoveOut", here);
    Show().PlaySound("magic4");
    // The upper bound is exclusive, so 1 is added to let maxCount itself be drawn.
    const int count = Dice().Next(IntAttr("minCount"), IntAttr("maxCount") + 1);
    if (count <= 0) return {};
    cards = RandomTools::Sampling(cards, count, &Dice());
    Show().PlayVoice("queen_" + std::to_string(Dice().Next(3) + 1));
    cards.push_back(Self());
    // The cells are noted before the cards are shuffled, which is what moves the cards. With A, B
    // and the queen on cells 1, 2 and 3, a shuffle to B, queen, A puts B under cell 1, the real
    // illusion on cell 2 and A under cell 3.
    std::vector<Cell> cells;
    for (const CardPtr& card : cards) cells.push_back(card->Pos());
    // The shuffle draws from a generator of its own, not from the dice.
    TinyMT32Random aside = Aside();
    RandomTools::Shuffle(cards, &aside);

    _illusionList.clear();
    _inIllusionSkill = true;
    Volley volley;
    float delay = 1;
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const std::vector<int> isReal = {cards[i] == Self() ? 1 : 0};
        const auto illusion =
            std::static_pointer_cast<NvWangHuanXiang>(CardFactory::CreateMonster(MonsterIds::QueenMirage, lv, isReal));
        illusion->Cover(cards[i]);
        _illusionList.push_back(illusion->dataId);
        const ViewPtr view = Board().GetCellView(cells[i]);
        volley.Add(Show()
                       .Wait(delay)
                       .End([here, view] {
                           Show().PlaySound("magic7");
                           Show().PlayTail("particleIllusionTail", here, view, 2);
                           return Show().Wait(1);
                       })
                       .End([view] {
                           Show().PlayParticle("particleIllusionMoveIn", view);
                           Show().PlaySound("magic4");
                           return Show().Wait(1);
                       }),
                   [view, illusion, self = Self()] {
                       // The cell is read again, because another card may stand there after the
                       // waits. If it is empty or the replacement fails, this illusion does not
                       // come onto the board.
                       const CardPtr covered = Run().GetBaseData(view->gridPos, true);
                       if (!covered || !Run().ReplaceCard(covered, illusion)) return;
                       // Replacing her takes her off the board, so she is put among the hidden
                       // cards, where the real illusion can find her by id.
                       if (covered == self) Run().AddIntoHideCard(self);
                       Board().DoReplaceEffect(view, illusion, blue);
                   });
        // The steps grow with the index: the illusions start at 1, 1, 1.1, 1.3, 1.6 and so on.
        delay += 0.1f * static_cast<float>(i);
    }
    return volley.End();
}

// Called by the real illusion after its own death. Turns the remaining illusions back into their
// cards, waits for that, and then sends the queen to the fallen illusion's cell.
CountDown BeiTaNvWang::TurnBack(const IllusionPtr& real, const CardPtr& killer) {
    int dead = 0;
    Volley volley;
    for (int id : _illusionList) {
        const CardPtr card = Run().GetCardByDataId(id);
        const auto illusion = std::dynamic_pointer_cast<NvWangHuanXiang>(card);
        // An illusion that can no longer be found counts as dead too. The real one is dead by now,
        // so a total of 1 means that it fell before the others.
        if (!illusion || illusion->isDead) {
            ++dead;
            continue;
        }
        const ViewPtr view = Board().GetCardView(card);
        // Skips illusions whose view is missing, hidden or already showing another card.
        if (illusion->isReal || !view || !view->isShow || view->c != card) continue;
        Show().PlayParticle("particleIllusionMoveOut", view);
        Show().PlaySound("magic4");
        volley.Add(Show().Wait(1), [view, illusion] {
            // The replacement can fail if the illusion has left the board during the wait; then no
            // effect is played.
            if (Run().ReplaceCard(illusion, illusion->Covered())) {
                Board().DoReplaceEffect(view, illusion->Covered(), blue);
            }
        });
    }
    CountFirstKill(dead);
    // The cell is taken now, but the test for a role waits until the illusions have turned back,
    // so a role that moved in the meantime is seen.
    return volley.End().End([this, self = Self(), cell = real->Pos(), killer] {
        // A role that has stepped onto the illusion stands there now.
        const std::vector<CardPtr> places = IsRoleThere(cell) ? Places() : std::vector<CardPtr>();
        return ComeBack(places.empty() ? cell : RandomTools::RandomOne(places, &Dice())->Pos(), killer);
    });
}

// She pays a fixed 5 in soul damage, however strong the blow to the illusion was. The killer is
// named as the source, so a death from it is put down to him.
CountDown BeiTaNvWang::ComeBack(Cell cell, const CardPtr& killer) {
    return Appear(cell).End([this, self = Self(), killer] {
        constexpr int price = -5;
        Show().PlaySound("blade2");
        Show().PlayEffect(CardEffectName::Blade, View(), 1.5f);
        ChangeValue(self, {killer, price, killer, ChangeType::Soul, NatureType::None, ChangeWay::Space});
        Say("monster.beitanvwang.hitMsg", 3);
    });
}

// Puts the queen on the given cell after a short effect, replacing the card there or filling the
// empty cell. If a role stands on it she goes to a random free cell; with none free she stays
// hidden, and a later TurnOver can try again.
CountDown BeiTaNvWang::Appear(Cell cell) {
    // No card has made way for her, and she does not push a role aside.
    if (IsRoleThere(cell)) {
        const std::vector<Cell> free = Run().GetEmptyPos();
        if (free.empty()) return {};
        cell = RandomTools::RandomOne(free, &Dice());
    }
    const ViewPtr view = Board().GetCellView(cell);
    Show().PlayParticle("particleIllusionMoveOut", view);
    Show().PlaySound("magic4");
    return Volley::One(Show().Wait(1), [this, self = Self(), cell, view] {
        // Somebody else has called her out meanwhile.
        if (Run().GetBaseData(Pos(), true) == self) return CountDown();
        // The cell is read after the wait, as its card may have changed since the call.
        const CardPtr there = Run().GetBaseData(cell, true);
        Run().RemoveFromHideCard(self);
        if (there ? !Run().ReplaceCard(there, self) : !Run().AddCard(self, cell)) return CountDown();
        // The waiting starts over only once she is on the board. If 3 is drawn, three turns pass
        // and the fourth casts.
        currentTurn = 0;
        callTurn = Dice().Next(IntAttr("minTurn"), IntAttr("maxTurn") + 1);
        Board().Show(view);
        return Board().DoReplaceEffect(view, self, blue);
    });
}

}  // namespace

std::vector<MonsterClass> QueenAndIllusions() {
    return {
        MonsterClass::Of<BeiTaNvWang>("BeiTaNvWang"),
        MonsterClass::Of<NvWangHuanXiang>("NvWangHuanXiang"),
    };
}

}  // namespace duskvale
