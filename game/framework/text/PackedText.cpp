#include "game/framework/text/PackedText.h"

#include <zlib.h>

#include <algorithm>
#include <cstdint>
#include <stdexcept>

#include "game/framework/text/StringData.h"

namespace duskvale::packedtext {

std::string Pack(std::string_view bytes, bool isZipped) {
    std::string text;
    text.resize((bytes.size() * 8 + 1 + 5) / 6);
    char* out = text.data();
    std::uint32_t bits = isZipped ? 1 : 0;
    int count = 1;
    for (char byte : bytes) {
        bits |= static_cast<std::uint32_t>(static_cast<unsigned char>(byte)) << count;
        for (count += 8; count >= 6; count -= 6, bits >>= 6) *out++ = StringData::CharArray[bits & 63];
    }
    if (count > 0) *out = StringData::CharArray[bits & 63];
    return text;
}

std::string Unpack(std::string_view text, bool& isZipped) {
    isZipped = false;
    std::string bytes;
    if (text.empty()) return bytes;
    bytes.resize((text.size() * 6 - 1) / 8);
    std::size_t done = 0;
    std::uint32_t bits = 0;
    int count = -1;  // the flag goes before the first byte
    for (char character : text) {
        int index = StringData::CharIndex(character);
        if (index < 0) throw std::invalid_argument("a character outside the packed alphabet");
        if (count < 0) {
            isZipped = index & 1;
            bits = static_cast<std::uint32_t>(index) >> 1;
            count = 5;
            continue;
        }
        bits |= static_cast<std::uint32_t>(index) << count;
        count += 6;
        if (count >= 8) {
            bytes[done++] = static_cast<char>(bits & 255);
            bits >>= 8;
            count -= 8;
        }
    }
    return bytes;
}

std::string Zip(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::runtime_error("cannot start to compress");
    }
    std::string zipped(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(zipped.data());
    stream.avail_out = static_cast<uInt>(zipped.size());
    int result = deflate(&stream, Z_FINISH);
    zipped.resize(stream.total_out);
    deflateEnd(&stream);
    if (result != Z_STREAM_END) throw std::runtime_error("cannot compress");
    return zipped;
}

std::string Unzip(std::string_view bytes, std::size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw std::runtime_error("cannot start to decompress");
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    std::string plain;
    int result = Z_OK;
    while (result == Z_OK && plain.size() < limit) {
        std::size_t done = plain.size();
        plain.resize(std::min(limit, std::max<std::size_t>(done * 2, bytes.size() * 4 + 256)));
        stream.next_out = reinterpret_cast<Bytef*>(plain.data() + done);
        stream.avail_out = static_cast<uInt>(plain.size() - done);
        result = inflate(&stream, Z_NO_FLUSH);
        plain.resize(plain.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END) {
        throw std::runtime_error(plain.size() >= limit ? "compressed data too large" : "damaged compressed data");
    }
    return plain;
}

}  // namespace duskvale::packedtext
