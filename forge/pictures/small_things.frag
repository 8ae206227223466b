// Paints one small picture: graphite things on a dark, wet floor, lit by their own lamps.
// Painted once, never drawn in play. Writes premultiplied colour; the ground is clear, so that a picture melts into its plate.
// Comes after small_things.glsl; THINGS and SKY name what is in the picture.

in vec2 v_uv;                       // 0..1 over the cell, from the upper left
out vec4 frag;

uniform vec3 tint;                  // light of the section
uniform vec3 warm;                  // the other light: lamps, windows, suns
uniform float aspect;               // width / height of the cell
uniform vec3 eye;
uniform vec3 aim;
uniform float lens;
uniform float rise;                 // raises the view without tilting it
uniform float side;                 // where things stand: 0 middle, 1 right edge
uniform float fade;                 // part of the width over which the left edge melts
uniform float band;                 // part of the height that is ever shown
uniform float ground;               // how far the floor reaches, 0: none
uniform float halo;                 // haze behind the things
uniform float gain;
uniform bool faint;                 // a drawing in light, for pictures shown at 0.3

const float FAR = 40.0;

Hit scene(vec3 p) {
    Hit h = Hit(FAR, METAL);
    THINGS(h, p);
    return h;
}

vec3 slope(vec3 p) {
    vec2 e = vec2(0.0015, 0.0);
    return normalize(vec3(scene(p + e.xyy).d - scene(p - e.xyy).d, scene(p + e.yxy).d - scene(p - e.yxy).d, scene(p + e.yyx).d - scene(p - e.yyx).d));
}

bool shines(float kind) { return kind == LAMP || kind == WINDOW; }

vec3 lamp(float kind) { return kind == LAMP ? mix(tint, vec3(1.0), 0.35) * 1.5 : mix(warm, vec3(1.0), 0.25) * 1.4; }

vec3 sun(vec3 p, float facing) {
    vec2 u = p.xy * 8.0;
    float boil = dust(u) * 0.5 + dust(u * 2.3) * 0.3 + dust(u * 5.2) * 0.2;
    return mix(warm * vec3(1.25, 0.60, 0.34), vec3(1.5, 1.32, 0.98), smoothstep(0.0, 1.0, facing) * (0.80 + 0.3 * boil)) * (0.92 + 0.25 * boil);
}

vec3 view(vec3 p) {
    float glow = exp(-1.6 * pow(length((p.xy - vec2(0.55, 0.75)) * vec2(0.9, 1.4)), 2.0));
    return mix(tint * 0.10, mix(tint, vec3(1.0), 0.35), glow) * (0.9 + 0.2 * dust(p.xy * 3.0));
}

vec3 world(vec3 p, vec3 n, float rim) {
    vec2 u = n.xz * 6.0;
    float land = smoothstep(0.48, 0.60, dust(u) * 0.6 + dust(u * 2.3) * 0.3 + dust(u * 5.0) * 0.1);
    float day = smoothstep(-0.15, 0.65, dot(n, normalize(vec3(0.5, 0.75, -0.3))));
    vec3 c = mix(tint * 0.16, vec3(0.20, 0.19, 0.17), land) * day * 1.6 + tint * 1.1 * pow(rim, 0.6) * (0.3 + 0.7 * day);
    return c + tint * 0.45 * exp(-abs(p.x + 0.12 + 0.1 * p.z) * 7.0);
}

vec3 surface(vec3 p, vec3 n, vec3 dir, float kind) {
    float facing = clamp(dot(n, -dir), 0.0, 1.0), rim = pow(1.0 - facing, 3.0);
    if (shines(kind)) return faint && kind == WINDOW ? warm * 0.5 : lamp(kind) * 1.15;
    if (kind == SUN) return sun(p, facing);
    if (kind == VIEW) return view(p);
    if (kind == WORLD) return world(p, n, rim);

    float open = clamp(0.25 + scene(p + n * 0.14).d / 0.14 * 0.75, 0.0, 1.0);          // corners stay dark
    float edge = clamp((scene(p - n * 0.03).d + 0.03) / 0.03, 0.0, 1.0);               // outer edges catch light
    float key = clamp(dot(n, normalize(vec3(0.75, 0.55, -0.45))), 0.0, 1.0) * open;
    float front = clamp(dot(n, normalize(vec3(-0.4, 0.5, 0.8))), 0.0, 1.0), top = clamp(n.y * 0.5 + 0.5, 0.0, 1.0);
    vec3 base = kind == DARK ? vec3(0.022, 0.030, 0.055) : vec3(0.050, 0.066, 0.110);
    if (kind == LEAF) return tint * (0.25 + 0.65 * top + 0.4 * rim);
    if (faint && kind == GLASS) return tint * (0.04 + 0.5 * rim);
    if (faint) return base * 0.25 * open + tint * (0.22 * key + 1.7 * edge * (0.30 + 0.70 * top) + 0.55 * rim);

    vec3 c = base * (0.35 + 1.1 * front + 0.7 * top) * open + tint * (0.55 * key + 0.75 * edge * (0.25 + 0.75 * top) + 0.35 * rim);
    if (kind == GLASS) c = c * 0.5 + tint * (0.10 + 0.6 * rim);
    if (kind == SOIL) return c * 0.30 * exp(-0.14 * dot(p.xz, p.xz)) + tint * 0.16 * pow(rim, 1.5);
    Hit near = scene(p + n * 0.18);                                                     // lamps light their neighbours
    return shines(near.kind) ? c + lamp(near.kind) * 0.30 * exp(-near.d * 5.0) : c;
}

