#version 300 es
// A pane of sapphire glass: frosts and darkens what was drawn behind it, so that text reads over any sky.
precision highp float;
precision highp int;

in vec2 v_uv;                       // 0..1 over the pane, from the upper left
in vec2 v_screen;                   // 0..1 over the view, from the upper left
in vec4 v_color;                    // alpha: how far the pane has come in
out vec4 frag;

uniform sampler2D backdrop;         // everything drawn before, linear, whole mipmaps, clamped
uniform sampler2D frosted;          // the same blurred, no mipmaps
uniform float strength;
uniform float cut_px;
uniform int corners;                // = 15; 1 upper left, 2 upper right, 4 lower right, 8 lower left
uniform vec2 panel_size;

const vec3 SAPPHIRE = vec3(0.024, 0.043, 0.078);
const vec3 DAYLIGHT = vec3(0.50, 0.70, 1.00);

float outline(vec2 p, vec2 half_size, float c) {
    int corner = p.x < 0.0 ? (p.y < 0.0 ? 1 : 8) : (p.y < 0.0 ? 2 : 4);
    vec2 q = abs(p) - half_size;
    if ((corners & corner) != 0) return max(max(q.x, q.y), (q.x + q.y + c) * 0.70710678);
    q += 4.0;
    return length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - 4.0;
}

// four reads of a small mipmap, weighted so that its pixels never show
vec3 blurred(vec2 uv, float level) {
    float l = clamp(floor(level + 0.5), 0.0, 6.0);
    vec2 n = vec2(textureSize(backdrop, int(l))), x = uv * n - 0.5, i = floor(x), f = x - i, f2 = f * f, f3 = f2 * f, g = 1.0 - f;
    vec2 w0 = g * g * g / 6.0, w1 = (4.0 - 6.0 * f2 + 3.0 * f3) / 6.0, w3 = f3 / 6.0, a = w0 + w1, b = 1.0 - a;
    vec2 lo = (i - 0.5 + w1 / a) / n, hi = (i + 1.5 + w3 / b) / n;
    return (textureLod(backdrop, lo, l).rgb * a.x + textureLod(backdrop, vec2(hi.x, lo.y), l).rgb * b.x) * a.y
         + (textureLod(backdrop, vec2(lo.x, hi.y), l).rgb * a.x + textureLod(backdrop, hi, l).rgb * b.x) * b.y;
}

void main() {
#ifdef INSIDE                           // far from the edge: nothing is bent or cut there
    vec2 at = v_uv * panel_size;
    float away = 1.0 - v_color.a, cover = 1.0 - away * away, rim = 0.0;
    vec3 behind = texture(frosted, v_screen).rgb;
#else
    vec2 h = panel_size * 0.5, at = v_uv * panel_size, p = at - h;
    float px = max(length(vec2(dFdx(p.x), dFdy(p.x))), 1e-3);                       // units per pixel
    vec2 view_per_unit = abs(vec2(dFdx(v_screen.x), dFdy(v_screen.y))) / px;
    float d = outline(p, h, clamp(cut_px, 0.0, 0.34 * min(panel_size.x, panel_size.y)));
    float away = 1.0 - v_color.a, cover = clamp(0.5 - d / px, 0.0, 1.0) * (1.0 - away * away);
    if (cover <= 0.0) {
        frag = vec4(0.0);
        return;
    }

    // the ground rim bends what lies behind it
    float rim = clamp(1.0 + d / 9.0, 0.0, 1.0);
    vec2 bent = v_screen - sign(p) * rim * rim * 14.0 * view_per_unit * step(-9.0, abs(p) - h);
    vec3 behind = blurred(bent, 3.0 - log2(px) + (strength > 1.1 ? 1.0 : 0.0));
#endif

    // suns stay calm, colour stays alive
    behind /= 1.0 + 1.1 * max(behind.r, max(behind.g, behind.b));
    behind = mix(vec3(dot(behind, vec3(0.30, 0.59, 0.11))), behind, 1.25);
    float k = clamp(strength, 0.0, 1.6);
    vec3 c = SAPPHIRE * (0.55 + 0.45 * k) + behind * (0.78 - 0.22 * k + 0.35 * rim);

    // daylight from above, and one slanting reflection
    float slant = at.x * 0.55 + at.y;
    c += DAYLIGHT * (0.010 + 0.040 * exp(-at.y / 90.0) + 0.014 * smoothstep(0.0, 60.0, slant) * smoothstep(240.0, 120.0, slant));
    c += (fract(dot(gl_FragCoord.xy, vec2(0.7548777, 0.5698403))) - 0.5) / 255.0;
    frag = vec4(clamp(c, 0.0, 1.0), 1.0) * cover;
}
