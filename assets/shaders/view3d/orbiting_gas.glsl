// Gas on its way round a heavy body.

// Noise on a ring: x goes round (0..1, closed, `cells` cells), y outward.
float ripple(vec2 p, int cells, uint key) {
    float x = fract(p.x) * float(cells);
    vec2 i = floor(vec2(x, p.y)), f = vec2(x, p.y) - i;
    uint x0 = uint(int(i.x) % cells), x1 = uint((int(i.x) + 1) % cells), y0 = uint(int(i.y));
    vec2 w = f * f * (3.0 - 2.0 * f);
    uvec4 h = uvec4(x0, x1, x0, x1) * 2654435761u ^ uvec4(y0, y0, y0 + 1u, y0 + 1u) * 2246822519u ^ key;
    h ^= h >> 15; h *= 2246822507u; h ^= h >> 15;
    vec4 gx = vec4(h & 65535u) * (2.0 / 65535.0) - 1.0, gy = vec4(h >> 16) * (2.0 / 65535.0) - 1.0;
    vec4 v = gx * (f.x - vec4(0, 1, 0, 1)) + gy * (f.y - vec4(0, 0, 1, 1));
    vec2 m = mix(v.xz, v.yw, w.x);
    return mix(m.x, m.y, w.y) * 1.5;
}

// Turbulent gas that circles faster the nearer it is. Patterns are born every few seconds, get sheared, and fade
// before they are wound up; two of them overlap at any time.
// r: radius / inner radius, turn: angle 0..1, flow: time, foot: one pixel / radius (fine threads fade before they flicker).
float gas(float r, float turn, float flow, uint key, int octaves, float foot) {
    float y = log(r) * 7.0, rate = 1.0 / (r * sqrt(r)), born = floor(flow / 4.0), sum = 0.0, norm = 0.0;
    vec3 seen = 1.0 - smoothstep(0.25, 0.9, foot * 7.0 * vec3(2.6, 6.5, 17.0));
    for (int i = 0; i < 2; i++) {
        float age = 0.5 * (flow / 4.0 - born + float(i)), weight = 1.0 - abs(2.0 * age - 1.0);
        uint k = key + uint((int(born) + 21 - i) % 21) * 977u;
        float a = turn + (0.35 + age) * rate * 1.6;
        float v = ripple(vec2(a, y), 5, k);
        if (octaves > 1 && seen.x > 0.0) v += ripple(vec2(a, y * 2.6 + 3.1), 11, k + 5u) * 0.75 * seen.x;
        if (octaves > 2 && seen.y > 0.0) v += ripple(vec2(a, y * 6.5 + 7.7), 23, k + 9u) * 0.6 * seen.y;
        if (octaves > 3 && seen.z > 0.0) v += ripple(vec2(a, y * 17.0 + 1.3), 51, k + 13u) * 0.5 * seen.z;
        sum += v * weight; norm += weight * weight;
    }
    return sum * inversesqrt(norm);
}
