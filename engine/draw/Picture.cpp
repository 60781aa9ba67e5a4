#include "engine/draw/Picture.h"

#include <SDL.h>
#include <SDL_image.h>

#include <cstring>
#include <memory>

namespace engine {
namespace {

struct Free {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, Free>;

}  // namespace

void Pixels::Weight() {
    if (weighted) return;
    weighted = true;
    for (size_t i = 0; i < rgba.size(); i += 4) {
        const unsigned alpha = rgba[i + 3];
        for (size_t c = i; c < i + 3; ++c) rgba[c] = static_cast<uint8_t>((rgba[c] * alpha + 127) / 255);
    }
}

std::optional<Pixels> DecodePicture(std::string_view bytes) {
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
