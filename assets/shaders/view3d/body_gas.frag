// Cloud tops of giants, hazy worlds and failed stars: bands torn along the jets between them, storms, ovals.

#include "clouds.glsl"

uniform float band_freq;          // = 7
uniform float warp_amt;           // = 1
uniform float turb_scale;         // = 1
uniform float flow_speed;         // = 0.03
uniform float storm_amt;
uniform float storm_lat;          // = -0.35
uniform float ovals;              // = 0.3
uniform float convect;            // = 0.3
uniform vec3 storm_col;           // = 0.72 0.32 0.18


// ---------------------------------------------------------------- storms

vec3 on_globe(float lon, float y) { return vec3(cos(lon) * sqrt(1.0 - y * y), y, sin(lon) * sqrt(1.0 - y * y)); }

// Winds the air up round the eye of an oval storm; d is the distance in the storm's own radii.
vec3 wind_up(vec3 p, vec3 eye, vec2 size, float turn, out float d) {
    vec3 east = normalize(cross(vec3(0.0, 1.0, 0.0), eye)), north = cross(eye, east);
    vec2 at = vec2(dot(p, east), dot(p, north)) / size;
    d = dot(p, eye) > 0.0 ? length(at) : 9.0;
    if (d > 3.0) return p;
    float a = turn * exp(-d * d * 0.55) * ramp(3.0, 1.5, d);
    vec2 to = (vec2(cos(a) * at.x - sin(a) * at.y, sin(a) * at.x + cos(a) * at.y) - at) * size;
    return normalize(p + east * to.x + north * to.y);
}

// Two lanes of small white ovals, like pearls on a string; the nearest one's distance in `pearl`.
vec3 string_pearls(vec3 p, out float pearl) {
    float way = atan(p.z, p.x) / (2.0 * PI);
    pearl = 9.0;
    for (int i = 0; i < 2; i++) {
        float count = i == 0 ? 13.0 : 8.0, lane = i == 0 ? -0.62 : 0.52, cell = floor(way * count), d;
        vec3 r = dice(vec3(cell < 0.0 ? cell + count : cell, float(i), 41.0));
        if (r.x > ovals * 0.9) continue;
        vec3 eye = on_globe((cell + 0.35 + 0.3 * r.y) / count * 2.0 * PI, lane + (r.z - 0.5) * 0.07);
        p = wind_up(p, eye, vec2(0.052, 0.034) * (0.6 + 0.8 * r.y), -4.0 * sign(lane), d);
        pearl = min(pearl, d);
    }
    return p;
}


// ---------------------------------------------------------------- bands

struct Sky {
    float tone;     // 0 dark belt, 1 bright zone
    float fleck;    // fine streaks
    vec3 slope;     // of the cloud tops
};

// Layers from pole to pole.
float strata(float x, float id) {
    float c = floor(x);
    return mix(dice(vec3(c, id, 3.0)).x, dice(vec3(c + 1.0, id, 3.0)).x, ramp(0.0, 1.0, x - c)) * 2.0 - 1.0;
}

// The sky after the jets have sheared it by `drag`. Eddies of falling size carry the point along their
// streamlines; the band it came from gives the colour.
Sky sky(vec3 p, float drag, float px) {
    float a = drag * sin(p.y * band_freq * 2.6 + 1.0);
    vec3 q = vec3(cos(a) * p.x - sin(a) * p.z, p.y, sin(a) * p.x + cos(a) * p.z);

    float f = 1.9 * turb_scale, pull = 0.1;
    vec3 span = vec3(1.0, 2.4, 1.0);
    int folds = quality == 0 ? 2 : quality == 1 ? 3 : 4;
    for (int i = 0; i < 4; i++) {
        if (i >= folds) break;
        vec4 n = swell(q * f * span + vec3(0.0, drag, float(i) * 7.0));
        q += cross(q, n.yzw * span) * pull * warp_amt / f;
        pull = 0.17;
        f *= 2.15;
        span.y = mix(span.y, 1.0, 0.35);
    }
    q = normalize(q);

    Sky s = Sky(0.0, 0.0, vec3(0.0));
    float y = q.y * band_freq * 0.62, uneven = strata(y * 0.9, 1.0);
    s.tone = 0.52 + 0.34 * sin(y * 3.9 + uneven * 1.5 + seed) + uneven * 0.26 + strata(y * 3.3, 2.0) * 0.17 + strata(y * 9.0, 3.0) * 0.09;

    float amp = 0.6;
    int octaves = quality == 0 ? 1 : quality == 1 ? 3 : 6;
    span = vec3(1.0, 5.0, 1.0);
    f = 7.0 * turb_scale;
    for (int i = 0; i < 6; i++) {
        if (i >= octaves || f * px > 0.4) break;
        vec4 n = grain(q * f * span + float(i) * 3.1);
        s.fleck += n.x * amp;
        s.slope += n.yzw * span * amp;
        q += cross(q, n.yzw * span) * 0.05 * warp_amt / f;
        span.y = mix(span.y, 1.5, 0.3);
        f *= 2.3;
        amp *= 0.62;
    }
    return s;
}

