#pragma once
#include <string>

#include "engine/base/Geometry.h"
#include "engine/scene/Component.h"

namespace duskvale {

// A number that rises from where something happened, and fades. The text is on the same object.
class YJKNum : public engine::Component {
  public:
    // `place` is within the parent.
    static void Open(engine::Vec2 place, const std::string& text, engine::Object& parent);
};

}  // namespace duskvale
