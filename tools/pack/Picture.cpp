#include "tools/pack/Picture.h"

#include <zlib.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

namespace duskvale::pack {
namespace {

std::string Deflate(const void* bytes, size_t size, int level) {
    uLongf length = compressBound(size);
    std::string out(length, '\0');
    compress2(reinterpret_cast<Bytef*>(out.data()), &length, static_cast<const Bytef*>(bytes), size, level);
    out.resize(length);
    return out;
}

std::string BigEndian(uint32_t value) {
    return {static_cast<char>(value >> 24), static_cast<char>(value >> 16), static_cast<char>(value >> 8),
            static_cast<char>(value)};
}

std::string Chunk(const std::string& type, const std::string& data) {
    const std::string body = type + data;
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(body.data()), static_cast<uInt>(body.size()));
    return BigEndian(static_cast<uint32_t>(data.size())) + body + BigEndian(static_cast<uint32_t>(sum));
}

uint8_t Paeth(int left, int up, int corner) {
    const int guess = left + up - corner;
    const int a = std::abs(guess - left), b = std::abs(guess - up), c = std::abs(guess - corner);
    return static_cast<uint8_t>(a <= b && a <= c ? left : b <= c ? up : corner);
}

}  // namespace

void Picture::Paste(const Picture& other, int x, int y) {
    for (int row = -1; row <= other.height; ++row) {
        for (int column = -1; column <= other.width; ++column) {
            const int tx = x + column, ty = y + row;
            if (tx < 0 || ty < 0 || tx >= width || ty >= height) continue;
            std::memcpy(at(tx, ty),
                        other.at(std::clamp(column, 0, other.width - 1), std::clamp(row, 0, other.height - 1)), 4);
        }
    }
}

std::string Picture::ToBytes() const {
    return BigEndian(static_cast<uint32_t>(width)) + BigEndian(static_cast<uint32_t>(height)) +
           Deflate(pixels.data(), pixels.size(), 1);
}

Picture Picture::FromBytes(std::string_view bytes) {
    auto number = [&](size_t from) {
        int value = 0;
        for (size_t i = 0; i < 4; ++i) value = value << 8 | static_cast<uint8_t>(bytes[from + i]);
        return value;
    };
    if (bytes.size() < 8) throw std::runtime_error("damaged picture in the store");
    Picture picture(number(0), number(4));
    uLongf length = picture.pixels.size();
    if (uncompress(picture.pixels.data(), &length, reinterpret_cast<const Bytef*>(bytes.data()) + 8,
                   bytes.size() - 8) != Z_OK)
        throw std::runtime_error("damaged picture in the store");
    return picture;
}

std::string Picture::ToPng() const {
    const size_t stride = static_cast<size_t>(width) * 4;
    std::vector<uint8_t> rows(static_cast<size_t>(height) * (stride + 1));
    const std::vector<uint8_t> none(stride, 0);
    for (int y = 0; y < height; ++y) {
        const uint8_t* row = at(0, y);
        const uint8_t* above = y > 0 ? at(0, y - 1) : none.data();
        uint8_t* out = &rows[static_cast<size_t>(y) * (stride + 1)];
        *out++ = 4;  // the Paeth filter suits soft gradients
        for (size_t i = 0; i < stride; ++i) {
            const int left = i >= 4 ? row[i - 4] : 0, corner = i >= 4 ? above[i - 4] : 0;
            out[i] = static_cast<uint8_t>(row[i] - Paeth(left, above[i], corner));
        }
    }
    std::string header = BigEndian(static_cast<uint32_t>(width)) + BigEndian(static_cast<uint32_t>(height));
    header += std::string("\x08\x06\x00\x00\x00", 5);
    return std::string("\x89PNG\r\n\x1a\n", 8) + Chunk("IHDR", header) +
           Chunk("IDAT", Deflate(rows.data(), rows.size(), 5)) + Chunk("IEND", "");
}

}  // namespace duskvale::pack
