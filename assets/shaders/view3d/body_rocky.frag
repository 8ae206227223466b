// Ground of rocky worlds, moons and small bodies: land and sea, ice, craters, cracks, melt, cities.
//
// Noise is looked up once, in survey(); every feature reads that Site, so that coasts, ranges, deserts,
// snow and towns agree with each other. A feature whose amount is 0 costs nothing.

#include "ground.glsl"

uniform float noise_scale;        // = 1.5
uniform float warp_amt;           // = 0.45
uniform vec3 col_deep;            // = 0.01 0.05 0.17
uniform vec3 col_shallow;         // = 0.04 0.24 0.4
uniform float dryness;            // = 0.5
uniform vec3 col_low;             // = 0.36 0.33 0.3
uniform vec3 col_dry;             // = 0.5 0.45 0.4
uniform vec3 col_high;            // = 0.62 0.58 0.54
uniform float ice_lat;            // = 0.88
uniform float snow_line;          // = 0.8
uniform vec3 col_ice;             // = 0.94 0.96 1
uniform float crater_amt;
uniform float crater_scale;       // = 4
uniform float crack_amt;
uniform float crack_scale;        // = 2
uniform float crack_width;        // = 0.04
uniform float crack_emit;
uniform int crack_mode;
uniform vec3 crack_col;           // = 0.4 0.25 0.18
uniform float spot_amt;
uniform float spot_emit;
uniform vec3 spot_col;            // = 0.2 0.1 0.05
uniform vec3 city_col;


struct Site {
    vec3 p;
    float px;           // width of a pixel on the ground
    float star;         // how high the sun stands (sine)
    bool sea;
    vec4 far, mid, near;    // three swells, from continents to counties: value and slope
    float mass;         // how much land they pile up
    float up;           // the same over the shore
    float range;        // 1 in mountains
    vec4 rock;          // fine relief
    vec4 edge;          // without its finest octaves: for borders that wander but do not fray
    float dry;
};


// ---------------------------------------------------------------- land

// Octaves of relief from frequency f on, as fine as a pixel can show. `ridge` 1 makes crests, 0 hills.
// Steep ground gains less detail, so valleys stay smooth between sharp ranges.
vec4 carve(vec3 p, float f, float ridge, float px, out vec4 edge) {
    vec4 sum = vec4(0.0);
    float amp = 0.5, wear = 0.5 / (f * f);
    int octaves = quality == 0 ? 4 : quality == 1 ? 6 : 9;
    vec3 t = TURN * p;
    edge = sum;
    for (int i = 0; i < 9; i++) {
        float seen = 1.0 - ramp(0.3, 0.8, f * px);
        if (i >= octaves || seen <= 0.0) break;
        bool odd = (i & 1) == 1;
        vec4 n = grain((odd ? t : p) * f + float(i) * 5.1);
        vec3 slope = odd ? n.yzw * TURN : n.yzw;
        float side = n.x > 0.0 ? -2.0 : 2.0, calm = amp * seen / (1.0 + dot(sum.yzw, sum.yzw) * wear);
        sum.x += calm * mix(n.x, 0.7 + side * n.x, ridge);
        sum.yzw += calm * f * slope * mix(1.0, side, ridge);
        if (i < 6) edge = sum;
        f *= 2.03;
        amp *= 0.49;
    }
    return sum;
}

