#version 300 es
// Puts a painted icon into the colour of the glass it lies on.
precision highp float;

in vec2 v_uv;
in vec4 v_color;
out vec4 frag;

uniform vec4 tint;                  // = 0.55 0.78 1 1

vec4 drawn();

void main() {
    vec4 c = drawn();
    float light = dot(c.rgb / max(c.a, 1e-4), vec3(0.30, 0.59, 0.11));
    frag = vec4(min(tint.rgb * (0.45 + 0.85 * light), 1.0) * c.a, c.a);
}
