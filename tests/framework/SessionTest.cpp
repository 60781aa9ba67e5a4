/*
 * Checks what is forgotten at the end of a run, of a player and of a game. States of the three
 * scopes are made when first used through * or ->, and their destructors write to a shared list
 * that shows the order in which they ended. The scopes are nested: ending a player also ends the
 * run, and ending a game ends all three.
 */
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

using testing::ElementsAre;

// Stands before the states because their destructors write to it, and objects of one file are
// destroyed in reverse order.
std::vector<std::string> ended;

// Services as any file may define them.
struct Settings {
    int volume = 5;
    ~Settings() { ended.push_back("settings"); }
};
PerGame<Settings> settings;

struct Deck {
    std::vector<int> cards;
    // Uses another state while ending. The number tells whether the settings were still the
    // changed ones (2) or made afresh (5).
    ~Deck() { ended.push_back("deck " + std::to_string(settings->volume)); }
};
PerPlayer<Deck> deck;

struct Shop {
    // Sells to the last moment.
    Shop() { *deck; }
    // Needs the deck while ending. The constructor has touched it, so the deck is the older of the
    // two and ends later.
    ~Shop() {
        deck->cards.push_back(1);
        ended.push_back("shop");
    }
};
PerPlayer<Shop> shop;

struct Table {
    ~Table() { ended.push_back("table"); }
};
PerRun<Table> table;

std::string title = "none";
int score = 0;
int turn = 0;
// These remember the value their variable has here, so each has to come after its variable.
const ResetWithGame resetTitle(title);
const ResetWithPlayer resetScore(score);
const ResetWithRun resetTurn(turn);

struct SessionTest : testing::Test {
    SessionTest() {
        // Ends what an earlier test left, then clears the words which that ending has written.
        Session::EndGame();
        ended.clear();
    }
    ~SessionTest() override { Session::EndGame(); }
};

TEST_F(SessionTest, OnePlayerLeavesNothingToTheNext) {
    settings->volume = 2;
    deck->cards = {7, 8};
    title = "king";
    score = 9;
    Session::EndPlayer();
    EXPECT_THAT(ended, ElementsAre("deck 2"));
    EXPECT_TRUE(deck->cards.empty());
    EXPECT_EQ(score, 0);
    EXPECT_EQ(settings->volume, 2);
    EXPECT_EQ(title, "king");
}

TEST_F(SessionTest, OneGameLeavesNothingToTheNext) {
    settings->volume = 2;
    deck->cards = {7, 8};
    title = "king";
    score = 9;
    Session::EndGame();
    EXPECT_THAT(ended, ElementsAre("deck 2", "settings"));
    EXPECT_TRUE(deck->cards.empty());
    EXPECT_EQ(settings->volume, 5);
    EXPECT_EQ(score, 0);
    EXPECT_EQ(title, "none");
}

TEST_F(SessionTest, OneRunLeavesNothingToTheNext) {
    deck->cards = {7, 8};
    score = 9;
    for (const auto end : {Session::EndRun, Session::EndPlayer, Session::EndGame}) {
        ended.clear();
        *table;
        turn = 3;
        const WeakOwner run(Session::RunLife());
        EXPECT_TRUE(run.IsAlive());
        end();
        EXPECT_FALSE(run.IsAlive());
        // The state of the run ends before those of the wider scopes.
        EXPECT_EQ(ended.front(), "table");
        EXPECT_EQ(turn, 0);
        // The score belongs to the player, so only the end of a run leaves it at 9.
        EXPECT_EQ(score, end == Session::EndRun ? 9 : 0);
    }
}

TEST_F(SessionTest, WhatAConstructorUsesIsThereUntilTheEnd) {
    settings->volume = 2;
    *shop;
    // Only the shop was asked for; its constructor made the deck, and the deck asks for the
    // settings as it ends.
    Session::EndGame();
    EXPECT_THAT(ended, ElementsAre("shop", "deck 2", "settings"));
}

TEST_F(SessionTest, AStateThatIsUsedWhileOthersEndEndsToo) {
    *deck;  // asks for the settings only as it ends
    // The settings come into being during this call and must still end within it, so the second
    // call finds nothing.
    Session::EndGame();
    EXPECT_THAT(ended, ElementsAre("deck 5", "settings"));
    ended.clear();
    Session::EndGame();
    EXPECT_TRUE(ended.empty());
}

}  // namespace
}  // namespace duskvale
