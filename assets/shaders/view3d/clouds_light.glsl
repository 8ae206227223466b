// Light on cloud tops, whatever tops() finds there.

in vec3 place;
in vec3 scene;

uniform float night_amt;
uniform float self_emit;
uniform float limb_dark;          // = 0.35
uniform vec3 night_col;           // = 1 0.3 0.1
uniform vec3 atmo_col;            // = 0.7 0.75 1
uniform float atmo_rim;           // = 0.3
uniform bool ring_on;
uniform vec3 ring_n;              // = 0 1 0
uniform float ring_in;            // = 1.3
uniform float ring_out;           // = 2.3
uniform float ring_seed;
uniform float scan_band;          // = -3


float ring_shadow(vec3 up, float px) {
    float rise = dot(ring_n, sun_dir), t = -dot(up, ring_n) / (abs(rise) < 1e-3 ? 1e-3 : rise), wide = ring_out - ring_in;
    float x = (length(up + sun_dir * t) - ring_in) / wide;
    if (t <= 0.0 || x <= 0.0 || x >= 1.0) return 1.0;
    sow(ring_seed);
    return 1.0 - 0.88 * ring_matter(x, max(px / wide / max(abs(rise), 0.1), 0.008), ring_seed).x;
}

void main() {
    sow(seed);
    vec3 p = normalize(place), dx = dFdx(p), dy = dFdy(p);
    float px = max(length(max(abs(dx), abs(dy))), 1e-5);
    mat3 turn = mat3(normalize(model[0].xyz), normalize(model[1].xyz), normalize(model[2].xyz));
    vec3 up = turn * p, view = normalize(camera - scene);
    float height = dot(up, sun_dir), facing = max(dot(up, view), 0.0);

    Tops t = tops(p, px, dx, dy);
    vec3 colour = t.colour, glow = t.glow;

    // the hot deep shows through the dark belts
    float deep = 1.0 - t.tone, night = ramp(0.25, -0.35, height);
    glow += linear(night_col) * (night_amt * night * (0.05 + 1.1 * deep * deep * deep) + self_emit * (0.12 + 1.1 * deep * deep)) * (0.35 + 0.65 * facing);

    float shade = ring_on ? ring_shadow(up, px) : 1.0;
    vec3 n = normalize(up - turn * level(t.slope, p) * 0.008);
    vec3 light = sunlight(first_sun(), height, dot(n, sun_dir)) * shade + sunlight(second_sun(), dot(up, sun2_dir), dot(n, sun2_dir));
    light += starlight() * (0.25 + 0.65 * facing);
    colour = colour * light * 0.74 * mix(1.0, pow(facing, 0.6), limb_dark) + glow + haze(atmo_col, atmo_rim, up, view);

    if (scan_band > -1.5) colour += scan_light(up.y - scan_band, px);
    frag = vec4(film(colour), 1.0);
}
