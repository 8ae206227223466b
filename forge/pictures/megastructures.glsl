// The nine great structures, each as its story tells it. space_scene.frag lights them; x to the right, y up, z away.

#define LEAF 12.0           // of the door; the floor of the slip
#define STONE 13.0
#define EMBER 14.0
#define WATER 15.0
#define PANE 16.0
#define THREAD 17.0
#define SHEET 18.0
#define BRASS 19.0

// A hollow moon, warm inside, with a shelf along its wall.
void hearth(vec3 p, inout Thing t) {
    float r = length(p), crust = 0.0, mouth = length(p - vec3(-0.20, 0.10, -0.46)) - 0.40;
    if (abs(r - 0.52) < 0.10) {
        crust = 0.050 * hills3(p * 5.0 + 3.0, 5) - 0.030;
        for (int i = u_zero; i < 9; i++) {
            vec2 o = dice2(vec2(i, 12)) * vec2(TAU, 1.6) - vec2(0.0, 0.8);
            float pit = length(p - 0.52 * vec3(cos(o.x) * cos(o.y), sin(o.y), sin(o.x) * cos(o.y))) / (0.05 + 0.09 * dice(vec2(i, 3)));
            crust += 0.012 * smoothstep(0.3, 0.0, abs(pit - 1.0)) - 0.022 * smoothstep(1.0, 0.5, pit);
        }
        mouth += 0.05 * hills3(p * 9.0, 3) - 0.02;
    }
    nearer(t, max(max(r - 0.52 - crust, 0.45 - r), -mouth) * 0.8, STONE, p);
    nearer(t, max(max(max(abs(p.y + 0.13) - 0.007, r - 0.46), 0.35 - length(p.xz)), -mouth), BRASS, p);
    float cups = atan(p.z, p.x) * 30.0 / TAU;
    if (dice(vec2(floor(cups), 5)) > 0.72)
        nearer(t, max(max(abs(fract(cups) - 0.5) * 0.080 - 0.011, abs(length(p.xz) - 0.385) - 0.011), abs(p.y + 0.109) - 0.015), SHEET, p);
    nearer(t, length(p + vec3(0.0, 0.04, 0.0)) - 0.075, EMBER, p);
}

// Shelves that bend away beyond the horizon, a label on each, hardly a jar left.
void pantry(vec3 p, inout Thing t) {
    p.y += 0.030 * p.x * p.x;
    vec2 size = vec2(0.27, 0.185), grid = p.xy / size, cell = floor(grid);
    vec3 l = vec3((fract(grid) - 0.5) * size, p.z);
    float whole = max(abs(p.x) - 5.2, max(abs(p.y) - 0.655, abs(p.z) - 0.12));
    nearer(t, max(min(size.y * 0.5 - abs(l.y) - 0.006, size.x * 0.5 - abs(l.x) - 0.005), whole) * 0.8, DECK, p);
    nearer(t, max(abs(p.z - 0.115) - 0.005, whole), FRAME, p);
    nearer(t, max(box(l - vec3(0.0, -0.082, -0.123), vec3(0.036, 0.013, 0.003)), abs(p.y) - 0.65) * 0.8, SHEET, p);
    float left = dice(cell + 60.0);
    if (left > 0.84 && whole < 0.05) {
        float high = 0.040 + 0.012 * step(0.92, left), r = length(l.xz);
        nearer(t, (max(r - 0.042, abs(l.y + 0.086 - high) - high) - 0.004) * 0.7, GLASS, p);
        nearer(t, max(r - 0.038, abs(l.y + 0.082 - 2.0 * high) - 0.010) * 0.7, BRASS, p);
    }
}