// Two skies take turns, so that the shear never winds up for ever; each is worked out only while it shows.
Sky weathered(vec3 p, float px) {
    float beat = fract(time / 240.0), share = ramp(0.2, 0.3, beat) - ramp(0.7, 0.8, beat), drag = flow_speed * 30.0;
    if (quality < 2) return sky(p, 0.5 * sin(beat * 2.0 * PI) * drag, px);
    if (share >= 1.0) return sky(p, (beat - 0.5) * drag, px);
    Sky a = sky(p, (fract(beat + 0.5) - 0.5) * drag, px);
    if (share <= 0.0) return a;
    Sky b = sky(p, (beat - 0.5) * drag, px);
    return Sky(mix(a.tone, b.tone, share), mix(a.fleck, b.fleck, share), mix(a.slope, b.slope, share));
}

vec3 banded(Sky s, float tone, float y) {
    vec3 a = linear(col_a), b = linear(col_b), c = linear(col_c);
    vec3 colour = mix(b, a, ramp(0.15, 0.62, tone));
    colour = mix(colour, c, ramp(0.62, 0.95, tone)) * (1.0 - 0.35 * ramp(0.22, 0.0, tone));
    colour = mix((a + b + c) / 3.0, colour, band_contrast) * (1.0 + s.fleck * 0.22 * band_contrast);
    vec3 polar = mix(b, a, 0.35) * vec3(0.72, 0.8, 0.92) * (1.0 + s.fleck * 0.35);
    return mix(colour, polar, ramp(0.72, 0.97, abs(y)) * 0.65 * min(band_contrast * 1.4, 1.0));
}


Tops tops(vec3 p, float px, vec3 dx, vec3 dy) {
    // the great storm stands where the body first faces the viewer
    vec3 q = p;
    float storm = 9.0, pearl = 9.0, lat = clamp(storm_lat, -0.9, 0.9);
    if (storm_amt > 0.0) q = wind_up(q, on_globe(-0.5 * PI + dice(vec3(5.0)).x * 0.3 - 0.05, lat), vec2(0.25, 0.125), -5.0 * sign(lat), storm);
    if (ovals > 0.0 && quality > 0) q = string_pearls(q, pearl);

    Sky s = weathered(q, px);
    float tone = clamp(s.tone + s.fleck * 0.16, 0.0, 1.0);
    vec3 colour = banded(s, tone, p.y), bright = linear(col_c);

    if (convect > 0.0 && quality > 0) {    // anvils of rising air in the dark belts
        float rising = ramp(0.1, 0.4, swell(q * vec3(1.6, 4.0, 1.6) + 20.0).x) * ramp(0.55, 0.25, tone);
        colour = mix(colour, bright, rising * ramp(0.05, 0.7, s.fleck + 0.25) * convect * 0.8);
    }
    if (pearl < 1.6) colour = mix(colour, mix(bright, linear(col_a), 0.3), ramp(1.25, 0.55, pearl) * (0.72 + s.fleck * 0.34));
    if (storm < 2.2) {
        vec3 core = mix(linear(storm_col), linear(col_a), 0.1 * ramp(0.5, 1.0, s.tone + s.fleck * 0.5)) * (0.55 + 0.5 * tone + s.fleck * 0.6);
        colour = mix(colour, bright, exp(-sq((storm - 1.28) / 0.2)) * 0.55 * storm_amt);
        colour = mix(colour, core, ramp(1.08, 0.78, storm + s.fleck * 0.1) * storm_amt);
    }
    return Tops(colour * texture_tint * texture_tint, s.slope, tone, vec3(0.0));
}

#include "clouds_light.glsl"
