#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The rules text of a card on a box of its size. Hidden for a card without such a text; a role's has no box.
class SkillRemark : public engine::Component {
  public:
    // With `isRemark` the card's description comes first.
    void SetSkillRemark(const BaseData& card, bool isRemark);
    // The size as drawn; none while hidden.
    engine::Vec2 RealSize() const;

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Text> skillRemark;
    engine::Ref<engine::Image> skillRemarkBox;
};

}  // namespace duskvale
