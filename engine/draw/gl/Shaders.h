#pragma once
#include <string>

// clang-format off
// What all shaders of sprites share. A material's file defines `vec4 Shade()`: the colour at this point, weighted by
// its opacity. It finds here:
//   vec4 Sprite()              the picture at this point
//   vec4 SpriteAt(vec2 place)  the picture elsewhere: (0,0) is its lower left corner, (1,1) its upper right; clear beyond
//   vec2 v_place               this point, in the same measure
//   vec2 GraphicSize()         how large the graphic is, in canvas units
//   vec4 v_color               the graphic's colour, weighted by its opacity
//   float u_time               seconds
//   float Noise(vec2 p)        smooth noise from 0 to 1, about one hill a unit
// and its own uniforms, which are the properties of the material: "_Color", "_Step" and so on.
// clang-format on
namespace engine::gl {

inline constexpr int maxPictures = 4;  // that one batch can mix
inline constexpr int maskUnit = maxPictures, materialUnit = maskUnit + 1;

inline const std::string spriteVertex = R"(
layout(location = 0) in vec4 a_place;  // on the canvas from -1 to 1, and in the texture
layout(location = 1) in vec4 a_color;
out highp vec2 v_uv;
out vec4 v_color;
layout(location = 2) in vec2 a_order;  // which picture of the batch, and how near to the eye
#ifdef PICTURES
flat out int v_picture;
#endif
#ifdef RICH
layout(location = 3) in vec4 a_inside;  // place in the graphic, and in the mask's texture
layout(location = 4) in vec4 a_area;
out highp vec2 v_place;
out highp vec2 v_mask;
flat out highp vec4 v_area;
#endif
void main() {
    gl_Position = vec4(a_place.xy, a_order.y, 1.0);
    v_uv = a_place.zw;
    v_color = a_color;
#ifdef PICTURES
    v_picture = int(a_order.x);
#endif
#ifdef RICH
    v_place = a_inside.xy;
    v_mask = a_inside.zw;
    v_area = a_area;
#endif
})";

inline const std::string spriteFragment = R"(
precision mediump float;
in highp vec2 v_uv;
in vec4 v_color;
out vec4 o_color;
uniform sampler2D u_picture0, u_picture1, u_picture2, u_picture3;
uniform highp float u_time;
uniform highp float u_pixelsPerUnit;
#ifdef PICTURES
flat in int v_picture;
vec4 Picture(highp vec2 uv) {
#if PICTURES > 3
    if (v_picture == 3) return texture(u_picture3, uv);
#endif
#if PICTURES > 2
    if (v_picture == 2) return texture(u_picture2, uv);
#endif
    if (v_picture == 1) return texture(u_picture1, uv);
    return texture(u_picture0, uv);
}
#else
vec4 Picture(highp vec2 uv) { return texture(u_picture0, uv); }
#endif
vec4 Sprite() { return Picture(v_uv); }
#ifdef RICH
in highp vec2 v_place;
in highp vec2 v_mask;
flat in highp vec4 v_area;
uniform sampler2D u_mask;
uniform highp vec4 u_maskPart;
uniform float u_maskMode;  // 0: no mask, 1: seen inside, -1: seen outside
vec4 SpriteAt(highp vec2 place) {
    highp vec2 inside = step(vec2(0.0), place) * step(place, vec2(1.0));
    highp vec2 uv = v_area.xy + vec2(place.x, 1.0 - place.y) * v_area.zw;
    return Picture(uv) * (inside.x * inside.y);
}
highp vec2 GraphicSize() {
    highp vec2 across = dFdx(v_place), up = dFdy(v_place);
    return 1.0 / (vec2(length(vec2(across.x, up.x)), length(vec2(across.y, up.y))) * u_pixelsPerUnit + 0.00001);
}
highp float Hash(highp vec2 p) {
    p = fract(p * vec2(0.1031, 0.1030) + 0.07);
    p += dot(p, p.yx + 33.33);
    return fract((p.x + p.y) * p.x * 7.31);
}
float Noise(highp vec2 p) {
    highp vec2 cell = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(Hash(cell), Hash(cell + vec2(1.0, 0.0)), f.x),
               mix(Hash(cell + vec2(0.0, 1.0)), Hash(cell + vec2(1.0, 1.0)), f.x), f.y);
}
float Masked() {
    if (u_maskMode == 0.0) return 1.0;
    highp vec2 inside = step(u_maskPart.xy, v_mask) * step(v_mask, u_maskPart.xy + u_maskPart.zw);
    float cover = texture(u_mask, v_mask).a * inside.x * inside.y;
    return u_maskMode > 0.0 ? cover : 1.0 - cover;
}
#endif
)";

// For what only hides.
inline const std::string emptyFragment = "void main() {}\n";

inline const std::string plainShade = "vec4 Shade() { return Sprite() * v_color; }\n";
inline const std::string plainMain = "void main() { o_color = Shade(); }\n";
inline const std::string richMain = "void main() { o_color = Shade() * Masked(); }\n";

}  // namespace engine::gl