// A door on its own, ajar, and two hollows in the step where everybody waits.
void doorstep(vec3 p, inout Thing t) {
    for (int i = u_zero; i < 3; i++) {
        float k = float(i);
        vec3 step_at = p - vec3(0.0, -0.40 - 0.062 * k, -0.16 - 0.08 * k);
        float slab = box(step_at, vec3(0.46 + 0.09 * k, 0.027, 0.24 + 0.08 * k)) - 0.004;
        if (i == 0) slab = max(slab, 0.055 - length((vec3(abs(p.x) - 0.075, p.y + 0.355, p.z + 0.26)) * vec3(1.3, 1.0, 0.62)));
        nearer(t, slab, STONE, p);
    }
    float r = length(vec2(p.x, max(p.y - 0.16, 0.0))), block = abs(fract((p.y < 0.16 ? p.y : 0.16 + 0.34 * atan(p.y - 0.16, abs(p.x))) * 9.0) - 0.5) / 9.0;
    nearer(t, max(max(max(abs(r - 0.315) - 0.058, abs(p.z) - 0.075), -0.39 - p.y), block - 0.052), STONE, p);
    nearer(t, max(max(abs(r - 0.385) - 0.016, abs(p.z) - 0.095), -0.39 - p.y), BRASS, p);
    nearer(t, max(max(r - 0.27, abs(p.z - 0.06) - 0.004), -0.38 - p.y), EMBER, p);
    vec3 leaf = p - vec3(0.255, 0.0, 0.0);
    leaf.xz *= turn(-0.52);
    leaf.x += 0.255;
    r = length(vec2(leaf.x, max(leaf.y - 0.16, 0.0)));
    vec2 panel = abs(vec2(abs(leaf.x) - 0.115, mod(leaf.y + 0.38, 0.25) - 0.125));
    nearer(t, max(max(r - 0.25, abs(leaf.z) - 0.018 + 0.007 * step(max(panel.x - 0.08, panel.y - 0.09), 0.0)), -0.37 - p.y) * 0.8, LEAF, p);
    nearer(t, length(leaf - vec3(-0.20, -0.08, -0.035)) - 0.018, BRASS, p);
    nearer(t, length(p - vec3(0.0, 0.64, -0.04)) - 0.030, EMBER, p);
}

// A hull half woven: plates below, bare threads above, and the shuttle where work stopped.
void loom(vec3 p, inout Thing t) {
    const vec3 HALF = vec3(0.50, 0.60, 0.17);
    vec3 post = vec3(abs(p.x) - 0.74, p.y, abs(p.z) - 0.10), q = vec3(p.x, min(p.y - 0.02, 0.0), p.z);
    nearer(t, box(post, vec3(0.030, 0.62, 0.022)), DECK, p);
    nearer(t, box(vec3(post.x, abs(p.y) - 0.36, p.z), vec3(0.022, 0.022, 0.12)), FRAME, p);
    nearer(t, max(length(vec2(p.y - 0.56, p.z)) - 0.050 - 0.010 * step(0.5, fract(p.x * 11.0)), abs(p.x) - 0.80), BRASS, p);
    nearer(t, max(length(vec2(p.y + 0.58, p.z)) - 0.035, abs(p.x) - 0.80), BRASS, p);

    float skin = (length(q / HALF) - 1.0) * HALF.z, row = 0.02 + 0.012 * step(0.5, fract(p.x * 3.0)), lines = atan(q.z / HALF.z, q.x / HALF.x) * 84.0 / TAU;
    nearer(t, max(max(abs(skin) - 0.006, p.y - row), -0.56 - p.y), HULL, p);
    nearer(t, max(max(abs(skin) - 0.0035, abs(fract(lines) - 0.5) * 0.030 - 0.0016), abs(p.y - 0.28) - 0.27) * 0.6, THREAD, vec3(floor(lines), p.y, 0.0));
    nearer(t, (length((p - vec3(0.06, 0.065, -0.20)) / vec3(0.115, 0.026, 0.026)) - 1.0) * 0.026, BRASS, p);
    nearer(t, max(length(p.yz - vec2(0.050, -0.19)) - 0.003, abs(p.x + 0.24) - 0.22), EMBER, p);
}

