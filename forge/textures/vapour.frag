#version 300 es
// Drifting vapour for the air over a field: soft billows of every size, in grey. Seamless in both directions.
precision highp float;
precision highp int;

in vec2 v_uv;
out vec4 frag;

float chance(vec2 p) {
    uvec2 q = uvec2(ivec2(p) + 64) * uvec2(1597334677u, 3812015801u);
    uint x = (q.x ^ q.y) * 2246822519u;
    x ^= x >> 15;
    return float((x * 3266489917u) >> 8) / 16777216.0;
}

float noise(vec2 uv, float period, float salt) {
    vec2 p = uv * period, i = floor(p), f = p - i;
    f = f * f * f * (f * (f * 6.0 - 15.0) + 10.0);
    vec2 a = mod(i, period) + salt, b = mod(i + 1.0, period) + salt;
    return mix(mix(chance(a), chance(vec2(b.x, a.y)), f.x), mix(chance(vec2(a.x, b.y)), chance(b), f.x), f.y);
}

float billows(vec2 uv, float salt) {
    float sum = 0.0, share = 0.5, period = 4.0;
    for (int i = 0; i < 6; i++) {
        sum += share * noise(uv, period, salt);
        share *= 0.52;
        period *= 2.0;
    }
    return sum;
}

void main() {
    vec2 bent = v_uv + 0.07 * vec2(billows(v_uv, 11.0), billows(v_uv, 23.0));
    frag = vec4(vec3(smoothstep(0.22, 0.80, billows(bent, 0.0))), 1.0);
}
