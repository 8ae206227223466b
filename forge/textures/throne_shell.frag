#version 300 es
// The shell of the throne, an artificial sun: rings of plates round a globe, laid by hand and never quite alike, with light
// in the joints. MAP names the picture: ALBEDO, HEIGHT, NORMAL, EMISSION or ROUGHNESS. Joins from left to right.
precision highp float;
precision highp int;

const int ALBEDO = 0, HEIGHT = 1, NORMAL = 2, EMISSION = 3, ROUGHNESS = 4;
const float PI = 3.14159265;

in vec2 v_uv;                       // from the north pole down
out vec4 frag;

uniform vec2 size;                  // of the picture

float chance(vec2 id, int salt) {
    uvec2 q = uvec2(ivec2(id) + 512) * uvec2(1597334677u, 3812015801u);
    uint x = (q.x ^ q.y ^ uint(salt) * 2654435769u) * 2246822519u;
    x ^= x >> 15;
    x *= 3266489917u;
    return float((x ^ (x >> 13)) >> 8) / 16777216.0;
}

struct Plate {
    vec2 id;
    vec2 at;                        // within it, -1 to 1
    float edge;                     // way to the next joint, in radians
};

// Towards the poles a ring has fewer plates, so that all are about as wide.
Plate plate_at(vec2 uv, float rings, float round_equator) {
    float ring = floor(uv.y * rings), reach = sin((ring + 0.5) / rings * PI), count = max(6.0, floor(round_equator * reach + 0.5));
    vec2 at = vec2(uv.x * count + 0.5 * mod(ring, 2.0), uv.y * rings), id = vec2(mod(floor(at.x), count), ring);
    vec2 gap = 0.5 - abs(fract(at) - 0.5);
    return Plate(id, fract(at) * 2.0 - 1.0, min(gap.x * 2.0 * PI * reach / count, gap.y * PI / rings));
}

float groove(Plate p, float width) { return smoothstep(width, 0.4 * width, p.edge); }
float slats(Plate p) { return step(0.78, chance(p.id, 5)) * step(max(abs(p.at.x), abs(p.at.y)), 0.72); }
float lid(Plate p) { return step(chance(p.id, 5), 0.12) * smoothstep(0.60, 0.55, length(p.at)); }

float height(vec2 uv) {
    Plate great = plate_at(uv, 14.0, 28.0), small = plate_at(uv, 56.0, 112.0);
    float h = 0.50 + 0.22 * chance(great.id, 1) + 0.07 * chance(small.id, 2) * step(0.35, chance(great.id, 3));
    h -= 0.05 * groove(small, 0.006) * step(0.35, chance(great.id, 3));
    h += 0.10 * lid(great) - slats(great) * 0.16 * step(0.5, fract(great.at.y * 4.0));
    return mix(h, 0.12, groove(great, 0.017));
}

vec3 normal(vec2 uv) {
    vec2 e = 1.0 / size;
    float east = height(uv + vec2(e.x, 0)) - height(uv - vec2(e.x, 0)), south = height(uv + vec2(0, e.y)) - height(uv - vec2(0, e.y));
    return normalize(vec3(-2.2 * east, 2.2 * south, 1.0)) * 0.5 + 0.5;
}

vec3 albedo(vec2 uv) {
    Plate great = plate_at(uv, 14.0, 28.0), small = plate_at(uv, 56.0, 112.0);
    vec3 steel = mix(vec3(0.24, 0.29, 0.37), vec3(0.46, 0.52, 0.60), chance(great.id, 7)), bronze = vec3(0.52, 0.40, 0.26);
    vec3 c = mix(steel, bronze, step(0.86, chance(great.id, 8))) * (0.88 + 0.20 * chance(small.id, 9));
    return mix(c, vec3(0.08, 0.10, 0.14), max(groove(great, 0.018), 0.6 * groove(small, 0.006)));
}

vec3 emission(vec2 uv) {
    Plate great = plate_at(uv, 14.0, 28.0), small = plate_at(uv, 56.0, 112.0);
    float joint = groove(great, 0.011) * (0.35 + 0.65 * chance(great.id, 11)), gap = slats(great) * step(0.5, fract(great.at.y * 4.0));
    float window = step(0.90, chance(small.id, 12)) * step(max(abs(small.at.x), abs(small.at.y)), 0.32);
    return vec3(0.42, 0.80, 1.0) * joint + vec3(1.0, 0.72, 0.42) * (0.75 * gap + 0.8 * window);
}

float roughness(vec2 uv) {
    Plate great = plate_at(uv, 14.0, 28.0);
    return mix(0.38 + 0.30 * chance(great.id, 13), 0.9, groove(great, 0.018));
}

void main() {
    vec3 c = MAP == ALBEDO ? albedo(v_uv) : MAP == NORMAL ? normal(v_uv) : MAP == EMISSION ? emission(v_uv) : vec3(MAP == HEIGHT ? height(v_uv) : roughness(v_uv));
    frag = vec4(c, 1.0);
}
