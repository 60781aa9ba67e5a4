#include "game/ui/title/MonsterAnimation.h"

#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/anim/Animator.h"
#include "engine/assets/Fields.h"

namespace duskvale {
namespace {

// In the order of MSAnimationName.
const std::initializer_list<std::string_view> states = {"skeleton_yezhuren", "skeleton_lvying",
                                                            "skeleton_juduwoniu", "skeleton_bianyijuwen"};

}  // namespace

void MonsterAnimation::Play() {
    if (animator) animator->Play(std::string(states.begin()[static_cast<int>(animationName)]));
}

void MonsterAnimation::Describe(engine::Fields& fields) {
    fields("animator", animator)("animationName", animationName, states);
}

}  // namespace duskvale