// A shaft through nothing, with a new rope.
void well(vec3 p, inout Thing t) {
    float r = length(p.xz), course = floor((p.y + 0.16) / 0.075), an = atan(p.z, p.x) * 16.0 / TAU + 0.5 * mod(course, 2.0);
    float joint = min(0.5 - abs(fract(an) - 0.5), 1.0) * TAU / 16.0 * 0.40, seam = (0.5 - abs(fract((p.y + 0.16) / 0.075) - 0.5)) * 0.075;
    float stone = max(abs(r - 0.40) - 0.052 - 0.012 * dice(vec2(floor(an), course)), abs(p.y + 0.01) - 0.15);
    nearer(t, max(stone, 0.006 - min(joint, seam)) * 0.8, STONE, p);
    nearer(t, max(abs(r - 0.40) - 0.068, abs(p.y - 0.155) - 0.014), BRASS, p);
    float ring = abs(fract(p.y / 0.15) - 0.5) * 0.15;
    nearer(t, max(max(abs(r - 0.37) - 0.014, ring - 0.014), max(p.y + 0.17, -1.35 - p.y)), RING, p);
    nearer(t, max(length(vec2(abs(p.x), abs(p.z)) - 0.262) - 0.008, max(p.y + 0.10, -1.35 - p.y)), FRAME, p);

    vec3 post = vec3(abs(p.x) - 0.47, p.y - 0.26, p.z);
    nearer(t, box(post, vec3(0.024, 0.42, 0.030)), DECK, p);
    nearer(t, max(length(vec2(p.y - 0.60, p.z)) - 0.034, abs(p.x) - 0.56), DECK, p);
    nearer(t, max(length(vec2(p.y - 0.60, p.z)) - 0.048 - 0.005 * cos(p.x * 260.0), abs(p.x) - 0.10), THREAD, p);
    nearer(t, min(box(p - vec3(0.575, 0.66, 0.0), vec3(0.010, 0.075, 0.012)), max(length(p.yz - vec2(0.73, 0.0)) - 0.012, abs(p.x - 0.62) - 0.05)), BRASS, p);
    nearer(t, max(length(p.xz - vec2(0.0, -0.045)) - 0.0075, abs(p.y - 0.46) - 0.14), THREAD, p);
    vec3 b = p - vec3(0.0, 0.235, -0.045);
    float side = length(b.xz) - 0.075 - 0.18 * b.y;
    nearer(t, max(max(abs(side) - 0.006, abs(b.y) - 0.075), 0.0) * 0.9, BRASS, p);
    nearer(t, max(side, abs(b.y + 0.010) - 0.062), WATER, p);
    nearer(t, max(abs(length(vec2(b.x, max(b.y - 0.07, 0.0) * 1.0)) - 0.088) - 0.005, max(abs(b.z) - 0.005, 0.07 - b.y)), FRAME, p);
}

// Air, water and a slow rocking.
void cradle(vec3 p, inout Thing t) {
    const vec3 HALF = vec3(0.68, 0.42, 0.38);
    float bowl = (length(p / HALF) - 1.0) * HALF.z, rim = 0.02 + 0.10 * smoothstep(0.1, 0.7, abs(p.x)) - 0.035 * exp(-40.0 * dot(p.xz - vec2(-0.10, -0.36), p.xz - vec2(-0.10, -0.36)));
    nearer(t, max(abs(bowl) - 0.016, p.y - rim) * 0.8, HULL, p);
    nearer(t, (length(vec2(bowl, p.y - rim)) - 0.026) * 0.7, BRASS, p);
    nearer(t, max(bowl, p.y + 0.045) * 0.8, WATER, p);
    float hood = max(abs(bowl) - 0.008, max(0.22 - p.x, rim - p.y)), ribs = abs(fract(atan(p.y, abs(p.z)) * 4.0) - 0.5) * 0.09;
    nearer(t, max(hood, min(ribs - 0.007, abs(abs(fract(p.x * 6.5) - 0.5)) * 0.15 - 0.007)) * 0.7, FRAME, p);
    float runner = abs(length(p.xy - vec2(0.0, 0.52)) - 1.02) - 0.018;
    nearer(t, max(max(runner, abs(abs(p.z) - 0.25) - 0.022), p.y + 0.25), BRASS, p);
    nearer(t, max(max(abs(abs(p.x) - 0.34) - 0.016, abs(abs(p.z) - 0.25) - 0.014), max(p.y + 0.15, -0.50 - p.y)), BRASS, p);
}

