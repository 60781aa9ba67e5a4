#include "game/framework/text/Des.h"

#include <openssl/evp.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace duskvale {
namespace {

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

void Require(bool hasWorked, const char* what) {
    if (!hasWorked) throw std::runtime_error(what);
}

std::string Cipher(std::string_view input, std::string_view key, bool encrypt) {
    Require(key.size() == 16, "a key has 16 bytes");
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string output(input.size() + 16, '\0');
    int length = 0;
    int rest = 0;
    Require(EVP_CipherInit_ex(context.get(), EVP_des_ede_ecb(), nullptr, Bytes(key), nullptr, encrypt) &&
                EVP_CipherUpdate(context.get(), Bytes(output), &length, Bytes(input), static_cast<int>(input.size())) &&
                EVP_CipherFinal_ex(context.get(), Bytes(output) + length, &rest),
            "cannot encipher or decipher");
    output.resize(static_cast<std::size_t>(length + rest));
    return output;
}

}  // namespace

std::string Des::GetKeyMd5Hash(std::string_view key) {
    std::string digest(16, '\0');
    Require(EVP_Digest(key.data(), key.size(), Bytes(digest), nullptr, EVP_md5(), nullptr), "cannot make a digest");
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
    std::string secret = Cipher(text, key, true);
    std::string base64((secret.size() + 2) / 3 * 4 + 1, '\0');
    int length = EVP_EncodeBlock(Bytes(base64), Bytes(secret), static_cast<int>(secret.size()));
    base64.resize(static_cast<std::size_t>(length));
    return base64;
}

std::string Des::DesDecrypt(std::string_view text, std::string_view key) {
    std::string secret(text.size() / 4 * 3 + 3, '\0');
    int length = EVP_DecodeBlock(Bytes(secret), Bytes(text), static_cast<int>(text.size()));
    Require(length >= 0, "not a Base64 text");
    // The padding at the end was decoded as zero bytes.
    for (std::size_t at = text.size(); at > 0 && text[at - 1] == '='; --at) --length;
    secret.resize(static_cast<std::size_t>(std::max(length, 0)));
    return Cipher(secret, key, false);
}

}  // namespace duskvale
