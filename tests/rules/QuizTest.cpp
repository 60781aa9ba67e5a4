/*
 * Checks the quiz a card opens, from a single answer up to the whole list of questions. The
 * fixture sets up a board and a book card, and its Answer helper takes one quiz through
 * construction, answer and end, so the board tests only choose right or wrong and then look at
 * life, armor, monsters or hand. The combo is asked of the class and not of one quiz: it carries
 * over from quiz to quiz. The later tests leave the board out and hold the question list against
 * fixed totals and against the card and monster tables.
 */
#include <map>
#include <set>

#include "game/data/config/TagVo.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/RoleCrystalUtils.h"
#include "game/rules/run/Quiz.h"
#include "game/rules/run/RunStore.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/BoardFixture.h"

namespace duskvale {
namespace {

using testing::Contains;
using testing::SizeIs;

class QuizTest : public BoardTest {
  protected:
    void SetUp() override {
        Start();
        Empty({1, 1});
        book = Card("special.WenDaZhiShuCard", engine::Json::object(), CardType::Special);
    }
    // A quiz of which only the answer matters.
    void Answer(bool isRight) {
        // The 0 fixes the first question of the list, so a test can know its worth beforehand.
        // Comparing its answer with isRight gives what the player has to say: with isRight false,
        // a true statement gets false and a false one gets true, which is wrong both times.
        Quiz quiz(book, Me(), 0);
        EXPECT_EQ(quiz.Answer(quiz.question().answer == isRight), isRight);
        // End must be finished at once, with nothing left waiting, or the checks that follow a
        // call of Answer would come too early.
        EXPECT_TRUE(quiz.End().IsFinished());
        Redraw();
    }
    static std::vector<MonsterPtr> Masters() {
        return Run().GetMonsters([](const BaseMonster& each) { return each.Id() == MonsterIds::QuizMaster; });
    }

