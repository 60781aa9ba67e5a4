// A ring of light that opens and fades while _Step goes from 0 to 1.
uniform vec4 _Color;
uniform float _Step;
vec4 Shade() {
    highp vec2 from = v_place * 2.0 - 1.0;
    float radius = length(from);
    float ring = clamp(1.0 - abs(radius - _Step * 0.9) / 0.12, 0.0, 1.0);
    float heart = max(1.0 - radius * (1.0 + 3.0 * _Step), 0.0);
    float light = (ring * ring + heart * heart) * (1.0 - _Step) * min(_Step * 8.0, 1.0);
    return vec4(_Color.rgb * v_color.rgb * light, 0.0);
}
