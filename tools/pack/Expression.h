#pragma once
#include <string>
#include <string_view>

#include "tools/pack/Stencil.h"

namespace duskvale::pack {

// The value of one expression of a stencil. Throws StencilError.
Value Evaluate(std::string_view expression, const Values& values, const StencilBook& book);

std::string ToText(const Value& value);
double ToNumber(const Value& value);
bool IsTrue(const Value& value);  // neither 0 nor empty

}  // namespace duskvale::pack
