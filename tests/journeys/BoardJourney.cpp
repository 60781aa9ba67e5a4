/*
 * Plays runs on the real board by touch and checks that the game answers, stays cheap to draw and
 * fits different screens. RunPlayer starts a run, makes the moves and waits until the player may
 * move again. The tests compare the state of the rules before and after a move, or take pictures
 * for the eye.
 */
#include <gtest/gtest.h>

#include "engine/draw/Renderer.h"
#include "game/rules/border/Board.h"
#include "game/rules/modes/LevelMapData.h"
#include "tests/journeys/RunPlayer.h"
#include "tests/rules/StateText.h"

using namespace duskvale;

TEST(Board, AnswersTheFinger) {
    Game game;
    Arrive(game);
    RunPlayer player(game, 5);
    player.StartAgain(5);
    while (player.Run().mapLevel < 3) {
        // A card on its way to the hand would catch the finger.
        game.Wait(0.5);
        const std::string before = StateText();
        // An assertion and not an expectation: without a possible move the level would not rise
        // and the loop would not end.
        ASSERT_TRUE(player.Turn());
        ASSERT_TRUE(player.WaitForTurn());
        EXPECT_NE(StateText(), before);
        // One more frame, so that the count below belongs to the board at rest.
        game.engine().Frame(1 / 60.0);
        EXPECT_LE(game.engine().renderer()->lastFrame.drawCalls, 45);
    }
}

TEST(Board, FitsEveryScreenAndLetsCardsBeChosen) {
    const struct {
        const char* name;
        int width, height;
    } screens[] = {{"4to3", 750, 1000}, {"21to9", 1080, 2520}};
    for (const auto& screen : screens) {
        Game game(screen.width, screen.height);
        Arrive(game);
        RunPlayer player(game);
        player.StartAgain(7, 3);
        const std::vector<CardPtr> cards = BaseMapData::Instance->GetRowCards(2);
        // Asks for two cards of the row and returns at once; the choice finishes later, when the
        // taps below have been handled.
        const Pick pick = Board().GetTargets(RoleCard::Me, cards, 2, 0);
        game.TapAt(RunPlayer::PlaceOf({2, 1}));
        game.Wait(0.5);
        // Taken between the two taps, while one card is chosen and the other is not.
        game.Picture(std::string("board-choose-") + screen.name);
        game.TapAt(RunPlayer::PlaceOf({2, 2}));
        game.WaitUntil([&] { return pick.cd.IsFinished(); }, "both are chosen");
        EXPECT_EQ(pick.views->size(), 2u);
        EXPECT_TRUE(player.WaitForTurn());
    }
}

// The bosses at the end of the later chapters have skills and pictures that no other run shows.
TEST(Board, ShowsTheLastBossOfEachChapter) {
    for (int chapter = 2; chapter <= 5; ++chapter) {
        Game game;
        Arrive(game);
        RunPlayer player(game);
        player.StartAgain(1, 6, 60, chapter);
        LevelMapData& run = *LevelMapData::Instance();
        // Jumps from level to level instead of playing them, with a picture of each, until the
        // boss is reached.
        while (!run.bossMode) {
            ASSERT_TRUE(player.WaitForTurn());
            game.Picture("board-level-" + std::to_string(chapter) + "-" + std::to_string(run.mapLevel));
            run.JumpLevel(1);
            game.Wait(2);
        }
        ASSERT_TRUE(player.WaitForTurn());
        game.Wait(1);
        game.Picture("board-boss-" + std::to_string(chapter));
        // Up to eight turns, fewer if no move is left.
        for (int turn = 0; turn < 8 && player.Turn(); ++turn) continue;
    }
}
