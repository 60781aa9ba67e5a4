#include "tools/pack/Picture.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "engine/draw/Picture.h"

namespace duskvale::pack {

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
    return engine::PackPicture({width, height, pixels, false});
}

Picture Picture::FromBytes(std::string_view bytes) {
    std::optional<engine::Pixels> read = engine::DecodePicture(bytes);
    if (!read) throw std::runtime_error("damaged picture in the store");
    Picture picture;
    picture.width = read->width;
    picture.height = read->height;
    picture.pixels = std::move(read->rgba);
    return picture;
}

std::string Picture::ToPage() const {
    engine::Pixels page{width, height, pixels, false};
    page.Weight();
    return engine::PackPicture(page);
}

}  // namespace duskvale::pack
