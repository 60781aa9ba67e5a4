#pragma once
#include <string>
#include <string_view>

namespace duskvale {

// Digests, and the text cipher of LocalTool's files. Neither protects anything from an attacker.
class Des {
  public:
    // MD5 of the text's bytes as 32 lower-case hexadecimal digits.
    static std::string Md5(std::string_view text);
    static std::string md5bytes(std::string_view bytes) { return Md5(bytes); }

    // The 16 bytes that serve as a key below.
    static std::string GetKeyMd5Hash(std::string_view key);
    // Triple DES with two keys, in Base64. Decrypting throws for a wrong key or a damaged text.
    static std::string DesEncrypt(std::string_view text, std::string_view key);
    static std::string DesDecrypt(std::string_view text, std::string_view key);
};

}  // namespace duskvale
