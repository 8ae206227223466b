// What surrounds a star: soft corona with streamers, the thin glowing rim, arches of plasma on the limb.
// Without rim and arches it is the glow of any body.

#include "light.glsl"
#include "plasma.glsl"

in vec2 uv;
in vec3 side;
in vec3 front;

uniform vec3 glow_col;
uniform float intensity;      // = 1
uniform float star_r;         //         body radius / glow radius
uniform float falloff;        // = 5     below 2.7: a star wrapped in dust, its rim does not show
uniform float ray_amt;
uniform float seed;
uniform float chromo;
uniform float prom;
uniform vec3 chromo_col;

void main() {
    float r = length(uv), pix = max(length(dFdx(uv)), length(dFdy(uv)));
    float outside = clamp((r - star_r) / pix + 0.5, 0.0, 1.0);
    float x = clamp((r - star_r) / (1.0 - star_r), 0.0, 1.0);
    float h = max(r / star_r - 1.0, 0.0);                               // height over the limb, in body radii
    float bare = smoothstep(2.62, 2.78, falloff);
    float haze = exp(-max(1.0 - r / star_r, 0.0) * mix(5.0, 40.0, bare));   // the glow reaches a little way before the body
    float most = pow(1.0 - x, max(falloff - 1.5 * ray_amt, 1.0)) * exp(ray_amt * (1.2 + 2.2 * ray_amt)) * intensity;
    float last = smoothstep(0.015, 0.05, most);                         // its end, where it can no longer be seen
    if (r >= 1.0 || haze < 0.01 || (h > 0.4 && last <= 0.0)) discard;

    uint key = seed_key(seed);
    vec3 n = normalize(side), f = normalize(front);
    vec3 deep = shade(glow_col, 0.85 + 0.45 * smoothstep(0.0, 0.35, x));

    // streamers belong to directions in space, so they stay in place when the view turns
    float streak = 0.0;
    if (ray_amt > 0.0) {
        streak = churn(n * 2.3, key + 3u, phase(84.0));
        if (quality > 0) streak += 0.55 * churn(n * 6.7 + 0.2 * h, key + 5u, phase(60.0));
        if (quality > 1) streak += 0.3 * churn(n * 17.0 + 0.3 * h, key + 6u, phase(42.0));
    }
    float glow = pow(1.0 - x, max(falloff + 1.5 * ray_amt * streak, 0.5));
    glow *= exp(ray_amt * (1.2 + 2.2 * ray_amt) * streak * smoothstep(0.0, 0.3, x));
    float reach = mix(0.3, 1.0, bare) * min(0.04 * falloff * falloff + 0.5 * ray_amt * ray_amt, 1.2);     // far glows are thin
    vec3 col = deep * glow * (0.30 + 0.70 * glow) * last + mix(deep, vec3(0.9), 0.25) * 0.6 * bare * exp(-h * 16.0);
    col *= intensity * reach * haze;

    vec3 fire = chromo_col * chromo_col * vec3(1.0, 1.7, 0.6) * bare;
    if (chromo > 0.0 && h < 0.12 && outside > 0.0) {
        // the rim, with a grassy top
        float grass = churn(n * 70.0 + f * h * 40.0, key + 8u, phase(6.0)) * 0.5 + 0.6;
        col += outside * fire * chromo * (2.6 * exp(-h / (0.004 + 0.011 * grass)) + 0.12 * exp(-h / 0.035));
    }

    float solid = 0.0;
    if (prom * bare > 0.0 && h < 0.4 && outside > 0.0) {
        // arches: plasma threads strung from foot to foot
        float group = churn(n * 1.9, key + 11u, phase(140.0)), bump = churn(n * 5.2, key + 12u, phase(70.0));
        float tall = 0.26 * prom * bare * sqrt(max(bump * 1.1 + group * 1.2 - 0.25, 0.0));
        float y = h / max(tall, 1e-4);
        if (y < 1.4) {
            vec3 q = n * 7.0 + f * y * 6.0;
            float a = churn(q, key + 13u, phase(20.0));
            float b = quality > 0 ? churn(q * 2.7 + a, key + 14u, phase(12.0)) : 0.0;
            float c = quality > 1 ? churn(q * 7.1 + b, key + 15u, phase(10.0)) : 0.0;
            y += 0.10 * b + 0.05 * c;
            float thread = 1.0 - min(abs(a + 0.5 * b + 0.22 * c) * 2.0, 1.0);
            thread = mix(thread * thread, 0.3, smoothstep(0.003, 0.012, pix / star_r));
            float band = (1.0 - smoothstep(0.85, 1.15, y)) * (0.30 + 0.70 * smoothstep(0.25, 0.85, y));
            band *= smoothstep(0.02, 0.08, tall) * outside;
            solid = band * (0.35 + 0.65 * thread);
            col = mix(col, fire * (0.55 + 0.9 * thread) + deep * (0.15 + 4.6 * thread * thread), solid);
            col += (fire * 0.30 + deep * 0.15) * band;
        }
    }
    col = 1.0 - exp(-col);
    // over the body it only adds; outside it also hides some of the sky, or stars would shine through the brightest glow
    float cover = mix(min(col.r, min(col.g, col.b)), 0.45 * peak(col), outside);
    frag = lay(col, max(cover, 0.8 * solid));
}