// The Vessa in front of it all, so that one sees how large it is.
void visitor(vec3 p, vec3 at, float size, inout Thing t) {
    vec3 v = (p - at) / size;
    v.xz = vec2(v.z, -v.x);
    Thing us = Thing(length(v) - 1.3, HULL, v);
    if (us.d < 0.3) {                                   // only there is it worth a closer look
        us.d = 1e3;
        vessa(v, us);
    }
    nearer(t, us.d * size, us.part, us.at);
}

// The whole galaxy behind glass, and ourselves before it, from behind.
void window(vec3 p, inout Thing t) {
    vec2 q = abs(p.xy) - vec2(0.74, 0.44);
    float pane = length(max(q, 0.0)) + min(max(q.x, q.y), 0.0), r = abs(p.z);
    nearer(t, max(abs(pane - 0.045) - 0.045, r - 0.060), HULL, p);
    nearer(t, max(abs(pane - 0.010) - 0.012, r - 0.075), BRASS, p);
    nearer(t, max(max(min(abs(p.x), abs(p.y - 0.10)) - 0.014, pane), r - 0.030), DECK, p);
    nearer(t, box(p - vec3(0.0, -0.565, -0.10), vec3(0.92, 0.022, 0.17)), STONE, p);
    nearer(t, max(pane, abs(p.z - 0.02) - 0.004), PANE, p);
    visitor(p, vec3(-0.31, -0.12, -0.55), 0.20, t);
}

// Drawers full of hulls on paper. The uppermost is locked.
void chest(vec3 p, inout Thing t) {
    const float ROW = 0.105;
    nearer(t, max(box(p - vec3(0.0, 0.0, 0.03), vec3(0.62, 0.46, 0.30)), 0.02 - box(p - vec3(0.0, 0.0, -0.28), vec3(0.56, 0.42, 0.30))), FRAME, p);
    nearer(t, box(p - vec3(0.0, 0.475, 0.02), vec3(0.66, 0.018, 0.34)), BRASS, p);
    nearer(t, box(vec3(abs(p.x) - 0.52, p.y + 0.52, abs(p.z - 0.03) - 0.22), vec3(0.05, 0.06, 0.05)), BRASS, p);
    for (int i = u_zero; i < 8; i++) {
        float out_by = i == 2 ? 0.34 : i == 4 ? 0.16 : i == 5 ? 0.07 : 0.0;
        vec3 l = p - vec3(0.0, (float(i) - 3.5) * ROW, -0.28 - out_by);
        nearer(t, box(l, vec3(0.565, 0.046, 0.014)), HULL, p);
        nearer(t, max(abs(length(vec2(abs(l.x) - 0.30, l.y * 1.6)) - 0.036) - 0.006, max(abs(l.z + 0.024) - 0.010, l.y - 0.012)), BRASS, p);
        nearer(t, box(l - vec3(0.0, 0.0, -0.016), vec3(0.075, 0.020, 0.003)), i == 7 ? EMBER : SHEET, vec3(l.xy, 2.0));
        if (out_by > 0.0) {
            nearer(t, box(l - vec3(0.0, -0.010, 0.24), vec3(0.55, 0.030, 0.24)), FRAME, p);
            nearer(t, box(l - vec3(0.0, 0.026, 0.24), vec3(0.52, 0.004, 0.22)), SHEET, vec3(l.x, l.z - 0.20, 1.0));
        }
    }
}

