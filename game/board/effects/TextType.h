#pragma once
#include "engine/base/Geometry.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

// How a number that rises from a change looks: the colours of a gain and of a loss, and the icon before it.
struct TextType {
    const char* icon;
    engine::Color AddColor, SubColor;

    static const TextType& Of(NumberStyle style);
    engine::Color ColorOf(int value) const { return value > 0 ? AddColor : SubColor; }
};

}  // namespace duskvale
