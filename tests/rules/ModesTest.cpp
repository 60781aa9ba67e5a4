/*
 * Plays the endless, daily challenge and player-against-player modes and checks how they start,
 * end and pay out. Endless and challenge tests mostly start a SimulatedRun and either play it
 * through or work on the mode's singleton directly. Match sets up a game of two roles as one of
 * them sees it, and NotedLink records what would go to the other player, so a match can be played
 * as user 1 and again as user 2 and compared. The state lives in globals such as
 * BaseMapData::Instance and RoleCard::Me, so one match has to be closed before the next one opens.
 */
#include <gmock/gmock.h>

#include <map>
#include <sstream>

#include "engine/base/Json.h"
#include "game/data/config/CardTables.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/data/ids/RuneIds.h"
#include "game/data/stores/FuWenData.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/match/Referee.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/OverChecks.h"
#include "game/rules/run/Quiz.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/SimulatedRun.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ModesTest : public testing::Test {
  protected:
    // Tests read its errors to prove that a run logged nothing on the way, and its reports to see
    // what the player was credited with.
    RunWorld world;
};

TEST_F(ModesTest, AnEndlessRunRefillsAndEndsInSuccess) {
    for (int seed = 1; seed <= 20; ++seed) {
        SimulatedRun run(RunWorld::Start(seed, 1, GameMode::EndLess));
        const EndLessMapData& endless = *EndLessMapData::Instance();
        // This has to be asked before Play, while the run still stands at its beginning.
        EXPECT_TRUE(endless.CheckNeedBuff()) << "the first buff card is due at once";
        ASSERT_EQ(run.Play(), "") << "seed " << seed;
        EXPECT_EQ(duskvale::Run().gameStatus, GameStatus::Suc);
        // All 16 cells of the four by four board must still hold an entry at the end, which shows
        // that emptied cells were filled again.
        EXPECT_EQ(duskvale::Run().GetBaseData().size(), 16u);
        EXPECT_EQ(endless.GetGameData().count("mr"), 1u);
    }
    EXPECT_THAT(world.errors, IsEmpty());
}

TEST_F(ModesTest, AnEndlessRunNeedsAFloor) {
    // For the endless mode the second argument of Start is the floor: 5 still starts, while 6 has
    // no data and must throw instead of starting an empty run.
    constexpr int lastFloor = 5;
    EXPECT_NO_THROW(GameLogic::StartNewGame(RunWorld::Start(1, lastFloor, GameMode::EndLess)));
    EXPECT_THROW(GameLogic::StartNewGame(RunWorld::Start(1, lastFloor + 1, GameMode::EndLess)), std::runtime_error);
}

TEST_F(ModesTest, TakenBuffsAddUpWithinTheirLimits) {
    SimulatedRun run(RunWorld::Start(1, 1, GameMode::EndLess));
    EndLessMapData& endless = *EndLessMapData::Instance();
    // Builds an offer by hand, so that the sums below don't depend on a random draw. The card id
    // matters only to offers about one card, such as CardLv.
    const auto buff = [](EndlessBuffType type, int num, int cardId = 0) {
        EndlessBuffVo offer;
        offer.type = type;
        offer.num = num;
        offer.cId = cardId;
        return offer;
    };
    endless.AddBuff(buff(EndlessBuffType::ExFoodVal, 2));
    endless.AddBuff(buff(EndlessBuffType::ExFoodVal, 3));
    endless.AddBuff(buff(EndlessBuffType::CardLv, 2, 17));
    endless.AddBuff(buff(EndlessBuffType::AddArmor, 4));
    // Two offers of one type add up, 2 + 3 = 5, and count as a single kept buff.
    EXPECT_EQ(endless.GetBuffVal("ExFoodVal"), 5);
    // The offer raised card 17 by 2 and the level reads 3, so a card without any buff counts as
    // level 1.
    EXPECT_EQ(endless.GetCardLv(17), 3);
    // Four offers were taken, but the two for food share one entry and the armour went straight to
    // the role, which leaves food and the card level.
    EXPECT_EQ(endless.GetBuffCount(), 2) << "what acts once is not kept";
    EXPECT_EQ(RoleCard::Me->armor, 4);
    // The limit applies to the sum with what is already held: 5 + 56 = 61 is refused, while 5 + 55
    // = 60 just fits.
    EXPECT_FALSE(EndlessBuffLogic::CheckMax(buff(EndlessBuffType::ExFoodVal, 56)));
    EXPECT_TRUE(EndlessBuffLogic::CheckMax(buff(EndlessBuffType::ExFoodVal, 55)));
    EXPECT_FALSE(EndlessBuffLogic::CheckMax(buff(EndlessBuffType::CardLv, 3, 17)));

    // Draws are random, hence the repetition. A slot of a draw may be empty and is skipped, but
    // exactly four must be filled, and the set of keys shrinks below four as soon as two offers
    // are of the same kind.
    for (int i = 0; i < 100; ++i) {
        std::set<std::string> keys;
        int count = 0;
        for (const auto& offer : EndlessBuffLogic::RandomBuff()) {
            if (!offer) continue;
            ++count;
            keys.insert(EndlessBuffLogic::GetBuffKey(*offer));
        }
        EXPECT_EQ(count, 4);
        EXPECT_EQ(keys.size(), 4u);
    }
    EXPECT_EQ(EndlessBuffLogic::GetNextEnergy(1), 7);
    EXPECT_EQ(EndlessBuffLogic::GetNextEnergy(23), 50);
}