// A keel and its ribs on the slip; chalk on the floor says how long the next one will be.
void keel(vec3 p, inout Thing t) {
    float rise = 0.42 * pow(smoothstep(0.45, 1.30, abs(p.x)), 2.0), past = abs(p.x) - 1.18;
    nearer(t, box(p + vec3(0.0, 0.36, 0.0), vec3(1.42, 0.018, 0.46)), LEAF, p);
    nearer(t, max(box(vec3(0.0, p.y + 0.24 - rise, p.z), vec3(1.0, 0.026, 0.022)), past) * 0.7, BRASS, p);
    nearer(t, box(vec3((fract(p.x * 4.0) - 0.5) / 4.0, p.y + 0.30, p.z), vec3(0.018, 0.045, 0.075)) + 2.0 * max(abs(p.x) - 0.80, 0.0), FRAME, p);
    float beam = 0.34 * sqrt(max(1.0 - p.x * p.x / 1.36, 0.02)), high = beam * 0.95, r = length(vec2(p.z, min(p.y + 0.24 - rise - high, 0.0)));
    float rib = abs(fract(p.x * 9.0) - 0.5) / 9.0 - 0.008, skin = abs(r - beam) - 0.011, top = p.y - 0.20 - 0.5 * rise - 0.05 * dice(vec2(floor(p.x * 9.0), 4));
    nearer(t, max(max(max(skin, rib), top), past) * 0.6, SHEET, vec3(p.xy, 3.0));
    nearer(t, max(max(max(abs(r - beam) - 0.007, abs(abs(p.y + 0.24 - rise - high) - 0.10) - 0.006), past), p.y - 0.3) * 0.6, FRAME, p);
    vec3 q = vec3((fract((p.x + 1.35) / 0.90) - 0.5) * 0.90, p.y, p.z);
    float arch = length(vec2(p.z, max(p.y - 0.10, 0.0)));
    nearer(t, max(max(abs(arch - 0.52) - 0.016, abs(abs(q.x) - 0.035) - 0.008), max(-0.36 - p.y, abs(p.x) - 1.35)), CRANE, p);
    nearer(t, max(length(vec2(p.y - 0.625, abs(p.z) - 0.03)) - 0.010, abs(p.x) - 1.40), FRAME, p);
    nearer(t, min(box(p - vec3(0.42, 0.55, 0.0), vec3(0.07, 0.035, 0.05)), max(length(p.xz - vec2(0.42, 0.0)) - 0.004, abs(p.y - 0.44) - 0.10)), CRANE, p);
}

void megastructure(vec3 p, inout Thing t) {
    if (SCENE == HEARTH) hearth(p, t);
    if (SCENE == PANTRY) pantry(p, t);
    if (SCENE == DOORSTEP) doorstep(p, t);
    if (SCENE == LOOM) loom(p, t);
    if (SCENE == WELL) well(p, t);
    if (SCENE == CRADLE) cradle(p, t);
    if (SCENE == WINDOW) window(p, t);
    if (SCENE == CHEST) chest(p, t);
    if (SCENE == KEEL) keel(p, t);
    if (SCENE != WINDOW) visitor(p, SCENE == DOORSTEP ? vec3(0.92, 0.26, -0.55) : SCENE == WELL ? vec3(0.95, 0.50, -0.05) : SCENE == HEARTH ? vec3(-0.72, 0.26, -0.30) : vec3(-0.92, 0.26, -0.55), 0.085, t);
    if (t.part < LEAF) t.at *= 2.4;                     // they are large: finer plates, smaller windows
}

// The lamp within: where it hangs, and its light.
vec3 lamp_at() {
    return SCENE == HEARTH ? vec3(0.04, -0.16, 0.06) : SCENE == DOORSTEP ? vec3(-0.10, 0.0, -0.12) : SCENE == LOOM ? vec3(0.0, 0.12, -0.30) : SCENE == WELL ? vec3(0.0, -0.55, 0.0)
         : SCENE == CRADLE ? vec3(0.15, 0.22, 0.0) : SCENE == WINDOW ? vec3(0.0, 0.0, -0.35) : SCENE == CHEST ? vec3(0.0, 0.10, -0.80) : vec3(0.0, 0.30, -0.10);
}

