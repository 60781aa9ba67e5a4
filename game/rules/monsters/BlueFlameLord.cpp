/*
 * Runs a monster whose attacks are queued on one turn and carried out over later ones. TurnEffect
 * fires the front entry of _skillNode or, when the queue is empty, tries to pick a skill; TurnOver
 * does the work that closes a turn: announcing lines, laying the lava or taking it away. Queued
 * lines leave phase alone, while a chosen way takes it from None through Chosen, Running and
 * Ending back to None. While the lava lies, the displaced cards wait in _bakCards, and their own
 * Pos must stay untouched because LeaveLava puts them back by it.
 */
#include <algorithm>
#include <deque>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// The blue-flame lord. He throws frost balls; he announces lines of the board and blasts one a turn; and he turns the
// whole board into lava, shows one safe way across it, and blasts all the rest behind the role's heels.
class LanYanLingZhu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void Init(const std::vector<int>& param) override {
        BaseMonster::Init(param);
        // Each skill starts on its full cooldown. CoolDown runs before the readiness test, so a
        // value of 1 is ready on the first turn and a value of 3 on the third.
        _skillCd1 = IntAttr("skillCd1");
        _skillCd2 = IntAttr("skillCd2");
        _skillCd3 = IntAttr("skillCd3");
    }
    void InitVal(const std::vector<int>& param) override {
        BaseMonster::InitVal(param);
        // Read only after the base call. ChooseLines and ChooseWay measure his losses against this
        // value.
        fullValue = val;
        _hitCount = 0;
    }
    CountDown TurnEffect() override {
        CoolDown();
        if (_skillNode.empty()) return TryCastSkill();
        const SkillNode node = _skillNode.front();
        _skillNode.pop_front();
        const CountDown blast = DoSkillAttack(GetEffectGrid(node));
        // The step to Ending waits until DoSkillAttack has returned, because that method draws the
        // lava explosions only while phase is Running. Moved earlier, it would rob the last blast
        // of them.
        if (_skillNode.empty() && phase == Phase::Running) phase = Phase::Ending;
        return blast;
    }
    CountDown TurnOver() override {
        BaseMonster::TurnOver();
        // The exchange clears the flag while reading it, so a set of lines is announced once; the
        // blasts themselves come from later TurnEffect calls.
        if (std::exchange(_skill2Warning, false)) return WarnOfLines();
        if (phase == Phase::Ending) return LeaveLava();
        if (phase == Phase::Chosen) return EnterLava();
        return {};
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        // Both tests read isDead before the base Die runs, so a second call on a dead lord grants
        // nothing.
        if (!isDead) Finds::Now().Achievement(AchieveIds::BlueFlameLord);
        if (!isDead && _hitCount <= 0) Finds::Now().Achievement(AchieveIds::BlueFlameLordNeverHit);
        return BaseMonster::Die(changeInfo);
    }
    // The cards that he keeps off the board are part of the board that an undo brings back.
    CardPtr DeepCopy(bool isHistory) const override {
        const CardPtr copy = BaseMonster::DeepCopy(isHistory);
        for (CardPtr& card : static_cast<LanYanLingZhu&>(*copy)._bakCards) card = card->DeepCopy(isHistory);
        return copy;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "惧怕火焰，有几率冻伤玩家，摧毁对设定的线路上的卡牌。"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("sn", _skillNode);
        json("sc1", _skillCd1);
        json("sc2", _skillCd2);
        json("sc3", _skillCd3);
        json("bc", _bakCards);
        json("hide", _isHidden);
        json("rinp", _roleIntoPos);
        json("s3s", phase);
        // Written out but not read back: Strike takes skillHurt from the attributes each time.
        json.WriteOnly("sh", IntAttr("skillHurt"));
        json("hc", _hitCount);
    }

  protected:
    void Listen() override {
        // One static proxy serves every lord; each adds itself, and the handler gets the card
        // concerned, which is why the cast to this class holds.
        static EventHandlerProxy<ReviveGranted> revivals(
            [](const CardPtr& card) {
                auto& lord = static_cast<LanYanLingZhu&>(*card);
                if (lord.phase != Phase::Running) return;
                // The rest of the way must go before the board returns, or the next TurnEffect
                // would fire an AllBut blast at the restored cards.
                lord._skillNode.clear();
                Run().Follow(lord.LeaveLava());
            },
            false);
        revivals.AddCard(Self());
    }

  private:
    // The way over the lava: chosen, under way, and to be ended with the turn.
    enum class Phase { None = 0, Chosen = 1, Running = 2, Ending = 3 };
    // A blast to come: a row, a column, or the whole board but one cell.
    struct SkillNode {
        // The number is what Members passes to json, so renumbering would change the meaning of
        // stored queues.
        enum Type { Row = 0, Column = 1, AllBut = 2 };
        int type = Row;
        // -1 marks a coordinate that the type does not use: a Row node has no col, a Column node
        // no row, and AllBut needs both.
        int row = -1;
        int col = -1;

        void Members(engine::JsonMembers& json) {
            json("type", type);
            json("row", row);
            json("col", col);
        }
    };
    static constexpr int lines = BaseMapData::RowCount + BaseMapData::ColCount;

    // Nothing cools while he is hidden. While blasts are queued only the frost ball cools, so the
    // two queueing skills lose no turns of waiting to their own blasts.
    void CoolDown() {
        if (_isHidden) return;
        if (_skillCd1 > 0) --_skillCd1;
        if (!_skillNode.empty()) return;
        if (_skillCd2 > 0) --_skillCd2;
        if (_skillCd3 > 0) --_skillCd3;
    }
    CountDown TryCastSkill() {
        if (_isHidden) return {};
        if (Dice().NextFloat() < 0.5f && _skillCd3 <= 0) {
            _skillCd3 = IntAttr("skillCd3");
            ChooseWay();
        } else if (Dice().NextFloat() < 0.5f && _skillCd2 <= 0) {
            _skillCd2 = IntAttr("skillCd2");
            ChooseLines();
        } else if (_skillCd1 <= 0) {
            _skillCd1 = IntAttr("skillCd1");
            return ThrowFrost();
        }
        return {};
    }

    CountDown ThrowFrost() const {
        const RolePtr role = Run().GetAliveRandomRole();
        if (!role) return {};
        Say("monster.lanyanlingzhu.skill1_", 3);
        Show().PlaySound("fireBall1");
        return Show().PlayTail("particleBlueBallSmall", View(), Board().GetCardView(role), 1).End([role] {
            role->AddTag(TagIds::DongShang, 5);
        });
    }

    // The weaker he is, the more lines.
    void ChooseLines() {
        Say("monster.lanyanlingzhu.skill2_", 3);
        const int most = IntAttr("skill2MaxCount"), lost = std::max(0, fullValue - GetFinalVal());
        // With fullValue 100, most 4 and 60 left, lost is 40 and 40 * 4 / 100 + 1 gives 2 lines.
        // At 0 left the sum is 5, which min brings back to 4. A fullValue of 0 would divide by
        // zero, hence the single line.
        const int count = fullValue == 0 ? 1 : std::min(lost * most / fullValue + 1, most);
        std::vector<int> all(lines);
        for (int i = 0; i < lines; ++i) all[static_cast<std::size_t>(i)] = i;
        _skillNode.clear();
        TinyMT32Random aside = Aside();
        for (int line : RandomTools::Sampling(all, count, &aside)) {
            const bool isRow = line < BaseMapData::RowCount;
            _skillNode.push_back(isRow ? SkillNode{SkillNode::Row, line, -1}
                                       : SkillNode{SkillNode::Column, -1, line - BaseMapData::RowCount});
        }
        _skill2Warning = true;
    }
    CountDown WarnOfLines() const {
        std::vector<CountDown> tokens;
        for (const SkillNode& node : _skillNode) {
            // The waits are 1, 2, 3 and so on, so the warnings come singly and in the order of the
            // blasts. The node is captured by value because the queue may change before the
            // callback runs.
            tokens.push_back(Show().Wait(static_cast<float>(tokens.size() + 1)).End([node] {
                Show().PlaySound("warning");
                PlayLine(node, "particleWarningH", "particleWarningV");
            }));
        }
        return CountDown::Start(tokens);
    }
    // Effects along a line stand on its second cell.
    static void PlayLine(const SkillNode& node, const char* level, const char* upright) {
        const bool isRow = node.type == SkillNode::Row;
        Show().PlayParticle(isRow ? level : upright,
                            Board().GetCellView(isRow ? Cell{node.row, 1} : Cell{1, node.col}));
    }

    // The weaker he is, the longer the way. It leads from cell to cell and may turn back.
    void ChooseWay() {
        Say("monster.lanyanlingzhu.skill3_", 3);
        const float lost = fullValue == 0 ? 0 : 1 - static_cast<float>(GetFinalVal()) / static_cast<float>(fullValue);
        // At half his value lost is 0.5, so 0.5 * 4 + 5 gives 7 steps, unless skill3MaxStep is
        // lower. A value above fullValue makes lost negative and shortens the way, but one step
        // remains.
        const int steps = std::max(1, std::min(static_cast<int>(lost * 4) + 5, IntAttr("skill3MaxStep")));
        _skillNode.clear();
        Cell cell = RoleCard::Me->Pos();
        for (int i = 0; i < steps; ++i) {
            std::vector<Cell> next;
            for (MoveDir dir : {MoveDir::Up, MoveDir::Left, MoveDir::Down, MoveDir::Right}) {
                const Cell neighbour = CardUtils::MoveToNext(cell, dir);
                if (BaseMapData::CheckRange(neighbour)) next.push_back(neighbour);
            }
            // The role's own cell is not queued: the first entry is already a neighbour, so the
            // role has to move before the first blast. Every entry is the one cell that a single
            // blast spares.
            cell = RandomTools::RandomOne(next, &Dice());
            _skillNode.push_back({SkillNode::AllBut, cell.row, cell.col});
        }
        phase = Phase::Chosen;
    }
    static CardPtr NewFloor() { return CardFactory::CreateCard(CardIds::LanYanHuoShan); }
    // Fills empty cells with lava and swaps out every card but the lord and the local role. He
    // stays visible while the arrows are shown, and Hide replaces him last. The callbacks hold
    // Self() so that this stays valid until they run.
    CountDown EnterLava() {
        phase = Phase::Running;
        _bakCards.clear();
        _roleIntoPos = RoleCard::Me->Pos();
        for (int r = 0; r < BaseMapData::RowCount; ++r) {
            for (int c = 0; c < BaseMapData::ColCount; ++c) {
                const CardPtr card = Run().GetBaseData({r, c}, true);
                if (!card) {
                    Run().AddCard(NewFloor(), {r, c});
                } else if (card.get() != this && card != RoleCard::Me) {
                    _bakCards.push_back(card);
                    Run().ReplaceCard(card, NewFloor());
                }
            }
        }
        return Board()
            .Refresh(CardDisplayType::Flip, CardDisplayType::Flip, 10)
            .End([this, self = Self()] { return ShowWay(); })
            .End([this, self = Self()] { return Hide(); });
    }
    // Arrows from cell to cell, ever faster.
    CountDown ShowWay() const {
        std::vector<CountDown> tokens;
        Cell from = RoleCard::Me->Pos();
        float start = 0, duration = 0.75f;
        for (const SkillNode& node : _skillNode) {
            const Cell to{node.row, node.col};
            const std::string sound = "safe" + std::to_string(tokens.size() % 10 + 1);
            tokens.push_back(Show().Wait(start).End([from, to, duration, sound] {
                Show().PlaySound(sound);
                Show().PlayStreak("particleArrow", Board().GetCellView(from), Board().GetCellView(to), duration, 0.5f);
            }));
            from = to;
            start += duration;
            // The steps last 0.75, 0.65, 0.55, 0.45, 0.35 and then 0.3, and each arrow starts when
            // the one before it ends.
            duration = std::max(duration - 0.1f, 0.3f);
        }
        return CountDown::Start(tokens);
    }
    CountDown Hide() {
        Show().CardTalk(View(), "虫子，在无尽中燃烧吧！");
        return Show().Wait(1).End([this, self = Self()] {
            Run().ReplaceCard(self, NewFloor());
            Run().AddIntoHideCard(self);
            _isHidden = true;
            return Board().Refresh(CardDisplayType::Flip, CardDisplayType::Flip, 50);
        });
    }
    // Everything comes back to where it was; only the card in whose place the role now stands goes where the role came
    // from.
    CountDown LeaveLava() {
        // Works from both the end of a turn and a revival. If the role entered at (1, 1) and now
        // stands at (0, 2), the card whose Pos is (0, 2) goes to (1, 1). The lord joins the list,
        // so he may be the one that moves. Cells that were empty before the lava have no saved
        // card and end up empty again.
        phase = Phase::None;
        _isHidden = false;
        const RolePtr me = RoleCard::Me;
        const Cell roleCell = me->Pos();
        Run().RemoveFromHideCard(Self());
        Run().RemoveAllCards();
        _bakCards.push_back(Self());
        for (const CardPtr& card : std::exchange(_bakCards, {})) {
            Run().AddCard(card, card->Pos() == roleCell ? _roleIntoPos : card->Pos());
        }
        Run().AddCard(me, roleCell);
        return Board().Refresh(CardDisplayType::Flip, CardDisplayType::Flip);
    }

    // Plays the sounds and line effects of the blast as well as working out its cells, so call it
    // once per blast. For AllBut at (1, 2), cell (1, 0) is hit because its column differs.
    static std::vector<Cell> GetEffectGrid(const SkillNode& node) {
        if (node.type == SkillNode::AllBut) {
            Show().PlaySound("explosive2");
        } else {
            Show().PlaySound("flash7");
            Show().PlaySound("explosive2", 0.25f);
            PlayLine(node, "particleBlueFireLineH", "particleBlueFireLineV");
        }
        std::vector<Cell> cells;
        for (int r = 0; r < BaseMapData::RowCount; ++r) {
            for (int c = 0; c < BaseMapData::ColCount; ++c) {
                const bool isHit = node.type == SkillNode::Row      ? r == node.row
                                   : node.type == SkillNode::Column ? c == node.col
                                                                    : r != node.row || c != node.col;
                if (isHit) cells.push_back({r, c});
            }
        }
        return cells;
    }
    CountDown DoSkillAttack(const std::vector<Cell>& cells) {
        Volley volley;
        for (Cell cell : cells) {
            const CardPtr card = Run().GetBaseData(cell, true);
            // Monsters with his own Id are spared, himself included. Floors are skipped further
            // down, after the explosion, so lava cells flare up but are not burnt away.
            if (!card || (card->IsMonster() && card->Id() == Id())) continue;
            const ViewPtr view = Board().GetCardView(card);
            if (phase == Phase::Running) Show().PlayParticle("particleFireBlueExplosion", view);
            if (card->DataType() == CardType::Floor) continue;
            const CountDown burnt = Show().Wait(0.5f).End([view] { return Board().Burning(view, 1, {0, 1, 1, 1}); });
            volley.Add(burnt, [this, self = Self(), card, view] {
                if (const RolePtr role = AsRole(card)) return Strike(role, view);
                Run().RemoveCard(card);
            });
        }
        return volley.End();
    }
    void Strike(const RolePtr& role, const ViewPtr& view) {
        Board().Show(view, CardDisplayType::Fade);
        ++_hitCount;
        ChangeValue(role, Caused(-IntAttr("skillHurt"), ChangeType::Soul, NatureType::Ice, ChangeWay::Space));
        if (role->armor > 0) role->AddArmor(-role->armor, ArmorChangeSource::Hurt);
        // One hit ends the crossing: the remaining blasts are dropped, and the next TurnOver
        // brings the board back.
        if (phase == Phase::Running) {
            _skillNode.clear();
            phase = Phase::Ending;
        }
        Finds::Now().Achievement(role->isDead ? AchieveIds::KilledByLava : AchieveIds::StruckByLava);
    }

    // Blasts to come, one a turn.
    std::deque<SkillNode> _skillNode;
    // Turns until a skill is ready.
    int _skillCd1 = 0;
    int _skillCd2 = 0;
    int _skillCd3 = 0;
    // What the lava covers.
    std::vector<CardPtr> _bakCards;
    // Off the board, among the run's hidden cards.
    bool _isHidden = false;
    // Where the role stood when the lava came.
    Cell _roleIntoPos;
    Phase phase = Phase::None;
    // Counts hits on roles by lines and lava, not frost balls. Die grants the second achievement
    // only while it is 0.
    int _hitCount = 0;
    // Lines have been chosen and not yet announced.
    bool _skill2Warning = false;
    int fullValue = 0;
};

}  // namespace

std::vector<MonsterClass> BlueFlameLord() {
    return {MonsterClass::Of<LanYanLingZhu>("LanYanLingZhu")};
}

}  // namespace duskvale