Site survey(vec3 p, float star, float px) {
    Site s;
    s.p = p;
    s.px = px;
    s.star = star;
    s.sea = sea_level > -0.9 || eye_amt > 0.0;

    // a swell whose own slope folds the next ones: bays, capes, island arcs
    s.far = swell(p * noise_scale * 0.8);
    vec3 w = p + (cross(p, s.far.yzw) * 0.28 + s.far.yzw * 0.12) * warp_amt / noise_scale;
    s.mid = swell(w * noise_scale * 1.1 + 4.0);
    s.near = swell(w * noise_scale * 2.6 + 9.0);
    s.mass = (s.far.x * 0.6 + s.mid.x + s.near.x * 0.6) * 0.9;

    // a world that never turns keeps its sea under its sun
    float shore = mix(sea_level, 0.75 - 1.35 * ramp(0.82, 0.5, star), eye_amt);
    s.up = s.mass - (s.sea ? shore : 0.0);

    // ranges: where crust dives under a coast, and where two masses met inland
    float coast = exp(-sq((s.up - 0.1) / 0.06)) * ramp(0.0, 0.2, s.near.x + s.far.x * 0.5);
    float inland = exp(-sq((s.mid.x - s.far.x * 0.7) / 0.045));
    inland *= ramp(0.1, 0.25, s.up) * ramp(-0.1, 0.15, s.far.x - s.near.x);
    s.range = min(coast + inland, 1.0) * (1.0 - 0.6 * min(crack_amt, 1.0));

    // by night nobody sees the finest relief, unless something there glows or a second sun shines
    bool dark = crack_emit <= 0.0 && light2_col.r <= 0.0;
    float veil = dark ? 1.0 + 6.0 * ramp(0.0, -0.3, star) : 1.0;
    s.rock = carve(p, noise_scale * 3.4, s.range * 0.9, px * veil, s.edge);
    return s;
}

// Wet at the equator and in the storm belts, dry under calm air, far inland and behind ranges.
// Without a sea the two land colours are provinces: dark floors of old lava, bright dust on the uplands.
float drought(Site s, float lat) {
    float belts = -0.275 * cos(lat * 9.4);
    float inland = ramp(0.05, 0.45, s.up) * 0.4 + s.far.x * 0.8 - s.near.x * 0.8 - s.rock.x * 0.6;
    float dust = 0.36 + (dryness - 0.5) * 0.3 + s.mass * 1.3 + s.near.x * 0.35 + s.rock.x * 0.35;
    return ramp(0.1, 0.7, s.sea ? dryness * 1.5 - 0.22 + belts + inland : dust);
}

Ground soil(Site s) {
    Ground g;
    g.height = s.up + s.rock.x * 0.4;
    g.slope = s.rock.yzw * (0.1 + 0.15 * s.range);
    g.rough = rough_land;
    g.metal = metal_land;
    g.glow = vec3(0.0);

    // deep forest, open green, steppe, sand, bare rock
    vec3 low = linear(col_low), high = linear(col_high);
    g.colour = mix(low * vec3(0.62, 0.55, 0.55), low, ramp(0.0, 0.35, s.dry + s.rock.x * 0.3));
    g.colour = mix(g.colour, linear(col_dry), s.dry);
    g.colour = mix(g.colour, high, ramp(0.25, 0.85, s.range * 0.8 + s.rock.x * 0.5 + max(g.height - 0.25, 0.0) * 0.8));
    g.colour *= 0.66 + 0.68 * clamp(0.5 + s.rock.x * 1.1, 0.0, 1.0);

    // steep ground sheds its soil, valleys gather it
    float steep = length(s.rock.yzw) / (noise_scale * 3.4);
    g.colour *= 1.12 - 0.22 * ramp(0.2, 1.3, steep);
    g.colour = mix(g.colour, high, 0.35 * ramp(0.9, 1.8, steep));
    return g;
}

// Sand seas in the dry lowlands: the wind lays dunes across its way.
void dunes(Site s, inout Ground g) {
    float sand = ramp(0.5, 0.8, dryness) * ramp(0.1, -0.12, s.up + s.near.x * 0.5) * (1.0 - s.range);
    if (sand < 0.01) return;
    const vec3 WIND = vec3(0.355, 0.913, 0.203);
    float wave = dot(s.p, WIND) * 62.0 + s.mid.x * 14.0 + s.rock.x * 5.0;
    float seen = sand * (1.0 - ramp(0.15, 0.45, 20.0 * s.px));
    g.slope += WIND * (cos(wave) + 0.7 * cos(wave * 2.0 + 0.6)) * seen * 0.3;
    g.colour = mix(g.colour, linear(col_dry) * (1.06 + (0.1 * sin(wave) + 0.035 * sin(wave * 2.0 + 0.6)) * seen), sand * 0.8);
}

