#version 300 es
// The light that a devourer bends around itself: what lies behind its square is drawn toward the middle and turned.
precision highp float;

in vec2 v_uv, v_screen;
in vec4 v_color;
out vec4 frag;

uniform sampler2D backdrop;
uniform float strength;             // how far light is moved, in sides of the square
uniform float radius;               // of the lens, in sides of the square
uniform float swirl;                // radians in the middle
uniform float chroma;               // how far the colours part
uniform float rim;
uniform vec3  rim_color;
uniform float stretch; // = 1       along the heading
uniform vec2  heading; // = 1 0
uniform float intensity; // = 1

vec3 behind(vec2 at, mat2 to_screen) { return textureLod(backdrop, v_screen + to_screen * (at - v_uv), 0.0).rgb; }

void main() {
    mat2 to_screen = mat2(dFdx(v_screen.x) / dFdx(v_uv.x), 0.0, 0.0, dFdy(v_screen.y) / dFdy(v_uv.y));
    vec2 p = v_uv - 0.5, ahead = normalize(heading + vec2(1e-5, 0.0));
    p -= ahead * dot(p, ahead) * (1.0 - 1.0 / stretch);
    float d = length(p) / radius;
    frag = vec4(0.0);
    if (d > 1.0) return;

    float depth = (1.0 - d) * (1.0 - d), turn = swirl * intensity * depth, c = cos(turn), s = sin(turn);
    vec2 way = d > 0.0 ? p / (d * radius) : vec2(1.0, 0.0);
    vec2 from = 0.5 + mat2(c, s, -s, c) * (v_uv - 0.5) + way * strength * intensity * sin(d * 3.14159) * 2.0;
    vec2 apart = way * chroma * smoothstep(0.75, 1.0, d);               // the colours part at the rim only
    vec3 light = vec3(behind(from + apart, to_screen).r, behind(from, to_screen).g, behind(from - apart, to_screen).b);
    light *= mix(0.5, 1.0, smoothstep(0.0, 0.6, d));

    float off = (d - 0.92) * 75.0, halo = (d - 0.92) * 14.0, cover = 1.0 - smoothstep(0.92, 1.0, d);
    float edge = (0.5 * exp(-off * off) + 0.08 * exp(-halo * halo)) * rim * intensity;
    frag = vec4(light * cover + rim_color * edge, cover) * v_color.a;
}
