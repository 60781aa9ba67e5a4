#include "engine/draw/Texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <utility>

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
// Of the texture units: one that no shader looks at, so that a texture can be filled while others are in use.
constexpr GLenum fillUnit = GL_TEXTURE0 + 15;

unsigned MakeName(int width, int height, GLenum format, int levels) {
    GLuint name = 0;
    glGenTextures(1, &name);
    glActiveTexture(fillUnit);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    return name;
}

}  // namespace

Texture::Sizes Texture::Shrink(Pixels pixels) {
    pixels.Weight();
    Sizes sizes;
    sizes.push_back(std::move(pixels));
    while (sizes.size() < mipLevels && std::max(sizes.back().width, sizes.back().height) > 1)
        sizes.push_back(sizes.back().Half());
    return sizes;
}

Texture::Texture(const Pixels& pixels) : Texture(Shrink(pixels)) {}

Texture::Texture(const Sizes& sizes) : width_(sizes.front().width), height_(sizes.front().height) {
    Fill(sizes);
}

Texture::Texture(int width, int height, std::function<Sizes()> load)
    : width_(width), height_(height), load_(std::move(load)) {}

void Texture::Load() const {
    // To whoever uses it, it was always there.
    if (const auto load = std::exchange(load_, nullptr)) const_cast<Texture*>(this)->Fill(load());
}

void Texture::Fill(const Sizes& sizes) {
    if (sizes.empty()) return;
    const Pixels& pixels = sizes.front();
    const int columns = (width_ + shapeStep - 1) / shapeStep, rows = (height_ + shapeStep - 1) / shapeStep;
    shape_.reserve(static_cast<size_t>(columns) * rows);
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x)
            shape_.push_back(
                pixels.At(std::min(x * shapeStep + 2, width_ - 1), std::min(y * shapeStep + 2, height_ - 1))[3]);

    context_ = gl::CurrentContext();
    if (!context_ || !width_ || !height_) return;
    name_ = MakeName(width_, height_, GL_RGBA8, static_cast<int>(sizes.size()));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    for (size_t i = 0; i < sizes.size(); ++i)
        glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(i), 0, 0, sizes[i].width, sizes[i].height, GL_RGBA,
                        GL_UNSIGNED_BYTE, sizes[i].rgba.data());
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
    if (name_ && context_ == gl::CurrentContext()) glDeleteTextures(1, &name_);
}

void Texture::Bind(const Texture* texture, int unit) {
    const GLuint name = texture ? texture->name() : 0;  // first, as it may have to be loaded
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, name);
}

unsigned Texture::name() const {
    Load();
    return context_ == gl::CurrentContext() ? name_ : 0;
}

void Texture::Write(int x, int y, int width, int height, const uint8_t* cover) {
    if (!name()) return;
    glActiveTexture(fillUnit);
    glBindTexture(GL_TEXTURE_2D, name_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RED, GL_UNSIGNED_BYTE, cover);
}

float Texture::AlphaAt(Vec2 uv) const {
    Load();
    if (shape_.empty() || uv.x < 0 || uv.y < 0 || uv.x > 1 || uv.y > 1) return 0;
    const int columns = (width_ + shapeStep - 1) / shapeStep;
    const int x = std::min(static_cast<int>(uv.x * width_), width_ - 1) / shapeStep;
    const int y = std::min(static_cast<int>(uv.y * height_), height_ - 1) / shapeStep;
    return shape_[static_cast<size_t>(y) * columns + x] / 255.f;
}

}  // namespace engine
