#version 300 es
// The lit body under every neon widget: panels, buttons, tabs, toast cards.
// Covers its owner and `pad` units around it. Writes premultiplied colour, never brighter than its alpha.
precision highp float;
precision highp int;

in vec2 v_uv;                       // 0..1 over the plate with its pad, from the upper left
in vec4 v_color;                    // tint and opacity of the node
out vec4 frag;

uniform sampler2D hardware_atlas;   // repeats, one pixel to the unit
uniform bool has_hardware_atlas;
uniform float pad;                  // = 18
uniform float lift;
uniform vec2 plate_size;

uniform vec4 accent;                // = 0 0 0 1; its alpha fades a disabled widget
uniform vec4 tier_color;            // alpha 0: no bracket
uniform float cut;
uniform int corners;                // 1 upper left, 2 upper right, 4 lower right, 8 lower left
uniform int variant;
uniform float fill_alpha;
uniform float glow;
uniform float tint;
uniform float shadow;
uniform float texture_strength;
uniform float style;                // a wash of accent from the left edge
uniform float border_mix;           // 0: edge light gathers in the cut corners, 1: runs evenly

uniform float hover;
uniform float focus;
uniform float press;
uniform float sel;
uniform float chroma;
uniform float shine;
uniform float flash;
uniform float scan;
uniform float trace;                // = 1 unless the frame is being drawn in
uniform float tier_conv;
uniform vec3 ripple;

const int PANEL = 0, GHOST = 1, PRIMARY = 2, WHITE = 3, TAB = 4;
const vec3 GRAPHITE = vec3(0.020, 0.027, 0.050);
const vec3 STEEL = vec3(0.36, 0.44, 0.62);
const vec3 SNOW = vec3(0.933, 0.949, 0.984);

// distance to the outline: negative inside, true outside, so that glows run round the corners
float outline(vec2 p, vec2 half_size, float c) {
    int corner = p.x < 0.0 ? (p.y < 0.0 ? 1 : 8) : (p.y < 0.0 ? 2 : 4);
    vec2 q = abs(p) - half_size;
    if ((corners & corner) == 0) {
        q += 4.0;
        return length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - 4.0;
    }
    float inside = max(max(q.x, q.y), (q.x + q.y + c) * 0.70710678);
    if (inside <= 0.0) return inside;
    vec2 w = q + vec2(0.0, c), facet = vec2(-0.70710678, 0.70710678);
    float along = clamp(dot(w, facet), 0.0, c * 1.41421356);
    float side = length(vec2(q.x, max(q.y + c, 0.0))), base = length(vec2(max(q.x + c, 0.0), q.y));
    return min(length(w - facet * along), min(side, base));
}

void over(inout vec4 below, vec3 c, float a) {
    below = vec4(c * a, a) + below * (1.0 - a);
}

// colour and opacity of the face; y runs 0..1 from top to bottom
vec4 face(float y, vec3 neon, float alive) {
#ifndef INSIDE
    if (variant == PRIMARY) {
        float light = dot(neon * neon, vec3(0.2126, 0.7152, 0.0722));
        vec3 deep = neon * min(0.62, sqrt(0.115 / max(light, 0.02)));          // dark enough for white text, whatever the accent
        float yellow = clamp((neon.g - neon.b) * 1.5, 0.0, 1.0);
        deep = mix(deep, dot(deep, vec3(0.33)) * vec3(0.35, 0.85, 1.5), 0.22 * yellow);   // yellows shade to green, not to brown
        vec3 c = mix(deep * 0.50, deep * 1.22, smoothstep(-0.1, 1.0, y));
        return vec4(mix(c, deep * 1.22, 0.5 * hover) * (1.0 - 0.22 * press), min(fill_alpha + 0.12 + 0.06 * hover, 1.0));
    }
    if (variant == WHITE)
        return vec4(mix(SNOW, vec3(0.74, 0.80, 0.92), y * 0.8) * (1.0 - 0.14 * press) + 0.04 * hover, min(fill_alpha + 0.16, 1.0));
    if (variant == TAB)
        return vec4(mix(GRAPHITE * 1.6, neon * 0.42, sel * (0.25 + 0.75 * y * y) + hover * 0.14), fill_alpha * (0.30 + 0.35 * hover + 0.55 * sel));
    if (variant != PANEL) {
        vec3 c = mix(GRAPHITE * 1.9, neon * 0.36, tint * (0.45 + 0.75 * y) * alive + hover * (0.14 + 0.30 * y));
        return vec4(c * (1.0 - 0.25 * press), fill_alpha * mix(0.60, 0.92, max(hover, alive * 0.5)));
    }
#endif
    return vec4(mix(GRAPHITE * 1.4, neon * 0.30, tint * (1.0 - y) + 0.10 * focus), fill_alpha);
}