// One great canyon, torn where the uplands sank under their own weight; its walls show their layers.
void canyon(Site s, inout Ground g) {
    vec3 axis = normalize(dice(vec3(3.0, 71.0, 2.0)) - vec3(0.5, -0.1, 0.5));
    float along = dot(s.p, cross(axis, normalize(dice(vec3(4.0, 71.0, 2.0)) - 0.5)));
    float wide = 0.05 * ramp(0.05, 0.35, along) * ramp(0.95, 0.6, along) * (0.6 + s.mid.x);
    float x = dot(s.p, axis) - 0.12 + along * 0.1 + s.near.x * 0.07 + s.rock.x * 0.03, off = abs(x) / max(wide, 1e-4);
    if (wide < 0.002 || off > 1.6) return;
    float wall = ramp(0.45, 0.75, off) * ramp(1.3, 0.95, off);
    float layers = sin(off * 26.0 + s.rock.x * 5.0) * ramp(0.5, 0.2, 9.0 * s.px / wide);
    g.slope += axis * sign(x) * wall * 1.9;
    g.colour = mix(g.colour, linear(col_high) * (0.7 + 0.5 * layers * wall), ramp(1.25, 0.8, off) * 0.7);
}


// ---------------------------------------------------------------- impacts

// One generation of craters: height in x, slope in yzw. `fresh` gathers bright ejecta.
vec4 impacts(vec3 p, float f, float many, inout float fresh) {
    vec4 sum = vec4(0.0);
    vec3 q = p * f, base = floor(q - 0.5);
    for (int i = 0; i < kept(8); i++) {
        vec3 cell = base + vec3(i & 1, (i >> 1) & 1, i >> 2), r = dice(cell + f), s = dice(cell - f);
        if (s.x > many) continue;
        vec3 to = q - (cell + 0.5 + (r - 0.5) * 0.6);
        float size = 0.14 + 0.27 * s.y * s.y, far = length(to), d = far / size;
        if (d > 1.65) continue;
        // flat floor, steep wall, raised rim, apron of ejecta
        float apron = (1.65 - d) / 0.65, worn = 0.35 + 0.65 * s.z;
        float z = d < 1.0 ? -0.9 + 1.25 * d * d * d * d : 0.35 * apron * apron * apron;
        float dz = d < 1.0 ? 5.0 * d * d * d : -1.62 * apron * apron;
        sum.x += worn * z * size / f;
        sum.yzw += worn * dz * to / max(far, 1e-4);
        fresh += s.z * s.z * s.z * ramp(1.6, 0.9, d) * 0.5;
    }
    return sum;
}

// The youngest craters of the globe throw rays of bright dust over half a hemisphere.
float rays(vec3 p) {
    float sum = 0.0;
    for (int i = 0; i < 4; i++) {
        vec3 c = normalize(dice(vec3(float(i), 21.0, 4.0)) * 2.0 - 1.0), to = p - c;
        float size = 0.018 + 0.03 * dice(vec3(float(i), 22.0, 4.0)).x, d = length(to) / size;
        if (d > 26.0) continue;
        vec3 t = normalize(cross(c, vec3(0.3, 0.8, 0.5)));
        vec2 way = normalize(vec2(dot(to, t), dot(to, cross(c, t))) + 1e-5);
        float beam = grain(vec3(way * 5.0, float(i) * 9.0)).x + 0.6 * grain(vec3(way * 13.0, float(i) * 5.0 + d * 0.06)).x;
        sum += ramp(0.15, 0.9, beam + 0.5 * exp(-d * 0.4)) * exp(-d * 0.13) * ramp(26.0, 14.0, d);
        sum += ramp(1.9, 0.8, d) * 0.8;
    }
    return min(sum, 1.0);
}

