// Burns the picture away from its foot to its head while _Step goes from 0 to 1.
uniform vec4 _Color;  // of the glowing edge
uniform float _Step;
uniform float _Scale;  // of the holes
uniform float _Width;  // of the edge
vec4 Shade() {
    vec4 color = Sprite() * v_color;
    float holes = Noise(v_place * _Scale) * 0.65 + Noise(v_place * _Scale * 2.7) * 0.35;
    float rest = mix(holes, v_place.y, 0.4) - (_Step * (1.0 + 2.0 * _Width) - _Width);
    if (rest <= 0.0) return vec4(0.0);
    float glow = clamp(1.0 - rest / _Width, 0.0, 1.0);
    color.rgb *= 1.0 - 0.8 * glow;  // charred before it burns
    return color + vec4(_Color.rgb * glow * glow * color.a, 0.0);
}
