#pragma once
#include "game/rules/run/MatchPlayer.h"
#include "game/rules/run/Referee.h"
#include "tests/rules/RunFixture.h"
