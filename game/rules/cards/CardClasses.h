#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "game/rules/Fwd.h"
#include "game/rules/cards/BaseData.h"

// The classes of cards by the names that the tables give them: one list a family, so that a reader sees all of it and
// nothing depends on what a linker keeps.
namespace duskvale {

struct CardVo;
struct MonsterVo;
struct RoleVo;

template <class Base, class Cfg>
struct CardClass {
    std::string_view name;
    std::shared_ptr<Base> (*make)(Cfg cfg);

    template <class Card>
    static CardClass Of(std::string_view name) {
        return {name, [](Cfg cfg) -> std::shared_ptr<Base> { return NewCard<Card>(cfg); }};
    }
};

using NormalCardClass = CardClass<NormalCard, const CardVo&>;
using MonsterClass = CardClass<BaseMonster, const MonsterVo&>;
using RoleClass = CardClass<RoleCard, const std::shared_ptr<const RoleVo>&>;

// cards/generic/GenericCards.cpp: cards that are nothing but their configuration.
const std::vector<NormalCardClass>& GenericCardClasses();
// items/ItemClasses.cpp
const std::vector<NormalCardClass>& ItemClasses();
// monsters/MonsterClasses.cpp
const std::vector<MonsterClass>& MonsterClasses();
// cards/roles/RoleKinds.cpp
const std::vector<RoleClass>& RoleClasses();

}  // namespace duskvale