TEST_F(ModesTest, EndlessBuffsOfferRunesThatActInRuns) {
    SimulatedRun run(RunWorld::Start(1, 1, GameMode::EndLess));
    // Keyed by rune kind, so that a later offer of the same kind replaces the earlier one and the
    // kinds come out in ascending order for the comparison below.
    std::map<int, EndlessBuffVo> runes;
    // Enough draws that every rune kind which can be offered is practically certain to turn up at
    // least once.
    for (int i = 0; i < 500; ++i) {
        for (const auto& offer : EndlessBuffLogic::RandomBuff())
            if (offer && offer->type == EndlessBuffType::Rune) runes[offer->fuWenCfgId] = *offer;
    }
    std::vector<int> kinds;
    for (const auto& [kind, offer] : runes) kinds.push_back(kind);
    EXPECT_EQ(kinds, (std::vector<int>{1, 2, 6, 7, 8})) << "not those that only raise the numbers of the start";
    EndLessMapData& endless = *EndLessMapData::Instance();
    for (const auto& [kind, offer] : runes) {
        endless.AddBuff(offer);
        const auto* worn = RoleCard::Me->nowFuWen.Get(kind);
        ASSERT_TRUE(worn) << kind;
        // On a role that wears no such rune, num counts from one and quality from zero: an offer
        // with num 1 gives a rune of quality 0.
        EXPECT_EQ((*worn)->quality, offer.num - 1) << kind;
    }
    for (const std::string& text : endless.GetBuffs()) EXPECT_NE(text, "");
}

TEST_F(ModesTest, EndlessBuffsRaiseTheRuneThatTheRoleWears) {
    GameStartResult start = RunWorld::Start(1, 1, GameMode::EndLess);
    UserRuneVo rune;
    rune.type = RuneIds::Greed;
    rune.quality = 3;
    UserRuneVo later = rune;  // only this one counts
    later.quality = 1;
    // Two runes of the same kind are worn, and the last one in the list decides. The result below
    // tells them apart: 1 + 1 = 2, whereas the first would have given 3 + 1 = 4.
    start.roleInfos[0].runes = {rune, later};
    SimulatedRun run(start);
    EndlessBuffVo offer;
    offer.type = EndlessBuffType::Rune;
    offer.fuWenCfgId = RuneIds::Greed;
    offer.num = 1;
    EndLessMapData::Instance()->AddBuff(offer);
    EXPECT_EQ((*RoleCard::Me->nowFuWen.Get(RuneIds::Greed))->quality, 2);
    offer.num = 2;
    // With the rune now at quality 2, a further step of 2 is still allowed and a step of 3 is not.
    // CheckMax therefore has to count what the role wears and not just the number in the offer.
    EXPECT_TRUE(EndlessBuffLogic::CheckMax(offer));
    offer.num = 3;
    EXPECT_FALSE(EndlessBuffLogic::CheckMax(offer)) << "there is no better one";
}

