#include <librsvg/rsvg.h>

#include <cmath>
#include <cstring>
#include <memory>
#include <stdexcept>

#include "tools/pack/Expression.h"
#include "tools/pack/Picture.h"

namespace duskvale::pack {
namespace {

// Fully clear pixels take the colour of a neighbour: otherwise smoothing would draw dark seams around the sprite.
void BleedColors(Picture& picture) {
    const Picture before = picture;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            uint8_t* pixel = picture.at(x, y);
            if (pixel[3] != 0) continue;
            for (const auto& [dx, dy] :
                 {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) {
                const int nx = x + dx, ny = y + dy;
                if (nx < 0 || ny < 0 || nx >= picture.width || ny >= picture.height || before.at(nx, ny)[3] == 0)
                    continue;
                std::memcpy(pixel, before.at(nx, ny), 3);
                break;
            }
        }
    }
}

}  // namespace

Picture DrawSvg(const std::string& elements, double w, double h, double scale) {
    Picture picture(std::max(1, static_cast<int>(std::lround(w * scale))),
                    std::max(1, static_cast<int>(std::lround(h * scale))));
    const std::string svg =
        "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" viewBox=\"0 0 " +
        ToText(w) + " " + ToText(h) + "\">" + elements + "</svg>";
    GError* error = nullptr;
    std::unique_ptr<RsvgHandle, void (*)(gpointer)> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
    auto check = [&] {
        if (!error) return;
        const std::string what = error->message;
        g_error_free(error);
        throw std::runtime_error(what);
    };
    check();
    std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height), cairo_surface_destroy);
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> context(cairo_create(surface.get()), cairo_destroy);
    const RsvgRectangle whole{0, 0, static_cast<double>(picture.width), static_cast<double>(picture.height)};
    rsvg_handle_render_document(handle.get(), context.get(), &whole, &error);
    check();
    cairo_surface_flush(surface.get());

    const unsigned char* data = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            uint32_t pixel;
            std::memcpy(&pixel, data + static_cast<ptrdiff_t>(y) * stride + x * 4, 4);
            const uint32_t alpha = pixel >> 24;
            uint8_t* out = picture.at(x, y);
            for (int channel = 0; alpha != 0 && channel < 3; ++channel) {
                const uint32_t value = pixel >> (16 - 8 * channel) & 255;
                out[channel] = static_cast<uint8_t>(std::min(255u, (value * 255 + alpha / 2) / alpha));
            }
            out[3] = static_cast<uint8_t>(alpha);
        }
    }
    BleedColors(picture);
    return picture;
}

}  // namespace duskvale::pack
