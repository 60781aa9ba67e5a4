#include <gtest/gtest.h>

#include "game/data/stores/ChapterData.h"
#include "game/net/pvp/PvpManagement.h"
#include "tests/journeys/Arrive.h"

using duskvale::PvpManagement;

namespace {

// Of somebody who has been through the first chapter.
void EnterMatches(Game& game) {
    Arrive(game);
    duskvale::ChapterData::Instance->GetUserChapter(1)->unlockMode = duskvale::LevelDifficultyMode::Nightmare;
    game.Tap("对战");
    game.WaitFor("PvpWindow");
    game.WaitUntil(PvpManagement::IsConnected, "the connection");
    game.Wait(1.5);
}

void ChooseRole(Game& game) {
    game.Tap("btnRoleSelect");
    game.WaitFor("出战");
    game.Wait(1.5);
    game.Picture("match-role");
    game.Tap("出战");
    game.WaitFor("PvpWindow");
    game.Wait(1.5);
}

}  // namespace

TEST(MatchLobby, ChoosesSearchesAndCancels) {
    Game game;
    EnterMatches(game);
    game.Picture("match-lobby-new");
    game.Tap("开始匹配");
    game.WaitFor("请选择出战角色");
    ChooseRole(game);
    game.Picture("match-lobby");
    game.Tap("btnCardGroup");
    game.WaitFor("CardGroupWindow");
    game.Wait(1.5);
    game.Tap("btn");
    game.WaitFor("PvpWindow");
    game.Wait(1.5);
    game.Tap("开始匹配");
    game.Wait(2.5);
    EXPECT_NE(game.Read("matchingText").find("匹配中(3)"), std::string::npos);
    game.Picture("match-search");
    game.Tap("取消匹配");
    game.WaitUntilGone("matchingPanel");
    EXPECT_FALSE(PvpManagement::IsMatching());
    game.Wait(1.5);
    game.Tap("btnExplanation");
    game.WaitFor("SoulHelpPanel");
    game.Wait(1);
    game.Picture("match-rules");
    game.Tap("closeBtn");
    game.WaitUntilGone("SoulHelpPanel");
    game.Tap("btnRank");
    game.WaitFor("RankPanel");
    game.Wait(1.5);
    game.WaitFor("榜上还没有人，来做第一个吧");
    game.Picture("match-rank");
    game.Tap("closeBtn");
    game.WaitUntilGone("RankPanel");
    game.Tap("btnBack");
    game.WaitFor("lobby");
}
