#pragma once
#include "game/protocol/records/ChapterDataVo.h"

namespace duskvale::server {

class Catalogue;
class Player;

// The player's record of a chapter; one that he has not reached reads as untouched.
ChapterDataVo ChapterRecord(const Player& player, int chapter);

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
// All chapters and difficulties that are earned, also those that have come with later tables.
void OpenChapters(Player& player, const Catalogue& catalogue);

// The endless floors of a chapter count from 1.
bool IsFloorOpen(const Player& player, int chapter, int floor);
// Opens those whose chapter is won, one after another as the floor before earns a star. The first one opens sooner.
void OpenFloors(Player& player, const Catalogue& catalogue);
// Keeps the steps and stars of a floor where they are better than before.
void KeepBest(Player& player, int chapter, int floor, int steps, int stars);

}  // namespace duskvale::server
