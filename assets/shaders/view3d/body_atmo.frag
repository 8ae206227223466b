// Air: a thin shell of light round a world, red at the edge of night. A deep shell is a comet's coma.

#include "planet.glsl"

in vec3 place;
in vec3 scene;

uniform vec3 atmo_col;            // = 1 1 1
uniform float strength;           // = 0.5
uniform float r_atmo;             // = 1.09
uniform float falloff;            // = 3.75
uniform float night_floor;
uniform float mie;                // = 0.35


// Gas that streams away on all sides thins out with the distance. Nearly all of it is drawn on the far wall
// of the shell, so that the nucleus stands before it in its true outline.
vec3 coma(float b, float sunward, bool far_wall) {
    float thin = max(1.0 / max(b, 0.6) - 1.0 / r_atmo, 0.0);
    return linear(atmo_col) * strength * (far_wall ? 5.0 : 0.02) * pow(thin, falloff * 1.1) * (1.0 + 0.5 * sunward);
}

// Light gathered along a ray through the shell, from `near` to `far`.
vec3 air(vec3 from, vec3 ray, float near, float far) {
    vec3 day = linear(atmo_col), dusk = linear(sunset_col) * 0.6, sum = vec3(0.0);
    float thick = r_atmo - 1.0, thin = falloff * 1.9, edge = exp(-thin);
    int steps = quality == 0 ? 5 : quality == 1 ? 8 : 12;
    float dt = (far - near) / float(steps);
    for (int i = 0; i < 12; i++) {
        if (i >= steps) break;
        vec3 q = from + ray * (near + dt * (float(i) + 0.5));
        float r = length(q), x = clamp((r - 1.0) / thick, 0.0, 1.0), height = dot(q, sun_dir) / r;
        float lit = ramp(-0.12 - 0.25 * thick, 0.16, height + x * 0.1);
        vec3 tint = mix(dusk, day, ramp(-0.1, 0.2, height + x * 0.2));    // high air stays blue longest
        sum += (exp(-thin * x) - edge) * tint * max(lit * sqrt(lit), night_floor * 0.35);
    }
    float ahead = max(dot(ray, sun_dir), 0.0);
    float phase = 0.75 + 0.25 * ahead * ahead + mie * (1.5 * pow(ahead, 5.0) + 9.0 * pow(ahead, 40.0));
    vec3 light = sum * dt / thick * strength * phase * 0.36;

    // before a bright ground thin air would only grey it: the toe keeps the light at the limb
    float bright = max(light.r, max(light.g, light.b));
    return light * bright / (bright + 0.13);
}

void main() {
    // everything in radii of the ground, from its middle
    vec3 middle = model[3].xyz;
    float unit = length(model[0].xyz) / r_atmo;
    vec3 from = (camera - middle) / unit, at = (scene - middle) / unit, ray = normalize(at - from);
    bool deep = r_atmo > 1.35, far_wall = dot(at, ray) > 0.0;
    if (!deep && far_wall && dot(from, from) > r_atmo * r_atmo) discard;

    float t = -dot(from, ray);
    vec3 nearest = from + ray * t;
    float b2 = dot(nearest, nearest), half_way = sqrt(max(r_atmo * r_atmo - b2, 0.0));

    vec3 light;
    if (deep) light = coma(sqrt(b2), dot(nearest, sun_dir), far_wall);
    else {
        // the ground ends the ray; softly at its edge, where a mesh is never quite round
        float far = t + half_way;
        if (b2 < 1.0 && t > 0.0) far = mix(far, t - sqrt(1.0 - b2), ramp(1.0, 0.985, b2));
        light = air(from, ray, max(t - half_way, 0.0), far);
    }
    vec3 glow = film(light * light_col);
    frag = vec4(glow, min(dot(glow, vec3(0.4, 0.7, 0.4)), 1.0));
}
