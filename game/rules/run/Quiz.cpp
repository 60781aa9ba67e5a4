#include "game/rules/run/Quiz.h"

#include <string>
#include <utility>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {
namespace {

// How the log notes an answer.
enum Noted { False = 0, True = 1, TooLate = 2 };

}  // namespace

int Quiz::TimeLimit() {
    return Run().levelDifficultyMode == LevelDifficultyMode::Nightmare ? 300 : 480;
}

int Quiz::Combo() {
    return Run().questionCombo;
}

Quiz::Quiz(NormalCardPtr card, CardPtr user, std::size_t asked)
    : card(std::move(card)), user(std::move(user)), asked(asked) {}

bool Quiz::Answer(std::optional<bool> answer) {
    isCorrect = answer == question().answer;
    if (answer) Run().SetQuestionCombo(isCorrect);
    Run().Seal(BaseMapData::Undo::Answer);
    Run().actions.Note({static_cast<int>(asked), answer ? static_cast<int>(*answer) : TooLate});
    return isCorrect;
}

CountDown Quiz::Replay(const NormalCardPtr& card, const CardPtr& user) {
    Choice record = Run().actions.Answer(2).value_or(Choice());
    // Without a record nobody reads the question, so that it must not depend on luck. A changed game may send one that
    // makes no sense.
    const bool isComplete = record.size() == 2 && static_cast<std::size_t>(record[0]) < QuestionManage::List.size();
    if (!isComplete) record = {0, TooLate};
    Quiz quiz(card, user, static_cast<std::size_t>(record[0]));
    const int answer = record[1];
    quiz.Answer(answer == TooLate ? std::nullopt : std::optional(answer == True));
    return quiz.End();
}

CountDown Quiz::End() const {
    const CountDown reward = isCorrect ? Reward() : CountDown();
    const CountDown master = isCorrect ? CallMaster() : CountDown();
    AnswerData data{question(), isCorrect, user};
    EM::Send(data);
    std::vector<CountDown> all = *data.reactions;
    all.insert(all.end(), {reward, master});
    return CountDown::Start(all);
}

CountDown Quiz::Reward() const {
    const RolePtr role = AsRole(user);
    if (!role) return {};
    constexpr int chances = 20;
    const int luck = Run().Random.Next(chances);
    if (luck == 2) {
        const int armor = 1 + Run().Random.Next(2);
        role->AddArmor(armor, ArmorChangeSource::Question);
        RunScreen::Now().ShowTip("增加" + std::to_string(armor) + "点护甲");
    }
    if (luck != 1) return {};
    const int hp = 1 + Run().Random.Next(3);
    RunScreen::Now().ShowTip("恢复" + std::to_string(hp) + "点生命");
    return ChangeValue(role, {card, hp, role, ChangeType::Physical, NatureType::None, ChangeWay::Near}).cd;
}

// Every few right answers in a row, the quiz master takes the place of a card.
CountDown Quiz::CallMaster() const {
    constexpr int many = 5;
    if (Combo() <= 0 || Combo() % many != 0) return {};
    const std::vector<CardPtr> cards = LivingCards([](const BaseData& each) {
        return !each.IsMonster() || static_cast<const BaseMonster&>(each).MonsterType == duskvale::MonsterType::Normal;
    });
    const CardPtr drawn = RandomTools::RandomOne(cards, &Run().Random);
    if (!drawn) return {};
    const ViewPtr view = Board().GetCardView(drawn);
    const MonsterPtr master = CardFactory::CreateMonster(MonsterIds::QuizMaster, 1, {Combo()});
    if (!Run().ReplaceCard(drawn, master)) return {};
    if (user == RoleCard::Me) Finds::Now().Achievement(AchieveIds::QuizMasterCalled);
    Show().CardTalk(view, "很不错，你已经成功召唤我，快过来看我给你带了什么");
    Show().PlaySound("magic3");
    Show().PlayParticle("particleLightExplosion", view);
    return Board().DoReplaceEffect(view, master, {0, 0, 1, 1});
}

}  // namespace duskvale
