#include <numeric>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/TagIds.h"

// They mark places on the board, and strike whoever stands there a turn later.
namespace duskvale {
namespace {

class MarkingMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    std::vector<Decoration> Decorations() const override {
        std::vector<Decoration> marks;
        const float time = isStriking ? 0 : MarkSeconds();
        for (Cell cell : posList)
            marks.push_back({.name = "roarAttackEffect",
                             .at = cell,
                             .parts = {isStriking ? "attack" : "mark"},
                             .grow = time,
                             .pause = time});
        return marks;
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) Forget();
        return BaseMonster::Die(changeInfo);
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("markPosList", posList);
    }

  protected:
    // A mark waits that long, and then needs as long to grow.
    virtual float MarkSeconds() const = 0;
    bool IsOnBoard() const { return Run().GetBaseData(Pos(), true).get() == this; }
    void Mark(std::vector<Cell> cells, const char* sound) {
        posList = std::move(cells);
        isStriking = false;
        if (!posList.empty()) Show().PlaySound(sound);
        Show().RefreshDecorations(Self());
    }
    void ShowStrike() {
        isStriking = true;
        Show().RefreshDecorations(Self());
    }
    void Forget() {
        posList.clear();
        Show().RefreshDecorations(Self());
    }

    // The marked cells.
    std::vector<Cell> posList;

  private:
    bool isStriking = false;
};

// The orc chief marks whole patterns, and does not spare himself.
class ShouRenTouLing : public MarkingMonster {
  public:
    using MarkingMonster::MarkingMonster;

    CountDown TurnEffect() override {
        RunLog("兽人头领 turnEffect now step:", Run().stepCount, ",posList.count:", static_cast<int>(posList.size()));
        if (isDead || HasTag(TagIds::XuanYun)) return {};
        if (posList.empty()) {
            MarkPattern();
            return {};
        }
        // Nobody fears marks that nobody sees.
        return (IsOnBoard() ? Strike() : CountDown()).End([this, self = Self()] {
            Forget();
            if (!isDead) MarkPattern();
        });
    }
    void OnShow(const ViewPtr& view) override {
        MarkingMonster::OnShow(view);
        if (!isDead && !posList.empty()) Mark(posList, "target1");
    }
    void ViewShow(const ViewPtr& view) override {
        MarkingMonster::ViewShow(view);
        RunLog("show now showCount ", ShowCount());
    }
    void ViewHide(const ViewPtr& view) override {
        MarkingMonster::ViewHide(view);
        RunLog("hide now showCount ", ShowCount());
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) {
            Finds::Now().Achievement(AchieveIds::OrcChief);
            const bool survived = RoleCard::Me && !RoleCard::Me->isDead;
            if (survived && _hitTotal == 0) Finds::Now().Achievement(AchieveIds::OrcChiefNeverHit);
            if (survived && _hitTotal > 9) Finds::Now().Achievement(AchieveIds::OrcChiefTenHits);
        }
        return MarkingMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        std::string choices;
        for (int hurt : AttackVals()) choices += (choices.empty() ? "" : ",") + std::to_string(hurt);
        return {GetGroupName(), "每回合对场上标记位置造成随机", {choices, RemarkTextColor::Nerf}, "点伤害"};
    }
    void Members(engine::JsonMembers& json) override {
        MarkingMonster::Members(json);
        json("ht", _hitTotal);
        json("at", _attackTotal);
        json.WriteOnly("pk", 0);  // nobody counts his kills
    }

  protected:
    float MarkSeconds() const override { return 0.5f; }

  private:
    std::vector<int> AttackVals() const {
        InitTagVo list;
        if (const std::string* text = CfgAttr<std::string>("attackVal")) list._params = *text;
        const std::vector<int> vals = list.InitParam();
        return vals.empty() ? std::vector{3, 4, 5} : vals;
    }
    void MarkPattern() {
        std::vector<Cell> cells;
        for (int index : Pattern()) cells.push_back({index / BaseMapData::ColCount, index % BaseMapData::ColCount});
        Mark(std::move(cells), "target1");
    }
    std::vector<int> Pattern() const {
        // Columns, rows, a cross and a ring.
        static const std::vector<std::pair<float, std::vector<int>>> fixed = {
            {0.05f, {0, 2, 4, 6, 8, 10, 12, 14}},
            {0.10f, {1, 3, 5, 7, 9, 11, 13, 15}},
            {0.15f, {0, 1, 2, 3, 8, 9, 10, 11}},
            {0.20f, {4, 5, 6, 7, 12, 13, 14, 15}},
            {0.25f, {1, 2, 4, 5, 6, 7, 8, 9, 10, 11, 13, 14}},
            {0.30f, {0, 1, 2, 3, 4, 7, 8, 11, 12, 13, 14, 15}},
        };
        const double draw = Dice().NextDouble();
        for (const auto& [below, cells] : fixed) {
            if (draw < below) return cells;
        }
        constexpr int fewest = 2, most = 12;
        std::vector<int> cells(BaseMapData::RowCount * BaseMapData::ColCount);
        std::iota(cells.begin(), cells.end(), 0);
        TinyMT32Random aside = Aside();
        RandomTools::Shuffle(cells, &aside);
        cells.resize(static_cast<std::size_t>(Dice().Next(fewest, most + 1)));
        return cells;
    }
    CountDown Strike() {
        Show().PlaySound("roar");
        Show().PlaySound("roarAttack", 0.3f);
        ShowStrike();
        return Show().Wait(0.3f).End([this, self = Self()] {
            const std::vector<int> vals = AttackVals();
            Volley::AtOnce([&] {
                for (Cell cell : std::vector(posList)) {
                    const int hurt = RandomTools::RandomOne(vals, &Dice());
                    const CardPtr card = Run().GetBaseData(cell);
                    if (!card) continue;
                    ChangeValue(card, Caused(-hurt, ChangeType::Physical, NatureType::None, ChangeWay::Space));
                    if (card->IsRole()) ++_hitTotal;
                }
            });
            ++_attackTotal;
            // The next pattern is drawn after all that this strike has set going.
            return CountDown::Start({Show().Wait(1.5f), Run().Settled()});
        });
    }

    // Roles that were hit, and strikes.
    int _hitTotal = 0;
    int _attackTotal = 0;
};

