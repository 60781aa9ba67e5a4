#include "game/rules/cards/RoleEvents.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/BoardTags.h"
#include "game/rules/tags/MindTags.h"
#include "tests/rules/Run.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::Pair;

class TagTest : public RulesTest {
  protected:
    // What the card has left after each of its next turns.
    static std::vector<int> Turns(const CardPtr& card, int count) {
        std::vector<int> values;
        for (int i = 0; i < count; ++i) {
            card->DoTag();
            values.push_back(card->GetFinalVal());
        }
        return values;
    }
    static void EndAction() { EM::Send(OperatorData{}); }
    static std::string Text(const ColorTexts& pieces) {
        std::string text;
        for (const ColorText& piece : pieces) text += piece.Val;
        return text;
    }
};

TEST_F(TagTest, StacksHurtTogetherAndEndAlone) {
    const MonsterPtr monster = AddMonster({0, 0}, 1, 20);
    monster->AddTag(TagIds::LiuXue, 2, true, {3});
    monster->AddTag(TagIds::LiuXue, 4, true, {1});
    EXPECT_EQ(monster->tags.size(), 1u);
    EXPECT_EQ(monster->GetTag(TagIds::LiuXue)->GetName(), "(2)");
    EXPECT_THAT(Turns(monster, 5), ElementsAre(16, 12, 11, 10, 10));
    EXPECT_TRUE(monster->tags.empty());
}

TEST_F(TagTest, StacksArePurifiedOneByOneOrAllAtOnce) {
    const MonsterPtr monster = AddMonster({0, 0});
    for (int val : {2, 5, 7}) monster->AddTag(TagIds::HuiFu, 3, true, {val});
    const TagPtr tag = monster->GetTag(TagIds::HuiFu);
    tag->Purify(false);
    EXPECT_EQ(tag->GetVal(), 12);
    tag->Purify(true);
    EXPECT_TRUE(monster->tags.empty());
}

TEST_F(TagTest, ASumOfNothingCountsDownExceptForBleeding) {
    const std::pair<std::string, bool> cases[] = {
        {TagIds::LiuXue, true}, {TagIds::ZhongDu, false}, {TagIds::RanShao, false}, {TagIds::DongShang, false}};
    for (const auto& [id, stays] : cases) {
        const MonsterPtr monster = CardFactory::CreateMonster(1);
        monster->AddTag(id, 1, true, {0});
        monster->DoTag();
        EXPECT_EQ(monster->HasTag(id), stays) << id;
        EXPECT_EQ(monster->GetFinalVal(), 10);
    }
}

TEST_F(TagTest, FireAndIceDriveEachOtherOut) {
    struct Case {
        const char* what;
        int monster;
        std::vector<std::string> given, left;
    };
    const Case cases[] = {
        {"fire after ice", 1, {"DongShang", "RanShao"}, {"RanShao"}},
        {"ice after fire", 1, {"RanShao", "DongShang"}, {"DongShang"}},
        {"a creature of fire", 13, {"RanShao"}, {}},
        {"a frozen creature of fire", 13, {"DongShang", "RanShao"}, {"DongShang"}},
        {"a creature of ice", 14, {"DongShang"}, {}},
        {"a burning creature of ice", 14, {"RanShao", "DongShang"}, {"DongShang"}},
    };
    for (const Case& c : cases) {
        const MonsterPtr monster = CardFactory::CreateMonster(c.monster);
        for (const std::string& id : c.given) monster->AddTag(id, 3);
        std::vector<std::string> left;
        for (const TagPtr& tag : monster->tags) left.push_back(tag->TagId());
        EXPECT_EQ(left, c.left) << c.what;
    }
}

TEST_F(TagTest, ABurningRoleDrawsForItsWords) {
    const RolePtr role = AddRole({0, 0});
    int draws = Draws();
    role->AddTag(TagIds::RanShao, 3);
    EXPECT_THAT(Draws() - draws, testing::AnyOf(1, 2));
    draws = Draws();
    AddMonster({0, 1})->AddTag(TagIds::RanShao, 3);
    EXPECT_EQ(Draws(), draws);
}

