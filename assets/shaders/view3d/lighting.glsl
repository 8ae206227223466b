// Light of the world on matt and polished ground, for all who want to stand in it.

uniform vec4 lamps[16];     // two for each: from where and how far it reaches, how bright and how soon it thins out
uniform vec3 ambient;

vec3 linear(vec3 colour) { return pow(max(colour, 0.0), vec3(2.2)); }

// Display colours again, with a shoulder instead of clipping.
vec3 display(vec3 light) {
    vec3 over = max(light - 0.6, 0.0);
    return pow(min(light, 0.6) + 0.4 * (1.0 - exp(-over * 2.5)), vec3(1.0 / 2.2));
}

// What arrives at a place, and from which side.
vec3 arriving(vec4 from, vec4 light, vec3 at, out vec3 to) {
    bool sun = from.w <= 0.0;
    vec3 way = sun ? from.xyz : from.xyz - at;
    to = normalize(way);
    return sun ? light.rgb : light.rgb * pow(max(1.0 - length(way) / from.w, 0.0), light.w);
}

// The sun's image on a polished ground is small and bright, on a rough one wide and dull.
float shine(float rough, float facing_half, float facing_eye) {
    float a = rough * rough * rough * rough, d = facing_half * facing_half * (a - 1.0) + 1.0;
    return min(a / (d * d), 60.0) / (4.0 * mix(rough, 1.0, max(facing_eye, 0.05)));
}

// Ground of a linear colour at a place of the world, with the normal n, seen from the side of `eye`.
vec3 lit(vec3 colour, float metal, float rough, vec3 at, vec3 n, vec3 eye) {
    vec3 matt = colour * (1.0 - metal), mirror = mix(vec3(0.04), colour, metal);
    float facing_eye = clamp(dot(n, eye), 0.0, 1.0), rim = pow(1.0 - facing_eye, 5.0) * (1.0 - rough) * 0.5;
    vec3 sum = ambient * (matt * (0.8 + 0.2 * n.y) + (mirror + rim) * (0.8 + 0.7 * reflect(-eye, n).y));
    for (int i = 0; i < 16; i += 2) {
        vec3 to, power = arriving(lamps[i], lamps[i + 1], at, to);
        float facing = dot(n, to);
        if (facing <= 0.0 || power == vec3(0.0)) continue;
        vec3 h = normalize(to + eye), glint = mirror + (1.0 - mirror) * pow(1.0 - max(dot(h, eye), 0.0), 5.0);
        sum += power * facing * (matt + glint * shine(rough, max(dot(n, h), 0.0), facing_eye));
    }
    return sum;
}