vec3 lamp_light() {
    return SCENE == HEARTH ? vec3(0.46, 0.17, 0.05) : SCENE == DOORSTEP ? vec3(0.22, 0.11, 0.04) : SCENE == LOOM ? vec3(0.06, 0.16, 0.26) : SCENE == WELL ? vec3(0.06, 0.42, 0.60)
         : SCENE == CRADLE ? vec3(0.10, 0.13, 0.12) : SCENE == WINDOW ? vec3(0.10, 0.09, 0.16) : SCENE == CHEST ? vec3(0.10, 0.16, 0.28) : SCENE == KEEL ? vec3(0.30, 0.19, 0.08) : vec3(0.0);
}

vec3 lamplight(vec3 p, vec3 n) {
    vec3 to = lamp_at() - p;
    return lamp_light() * max(dot(n, normalize(to)), 0.0) / (0.02 + dot(to, to));
}

// A galaxy with two arms, seen from above its edge.
vec3 whole_galaxy(vec2 q) {
    q = turn(0.35) * q * vec2(1.0, 1.9);
    float r = length(q), arms = atan(q.y, q.x) + 3.1 * log(r + 0.03), dust = hills(turn(2.4 * r) * q * 9.0 + 4.0, 6);
    float arm = pow(0.5 + 0.5 * cos(2.0 * arms), 2.2) * (0.35 + 1.5 * dust), far = exp(-r * 3.6);
    vec3 c = mix(vec3(0.25, 0.42, 1.1), vec3(1.0, 0.42, 0.72), dust) * arm * far * 1.5 + vec3(1.9, 1.35, 0.75) * (exp(-r * 13.0) * 1.6 + 0.30 * exp(-r * 5.0));
    vec2 g = q * 60.0, o = dice2(floor(g));
    return c + pow(o.x, 18.0) * (0.3 + far * 3.0) * exp(-20.0 * dot(fract(g) - 0.5, fract(g) - 0.5)) + vec3(0.004, 0.008, 0.022);
}

// Two marks on the floor of the slip and the line between them.
vec3 chalk(vec3 l) {
    float line = min(max(abs(l.z + 0.36) - 0.006, abs(l.x) - 1.18), max(abs(abs(l.x) - 1.18) - 0.007, abs(l.z + 0.36) - 0.055));
    return vec3(0.85) * step(line, 0.0) * step(0.28, noise3(l * 90.0));
}

