// The black hole as its own gravity shows it. Every pixel's light is followed back along its bent path until it meets
// the disk: directly, once around behind the hole, and a last time in the thin ring at the shadow's edge.

#include "light.glsl"
#include "orbiting_gas.glsl"

in vec3 ray;

uniform vec3 ring_col;
uniform float ring_amt;
uniform float b_shadow;       //         radius of the shadow
uniform float disk_half;      //         radius of the disk
uniform float disk_on;
uniform vec3 disk_n;          //         axes of the disk in scene space
uniform vec3 disk_u;
uniform vec3 disk_v;
uniform float r_in;           //         relative to disk_half
uniform float r_out;
uniform vec3 col_hot;
uniform vec3 col_cool;
uniform float intensity;      // = 1
uniform float speed;          //         0: stands still
uniform float doppler;        //         0: none, 1: as bright as nature has it

const float PI = 3.1415927;

void main() {
    float hole = b_shadow / 2.598;                   // radius of the horizon
    vec3 eye = camera - model[3].xyz, d = normalize(ray);
    float far = length(eye);
    vec3 er = eye / far;
    float ca = -dot(d, er);
    vec3 et = d + er * ca;
    float sa = max(length(et), 1e-5);
    et /= sa;
    float b = far * sa;                              // how far the straight line would miss the centre
    float pix = max(length(dFdx(d)), length(dFdy(d))) * far;

    // Light stays in one plane through the hole. Where that plane cuts the disk, the path is asked for its distance:
    // first for the direct view, then half a turn further on for the view around and behind.
    float phi = atan(dot(disk_n, er), -dot(disk_n, et));
    if (phi < 0.0) phi += PI;
    vec3 at = er * cos(phi) + et * sin(phi), onward = et * cos(phi) - er * sin(phi);
    vec2 r = vec2(1e4), steep = vec2(0.0);
    if (disk_on > 0.5 && ca > 0.0) {
        float u = hole / far, v = u * ca / sa;       // u: horizon / distance, v: its change along the path
        for (int k = 0; k < 2; k++) {
            float s = (k == 0 ? phi : PI) / 16.0;
            for (int i = 0; i < 16; i++) {
                v += (1.5 * u * u - u) * 0.5 * s;
                u += v * s;
                v += (1.5 * u * u - u) * 0.5 * s;
                if (u > 1.0 || u < 0.0) break;
            }
            if (u <= 0.0) break;                                        // gone for good
            if (u > 1.0) { r[k] = hole; r.y = hole; break; }            // swallowed
            r[k] = hole / u;
            steep[k] = v / u;
        }
    }
    vec2 foot = max(abs(dFdx(r)), abs(dFdy(r)));     // what one pixel covers of the disk

    vec3 light = vec3(0.0);
    float veil = 1.0;                                // what still shines through from behind
    float inner = r_in * disk_half, outer = r_out * disk_half;
    float lz = b * dot(cross(et, er), disk_n);       // how much the light runs with the disk's rotation
    for (int k = 0; k < 2; k++) {
        float x = (r[k] - inner) / (outer - inner), soft = min(foot[k] / (outer - inner), 0.1);
        if (x <= -soft || x >= 1.0) continue;
        float rr = max(r[k], inner), u = hole / rr, heat = pow(rr / inner, -1.3);
        vec3 p = k == 0 ? at : -at;
        float turn = atan(dot(p, disk_v), dot(p, disk_u)) / (2.0 * PI);
        float tex = gas(rr / inner, turn, time * speed * 2.0, 7u, k == 0 ? 2 + quality : 2, foot[k] / rr);
        tex *= 1.0 - smoothstep(0.04, 0.25, foot[k] / rr);

        // the way through the gas is longer where it is met at a slant
        float slant = max(abs(dot(disk_n, onward)) * inversesqrt(1.0 + steep[k] * steep[k]), 0.12);
        float thick = smoothstep(-soft, 0.03 + soft, x) * (1.0 - smoothstep(0.3, 1.0, x + 0.15 * tex));
        thick *= (0.3 + 1.2 * smoothstep(-0.5, 0.7, tex)) * (0.45 + 4.0 * heat);
        float a = veil * (1.0 - exp(-thick * 0.6 / slant));

        // Doppler shift and redshift of gas on a circular orbit
        float g = sqrt(max(1.0 - 1.5 * u, 0.02)) / max(1.0 - lz * sqrt(0.5 * hole / (rr * rr * rr)), 0.2);
        float shift = pow(g, doppler * 1.6), t = smoothstep(0.12, 1.1, (heat * 1.25 + 0.1 * tex) * shift);
        vec3 c = mix(pow(col_cool, vec3(1.25)), col_hot * col_hot, t * t);
        c *= (0.85 + 3.0 * heat) * pow(shift, 2.3) * exp2(1.7 * tex);
        c *= mix(vec3(1.0), vec3(0.85, 1.0, 1.3), clamp(shift * 2.0 - 2.0, -0.5, 1.0));
        light += a * c * intensity;
        veil -= a;
    }

    // light that circled the hole before it escaped
    float w = max(pix * 0.8, b_shadow * 0.007), q = (b - b_shadow * 1.006) / w;
    light += ring_col * exp(-q * q) * ring_amt * veil * 1.6;
    light = 1.0 - exp(-light * 0.95);
    // neither sky nor glow is seen in the shadow, and little in the gap between ring and disk
    veil *= 1.0 - 0.8 * disk_on * (1.0 - smoothstep(1.2, 1.6, b / b_shadow));
    if (ca > 0.0) veil *= clamp((b - b_shadow) / pix + 0.5, 0.0, 1.0);

    if (disk_on > 0.5) {
        // what the brightest gas spills over its surroundings, leaning to the side that comes toward us
        vec3 wide = cross(disk_n, er), tall = cross(er, wide);
        float open = max(length(wide), 1e-3);
        vec2 e = vec2(dot(et, wide), dot(et, tall)) * b / (open * inner);
        e = vec2(e.x - 0.9 * doppler, e.y / (0.45 + 0.55 * abs(dot(disk_n, er))));
        vec3 spill = col_hot * col_cool * intensity * 0.38 / (1.0 + 0.5 * dot(e, e));
        light += (1.0 - light) * spill * smoothstep(1.0, 1.9, b / b_shadow) * (1.0 - smoothstep(0.4, 1.0, b / disk_half));
    }
    frag = lay(light, 1.0 - veil);
}
