#version 300 es
// The light of a star on the dust between its worlds: a soft glow that reaches over the whole system, with lanes that
// wind round the star. The sky behind it sinks into the dark, so that light and worlds stand out.
precision highp float;
precision highp int;

in vec2 v_uv;      // 0..1 across the square, y down
in vec4 v_color;   // tint and opacity of the control
out vec4 frag;     // premultiplied; what lies above is light, alpha only darkens the sky

uniform vec3  col;           // of the star's light
uniform float core;          // drawn radius of the star, in half sides of the square
uniform float strength;      // = 1
uniform float seed;          // 0..96
uniform float motion_scale;  // 0 = stand still
uniform int   quality;       // 0 low, 1 full
uniform float time;          // seconds; may be wrapped at any multiple of 900

const uvec3 WEAVE = uvec3(0x9E3779B1u, 0x6C8E9CF5u, 0xB5297A4Du);
uint salt = 0u;

float lattice(uint h) {
    h *= 0x7A3F51E5u; h ^= h >> 15; h *= 0x5C9D6A2Bu;
    return float(h >> 8) * (2.0 / 16777216.0) - 1.0;
}

// Smooth noise, -1..1. Repeats after 64 cells.
float noise(vec3 p) {
    vec3 c = floor(p), f = p - c;
    uvec3 a = uvec3(ivec3(c)) & 63u, b = (a + 1u) & 63u;
    a *= WEAVE; b *= WEAVE;
    a.z ^= salt; b.z ^= salt;
    f = f * f * (3.0 - 2.0 * f);
    vec4 n = vec4(mix(lattice(a.x ^ a.y ^ a.z), lattice(b.x ^ a.y ^ a.z), f.x),
                  mix(lattice(a.x ^ b.y ^ a.z), lattice(b.x ^ b.y ^ a.z), f.x),
                  mix(lattice(a.x ^ a.y ^ b.z), lattice(b.x ^ a.y ^ b.z), f.x),
                  mix(lattice(a.x ^ b.y ^ b.z), lattice(b.x ^ b.y ^ b.z), f.x));
    n.xy = mix(n.xz, n.yw, f.y);
    return mix(n.x, n.y, f.z);
}

vec2 turn(vec2 v, float a) { float c = cos(a), s = sin(a); return vec2(c * v.x - s * v.y, s * v.x + c * v.y); }

void main() {
    vec2 p = v_uv * 2.0 - 1.0;
    float d = max(length(p), 1e-4);
    frag = vec4(0.0);
    if (d > 1.0) return;

    salt = uint(seed * 8.0 + 0.5) * 0x68E31DA5u + 0x1B56C4E9u;
    float cycle = fract(time / 900.0) * motion_scale, edge = 1.0 - d * d;
    edge *= edge;

    // Shafts of light near the star, dust farther out. Inner dust runs ahead, so the lanes are spirals.
    float x = d / max(core, 0.01);
    float glare = exp(-0.36 * x), wide = exp(-3.4 * d), far = exp(-1.5 * d);
    vec2 u = turn(p / d, 1.3 * log(d) - cycle * 6.28318531);
    float lane = noise(vec3(u * 1.6, 3.4 * log(d) + 4.0));
    float wisp = noise(vec3(u * 3.7 + lane, 9.0 * d + 0.8 * lane));
    float grain = quality > 0 ? noise(vec3(u * 9.0 + wisp, 21.0 * d)) : 0.0;
    float dust = max(0.6 + 0.7 * lane + 0.45 * wisp + 0.25 * grain, 0.0);
    float shaft = 0.8 + 0.5 * noise(vec3(turn(p / d, cycle * 6.28318531) * 4.2, cycle * 64.0));

    vec3 warm = col * col, cold = mix(col, vec3(0.16, 0.42, 1.0), 0.75);     // far out the dust is ice
    vec3 light = warm * (0.62 * glare * shaft + 0.11 * wide)
               + (warm * 0.14 * wide + cold * 0.15 * far * smoothstep(0.15, 0.7, d)) * dust * smoothstep(0.6, 4.0, x);
    frag.a = 0.8 * (1.0 - d) * v_color.a;
    light *= edge * strength * (1.0 - 0.62 * smoothstep(0.05, 0.16, core));     // a star that fills the view outshines it

    // a grain of noise, so that wide light shows no steps
    uint h = uint(gl_FragCoord.x) * WEAVE.x ^ uint(gl_FragCoord.y) * WEAVE.y;
    frag.rgb = max(light + lattice(h) * 0.0025 * smoothstep(0.0, 0.02, edge), 0.0) * v_color.rgb * v_color.a;
}
