#pragma once
#include <string>
#include <string_view>

// Texts that are enciphered, or bytes, in Base64. None of it protects anything from an attacker who has the game.
namespace duskvale {

std::string ToBase64(std::string_view bytes);
// Throws when the text is none.
std::string FromBase64(std::string_view text);

enum class Cipher {
    Des,        // a key of 8 bytes, which also begins the chain of blocks
    TripleDes,  // 16 bytes, each block by itself
    Aes,        // the same
};
std::string Encipher(Cipher cipher, std::string_view text, std::string_view key);
// Throws for a wrong key or a damaged text.
std::string Decipher(Cipher cipher, std::string_view base64, std::string_view key);

}  // namespace duskvale
