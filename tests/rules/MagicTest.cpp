/*
 * Casts magic and special cards on a board with the role at {1, 1} and checks values, places and
 * hands afterwards. Most tests place monsters with known values and play a card through Use, while
 * the one about darkness goes through TurnFlow as a player would, so that a move can be refused.
 * Where a card asks for a target, the test answers through the board's chooser. Cards that act by
 * turns are driven by calling TurnOver or TurnEffect directly.
 */
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/rules/run/Sight.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"

namespace duskvale {
namespace {

using engine::Json;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

const Json enemies = {{"groupType", 3}, {"remark", "敌人"}};

class MagicTest : public BoardTest {
  protected:
    void SetUp() override {
        Start();
        Empty({1, 1});
    }
    NormalCardPtr Magic(const std::string& name, const Json& attributes, int id = 9000) {
        return Card("magic." + name, attributes, CardType::Magic, 0, id);
    }
};

TEST_F(MagicTest, FireballsBurnWhatSurvivesThem) {
    const MonsterPtr strong = Monster({0, 0}, 9);
    const MonsterPtr weak = Monster({1, 2}, 2);
    const Json fire = {{"changeType", 1}, {"natureType", 1}, {"changeWay", 2}};
    // Five fireballs meet two monsters, yet each monster is hit once: 9 - 3 = 6, and 2 - 3 kills.
    // The tag is looked for on the survivor.
    Use(Magic("HuoQiuShuMagic", {{"val", {3}},
                                 {"count", {5}},
                                 {"selector", {enemies}},
                                 {"valchange", {fire}},
                                 {"addTag", {{{"tagId", "RanShao"}, {"turnCount", 2}}}}}));
    EXPECT_EQ(strong->GetFinalVal(), 6);
    EXPECT_TRUE(strong->HasTag(TagIds::RanShao));
    EXPECT_TRUE(weak->isDead);
}

TEST_F(MagicTest, MissilesCountTheHand) {
    for (int i = 0; i < 3; ++i) Run().AddToHand(Me(), Card("prop.MiJi", Json::object()));
    for (Cell cell : {Cell{0, 0}, Cell{0, 1}, Cell{0, 2}, Cell{3, 3}, Cell{2, 2}}) Monster(cell, 5);
    // One missile plus one for each of the three cards in hand makes four, so one of the five
    // monsters keeps its 5.
    Use(Magic("AnHeiFeiDanMagic", {{"val", {1}}, {"count", {1}}, {"selector", {enemies}}}));
    const auto hit = Run().GetMonsters([](const BaseMonster& monster) { return monster.GetFinalVal() == 4; });
    EXPECT_THAT(hit, SizeIs(4));
}

TEST_F(MagicTest, IceRainFallsOnEnemiesAndOnEquipment) {
    const MonsterPtr monster = Monster({0, 0}, 5);
    const NormalCardPtr sword = Put(Card("equip.SwordCard", {{"val", {5}}}, CardType::Equip), {2, 2});
    const NormalCardPtr food = Put(Card("BaseFood", {{"val", {5}}}, CardType::Food), {3, 3});
    Use(Magic("BingYuMagic", {{"val", {2}}, {"equipHurtVal", {1}}}));
    EXPECT_EQ(monster->GetFinalVal(), 3);
    EXPECT_EQ(sword->GetFinalVal(), 4);
    EXPECT_EQ(food->GetFinalVal(), 5);
    EXPECT_EQ(Me()->nowHp, 20);
}

TEST_F(MagicTest, DaggersSharpenWithEachMagicCardOfTheTurn) {
    const Json attributes = {{"val", {2}}, {"addVal", {1}}, {"count", {1}}, {"selector", {enemies}}};
    const NormalCardPtr onBoard = Put(Magic("MoFaBiShouMagic", attributes), {3, 3});
    const NormalCardPtr inHand = Magic("MoFaBiShouMagic", attributes);
    Run().AddToHand(Me(), inHand);
    Monster({1, 2}, 1);
    Monster({0, 2}, 9);
    // Each of the two magic cards adds addVal: 2 + 1 + 1 = 4, on the board as well as in the hand.
    for (int i = 0; i < 2; ++i) Use(Magic("ExchangeMagic", Json::object()));
    EXPECT_EQ(onBoard->GetFinalVal(), 4);
    EXPECT_EQ(inHand->GetFinalVal(), 4);
    const auto beside = Run().GetMonsters([](const BaseMonster& monster) { return monster.Pos() == Cell{1, 2}; });
    // Takes the first direction the rules allow and then stops, because exactly one step must
    // pass.
    for (MoveDir dir : {MoveDir::Right, MoveDir::Up, MoveDir::Down, MoveDir::Left}) {
        if (!Run().CheckMove(*Me(), dir)) continue;
        Move(dir);
        break;
    }
    EXPECT_EQ(Run().stepCount, 1);
    EXPECT_EQ(inHand->GetFinalVal(), 2) << "the next turn begins anew";
}

TEST_F(MagicTest, TheWayfarersStoneMayTakeWhatLiesThere) {
    const NormalCardPtr food = Put(Card("BaseFood", {{"val", {5}}}, CardType::Food), {3, 3});
    // The candidates run from {0, 0} to {3, 3}, so the last one is the food. With getCard set, the
    // role takes it into the hand on arriving.
    Board().chooser = [](const std::vector<ViewPtr>& candidates, int) {
        return std::vector<ViewPtr>{candidates.back()};
    };
    Use(Magic("MoFaShiMagic", {{"isRandom", {1}}, {"getCard", {1}}}));
    EXPECT_EQ(Me()->Pos(), (Cell{3, 3}));
    EXPECT_THAT(Me()->handCards, SizeIs(1));

    // A monster changes places with the role.
    const MonsterPtr monster = Monster({1, 2}, 5);
    // Picks the view that shows the monster. The monster must be among the candidates, because the
    // result of the search is used without a check.
    Board().chooser = [&](const std::vector<ViewPtr>& candidates, int) {
        return std::vector<ViewPtr>{*std::find_if(candidates.begin(), candidates.end(),
                                                  [&](const ViewPtr& view) { return view->c == monster; })};
    };
    Use(Magic("MoFaShiMagic", {{"isRandom", {1}}, {"getCard", {1}}}));
    EXPECT_EQ(Me()->Pos(), (Cell{1, 2}));
    EXPECT_EQ(monster->Pos(), (Cell{3, 3}));

    // What is spoilt is left where it is.
    const NormalCardPtr spoilt = Put(Card("BaseFood", {{"val", {5}}}, CardType::Food), {0, 0});
    // A dead card is not taken: it changes places with the role like a monster, and the hand stays
    // at one card.
    spoilt->isDead = true;
    Board().chooser = [](const std::vector<ViewPtr>& candidates, int) {
        return std::vector<ViewPtr>{candidates.front()};
    };
    Use(Magic("MoFaShiMagic", {{"isRandom", {1}}, {"getCard", {1}}}));
    EXPECT_EQ(Me()->Pos(), (Cell{0, 0}));
    EXPECT_EQ(spoilt->Pos(), (Cell{1, 2}));
    EXPECT_THAT(Me()->handCards, SizeIs(1));
    Board().chooser = nullptr;
}

TEST_F(MagicTest, InTheDarkNothingIsAimedAtWhatTheRoleDoesNotSee) {
    constexpr int darkCreatures = 6;
    const MonsterPtr near = Put(NewMonster("NormalMonster", {{"val", {20}}}, {.group = darkCreatures}), {1, 2});
    const MonsterPtr far = Monster({3, 3}, 20);
    ASSERT_EQ(Me()->Pos(), (Cell{1, 1}));
    const auto fireball = [this] {
        return Magic("HuoQiuShuMagic", {{"val", {2}}, {"count", {2}}, {"selector", {enemies}}});
    };
    const auto play = [this](const NormalCardPtr& card) {
        // Acts as the player, so a card without a valid target is refused and stays in the hand,
        // even though a monster stands right beside the role.
        TurnFlow::Do(PlayerAction::HandCard(*Me(), card), By::Player);
    };
    const NormalCardPtr card = fireball();
    Run().AddToHand(Me(), card);
    play(card);
    EXPECT_THAT(Me()->handCards, ElementsAre(card));
    EXPECT_EQ(near->GetFinalVal(), 20);

    // The tag gives a sight of 1, which reaches {1, 2} but not {3, 3}. The second fireball finds
    // no other target, so the near monster loses 2 and not 4.
    Me()->AddTag(TagIds::FaGuang, 0, 1);
    ASSERT_EQ(Sight::Of(*Me()), 1);
    play(card);
    EXPECT_THAT(Me()->handCards, IsEmpty());
    EXPECT_EQ(near->GetFinalVal(), 18);
    EXPECT_EQ(far->GetFinalVal(), 20);

    // The last way out of a corner stays one.
    Me()->RemoveTag(TagIds::FaGuang);
    Use(Magic("MoFaShiMagic", {{"isRandom", {1}}}));
    EXPECT_NE(Me()->Pos(), (Cell{1, 1}));
}

TEST_F(MagicTest, TheMimicIsAnotherCardEveryTurnAndActsAsIt) {
    std::set<int> seen;
    const NormalCardPtr mimic = Magic("WuXunPaiMagic", Json::object(), 63);
    for (int i = 0; i < 30; ++i) {
        mimic->TurnOver();
        const NormalCardPtr real = mimic->RealEffectCard();
        EXPECT_NE(real, mimic);
        EXPECT_NE(real->Id(), 63);
        EXPECT_TRUE(real->DataType() >= CardType::Food && real->DataType() <= CardType::Magic);
        // The shown card must equal one built afresh from its id and level, because that is how
        // the other side of a match gets it.
        EXPECT_EQ(real->GetFinalVal(), CardFactory::CreateCard(real->Id(), real->GetNowLv())->GetFinalVal())
            << real->GetName() << ": the other side of a match makes a real one";
        seen.insert(real->Id());
    }
    EXPECT_GT(seen.size(), 10u);
    while (mimic->RealEffectCard()->cfg->className != "BaseArmorCard") mimic->TurnOver();
    // The loop above has turned the mimic into an armour card, so using it must raise the role's
    // armour.
    Use(mimic);
    EXPECT_GT(Me()->armor, 0);
}

TEST_F(MagicTest, LavaFillsEveryGap) {
    const int volcano = 76;
    Put(CardFactory::CreateCard(volcano), {1, 2});
    Monster({3, 3}, 1);
    Move(MoveDir::Right);
    const auto floors = Run().GetNormalCards([=](const NormalCard& card) { return card.Id() == volcano; });
    // Of the 16 cells, one holds the role and one the monster, which leaves 14.
    EXPECT_THAT(floors, SizeIs(14)) << "all but the role's cell and the monster's";
}

TEST_F(MagicTest, TheMountainWorksOnEverybodyWhileItIsWarmOrCold) {
    const NormalCardPtr mountain = Put(Card("floor.BuWenDingDeShan", Json::object(), CardType::Floor), {0, 0});
    const MonsterPtr plain = Monster({3, 0}, "NormalMonster", {{"val", {100}}}, {.group = 1});
    EXPECT_EQ(mountain->GetFinalVal(), 5);
    EXPECT_EQ(mountain->ValChange({plain, -99, plain}).status, ResultStatus::Immune);
    // The first five turns must do nothing; when the mountain wakes after that is left to chance,
    // hence the limit of 60 turns below.
    for (int turn = 0; turn < 5; ++turn) mountain->TurnEffect();
    EXPECT_EQ(plain->GetFinalVal(), 100);
    EXPECT_EQ(Me()->nowHp, 20);
    // Sooner or later it wakes.
    for (int turn = 0; turn < 60 && plain->GetFinalVal() == 100; ++turn) {
        // Set anew each turn, so that the 8 checked below shows the loss of a single turn, 10 - 2,
        // however long the wait was.
        Me()->nowHp = 10;
        mountain->TurnEffect();
    }
    EXPECT_LT(plain->GetFinalVal(), 100);
    EXPECT_EQ(Me()->nowHp, 8);
    EXPECT_NE(Board().Temperature(), TemperatureEffect::Normal);
    Run().NextLevel();
    Redraw();
    EXPECT_EQ(Board().Temperature(), TemperatureEffect::Normal) << "there is no mountain any more";
}

// Tries one door after the other, remembers the right ones, and in the end stands beside the exit.
TEST_F(MagicTest, TheMazeCanBeLearnt) {
    const NormalCardPtr exit = Card("special.TaoTuoChuKou", Json::object(), CardType::Special);
    // Fills the gaps so that there is a card at {3, 3} for the exit to replace. Cell 6, for
    // example, is row 1, column 2.
    for (int cell = 0; cell < 16; ++cell) {
        if (!Run().GetBaseData({cell / 4, cell % 4})) Monster({cell / 4, cell % 4}, 1);
    }
    Run().ReplaceCard(Run().GetBaseData({3, 3}), exit);
    Redraw();
    const Cell start = Me()->Pos();
    std::vector<MoveDir> way;
    // Pretends the role moved in this direction and lets the exit answer. A wrong door puts the
    // role back at the start, which is how the caller tells it from a right one.
    const auto go = [&](MoveDir dir) {
        Run().lastMove = dir;
        exit->TurnEffect();
        return Me()->Pos();
    };
    while (way.size() < 8) {
        for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
            // A wrong door loses all progress, so the known way is walked again before each new
            // try.
            for (MoveDir known : way) go(known);
            const Cell before = Me()->Pos();
            const std::size_t doors = exit->Decorations().size();
            const bool isEdge = before.row % 3 == 0 || before.col % 3 == 0;
            // Rows and columns 0 and 3 are the rim: a corner has two doors, another rim cell three
            // and an inner cell four.
            EXPECT_EQ(doors, before.row % 3 == 0 && before.col % 3 == 0 ? 2u : isEdge ? 3u : 4u);
            if (go(dir) != start) {
                way.push_back(dir);
                // No direction at all counts as a wrong one and leads back to the start, where the
                // next round begins its walk.
                go(MoveDir::None);
                break;
            }
            // Left is tried last, so failing there means that no door was right, and the search
            // would never end.
            ASSERT_NE(dir, MoveDir::Left) << "one of the doors is right";
        }
    }
    for (MoveDir known : way) go(known);
    EXPECT_EQ(std::abs(Me()->row - 3) + std::abs(Me()->col - 3), 1);
}

TEST_F(MagicTest, AMadRoleOpensNoPanel) {
    // Counts the panels that are asked for and hands back an empty CountDown, so nothing waits for
    // a player.
    struct Panels : RunScreen {
        CountDown OpenStore(int) override { return ++opened, CountDown(); }
        CountDown OpenQuiz(const NormalCardPtr&, const CardPtr&) override { return ++opened, CountDown(); }
        int opened = 0;
    } panels;
    RunScreen::Use(&panels);
    // The first round opens the store and the quiz, which makes 2. The tag is added at the end of
    // it, so the second round must leave the count at 2.
    for (int expected : {2, 2}) {
        Use(Card("special.ShangDianCard", Json::object()));
        Use(Card("special.WenDaZhiShuCard", Json::object()));
        EXPECT_EQ(panels.opened, expected);
        Me()->AddTag(TagIds::DianKuang, 3, true);
    }
    // panels is a local, so it must be taken out of use before it goes out of scope.
    RunScreen::Use(nullptr);
}

}  // namespace
}  // namespace duskvale
