// A round light, brightest in the middle; it needs no picture.
uniform vec4 _Color;
uniform float _Speed;  // of its pulse
uniform float _Pulse;  // how much of it comes and goes
vec4 Shade() {
    highp vec2 from = v_place * 2.0 - 1.0;
    float light = max(1.0 - dot(from, from), 0.0);
    light *= light * (1.0 - _Pulse * (0.5 + 0.5 * sin(u_time * _Speed)));
    return vec4(_Color.rgb * v_color.rgb * light * _Color.a, 0.0);
}
