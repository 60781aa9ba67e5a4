#include "game/rules/cards/CardClasses.h"

namespace duskvale {
namespace {

// Stands and hits.
class NormalMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;
};

}  // namespace

const std::vector<MonsterClass>& MonsterClasses() {
    static const std::vector<MonsterClass> classes = {
        MonsterClass::Of<NormalMonster>("NormalMonster"),
    };
    return classes;
}

}  // namespace duskvale
