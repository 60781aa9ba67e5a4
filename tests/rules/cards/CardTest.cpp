/*
 * Checks the rules that cards share: how a value changes and when that kills, how tags are added,
 * chosen and lost, what a copy keeps, and when a card is told that it is shown or hidden. Cards
 * come straight from the factory where a test needs no board, and are placed in a cell where they
 * must act on each other or be drawn. Saving is checked on a role, which holds other cards and has
 * tags that must work again after loading.
 */
#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/run/RandomTools.h"
#include "tests/rules/Run.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using CardTest = RulesTest;

std::vector<std::string> Ids(const std::vector<TagPtr>& tags) {
    // The order is kept, so comparisons with ElementsAre also check how the tags are sorted.
    std::vector<std::string> ids;
    for (const TagPtr& tag : tags) ids.push_back(tag->TagId());
    return ids;
}

TEST_F(CardTest, ValuesMoveWithinTheirBounds) {
    struct Case {
        const char* what;
        // The final value is base plus extra. A max above 0 caps healing, and changed is what
        // really moved: from 5, a healing of 10 with a cap of 12 gives 7.
        int base, extra, change, max, changed, finalVal;
        bool isDead;
    };
    // Damage is cut to what is there, so -8 on 5 counts as -5. A max of 0 is no cap. A final value
    // of 0 is not deadly by itself: 5 with an extra of -5 lives through a change of 0, while a
    // base of 0 dies even of healing.
    const Case cases[] = {
        {"plain damage", 5, 0, -3, -1, -3, 2, false},
        {"damage beyond the value", 5, 0, -8, -1, -5, 0, true},
        {"healing up to a cap", 5, 0, 10, 12, 7, 12, false},
        {"healing without a cap", 5, 0, 10, 0, 10, 15, false},
        {"healing a card without a base value kills it", 0, 0, 3, -1, 3, 0, true},
        {"no change at 0 does not kill", 5, -5, 0, -1, 0, 0, false},
    };
    for (const Case& c : cases) {
        const NormalCardPtr card = CardFactory::CreateCard(1);
        card->val = c.base;
        // The base rules are those of any monster without a group; a coin has no value to change.
        const MonsterPtr monster = CardFactory::CreateMonster(1);
        monster->val = c.base;
        monster->extraVal = c.extra;
        // Naming BaseData here calls its version directly and passes over what a derived class may
        // do instead.
        const ValChangeResult result =
            monster->BaseData::DoValChange({nullptr, c.change, nullptr, {}, {}, ChangeWay::Near, c.max});
        EXPECT_EQ(result.changeVal, c.changed) << c.what;
        EXPECT_EQ(monster->GetFinalVal(), c.finalVal) << c.what;
        EXPECT_EQ(result.isDead, c.isDead) << c.what;
        // The coin refuses the change whatever base value it was given.
        EXPECT_EQ(card->ValChange({nullptr, -1}).status, ResultStatus::Invalid);
    }
}

TEST_F(CardTest, ACardKnowsWhoHasChangedIt) {
    const MonsterPtr victim = AddMonster({0, 0}), source = AddMonster({0, 1}), twin = AddMonster({0, 2});
    victim->ValChange({source, 3});
    EXPECT_TRUE(victim->CheckEffectedByDId(source->dataId));
    EXPECT_FALSE(victim->CheckEffectedByDId(twin->dataId));
    // The twin itself has done nothing to the victim; the check goes by the kind of card and not
    // by dataId.
    EXPECT_TRUE(victim->CheckEffectedByCId(*twin)) << "a card of the same kind";
    // The two changes from this source add up to 0, so it no longer counts as having an effect.
    victim->ValChange({source, -3});
    EXPECT_FALSE(victim->CheckEffectedByDId(source->dataId)) << "nothing is left of it";
}

TEST_F(CardTest, ADeathIsToldOnce) {
    // Watching has to begin before the death, since the list is filled as events are sent.
    const auto deaths = Watch<CardDieData>();
    const MonsterPtr monster = AddMonster({0, 0}), killer = AddMonster({0, 1});
    monster->AddTag(TagIds::XuanYun, 3);
    monster->ValChange(Hit(killer, 50));
    // The 50 points have already killed it, so this second death must send nothing: the one event
    // still names the killer.
    monster->Die(Hit(killer, 1));
    EXPECT_TRUE(monster->tags.empty());
    ASSERT_EQ(deaths->size(), 1u);
    EXPECT_EQ(deaths->at(0).sourceOwner, killer);
}

TEST_F(CardTest, AMovingRoleGetsItsTagsAtTheEndOfTheTurn) {
    const RolePtr role = AddRole({0, 0});
    // While the role moves, a new tag waits for TurnOver. Passing true as the third argument puts
    // it on at once.
    role->gameState = RoleGameState::Move;
    role->AddTag(TagIds::XuanYun, 2);
    EXPECT_FALSE(role->HasTag(TagIds::XuanYun));
    role->AddTag(TagIds::ZhongDu, 2, true);
    EXPECT_TRUE(role->HasTag(TagIds::ZhongDu));
    role->TurnOver();
    EXPECT_TRUE(role->HasTag(TagIds::XuanYun));
}

