// Boiling noise and the colour of glowing matter.

uniform float motion_scale;   // = 1     0: stands still

// One lattice point's share: its slope turns with time, so the field boils in place.
float knot(uint h, vec3 d, vec2 turn) {
    h ^= h >> 15; h *= 2246822507u; h ^= h >> 15;
    vec3 g = vec3(uvec3(h >> 2, h >> 12, h >> 22) & 1023u) * (2.0 / 1023.0) - 1.0;
    return dot(g * turn.x + (g.yzx - g.zxy) * turn.y, d);
}

// Boiling gradient noise, about -1..1. turn = (cos, sin) of a phase.
float churn(vec3 p, uint key, vec2 turn) {
    vec3 i = floor(p), f = p - i;
    uvec3 a = uvec3(ivec3(i)) * uvec3(2654435761u, 2246822519u, 3266489917u);
    uvec3 b = a + uvec3(2654435761u, 2246822519u, 3266489917u);
    vec3 w = f * f * f * (f * (f * 6.0 - 15.0) + 10.0);
    uint ka = key ^ a.z, kb = key ^ b.z;
    vec4 lo = vec4(knot(a.x ^ a.y ^ ka, f, turn),
                   knot(b.x ^ a.y ^ ka, f - vec3(1, 0, 0), turn),
                   knot(a.x ^ b.y ^ ka, f - vec3(0, 1, 0), turn),
                   knot(b.x ^ b.y ^ ka, f - vec3(1, 1, 0), turn));
    vec4 hi = vec4(knot(a.x ^ a.y ^ kb, f - vec3(0, 0, 1), turn),
                   knot(b.x ^ a.y ^ kb, f - vec3(1, 0, 1), turn),
                   knot(a.x ^ b.y ^ kb, f - vec3(0, 1, 1), turn),
                   knot(b.x ^ b.y ^ kb, f - vec3(1, 1, 1), turn));
    vec4 z = mix(lo, hi, w.z);
    vec2 y = mix(z.xy, z.zw, w.y);
    return mix(y.x, y.y, w.x) * 1.25;
}

// A phase as (cos, sin). Every period used here divides seven hours, so nothing jumps when the clock starts over.
vec2 phase(float period) {
    float a = 6.2831853 * fract(time * motion_scale / period);
    return vec2(cos(a), sin(a));
}

// The deep, saturated shade of a star's colour. Light is poured through it, so it dims into glowing colour, not into grey.
vec3 shade(vec3 c, float depth) {
    c.g = max(c.g, min(c.r, c.b));
    float low = min(c.r, c.b), hot = smoothstep(0.0, 0.45, c.b - c.r);
    float gold = smoothstep(0.45, 0.62, low) * (1.0 - smoothstep(0.72, 0.90, low)), pale = smoothstep(0.50, 0.95, low);
    vec3 deep = pow(max(c, 0.015), vec3(mix(2.8 + 4.1 * low * low, 1.9, hot) * depth));
    deep *= mix(mix(vec3(1.0), vec3(1.0, 0.70, 0.36), pale) * vec3(1.0, 1.0 + 0.12 * gold, 1.0 - 0.08 * gold), vec3(1.0), hot);
    deep.r = max(deep.r, 0.42 * hot * deep.g);       // blue brightens through steel to white, never through cyan
    return deep;
}
