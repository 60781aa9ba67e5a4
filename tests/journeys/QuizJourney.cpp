#include <gtest/gtest.h>

#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/run/Quiz.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

constexpr int sageId = 51;

// Leads the role onto a book that lies beside it.
void OpenBook(Game& game, RunPlayer& player) {
    ASSERT_TRUE(player.WaitForTurn());
    RoleCard::Me->nowHp = RoleCard::Me->MaxHp();
    BaseMapData& run = RunPlayer::Run();
    for (MoveDir dir : {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left}) {
        const CardPtr beside = run.CheckMove(*RoleCard::Me, dir);
        if (!beside || beside->IsBoss()) continue;
        run.ReplaceCard(beside, CardFactory::CreateCard(CardIds::WenDaZhiShu));
        Board().Refresh(0, true);
        game.Wait(0.5);
        player.Drag(dir);
        game.WaitFor("buttonCorrect");
        game.Wait(0.5);
        return;
    }
    FAIL() << "there is no room for a book";
}

}  // namespace

TEST(Quiz, IsAnsweredRightWrongAndTooLate) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2);
    OpenBook(game, player);
    game.Picture("quiz");
    const auto answer = [&](bool isRight, const char* picture) {
        const std::string text = game.Read("textQuestion");
        for (const Question& question : QuestionManage::List)
            if (text == question.content) game.Tap(question.answer == isRight ? "buttonCorrect" : "buttonWrong");
        game.Wait(0.6);
        game.Picture(picture);
        game.Tap("closeButton");
        game.WaitUntilGone("textQuestion");
    };
    answer(true, "quiz-right");
    OpenBook(game, player);
    answer(true, "quiz-combo");
    EXPECT_EQ(Quiz::Combo(), 2);

    OpenBook(game, player);
    game.WaitFor("imageTimeout", 9);
    game.Wait(0.6);
    game.Picture("quiz-late");
    game.WaitUntilGone("textQuestion");
    EXPECT_EQ(Quiz::Combo(), 2);

    for (int right = 2; right < 5; ++right) {
        OpenBook(game, player);
        player.AnswerQuiz(true);
    }
    game.Wait(0.7);
    game.Picture("quiz-master");
    EXPECT_EQ(RunPlayer::Run()
                  .GetMonsters([](const BaseMonster& each) { return each.Id() == MonsterIds::QuizMaster; })
                  .size(),
              1u);

    OpenBook(game, player);
    answer(false, "quiz-wrong");
    EXPECT_EQ(Quiz::Combo(), 0);
    EXPECT_TRUE(player.WaitForTurn());
}

TEST(Quiz, IsADuelWithTheSage) {
    Game game;
    Arrive(game);
    RunPlayer player(game);
    player.StartAgain(5, 2);
    ASSERT_TRUE(player.WaitForTurn());
    const MonsterPtr sage = CardFactory::CreateMonster(sageId);
    RunPlayer::Run().ReplaceCard(RunPlayer::Run().GetMonsters().front(), sage);
    OpenBook(game, player);
    const int before = sage->GetFinalVal();
    player.AnswerQuiz(true);
    game.Wait(0.6);
    game.Picture("quiz-sage");
    EXPECT_TRUE(player.WaitForTurn());
    EXPECT_LT(sage->GetFinalVal(), before);
}
