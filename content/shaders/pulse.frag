// Brightens and dims, to draw the eye.
uniform vec4 _Color;
uniform float _Speed;
vec4 Shade() {
    vec4 color = Sprite() * v_color;
    return vec4(color.rgb * (1.0 + _Color.rgb * (0.5 + 0.5 * sin(u_time * _Speed))), color.a);
}
