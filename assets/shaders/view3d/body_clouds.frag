// Cloud shell.

#include "planet.glsl"

in vec3 place;
in vec3 scene;

uniform float seed;               // = 5
uniform float coverage;           // = 0.5
uniform float density;            // = 0.9
uniform float scale;              // = 2.6
uniform vec3 tint;                // = 1 1 1
uniform bool use_tex;
uniform sampler2D cloud_tex;      // repeats in u

void main() {
    sow(seed);
    vec3 p = normalize(place);
    vec3 dx = dFdx(p), dy = dFdy(p);
    float px = max(length(max(abs(dx), abs(dy))), 1e-5);
    mat3 turn = mat3(normalize(model[0].xyz), normalize(model[1].xyz), normalize(model[2].xyz));
    vec3 up = turn * p, view = normalize(camera - scene);
    float facing = dot(up, view), height = dot(up, sun_dir);
    if (facing < 0.0 || height < -0.25) discard;

    vec3 rise;
    float cloud;
    if (use_tex) {
        Spot s = spot_on_map(p, dx, dy);
        cloud = read_map(cloud_tex, s).r;
        rise = map_slope(cloud_tex, s, p) * 0.06;
    } else cloud = weather(p, coverage, scale, quality == 0 ? 3 : quality == 1 ? 5 : 9, px, rise);
    if (cloud <= 0.003) discard;

    // heaps turn one flank to the sun and shade the other; thin veils are greyer than thick cloud
    vec3 slope = turn * level(rise, p);
    float lean = dot(normalize(up - slope * 0.45), sun_dir);
    vec3 light = sunlight(first_sun(), height, mix(height, lean, 0.8)) * clamp(0.72 + 0.3 * cloud + 1.1 * (lean - height), 0.35, 1.3);
    light += starlight();
    float cover = cloud * density * ramp(0.0, 0.12, facing) * ramp(-0.25, -0.05, height);
    frag = vec4(film(linear(tint) * light * 0.85) * cover, cover);
}