// colour along a ray, and how far it went; light gathers near every lamp on the way
vec3 look(vec3 from, vec3 dir, int steps, float reach, out float t) {
    vec3 glow = vec3(0.0);
    Hit h = Hit(FAR, METAL);
    t = 0.0;
    for (int i = 0; i < 200; i++) {
        if (i >= steps || t > reach) break;
        h = scene(from + dir * t);
        if (shines(h.kind) && !faint) glow += lamp(h.kind) * 0.016 / (0.012 + h.d * h.d * 14.0) * min(h.d, 0.2);
        if (h.kind == SUN) glow += warm * vec3(1.0, 0.72, 0.50) * 0.12 * exp(-h.d * 5.0) * min(h.d, 0.25);
        if (h.d < (faint ? 0.0003 : 0.0012) * t) break;
        t += h.d * (faint ? 0.72 : 0.86);
    }
    if (t > reach) {
        t = FAR;
        return glow;
    }
    vec3 p = from + dir * t;
    return surface(p, slope(p), dir, h.kind) + glow;
}

// the wet floor: a pool of light, and the things once more, upside down
vec4 wet_floor(vec3 g, vec3 dir, vec3 before) {
    vec3 ripple = normalize(vec3((dust(g.xz * 22.0) - 0.5) * 0.04, 1.0, (dust(g.zx * 19.0) - 0.5) * 0.04));
    float t, clear = smoothstep(0.0, 0.5, scene(g + vec3(0, 0.02, 0)).d), far = exp(-dot(g.xz, g.xz) / (ground * ground));
    vec3 mirror = look(g + vec3(0, 0.01, 0), reflect(dir, ripple), 70, 9.0, t);
    vec3 c = before + tint * 0.055 * far * (0.4 + 0.6 * clear) + mirror * (0.34 * far + 0.06) * (t < FAR ? exp(-1.2 * t * abs(dir.y)) : 1.0);
    return vec4(c, clamp(max(max(c.r, c.g), c.b) * 1.5 + 0.25 * far * (1.0 - clear), 0.0, 1.0));
}

vec4 paint(vec2 uv) {
    vec2 q = (uv * 2.0 - 1.0) * vec2(aspect, -1.0) - vec2(side * aspect, -rise);
    vec3 f = normalize(aim - eye), r = normalize(cross(f, vec3(0, 1, 0))), u = cross(r, f), dir = normalize(f * lens + r * q.x + u * q.y);
    float t, down = dir.y < 0.0 ? -eye.y / dir.y : FAR;
    vec4 c = vec4(look(eye, dir, faint ? 200 : 110, faint ? 16.0 : 9.0, t), 0.0);
    bool solid = t < FAR;
    c.a = solid ? 1.0 : 0.0;
    if (ground > 0.0 && t > down && down < ground * 5.5) {
        c = wet_floor(eye + dir * down, dir, solid ? vec3(0.0) : c.rgb);
        solid = false;
    }
    vec2 k = q * vec2(0.62, 1.0) - vec2(0.0, 0.12);
    c.rgb += SKY(q, eye, dir, tint, warm) + tint * halo * 1.15 * exp(-2.3 * dot(k, k)) * (solid ? 0.08 : 1.0);
    c.rgb = max(mix(vec3(dot(c.rgb, vec3(0.30, 0.59, 0.11))), c.rgb, 1.30), 0.0);       // lamps keep their colour when small
    c.rgb = 1.0 - exp(-c.rgb * gain);
    if (faint) {                                                                         // night above calms the sky behind the cards
        float night = smoothstep(0.62, 0.06, uv.y) * (solid ? 0.0 : 1.0);
        c = vec4(c.rgb * (1.0 - 0.5 * night), max(solid ? 0.30 : 0.0, night));
    }
    return vec4(c.rgb, clamp(max(c.a, max(max(c.r, c.g), c.b)), 0.0, 1.0));
}

void main() {
    vec2 px = vec2(abs(dFdx(v_uv.x)), abs(dFdy(v_uv.y)));
    vec4 c = vec4(0.0);
    for (int i = 0; i < 4; i++) c += paint(v_uv + (vec2(float(i & 1), float(i >> 1)) - 0.5) * 0.5 * px) * 0.25;
    vec2 shown = vec2(v_uv.x, (v_uv.y - 0.5) / band + 0.5);
    vec2 m = smoothstep(vec2(0.0), vec2(max(fade, 0.02), 0.14), shown) * smoothstep(vec2(0.0), vec2(0.05, 0.24), 1.0 - shown);
    frag = c * (faint ? 1.0 : aspect < 1.2 ? smoothstep(1.0, 0.66, length(v_uv * 2.0 - 1.0)) : m.x * m.y);
}