void craters(Site s, inout Ground g) {
    float fresh = 0.0, f = crater_scale;
    vec4 sum = vec4(0.0);
    int layers = quality == 0 ? 2 : quality == 1 ? 3 : 5;
    for (int i = 0; i < 5; i++) {
        float seen = 1.0 - ramp(0.08, 0.3, f * s.px);
        if (i >= layers || seen <= 0.0) break;
        sum += impacts(s.p, f, 0.35 + 0.5 * crater_amt, fresh) * seen;
        f *= 2.27;
    }
    g.slope += sum.yzw * 0.55 * min(crater_amt * 1.3, 1.0);
    g.height += sum.x * crater_amt;
    g.colour *= 1.0 + crater_amt * (clamp(sum.x * crater_scale * 1.2, -0.25, 0.2) + fresh * 0.25);
    if (quality > 0 && shape_amt <= 0.0) g.colour = mix(g.colour, linear(col_high) * 1.35, rays(s.p) * crater_amt * 0.65);
}


// ---------------------------------------------------------------- crust and fire

struct Plate {
    float edge;     // distance to the border
    vec3 cell;      // its identity
    vec3 across;    // over the border
    float id;
};

// Crust broken into plates.
Plate plate(vec3 q) {
    vec3 base = floor(q), a = vec3(0.0), b = vec3(0.0);
    float da = 9.0, db = 9.0, id = 0.0;
    for (int i = 0; i < kept(27); i++) {
        vec3 cell = base + vec3(i % 3, (i / 3) % 3, i / 9) - 1.0, r = dice(cell), c = cell + 0.1 + 0.8 * r;
        float d = dot(q - c, q - c);
        if (d < da) { db = da; b = a; da = d; a = c; id = r.x; }
        else if (d < db) { db = d; b = c; }
    }
    vec3 way = b - a;
    float l = max(length(way), 1e-3);
    return Plate((db - da) * 0.5 / l, floor(a), way / l, id);
}

// Volcanoes: dark vents in rings of fallout.
void vents(Site s, inout Ground g) {
    vec3 soot = linear(spot_col);
    float f = 2.6;
    for (int i = 0; i < 3; i++) {
        if (i > quality) break;
        vec3 q = s.p * f + (cross(s.p, s.near.yzw) + s.far.yzw) * 0.05, base = floor(q - 0.5);
        for (int k = 0; k < kept(8); k++) {
            vec3 cell = base + vec3(k & 1, (k >> 1) & 1, k >> 2), r = dice(cell + f);
            if (r.x > 0.25 + spot_amt * 0.45) continue;
            float d = length(q - cell - 0.5 - (r.zxy - 0.5) * 0.6) / (0.1 + 0.3 * r.y * r.y) + s.rock.x * 0.3;
            if (d > 1.7) continue;
            float vent = ramp(0.52, 0.4, d), ring = ramp(1.7, 0.9, d) * ramp(0.4, 0.8, d);
            vec3 dust = r.z > 0.5 ? soot * 2.2 + linear(col_low) * 0.2 : linear(col_high) * 1.2;
            g.colour = mix(g.colour, dust, ring * 0.55 * min(spot_amt, 1.0));
            g.colour = mix(g.colour, soot * 0.4, vent);
            g.slope *= 1.0 - 0.8 * vent;
        }
        f *= 2.3;
    }
}

