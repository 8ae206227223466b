// Deep space: an arm of the galaxy with its dust, faint coloured gas, and stars that stay sharp at any size.

#include "light.glsl"

in vec3 ray;

uniform float lens_r;         //         a black hole's shadow radius at the scene's origin: it bends the sky; 0: none
uniform vec4 stand;         // = 0 0 0 1     where in the galaxy one stands, as a turn of its sky

// Gradient noise that never moves, about -1..1.
float slope(uint h, vec3 d) {
    h ^= h >> 15; h *= 2246822507u; h ^= h >> 15;
    return dot(vec3(uvec3(h >> 2, h >> 12, h >> 22) & 1023u) * (2.0 / 1023.0) - 1.0, d);
}

float still(vec3 p, uint key) {
    vec3 i = floor(p), f = p - i;
    uvec3 a = uvec3(ivec3(i)) * uvec3(2654435761u, 2246822519u, 3266489917u);
    uvec3 b = a + uvec3(2654435761u, 2246822519u, 3266489917u);
    vec3 w = f * f * f * (f * (f * 6.0 - 15.0) + 10.0);
    uint ka = key ^ a.z, kb = key ^ b.z;
    vec4 lo = vec4(slope(a.x ^ a.y ^ ka, f), slope(b.x ^ a.y ^ ka, f - vec3(1, 0, 0)),
                   slope(a.x ^ b.y ^ ka, f - vec3(0, 1, 0)), slope(b.x ^ b.y ^ ka, f - vec3(1, 1, 0)));
    vec4 hi = vec4(slope(a.x ^ a.y ^ kb, f - vec3(0, 0, 1)), slope(b.x ^ a.y ^ kb, f - vec3(1, 0, 1)),
                   slope(a.x ^ b.y ^ kb, f - vec3(0, 1, 1)), slope(b.x ^ b.y ^ kb, f - vec3(1, 1, 1)));
    vec4 z = mix(lo, hi, w.z);
    vec2 y = mix(z.xy, z.zw, w.y);
    return mix(y.x, y.y, w.x) * 1.25;
}

const vec3 POLE = vec3(-0.431, 0.877, 0.213);      // axis of the galaxy's plane
const vec3 CORE = vec3(-0.560, -0.400, -0.725);    // toward its bright heart

// One layer of stars on the faces of a cube, at most one in a cell; the rows are shifted so that no grid shows.
vec3 stars(vec3 f, uint face, float grid, float share, float dim, float bright, float pix) {
    float room = smoothstep(5.0, 11.0, 2.0 / (grid * pix));          // too crowded for the picture's size: fade
    if (room <= 0.0) return vec3(0.0);
    vec2 g = (f.xy * 0.5 + 0.5) * grid;
    uint row = scramble(uint(g.y) * 2246822519u ^ (face + uint(grid)) * 3266489917u);
    float slide = 8.0 * unit(row);
    vec2 cell = floor(g + vec2(slide, 0.0));
    uint h = scramble(uint(cell.x) * 2654435761u ^ row);
    if (unit(h) > share) return vec3(0.0);
    h = scramble(h);
    vec3 r = vec3(uvec3(h, h >> 10, h >> 20) & 1023u) * (1.0 / 1023.0);
    vec3 s = vec3((cell + 0.16 + 0.68 * r.xy - vec2(slide, 0.0)) / grid * 2.0 - 1.0, f.z);
    float away = length(normalize(f) - normalize(s)) / pix;
    float light = (dim + bright * pow(r.z, 5.0)) * room;
    float hue = unit(scramble(h));
    vec3 tint = hue < 0.6 ? mix(vec3(1.0, 0.60, 0.32), vec3(1.0, 0.95, 0.86), hue / 0.6)
                          : mix(vec3(0.92, 0.95, 1.0), vec3(0.45, 0.66, 1.0), hue * 2.5 - 1.5);
    float point = exp(-away * away * 0.75);
    float halo = 0.09 * light * light / (1.0 + 0.3 * away * away) * (1.0 - smoothstep(4.0, 20.0, away));
    return light * mix(tint, vec3(1.0), 0.5 * point) * point + tint * tint * halo;
}

