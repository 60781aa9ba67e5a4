// Light around a card, and a gleam that wanders over its frame.
uniform vec4 _Color;
uniform float _Reach;  // of the light beyond the card, in canvas units
uniform float _Corner;
uniform float _Speed;  // of its breath
vec4 Shade() {
    vec4 color = SpriteAt(v_place) * v_color;
    highp vec2 size = GraphicSize();
    highp vec2 corner = abs(v_place - 0.5) * size - size * 0.5 + _Corner;
    float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - _Corner;
    // A gleam that wanders over the frame only.
    float wave = smoothstep(0.7, 1.0, sin((v_place.x + v_place.y) * 3.0 - u_time * _Speed * 0.7));
    color.rgb += _Color.rgb * color.a * clamp(1.0 + outside / 14.0, 0.0, 1.0) * (0.15 + wave);
    // Inwards it fades faster, for frames with a hole.
    float light = clamp(1.0 - (outside > 0.0 ? outside / _Reach : -outside * 2.5 / _Reach), 0.0, 1.0);
    float breath = 0.8 + 0.2 * sin(u_time * _Speed);
    return color + vec4(_Color.rgb * light * light * breath * _Color.a * v_color.a * (1.0 - color.a), 0.0);
}