TEST_F(ModesTest, AChallengeIsWonByItsGoals) {
    // In the maze, the fourth, a player without a memory may wander for ever.
    for (const int challenge : {1, 2, 3, 5, 6, 7}) {
        for (int seed = 1; seed <= 10; ++seed) {
            // The singleton outlives a run, and a challenge id left in it takes part in the next
            // start: with 999 in place, at the end of this test, even challenge 1 can't begin.
            // Zero lets the number given to Start decide.
            DailyMapData::Instance()->cfgId = 0;
            SimulatedRun run(RunWorld::Start(seed, challenge, GameMode::DailyChallenge));
            const DailyMapData& daily = *DailyMapData::Instance();
            ASSERT_EQ(RoleCard::Me->userId, DailyMapData::RoleUserId);
            ASSERT_EQ(run.Play(), "") << "challenge " << challenge << ", seed " << seed;
            // Compares two truths instead of expecting a victory, since the simulated player may
            // also lose. Success must be reported exactly when the goals are met and the role is
            // still alive, so meeting the goals with a dying blow doesn't count.
            EXPECT_EQ(daily.gameStatus == GameStatus::Suc, daily.CheckGameGoal() && RoleCard::Me->nowHp > 0);
        }
    }
    EXPECT_THAT(world.errors, IsEmpty());
    DailyMapData::Instance()->cfgId = 999;
    EXPECT_THROW(GameLogic::StartNewGame(RunWorld::Start(1, 1, GameMode::DailyChallenge)), std::runtime_error);
}

// When the last wolf falls, others still have their turn.
TEST_F(ModesTest, AWonChallengeStaysWon) {
    using enum MoveDir;
    DailyMapData::Instance()->cfgId = 0;
    // Declared before life, so that it is destroyed after it: the handler holds a reference to
    // this counter and is bound to that lifetime.
    int ends = 0;
    Lifetime life;
    EM::Add<RunOver>(life, [&ends] { ++ends; });
    // The moves below are written for the board that this seed deals in challenge 7. Another seed,
    // or a change in the order of random draws, makes them meaningless.
    GameLogic::StartNewGame(RunWorld::Start(4918, 7, GameMode::DailyChallenge));
    TurnFlow::Open();
    // Settle after each action lets its consequences finish before the next one is given,
    // otherwise the following move would act on a board that is still changing.
    const auto act = [](const PlayerAction& action) {
        TurnFlow::Do(action, By::Player);
        Referee::Settle();
    };
    for (MoveDir dir : {Up, Up}) act(PlayerAction::Move(*RoleCard::Me, dir));
    act(PlayerAction::Attack(*RoleCard::Me, Left));
    for (MoveDir dir : {Right, Right, Down, Left}) act(PlayerAction::Move(*RoleCard::Me, dir));
    EXPECT_TRUE(DailyMapData::Instance()->CheckGameGoal());
    EXPECT_EQ(DailyMapData::Instance()->gameStatus, GameStatus::Suc);
    // The end must be announced once only, although the turn goes on for the other cards after the
    // deciding blow.
    EXPECT_EQ(ends, 1);
    EXPECT_GT(RoleCard::Me->nowHp, 0) << "the winner is left in peace";
    TurnFlow::Close();
}

TEST_F(ModesTest, AChallengeGivesCardsOfItsOwnDeck) {
    constexpr int angelas = 5;  // she begins with a card
    for (int seed = 1; seed <= 10; ++seed) {
        SimulatedRun run(RunWorld::Start(seed, angelas, GameMode::DailyChallenge));
        ASSERT_FALSE(RoleCard::Me->handCards.empty());
        // Cards dealt at the start must come from the deck of the challenge, which the run keeps
        // in useCardIds, and not from the deck of an ordinary run.
        for (const NormalCardPtr& card : RoleCard::Me->handCards)
            EXPECT_THAT(duskvale::Run().useCardIds, testing::Contains(card->Id()));
    }
}

TEST_F(ModesTest, AFullHandDoesNotBurnWhatItWouldHaveTaken) {
    SimulatedRun run(RunWorld::Start(1, 1, GameMode::EndLess));
    const RolePtr role = RoleCard::Me;
    // Stops only because each card added takes up room; it leaves the hand with no place for the
    // meal.
    while (duskvale::Run().HasRoomInHand(*role))
        duskvale::Run().AddToHand(role, CardFactory::CreateCard(CardIds::HuLuoBo));
    // Lowered so that healing can show; at full health a meal that works and one that is lost
    // would look the same.
    role->nowHp = 5;
    const NormalCardPtr meal = CardFactory::CreateCard(CardIds::HuLuoBo);
    // The tag marks the meal as one that goes to the hand when it is taken. With the hand full it
    // has to be eaten on the spot instead of vanishing without effect.
    meal->AddTag(TagIds::ShouPai, 0, true);
    duskvale::Run().ReplaceCard(duskvale::Run().GetBaseData().front(), meal);
    GameLogic::DoCardEat(role, meal, role->Pos());
    EXPECT_GT(role->nowHp, 5);
}

