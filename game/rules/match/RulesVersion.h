#pragma once

namespace duskvale {

// Changes with every change of the rules; the build writes it.
extern const char* const rulesVersion;

}  // namespace duskvale
