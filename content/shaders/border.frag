// A precious frame: light runs along it.
uniform vec4 _Color;
uniform float _Speed;
uniform float _Power;
vec4 Shade() {
    vec4 color = Sprite() * v_color;
    highp vec2 from = v_place - 0.5, size = GraphicSize();
    // Around the frame once from 0 to 1, without the cost of an angle.
    highp float way = from.x / (abs(from.x) + abs(from.y) + 0.001);
    way = from.y < 0.0 ? 0.75 - way * 0.25 : 0.25 + way * 0.25;
    // Two runners, each with a tail.
    float runner = fract(2.0 * (way - u_time * _Speed));
    float light = smoothstep(0.35, 0.92, runner) * (1.0 - smoothstep(0.92, 1.0, runner)) + 0.15;
    highp vec2 edge = (0.5 - abs(from)) * size;
    float frame = clamp(1.4 - min(edge.x, edge.y) / 13.0, 0.0, 1.0);
    return color + vec4(_Color.rgb * light * frame * _Power * color.a, 0.0);
}