TEST_F(CardTest, BadTagIdsLeaveTheCardAsItWas) {
    const MonsterPtr monster = AddMonster({0, 0});
    monster->AddTag("", 1);
    monster->AddTag("NoSuchTag", 1);
    monster->AddTag("Nobody", 1);
    EXPECT_TRUE(monster->tags.empty());
    // The second attempt brings other values and 5 turns, so a count of 1 proves that the first
    // tag was neither replaced nor lengthened.
    monster->AddTag("Carrying", 1, true, {1, 2, 3});
    monster->AddTag("Carrying", 5, true, {4, 5, 6});
    EXPECT_EQ(monster->GetTag("Carrying")->turnCount, 1) << "a thing that cannot be carried twice";
}

TEST_F(CardTest, SelectorsFindTags) {
    const MonsterPtr monster = AddMonster({0, 0});
    for (const char* id : {"HuiFu", "LiuXue", "ZhongDu", "XuanYun"}) monster->AddTag(id, 3);
    TagSelectorCfg selector;
    // The tags were added in another order, and HuiFu is not harmful, so it is missing from the
    // result.
    selector.tagType = TagType::Nerf;
    EXPECT_THAT(Ids(monster->GetTags(&selector)), ElementsAre("XuanYun", "LiuXue", "ZhongDu")) << "by index";
    selector.mode = TagSelectorCfg::ByTagId;
    // An id that the monster does not carry is passed over without an error.
    selector.tagIds = {"HuiFu", "RanShao"};
    EXPECT_THAT(Ids(monster->GetTags(&selector)), ElementsAre("HuiFu"));
    selector.mode = TagSelectorCfg::ByTagType;
    // Three harmful tags are there for two places, so chance decides. The whole choice costs one
    // draw and not one for each tag, which matters because draws are counted for the run.
    selector.count = 2;
    const int draws = Draws();
    EXPECT_EQ(monster->GetTags(&selector).size(), 2u);
    EXPECT_EQ(Draws(), draws + 1);
    // The cast picks the overload that is meant. No selector means no tags, not all of them.
    EXPECT_THAT(monster->GetTags(static_cast<TagSelectorCfg*>(nullptr)), IsEmpty());
}

TEST_F(CardTest, CopiesAreCardsOfTheirOwn) {
    const MonsterPtr monster = AddMonster({0, 0});
    monster->AddTag(TagIds::LiuXue, 1, true, {4});
    // A copy made with true stands for the same card and keeps its dataId; one made with false is
    // a new card with an id of its own.
    const CardPtr snapshot = monster->DeepCopy(true), twin = monster->DeepCopy(false);
    EXPECT_EQ(snapshot->dataId, monster->dataId);
    EXPECT_NE(twin->dataId, monster->dataId);
    // The tag takes 4 from the copy, 10 - 4 = 6, and ends after its one turn. The original keeps
    // its value and its tag, so the two share neither.
    snapshot->DoTag();
    EXPECT_FALSE(snapshot->HasTag(TagIds::LiuXue));
    EXPECT_EQ(snapshot->GetFinalVal(), 6);
    EXPECT_TRUE(monster->HasTag(TagIds::LiuXue));
    EXPECT_EQ(monster->GetTag(TagIds::LiuXue)->GetTurnCount(), 1);
    EXPECT_EQ(monster->GetFinalVal(), 10);

    monster->Die(Hit(nullptr, 0));
    // A new card starts alive even when it is copied from a dead one, while a true copy stays
    // dead.
    EXPECT_FALSE(monster->DeepCopy(false)->isDead);
    EXPECT_TRUE(monster->DeepCopy(true)->isDead);
}

// Counts how often it is told that it is shown.
class ShownMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;
    void OnShow(const ViewPtr&) override { ++shown; }
    void OnHide(const ViewPtr&) override { ++hidden; }
    int shown = 0, hidden = 0;
};

TEST_F(CardTest, OnlyTheFirstAndTheLastViewCount) {
    // The monster in the corner only lends its configuration; the card under test is a separate
    // one that counts its calls.
    const auto card = NewCard<ShownMonster>(*AddMonster({3, 3})->_cfg);
    const ViewPtr one = Board().GetSpareView(card), two = Board().GetSpareView(card);
    // The first view is shown twice, yet hiding it once is enough. OnHide comes only when the
    // second view has gone too.
    for (const ViewPtr& view : {one, two, one}) Board().Show(view);
    Board().Hide(one);
    EXPECT_EQ(card->shown, 1);
    EXPECT_EQ(card->hidden, 0);
    Board().Hide(two);
    EXPECT_EQ(card->hidden, 1);
}

