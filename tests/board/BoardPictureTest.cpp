/*
 * Plays runs of the rules with the board drawn on top and checks that drawing changes no outcome
 * and that effects, badges, bubbles and grey tints come and go with what causes them. Most tests
 * open a BoardStage, change cards through the rules or the board, let simulated frames pass, then
 * look for objects by name in the scene. The rules and the picture share global state such as
 * RoleCard::Me, so a run must be open before a test touches either. The later tests use a fixture
 * that has an opened board and its views at hand.
 */
#include <gmock/gmock.h>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/board/BoardPicture.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/effects/CardEffects.h"
#include "game/board/effects/TalkBox.h"
#include "game/data/ids/CardIds.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/tags/TagIds.h"
#include "tests/board/BoardStage.h"
#include "tests/rules/SimulatedRun.h"

namespace duskvale {
namespace {

using testing::IsEmpty;

// What a player has seen after each of his actions.
std::vector<std::uint64_t> Play(const GameStartResult& start, int steps, const std::function<bool()>& untilIdle) {
    // Seeded from the run, so two plays of the same start differ in their choices only if the game
    // itself went differently.
    ComputerPlayer player(static_cast<std::uint32_t>(start.seed));
    std::vector<std::uint64_t> states;
    // The number of steps is checked first, so nobody waits for a turn that will not be played.
    // The state is taken before the action: the first entry is the untouched start, and what the
    // last action does is not recorded.
    while (static_cast<int>(states.size()) < steps && untilIdle()) {
        states.push_back(SimulatedRun::State());
        const auto action = player.Choose();
        if (!action) break;
        TurnFlow::Do(*action, By::Player);
    }
    return states;
}

TEST(BoardPicture, DecidesNothing) {
    constexpr int steps = 25;
    for (int seed : {3, 11, 29}) {
        for (GameMode mode : {GameMode::Level, GameMode::EndLess}) {
            const GameStartResult start = RunWorld::Start(seed, 3, mode);
            std::vector<std::uint64_t> plain;
            {
                // The plain run lives in a scope of its own, because the BoardStage below brings
                // its own RunWorld and the first must be gone by then.
                RunWorld world;
                GameLogic::StartNewGame(start);
                TurnFlow::Open();
                plain = Play(start, steps, [] {
                    // Without a board, FM::Update and TurnFlow::Idle carry the run on by hand.
                    // After 20 rounds without a turn the answer is false, which ends Play.
                    for (int frame = 0; frame < 20 && !TurnFlow::CanOperate(); ++frame) {
                        FM::Update();
                        TurnFlow::Idle();
                    }
                    return TurnFlow::CanOperate();
                });
                TurnFlow::Close();
            }
            BoardStage stage;
            stage.Open(start);
            // The same start again, now waiting for the drawn board. The lists must also be
            // equally long, so a board that gets stuck fails here as well as one that changes a
            // state.
            EXPECT_EQ(Play(start, steps, [&] { return stage.WaitUntil(TurnFlow::CanOperate); }), plain)
                << "seed " << seed << " mode " << static_cast<int>(mode);
            // Two runs that both ended at once would be equal too, and prove nothing.
            EXPECT_GT(plain.size(), 5u);
            EXPECT_THAT(stage.world.errors, IsEmpty());
        }
    }
}

TEST(BoardPicture, TheFireGoesOutWithTheFurnace) {
    BoardStage stage;
    stage.Open(RunWorld::Start(5, 3));
    ASSERT_TRUE(stage.WaitForTurn());
    const MonsterPtr furnace = CardFactory::CreateMonster(83);
    // The middle cell, or {2, 2} when the role stands there, so that the furnace does not replace
    // the role.
    const Cell place = RoleCard::Me->Pos() == Cell{1, 1} ? Cell{2, 2} : Cell{1, 1};
    BaseMapData::Instance->ReplaceCard(BaseMapData::Instance->GetBaseData(place), furnace);
    // ReplaceCard worked on the map data, so the board is brought up to date before the furnace is
    // expected in the scene.
    Board().Refresh(0, true);
    stage.Wait(1);
    furnace->ValChange({CardFactory::CreateCard(CardIds::HuoBa), -4, RoleCard::Me});
    const auto burns = [&] { return stage.engine.scene().root().FindDeep("particleRefine", false) != nullptr; };
    EXPECT_TRUE(burns());
    furnace->Die({RoleCard::Me, -1, RoleCard::Me});
    // No frame runs between the death and this check, so the fire has to go within the call to
    // Die.
    EXPECT_FALSE(burns());
}

TEST(BoardPicture, TheDollShinesWhileSomethingIsLeftOfIt) {
    BoardStage stage;
    stage.Open(RunWorld::Start(5, 3));
    ASSERT_TRUE(stage.WaitForTurn());
    const auto shines = [&] {
        // The icons are updated by hand, so the answer does not depend on a frame having passed
        // since the last change.
        BoardPicture::Of(Board().GetRoleCardView(RoleCard::Me))->UpdateTagIcon(false);
        return stage.engine.scene().root().FindDeep("particleForceField", false) != nullptr;
    };
    RoleCard::Me->AddTag(TagIds::BiHu, 9, true, {6});
    EXPECT_TRUE(shines());
    // The tag was given with 6, and this hit takes all 6. The tag itself stays, so the shine must
    // follow what is left and not the mere presence of the tag.
    RoleCard::Me->ValChange({nullptr, -6, nullptr});
    EXPECT_TRUE(RoleCard::Me->HasTag(TagIds::BiHu));
    EXPECT_FALSE(shines());
}

// A slip in the template ends what is drawn with it. Whoever had half a view would end the game with the run.
TEST(BoardPicture, ACardWithoutOneOfItsPartsIsNotDrawn) {
    BoardStage stage;
    engine::Object& layer = stage.engine.scene().root().AddChild("layer");
    // The inner parts come first and their parent last, each taken out of a template fetched anew.
    for (const char* part : {"contentUI/shadow", "contentUI/cardBgUI", "contentUI/picUI", "contentUI"}) {
        engine::Object* lacking = RM::GetPrefab("SceneCardView");
        lacking->FindPath(part)->Destroy();
        // The damaged template goes back before the card is made, so that the card is built from
        // it.
        RM::BackToCache("SceneCardView", *lacking);
        const auto view = std::make_shared<SceneBaseCard>(layer);
        // Making the card does not throw, its first use does. Afterwards it must have no object at
        // all, not one that lacks a part.
        EXPECT_THROW(view->LocalPos({}), std::invalid_argument) << part;
        EXPECT_FALSE(view->object()) << part;
    }
}

TEST(BoardPicture, ABubbleStaysWithTheCardThatSpeaks) {
    BoardStage stage;
    stage.Open(RunWorld::Start(5, 3));
    ASSERT_TRUE(stage.WaitForTurn());
    // A column without the role: 2 when the role is in column 1, otherwise 1. The exchange below
    // can then not involve the role.
    const int col = RoleCard::Me->col == 1 ? 2 : 1;
    const Cell from{1, col}, to{3, col};
    const CardPtr speaker = BaseMapData::Instance->GetBaseData(from);
    Show().CardTalk(Board().GetCardView(speaker), "These words make room for the next.");
    // The second speech takes the place of the first, which is why a single bubble is expected
    // below.
    Show().CardTalk(Board().GetCardView(speaker), "I shall say a good deal, wherever I am sent to meanwhile.");
    const std::vector<TalkBox*> bubbles = stage.engine.scene().root().GetAllBelow<TalkBox>();
    ASSERT_THAT(bubbles, testing::SizeIs(1));
    const engine::Vec2 before = bubbles[0]->object().worldPosition();
    CardUtils::CardExchange(speaker, BaseMapData::Instance->GetBaseData(to));
    stage.Wait(2);
    ASSERT_EQ(speaker->Pos(), to);
    // The distance between the two cells as drawn. The bubble has to cover the same distance,
    // since it belongs to the card and not to the cell where the talk began.
    const float way = stage.PlaceOf(to).y - stage.PlaceOf(from).y;
    EXPECT_NEAR(bubbles[0]->object().worldPosition().y - before.y, way, 1);
}

TEST(BoardPicture, WhatKilledTheRoleShowsItsStrengthAgain) {
    BoardStage stage;
    stage.Open(RunWorld::Start(5, 3));
    ASSERT_TRUE(stage.WaitForTurn());
    // From row 2 on there is a cell above, and from rows 0 and 1 one below, so the step stays on
    // the board.
    const MoveDir dir = RoleCard::Me->Pos().row >= 2 ? MoveDir::Up : MoveDir::Down;
    const MonsterPtr killer = CardFactory::CreateMonster(1);
    // CheckMove gives the card that a step in this direction would meet. That card makes way for
    // the killer.
    BaseMapData::Instance->ReplaceCard(BaseMapData::Instance->CheckMove(*RoleCard::Me, dir), killer);
    Board().Refresh(0, true);
    ASSERT_TRUE(stage.WaitForTurn());
    const auto showsStrength = [&] {
        SceneBaseCard* picture = BoardPicture::Of(Board().GetCardView(killer));
        return picture && picture->object()->FindDeep("valueBgUI", false);
    };
    EXPECT_TRUE(showsStrength());
    // With a single point of health, stepping onto the monster is the end of the role.
    RoleCard::Me->nowHp = 1;
    TurnFlow::Do(PlayerAction::Move(*RoleCard::Me, dir), By::Player);
    stage.Wait(2);
    ASSERT_TRUE(RoleCard::Me->isDead);
    // The death is settled by now, which the assertion above makes sure of. The revival then lets
    // the run go on, and the killer is looked at once the turn is back.
    EM::Send(ReviveGranted{});
    ASSERT_TRUE(stage.WaitForTurn());
    EXPECT_TRUE(showsStrength());
}

TEST(BoardPicture, FightsAreDrawnInFewCalls) {
    // Draw calls are counted by the renderer, so this stage needs an output that draws, unlike the
    // default.
    BoardStage stage(engine::Engine::Output::Offscreen);
    stage.Open(RunWorld::Start(5, 3));
    int most = 0;
    const auto look = [&] {
        stage.Wait(0.1);
        // Wait runs its frames without drawing. This extra frame takes no time and is drawn, so
        // that there is something to count.
        stage.engine.Frame(0);
        most = std::max(most, stage.engine.renderer()->lastFrame.drawCalls);
    };
    Play(RunWorld::Start(5, 3), 8, [&] {
        // Three looks, a tenth of a second apart, catch the movements that follow an action before
        // the board comes to rest. The highest count is kept.
        for (int i = 0; i < 3; ++i) look();
        return stage.WaitUntil(TurnFlow::CanOperate);
    });
    // The fullest frame is made on purpose: each card shakes, is hurt and shows a number at the
    // same moment.
    for (const ViewPtr& view : Board().GetCards()) {
        Show().Shake(view);
        Show().PlayEffect(CardEffectName::Hurt, view);
        Show().PlayNumber(-3, NumberStyle::Hp, view);
    }
    look();
    RecordProperty("drawCalls", most);
    EXPECT_LE(most, 60);
}

// Opens a run and lets it settle for two seconds, so that the views taken at the end are at rest.
// The tests use views[0] as their target and the following ones as bystanders.
class BoardPictureTest : public testing::Test {
  protected:
    BoardPictureTest() {
        stage.Open(RunWorld::Start(5, 3));
        stage.Wait(2);
        me = Board().GetRoleCardView(RoleCard::Me);
        views = Board().GetCards();
    }
    // A monster of that kind in the first view.
    MonsterPtr Put(int id) {
        const MonsterPtr monster = CardFactory::CreateMonster(id, 1);
        // The map data and the view are changed separately. SetData shows the monster at once, so
        // no Refresh has to be awaited.
        BaseMapData::Instance->ReplaceCard(views[0]->c, monster);
        Board().SetData(views[0], monster);
        return monster;
    }
    static engine::Object& ObjectOf(const ViewPtr& view) { return *BoardPicture::Of(view)->object(); }