TEST_F(ModesTest, GoalsCompareAsTheySay) {
    using C = ComparerType;
    // The three answers expected when 1, 2 and 3 are compared with 2. The last case casts a value
    // outside the enumeration, and such a comparer must refuse everything instead of letting a
    // goal pass.
    struct Case {
        C::Value comparer;
        bool less, equal, more;
    };
    for (const Case& c : {Case{C::Eq, false, true, false}, Case{C::Gt, false, false, true},
                          Case{C::Lt, true, false, false}, Case{C::GtAndEq, false, true, true},
                          Case{C::LtAndEq, true, true, false}, Case{static_cast<C::Value>(9), false, false, false}}) {
        EXPECT_EQ(DailyMapData::CompareNum(1, 2, {c.comparer}), c.less) << c.comparer;
        EXPECT_EQ(DailyMapData::CompareNum(2, 2, {c.comparer}), c.equal) << c.comparer;
        EXPECT_EQ(DailyMapData::CompareNum(3, 2, {c.comparer}), c.more) << c.comparer;
    }
}

TEST_F(ModesTest, OverChecksAreReadByTheirKind) {
    // Sets the counters that the checks read, without playing a run: four steps taken and three
    // monsters of id 2 killed.
    DailyMapData::Instance()->stepCount = 4;
    DailyMapData::Instance()->monsterKillCount[2] = 3;
    // A check that can't be read counts as not fulfilled, so a false answer alone doesn't tell the
    // two cases apart. The error list at the end does: it holds one entry, for the text without a
    // kind.
    const auto check = [](const char* json) {
        const auto read = IGameOverCheck::FromJson(engine::Json::parse(json));
        return read && read->Check();
    };
    EXPECT_TRUE(check(R"({"$_t_$": 2, "step": 4})"));
    EXPECT_FALSE(check(R"({"$_t_$": 2, "step": 5})"));
    EXPECT_TRUE(check(R"({"$_t_$": 1, "id": 2, "count": 3})"));
    EXPECT_TRUE(check(R"({"$_t_$": 4, "id": 2, "count": 0})"));
    EXPECT_FALSE(check(R"({"step": 4})"));
    EXPECT_THAT(world.errors, ElementsAre("加载每日挑战失败"));
}

// Notes what a match tells the other side.
struct NotedLink : PvpLink {
    // Registers itself as the link in use and takes itself out again when destroyed, so that the
    // rules are never left with a pointer to a dead object. Only one can be in use at a time.
    NotedLink() { Use(this); }
    ~NotedLink() override { Use(nullptr); }
    void SendOperation(const PvpActionVo& action) override { sent.push_back(action); }
    void SendTurnEnd() override { ++turns; }
    void SendGameOver() override {
        ++defeats;
        // Keeps how many operations had been sent when the defeat was told, from which a test can
        // prove the order of the two messages.
        toldBefore = sent.size();
    }
    std::vector<PvpActionVo> sent;
    int turns = 0;
    int defeats = 0;
    std::size_t toldBefore = 0;  // the last defeat
};

// A match as one of its two players sees it.
class Match {
  public:
    Match(int seed, int localUser) {
        // Must be set before the game starts, since it decides which of the two roles becomes
        // RoleCard::Me. It keeps its value after the match is gone, which is why tests that played
        // as user 2 set it back.
        GlobalData::Instance->nowUserId = localUser;
        GameStartResult start = RunWorld::Start(seed, 1, GameMode::PvP);
        // The second role starts as a copy of the first and then gets its own user and role id, so
        // both players bring the same equipment.
        start.roleInfos.push_back(start.roleInfos[0]);
        start.roleInfos[1].userId = 2;
        start.roleInfos[1].roleId = 4;
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
    }
    // Pairs with Open in the constructor; without it the next match would start while the turns of
    // this one are still open.
    ~Match() { TurnFlow::Close(); }

