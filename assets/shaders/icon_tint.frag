#version 300 es
// Gives a painted icon one colour and keeps its light and shade.
precision highp float;

in vec2 v_uv;
in vec4 v_color;
out vec4 frag;

uniform vec4 tint;                  // = 1 1 1 1

vec4 drawn();

void main() {
    vec4 c = drawn();
    vec3 own = c.rgb / max(c.a, 1e-4);
    float light = clamp(0.28 + 0.9 * max(own.r, max(own.g, own.b)), 0.0, 1.15);
    float alpha = c.a * tint.a;
    frag = vec4(min(tint.rgb * light, 1.0) * alpha, alpha);
}