// Mode 0, a shell that flexes with the tides: long arcs round the globe, dark between two ridges.
float arcs(Site s, inout Ground g) {
    float line = 0.0, ridge = 0.0;
    int count = quality == 0 ? 8 : quality == 1 ? 14 : 22;
    for (int i = 0; i < 22; i++) {
        if (i >= count) break;
        vec3 r = dice(vec3(float(i), 31.0, 2.0)) * 2.0 - 1.0, t = dice(vec3(float(i), 32.0, 2.0)), axis = normalize(r + 0.01);
        float wander = s.far.x * 0.3 + s.near.x * 0.1 + s.edge.x * 0.025;
        float x = dot(s.p, axis) - (t.x - 0.5) * 1.2 + wander * (t.y - 0.3), wide = crack_width * (0.09 + 0.36 * t.z * t.z * t.z);
        float here = ramp(-0.3, 0.1, dot(s.p, cross(axis, r.zxy)) + t.y - 0.15 + s.mid.x * 0.4) * (0.35 + 0.65 * t.x);
        float off = abs(x) / wide;
        if (off > 4.0 || here <= 0.0) continue;
        float flank = exp(-sq((off - 1.7) / 0.7));
        line = max(line, exp(-off * off) * here);
        ridge = max(ridge, flank * here);
        g.slope -= axis * sign(x) * flank * ramp(0.7, 1.7, off) * (off > 1.7 ? 1.0 : -1.0) * here * 0.35 * crack_amt;
    }
    g.colour = mix(g.colour, linear(col_high) * 1.15, ridge * 0.4 * crack_amt);
    return line;
}

// Mode 0 too: a net of old breaks that opens only in troubled regions.
float fissures(Site s, inout Ground g) {
    float troubled = ramp(0.02, 0.35, s.near.x + s.mid.x * 0.5), f = crack_scale * 3.3;
    if (troubled <= 0.0) return 0.0;
    Plate a = plate(s.p * f + s.near.yzw * 0.12 + s.edge.yzw * 0.013);
    float wide = crack_width * 0.7 * troubled;
    g.colour *= 1.0 + (a.id - 0.5) * 0.2 * troubled;
    if (crack_emit <= 0.0) g.colour = mix(g.colour, mix(linear(col_high), linear(crack_col), 0.4), troubled * 0.4 * min(crack_amt, 1.0) * (0.6 + s.rock.x));
    return ramp(wide + f * s.px, wide * 0.2, a.edge + s.edge.x * 0.11) * troubled;
}

// Modes 1 and 2: great plates, some borders healed and others gaping; mode 2 breaks them once more along
// the borders. Where the ground has melted (`melt`) the small plates are rafts. Crack in x, heat in y.
vec2 rifts(Site s, float melt, inout Ground g) {
    vec3 q = s.p * crack_scale + s.far.yzw * 0.22 + s.near.yzw * 0.09 + s.edge.yzw * 0.009;
    Plate a = plate(q);
    float gape = ramp(-0.22, 0.3, s.near.x + (s.far.x - s.mid.x) * 0.5 + 0.08);
    float wide = crack_width * (0.2 + 0.8 * gape), e = a.edge + s.edge.x * 0.11;
    float line = ramp(wide + crack_scale * s.px, wide * 0.25, e) * min(gape * 4.0, 1.0);
    float heat = line * (0.25 + 0.75 * ramp(wide, 0.0, e + s.edge.x * 0.11)) + 0.1 * gape * exp(-max(e, 0.0) / (wide * 1.5 + 0.01));
    g.colour *= 0.9 + 0.2 * a.id;
    g.slope += a.across * ramp(wide * 3.0, wide, e) * (1.0 - line) * 0.35 * gape;
    if (crack_mode < 2 || quality == 0) return vec2(line, heat);

    Plate b = plate(q * 2.9 + 7.0);
    float near = max(ramp(0.3, 0.0, a.edge - s.near.x * 0.5), melt);
    wide = wide * 1.2 * near + 0.004 + melt * 0.17;
    e = b.edge + s.edge.x * 0.2;
    float thin = ramp(wide + crack_scale * 2.9 * s.px, wide * 0.2, e) * min(near * 2.5, 1.0);
    float core = 0.5 + 0.5 * melt * ramp(wide, 0.0, e + s.edge.x * 0.1);
    g.colour *= 0.92 + 0.16 * b.id;
    g.slope += b.across * ramp(wide * 3.0, wide, e) * near * (1.0 - thin) * 0.2;
    return max(vec2(line, heat), vec2(thin * 0.8, thin * core + (0.1 * near + 0.12 * melt) * exp(-max(e, 0.0) / 0.07)));
}

