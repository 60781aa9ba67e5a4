#include <gtest/gtest.h>

#include <fstream>

#include "game/framework/window/UIM.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "tests/journeys/ChangedRules.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;
using engine::Json;

namespace {

std::string Key(const Json& row) {
    return std::to_string(row["id"].get<int>());
}

// Whoever is new lacks the last node of all, and nothing else.
void BeginBeforeTheSummit(Json& rules) {
    constexpr int lastChapter = 5, lastNode = 6;
    const Json tables = Json::parse(std::ifstream(Game::serverTables));
    Json& player = rules["newPlayer"];
    for (const Json& goods : tables["goods"]) player["goods"][Key(goods)] = 99999;
    for (const Json& card : tables["card"]) player["cards"][Key(card)] = card["maxLv"];
    for (const Json& role : tables["role"])
        player["roles"][Key(role)] = {
            {"roleId", role["id"]}, {"lv", role["maxHp"].size()}, {"exp", 0}, {"ss", role["fuWenSlotCount"].back()}};
    for (const Json& rune : tables["fuwen"])
        player["runes"][Key(rune)] = {{"id", rune["id"]},          {"roleId", 0},  {"index", -1},
                                      {"type", rune["id"]},        {"quality", 4}, {"star", 4},
                                      {"property", Json::object()}};
    player["user"]["mallLv"] = 8;
    player["user"]["mallExp"] = 9000;  // more than any level needs
    for (int chapter = 1; chapter <= lastChapter; ++chapter) {
        const bool isLast = chapter == lastChapter;
        player["chapters"][std::to_string(chapter)] = {{"i", chapter},
                                                       {"um", isLast ? 1 : 2},
                                                       {"un", isLast ? lastNode : 0},
                                                       {"sp", {900, 900, 900, 900, 900}},
                                                       {"sa", {3, 3, 3, 3, 3}},
                                                       {"el", chapter == 1 ? 5 : 3},
                                                       {"nodes", Json::array()}};
    }
}

}  // namespace

TEST(Summit, WhoHasWonEverythingComesBack) {
    const ChangedRules rules(BeginBeforeTheSummit);
    Game game;
    Arrive(game);
    game.Tap("征途");
    game.WaitFor("暮光王座");
    game.Wait(1);
    game.Tap("hardBtn");
    game.Wait(1);
    EXPECT_TRUE(game.Shows("已击败5/6"));
    game.Tap("出发");
    game.WaitFor("roleSelect");
    game.Wait(1.5);
    game.Tap("开始");
    game.WaitFor("handCardPanel");
    game.WaitUntil(TurnFlow::CanOperate, "the first turn");
    RunFlow::ReportAndLeave(RunFlow::Over::Won);
    game.WaitFor("已击败6/6");
    game.Wait(1);
    game.Picture("summit-won");

    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(0.5);
    game.Tap("征途");
    game.WaitFor("已击败6/6");
    EXPECT_TRUE(game.Shows("出发"));
    game.Wait(1);
    game.Back();
    game.WaitFor("lobby");

    // Nothing asks for more where there is no more.
    game.Wait(0.5);
    game.Tap("heroBtn");
    game.WaitFor("roleSelect");
    game.Wait(1);
    game.Tap("升级");
    game.WaitFor("已达到最高等级");
    game.Wait(0.5);
    game.Picture("summit-role");
    EXPECT_TRUE(game.Shows("LV.10"));
    UIM::Switch<LobbyWindow>();
    game.Wait(0.5);
    game.Tap("商城");
    game.WaitFor("商城等级 Lv.8");
    game.Wait(0.5);
    game.Tap("btnLevel");
    game.WaitFor("SoulHelpPanel");
    EXPECT_NE(game.Read("SoulHelpPanel").find("已达到最高等级"), std::string::npos);
}
