// Cloud tops of giants and hazy worlds as they are painted on maps: see body_rocky_map.frag.

#include "clouds.glsl"

uniform bool tex_emit_present;
uniform sampler2D albedo_tex;     // repeats in u
uniform sampler2D emit_tex;       // repeats in u
uniform float tex_gain;           // = 1
uniform float tex_emit;


// How deep one sees follows from how the colours of the map lie between those of belts and zones.
Tops tops(vec3 p, float px, vec3 dx, vec3 dy) {
    Spot spot = spot_on_map(p, dx, dy);
    vec3 paint = read_map(albedo_tex, spot).rgb;
    float dark = dot(col_b, vec3(0.333)), light = dot(col_c, vec3(0.333)), tone = ramp(dark, max(light, dark + 0.05), dot(paint, vec3(0.333)));
    float streak = grain(p * vec3(30.0, 110.0, 30.0)).x * (1.0 - ramp(0.2, 0.5, 110.0 * px));
    vec3 colour = linear(paint * texture_tint) * tex_gain * (1.0 + streak * 0.07 * band_contrast);
    vec3 glow = colour * tex_emit * ramp(0.5, 0.95, tone);
    if (tex_emit_present) glow += linear(read_map(emit_tex, spot).rgb);
    return Tops(colour, vec3(0.0), tone, glow);
}

#include "clouds_light.glsl"
