#pragma once
#include "game/protocol/records/RankRecords.h"

namespace duskvale::server {

class Catalogue;
class Player;

RankResults ResultsOf(const Player& player, const Catalogue& catalogue);
// 0 for who has no place on the board.
int ScoreOf(const RankResults& results, RankType board, int subType);

}  // namespace duskvale::server
