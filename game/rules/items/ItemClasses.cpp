#include "game/rules/cards/CardClasses.h"

namespace duskvale {

const std::vector<NormalCardClass>& ItemClasses() {
    static const std::vector<NormalCardClass> classes = {};
    return classes;
}

}  // namespace duskvale
