#include "game/framework/base/StillToCome.h"

#include <algorithm>
#include <array>
#include <string>

#include "engine/base/Log.h"

namespace duskvale {
namespace {

// Whoever builds a feature takes its line away.
constexpr std::array<std::string_view, 0> features{};

}  // namespace

bool StillToCome::Knows(std::string_view feature) {
    return std::find(std::begin(features), std::end(features), feature) != std::end(features);
}

void StillToCome::Note(std::string_view feature) {
    engine::Log::Info("not built yet: " + std::string(feature));
}

void StillToCome::Missing(std::string_view feature) {
    if (Knows(feature)) return Note(feature);
    engine::Log::Error("not built, and not expected to be missing: " + std::string(feature));
}

}  // namespace duskvale
