// Photosphere of a star: boiling cells at every size, great currents, spots in bright surroundings, a cooler rim.

#include "light.glsl"
#include "plasma.glsl"

in vec3 eye;
in vec3 ray;

uniform vec3 star_col;
uniform float gran_scale;     //         cells per radius
uniform float gran_amt;       //         0, without spots: a made sun
uniform float spot_amt;
uniform float seed;
uniform float dark;           //         0.5: dim, with weather in bands; 1: burnt out
uniform float brightness;     // = 1
uniform float limb;           // = 0.6   how much the rim darkens
uniform float scan_band;      // = -3    height of the scan line; -3: none

// Magnetic regions: where spots gather.
const int REGIONS = 6;
const vec2 AROUND[6] = vec2[6](vec2(1.0, 0.0), vec2(-0.5, 0.87), vec2(-0.5, -0.87), vec2(0.5, 0.87), vec2(-1.0, 0.0), vec2(0.5, -0.87));

vec3 region(int i, uint key, vec2 twist, out uint h) {
    h = scramble(key + uint(i) * 2654435761u);
    vec3 g = vec3(uvec3(h, h >> 10, h >> 20) & 1023u) * (1.0 / 1023.0);
    float lat = (0.10 + 0.45 * g.y) * ((i & 1) == 0 ? 1.0 : -1.0);
    vec2 a = AROUND[i] + 0.8 * (g.xz - 0.5);
    return normalize(vec3(a.x * twist.x - a.y * twist.y, lat, a.x * twist.y + a.y * twist.x));
}

const mat3 TURN = mat3(0.36, 0.48, -0.80, -0.80, 0.60, 0.0, 0.48, 0.64, 0.60);

// Folds noise into rounded cells with narrow dark seams.
float bubble(float n) { return sqrt(n * n + 0.003) * 1.8 - 0.42; }