void main() {
    vec3 d = normalize(ray);
    float pix = 0.7 * max(length(dFdx(d)), length(dFdy(d)));
    float bend = 0.0;
    if (lens_r > 0.0) {
        // starlight passes the hole on a bent path
        float far = length(camera), ca = -dot(d, camera) / far;
        vec3 off = d + camera * (ca / far);
        float sa = length(off), b = far * sa / lens_r;
        if (ca > -0.2 && b > 1.0) bend = (0.77 / b + 0.5 / (b * b * b * b)) * (0.5 + 0.5 * ca) / (1.0 + 0.03 * b * b);
        vec3 aside = off - d * dot(off, d);
        d = normalize(d - aside * (tan(bend) / max(length(aside), 1e-5)));
    }
    d += 2.0 * cross(stand.xyz, cross(stand.xyz, d) + stand.w * d);

    float lat = dot(d, POLE), heart = max(dot(d, CORE), 0.0);
    heart *= heart * heart;
    // clouds, coarse to fine, each carried along by the one before
    float w = 0.55 * sin(3.1 * d.x + 1.7 * sin(2.3 * d.z + 0.6)) * cos(2.6 * d.y - 1.9 * d.z + 0.4);
    float a = still(d * 4.7 + w * 0.9, 12u);
    float b = still(d * 10.9 + a * 0.8, 13u);
    float c = quality > 0 ? still(d * 25.0 + b * 0.8, 14u) : 0.0;
    float e = quality > 1 ? still(d * 58.0 + c * 0.8, 15u) : 0.0;
    float cloud = 0.5 * w + 0.55 * a + 0.40 * b + 0.28 * c + 0.18 * e;
    float y = lat + 0.05 * w + 0.025 * a, arm = exp(-y * y / 0.020), veil = exp(-y * y / 0.12);
    // dust, thickest along the middle of the arm
    float dust = -0.45 * a + 0.42 * b + 0.36 * c + 0.26 * e + 0.42 * exp(-y * y / 0.0035) - 0.05;
    dust = smoothstep(-0.15, 0.75, dust) * (0.25 + 0.75 * veil);

    vec3 gas = arm * exp2(1.6 * cloud) * mix(vec3(0.110, 0.150, 0.300), vec3(0.560, 0.350, 0.240), heart);
    gas += veil * exp2(2.4 * cloud) * vec3(0.014, 0.032, 0.075);
    gas += (0.25 + veil) * vec3(0.000, 0.100, 0.135) * smoothstep(-0.05, 0.75, w + 0.35 * b + 0.25 * c);
    gas += (0.10 + arm) * vec3(0.300, 0.030, 0.130) * smoothstep(0.05, 0.85, -w - 0.5 * a + 0.35 * c + 0.2 * e);
    gas *= exp(vec3(-2.0, -2.4, -2.8) * dust);
    vec3 sky = vec3(1.009, 1.013, 1.021) - exp(-gas * 0.9 / (1.0 + 5.0 * bend));

    vec3 m = abs(d);
    vec3 f = m.x > max(m.y, m.z) ? d.yzx : m.y > m.z ? d.zxy : d;       // z: the cube face that is looked at
    uint face = (m.x > max(m.y, m.z) ? 0u : m.y > m.z ? 2u : 4u) + (f.z > 0.0 ? 1u : 0u);
    f /= abs(f.z);
    float crowd = clamp(0.35 + 0.3 * veil + 0.6 * arm * exp2(cloud) - 0.9 * dust, 0.04, 1.0);
    vec3 points = stars(f, face, 240.0, 0.75 * crowd, 0.10, 0.25, pix);
    points += stars(f, face, 131.0, 0.8 * crowd, 0.15, 0.50, pix);
    points += stars(f, face, 57.0, 0.25 + 0.4 * crowd, 0.22, 0.90, pix * 1.05);
    points += stars(f, face, 21.0, 0.5, 0.30, 1.40, pix * 1.25);
    points += stars(f, face, 7.0, 0.55, 0.80, 2.60, pix * 1.7);
    sky = 1.0 - (1.0 - sky) * exp(-points * 1.2 / (1.0 + 9.0 * bend));

    uvec2 q = uvec2(gl_FragCoord.xy);
    sky += (unit(scramble(q.x * 2654435761u ^ q.y * 2246822519u)) - 0.5) * (1.2 / 255.0);
    frag = vec4(sky, 1.0);
}
