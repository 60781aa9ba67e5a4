#include "engine/draw/Picture.h"

#include <SDL.h>
#include <SDL_image.h>
#include <zstd.h>

#include <algorithm>
#include <cstring>
#include <memory>

namespace engine {
namespace {

struct Free {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, Free>;

// Before the compressed pixels. All that the game runs on counts from the lowest byte.
struct PackedHead {
    char mark[4] = {'D', 'U', 'S', 'K'};
    int32_t width = 0, height = 0, weighted = 0;
};

std::optional<Pixels> Unpack(std::string_view bytes) {
    constexpr int32_t largest = 1 << 14;
    PackedHead head;
    std::memcpy(&head, bytes.data(), sizeof head);
    if (std::min(head.width, head.height) <= 0 || std::max(head.width, head.height) > largest) return std::nullopt;
    bytes.remove_prefix(sizeof head);
    // Before memory is taken for what a damaged head says.
    const size_t size = static_cast<size_t>(head.width) * head.height * 4;
    if (ZSTD_getFrameContentSize(bytes.data(), bytes.size()) != size) return std::nullopt;
    Pixels pixels{head.width, head.height, std::vector<uint8_t>(size), head.weighted != 0};
    if (ZSTD_decompress(pixels.rgba.data(), size, bytes.data(), bytes.size()) != size) return std::nullopt;
    return pixels;
}

}  // namespace

void Pixels::Weight() {
    if (weighted) return;
    weighted = true;
    for (size_t i = 0; i < rgba.size(); i += 4) {
        const unsigned alpha = rgba[i + 3];
        for (size_t c = i; c < i + 3; ++c) rgba[c] = static_cast<uint8_t>((rgba[c] * alpha + 127) / 255);
    }
}

Pixels Pixels::Half() const {
    Pixels half{std::max(width / 2, 1), std::max(height / 2, 1), {}, weighted};
    half.rgba.resize(static_cast<size_t>(half.width) * half.height * 4);
    const size_t right = width > 1 ? 4 : 0, down = height > 1 ? static_cast<size_t>(width) * 4 : 0;
    uint8_t* to = half.rgba.data();
    for (int y = 0; y < half.height; ++y) {
        const uint8_t* from = At(0, y * 2);
        for (int x = 0; x < half.width; ++x, from += 8)
            for (size_t c = 0; c < 4; ++c)
                *to++ =
                    static_cast<uint8_t>((from[c] + from[right + c] + from[down + c] + from[down + right + c] + 2) / 4);
    }
    return half;
}

Pixels Pixels::Reduced(int newWidth, int newHeight) const {
    // Each new pixel covers up to two old ones each way: the first of them, and its part of 256.
    struct Cover {
        int first, second;
        unsigned part;
    };
    const auto covers = [](int from, int to) {
        std::vector<Cover> all;
        const double step = static_cast<double>(from) / to;
        for (int i = 0; i < to; ++i) {
            const double start = i * step;
            const int first = static_cast<int>(start);
            const double part = std::min((first + 1 - start) / step, 1.0);
            all.push_back({first, std::min(first + 1, from - 1), static_cast<unsigned>(part * 256 + 0.5)});
        }
        return all;
    };
    Pixels reduced{newWidth, newHeight, {}, weighted};
    reduced.rgba.resize(static_cast<size_t>(newWidth) * newHeight * 4);
    uint8_t* to = reduced.rgba.data();
    const std::vector<Cover> columns = covers(width, newWidth);
    for (const Cover& row : covers(height, newHeight)) {
        const uint8_t *upper = At(0, row.first), *lower = At(0, row.second);
        for (const Cover& column : columns) {
            const uint8_t *left = upper + column.first * 4, *right = upper + column.second * 4;
            const uint8_t *lowerLeft = lower + column.first * 4, *lowerRight = lower + column.second * 4;
            for (int c = 0; c < 4; ++c) {
                const unsigned above = left[c] * column.part + right[c] * (256 - column.part);
                const unsigned below = lowerLeft[c] * column.part + lowerRight[c] * (256 - column.part);
                *to++ = static_cast<uint8_t>((above * row.part + below * (256 - row.part) + (1 << 15)) >> 16);
            }
        }
    }
    return reduced;
}

std::string PackPicture(const Pixels& pixels) {
    constexpr int effort = 9;  // more takes far longer, for hardly fewer bytes
    PackedHead head;
    head.width = pixels.width;
    head.height = pixels.height;
    head.weighted = pixels.weighted;
    std::string bytes(sizeof head + ZSTD_compressBound(pixels.rgba.size()), '\0');
    std::memcpy(bytes.data(), &head, sizeof head);
    bytes.resize(sizeof head + ZSTD_compress(&bytes[sizeof head], bytes.size() - sizeof head, pixels.rgba.data(),
                                             pixels.rgba.size(), effort));
    return bytes;
}

std::optional<Pixels> DecodePicture(std::string_view bytes) {
    if (bytes.size() > sizeof(PackedHead) && bytes.substr(0, 4) == std::string_view(PackedHead().mark, 4))
        return Unpack(bytes);
    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    Surface loaded(source ? IMG_Load_RW(source, 1) : nullptr);
    if (!loaded) return std::nullopt;
    Surface surface = std::move(loaded);
    if (surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) return std::nullopt;

    Pixels pixels{surface->w, surface->h, {}, false};
    const size_t row = static_cast<size_t>(surface->w) * 4;
    pixels.rgba.resize(row * surface->h);
    for (int y = 0; y < surface->h; ++y)
        std::memcpy(&pixels.rgba[row * y], static_cast<uint8_t*>(surface->pixels) + surface->pitch * y, row);
    return pixels;
}

bool SavePng(const Pixels& pixels, const std::string& path) {
    if (pixels.rgba.empty()) return false;
    Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(pixels.rgba.data()), pixels.width,
                                                       pixels.height, 32, pixels.width * 4, SDL_PIXELFORMAT_RGBA32));
    return surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
}

}  // namespace engine