    // Declared before the views, so it is destroyed after them and the fixture holds no view of a
    // stage that is gone.
    BoardStage stage;
    ViewPtr me;
    std::vector<ViewPtr> views;
};

TEST_F(BoardPictureTest, EveryEffectEndsAndNothingIsMissing) {
    std::vector<CountDown> tokens;
    // Counts from 0 up to ShowImage, so an effect numbered above it is not played here. The loops
    // over missiles and number styles are bound to a last name in the same way.
    for (int name = 0; name <= static_cast<int>(CardEffectName::ShowImage); ++name)
        tokens.push_back(Show().PlayEffect(static_cast<CardEffectName>(name), views[0]));
    for (int missile = 0; missile <= static_cast<int>(Missile::Pearl); ++missile)
        tokens.push_back(Show().PlayMissile(static_cast<Missile>(missile), me, views[0]));
    for (Burst burst : {Burst::Upgrade, Burst::Downgrade, Burst::CardTurn})
        tokens.push_back(Show().PlayBurst(burst, views[0], {}));
    // Numbers add no token to the list, so only the check for errors at the end covers them.
    for (int style = 0; style <= static_cast<int>(NumberStyle::HandCard); ++style)
        Show().PlayNumber(-3, static_cast<NumberStyle>(style), me);
    tokens.push_back(Show().PlayHammer(views[0]));
    tokens.push_back(Show().PlayCoins(5, views[0], me));
    tokens.push_back(Show().PlayMirror(*RoleCard::Me, 0.5f));
    tokens.push_back(Show().PlayTail("particleMagicTail", me, views[0], 0.4f));
    tokens.push_back(Show().PlayLunge(views[1], views[0], 0.2f));
    tokens.push_back(Board().DoReplaceEffect(views[2], CardFactory::CreateMonster(3, 1)));
    tokens.push_back(Board().Burning(views[3], 0.5f));
    EXPECT_FALSE(CountDown::Start(tokens).IsFinished());
    // One token for all of them: a single effect that never ends keeps it open and fails the test
    // after three seconds.
    EXPECT_TRUE(stage.WaitUntil([&] { return CountDown::Start(tokens).IsFinished(); }, 3));
    EXPECT_THAT(stage.world.errors, IsEmpty());
}

TEST_F(BoardPictureTest, TwoHitsOnOneCardCanBothBeRead) {
    Show().PlayNumber(-5, NumberStyle::Hp, me);
    // A hit on another card falls between the two, so the role's second number must still keep
    // clear of its first. The different value keeps this one out of the heights below.
    Show().PlayNumber(-4, NumberStyle::Hp, views[0]);
    Show().PlayNumber(-5, NumberStyle::Hp, me);
    std::vector<float> heights;
    for (const engine::Text* number : stage.engine.scene().root().GetAllBelow<engine::Text>())
        if (number->text() == "-5") heights.push_back(number->object().worldPosition().y);
    ASSERT_THAT(heights, testing::SizeIs(2));
    constexpr float heightOfNumber = 40;
    // No frame has run since, so the numbers must be placed apart from the start and not merely
    // drift apart.
    EXPECT_GE(std::abs(heights[0] - heights[1]), heightOfNumber);
}

TEST_F(BoardPictureTest, NeighboursDoNotTalkOverEachOther) {
    // Two cells side by side in row 2. Bubbles wider than a card would overlap at the same height,
    // so one has to move up or down by at least a bubble's height.
    for (int col : {1, 2}) Show().CardTalk(Board().GetCellView({2, col}), "All of us have a good deal to say.");
    const std::vector<TalkBox*> bubbles = stage.engine.scene().root().GetAllBelow<TalkBox>();
    ASSERT_THAT(bubbles, testing::SizeIs(2));
    const engine::Object &first = bubbles[0]->object(), &second = bubbles[1]->object();
    EXPECT_GE(std::abs(first.worldPosition().y - second.worldPosition().y), first.size().y);
}

TEST_F(BoardPictureTest, AStreakPointsAlongItsWay) {
    // From row 2 to row 1 in the same column the way leads straight up, hence the 90 degrees and
    // the middle height between the two cells.
    const Cell from{2, 1}, to{1, 1};
    Show().PlayStreak("particleArrow", Board().GetCellView(from), Board().GetCellView(to), 1, 0.5f);
    const engine::Object* arrow = stage.engine.scene().root().FindDeep("particleArrow", false);
    ASSERT_TRUE(arrow);
    EXPECT_NEAR(arrow->rotation(), 90, 0.1);
    EXPECT_NEAR(arrow->worldPosition().y, (stage.PlaceOf(from).y + stage.PlaceOf(to).y) / 2, 1);
}

TEST_F(BoardPictureTest, AChargeGrowsOnAndDoorsCloseBeforeOthersOpen) {
    const auto find = [this](const char* name) { return stage.engine.scene().root().FindDeep(name, false); };
    constexpr int mage = 61;
    const MonsterPtr thrower = Put(mage);
    // The turn effect is called directly, so the charge grows by a known number of turns, without
    // playing any.
    thrower->TurnEffect();
    stage.Wait(0.7);
    const engine::Object* charge = find("particleFireBallLargeReady");
    ASSERT_TRUE(charge);
    const float first = charge->scale().x;
    thrower->TurnEffect();
    stage.Frame();
    // One frame into the second turn the size is still about the old one. A charge that started
    // over would be small again here.
    EXPECT_NEAR(charge->scale().x, first, 0.05);
    stage.Wait(0.7);
    EXPECT_GT(charge->scale().x, first + 0.1);

    const CardPtr exit = CardFactory::CreateCard(CardIds::TaoTuoChuKou);
    BaseMapData::Instance->ReplaceCard(views[1]->c, exit);
    Board().Refresh(0, true);
    stage.Wait(1);
    ASSERT_TRUE(find("particleTransporter"));
    // The role trades places with another card, which changes the situation the exit reacts to on
    // its next turn.
    CardUtils::CardExchange(RoleCard::Me, views[2]->c);
    stage.Wait(2);
    const CountDown turn = exit->TurnEffect();
    EXPECT_TRUE(stage.WaitUntil([&] { return !find("particleTransporter"); }));
    // The old door is gone but the turn is still running, so closing and opening come one after
    // the other. Only at the end of the turn does a door stand at full size.
    EXPECT_FALSE(turn.IsFinished());
    EXPECT_TRUE(stage.WaitUntil([&] { return turn.IsFinished(); }));
    EXPECT_NEAR(find("particleTransporter")->scale().x, 1, 0.05);
}

// An effect that cannot be shown must hand back a finished token, or whoever waits for it would
// wait forever.
TEST_F(BoardPictureTest, WhatHasNoPlaceOrNoTemplateEndsAtOnce) {
    EXPECT_TRUE(Show().PlayEffect(CardEffectName::Hurt, ViewPtr()).IsFinished());
    EXPECT_TRUE(Show().PlayMissile(Missile::Bomb, me, ViewPtr()).IsFinished());
    EXPECT_TRUE(Show().PlayParticle("particleNobodyHasMade", me).IsFinished());
    EXPECT_TRUE(Board().CardMove(nullptr, {1, 1}, false, MoveEase::OutCubic).IsFinished());
}

TEST_F(BoardPictureTest, ACutShortMovementStillEndsItsToken) {
    const CountDown hiding = Board().Hide(views[0], CardDisplayType::Fade);
    // Showing the card interrupts the hiding, whose token has to end right then, while the new
    // movement goes on.
    const CountDown showing = Board().Show(views[0], CardDisplayType::Flip);
    EXPECT_TRUE(hiding.IsFinished());
    EXPECT_FALSE(showing.IsFinished());
    // Stops the movement from outside, before it is through. The token must still end within the
    // next frames, and the card must be left visible.
    Tweens().Stop(*BoardPicture::Of(views[0])->content());
    stage.Wait(0.1);
    EXPECT_TRUE(showing.IsFinished());
    EXPECT_TRUE(ObjectOf(views[0]).activeInScene());
}

TEST_F(BoardPictureTest, NothingOfAnEndedRunGoesOn) {
    // Set by either of two callbacks, one from an effect and one from a plain wait. Both are still
    // due when the run is closed.
    bool wentOn = false;
    Show().PlayEffect(CardEffectName::Bomb, views[0]).End([&] { wentOn = true; });
    Show().Wait(0.2f).End([&] { wentOn = true; });
    stage.Close();
    stage.Open(RunWorld::Start(6, 3));
    // Far longer than the 0.2 seconds of the wait, so a callback that survived the change of runs
    // would have been called.
    stage.Wait(2);
    EXPECT_FALSE(wentOn);
}

TEST_F(BoardPictureTest, IsDrawnAfterAMatchWasCaughtUp) {
    // In fast mode effects end at once and Hide leaves the picture as it was. The flag is static
    // and outlives the test, so it is reset below, and the checks before that do not abort.
    BaseMapData::isFastMode = true;
    const MonsterPtr monster = Put(27);
    Board().Hide(views[1], CardDisplayType::Fade);
    EXPECT_TRUE(Show().PlayEffect(CardEffectName::Bomb, views[0]).IsFinished());
    EXPECT_TRUE(ObjectOf(views[1]).activeInScene());
    BaseMapData::isFastMode = false;
    // Catches the picture up with the rules: the card hidden meanwhile disappears, and the first
    // view shows the image of its new monster.
    SceneMap::Cards()->ResetDisplay();
    EXPECT_FALSE(ObjectOf(views[1]).activeInScene());
    const auto* picture = ObjectOf(views[0]).FindPath("contentUI/picUI")->Get<engine::Image>();
    EXPECT_EQ(picture->sprite->name, monster->Pic());
}

TEST_F(BoardPictureTest, PartsComeAndGoWithTheirCause) {
    const auto has = [](const ViewPtr& view, const char* part) {
        return ObjectOf(view).FindPath(std::string("contentUI/") + part) != nullptr;
    };
    const MonsterPtr monster = Put(3);
    EXPECT_TRUE(has(views[0], "CardValue"));
    // One tag brings two parts, the stun effect and the icon, and both must leave with it.
    monster->AddTag(TagIds::XuanYun, 2);
    stage.Wait(1);
    EXPECT_TRUE(has(views[0], "particleStun"));
    EXPECT_TRUE(has(views[0], "CardTag"));
    monster->RemoveTag(TagIds::XuanYun);
    stage.Wait(1);
    EXPECT_FALSE(has(views[0], "particleStun"));
    EXPECT_FALSE(has(views[0], "CardTag"));

    RoleCard::Me->AddArmor(3);
    // Armour is checked without a frame in between, so the badge has to come and go within
    // AddArmor.
    EXPECT_TRUE(has(me, "CardArmor"));
    RoleCard::Me->AddArmor(-3);
    EXPECT_FALSE(has(me, "CardArmor"));
    const auto take = [](int id) {
        // The factory returns a general card. The cast gives null for one that is no weapon, and
        // null takes the weapon away, as below.
        RoleCard::Me->SetWeapon(std::dynamic_pointer_cast<BaseWeapon>(CardFactory::CreateCard(id, 1)));
    };
    take(7);
    EXPECT_TRUE(has(me, "CardEquip"));
    // A badge that shrinks away shows what is taken up meanwhile.
    RoleCard::Me->SetWeapon(nullptr);
    // Short enough that the old badge is still shrinking when the next weapon arrives.
    stage.Wait(0.1);
    take(8);
    stage.Wait(1);
    const auto* weapon = ObjectOf(me).FindPath("contentUI/CardEquip/equipUI")->Get<engine::Image>();
    EXPECT_EQ(weapon->sprite->name, "w_" + RoleCard::Me->NowWeapon->Pic());
    RoleCard::Me->SetWeapon(nullptr);
    stage.Wait(0.3);
    EXPECT_FALSE(has(me, "CardEquip"));

    // The flag is set directly instead of calling Die, so RefreshValue alone must remove the
    // strength.
    monster->isDead = true;
    Show().RefreshValue(views[0], false);
    EXPECT_FALSE(has(views[0], "CardValue"));
}

TEST_F(BoardPictureTest, TheDeadAreGreyWhole) {
    // Counts the graphics below contentUI and how many of them have the grey material. Objects
    // without a graphic do not count.
    const auto gray = [](const ViewPtr& view) {
        int members = 0, grayOnes = 0;
        ObjectOf(view).FindPath("contentUI")->Walk([&](engine::Object& each) {
            const engine::Graphic* sprite = Extends::SpriteOf(each);
            if (!sprite) return;
            ++members;
            grayOnes += sprite->material == GrayMaterial();
        });
        return std::pair(grayOnes, members);
    };
    // Armour and a weapon give the role extra badges, so that the grey has to reach parts added
    // later as well.
    RoleCard::Me->AddArmor(3);
    RoleCard::Me->SetWeapon(std::dynamic_pointer_cast<BaseWeapon>(CardFactory::CreateCard(7, 1)));
    Put(25);
    for (const ViewPtr& view : {views[0], me}) {
        EXPECT_EQ(gray(view).first, 0);
        view->c->isDead = true;
        Show().RefreshValue(view, false);
        EXPECT_EQ(gray(view).first, gray(view).second);
        // Coming back to life must restore the colours of every part too.
        view->c->isDead = false;
        Show().RefreshValue(view, false);
        EXPECT_EQ(gray(view).first, 0);
    }
}

TEST_F(BoardPictureTest, OnlyConfiguredFlightsLeaveRings) {
    const auto hasRings = [this] {
        const engine::Object* tail = stage.engine.scene().root().FindDeep("particleAquaTail", false);
        return tail && tail->FindPath("main/Square")->activeSelf();
    };
    PlayParticlesCfg flight;
    flight.name = "particleAquaTail";
    flight.posType = 1;
    flight.toPos = 0;
    flight.during = 0.3f;
    Show().PlayParticles(flight, views[0], me);
    EXPECT_TRUE(hasRings());
    // The first flight takes 0.3 seconds. It has to be over, or the search by name could find its
    // tail instead of the next one.
    stage.Wait(1);
    Show().PlayTail("particleAquaTail", me, views[0], 0.3f);
    EXPECT_FALSE(hasRings());
}

TEST_F(BoardPictureTest, TagsThatComeTakeTheFreePlace) {
    const MonsterPtr monster = Put(3);
    for (const std::string& id : {TagIds::ZhongDu, TagIds::LiuXue, TagIds::RanShao}) monster->AddTag(id, 3);
    stage.Wait(2);
    const auto shown = [this] {
        std::vector<std::string> icons(3);
        for (const auto& part : ObjectOf(views[0]).FindPath("contentUI")->children()) {
            if (part->name != "CardTag") continue;
            // Turns the height of an icon into its place, counted from 1.5 downwards in steps of
            // 0.68. A height of 0.5 gives 1.0 / 0.68 = 1.47, cut to place 1.
            const auto place = static_cast<std::size_t>((1.5f - part->localPosition().y) / 0.68f);
            icons.at(place) = part->FindPath("contentUI/iconUI")->Get<engine::Image>()->sprite->name;
        }
        return icons;
    };
    const std::vector<std::string> before = shown();
    monster->RemoveTag(TagIds::LiuXue);
    // The middle tag leaves and a new one comes. It must fill the gap, while the first and third
    // icons keep their places.
    monster->AddTag(TagIds::FanShe, 2);
    stage.Wait(2);
    const std::string mirror = monster->GetTag(TagIds::FanShe)->Pic();
    EXPECT_EQ(shown(), (std::vector<std::string>{before[0], mirror, before[2]}));
}

}  // namespace
}  // namespace duskvale
