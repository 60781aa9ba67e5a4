#pragma once
#include <string>
#include <unordered_map>

namespace duskvale {

// Texts of the player's language by their key; a key without text, or before a language is chosen, shows itself.
struct LocalText {
    static std::string Get(const std::string& key);
    static void Use(std::unordered_map<std::string, std::string> language);
};

}  // namespace duskvale
