// Light on the ground of rocky bodies, whatever surface() finds there.

in vec3 place;      // direction from the body's middle
in vec3 scene;
in vec3 facing;     // normal of a hewn body, in its own space

uniform float relief;             // = 1
uniform vec3 atmo_col;            // = 0.35 0.6 1
uniform float atmo_rim;
uniform float scan_band;          // = -3

uniform float cloud_shadow;
uniform float cl_coverage;        // = 0.5
uniform float cl_scale;           // = 2.6
uniform float cl_seed;            // = 5
uniform float cl_density;         // = 0.9
uniform bool cl_use_tex;
uniform sampler2D cloud_tex;      // repeats in u


// Shade of the clouds, thrown away from the sun. `sun` in the body's space.
float under_clouds(vec3 p, vec3 sun, vec3 dx, vec3 dy, float px) {
    vec3 above = normalize(p + sun * 0.022 / max(dot(p, sun), 0.25)), rise;
    if (cl_use_tex) return read_map(cloud_tex, spot_on_map(above, dx, dy)).r;
    sow(cl_seed);
    float cloud = weather(above, cl_coverage, cl_scale, quality == 0 ? 1 : quality == 1 ? 2 : 4, px, rise);
    sow(seed);
    return cloud;
}

// What a polished ground mirrors: the sun's half of the sky, and a pale river of stars.
vec3 mirrored(vec3 way, float rough) {
    float river = exp(-sq(dot(way, vec3(0.35, 0.85, -0.4))) * mix(30.0, 5.0, rough));
    vec3 day = light_col * light_energy * ramp(-0.3 - rough, 1.0, dot(way, sun_dir)) * mix(0.5, 0.3, rough);
    return day + vec3(0.03, 0.045, 0.07) * (0.4 + river);
}

// The sun's image on water, ice and metal.
vec3 glint(Ground g, vec3 n, vec3 view, vec3 h) {
    float wet = clamp(-g.metal, 0.0, 1.0), metal = max(g.metal, 0.0);
    float a = sq(sq(max(g.rough + 0.3 * wet, 0.05)));
    float d = a / (PI * sq(sq(max(dot(n, h), 0.0)) * (a - 1.0) + 1.0));
    vec3 f0 = mix(vec3(0.03 - 0.01 * wet), g.colour, metal);
    return (f0 + (1.0 - f0) * pow(clamp(1.0 - dot(view, h), 0.0, 1.0), 5.0)) * min(d, 30.0) * (0.25 + 0.3 * wet);
}

// Single crystals flash and go out as the body turns.
vec3 sparks(vec3 p, vec3 n, vec3 h, float px) {
    vec3 q = p * 90.0, cell = floor(q), r = dice(cell);
    float vein = ramp(0.12, 0.5, grain(p * 9.0).x + 0.12 * sparkle - 0.3);
    float on = pow(max(dot(normalize(r - 0.5 + n * 0.6), h), 0.0), 60.0) * ramp(0.32, 0.05, length(q - cell - 0.5));
    return (0.5 + r) * on * vein * sparkle * 0.35 * min(0.0039 / px, 1.0);
}

// The ground of a world that never turns hangs on its sun: the middle of its map lies under it.
mat3 sunward(vec3 sun) {
    vec3 east = normalize(cross(vec3(0.0, 1.0, 0.0), sun) + 1e-5);
    return mat3(east, cross(sun, east), sun);
}

void main() {
    sow(seed);
    vec3 p = normalize(place), dx = dFdx(p), dy = dFdy(p);
    float px = max(length(max(abs(dx), abs(dy))), 1e-5);
    mat3 turn = mat3(normalize(model[0].xyz), normalize(model[1].xyz), normalize(model[2].xyz));
    vec3 up = turn * normalize(shape_amt > 0.0 ? facing : p), view = normalize(camera - scene);
    float height = dot(up, sun_dir);

    mat3 day = eye_amt > 0.0 ? sunward(sun_dir * turn) : mat3(1.0);
    vec3 q = p * day;
    Ground g = surface(q, dot(turn * p, sun_dir), px, dx * day, dy * day);

    vec3 lean = turn * day * level(g.slope, q) * relief * 0.55, n = normalize(up - lean / (1.0 + 0.7 * length(lean)));
    float metal = max(g.metal, 0.0), shade = 1.0;
    if (cloud_shadow > 0.0 && height > -0.1) shade -= cloud_shadow * cl_density * under_clouds(p, sun_dir * turn, dx, dy, px);

    vec3 sun = first_sun() * shade, h = normalize(view + sun_dir);
    vec3 direct = sunlight(sun, height, max(dot(n, sun_dir), 0.0));
    vec3 light = sunlight(sun, height, dot(n, sun_dir)) + sunlight(second_sun(), dot(up, sun2_dir), dot(n, sun2_dir));
    light += starlight() * (0.3 + 0.25 * n.y + 0.6 * max(dot(n, view), 0.0));

    vec3 colour = g.colour * light * (1.0 - 0.8 * metal) + glint(g, n, view, h) * direct + g.glow;
    if (metal > 0.0) colour += g.colour * metal * mirrored(reflect(-view, n), g.rough) * ramp(-0.25, 0.3, height) * 1.5;
    if (sparkle > 0.0 && height > 0.0) colour += sun * sparks(p, n, h, px);
    if (sparkle > 3.0) colour += (0.5 + 0.5 * cos(2.0 * PI * (dot(n, view) * 2.6 + dot(n, sun_dir) + vec3(0.0, 0.33, 0.67)))) * direct * 0.1;
    colour += haze(atmo_col, atmo_rim, up, view);

    if (scan_band > -1.5) {
        float past = up.y - scan_band;    // contour lines fade behind the band
        float contour = ramp(0.12, 0.0, abs(fract(g.height * 14.0) - 0.5)) * ramp(0.55, 0.0, past) * step(0.0, past);
        colour += scan_light(past, px) + SCAN * contour * 0.22;
    }
    frag = vec4(film(colour), 1.0);
}
