// Without life: a dead card, a frozen one, a button that can't be pressed.
uniform float _Amount;  // of grey
uniform float _Light;
uniform vec4 _Color;  // of the grey, as its difference from white
vec4 Shade() {
    vec4 color = Sprite() * v_color;
    float light = dot(color.rgb, vec3(0.30, 0.59, 0.11));
    return vec4(mix(color.rgb, light * (1.0 + _Color.rgb), _Amount) * _Light, color.a);
}
