// Turns the picture about its middle, and the middle faster than the rim.
uniform float _Speed;
uniform float _Twist;
vec4 Shade() {
    highp vec2 from = v_place - 0.5;
    float radius = length(from);
    highp float angle = u_time * _Speed + _Twist * max(0.5 - radius, 0.0);
    highp float s = sin(angle), c = cos(angle);
    vec4 color = SpriteAt(vec2(c * from.x - s * from.y, s * from.x + c * from.y) + 0.5);
    return color * v_color * (1.0 - smoothstep(0.42, 0.5, radius));
}