    // The next role moves as well as it can, or as it was told. The way it went.
    MoveDir Move(MoveDir told = MoveDir::None) {
        // Acts for whoever's turn it is, not just for the local player. Without an order it takes
        // the first good direction from right, down, left and up, so the same board leads to the
        // same move. With an order it goes that way even if it is deadly, and gives None when no
        // direction fits.
        const RolePtr role = BaseMapData::Instance->FindCurrentRoleCard();
        for (MoveDir dir : {MoveDir::Right, MoveDir::Down, MoveDir::Left, MoveDir::Up}) {
            const CardPtr target = BaseMapData::Instance->CheckMove(*role, dir);
            // An empty place or the edge gives no target. A monster must be strictly weaker than
            // the role's health: at 5 health a monster of 5 is avoided, since meeting it would
            // kill.
            const bool isGood = target && (!target->IsMonster() || target->GetFinalVal() < role->nowHp);
            if (told == MoveDir::None ? !isGood : dir != told) continue;
            // The local role acts as a player would, the other one as if its move had come from a
            // record. Only the first kind is passed on to the link.
            TurnFlow::Do(PlayerAction::Move(*role, dir), role == RoleCard::Me ? By::Player : By::Record);
            // A few frames let the effects and the waiting turns run on, so that the next role may
            // be up when this returns.
            for (int frame = 0; frame < 3; ++frame) {
                FM::Update();
                TurnFlow::Idle();
            }
            return dir;
        }
        return MoveDir::None;
    }

    static std::string Board() {
        std::string text;
        // Writes each cell as id and value in board order, for example "17:4 ". Needs a full
        // board, because every entry is dereferenced.
        for (const CardPtr& card : BaseMapData::Instance->GetBaseData()) {
            text += std::to_string(card->Id()) + ":" + std::to_string(card->GetFinalVal()) + " ";
        }
        return text;
    }
};

TEST_F(ModesTest, AMatchThatMovesOnTakesBackWhatIsBeingDone) {
    NotedLink link;
    Match match(1, 1);
    Referee::Settle();
    Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(CardIds::HuLuoBo), Spot::Middle());
    const auto play = [] {
        TurnFlow::Do(PlayerAction::HandCard(*RoleCard::Me, RoleCard::Me->handCards.front()), By::Player);
        Referee::Settle();
    };
    // Optional, so that both handlers can be dropped in the middle of the test by reset while the
    // match goes on.
    std::optional<Lifetime> late(std::in_place);
    // Withdraws at the moment the card leaves the hand, and the next handler does so when a card
    // is eaten: the two points where an action is already half done.
    EM::Add<HandCardChangeData>(*late, [](const HandCardChangeData& change) {
        if (!change.add) TurnFlow::Withdraw();
    });
    EM::Add<CardBeEatenData>(*late, [] { TurnFlow::Withdraw(); });
    play();
    // The card has to be back in the hand, as if it had never been played, and nothing of it may
    // reach the other side.
    EXPECT_EQ(RoleCard::Me->handCards.size(), 1u);
    match.Move();
    EXPECT_THAT(link.sent, IsEmpty());
    // What comes after it counts again.
    late.reset();
    match.Move();
    // A hand card can be played only in the player's own turn, so the test makes sure of that
    // before it tries again.
    ASSERT_EQ(RoleCard::Me->gameState, RoleGameState::Playing);
    play();
    EXPECT_THAT(RoleCard::Me->handCards, IsEmpty());
    EXPECT_EQ(link.sent.size(), 1u);
}

TEST_F(ModesTest, BothSidesOfAMatchSeeTheSameBoard) {
    for (int seed = 1; seed <= 20; ++seed) {
        std::vector<MoveDir> moves;
        std::vector<std::string> boards;
        NotedLink link;
        {
            Match match(seed, 1);
            boards.push_back(Match::Board());
            // Stops after 30 moves, or when no direction is good. The length is tested first, so
            // dir is always assigned before its value is compared.
            for (MoveDir dir; moves.size() < 30 && (dir = match.Move()) != MoveDir::None;) {
                moves.push_back(dir);
                boards.push_back(Match::Board());
                if (BaseMapData::Instance->gameStatus != GameStatus::Normal) break;
            }
            // Both take turns and user 1 begins: of 5 moves 3 are his, of 30 moves 15.
            EXPECT_EQ(link.sent.size(), (moves.size() + 1) / 2) << "only the player's own moves are told";
        }
        // The first match ended with its block. Now the same seed is seen by user 2, and the
        // recorded directions are given as orders, so differing boards can only come from the
        // rules.
        Match match(seed, 2);
        EXPECT_EQ(RoleCard::Me->userId, 2);
        EXPECT_EQ(Match::Board(), boards[0]);
        for (std::size_t i = 0; i < moves.size(); ++i) {
            match.Move(moves[i]);
            // boards has one entry more than moves: entry 0 is the start, so entry i + 1 is the
            // board after move i.
            ASSERT_EQ(Match::Board(), boards[i + 1]) << "seed " << seed << ", move " << i;
        }
    }
    GlobalData::Instance->nowUserId = RunWorld::UserId;
}