TEST_F(TagTest, TheDyingAfflictTheirKillers) {
    struct Case {
        const char* what;
        std::string affix;
        ChangeWay way;
        bool isStunned;
        std::string tag;
        int turns;
    };
    const Case cases[] = {
        {"bleeding, stepped on", "Bleeding", ChangeWay::Move, false, TagIds::LiuXue, 5},
        {"bleeding, struck", "Bleeding", ChangeWay::Near, false, "", 0},
        {"bleeding, stunned", "Bleeding", ChangeWay::Move, true, "", 0},
        {"burning, struck", "Burn", ChangeWay::Near, false, TagIds::RanShao, 5},
        {"burning, stunned", "Burn", ChangeWay::Move, true, TagIds::RanShao, 5},
        {"cursed, from afar", "Curse", ChangeWay::Space, false, TagIds::ZuZhou, 5},
    };
    for (const Case& c : cases) {
        const RolePtr role = CardFactory::CreateRole(1);
        const MonsterPtr monster = CardFactory::CreateMonster(1);
        monster->val = 7;
        monster->AddTag(c.affix, 1);
        if (c.isStunned) monster->AddTag(TagIds::XuanYun, 3);
        monster->Die(Hit(role, 7, ChangeType::Physical, c.way));
        ASSERT_EQ(role->tags.size(), c.tag.empty() ? 0u : 1u) << c.what;
        if (c.tag.empty()) continue;
        EXPECT_EQ(role->GetTag(c.tag)->GetTurnCount(), c.turns) << c.what;
        EXPECT_EQ(role->GetTag(c.tag)->GetVal(), c.tag == TagIds::ZuZhou ? 0 : 1) << "a fifth of 7";
    }
    const MonsterPtr monster = CardFactory::CreateMonster(1);
    monster->AddTag("Curse", 1);
    monster->Die(Hit(CardFactory::CreateMonster(1), 1));
    monster->Die(Hit(nullptr, 1));
}

TEST_F(TagTest, ACurseStrikesWhenItEnds) {
    const RolePtr role = AddRole({0, 0}, 40);
    role->armor = 10;
    role->AddTag(TagIds::ZuZhou, 3, true, {5});
    EXPECT_THAT(Turns(role, 4), ElementsAre(40, 40, 38, 38));
    role->AddTag(TagIds::ZuZhou, 3, true, {5});
    role->AddTag(TagIds::ZuZhou, 2, true, {10});
    EXPECT_EQ(role->nowHp, 36) << "the first one strikes when the second comes";
    EXPECT_THAT(Turns(role, 2), ElementsAre(36, 32));
    role->AddTag(TagIds::ZuZhou, 1, true, {50});
    role->GetTag(TagIds::ZuZhou)->Purify(true);
    EXPECT_EQ(role->nowHp, 32);
}

TEST_F(TagTest, CorrosionBringsMadness) {
    EXPECT_NEAR(CorrodeTag::RateOfLevel(1), 0.1257, 1e-4);
    EXPECT_FLOAT_EQ(CorrodeTag::RateOfLevel(5), 0.5f);

    const RolePtr role = AddRole({0, 0});
    role->AddTag(TagIds::QinShi, -1);
    const auto corrosion = role->GetTag<CorrodeTag>(TagIds::QinShi);
    EXPECT_EQ(corrosion->GetLevel(), 1);
    EXPECT_THAT(Text(corrosion->GetRemark_ZH_CN()), testing::HasSubstr("12%"));
    corrosion->AddLevel(999999);
    const int level = corrosion->GetLevel();
    role->AddTag(TagIds::QinShi, -1);
    EXPECT_TRUE(role->HasTag(TagIds::DianKuang));
    EXPECT_EQ(corrosion->GetLevel(), level - level / 2);
    EXPECT_EQ(AutoModeHandler::NowHandler(), &CrazyAutoMode::Instance);
    const int draws = Draws();
    role->AddTag(TagIds::QinShi, -1);
    EXPECT_EQ(Draws(), draws) << "nobody goes mad twice";

    Turns(role, 5);
    EXPECT_FALSE(role->HasTag(TagIds::DianKuang));
    EXPECT_EQ(AutoModeHandler::NowHandler(), nullptr);
}

