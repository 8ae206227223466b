// Ground of rocky bodies, worked out for each pixel or painted on maps.

#include "planet.glsl"

uniform float seed;
uniform float sea_level;          // = -2
uniform float rough_sea;          // = 0.12
uniform float rough_land;         // = 0.85
uniform float metal_land;
uniform float eye_amt;
uniform float night_lights;
uniform vec3 texture_tint;        // = 1 1 1
uniform float shape_amt;
uniform float sparkle;


struct Ground {
    vec3 colour;    // linear
    vec3 slope;     // of the relief, in the body's space
    float height;   // over the shore
    float rough;
    float metal;    // -1 is water
    vec3 glow;
};

// Lights of settlements: clusters that thin out from their middle.
float towns(vec3 p, float homely, float px) {
    float crowd = grain(p * 6.0).x * 0.5 + grain(p * 17.0).x * 0.45 + grain(p * 47.0).x * 0.35 + homely - 0.42;
    if (crowd < 0.0) return 0.0;
    float sum = 0.0, f = 38.0, dim = 1.0;
    int kinds = quality == 0 ? 1 : quality == 1 ? 2 : 5;
    for (int i = 0; i < 5; i++) {
        if (i >= kinds || f * px > 1.2) break;
        vec3 q = ((i & 1) == 1 ? TURN * p : p) * f, cell = floor(q), r = dice(cell + f);
        float d = length(q - cell - 0.2 - 0.6 * r), size = 0.05 + 0.1 * r.z * r.z * r.z + f * px * 0.42;
        float lit = ramp(0.15, 0.8, crowd + r.y * 0.6 - 0.22) * min(0.1 / (f * px + 0.02), 1.6) * dim;
        sum += lit * (0.2 + 2.6 * r.x * r.x * r.x) * (exp(-d * d / (size * size)) + 0.05 * exp(-d * 9.0));
        f *= 2.1;
        dim *= 0.85;
    }
    return sum + ramp(0.15, 0.9, crowd) * 0.01;
}