// The giant insect marks one card's place. Two of them never choose the same in one turn.
class JuXingFeiChong : public MarkingMonster {
  public:
    using MarkingMonster::MarkingMonster;

    CountDown TurnEffect() override {
        if (isDead) return {};
        const std::vector<CardPtr> candidates = Run().GetBaseData([](const BaseData& card) {
            return !card.isDead && !TurnTempData::CheckData(TurnTempData::AttackMark, card.Pos());
        });
        if (candidates.empty()) return {};
        const Cell next = RandomTools::RandomOne(candidates, &Dice())->Pos();
        TurnTempData::AddData(TurnTempData::AttackMark, next);
        if (posList.empty()) {
            Mark({next}, "target2");
            return {};
        }
        return Strike().End([this, self = Self(), next] {
            if (isDead) return;
            Mark({next}, "target2");
        });
    }
    void OnHide(const ViewPtr& view) override {
        if (!IsOnBoard()) Forget();
        MarkingMonster::OnHide(view);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "每回合对场上标记位置造成", {IntAttr("attackVal"), RemarkTextColor::Nerf}, "点伤害"};
    }

  protected:
    float MarkSeconds() const override { return 0.3f; }

  private:
    CountDown Strike() {
        Show().PlaySound("roarAttack", 0.3f);
        ShowStrike();
        Volley::AtOnce([&] {
            for (Cell cell : std::vector(posList)) {
                const CardPtr card = Run().GetBaseData(cell);
                if (!card) continue;
                ChangeValue(card,
                            Caused(-IntAttr("attackVal"), ChangeType::Physical, NatureType::None, ChangeWay::Space));
            }
        });
        return Show().Wait(1);
    }
};

}  // namespace

std::vector<MonsterClass> MarkingBosses() {
    return {
        MonsterClass::Of<ShouRenTouLing>("ShouRenTouLing"),
        MonsterClass::Of<JuXingFeiChong>("JuXingFeiChong"),
    };
}

}  // namespace duskvale