TEST_F(ModesTest, AnOpponentsDeedsEarnThePlayerNothing) {
    Match match(1, 1);
    FM::Update();
    // Clears away what the start itself has reported, so that only the deeds below are counted.
    world.reports.Take();
    // One of each sort of deed that may earn something: much armour, many coins, a great healing
    // from the brink of death and a spell.
    const auto act = [this](const RolePtr& role) {
        role->AddArmor(45);
        role->AddCoins(1200);
        role->nowHp = 1;
        role->ValChange({CardFactory::CreateCard(CardIds::HuLuoBo), 60, role});
        GameLogic::DoHandCardEffect(CardFactory::CreateCard(CardIds::BingYu), role);
        FM::Update();
        return world.reports.Take();
    };
    EXPECT_THAT(act(BaseMapData::Instance->RoleOf(2)), IsEmpty());
    EXPECT_EQ(GameData::GetTurnCastMagicTotal(), 1) << "cards of both sides grow by it";
    EXPECT_THAT(act(RoleCard::Me), testing::Not(IsEmpty()));

    constexpr int dagger = 68;
    // The dagger is in the player's hand while the opponent casts as well, so its achievement
    // would show up in the first check if foreign spells were credited.
    Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(dagger), Spot::Middle());
    const auto fishAndCastAndAnswer = [this](const RolePtr& role) {
        for (int turn = 0; turn < 10; ++turn) {
            for (int id : {CardIds::DiaoYuGan, CardIds::BingYu})
                GameLogic::DoHandCardEffect(CardFactory::CreateCard(id, 5), role);
            BaseMapData::Instance->AddCards();
            Quiz quiz(nullptr, role, 0);
            quiz.Answer(quiz.question().answer);
            quiz.End();
        }
        return world.reports.Take();
    };
    EXPECT_THAT(fishAndCastAndAnswer(BaseMapData::Instance->RoleOf(2)), IsEmpty());
    // Other rewards may come along, hence a superset. The unary plus turns the ids into plain
    // values for the list.
    EXPECT_THAT(fishAndCastAndAnswer(RoleCard::Me),
                testing::IsSupersetOf(
                    {+AchieveIds::SharpMagicDagger, +AchieveIds::TwoCardsAtOneCast, +AchieveIds::QuizMasterCalled}));
}

TEST_F(ModesTest, TheMoveThatEndsAMatchIsToldBeforeTheDefeat) {
    NotedLink link;
    Match match(1, 1);
    RoleCard& me = *RoleCard::Me;
    me.nowHp = 1;
    // Takes the first side that has a neighbour and puts a monster there, which is too strong for
    // a role with 1 health. The direction is given as an order, because Move would avoid it by
    // itself.
    for (MoveDir dir : {MoveDir::Right, MoveDir::Down, MoveDir::Left, MoveDir::Up}) {
        const CardPtr target = BaseMapData::Instance->CheckMove(me, dir);
        if (!target) continue;
        BaseMapData::Instance->ReplaceCard(target,
                                           CardFactory::CreateMonster(CardTables::AllMonsters().begin()->first));
        match.Move(dir);
        break;
    }
    EXPECT_LE(me.nowHp, 0);
    EXPECT_EQ(link.defeats, 1);
    // One operation had been sent when the defeat was told, so the other side learns of the fatal
    // move first and can play it out.
    EXPECT_EQ(link.toldBefore, 1U);
    GlobalData::Instance->nowUserId = RunWorld::UserId;
}

