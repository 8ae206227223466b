// Rings: lanes of ice and dust, lit through or from the front, dark where the planet stands in the sun.

#include "planet.glsl"

in vec3 place;
in vec3 scene;

uniform float r_in;               // = 0.565
uniform float r_out;              // = 1
uniform float opacity;            // = 0.85
uniform float seed;
uniform vec3 col_a;               // = 1 1 1
uniform vec3 col_b;               // = 0.745 0.745 0.745
uniform sampler2D ring_profile;
uniform bool ring_profile_enabled;

void main() {
    float r = length(place.xz), x = (r - r_in) / (r_out - r_in);
    float px = length(vec2(dFdx(x), dFdy(x)));
    if (x <= 0.0 || x >= 1.0) discard;

    sow(seed);
    vec2 matter = ring_matter(x, px, seed);
    if (ring_profile_enabled) {
        vec4 t = texture(ring_profile, vec2(x, 0.5));
        matter = vec2(t.a, dot(t.rgb, vec3(0.3, 0.6, 0.1)) / max(t.a, 0.004));
    }

    if (matter.x < 0.03) discard;    // gaps leave no depth behind

    vec3 normal = normalize(model[1].xyz), view = normalize(camera - scene), at = scene - model[3].xyz;
    float seen = dot(normal, view), lit = dot(normal, sun_dir);
    float cover = 1.0 - pow(1.0 - min(matter.x * opacity, 0.995), 0.5 / max(abs(seen), 0.12));

    // the far side of dense lanes is dark, thin ones glow through
    float depth = matter.x * 2.2;
    float front = 1.0 - exp(-depth * 1.5), through = depth * exp(-depth * 1.2) * 0.9;
    float light = seen * lit > 0.0 ? front : through;
    float ahead = dot(-view, sun_dir);
    light *= 0.85 + 0.35 * ramp(-0.5, -1.0, ahead) + 0.9 * ramp(0.55, 1.0, ahead);

    float along = dot(at, sun_dir), off = length(at - sun_dir * along);
    float blur = 0.012 + 0.02 * max(-along, 0.0);
    float shadow = along < 0.0 ? ramp(1.0 - blur, 1.0 + blur, off) : 1.0;

    vec3 colour = mix(linear(col_b), linear(col_a), matter.y) * light_col * light * shadow * 1.9;
    colour += linear(col_a) * 0.004;
    frag = vec4(film(colour) * cover, cover);
}