void main() {
    // the exact sphere, cut out of the mesh that covers it
    vec3 d = normalize(ray), near = eye - d * dot(eye, d);
    float miss = length(near), pix = max(length(dFdx(near)), length(dFdy(near)));
    float cover = clamp((1.0 - miss) / pix + 0.5, 0.0, 1.0);
    if (cover <= 0.0) discard;
    float mu = sqrt(max(1.0 - miss * miss, 0.0)), rim = 1.0 - mu;
    vec3 n = normalize(near - d * mu);
    float foot = pix / max(mu, 0.12);                // one pixel on the surface, in radii

    uint key = seed_key(seed);
    float hot = smoothstep(0.0, 0.45, star_col.b - star_col.r);

    // currents, then cells from coarse to fine; each generation fades before it gets smaller than the pixels
    vec3 p = n * gran_scale;
    p.xz *= 1.0 - 0.6 * smoothstep(0.1, 0.4, dark) * (1.0 - smoothstep(0.6, 0.9, dark));
    float wide = churn(p * 0.5, key, phase(140.0));
    float flow = churn(p * 1.6 + wide, key + 3u, phase(84.0));
    vec3 q = TURN * (p + 0.2 * vec3(flow, wide, -flow));
    vec3 seen = 1.0 - smoothstep(0.2, 0.7, foot * gran_scale * vec3(12.0, 30.0, 75.0));
    float c1 = bubble(churn(q * 2.1, key + 7u, phase(60.0)));
    float c2 = bubble(churn(TURN * q * 5.0 + 0.5 * c1, key + 13u, phase(30.0)));
    float c3 = 0.0, c4 = 0.0, c5 = 0.0;
    if (seen.x > 0.0) c3 = seen.x * bubble(churn(q * 12.0 + 0.6 * c2, key + 17u, phase(20.0)));
    if (quality > 0 && seen.y > 0.0) c4 = seen.y * bubble(churn(TURN * q * 30.0 + 0.6 * c3, key + 19u, phase(14.0)));
    if (quality > 1 && seen.z > 0.0) c5 = seen.z * bubble(churn(q * 75.0 + 0.6 * c4, key + 23u, phase(10.0)));
    float cells = 0.5 * c1 + 0.75 * c2 + 0.9 * (c3 + c4 + c5) + 0.55 * wide + 0.45 * flow;
    cells += 0.10 * (3.0 - seen.x - seen.y - seen.z);                   // light of the cells too small to be seen

    // magnetic regions: ragged dark spots, strung out in a bright and restless field
    float sunk = -1.0, plage = 0.0;
    if (spot_amt > 0.0) {
        vec2 twist = normalize(vec2(unit(key), unit(scramble(key))) - 0.4999);
        for (int i = 0; i < REGIONS; i++) {
            uint h;
            vec3 up = region(i, key, twist, h), at = n - up;
            if (dot(at, at) > 0.4) continue;
            vec2 r = vec2(unit(scramble(h)), unit(scramble(h + 9u)));
            vec3 east = normalize(vec3(up.z, 0.0, -up.x));
            vec3 along = normalize(east + cross(up, east) * (r.x - 0.5) * 1.4);
            vec2 f = vec2(dot(at, along), dot(at, cross(up, along))) / ((0.3 + 0.7 * r.y * r.y) * (0.35 + spot_amt));
            float lead = length((f - vec2(0.13, 0.03)) * vec2(4.2, 5.6));
            float trail = length((f + vec2(0.17, -0.05)) * vec2(5.0, 10.0)) + 0.12;
            sunk = max(sunk, 1.0 - min(lead, trail));
            plage = max(plage, 1.0 - smoothstep(0.1, 0.62, length(f * vec2(1.0, 1.5)) * (1.0 - 0.6 * flow)));
        }
    }
    sunk = sunk < -0.6 ? -1.0 : sunk + 0.5 * c1 + 0.7 * c2 + 0.3 * c3 - 0.15;
    float penumbra = smoothstep(-0.15, 0.05, sunk), umbra = smoothstep(0.15, 0.45, sunk);
    // dark ribbons hang over the quiet surface
    float ribbon = (1.0 - smoothstep(0.015, 0.05, abs(flow + 0.25 * wide))) * smoothstep(0.06, 0.2, wide) * spot_amt;

    float heat = gran_amt * (2.5 + 2.0 * hot) * cells + plage * spot_amt * (0.35 + 1.3 * max(c2, 0.0) + 1.3 * max(c3, 0.0));
    float light = mix(2.6, 2.0, hot) * exp2(heat * (heat > 0.0 ? 1.9 : 0.8));
    light *= mix(1.0, 0.50 + 0.30 * c3 + 0.20 * c4, penumbra) * mix(1.0, 0.20, umbra) * (1.0 - 0.45 * ribbon);
    light *= 1.0 + limb * (0.25 - 0.85 * rim - 0.2 * rim * rim * rim);

    if (gran_amt + spot_amt + dark < 0.001) {
        // a made sun: evenly bright, held by rings round which pulses race
        float row = asin(clamp(n.y, -1.0, 1.0)) * 5.7295780, ring = floor(row), slot = abs(fract(row) - 0.5);
        float groove = (1.0 - smoothstep(0.008, 0.018 + 8.0 * foot, slot)) * (1.0 - smoothstep(0.01, 0.05, foot));
        float way = (int(ring) & 1) == 0 ? 1.0 : -1.0, start = unit(scramble(uint(int(ring) + 99)));
        float lap = fract(atan(n.z, n.x) * 0.15915494 + start + way * fract(time * motion_scale / 12.0));
        light *= (1.3 + 1.1 * mu) * (1.0 + groove * (2.5 * pow(lap, 12.0) - 0.4));
    }

    // cool plasma turns redder, not grey; hot plasma burns white toward the middle of the disk
    vec3 deep = pow(shade(star_col, 1.0), vec3(1.0 + limb * (1.1 * rim - 0.15) - 0.9 * min(heat, 0.0) + 0.7 * penumbra));
    vec3 col = deep * light + hot * light * (0.10 + 0.5 * mu * mu);
    col = 1.0 - exp(-col * brightness * exp(-1.7 * dark));

    if (dark > 0.6) {
        // burnt out: a black crystal with embers in its seams and a cold rim
        float seam = 1.0 - smoothstep(-0.36, -0.20, c1);
        seam += 0.7 * (1.0 - smoothstep(-0.36, -0.22, c2)) * smoothstep(-0.1, 0.4, flow + wide);
        seam *= smoothstep(-0.25, 0.35, wide + 0.5 * flow);
        vec3 cinder = vec3(0.030, 0.034, 0.044) * (1.0 + 0.9 * c2 + 0.9 * c3 + 0.6 * c4) * (0.4 + mu);
        cinder += vec3(0.09, 0.13, 0.19) * rim * rim * rim + star_col * star_col * seam * (0.12 + 0.18 * mu);
        col = mix(col, cinder, smoothstep(0.6, 1.0, dark));
    }

    if (scan_band > -2.0) {
        // the scan line and the wake of what it has read
        float s = n.y - scan_band;
        float line = exp(-abs(s) / (0.004 + 1.5 * pix)), wake = step(0.0, s) * exp(-s * 7.0);
        float grid = 0.55 + 0.45 * sin(s * 260.0) * (1.0 - smoothstep(0.1, 0.4, foot * 40.0));
        vec3 neon = vec3(0.25, 0.95, 1.0);
        col = mix(col, neon * (0.35 + 0.65 * dot(col, vec3(0.3, 0.5, 0.2))), 0.55 * wake * grid);
        col = mix(col, mix(neon, vec3(1.0), 0.6), line);
    }
    vec4 z = proj * (view * (model * vec4(n, 1.0)));
    gl_FragDepth = cover < 1.0 ? 1.0 : clamp(z.z / z.w * 0.5 + 0.5, 0.0, 1.0);       // soft edge pixels block nothing behind them
    frag = lay(col * cover, cover);
}
