// What most things are made of: paint, metal, glass and lamps, in the light of the world.

in vec3 scene;
in vec3 normal;
in vec2 uv;

uniform vec4 lamps[16];             // two for each: from where and how far it reaches, how bright and how soon it thins out
uniform vec3 ambient;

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

vec3 linear(vec3 colour) { return pow(max(colour, 0.0), vec3(2.2)); }

// Display colours again, with a shoulder instead of clipping.
vec3 display(vec3 light) {
    vec3 over = max(light - 0.6, 0.0);
    return pow(min(light, 0.6) + 0.4 * (1.0 - exp(-over * 2.5)), vec3(1.0 / 2.2));
}

// The normal that the map writes on the surface, whose axes follow from how the map lies on it.
vec3 carved(vec3 n) {
    vec2 du = dFdx(uv), dv = dFdy(uv);
    vec3 dx = dFdx(scene), dy = dFdy(scene), across = cross(dy, n), along = cross(n, dx);
    vec3 t = across * du.x + along * dv.x, b = across * du.y + along * dv.y;
    float longest = max(dot(t, t), dot(b, b));
    if (textureSize(normal_map, 0).x <= 1 || longest <= 0.0) return n;
    vec3 written = texture(normal_map, uv).xyz * 2.0 - 1.0;
    return normalize(t * inversesqrt(longest) * written.x - b * inversesqrt(longest) * written.y + n * written.z);
}

// Where the lamp stands seen from here, and what of its light arrives.
vec3 arriving(vec4 from, vec4 light, out vec3 to) {
    if (from.w <= 0.0) {
        to = from.xyz;
        return light.rgb;
    }
    vec3 way = from.xyz - scene;
    to = normalize(way);
    return light.rgb * pow(max(1.0 - length(way) / from.w, 0.0), light.w);
}

void main() {
    vec4 paint = texture(albedo_map, uv);
    paint.rgb /= max(paint.a, 0.004);
    paint *= albedo;
    if (paint.a <= cutoff && cutoff > 0.0) discard;

    vec3 glow = linear(emission) * emission_energy * linear(texture(emission_map, uv).rgb), light = linear(paint.rgb);
    if (!unlit) {
        vec3 eye = normalize(camera - scene), n = carved(normalize(gl_FrontFacing ? normal : -normal)), colour = light;
        vec3 marks = texture(surface_map, uv).rgb;
        float rough = clamp(roughness * marks.g, 0.06, 1.0), metal = metallic * marks.b, a = rough * rough * rough * rough;
        vec3 mirror = mix(vec3(0.04), colour, metal), matt = colour * (1.0 - metal);
        float edge = pow(1.0 - clamp(dot(n, eye), 0.0, 1.0), 5.0);
        light = ambient * (matt * (0.8 + 0.2 * n.y) + (mirror + edge * (1.0 - rough) * 0.5) * (0.7 + 0.5 * reflect(-eye, n).y));
        for (int i = 0; i < 16; i += 2) {
            vec3 to, power = arriving(lamps[i], lamps[i + 1], to);
            float facing = dot(n, to);
            if (facing <= 0.0 || power == vec3(0.0)) continue;
            vec3 h = normalize(to + eye);
            float spread = max(dot(n, h), 0.0), d = spread * spread * (a - 1.0) + 1.0;
            float shine = min(a / (d * d), 60.0) / (4.0 * mix(rough, 1.0, max(dot(n, eye), 0.05)));
            light += power * facing * (matt + (mirror + (1.0 - mirror) * pow(1.0 - max(dot(h, eye), 0.0), 5.0)) * shine);
        }
    }
    light += glow;
    frag = vec4((unlit ? pow(min(light, 1.0), vec3(1.0 / 2.2)) : display(light)) * paint.a, additive ? 0.0 : paint.a);
}
