#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace duskvale {

// The byte level of the packed text (see Tools::EncodeStringData): one flag bit that tells whether the bytes are
// compressed, then the bytes, six bits a character.
namespace packedtext {

// What a damaged or hostile text may unpack to at most.
inline constexpr std::size_t maxBytes = std::size_t{256} << 20;

std::string Pack(std::string_view bytes, bool isZipped);
// Returns the bytes as packed. Throws on a character outside the alphabet.
std::string Unpack(std::string_view text, bool& isZipped);

// Raw DEFLATE, without header or trailer. Unzip throws on damaged data and on more than `limit` bytes.
std::string Zip(std::string_view bytes);
std::string Unzip(std::string_view bytes, std::size_t limit = maxBytes);

}  // namespace packedtext
}  // namespace duskvale
