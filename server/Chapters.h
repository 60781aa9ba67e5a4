#pragma once
#include "game/protocol/records/ChapterDataVo.h"

namespace duskvale::server {

class Catalogue;
class Player;

// How far a player has come on the story map. A boss node counts from 1, a difficulty from 0.
struct NodeKey {
    int chapter;
    int node;
    int difficulty;
};

bool IsNodeOpen(const Player& player, const NodeKey& key);
bool IsNodeCleared(const Player& player, const NodeKey& key);

// The player's record of a node; a node without one reads as untouched.
ChapterNodeDataVo NodeRecord(const Player& player, const NodeKey& key);
void SetNodeRecord(Player& player, const NodeKey& key, const ChapterNodeDataVo& record);

// Opens what comes after a node that has just been cleared.
void ClearNode(Player& player, const Catalogue& catalogue, const NodeKey& key);

}  // namespace duskvale::server
