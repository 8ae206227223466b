// Ground of rocky worlds, moons and small bodies as it is painted on maps: for phones, and for maps that nobody can work
// out anew. A program of its own, since even a ground that is not asked for costs them time.

#include "ground.glsl"

uniform bool tex_height_present;
uniform bool tex_rough_present;
uniform bool tex_emit_present;
uniform sampler2D albedo_tex;     // repeats in u
uniform sampler2D height_tex;     // repeats in u
uniform sampler2D rough_tex;      // repeats in u
uniform sampler2D emit_tex;       // repeats in u
uniform float tex_gain;           // = 1
uniform float tex_emit;


// What a map is too coarse for: grit in x, its slope in yzw.
vec4 grit(vec3 p, float px) {
    vec4 sum = vec4(0.0);
    float f = 70.0, amp = 0.6;
    for (int i = 0; i < 3; i++) {
        float seen = amp * (1.0 - ramp(0.3, 0.8, f * px));
        if (seen <= 0.0) break;
        vec4 n = grain(p * f);
        sum += seen * vec4(n.x, n.yzw);
        f *= 2.3;
        amp *= 0.7;
    }
    return sum;
}

// The ground painted on maps. Seas are told by their blue.
Ground surface(vec3 p, float star, float px, vec3 dx, vec3 dy) {
    Spot s = spot_on_map(p, dx, dy);
    Ground g;
    vec3 paint = read_map(albedo_tex, s).rgb * texture_tint;
    vec4 fine = grit(p, px);
    float bright = max(paint.r, max(paint.g, paint.b));
    float blue = sea_level > -0.9 || eye_amt > 0.0 ? ramp(1.25, 1.7, paint.b / (paint.r + 0.04)) * ramp(0.75, 0.5, bright) : 0.0;
    g.colour = linear(paint) * tex_gain * (1.0 + fine.x * (0.3 - 0.25 * blue));
    g.height = tex_height_present ? read_map(height_tex, s).r : bright;
    g.slope = tex_height_present ? map_slope(height_tex, s, p) * MAP_RELIEF * (1.0 - blue) : vec3(0.0);
    g.slope += fine.yzw * 0.16 * (1.0 - blue);
    g.rough = mix(tex_rough_present ? read_map(rough_tex, s).r : rough_land, rough_sea, blue);
    g.metal = mix(metal_land, -1.0, blue);
    g.glow = g.colour * tex_emit * 2.0 * ramp(0.5, 0.95, bright);
    if (tex_emit_present) g.glow += linear(read_map(emit_tex, s).rgb) * mix(1.6, 0.5, ramp(-0.1, 0.3, star));
    if (night_lights > 0.0 && star < 0.12 && blue < 0.5 && bright < 0.75) {
        float green = ramp(0.0, 0.1, paint.g - paint.r);
        g.glow += vec3(1.0, 0.55, 0.2) * towns(p, 0.1 + 0.25 * green, px) * night_lights * ramp(0.12, -0.08, star) * 1.1;
    }
    return g;
}

#include "ground_light.glsl"
