// Ground of rocky bodies. Small ones are hewn here: flat breaks, a few great impacts, a stretch.

#include "planet.glsl"

uniform float seed;
uniform float shape_amt;
uniform vec3 shape_stretch;         // = 1 1 1

out vec3 place;     // direction from the body's middle, unit sphere
out vec3 scene;     // in the scene
out vec3 facing;    // normal of the hewn body, in its own space

vec3 hewn(vec3 d) {
    if (shape_amt <= 0.0) return d * shape_stretch;

    // planes that cut a ball: the nearest one along d is the surface, its edges worn round
    float near = exp(-9.0 * 1.12);
    for (int i = 0; i < 12; i++) {
        vec3 r = dice(vec3(float(i), 2.0, 9.0)) * 2.0 - 1.0;
        vec3 s = dice(vec3(float(i), 4.0, 1.0));
        float far = (0.62 + 0.42 * s.x) / max(dot(d, normalize(r + 1e-3)), 0.05);
        near += exp(-9.0 * min(far, 4.0));
    }
    float r = -log(near) / 9.0;

    for (int i = 0; i < 5; i++) {
        vec3 c = normalize(dice(vec3(float(i), 8.0, 3.0)) * 2.0 - 1.0);
        float size = 0.25 + 0.4 * dice(vec3(float(i), 1.0, 6.0)).y;
        float x = length(d - c) / size;
        r += size * (0.07 * exp(-sq((x - 1.0) * 4.0)) - 0.34 * ramp(1.0, 0.2, x));
    }
    r += 0.16 * swell(d * 1.7).x + 0.05 * swell(d * 4.3).x;
    return d * mix(1.0, r, min(shape_amt * 1.8, 1.0)) * shape_stretch;
}

void main() {
    sow(seed);
    vec3 d = normalize(position);
    vec3 p = hewn(d);
    place = d;
    facing = d;
    if (shape_amt > 0.0) {
        vec3 t = normalize(cross(d, abs(d.y) < 0.9 ? vec3(0.0, 1.0, 0.0) : vec3(1.0, 0.0, 0.0)));
        vec3 b = cross(d, t);
        facing = normalize(cross(hewn(normalize(d + t * 0.02)) - p, hewn(normalize(d + b * 0.02)) - p));
        facing *= sign(dot(facing, d));
    }
    scene = (model * vec4(p, 1.0)).xyz;
    gl_Position = proj * (view * vec4(scene, 1.0));
}
