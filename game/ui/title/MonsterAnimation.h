#pragma once
#include "engine/scene/Component.h"

namespace engine {
class Animator;
}  // namespace engine

namespace duskvale {

// How a monster of the title screen moves: a state of its animator.
enum class MSAnimationName { skeleton_yezhuren, skeleton_lvying, skeleton_juduwoniu, skeleton_bianyijuwen };

class MonsterAnimation : public engine::Component {
  public:
    void Play();
    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Animator> animator;
    MSAnimationName animationName{};
};

}  // namespace duskvale
