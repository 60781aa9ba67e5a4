#include "game/framework/text/LocalText.h"

#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

PerGame<std::unordered_map<std::string, std::string>> texts;

}  // namespace

std::string LocalText::Get(const std::string& key) {
    const auto found = texts->find(key);
    return found == texts->end() ? key : found->second;
}

void LocalText::Use(std::unordered_map<std::string, std::string> language) {
    *texts = std::move(language);
}

}  // namespace duskvale