TEST_F(TagTest, MadnessInAMatchCostsHpOnce) {
    BaseMapData::Instance = run = std::make_shared<PvpMapData>();
    const RolePtr role = AddRole({0, 0}, 25);
    role->armor = 10;
    role->AddTag(TagIds::DianKuang, 5);
    EXPECT_EQ(role->nowHp, 17);
    EXPECT_FALSE(role->HasTag(TagIds::DianKuang));
}

TEST_F(TagTest, ADarkShieldHurtsNeighbouringEnemies) {
    const MonsterPtr carrier = AddMonster({1, 1}, 13), friendly = AddMonster({0, 1}, 13),
                     other = AddMonster({1, 0}, 14), far = AddMonster({2, 2}, 14);
    const RolePtr role = AddRole({1, 2});
    carrier->AddTag("FaDun", 3, true, {4});
    carrier->DoTag();
    EXPECT_EQ(friendly->GetFinalVal(), 10);
    EXPECT_EQ(other->GetFinalVal(), 6);
    EXPECT_EQ(far->GetFinalVal(), 10);
    EXPECT_EQ(role->nowHp, 16);
}

TEST_F(TagTest, AReflectedArrowKillsOnlyAfterItHasPierced) {
    const RolePtr role = AddRole({0, 0});
    const MonsterPtr archer = AddMonster({0, 3});
    role->AddTag(TagIds::FanShe, 3);
    role->armor = 5;
    archer->AddTag(TagIds::ChuanTou, -1);
    archer->ValChange(Hit(nullptr, 9));
    const int before = role->nowHp;
    role->ValChange(Hit(archer, 3, ChangeType::Physical, ChangeWay::Distance));
    EXPECT_TRUE(archer->isDead);
    EXPECT_EQ(role->armor, 5);
    EXPECT_EQ(role->nowHp, before - 2);
}

TEST_F(TagTest, ARallyLastsAsLongAsItStands) {
    const MonsterPtr leader = AddMonster({1, 1}), left = AddMonster({1, 0}), far = AddMonster({3, 3});
    leader->AddTag(TagIds::GuWu, 2);
    auto values = [&] { return std::pair(left->GetFinalVal(), far->GetFinalVal()); };
    EndAction();
    EXPECT_THAT(values(), Pair(12, 10));
    run->ExchangeCard(left, far);
    EndAction();
    EXPECT_THAT(values(), Pair(10, 12));
    leader->DoTag();
    leader->DoTag();
    EXPECT_FALSE(leader->HasTag(TagIds::GuWu));
    EXPECT_THAT(values(), Pair(10, 10)) << "it ran out";
    leader->AddTag(TagIds::GuWu, 2);
    EndAction();
    leader->Die(Hit(nullptr, 0));
    EXPECT_THAT(values(), Pair(10, 10)) << "its leader died";
}

TEST_F(TagTest, ARallyTakesBackWhatItGave) {
    const MonsterPtr leader = AddMonster({1, 1});
    // One takes fire doubly and no distant blow, the other is immune to everything.
    const MonsterPtr odd = AddMonster({1, 0}, 15), immune = AddMonster({0, 1}, 16), wounded = AddMonster({2, 1});
    leader->AddTag(TagIds::GuWu, 1);
    EndAction();
    wounded->ValChange(Hit(nullptr, 11));
    for (int action = 0; action < 3; ++action) EndAction();
    EXPECT_EQ(odd->GetFinalVal(), 12);
    EXPECT_EQ(immune->GetFinalVal(), 12);
    EXPECT_EQ(wounded->GetFinalVal(), 1) << "the boost keeps it alive";
    leader->DoTag();
    EXPECT_EQ(odd->GetFinalVal(), 10);
    EXPECT_EQ(immune->GetFinalVal(), 10);
    EXPECT_TRUE(wounded->isDead);
}

