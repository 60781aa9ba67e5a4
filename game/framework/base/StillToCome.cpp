#include "game/framework/base/StillToCome.h"

#include <algorithm>
#include <string>

#include "engine/base/Log.h"

namespace duskvale {
namespace {

// Whoever builds a feature takes its line away.
constexpr std::string_view features[] = {
    "window MailPanel",
};

}  // namespace

bool StillToCome::Knows(std::string_view feature) {
    return std::find(std::begin(features), std::end(features), feature) != std::end(features);
}

void StillToCome::Missing(std::string_view feature) {
    const std::string text = "not built yet: " + std::string(feature);
    Knows(feature) ? engine::Log::Info(text) : engine::Log::Error(text);
}

}  // namespace duskvale
