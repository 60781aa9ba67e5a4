// Without life: a dead card, a button that can't be pressed.
uniform float _Amount;  // of grey
uniform float _Light;
vec4 Shade() {
    vec4 color = Sprite() * v_color;
    float light = dot(color.rgb, vec3(0.30, 0.59, 0.11));
    return vec4(mix(color.rgb, vec3(light), _Amount) * _Light, color.a);
}