void cracks(Site s, float melt, inout Ground g) {
    vec2 open = vec2(0.0);
    if (crack_mode == 0) {
        if (quality > 0) open = vec2(0.75, 1.0) * fissures(s, g);
        if (crack_emit <= 0.0 && metal_land < 0.3) open.x = max(open.x, arcs(s, g));
    } else open = rifts(s, melt, g);

    vec3 tone = linear(crack_col);
    g.colour = mix(g.colour, tone, open.x * min(crack_amt, 1.0) * 0.85);
    if (crack_emit <= 0.0) return;

    // dull red at the crust's edge, the full colour in the stream, paler where it is hottest
    float hot = open.y * crack_amt * max(0.2 + 0.9 * ramp(-0.25, 0.35, s.mid.x + s.edge.x * 0.2), melt);
    vec3 fire = mix(tone, linear(spot_col), melt);
    vec3 pale = fire + (max(fire.r, max(fire.g, fire.b)) - fire) * vec3(0.0, 0.36, 0.07);
    g.glow += mix(crack_emit, spot_emit * 0.55, melt) * (fire * vec3(0.85, 0.5, 0.45) * hot + pale * hot * hot * hot * 0.95);
}

// Crystals: needles grown side by side, each field in its own direction, each face alone in the light.
// Faces meet in a worn edge, which also keeps their borders smooth.
void crystals(Site s, inout Ground g) {
    vec3 way = normalize(dice(plate(s.p * 1.7 + s.far.yzw * 0.1).cell) - 0.5), q = s.p - way * dot(s.p, way) * 0.72;
    Plate a = plate(q * 9.0);
    float face = ramp(0.0, max(0.015, 8.0 * s.px), a.edge);
    g.slope = g.slope * 0.3 + (dice(a.cell) - 0.5) * 2.0 * face;
    g.colour *= mix(1.15, 0.45 + 1.1 * a.id, face);
    if (quality == 0) return;
    Plate b = plate(q * 27.0);
    g.slope += (dice(b.cell) - 0.5) * 0.7 * face * ramp(0.0, max(0.03, 24.0 * s.px), b.edge);
}


// ---------------------------------------------------------------- works

// Hull panels in rows of latitude. A row has as many sectors as fit it, and each is cut into `cut` x `cut`
// plates. Place in the plate in xy, its identity in z.
vec3 panel(vec3 p, float cut) {
    float lat = (asin(clamp(p.y, -1.0, 1.0)) / PI + 0.5) * 8.0, row = floor(lat);
    float count = floor(16.0 * sin((row + 0.5) / 8.0 * PI) + 0.5);
    vec2 at = vec2((atan(p.z, p.x) / (2.0 * PI) + 0.5 + 0.13 * row) * count, lat) * cut, cell = floor(at);
    return vec3(at - cell, cell.y * 2711.0 + mod(cell.x, count * cut));
}