TEST_F(CardTest, AnUndoneStepDoesNotShowItsCardsAnew) {
    const auto card = NewCard<ShownMonster>(*AddMonster({3, 3})->_cfg);
    // This card was not made by AddMonster, so it gets its id by hand before it joins the run.
    card->dataId = run->NextId();
    run->AddCard(card, {0, 0});
    ShowAll();
    run->AddHistory();
    run->RecoverStep(1);
    ShowAll();
    const auto restored = std::static_pointer_cast<ShownMonster>(run->GetBaseData(Cell{0, 0}));
    // Going back puts a copy in the cell. If it were the same object, the checks below would prove
    // nothing.
    ASSERT_NE(restored, card);
    EXPECT_EQ(restored->shown, 1);
    EXPECT_EQ(card->hidden, 0) << "the copy goes on with what hiding would end";
    // The old card was never told of being hidden; that call goes to the copy, once it really
    // leaves the board.
    run->RemoveCard(restored);
    ShowAll();
    EXPECT_EQ(restored->hidden, 1);
}

TEST_F(CardTest, CardsSurviveJson) {
    const RolePtr role = AddRole({1, 2});
    role->AddTag(TagIds::BiHu, 3, true, {7});
    role->AddTag(TagIds::LiuXue, 3, true, {2});
    // A second LiuXue joins the first, and their values add up, 2 + 1 = 3, which is what the
    // loaded role must still show.
    role->AddTag(TagIds::LiuXue, 5, true, {1});
    role->coins = 9;
    role->handCards = {CardFactory::CreateCard(1, 2)};
    role->AddCrystal(2);

    const CardPtr read = BaseData::FromJson(engine::Json::parse(engine::ToJson(*role).dump()));
    // FromJson returns the base type, so the cast checks that the data led back to a role.
    const auto copy = std::dynamic_pointer_cast<RoleCard>(read);
    ASSERT_TRUE(copy);
    // Called after reading and before the role is used. The later hit of 5 that leaves 20 life
    // shows that BiHu is at work again and not merely listed.
    copy->LoadSuc();
    EXPECT_EQ(copy->Pos(), (Cell{1, 2}));
    EXPECT_EQ(copy->coins, 9);
    EXPECT_THAT(copy->Crystals(), ElementsAre(2));
    ASSERT_EQ(copy->handCards.size(), 1u);
    EXPECT_EQ(copy->handCards[0]->GetFinalVal(), 3);
    EXPECT_EQ(copy->GetTag(TagIds::LiuXue)->GetVal(), 3);
    copy->ValChange(Hit(nullptr, 5));
    EXPECT_EQ(copy->nowHp, 20) << "the doll guards the role again";

    // Data without a type, and data with a type but the id 999, give null instead of a half-made
    // card.
    EXPECT_FALSE(BaseData::FromJson(engine::Json::parse(R"({"v": 3})")));
    EXPECT_FALSE(BaseData::FromJson(engine::Json::parse(R"({"id": 999, "_dt_": 1})")));
}

TEST_F(CardTest, MonstersWeighWhatHappensToThem) {
    // Immune to ranged hits; fire counts twice, and half of a fiery healing is none.
    struct Case {
        const char* what;
        ValChangeInfo change;
        ResultStatus status;
        int changed;
    };
    const Case cases[] = {
        {"near", {nullptr, -2}, ResultStatus::Normal, -2},
        {"ranged", {nullptr, -2, nullptr, {}, {}, ChangeWay::Distance}, ResultStatus::Immune, 0},
        {"ranged healing", {nullptr, 2, nullptr, {}, {}, ChangeWay::Distance}, ResultStatus::Normal, 2},
        {"fire", {nullptr, -2, nullptr, {}, NatureType::Fire}, ResultStatus::Normal, -4},
        {"fiery healing", {nullptr, 2, nullptr, {}, NatureType::Fire}, ResultStatus::Immune, 0},
        {"nothing", {nullptr, 0}, ResultStatus::Normal, 0},
    };
    for (const Case& c : cases) {
        // A new monster for each case keeps an earlier change from spoiling the next.
        const ValChangeResult result = CardFactory::CreateMonster(15)->ValChange(c.change);
        EXPECT_EQ(result.status, c.status) << c.what;
        EXPECT_EQ(result.changeVal, c.changed) << c.what;
    }
    const MonsterPtr monster = CardFactory::CreateMonster(15);
    monster->AddTag(TagIds::ZhongDu, 3);
    // This monster refuses the tag, although other monsters in these tests accept it.
    EXPECT_FALSE(monster->HasTag(TagIds::ZhongDu));
    // Destroying needs no source, and for this monster it is finished as soon as the call returns.
    EXPECT_TRUE(monster->Destroy(nullptr).IsFinished());
}

}  // namespace
}  // namespace duskvale