TEST_F(TagTest, ATimeCapsuleBringsTheRoleBack) {
    const RolePtr role = AddRole({0, 0});
    role->AddTag(TagIds::JianShang, 9, true, {5});
    role->AddTag("RenShuJi", 9, true, {0});
    role->AddTag(TagIds::ShiJianJiaoNang, 2);
    role->nowHp = 3;
    role->AddTag(TagIds::LiuXue, 9, true, {1});
    role->RemoveTag(TagIds::JianShang);
    role->DoTag();
    EXPECT_TRUE(role->HasTag(TagIds::LiuXue));
    const auto healed = Watch<RoleHpChangeData>();
    role->DoTag();
    EXPECT_EQ(role->nowHp, 20);
    EXPECT_FALSE(healed->empty()) << "its bar must follow";
    EXPECT_FALSE(role->HasTag(TagIds::LiuXue));
    EXPECT_FALSE(role->HasTag(TagIds::ShiJianJiaoNang));
    role->ValChange(Hit(nullptr, 6));
    EXPECT_EQ(role->nowHp, 19) << "its shield guards again";
    const int cards = static_cast<int>(role->handCards.size());
    for (int i = 0; i < 5; ++i) role->DoTag();
    EXPECT_EQ(static_cast<int>(role->handCards.size()), cards) << "a chance of 0 is still 0";
}

TEST_F(TagTest, BoomerangsFlyForEachCardInTheHand) {
    const RolePtr role = AddRole({0, 0});
    const MonsterPtr one = AddMonster({1, 0}), two = AddMonster({1, 1});
    role->AddTag("RenShuPo", 3);
    role->DoTag();
    EXPECT_EQ(one->GetFinalVal() + two->GetFinalVal(), 20) << "an empty hand";
    for (int i = 0; i < 3; ++i) role->handCards.push_back(CardFactory::CreateCard(1));
    role->DoTag();
    EXPECT_EQ(one->GetFinalVal(), 9);
    EXPECT_EQ(two->GetFinalVal(), 9);
    EXPECT_EQ(role->GetTag("RenShuPo")->turnCount, 1);
}

TEST_F(TagTest, ANewDartIsDrawnForEachTurn) {
    const RolePtr role = AddRole({0, 0});
    role->AddTag("RenShuJi", 3, true, {150});
    const int draws = Draws();
    role->DoTag();
    EXPECT_EQ(Draws(), draws + 1);
    ASSERT_EQ(role->handCards.size(), 1u);
    EXPECT_EQ(role->handCards[0]->Id(), 48);
}

TEST_F(TagTest, TagsAreWrittenInOneForm) {
    const RolePtr role = AddRole({0, 0});
    auto written = [&](const std::string& id, const std::vector<int>& params) {
        role->AddTag(id, 3, true, params);
        const std::string text = engine::ToJson(*role->GetTag(id)).dump();
        role->tags.Clear();
        return text;
    };
    EXPECT_EQ(written(TagIds::XuanYun, {}), R"({"tId":"XuanYun","_i":0,"tr":3})");
    EXPECT_EQ(written(TagIds::BiHu, {7}), R"({"l":7,"m":7,"tId":"BiHu","_i":0,"tr":3})");
    EXPECT_EQ(written(TagIds::FanShe, {30}), R"({"tId":"FanShe","_i":0,"tr":3,"tp":[30]})");
    EXPECT_EQ(written("Bleeding", {10, 2}), R"({"tId":"Bleeding","_i":0,"v":10,"dotT":2,"tr":3})");
    EXPECT_THAT(written(TagIds::LiuXue, {4}),
                testing::MatchesRegex(R"re(.*"a":\[\{"t":3,"v":4,"i":[0-9]+\}\],"tr":3\})re"));
    EXPECT_THAT(written(TagIds::ShiJianJiaoNang, {}), testing::HasSubstr(R"("bd":{"mh":20,"nh":20,"a":0,"t":"[]"})"));

    for (const char* nothing : {"{}", "null", "3", R"({"tr": 1})", R"({"tId": "NoSuchTag"})"}) {
        EXPECT_FALSE(BaseTag::FromJson(engine::Json::parse(nothing))) << nothing;
    }
    EXPECT_EQ(BaseTag::FromJson(engine::Json::parse(R"({"tId": "XuanYun"})"))->turnCount, -1);
}

}  // namespace
}  // namespace duskvale
