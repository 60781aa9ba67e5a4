#include "engine/draw/Texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <utility>

#include "engine/draw/Picture.h"
#include "engine/draw/Sprite.h"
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
constexpr double secondsToKeep = 10;

size_t bytesHeld = 0;
double now = 0;
std::atomic<float> screenDetail = 1;  // pixels for one canvas unit
std::vector<Texture*> loadable;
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

int Part(int size, float share) {
    return std::max(static_cast<int>(static_cast<float>(size) * share), 1);
}

}  // namespace

Texture::Sizes Texture::Shrink(Pixels pixels, float share) {
    pixels.Weight();
    Sizes sizes;
    if (share < 1)
        sizes.push_back(share > 0.5f ? pixels.Reduced(Part(pixels.width, share), Part(pixels.height, share))
                                     : pixels.Half());
    else
        sizes.push_back(std::move(pixels));
    const size_t levels = share < 1 ? mipLevels - 1 : mipLevels;
    while (sizes.size() < levels && std::max(sizes.back().width, sizes.back().height) > 1)
        sizes.push_back(sizes.back().Half());
    return sizes;
}

float Texture::Source::Share() const {
    for (const float share : {1 / 2.f, 2 / 3.f, 3 / 4.f})
        if (detail * share > screenDetail * 0.95f) return share;  // less would look soft
    return 1;
}

Texture::Texture(const Pixels& pixels) : width_(pixels.width), height_(pixels.height) {
    Fill(Shrink(pixels));
}

Texture::Texture(Source source, const Sizes& loaded)
    : width_(source.width), height_(source.height), source_(std::move(source)) {
    loadable.push_back(this);
    Fill(loaded);
}

float Texture::WantedShare() const {
    return now - lastLarge_ > secondsToKeep ? source_.Share() : 1;
}

void Texture::Prepare() {
    if (!gl::CurrentContext() || name_ || next_.valid() || !source_.load) return;
    next_ = std::async(std::launch::async, source_.load, WantedShare());
}

void Texture::Load() const {
    // To whoever uses it, it was always there.
    Texture& self = const_cast<Texture&>(*this);
    const Sizes sizes = next_.valid() ? self.next_.get() : source_.load(WantedShare());
    if (sizes.empty()) self.source_.load = nullptr;  // lost, and told
    self.Fill(sizes);
}

void Texture::Fill(const Sizes& sizes) {
    lastShown_ = now;
    if (sizes.empty()) return;
    const Pixels& pixels = sizes.front();
    loadedWidth_ = pixels.width;
    if (shape_.empty()) {
        const int columns = (width_ + shapeStep - 1) / shapeStep, rows = (height_ + shapeStep - 1) / shapeStep;
        const auto middle = [](int step, int whole, int size) {
            return std::min(step * shapeStep + shapeStep / 2, whole - 1) * size / whole;
        };
        shape_.reserve(static_cast<size_t>(columns) * rows);
        for (int y = 0; y < rows; ++y)
            for (int x = 0; x < columns; ++x)
                shape_.push_back(pixels.At(middle(x, width_, pixels.width), middle(y, height_, pixels.height))[3]);
    }

    context_ = gl::CurrentContext();
    if (!context_ || !pixels.width || !pixels.height) return;
    name_ = MakeName(pixels.width, pixels.height, GL_RGBA8, static_cast<int>(sizes.size()));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    for (size_t i = 0; i < sizes.size(); ++i) {
        glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(i), 0, 0, sizes[i].width, sizes[i].height, GL_RGBA,
                        GL_UNSIGNED_BYTE, sizes[i].rgba.data());
        bytes_ += sizes[i].rgba.size();
    }
    bytesHeld += bytes_;
}

Texture::Texture(int width, int height) : width_(width), height_(height), context_(gl::CurrentContext()) {
    if (!context_) return;
    name_ = MakeName(width, height, GL_R8, 1);
    for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    const std::vector<uint8_t> empty(static_cast<size_t>(width) * height);
    Write(0, 0, width, height, empty.data());
    bytesHeld += bytes_ = empty.size();
}

Texture::~Texture() {
    std::erase(loadable, this);
    Release();
}

void Texture::Release() {
    if (name_ && context_ == gl::CurrentContext()) glDeleteTextures(1, &name_);
    name_ = 0;
    loadedWidth_ = 0;
    bytesHeld -= std::exchange(bytes_, 0);
}

void Texture::ShowAt(float part, float units, float screenPixels) const {
    constexpr float large = 100, soft = 0.75f;
    if (screenPixels < large) return;
    const float pixels = part * static_cast<float>(width_);
    const bool isBlur = pixels < units * source_.detail * 0.9f;  // drawn coarser than the others on purpose
    if (!isBlur && pixels * source_.Share() < screenPixels * soft) lastLarge_ = now;
}

// To the size that suits the screen now.
void Texture::Refit() {
    if (next_.valid()) {
        if (next_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        const Sizes sizes = next_.get();
        if (sizes.empty()) {
            source_.load = nullptr;  // lost, and told: what is there stays
            return;
        }
        Release();
        Fill(sizes);
    } else if (source_.load && loadedWidth_ != Part(width_, WantedShare())) {
        next_ = std::async(std::launch::async, source_.load, WantedShare());
    }
}

void Texture::NextFrame(double time, float pixelsPerUnit) {
    now = time;
    screenDetail = pixelsPerUnit;
    for (Texture* texture : loadable) {
        const bool isIdle = now - texture->lastShown_ > secondsToKeep || texture->context_ != gl::CurrentContext();
        if (!texture->name_) continue;
        if (isIdle)
            texture->Release();
        else
            texture->Refit();
    }
}

size_t Texture::BytesHeld() {
    return bytesHeld;
}

void Texture::Bind(const Texture* texture, int unit) {
    const GLuint name = texture ? texture->name() : 0;  // first, as it may have to be loaded
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, name);
}

unsigned Texture::name() const {
    if (!name_ && source_.load) Load();
    lastShown_ = now;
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
    if (shape_.empty() && source_.load) Load();
    if (shape_.empty() || uv.x < 0 || uv.y < 0 || uv.x > 1 || uv.y > 1) return 0;
    const int columns = (width_ + shapeStep - 1) / shapeStep;
    const int x = std::min(static_cast<int>(uv.x * width_), width_ - 1) / shapeStep;
    const int y = std::min(static_cast<int>(uv.y * height_), height_ - 1) / shapeStep;
    return shape_[static_cast<size_t>(y) * columns + x] / 255.f;
}

float AlphaAt(const Sprite& sprite, Vec2 place) {
    const Rect& uv = sprite.uv;
    if (!sprite.texture) return 1;
    return sprite.texture->AlphaAt({uv.x + place.x * uv.width, uv.y + (1 - place.y) * uv.height});
}

}  // namespace engine
