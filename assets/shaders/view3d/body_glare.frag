// The blinding light itself: bloom round the star, and the spikes of a lens.

#include "light.glsl"
#include "plasma.glsl"

in vec2 uv;

uniform vec3 glow_col;
uniform float intensity;      // = 1
uniform float star_r;         //         star radius / glare radius
uniform float spikes;
uniform float throb;          //         radians per second

void main() {
    float r = length(uv);
    if (r >= 1.0) discard;
    float rho = r / star_r, h = max(rho - 1.0, 0.0), far = 1.0 - r;
    float small = 0.2 / star_r, fierce = small * small;                 // the smaller the star, the more it blinds
    float over = min(rho * rho, 1.0);
    float white = clamp(fierce - 1.0, 0.0, 1.0) * (1.0 - smoothstep(0.85, 1.35, rho));      // a small star is white to the edge
    float bloom = 0.20 * fierce * far * far / (1.0 + 9.0 * h + 6.0 * h * h) * mix(0.3 - 0.2 * white, 1.0, over * over);

    float ray = 0.0;
    if (spikes > 0.0) {
        float thin = star_r * 0.10 * (1.15 - r), cube = far * far * far;
        vec2 a = uv / thin, c = vec2(a.x + a.y, a.x - a.y) * 0.7071;
        a = 1.0 / (1.0 + a * a);
        c = 1.0 / (1.0 + c * c);
        ray = (a.x + a.y + 0.3 * far * far * (c.x + c.y)) * cube;
    }
    vec3 deep = mix(shade(glow_col, 1.5), vec3(0.44, 0.56, 0.80), white);
    vec3 col = deep * bloom * 1.6 + glow_col * bloom * bloom * 0.8 + mix(deep, glow_col, 0.5) * ray * spikes * 1.6;
    float ball = rho * 0.8;
    col += mix(glow_col, vec3(0.78, 0.86, 1.0), white) * clamp((fierce - 1.0) * 0.07, 0.0, 0.3) * exp(-ball * ball * ball);
    col = 1.0 - exp(-col * intensity * (1.0 + 0.3 * sin(time * throb) * motion_scale));
    frag = lay(col, mix(min(col.r, min(col.g, col.b)), 0.5 * peak(col), smoothstep(0.9, 1.4, rho)));
}