    NormalCardPtr book;
};

TEST_F(QuizTest, EveryFifthRightAnswerCallsTheMaster) {
    // The boss is there to be passed over: the master has to take the place of the weaker monster
    // at {3, 3}, and the boss must still live at the end.
    const MonsterPtr boss = Monster({0, 0}, "NormalMonster", {{"val", {5}}}, {.rank = MonsterType::Boss});
    const MonsterPtr victim = Monster({3, 3}, 5);
    for (int answer = 0; answer < 4; ++answer) Answer(true);
    EXPECT_EQ(Quiz::Combo(), 4);
    // No index is fixed here, and nullopt is the answer of one who said nothing in time. It
    // returns false like a wrong answer but keeps the combo at 4, so the next right answer is
    // still the fifth.
    Quiz late(book, Me());
    EXPECT_FALSE(late.Answer(std::nullopt));
    late.End();
    EXPECT_EQ(Quiz::Combo(), 4) << "who is too late loses nothing";
    EXPECT_THAT(Masters(), SizeIs(0));
    Answer(true);
    ASSERT_THAT(Masters(), SizeIs(1));
    EXPECT_EQ(Masters()[0]->Pos(), victim->Pos()) << "not in the boss's place";
    EXPECT_THAT(world.reports.Take(), Contains(AchieveIds::QuizMasterCalled));

    // He brings a bomb for five.
    Masters()[0]->Die({Me(), -9, Me()});
    ASSERT_THAT(Me()->handCards, SizeIs(1));
    EXPECT_EQ(Me()->handCards[0]->Id(), CardIds::LieZhiZhaYao);
    Answer(false);
    EXPECT_EQ(Quiz::Combo(), 0);
    EXPECT_FALSE(boss->isDead);
}

// A changed game may send one to its opponent, who would stand on another board.
TEST_F(QuizTest, ARecordThatMakesNoSenseLeavesTheQuestionUnanswered) {
    PlayerAction action = PlayerAction::Move(*Me(), MoveDir::Up);
    // An empty choice, one that stops after the first value, and two whose index lies below or far
    // above the list. Each has to be caught before it is used as an index.
    for (const Choice& nonsense : {Choice{}, Choice{0}, Choice{-1, 1}, Choice{1 << 20, 1}}) {
        action.choices = {nonsense};
        Run().actions.Begin(action, By::Record);
        Quiz::Replay(book, Me());
        // The nonsense is replaced in the record and not merely ignored: all four end as {0, 2},
        // an index that exists and a second value that is neither 0 nor 1, so it can't pass for
        // false or true.
        EXPECT_EQ(Run().actions.All().back().choices, (std::vector<Choice>{{0, 2}}));
    }
}

TEST_F(QuizTest, OnlyRightAnswersMayPay) {
    // Starting from 1 leaves room below the maximum, so that healing can show at all.
    Me()->nowHp = 1;
    // What one answer pays is left open, hence the many rounds and the loose bounds. Wrong answers
    // may not change life or armor even once in 200, and they cost nothing here either; that takes
    // the sage of the next test.
    for (int answer = 0; answer < 200; ++answer) Answer(false);
    EXPECT_EQ(Me()->nowHp, 1);
    EXPECT_EQ(Me()->armor, 0);
    for (int answer = 0; answer < 200; ++answer) Answer(true);
    EXPECT_GT(Me()->nowHp, 3);
    EXPECT_GT(Me()->armor, 3);
}

TEST_F(QuizTest, TheSageIsHurtByTheQuestionsWorth) {
    // A val of 9 outlasts any single question, because the highest worth in the list is 8.
    const MonsterPtr sage = Monster({3, 3}, "BeiTaZhiZhe", {{"val", {9}}}, {.rank = MonsterType::Boss});
    const int worth = QuestionManage::List[0].point;
    Answer(true);
    EXPECT_EQ(sage->GetFinalVal(), 9 - worth);
    // Read only after the right answer, which may have healed the player; taken earlier, the
    // difference would mix gain and loss.
    const int before = Me()->nowHp;
    Answer(false);
    EXPECT_EQ(Me()->nowHp, before - worth);
}

TEST(Questions, AreAllAskedBeforeOneComesAgain) {
    std::vector<std::size_t> first, second;
    for (std::size_t i = 0; i < QuestionManage::List.size(); ++i) first.push_back(QuestionManage::GetQuestion());
    for (std::size_t i = 0; i < QuestionManage::List.size(); ++i) second.push_back(QuestionManage::GetQuestion());
    // A set drops what comes twice, so it is as large as the list only if no index was repeated
    // within the round.
    EXPECT_THAT(std::set(first.begin(), first.end()), SizeIs(QuestionManage::List.size()));
    EXPECT_THAT(std::set(second.begin(), second.end()), SizeIs(QuestionManage::List.size()));
    // Two full rounds hold the same indices and can differ only in their order, so this asks for a
    // new shuffle.
    EXPECT_NE(first, second);
}

TEST(Questions, AreWorthWhatTheSagesFightCountsOn) {
    std::map<int, int> points;
    std::set<std::string> texts;
    int rights = 0;
    for (const Question& question : QuestionManage::List) {
        ++points[question.point];
        rights += question.answer;
        texts.insert(question.content);
    }
    // Worth on the left, number of questions on the right: 5 + 17 + 30 + 11 + 11 + 8 + 1 = 83, the
    // number of different texts expected below. Whoever adds, drops or reweighs a question has to
    // change these totals too.
    EXPECT_EQ(points, (std::map<int, int>{{1, 5}, {2, 17}, {3, 30}, {4, 11}, {5, 11}, {6, 8}, {8, 1}}));
    EXPECT_EQ(rights, 36);
    EXPECT_THAT(texts, SizeIs(83));
}

// ---- What they say is so -------------------------------------------------------------------------------------------

const CardVo& CardOf(int id) {
    return CardTables::GetCard(id);
}
// The id must be in the table, since the result is dereferenced without a check.
const MonsterVo& MonsterOf(int id) {
    return *CardTables::GetMonster(id);
}
bool HasTag(const std::vector<InitTagVo>& tags, const std::string& id) {
    return std::any_of(tags.begin(), tags.end(), [&id](const InitTagVo& tag) { return tag.tagId == id; });
}
// The first monster found in the group decides and the rest are not looked at, because the
// immunity is read from the group's data. A group without monsters resists nothing.
bool Resists(int group, const std::string& tag) {
    for (const auto& [id, monster] : CardTables::AllMonsters()) {
        if (monster.groupId != group) continue;
        const auto& immune = monster.monsterGroup->immuneTags;
        return std::find(immune.begin(), immune.end(), tag) != immune.end();
    }
    return false;
}
double Hurt(int monster, NatureType nature) {
    return MonsterOf(monster).monsterGroup->GetHurtFactor(nature);
}

TEST(Questions, AgreeWithTheTablesAtEveryLevel) {
    const RunWorld world;
    // These two are values of invalidAttackType; the names in the next line are monster ids. As
    // constexpr they can be used in the lambdas below without being captured.
    constexpr int weapons = 1, magic = 2;
    constexpr int kettle = 10, ironBeetle = 9, gargoyle = 22, fireSpirit = 41, blueSprite = 44;
    using Fact = std::function<bool(int level)>;
    // Each fact works out from the tables whether its statement holds at a level; it may well come
    // out false. The key must match the question's content character for character, so rewording a
    // question means changing it here as well.
    const std::map<std::string, Fact> facts = {
        {"绿软泥死亡后只能分裂1次", [](int lv) { return MonsterOf(8).GetIntAttr(lv, "divide") == 1; }},
        {"魔法水壶免疫魔法伤害", [](int) { return MonsterOf(kettle).invalidAttackType == magic; }},
        {"藏宝图拥有5个等级", [](int) { return CardOf(CardIds::CangBaoTu).maxLv == 5; }},
        {"兽皮能同时增加护甲和恢复生命值",
         [](int lv) { return CardOf(36).GetDoubleAttr("hpPro", lv) >= 1 && CardOf(36).GetIntAttr("armor", lv) > 0; }},
        {"香蕉可以烤熟", [](int) { return CardOf(24).GetTypeCfg<FoodCardVo>().canBbq != 0; }},
        {"胡萝卜烤熟以后还能清除负面效果",
         [](int lv) {
             return CardOf(17).GetTypeCfg<FoodCardVo>().canBbq != 0 && CardOf(17).GetIntAttr("purifyCount", lv) > 0;
         }},
        {"在卡片商店用金币买牌，每张20枚", [](int) { return RunStore::price == 20; }},
        {"草药能解毒", [](int lv) { return HasTag(CardOf(19).GetTagsAttr("purifyTags", lv), TagIds::ZhongDu); }},
        {"葡萄能清除诅咒", [](int lv) { return CardOf(18).GetIntAttr("purifyCount", lv) > 0; }},
        {"集齐4块水晶才会生效", [](int) { return RoleCard::MaxCrystals == 4; }},
        {"虫卵会长成毒蛛", [](int lv) { return MonsterOf(7).GetIntAttr(lv, "growId") == 4; }},
        {"披羊皮的狼死后，会出现一只野狼", [](int lv) { return MonsterOf(16).GetIntAttr(lv, "growId") == 3; }},
        {"金币宝箱里的金币比大堆金币少",
         [](int lv) { return CardOf(29).GetIntAttr("val", lv) < CardOf(28).GetIntAttr("val", lv); }},
        {"石质胸甲的护甲比同级的护臂少",
         [](int lv) { return CardOf(3).GetIntAttr("val", lv) < CardOf(1).GetIntAttr("val", lv); }},
        {"火焰生物受到的冰系伤害翻倍", [](int) { return Hurt(fireSpirit, NatureType::Ice) == 2; }},
        {"蓝焰生物最怕冰", [](int) { return Hurt(blueSprite, NatureType::Ice) > Hurt(blueSprite, NatureType::Fire); }},
        {"火焰生物不会燃烧", [](int) { return Resists(3, TagIds::RanShao); }},
        {"黑暗生物不会中毒", [](int) { return Resists(6, TagIds::ZhongDu); }},
        {"铁甲虫免疫武器伤害", [](int) { return MonsterOf(ironBeetle).invalidAttackType == weapons; }},
        {"石像鬼免疫武器伤害", [](int) { return MonsterOf(gargoyle).invalidAttackType == weapons; }},
        {"绷带能止血", [](int lv) { return HasTag(CardOf(37).GetTagsAttr("tags", lv), TagIds::LiuXue); }},
        {"有护甲时，吃野蜂蜜恢复得更多", [](int lv) { return CardOf(20).GetIntAttr("extraHp", lv) > 0; }},
        {"恶魔之血对使用者没有伤害", [](int lv) { return CardOf(57).GetDoubleAttr("userHurtRate", lv) <= 0; }},
        {"鼠祭司死后，林鼠会变弱", [](int lv) { return MonsterOf(20).GetIntAttr(lv, "changeVal") < 0; }},
        {"骷髅弓手每回合都会射箭", [](int lv) { return MonsterOf(5).GetIntAttr(lv, "attackCd") <= 1; }},
        {"哥布林可能瞬移到你附近", [](int lv) { return MonsterOf(12).GetDoubleAttr(lv, "movePro") > 0; }},
        {"魅妖花死时一定会让你眩晕", [](int lv) { return MonsterOf(17).GetDoubleAttr(lv, "pro") >= 1; }},
        {"红黄红水晶能换来武器和食物",
         [](int) { return RoleCrystalUtils::AllFormula.Get("010")->Remark == "获得1张武器并获得1张食物"; }},
        {"3块蓝水晶能恢复10点生命", [](int) { return RoleCrystalUtils::AllFormula.Get("222")->HpVal == 10; }},
        {"3块黄水晶会换来一本魔法书",
         [](int) { return RoleCrystalUtils::AllFormula.Get("111")->CardIds == std::vector<int>{62}; }},
        {"收集水晶的先后顺序不影响配方", [](int) { return RoleCrystalUtils::AllFormula.Get("001") != nullptr; }},
        {"有效的水晶配方一共有12种", [](int) { return RoleCrystalUtils::AllFormula.size() == 12; }},
        {"袋中小鬼会偷金币", [](int lv) { return MonsterOf(54).GetIntAttr(lv, "stealNum") > 0; }},
        {"贝塔法师每2回合放一次火球", [](int lv) { return MonsterOf(61).GetIntAttr(lv, "turn") == 2; }},
        {"紫软泥死后只能分裂1次", [](int lv) { return MonsterOf(26).GetIntAttr(lv, "divide") == 1; }},
        {"劣质炸药最多只能炸到1个敌人", [](int lv) { return CardOf(47).GetIntAttr("count", lv) == 1; }},
        {"诅咒女巫每回合都会摧毁你的手牌", [](int lv) { return MonsterOf(30).GetIntAttr(lv, "cardCd") == 1; }},
        {"成功的水晶配方会伤害诅咒女巫", [](int lv) { return MonsterOf(30).GetIntAttr(lv, "crystalHurt") > 0; }},
        {"场上的吉香猪越多，野猪人伤害越高", [](int lv) { return MonsterOf(25).GetIntAttr(lv, "addHurt") > 0; }},
    };
    std::size_t found = 0;
    for (const Question& question : QuestionManage::List) {
        const auto fact = facts.find(question.content);
        // Questions without a fact are passed over: not everything in the list can be read from a
        // table.
        if (fact == facts.end()) continue;
        ++found;
        // The answer has to fit at all five levels. A statement marked false must therefore be
        // false at each of them, not just at one.
        for (int level = 1; level <= 5; ++level)
            EXPECT_EQ(fact->second(level), question.answer) << question.content << " at level " << level;
    }
    // Catches a fact whose text no longer matches any question; it would otherwise go unchecked
    // without a sign.
    EXPECT_EQ(found, facts.size());
    // The explanation of the silver fork.
    for (int level = 1; level <= 5; ++level) EXPECT_GT(CardOf(CardIds::YinCha).GetIntAttr("addVal", level), 0);
}

}  // namespace
}  // namespace duskvale
