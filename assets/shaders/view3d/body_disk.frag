// Disk round a star: glowing gas (dusty 0), or a thick wheel of dust with gaps, lit from its heart (dusty 1).

#include "light.glsl"
#include "orbiting_gas.glsl"

in vec3 eye;
in vec3 ray;

uniform float half_size;      // = 1
uniform float r_in;           //         relative to half_size
uniform float r_out;
uniform vec3 col_hot;
uniform vec3 col_cool;
uniform float intensity;      // = 1
uniform float dusty;
uniform float speed;          //         0: stands still
uniform float doppler;
uniform float seed;

void main() {
    vec3 o = eye / half_size, d = normalize(ray);
    float pix = max(length(dFdx(d)), length(dFdy(d)));
    uint key = seed_key(seed);

    // where the view runs through the slab that holds the disk
    float tall = mix(0.012, 0.17, dusty) * r_out, dive = d.y + (d.y < 0.0 ? -1e-4 : 1e-4);
    float b = dot(o, d), q = b * b - dot(o, o) + 1.02 * r_out * r_out;
    if (q <= 0.0) discard;
    q = sqrt(q);
    float s0 = (tall - o.y) / dive, s1 = (-tall - o.y) / dive;
    float enter = max(max(min(s0, s1), -b - q), 0.0), leave = min(max(s0, s1), -b + q);
    if (leave <= enter) discard;
    float mid = clamp(-o.y / dive, enter, leave);
    vec3 p = o + d * mid;
    float r = max(length(p.xz), 1e-3), rr = max(r / r_in, 0.5), turn = atan(p.z, p.x) / 6.2831853;

    float toward = dot(vec3(p.z, 0.0, -p.x), -d) / r * inversesqrt(max(rr, 1.0));
    float shift = 1.0 + doppler * toward;                               // gas that comes toward us is brighter
    float tex = gas(rr, turn, time * speed * 1.6, key, 2 + quality, pix * mid / (r * max(abs(d.y), 0.1)));

    vec3 light = vec3(0.0);
    float veil = 1.0;                                                   // what still shines through from behind
    if (dusty < 0.5) {
        float x = (r - r_in) / (r_out - r_in), heat = pow(rr, -0.8);
        float arms = 0.5 + 0.5 * cos(12.566371 * turn + 5.0 * log(rr) + 1.2 * tex);      // two spiral shocks
        float edge = smoothstep(0.0, 0.04, x) * (1.0 - smoothstep(0.45, 1.0, x + 0.15 * tex));
        float thick = edge * (0.35 + 0.6 * smoothstep(-0.5, 0.7, tex) + 0.5 * arms);
        veil = exp(-thick * 0.5 / max(abs(d.y), 0.12));
        light = mix(pow(col_cool, vec3(1.4)), col_hot, clamp(heat * 1.3 * shift - 0.15 + 0.15 * arms, 0.0, 1.0));
        light *= (1.0 - veil) * (0.35 + 2.6 * heat * heat) * shift * shift * shift * exp2(1.2 * tex + 0.5 * arms);
    } else {
        int steps = quality > 1 ? 14 : 9;
        float hop = (leave - enter) / float(steps), s = enter + hop * scatter(), seen = 0.0, where = 0.0;
        float gap1 = mix(r_in, r_out, 0.30 + 0.1 * unit(key)), gap2 = mix(r_in, r_out, 0.62 + 0.1 * unit(scramble(key)));
        for (int i = 0; i < 14; i++) {
            if (i >= steps) break;
            vec3 w = o + d * s;
            float a = max(length(w.xz), 1e-3), x = (a - r_in) / (r_out - r_in);
            float v = w.y / (0.028 + 0.095 * a), g1 = (a - gap1) / 0.035, g2 = (a - gap2) / 0.028;
            float dense = exp(-1.6 * v * v) * smoothstep(0.0, 0.05, x) * (1.0 - smoothstep(0.4, 1.0, x + 0.2 * tex));
            dense *= (1.0 - 0.85 * exp(-g1 * g1) - 0.75 * exp(-g2 * g2)) * exp2(1.6 * tex);
            // starlight grazes the upper layers and dies in the middle plane; dust right before the star glows
            float lit = exp(-3.2 * max(x, 0.0) * exp(-1.1 * v * v)) / (0.35 + 2.0 * a);
            float before = clamp(-dot(w, d) / a, 0.0, 1.0);
            vec3 c = mix(col_cool, col_hot * col_hot, clamp(lit * 1.1 - 0.1, 0.0, 1.0)) * lit * 3.2 + col_cool * 0.15;
            c += col_hot * col_hot * 0.55 * pow(before, 6.0) / (0.3 + 2.0 * a);
            float k = veil * (1.0 - exp(-dense * hop * 26.0));
            light += k * c * shift;
            veil -= k;
            seen += k;
            where += k * s;
            s += hop;
        }
        if (seen > 0.0) p = o + d * (where / seen);          // before or behind the star, as most of the dust is
    }
    light = 1.0 - exp(-light * intensity * 1.7);
    vec4 z = proj * (view * (model * vec4(p * half_size, 1.0)));
    gl_FragDepth = clamp(z.z / z.w * 0.5 + 0.5, 0.0, 1.0);
    frag = lay(light, 1.0 - veil);
}
