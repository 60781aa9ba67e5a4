#pragma once
#include <vector>

#include "game/rules/cards/CardClasses.h"
#include "game/rules/cards/NormalCard.h"

// The families of item cards, by the file that holds them. ItemClasses() joins them.
namespace duskvale {

std::vector<NormalCardClass> MeleeWeapons();
std::vector<NormalCardClass> ElementalWeapons();
std::vector<NormalCardClass> ArmorCards();
std::vector<NormalCardClass> FoodCards();
std::vector<NormalCardClass> TargetProps();
std::vector<NormalCardClass> DamageProps();
std::vector<NormalCardClass> BoardProps();
std::vector<NormalCardClass> RoleProps();
std::vector<NormalCardClass> CrystalProps();
std::vector<NormalCardClass> DamageMagic();
std::vector<NormalCardClass> UtilityMagic();
std::vector<NormalCardClass> FloorCards();
std::vector<NormalCardClass> MazeCards();
std::vector<NormalCardClass> PanelCards();

}  // namespace duskvale
