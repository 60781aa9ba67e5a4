#include "game/framework/text/Des.h"

#include <openssl/evp.h>

#include <stdexcept>

#include "game/framework/text/Cipher.h"

namespace duskvale {

std::string Des::GetKeyMd5Hash(std::string_view key) {
    std::string digest(16, '\0');
    auto* bytes = reinterpret_cast<unsigned char*>(digest.data());
    if (!EVP_Digest(key.data(), key.size(), bytes, nullptr, EVP_md5(), nullptr)) {
        throw std::runtime_error("cannot make a digest");
    }
    return digest;
}

std::string Des::Md5(std::string_view text) {
    std::string digits;
    for (char byte : GetKeyMd5Hash(text)) {
        digits.push_back("0123456789abcdef"[static_cast<unsigned char>(byte) >> 4]);
        digits.push_back("0123456789abcdef"[byte & 15]);
    }
    return digits;
}

std::string Des::DesEncrypt(std::string_view text, std::string_view key) {
    return Encipher(Cipher::TripleDes, text, key);
}

std::string Des::DesDecrypt(std::string_view text, std::string_view key) {
    return Decipher(Cipher::TripleDes, text, key);
}

}  // namespace duskvale
