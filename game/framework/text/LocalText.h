#pragma once
#include <functional>
#include <string>

namespace duskvale {

// Texts of the player's language by their key; a key without text, or before the languages are loaded, shows itself.
struct LocalText {
    // Set by the program, since the language tables belong to the game's data.
    static inline std::function<std::string(const std::string& key)> find;
    static std::string Get(const std::string& key) { return find ? find(key) : key; }
};

}  // namespace duskvale
