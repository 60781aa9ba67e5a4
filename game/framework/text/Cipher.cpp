#include "game/framework/text/Cipher.h"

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

struct Method {
    const EVP_CIPHER* cipher;
    std::size_t keySize;
};
Method MethodOf(Cipher cipher) {
    switch (cipher) {
        case Cipher::Des:
            return {EVP_des_ede3_cbc(), 8};
        case Cipher::TripleDes:
            return {EVP_des_ede_ecb(), 16};
        default:
            return {EVP_aes_128_ecb(), 16};
    }
}

std::string Run(Cipher kind, std::string_view input, std::string_view key, bool encrypt) {
    constexpr std::size_t longestBlock = 16;
    const Method method = MethodOf(kind);
    if (key.size() != method.keySize) throw std::invalid_argument("the key of a cipher has the wrong length");
    std::string keys(key);
    // With three equal keys, triple DES is the single one, which libraries no longer have.
    if (kind == Cipher::Des) keys = keys + keys + keys;
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    std::string output(input.size() + longestBlock, '\0');
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), method.cipher, nullptr, Bytes(keys), Bytes(key), encrypt) ||
        !EVP_CipherUpdate(context.get(), Bytes(output), &length, Bytes(input), static_cast<int>(input.size())) ||
        !EVP_CipherFinal_ex(context.get(), Bytes(output) + length, &rest)) {
        throw std::runtime_error("cannot encipher or decipher");
    }
    output.resize(static_cast<std::size_t>(length + rest));
    return output;
}

}  // namespace

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const int length = EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()));
    text.resize(static_cast<std::size_t>(length));
    return text;
}

std::string FromBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    int length = EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size()));
    if (length < 0) throw std::runtime_error("not a Base64 text");
    // The padding at the end was decoded as zero bytes.
    for (std::size_t at = text.size(); at > 0 && text[at - 1] == '='; --at) --length;
    bytes.resize(static_cast<std::size_t>(std::max(length, 0)));
    return bytes;
}

std::string Encipher(Cipher cipher, std::string_view text, std::string_view key) {
    return ToBase64(Run(cipher, text, key, true));
}

std::string Decipher(Cipher cipher, std::string_view base64, std::string_view key) {
    return Run(cipher, FromBase64(base64), key, false);
}

}  // namespace duskvale
