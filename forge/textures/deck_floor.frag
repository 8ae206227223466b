#version 300 es
// The floor of the mothership's deck: titanium plates, brushed, bolted at the corners, with raised studs to walk on.
// Seamless in both directions.
precision highp float;
precision highp int;

const float PLATES = 2.0;           // on a side

in vec2 v_uv;
out vec4 frag;

uniform vec2 size;

float chance(vec2 p) {
    uvec2 q = uvec2(ivec2(p) + 64) * uvec2(1597334677u, 3812015801u);
    uint x = (q.x ^ q.y) * 2246822519u;
    x ^= x >> 15;
    return float((x * 3266489917u) >> 8) / 16777216.0;
}

float noise(vec2 p, vec2 period) {
    vec2 i = floor(p), f = smoothstep(0.0, 1.0, p - i);
    float a = chance(mod(i, period)), b = chance(mod(i + vec2(1, 0), period)), c = chance(mod(i + vec2(0, 1), period)), d = chance(mod(i + 1.0, period));
    return mix(mix(a, b, f.x), mix(c, d, f.x), f.y);
}

float height(vec2 uv) {
    vec2 at = fract(uv * PLATES), gap = 0.5 - abs(at - 0.5), stud = abs(fract(uv * 16.0 + 0.5 * mod(floor(uv.yx * 16.0), 2.0).x * vec2(1, 0)) - 0.5);
    float joint = min(gap.x, gap.y), corner = length(gap - 0.07);
    float h = 0.5 * smoothstep(0.008, 0.022, joint);
    h += 0.10 * smoothstep(0.20, 0.14, length(stud * vec2(0.55, 1.6))) * smoothstep(0.13, 0.16, joint);
    h += 0.12 * smoothstep(0.020, 0.014, corner) - 0.10 * smoothstep(0.008, 0.004, corner);
    return h;
}

void main() {
    vec2 e = 1.0 / size, plate = mod(floor(v_uv * PLATES), PLATES);
    vec2 slope = vec2(height(v_uv + vec2(e.x, 0)) - height(v_uv - vec2(e.x, 0)), height(v_uv + vec2(0, e.y)) - height(v_uv - vec2(0, e.y)));
    float across = mod(plate.x + plate.y, 2.0);
    vec2 grain = across > 0.5 ? v_uv * vec2(8, 256) : v_uv * vec2(256, 8), period = across > 0.5 ? vec2(8, 256) : vec2(256, 8);
    vec3 c = mix(vec3(0.20, 0.24, 0.31), vec3(0.27, 0.32, 0.40), chance(plate + 7.0));
    c *= 0.90 + 0.14 * noise(grain, period) + 0.10 * noise(v_uv * 6.0, vec2(6));
    c *= 1.0 - 2.4 * dot(slope, normalize(vec2(1.0, 1.2)));                    // light from the upper left
    c = mix(vec3(0.05, 0.07, 0.10), c, smoothstep(0.0, 0.35, height(v_uv)));
    frag = vec4(clamp(c, 0.0, 1.0), 1.0);
}
