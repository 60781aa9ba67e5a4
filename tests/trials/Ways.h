#pragma once
#include <sys/types.h>

#include <string>

#include "tests/journeys/Game.h"

// A patient player who presses whatever the screen offers, until he stands in the lobby. Throws when no way leads
// there. Answers his name.
std::string ReachLobby(Game& game);
// From the lobby into a run; throws when he cannot.
void ReachRun(Game& game);

// A run without its board: only what the game and its server tell each other. Answers its id, 0 when it may not begin.
int StartQuietly(Game& game);
void WinQuietly(int run);

// The player of "trials play", in a process of its own.
pid_t PlayElsewhere(const std::string& folder, unsigned seed);

// How often each trial is made: the variable TRIALS, else the number given.
int Times(int usually);
