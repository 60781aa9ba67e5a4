#include "engine/draw/gl/Finish.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/draw/gl/Program.h"

namespace engine::gl {
namespace {

// One triangle that covers everything.
const char* const vertexShader = R"(#version 300 es
out highp vec2 v_uv;
void main() {
    vec2 corner = vec2(float((gl_VertexID & 1) << 2), float((gl_VertexID & 2) << 1));
    v_uv = corner * 0.5;
    gl_Position = vec4(corner - 1.0, 0.0, 1.0);
})";

const char* const header = R"(#version 300 es
precision mediump float;
in highp vec2 v_uv;
out vec4 o_color;
uniform sampler2D u_from;
uniform highp vec2 u_texel;
vec3 Around(highp float reach) {
    highp vec2 d = u_texel * reach;
    return (texture(u_from, v_uv + d).rgb + texture(u_from, v_uv - d).rgb +
            texture(u_from, v_uv + vec2(d.x, -d.y)).rgb + texture(u_from, v_uv + vec2(-d.x, d.y)).rgb) * 0.25;
}
)";

// Only what is brighter than white glows: white letters must stay sharp.
const char* const brightShader = R"(
void main() {
    vec3 color = Around(1.0);
    float peak = max(color.r, max(color.g, color.b));
    float over = min(max(peak - 1.0, 0.0), 8.0);
    // The heart of what is very bright turns white.
    o_color = vec4((color / max(peak, 0.001) + 0.15 * over) * over, 1.0);
})";

const char* const shrinkShader = R"(
void main() { o_color = vec4(Around(1.0), 1.0); })";

const char* const spreadShader = R"(
void main() { o_color = vec4(Around(1.0) * 0.5 + Around(0.5) * 0.5, 1.0); })";

const char* const gradeShader = R"(
uniform highp vec2 u_corner;
uniform vec3 u_gain;
void main() { o_color = vec4(texelFetch(u_from, ivec2(gl_FragCoord.xy - u_corner), 0).rgb * u_gain, 1.0); })";

const char* const glowingShader = R"(
uniform highp vec2 u_corner;
uniform vec3 u_gain;
uniform sampler2D u_glow;
uniform float u_strength;
void main() {
    vec3 color = texelFetch(u_from, ivec2(gl_FragCoord.xy - u_corner), 0).rgb;
    o_color = vec4((color + texture(u_glow, v_uv).rgb * u_strength) * u_gain, 1.0);
})";

std::unique_ptr<Program> Make(const char* name, const char* body) {
    return Program::MakeNeeded(name, vertexShader, std::string(header) + body);
}

}  // namespace

Finish::Finish(bool hasWindow) : hasWindow_(hasWindow) {
    // Colours are final. Some drivers give a window that would convert them once more.
    if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
    glGenVertexArrays(1, &corner_);
    select_ = Make("select", brightShader);
    shrink_ = Make("shrink", shrinkShader);
    spread_ = Make("spread", spreadShader);
    grade_ = Make("grade", gradeShader);
    glowing_ = Make("glowing", glowingShader);
    const bool bright = epoxy_has_gl_extension("GL_EXT_color_buffer_half_float") ||
                        epoxy_has_gl_extension("GL_EXT_color_buffer_float") || epoxy_gl_version() >= 32;
    brightFormat_ = bright ? GL_RGBA16F : GL_RGBA8;  // then the glow is lost, and nothing else
}

Finish::~Finish() {
    for (Target* target : {&screen_, &scene_, &glow_[0], &glow_[1], &glow_[2]}) Free(*target);
    glDeleteVertexArrays(1, &corner_);
}

void Finish::Free(Target& target) {
    if (!target.texture) return;
    glDeleteFramebuffers(1, &target.framebuffer);
    glDeleteTextures(1, &target.texture);
    glDeleteRenderbuffers(1, &target.depth);
}

void Finish::Resize(Target& target, int width, int height, unsigned format, bool hasDepth) {
    if (target.width == width && target.height == height && target.format == format) return;
    Free(target);
    target = {0, 0, 0, width, height, format};
    glGenTextures(1, &target.texture);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, target.texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glGenFramebuffers(1, &target.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.texture, 0);
    if (!hasDepth) return;
    glGenRenderbuffers(1, &target.depth);
    glBindRenderbuffer(GL_RENDERBUFFER, target.depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, target.depth);
}

