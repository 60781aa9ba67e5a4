// Turns the picture _OtherTex into the graphic's own one, outwards from _Pos, while _Step goes from 0.08 to 1.3.
uniform sampler2D _OtherTex;
uniform highp vec4 _OtherTexUV;  // its part of the texture
uniform vec4 _Color;             // of the glowing edge
uniform vec2 _Pos;
uniform float _Scale;  // of the ragged edge
uniform float _Width;
uniform float _Step;
vec4 Shade() {
    vec4 now = Sprite() * v_color;
    vec4 before = texture(_OtherTex, _OtherTexUV.xy + vec2(v_place.x, 1.0 - v_place.y) * _OtherTexUV.zw) * v_color;
    float ragged = (Noise(v_place * _Scale) - 0.5) * 0.2 + (Noise(v_place * _Scale * 0.3) - 0.5) * 0.25;
    float beyond = distance(v_place, _Pos) + ragged - _Step * 0.85 + _Width;
    vec4 color = beyond > 0.0 ? before : now;
    float glow = clamp(1.0 - abs(beyond) / _Width, 0.0, 1.0);
    return color + vec4(_Color.rgb * glow * glow * color.a, 0.0);
}