// A globe that is one machine: sectors between lit trenches, plates within plates, great round hubs.
void machine(Site s, inout Ground g) {
    float lit = 0.0, warm = 0.0, tone = 0.0, trench = 0.0, cut = 1.0;
    g.slope = vec3(0.0);
    vec3 east = normalize(cross(vec3(0.0, 1.0, 0.0), s.p) + 1e-5), north = cross(s.p, east);
    vec2 lean = vec2(0.0);
    float busy = mix(0.12, 1.0, ramp(-0.18, 0.25, s.mid.x));
    int cuts = quality == 0 ? 2 : quality == 1 ? 3 : 5;
    for (int i = 0; i < 5; i++) {
        float w = s.px * 8.0 * cut / PI;    // a pixel, in plates
        if (i >= cuts || w > 0.5) break;
        vec3 a = panel(s.p, cut), r = dice(vec3(a.z, float(i) * 3.0, 5.0));
        vec2 rim = 0.5 - abs(a.xy - 0.5);
        float near = min(rim.x, rim.y), gap = i == 0 ? 0.016 : 0.03, seen = 1.0 - ramp(0.15, 0.5, w);
        float seam = ramp(gap + w, gap * 0.4, near) * min(gap * 2.0 / (w + gap), 1.0);
        tone += (r.x - 0.5) * seen * 0.6;
        trench = max(trench, seam * (i == 0 ? 1.0 : 0.6));
        lean += ((a.xy - 0.5) * 0.5 + sign(a.xy - 0.5) * ramp(0.12, 0.02, rim)) * (r.y - 0.35) * seen;
        if (i == 0) {
            float wire = 2.4 * ramp(gap * 0.4 + w, gap * 0.1, near) * min(gap / (w + gap * 0.5), 1.0);
            lit += (wire + 0.16 * exp(-near * 26.0)) * (r.z > 0.35 ? 1.0 : 0.18);
        } else if (i == 1) lit += seam * busy * 0.7 * step(0.4, r.z);
        else {
            float window = seen * busy * step(0.74, r.z) * ramp(0.1, 0.3, rim.x) * ramp(0.1, 0.35, rim.y);
            window *= i == 2 ? 0.05 : 0.25 + 1.5 * r.x * r.x;
            if (fract(r.y * 7.0) > 0.18) lit += window; else warm += window;
        }
        cut *= i == 0 ? 5.0 : 4.0;
    }
    // hubs: terraces round a shaft, cut into segments, with windows along their walls
    for (int i = 0; i < 6; i++) {
        bool pole = i < 2;
        vec3 r = dice(vec3(float(i), 61.0, 2.0)), c = pole ? vec3(0.0, 1.0 - 2.0 * float(i), 0.0) : normalize(r * 2.0 - 1.0), to = s.p - c;
        float size = pole ? 0.34 : 0.1 + 0.14 * r.z, rings = pole ? 9.0 : 6.0, d = length(to) / size, w = s.px / size;
        if (d > 1.3) continue;
        vec3 t = normalize(cross(c, vec3(0.3, 0.2, 0.9)));
        float ring = floor(d * rings), parts = 5.0 + 4.0 * ring, way = (atan(dot(to, cross(c, t)), dot(to, t)) / (2.0 * PI) + 0.5) * parts;
        vec2 at = fract(vec2(way, d * rings)), rim = 0.5 - abs(at - 0.5), cell = floor(vec2(way * 14.0, d * rings * 8.0));
        vec3 q = dice(vec3(ring, floor(way), float(i))), room = dice(vec3(cell, float(i)));
        float wall = ramp(0.05 + w * rings, 0.02, rim.y) * step(0.3, q.x), rib = ramp(0.03 + w * parts * 0.3, 0.01, rim.x);
        float window = step(0.82, room.x) * (0.1 + room.y * room.y) * (1.0 - ramp(0.15, 0.5, w * rings * 8.0)), ember = step(0.8, room.z);
        float inside = ramp(1.0, 0.99, d), brim = ramp(0.014 + w, 0.004, abs(d - 1.0)), shaft = ramp(0.09, 0.06, d);
        lit = mix(lit, wall * 0.55 + window * 0.8 * (1.0 - ember) + shaft * 1.6 + 0.5 * exp(-d * 9.0), inside) + brim * 2.2 + 0.3 * exp(-abs(d - 1.0) * 22.0);
        warm = mix(warm, window * ember, inside);
        tone = mix(tone, (q.y - 0.55) * 0.8, inside);
        trench = max(mix(trench, max(rib, wall) * 0.7, inside), brim);
        lean = mix(lean, vec2(0.0), inside);
        g.slope += normalize(to + 1e-4) * (at.y - 0.5) * inside * 0.5;
    }
    g.colour = mix(linear(col_low), linear(col_dry), 0.5) * clamp(0.85 + tone, 0.25, 1.9);
    g.colour = mix(g.colour, linear(col_low) * 0.25, trench * 0.85);
    g.slope += (east * lean.x + north * lean.y) * 0.5;
    g.rough = clamp(rough_land + 0.12 + tone * 0.3, 0.15, 0.9);
    g.glow = (linear(city_col) * lit + vec3(1.0, 0.5, 0.18) * warm) * mix(1.0, 0.45, ramp(-0.1, 0.4, s.star));
}


