#pragma once
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The badge with a card's level (the template "lvText"). The highest one has a word in place of its number.
class LvText : public engine::Component {
  public:
    // Hidden for a card that has no levels.
    void SetData(const BaseData& card);
    // Hidden for 0.
    void SetLv(int level, int highest);

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Text> val;
};

}  // namespace duskvale