// Colour of what only these are made of, and the light that it gives off.
vec3 mega_paint(Thing t, vec3 p, vec3 n, out vec3 own) {
    vec3 l = t.at;
    own = vec3(0.0);
    if (t.part == STONE) return vec3(0.21, 0.20, 0.195) * (0.55 + 0.8 * hills3(l * 16.0, 5)) * (0.85 + 0.3 * dice3(floor(l * 13.0)) * (SCENE == HEARTH ? 0.5 : 1.0));
    if (t.part == BRASS) return vec3(0.235, 0.140, 0.060) * (0.55 + 0.9 * hills3(l * vec3(9.0, 30.0, 9.0), 4)) * (1.0 - 0.4 * smoothstep(0.46, 0.5, abs(fract((l.x + l.z) * 12.0) - 0.5)));
    if (t.part == LEAF && SCENE == KEEL) {
        vec2 g = abs(fract(l.xz * vec2(9.0, 14.0)) - 0.5);
        return vec3(0.085, 0.090, 0.100) * (0.7 + 0.5 * dice(floor(l.xz * vec2(9.0, 14.0)))) * (1.0 - 0.4 * step(0.47, max(g.x, g.y))) + chalk(l);
    }
    if (t.part == LEAF) return vec3(0.020, 0.110, 0.105) * (0.8 + 0.4 * noise3(l * vec3(60.0, 6.0, 60.0)));
    if (t.part == EMBER) {
        own = mix(vec3(1.6, 0.46, 0.10), vec3(3.0, 1.7, 0.7), hills3(l * 11.0, 4)) * (SCENE == HEARTH ? 1.6 : 0.34 + 0.5 * exp(-3.0 * max(l.y + 0.3, 0.0)));
        return vec3(0.0);
    }
    if (t.part == THREAD) {
        if (SCENE == WELL) return vec3(0.80, 0.62, 0.36) * (0.75 + 0.25 * cos(l.y * 420.0 + l.x * 300.0));
        own = mix(mix(vec3(0.05, 0.34, 0.62), vec3(0.50, 0.42, 0.24), dice(l.xx + 7.0)), vec3(0.9, 1.1, 1.2), smoothstep(0.16, 0.03, l.y)) * 0.7;
        return vec3(0.12);
    }
    if (t.part == WATER) {
        float e = hills(l.xz * 7.0 + 2.0, 6), land = SCENE == CRADLE ? smoothstep(0.52, 0.56, e) : 0.0, cloud = smoothstep(0.55, 0.78, hills(l.xz * 5.0 + 9.0, 6));
        own = mix(vec3(0.02, 0.15, 0.20), vec3(0.03, 0.24, 0.26), smoothstep(0.40, 0.53, e)) * (1.0 - land) * 0.35;
        return mix(mix(vec3(0.02, 0.12, 0.16), vec3(0.10, 0.22, 0.05), land), vec3(0.5), 0.8 * cloud * step(0.5, float(SCENE == CRADLE)));
    }
    if (t.part == PANE) {
        own = whole_galaxy(l.xy - vec2(0.14, 0.03)) * 0.9;
        return vec3(0.01);
    }
    if (SCENE == CHEST && l.z == 1.0) {                 // the plan of a hull, from above
        vec2 g = abs(fract(l.xy * 14.0) - 0.5), q = l.xy * vec2(2.3, 5.4);
        float hull = abs(length(q * vec2(1.0, 1.0 + 0.5 * q.x)) - 0.75), ribs = max(abs(fract(l.x * 22.0) - 0.5) - 0.06, length(q) - 0.75);
        float ink = max(step(hull, 0.035), max(step(ribs, 0.0) * 0.5, step(abs(l.y), 0.003)));
        own = vec3(0.03, 0.12, 0.30) * 0.9 + vec3(0.5, 1.0, 1.5) * ink * 0.7 + vec3(0.04, 0.10, 0.18) * step(0.47, max(g.x, g.y));
        return vec3(0.03, 0.08, 0.18);
    }
    if (SCENE == KEEL) return vec3(0.46, 0.43, 0.38) * (0.8 + 0.3 * noise3(vec3(l.xy * 20.0, 1.0)));
    own = vec3(0.30, 0.24, 0.14) * (SCENE == PANTRY ? 1.3 : 0.35);
    return vec3(0.62, 0.56, 0.44);
}

vec3 mega_glows(vec3 from, vec3 dir, float seen) {
    float r = passes(from, dir, lamp_at(), seen);
    if (SCENE == HEARTH) return vec3(1.6, 0.62, 0.18) * (0.08 * exp(-r * 6.0) + 0.0016 / (r * r + 0.012));
    if (SCENE == DOORSTEP) return vec3(1.5, 0.72, 0.26) * (0.09 * exp(-r * 5.0) + 0.0003 / (pow(passes(from, dir, vec3(0.0, 0.64, -0.04), seen), 2.0) + 0.001));
    if (SCENE == LOOM) return vec3(0.8, 1.2, 1.6) * 0.00016 / (pow(passes(from, dir, vec3(-0.02, 0.052, -0.20), seen), 2.0) + 0.0002);
    if (SCENE == WELL) return vec3(0.10, 0.62, 0.95) * (0.10 * exp(-passes(from, dir, vec3(0.0, -0.30, 0.0), seen) * 6.0));
    if (SCENE == CRADLE) return vec3(0.35, 0.75, 1.0) * 0.10 * exp(-passes(from, dir, vec3(0.0, 0.08, 0.0), seen) * 3.4);
    if (SCENE == WINDOW) return vec3(0.5, 0.45, 0.9) * 0.05 * exp(-r * 2.6);
    return vec3(0.0);
}