// ---------------------------------------------------------------- the ground

void water(Site s, inout Ground g) {
    vec3 colour = mix(linear(col_shallow), linear(col_deep), 1.0 - exp(g.height * 10.0));
    g.colour = colour * (1.0 + s.near.x * 0.5 + s.rock.x * 0.25);
    g.slope = vec3(0.0);
    g.glow = vec3(0.0);
    g.rough = rough_sea + 0.1 * ramp(-0.3, 0.4, s.near.x + s.rock.x * 0.8);    // wind
    g.metal = -1.0;
}

// Caps at the poles, snow on the crests, and the far side of a world that never turns.
float frost(Site s, float lat, float height) {
    float cold = lat + max(height, 0.0) * (1.0 - snow_line) * 1.1 + s.rock.x * 0.07 + s.near.x * 0.08;
    float white = ramp(ice_lat - 0.012, ice_lat + 0.02, cold);
    if (s.sea && ice_lat < 1.2) white = max(white, ramp(snow_line, snow_line + 0.12, s.range * (0.3 + 1.15 * s.rock.x) + lat * 0.35));
    return max(white, eye_amt * ramp(0.3, 0.14, s.star + s.rock.x * 0.14 + s.mass * 0.25));
}

Ground ground(vec3 p, float star, float px) {
    Site s = survey(p, star, px);
    float lat = 0.5 * (abs(p.y) + asin(min(abs(p.y), 1.0)) / (0.5 * PI));    // 0 equator, 1 pole
    s.dry = drought(s, lat);

    Ground g = soil(s);
    if (dot(city_col, city_col) > 0.0) {
        machine(s, g);
        return g;
    }
    if (!s.sea && quality > 0) {
        dunes(s, g);
        if (crack_amt <= 0.0 && shape_amt <= 0.0) canyon(s, g);
    }
    if (crater_amt > 0.0) craters(s, g);

    float melt = 0.0;
    if (spot_emit > 0.0) melt = ramp(0.0, 0.22, spot_amt * 0.2 - 0.24 - s.mass * 0.8 - s.near.x * 0.5 - s.edge.x * 0.35);
    else if (spot_amt > 0.0) vents(s, g);

    if (sparkle > 3.0) crystals(s, g);
    else if (crack_amt > 0.0) cracks(s, melt, g);

    bool wet = s.sea && g.height < 0.0;
    float white = frost(s, lat, g.height);
    if (wet) water(s, g);
    else if (night_lights > 0.0 && star < 0.12 && white < 0.5) {
        float homely = 0.3 - s.dry * 0.45 - s.range * 0.4 + 0.22 * ramp(0.16, 0.0, g.height);
        g.glow += vec3(1.0, 0.55, 0.2) * towns(p, homely, px) * night_lights * (1.0 - white) * ramp(0.12, -0.08, star) * 1.1;
    }
    if (white > 0.0) {
        g.colour = mix(g.colour, linear(col_ice) * (0.86 + 0.2 * s.rock.x), white);
        g.rough = mix(g.rough, 0.5, white);
        g.metal = mix(g.metal, 0.0, white);
        if (wet) g.slope = s.rock.yzw * 0.03 * white;
    }
    return g;
}

Ground surface(vec3 p, float star, float px, vec3 dx, vec3 dy) {
    Ground g = ground(p, star, px);
    g.colour *= texture_tint * texture_tint;
    return g;
}

#include "ground_light.glsl"
