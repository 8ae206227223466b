// What most things are made of: paint, metal, glass and lamps, in the light of the world.

#include "lighting.glsl"

in vec3 scene;
in vec3 normal;
in vec2 uv;

uniform vec4 albedo;                // = 1 1 1 1
uniform float metallic;
uniform float roughness;            // = 0.5
uniform vec3 emission;
uniform float emission_energy;      // = 1
uniform bool unlit;
uniform bool additive;
uniform float cutoff;               // what is clearer than that is not there at all

uniform sampler2D albedo_map;       // repeats
uniform sampler2D surface_map;      // repeats: roughness in its green, metal in its blue
uniform sampler2D normal_map;       // repeats
uniform sampler2D emission_map;     // repeats

// The normal that the map writes on the surface, whose axes follow from how the map lies on it.
vec3 carved(vec3 n) {
    vec2 du = dFdx(uv), dv = dFdy(uv);
    vec3 dx = dFdx(scene), dy = dFdy(scene), across = cross(dy, n), along = cross(n, dx);
    vec3 t = across * du.x + along * dv.x, b = across * du.y + along * dv.y;
    float longest = max(dot(t, t), dot(b, b));
    if (textureSize(normal_map, 0).x <= 1 || longest <= 0.0) return n;
    vec3 written = texture(normal_map, uv).xyz * 2.0 - 1.0;
    float size = inversesqrt(longest) * sign(dot(cross(dx, dy), n));    // rows of the picture may run either way
    return normalize((t * written.x - b * written.y) * size + n * written.z);
}

void main() {
    vec4 paint = texture(albedo_map, uv);
    paint.rgb /= max(paint.a, 0.004);
    paint *= albedo;
    if (paint.a <= cutoff && cutoff > 0.0) discard;

    vec3 colour = linear(paint.rgb), glow = linear(emission) * emission_energy * linear(texture(emission_map, uv).rgb);
    vec3 shown = pow(min(colour + glow, 1.0), vec3(1.0 / 2.2));
    if (!unlit) {
        vec3 marks = texture(surface_map, uv).rgb, n = carved(normalize(gl_FrontFacing ? normal : -normal));
        shown = display(lit(colour, metallic * marks.b, clamp(roughness * marks.g, 0.06, 1.0), scene, n, normalize(camera - scene)) + glow);
    }
    frag = vec4(shown * paint.a, additive ? 0.0 : paint.a);
}