// All that both sides must agree on, besides what the other one holds in the hand.
std::string Shared() {
    std::ostringstream text;
    BaseMapData& run = *BaseMapData::Instance;
    for (const CardPtr& card : run.GetBaseData()) {
        // Each card gives row, column, kind, id and value, so a plain card 17 of value 4 in row 1,
        // column 2 reads "12c17=4". A plus marks one that is dead but still lies there, and the
        // tags follow with their turns.
        text << card->Pos().row << card->Pos().col << (card->IsMonster() ? 'm' : 'c') << card->Id() << '='
             << card->GetFinalVal() << (card->isDead ? "+" : "");
        for (const TagPtr& tag : card->tags) text << ',' << tag->TagId() << tag->GetTurnCount();
        text << ' ';
    }
    for (const RolePtr& role : run.roleInfoList) {
        // Only the size of a hand is compared, since each side may hold different cards for the
        // same hand of the other player.
        text << "\nhp " << role->nowHp << '/' << role->MaxHp() << " armour " << role->armor << " hand "
             << role->handCards.size() << " weapon " << (role->NowWeapon ? role->NowWeapon->GetFinalVal() : 0);
    }
    // The count of random draws and the next id betray a difference before it reaches the board:
    // one draw too many on one side would make every later card differ.
    text << "\ndraws " << run.Random.count << " magic " << GameData::GetTurnCastMagicTotal() << " next id "
         << run.NextId();
    return text.str();
}

TEST_F(ModesTest, TheQuizMasterRewardsTheOneWhoMeetsHim) {
    for (int answers : {5, 25}) {
        std::vector<std::string> seen;
        // User 1 meets the quiz master both times; once he is the local player, once the opponent.
        // The reward and the random draws for it must be the same.
        for (int side : {1, 2}) {
            Match match(1, side);
            BaseMapData& run = *BaseMapData::Instance;
            const CardPtr next = run.CheckMove(*run.RoleOf(1), MoveDir::Right);
            ASSERT_TRUE(run.ReplaceCard(next, CardFactory::CreateMonster(MonsterIds::QuizMaster, 1, {answers})));
            match.Move(MoveDir::Right);
            EXPECT_THAT(run.RoleOf(1)->handCards, testing::SizeIs(1));
            seen.push_back(Shared());
        }
        EXPECT_EQ(seen[0], seen[1]) << answers << " answers";
    }
    EXPECT_THAT(world.reports.fragments, IsEmpty()) << "which only one of both could find";
    GlobalData::Instance->nowUserId = RunWorld::UserId;
}

// A player uses a card, and both move on. What there was to see on that side, where the card is in a hand or comes as
// a message.
std::vector<std::string> PlayHandCard(int side, int id, int lv, PvpActionVo& message) {
    // The side of user 1 must be played first: it fills message, and the side of user 2 reads it.
    // The card id also serves as the seed, so both sides start from the same board.
    Match match(id, side);
    NotedLink link;
    BaseMapData& run = *BaseMapData::Instance;
    const RolePtr user = run.RoleOf(1);
    user->nowHp = 9;
    user->armor = 3;
    // The user's own side holds the real card. The other side gets whatever the generator hands
    // out for that player and learns from the message which card was used.
    const NormalCardPtr card =
        side == 1 ? CardFactory::CreateCard(id, lv) : run.cardGenerator->GetNextUserCard(user->userId);
    run.AddToHand(user, card);
    TurnFlow::Idle();
    std::vector<std::string> seen = {Shared()};
    if (side == 1) {
        TurnFlow::Do(PlayerAction::HandCard(*user, card), By::Player);
        // If the card could not be played, the message stays empty and the other side does nothing
        // either, so the two still match.
        if (!link.sent.empty()) message = link.sent.front();
    } else if (const auto action = FromMessage(message)) {
        TurnFlow::Do(*action, By::Record);
    }
    TurnFlow::Idle();
    // Gives four pictures in all: before the card, after it, and after each of the first two
    // moves. Late effects of a card show only in those.
    for (int move = 0; move < 3; ++move) {
        seen.push_back(Shared());
        match.Move();
    }
    return seen;
}

TEST_F(ModesTest, BothSidesOfAMatchSeeTheSameOfEveryHandCard) {
    for (const auto& [id, cfg] : CardTables::AllCards()) {
        if (cfg.evaluate <= 0 || !cfg.canInHand) continue;
        // The lowest and the highest level, since the effect of a card may change with it. Each
        // level gets a new message, so that no earlier one can be played by mistake.
        for (int lv : {1, cfg.maxLv}) {
            PvpActionVo message;
            const auto acted = PlayHandCard(1, id, lv, message);
            EXPECT_EQ(PlayHandCard(2, id, lv, message), acted) << cfg.cardName << " " << id << ", level " << lv;
        }
    }
    GlobalData::Instance->nowUserId = RunWorld::UserId;
}

}  // namespace
}  // namespace duskvale
