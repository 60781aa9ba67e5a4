#include <algorithm>

#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

// The exit of the maze. As long as it stands, every step of the role leads through a door: the right one on to the next
// place, any other back to the start. The way stays the same, so it can be learnt; it ends beside the exit.
class TaoTuoChuKou : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool TagEnable() const override { return false; }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override { return {}; }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {}; }
    void OnShow(const ViewPtr& /*view*/) override {
        if (!RoleCard::Me) return;
        if (nowRoad.empty()) Begin(RoleCard::Me->Pos());
        OpenDoors(RoleCard::Me->Pos());
    }
    std::vector<Decoration> Decorations() const override {
        std::vector<Decoration> doors;
        for (MoveDir dir : Doors(middle))
            doors.push_back({.name = "particleTransporter",
                             .at = CardUtils::MoveToNext(middle, dir),
                             .grow = doorSeconds,
                             .shrinks = true});
        return doors;
    }
    CountDown TurnEffect() override {
        const BaseMapData& run = Run();
        if (!RoleCard::Me) return {};
        if (nowRoad.empty()) Begin(run.roleLastPos);
        OpenDoors({});
        const MazeRoadNode node = nowRoad[nowIndex];
        if (node.rightDir != MoveDir::None && run.lastMove == node.rightDir) {
            Advance(node.targetPos);
            static constexpr const char* names[] = {"None", "Up", "Right", "Down", "Left"};
            RunLog("next:", names[std::max(0, static_cast<int>(nowRoad[nowIndex].rightDir))]);
        } else {
            nowIndex = 0;
        }
        const Cell next = nowIndex == 0 ? startPos : node.targetPos;
        return CardUtils::CardTeleport(RoleCard::Me, next).End([this, self = Self()] {
            OpenDoors(RoleCard::Me->Pos());
            return Show().Wait(doorSeconds);
        });
    }

  private:
    // One place on the way.
    struct MazeRoadNode {
        Cell nodePos;
        // None at the end.
        MoveDir rightDir = MoveDir::None;
        Cell targetPos;
    };
    // Places before the one from which the way leads to the exit.
    static constexpr std::size_t midNodes = 7;
    static constexpr float doorSeconds = 0.35f;

    // On all sides of that cell; none without one.
    void OpenDoors(Cell around) {
        middle = around;
        Show().RefreshDecorations(Self());
    }

    // The ways off a place; none off the exit itself.
    std::vector<MoveDir> Doors(Cell place) const {
        std::vector<MoveDir> doors;
        if (place == Pos()) return doors;
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            if (BaseMapData::CheckRange(CardUtils::MoveToNext(place, dir))) doors.push_back(dir);
        }
        return doors;
    }
    void Begin(Cell place) {
        startPos = place;
        for (int r = 0; r < BaseMapData::RowCount; ++r) {
            for (int c = 0; c < BaseMapData::ColCount; ++c) {
                if (Cell{r, c} != place && Distance({r, c}, Pos()) > 1) places.push_back({r, c});
            }
        }
        nowRoad.push_back(MidNode(place));
        nowIndex = 0;
    }
    MazeRoadNode MidNode(Cell place) const {
        TinyMT32Random aside = Run().Aside(*this);
        const MoveDir right = RandomTools::RandomOne(Doors(place), &aside);
        return {place, right, RandomTools::RandomOne(places, &aside)};
    }
    void Advance(Cell place) {
        if (++nowIndex < nowRoad.size()) return;
        if (nowRoad.size() < midNodes) {
            nowRoad.push_back(MidNode(place));
            return;
        }
        std::vector<Cell> besideExit;
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            const Cell cell = CardUtils::MoveToNext(Pos(), dir);
            if (BaseMapData::CheckRange(cell)) besideExit.push_back(cell);
        }
        TinyMT32Random aside = Run().Aside(*this);
        const MoveDir right = RandomTools::RandomOne(Doors(place), &aside);
        const Cell last = RandomTools::RandomOne(besideExit, &aside);
        nowRoad.push_back({place, right, last});
        nowRoad.push_back({last, MoveDir::None, {}});
    }

    // As far as it has been found.
    std::vector<MazeRoadNode> nowRoad;
    std::size_t nowIndex = 0;
    Cell startPos;
    // Where a right door may lead.
    std::vector<Cell> places;
    // Between the open doors.
    Cell middle;
};

}  // namespace

std::vector<NormalCardClass> MazeCards() {
    return {NormalCardClass::Of<TaoTuoChuKou>("special.TaoTuoChuKou")};
}

}  // namespace duskvale
