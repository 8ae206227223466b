// A comet's tail: the light gathered along the line of sight, so the cone itself is never seen.

#include "planet.glsl"

in vec3 place;
in vec3 scene;

uniform float seed;
uniform float intensity;          // = 0.6
uniform float bend;
uniform float streak;             // = 1
uniform vec3 tail_col;            // = 1 1 1

void main() {
    sow(seed);
    // the ray in the space of the straight cone
    mat3 back = inverse(mat3(model));
    vec3 ray = back * (scene - camera);
    float along = 0.5 - place.y;
    ray.x += 2.0 * bend * along * ray.y;
    ray = normalize(ray);

    // nearest way past the axis
    float t = -dot(place.xz, ray.xz) / max(dot(ray.xz, ray.xz), 1e-4);
    vec3 q = place + ray * t;
    float s = clamp(0.5 - q.y, 0.0, 1.0), wide = sqrt(max(s, 0.002));
    vec2 side = normalize(vec2(-ray.z, ray.x));
    float x = dot(q.xz, side) / wide;
    if (abs(x) >= 1.0) discard;

    float fan = x * 3.0, run = time * 0.25;
    float rays = grain(vec3(fan * 2.0, s * 1.5 - run * 0.2, 1.0)).x * 0.6 + grain(vec3(fan * 6.0, s * 2.5 - run * 0.5, 4.0)).x * 0.5;
    if (quality > 0) rays += grain(vec3(fan * 15.0, s * 4.0 - run, 8.0)).x * 0.35;
    float body = exp(-x * x * mix(3.5, 7.0, streak)) * (1.0 - x * x);
    float glow = body * mix(1.0, clamp(0.55 + rays * 1.1, 0.0, 2.0), streak);
    glow *= pow(1.0 - s, 1.5) * (0.25 + 0.75 * exp(-s * 5.0));
    glow *= ramp(0.9, 1.9, s * length(model[1].xyz));    // nothing before the nucleus
    glow *= ramp(1.0, 0.7, along);                       // the cone's open end

    vec3 light = linear(tail_col) * glow * intensity * 1.5;
    frag = vec4(film(light) * 0.5, 0.0);
}