#ifdef INSIDE

// What is left of a plain panel where its edge is far away, see PlateBackdrop::rim.
void main() {
    vec4 o = vec4(0.0), f = face((v_uv.y * (plate_size.y + 2.0 * pad) - pad) / plate_size.y, accent.rgb, accent.a);
    over(o, vec3(0.0, 0.004, 0.012), shadow * (1.0 + 0.5 * lift) * trace * 0.25);
    over(o, f.rgb, f.a * trace);
    frag = o * v_color.a;
}

#else

void main() {
    vec2 h = plate_size * 0.5, at = v_uv * (plate_size + 2.0 * pad) - pad, p = at - h, uv = at / plate_size;
    float c = clamp(cut, 1.0, max(0.34 * min(plate_size.x, plate_size.y), 1.0));
    float d = outline(p, h, c), in_d = max(-d, 0.0), out_d = max(d, 0.0);
    float px = max(length(vec2(dFdx(p.x), dFdy(p.x))), 1e-3);                   // units per pixel
    float body = clamp(0.5 - d / px, 0.0, 1.0);
    bool panel = variant == PANEL;
    bool near_edge = d > -40.0;                                                 // most of a large panel needs no edge light
    float alive = accent.a, diagonal = clamp(abs(p.x / h.x + p.y / h.y) * 0.5, 0.0, 1.0);
    vec3 neon = accent.rgb, pale = mix(neon, vec3(1.0), 0.45);
    vec4 o = vec4(0.0);

    // shadow, then the glow around the plate
    float drop = mix(5.0, 10.0, lift) * (1.0 - 0.7 * press), soft = mix(12.0, 19.0, lift);
    float shade = near_edge ? smoothstep(soft, -soft * 0.5, outline(p - vec2(0.0, drop), h, c)) : 1.0;
    over(o, vec3(0.0, 0.004, 0.012), shadow * (1.0 + 0.5 * lift) * shade * trace * (panel ? 1.0 - 0.75 * body : 1.0));
    if (d > -1.0) {
        float heat = panel ? 0.10 + 0.14 * focus : variant == TAB ? 0.25 * sel + 0.10 * hover : variant == GHOST ? 0.10 + 0.34 * hover : 0.34 + 0.22 * hover;
        heat = (heat + 0.30 * flash + 0.12 * focus) * glow * alive * trace * (0.55 + 0.45 * diagonal);
        float aura = (0.55 * exp(-out_d / 2.6) + 0.45 * exp(-out_d / 8.0)) * smoothstep(pad, pad * 0.35, out_d);
        over(o, neon, clamp(heat * aura * (1.0 - body), 0.0, 1.0));
    }

    // the face and what lies under it
    vec4 f = face(uv.y, neon, alive);
    over(o, f.rgb, f.a * body * trace);
    if (has_hardware_atlas && texture_strength > 0.0) {
        float edgeward = smoothstep(0.15, 1.0, abs(uv.x - 0.5) * 2.0);         // the middle belongs to the text
        vec3 relief = (texture(hardware_atlas, at / 512.0).rgb - 0.5) * mix(vec3(1.0), neon, 0.6);
        o.rgb = clamp(o.rgb + relief * texture_strength * (variant == WHITE ? 0.22 : 0.42) * edgeward * edgeward * body * trace, 0.0, o.a);
    }
    if (style > 0.0) over(o, neon, style * 0.30 * exp(-at.x / 90.0) * body * trace);

    // light that rises from the lower edge
    float rise = (1.0 - uv.y) * plate_size.y;
    if (variant == TAB) over(o, neon, 0.30 * sel * exp(-rise / 9.0) * body);
    if (variant == GHOST || variant == PRIMARY) over(o, pale, (0.10 + 0.22 * hover) * alive * exp(-rise / 7.0) * body);
    if (press > 0.0) over(o, vec3(0.0), 0.45 * press * exp(-in_d / 5.0) * (1.0 - 0.6 * uv.y) * body);

    // a ring runs out from the finger
    if (ripple.z > 0.0 && ripple.z < 1.0) {
        float reach = length(max(ripple.xy, plate_size - ripple.xy)) * 1.05 * ripple.z, r = length(at - ripple.xy);
        float wave = smoothstep(reach + 2.0, reach - 2.0, r) * (0.10 + 0.38 * smoothstep(reach - 26.0, reach, r));
        over(o, variant == WHITE ? neon : pale, wave * (1.0 - ripple.z) * body);
    }
    // a leaning shine passes
    if (shine > 0.0 && shine < 1.0) {
        float s = at.x + at.y * 0.6 - mix(-0.25, 1.25, shine) * (plate_size.x + plate_size.y);
        over(o, vec3(1.0), 0.42 * exp(-s * s / 260.0) * sin(shine * 3.1416) * body);
    }
    // one scan from top to bottom, with its trail
    if (scan > 0.0 && scan < 1.0) {
        float y = at.y - scan * plate_size.y;
        float k = y < 0.0 ? 0.16 * exp(y / 46.0) + 0.75 * exp(y / 1.6) : 0.75 * exp(-y / 1.2);
        over(o, pale, k * sin(scan * 3.1416) * body);
    }

    if (near_edge) {
        // lit upper bevel
        float bevel = exp(-in_d / 1.3) * smoothstep(0.30, -0.05, uv.y) * body;
        over(o, panel ? pale : vec3(1.0), bevel * (variant == WHITE ? 0.5 : 0.16 + 0.12 * hover) * alive * trace);

        // the edge itself; while it is being drawn in, it grows from both ends of the diagonal
        float w = panel ? 1.0 : 1.2, line = clamp(0.5 + (w * 0.5 - abs(d + w * 0.5)) / px, 0.0, 1.0);
        float power = panel ? mix(0.16 + 0.70 * diagonal * diagonal * diagonal, 0.55, border_mix) + 0.30 * focus
                    : variant == TAB ? 0.10 + 0.25 * hover + 0.45 * sel
                    : variant == GHOST ? 0.46 + 0.50 * hover : 0.85 + 0.15 * hover;
        if (trace < 1.0) {
            float front = 1.0 - trace * 1.15, spark = (diagonal - front - 0.04) * 30.0;
            power = mix(1.0, power, trace * trace) * smoothstep(front, front + 0.08, diagonal);
            over(o, pale, 0.8 * exp(-spark * spark) * exp(-abs(d) / 2.0) * step(0.001, trace));
        }
        vec3 tone = mix(STEEL, neon, clamp(0.66 + 0.34 * chroma + 0.3 * border_mix, 0.0, 1.0));
        tone = mix(tone, vec3(1.0), clamp(0.30 * hover + 0.8 * flash + (variant == PRIMARY ? 0.22 : 0.0), 0.0, 1.0));
        over(o, tone, clamp(power + flash, 0.0, 1.0) * line * alive);

        // keyboard focus: a second, brighter line outside
        if (!panel && focus > 0.0) over(o, mix(neon, vec3(1.0), 0.65), 0.95 * focus * clamp(0.5 + (0.8 - abs(d - 3.6)) / px, 0.0, 1.0));

        // tier brackets close in on the upper right and lower left corner
        if (tier_color.a > 0.0) {
            vec2 q = p.x > p.y ? vec2(p.x - h.x, -p.y - h.y) : vec2(-p.x - h.x, p.y - h.y);
            float gap = mix(7.0, 2.5, tier_conv), arm = mix(12.0, 26.0, tier_conv);
            float bar = max(abs(max(q.x, q.y) - gap) - 1.0, -min(q.x, q.y) - arm);
            over(o, tier_color.rgb, clamp(0.5 - bar / px, 0.0, 1.0) * mix(0.45, 1.0, tier_conv) * tier_color.a * trace);
        }
    }
    frag = o * v_color.a;
}

#endif