void Finish::Begin(const Renderer::Post& post, int screenWidth, int screenHeight, const Place& place, bool glows) {
    post_ = post;
    place_ = place;
    glows_ = glows && brightFormat_ == GL_RGBA16F;
    isDirect_ = !glows_ && post.temperature == 0 && post.exposure == 0;
    if (!hasWindow_) Resize(screen_, screenWidth, screenHeight, GL_RGBA8, true);
    glBindFramebuffer(GL_FRAMEBUFFER, screen_.framebuffer);
    glClearColor(0, 0, 0, 1);
    const bool hasBars = place.width != screenWidth || place.height != screenHeight;
    if (isDirect_ || hasBars) glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    if (isDirect_) return glViewport(place.x, place.y, place.width, place.height);

    for (int i = 0; i < levels && glows_; ++i) {
        const int part = 4 << i;
        Resize(glow_[i], std::max(1, (place.width + part - 1) / part), std::max(1, (place.height + part - 1) / part),
               brightFormat_);
    }
    Resize(scene_, place.width, place.height, glows_ ? brightFormat_ : GL_RGBA8, true);
    glBindFramebuffer(GL_FRAMEBUFFER, scene_.framebuffer);
    glViewport(0, 0, place.width, place.height);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Finish::Pass(const Program& program, const Target& from, unsigned framebuffer, const Place& place) {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(place.x, place.y, place.width, place.height);
    program.Use();
    program.Set("u_texel", 1.f / static_cast<float>(from.width), 1.f / static_cast<float>(from.height));
    program.SetUnit("u_from", 0);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, from.texture);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

int Finish::Show() {
    if (!isDirect_) Compose();
    if (!hasWindow_) glFinish();  // as a window would, so that pictures do not pile up
    return isDirect_ ? 0 : Calls(glows_);
}

void Finish::Compose() {
    glBindVertexArray(corner_);
    glDisable(GL_BLEND);
    if (glows_) {
        const auto pass = [&](const Program& program, const Target& from, const Target& to) {
            Pass(program, from, to.framebuffer, {0, 0, to.width, to.height});
        };
        pass(*select_, scene_, glow_[0]);
        for (int i = 1; i < levels; ++i) pass(*shrink_, glow_[i - 1], glow_[i]);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE);
        for (int i = levels - 1; i > 0; --i) pass(*spread_, glow_[i], glow_[i - 1]);
    }
    // Warm light has more red and less blue than white light of the same brightness.
    const float warmth = std::clamp(post_.temperature, -100.f, 100.f) / 100, light = std::exp2(post_.exposure);
    const Program& program = glows_ ? *glowing_ : *grade_;
    program.Use();
    program.Set("u_gain", light * (1 + 0.14f * warmth), light * (1 - 0.01f * std::abs(warmth)),
                light * (1 - 0.30f * warmth));
    program.Set("u_corner", static_cast<float>(place_.x), static_cast<float>(place_.y));
    if (glows_) {
        program.Set("u_strength", post_.bloomStrength);
        program.SetUnit("u_glow", 1);
        glActiveTexture(GL_TEXTURE1);
        glBindTexture(GL_TEXTURE_2D, glow_[0].texture);
    }
    glDisable(GL_BLEND);
    Pass(program, scene_, screen_.framebuffer, place_);
}

Pixels Finish::Read() {
    Pixels pixels{place_.width, place_.height, {}};
    if (hasWindow_ || !pixels.width) return {};
    const size_t row = static_cast<size_t>(pixels.width) * 4;
    std::vector<uint8_t> upwards(row * pixels.height);
    glBindFramebuffer(GL_FRAMEBUFFER, screen_.framebuffer);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(place_.x, place_.y, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
    pixels.rgba.resize(upwards.size());
    for (int y = 0; y < pixels.height; ++y)
        std::memcpy(&pixels.rgba[row * y], &upwards[row * (pixels.height - 1 - y)], row);
    return pixels;
}

}  // namespace engine::gl
