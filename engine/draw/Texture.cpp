#include "engine/draw/Texture.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/draw/Picture.h"
#include "engine/draw/gl/Context.h"

namespace engine {

namespace gl {
namespace {
int current = 0, last = 0;
}
int CurrentContext() {
    return current;
}
void EnterContext() {
    current = ++last;
}
void LeaveContext() {
    current = 0;
}
}  // namespace gl

namespace {

constexpr int shapeStep = 4;
// Deeper levels would mix neighbours in an atlas, which stand only a few pixels apart.
constexpr int mipLevels = 4;

unsigned MakeName(int width, int height, GLenum format, int levels) {
    GLuint name = 0;
    glGenTextures(1, &name);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    return name;
}

}  // namespace

Texture::Texture(const Pixels& pixels) : width_(pixels.width), height_(pixels.height) {
    const int columns = (width_ + shapeStep - 1) / shapeStep, rows = (height_ + shapeStep - 1) / shapeStep;
    shape_.reserve(static_cast<size_t>(columns) * rows);
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x)
            shape_.push_back(
                pixels.At(std::min(x * shapeStep + 2, width_ - 1), std::min(y * shapeStep + 2, height_ - 1))[3]);

    context_ = gl::CurrentContext();
    if (!context_ || !width_ || !height_) return;
    Pixels copy;
    if (!pixels.weighted) {
        copy = pixels;
        copy.Weight();
    }
    const Pixels& shown = pixels.weighted ? pixels : copy;
    int levels = 1;
    while (levels < mipLevels && std::max(width_, height_) >> levels) ++levels;
    name_ = MakeName(width_, height_, GL_RGBA8, levels);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, shown.rgba.data());
    if (levels > 1) glGenerateMipmap(GL_TEXTURE_2D);
}

Texture::Texture(int width, int height) : width_(width), height_(height), context_(gl::CurrentContext()) {
    if (!context_) return;
    name_ = MakeName(width, height, GL_R8, 1);
    for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    const std::vector<uint8_t> empty(static_cast<size_t>(width) * height);
    Write(0, 0, width, height, empty.data());
}

Texture::~Texture() {
    if (name()) glDeleteTextures(1, &name_);
}

unsigned Texture::name() const {
    return context_ == gl::CurrentContext() ? name_ : 0;
}

void Texture::Write(int x, int y, int width, int height, const uint8_t* cover) {
    if (!name()) return;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RED, GL_UNSIGNED_BYTE, cover);
}

float Texture::AlphaAt(Vec2 uv) const {
    if (shape_.empty() || uv.x < 0 || uv.y < 0 || uv.x > 1 || uv.y > 1) return 0;
    const int columns = (width_ + shapeStep - 1) / shapeStep;
    const int x = std::min(static_cast<int>(uv.x * width_), width_ - 1) / shapeStep;
    const int y = std::min(static_cast<int>(uv.y * height_), height_ - 1) / shapeStep;
    return shape_[static_cast<size_t>(y) * columns + x] / 255.f;
}

}  // namespace engine
