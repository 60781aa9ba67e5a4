#pragma once
#include "game/rules/match/MatchPlayer.h"
#include "game/rules/match/Referee.h"
#include "tests/rules/RunFixture.h"
