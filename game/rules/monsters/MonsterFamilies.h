/*
 * Declares the functions through which the monster families reach the common list. Each takes
 * nothing and returns a vector by value, so the classes themselves can stay hidden in their own
 * source files.
 */
#pragma once
#include <vector>

#include "game/rules/cards/CardClasses.h"
#include "game/rules/monsters/BaseMonster.h"

// The families of monsters, by the file that holds them. MonsterClasses() joins them.
namespace duskvale {

// A new family needs a declaration here and a call in MonsterClasses(); the declaration alone adds
// nothing to the list.
std::vector<MonsterClass> Attackers();
std::vector<MonsterClass> ChangingMonsters();
std::vector<MonsterClass> DeathEffectMonsters();
std::vector<MonsterClass> Slimes();
std::vector<MonsterClass> DrainerAndTree();
std::vector<MonsterClass> Apes();
std::vector<MonsterClass> MysticMonsters();
std::vector<MonsterClass> GreedyMonsters();
std::vector<MonsterClass> ElephantsAndHunters();
std::vector<MonsterClass> BlueFlameLord();
std::vector<MonsterClass> FlameMonsters();
std::vector<MonsterClass> MarkingBosses();
std::vector<MonsterClass> SoulMachine();
std::vector<MonsterClass> BetaFamily();
std::vector<MonsterClass> PrincessAndGuards();
std::vector<MonsterClass> QueenAndIllusions();
std::vector<MonsterClass> Sage();
std::vector<MonsterClass> CurseWitch();
std::vector<MonsterClass> DirtyBalls();
std::vector<MonsterClass> VoidMonsters();
std::vector<MonsterClass> Furnace();
std::vector<MonsterClass> Spiders();

}  // namespace duskvale
