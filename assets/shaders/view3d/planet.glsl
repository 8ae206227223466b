// Opens every stage of the body shaders: noise, light, weather and rings that two of them must agree on.


const float PI = 3.14159265;

const mat3 TURN = mat3( 0.36, 0.48, -0.80,
                       -0.80, 0.60,  0.00,
                        0.48, 0.64,  0.60);


// ---------------------------------------------------------------- noise

uint salt = 0u;

// Every seed gets a lattice of its own, so large seeds cost no precision.
void sow(float s) {
    salt = (floatBitsToUint(s + 0.25) ^ 0x5bd1u) * 0x9c8f2d35u;
    salt ^= salt >> 15;
}

uvec4 stir(uvec4 h) {
    h = (h ^ (h >> 16)) * 0x7a3d52cbu;
    h = (h ^ (h >> 13)) * 0x2f6b1e97u;
    return h ^ (h >> 16);
}

uint stir(uint h) {
    h = (h ^ (h >> 16)) * 0x7a3d52cbu;
    h = (h ^ (h >> 13)) * 0x2f6b1e97u;
    return h ^ (h >> 16);
}

vec3 dice(uint h) {
    return vec3(uvec3(h, h >> 10, h >> 20) & 1023u) / 1023.0;
}

uvec3 lattice(vec3 cell) {
    return uvec3(ivec3(cell)) * uvec3(0x8c7f0aadu, 0xd2b54f1bu, 0x6f4a9dc5u);
}

vec3 dice(vec3 cell) {
    uvec3 k = lattice(cell);
    return dice(stir(k.x ^ k.y ^ k.z ^ salt));
}

// Smooth noise for large forms: value (about -0.7..0.7) in x, its slope in yzw.
vec4 swell(vec3 p) {
    vec3 c = floor(p), f = p - c;
    vec3 w = f * f * f * (f * (f * 6.0 - 15.0) + 10.0);
    vec3 dw = 30.0 * f * f * (f - 1.0) * (f - 1.0);
    uvec3 a = lattice(c), b = lattice(c + 1.0);
    uvec4 xy = uvec4(a.x, b.x, a.x, b.x) ^ uvec4(a.y, a.y, b.y, b.y) ^ salt;
    ivec4 h0 = ivec4(stir(xy ^ a.z)), h1 = ivec4(stir(xy ^ b.z));

    vec4 fx = vec4(f.x, f.x - 1.0, f.x, f.x - 1.0), fy = vec4(f.y, f.y, f.y - 1.0, f.y - 1.0);
    vec4 x0 = vec4(h0 >> 22), y0 = vec4((h0 << 10) >> 22), z0 = vec4((h0 << 20) >> 22);
    vec4 x1 = vec4(h1 >> 22), y1 = vec4((h1 << 10) >> 22), z1 = vec4((h1 << 20) >> 22);
    vec4 d0 = x0 * fx + y0 * fy + z0 * f.z;
    vec4 d1 = x1 * fx + y1 * fy + z1 * (f.z - 1.0);

    vec2 u = 1.0 - w.xy;
    vec4 k = vec4(u.x * u.y, w.x * u.y, u.x * w.y, w.x * w.y);
    vec4 d = mix(d0, d1, w.z);
    vec3 slope = vec3(dot(k, mix(x0, x1, w.z)), dot(k, mix(y0, y1, w.z)), dot(k, mix(z0, z1, w.z)));
    slope += dw * vec3(dot(d, vec4(-u.y, u.y, -w.y, w.y)), dot(d, vec4(-u.x, -w.x, u.x, w.x)), dot(k, d1 - d0));
    return vec4(dot(k, d), slope) / 512.0;
}

// Cheap noise for everything fine: value (-1..1) in x, its slope in yzw.
vec4 grain(vec3 p) {
    vec3 c = floor(p), f = p - c;
    vec3 w = f * f * (3.0 - 2.0 * f), dw = 6.0 * f * (1.0 - f);
    uvec3 a = lattice(c), b = lattice(c + 1.0);
    uvec4 xy = uvec4(a.x, b.x, a.x, b.x) ^ uvec4(a.y, a.y, b.y, b.y) ^ salt;
    vec4 d0 = vec4(ivec4(stir(xy ^ a.z)) >> 16), d1 = vec4(ivec4(stir(xy ^ b.z)) >> 16);
    vec2 u = 1.0 - w.xy;
    vec4 k = vec4(u.x * u.y, w.x * u.y, u.x * w.y, w.x * w.y);
    vec4 d = mix(d0, d1, w.z);
    vec3 slope = dw * vec3(dot(d, vec4(-u.y, u.y, -w.y, w.y)), dot(d, vec4(-u.x, -w.x, u.x, w.x)), dot(k, d1 - d0));
    return vec4(dot(k, d), slope) / 32768.0;
}

float sq(float x) { return x * x; }

// A soft step from a to b, which may also fall (a > b): smoothstep promises nothing for that.
float ramp(float a, float b, float x) {
    float t = clamp((x - a) / (b - a), 0.0, 1.0);
    return t * t * (3.0 - 2.0 * t);
}

vec2 ramp(float a, float b, vec2 x) { return vec2(ramp(a, b, x.x), ramp(a, b, x.y)); }

// A loop bound that compilers cannot see through: they would unroll the loop and take seconds to build it.
int kept(int n) { return quality < 0 ? 0 : n; }

// The part of a slope that lies in the ground of a sphere.
vec3 level(vec3 slope, vec3 up) { return slope - up * dot(slope, up); }


// ---------------------------------------------------------------- light

uniform vec3 sun_dir;             // = 0 0 1
uniform vec3 light_col;           // = 1 1 1
uniform float light_energy;       // = 1.25
uniform vec3 ambient_col;         // = 0.02 0.02 0.03
uniform vec3 sun2_dir;            // = 0 0 1
uniform vec3 light2_col;
uniform vec3 sunset_col;          // = 1 0.45 0.2
uniform float atmo_thick;

// Parameters are display colours; light is reckoned in linear amounts.
vec3 linear(vec3 colour) { return colour * colour * (0.68 + 0.32 * colour); }

// Linear light to display colours, with a soft shoulder instead of clipping.
vec3 film(vec3 light) { return pow(1.0 - exp(-1.7 * max(light, 0.0)), vec3(1.0 / 2.2)); }

vec3 first_sun() { return light_col * light_energy * 1.6; }
vec3 second_sun() { return light2_col * 1.6; }
vec3 starlight() { return linear(ambient_col) * 6.0; }

// Sunlight on ground that leans `lean` towards a sun standing `height` over the horizon (both sines).
// Air carries it past the edge of night and reddens it there; without air the edge is hard.
vec3 sunlight(vec3 colour, float height, float lean) {
    float dusk = 0.02 + 0.09 * atmo_thick;
    float above = ramp(-dusk, dusk * 1.4, height);
    vec3 tint = mix(vec3(1.0), linear(sunset_col) * 1.6, atmo_thick * 0.85 * exp(-max(height, 0.0) * 13.0));
    return colour * tint * above * max(mix(lean, max(lean, 0.0) + 0.06, atmo_thick * 0.8), 0.0);
}

// Air before the rim of a body's disc.
vec3 haze(vec3 colour, float amount, vec3 up, vec3 view) {
    float rim = pow(clamp(1.0 - dot(up, view), 0.0, 1.0), 3.5), height = dot(up, sun_dir);
    return linear(colour) * amount * rim * sunlight(first_sun(), height, max(height, 0.0)) * 0.4;
}

// The line of a running scan, `past` over the band.
const vec3 SCAN = vec3(0.05, 0.75, 1.0);

vec3 scan_light(float past, float px) {
    return SCAN * (exp(-abs(past) / (0.006 + px)) * 1.6 + exp(-abs(past) * 22.0) * 0.22);
}


// ---------------------------------------------------------------- maps

// A map wraps round the sphere: where to read it, and its steps from pixel to pixel. They are reckoned
// from the steps of p, because those of the map position jump at its seam.
struct Spot { vec2 at, dx, dy; };

Spot spot_on_map(vec3 p, vec3 dx, vec3 dy) {
    float ring = max(dot(p.xz, p.xz), 1e-5), r = sqrt(ring);
    vec3 east = vec3(p.z, 0.0, -p.x) / (2.0 * PI * ring);
    vec2 at = vec2(atan(p.x, p.z) / (2.0 * PI) + 0.5, acos(clamp(p.y, -1.0, 1.0)) / PI);
    return Spot(at, vec2(dot(east, dx), -dx.y / (PI * r)), vec2(dot(east, dy), -dy.y / (PI * r)));
}

// Slope of the ground where a height map rises from black to white over one radius.
const float MAP_RELIEF = 0.16;

vec4 read_map(sampler2D map, Spot s) { return textureGrad(map, s.at, s.dx, s.dy); }

// Slope of a height map on the unit sphere. Where its columns crowd at the poles it looks further round, or every grain
// of the picture would stand out there.
vec3 map_slope(sampler2D map, Spot s, vec3 p) {
    float h = read_map(map, s).r;
    float ring = max(length(p.xz), 0.02);
    vec2 texel = 1.0 / vec2(textureSize(map, 0)), d = vec2(length(vec2(s.dx.x, s.dy.x)), length(vec2(s.dx.y, s.dy.y)));
    d = max(d, vec2(min(texel.x / ring, 0.2), texel.y));
    float u = textureGrad(map, s.at + vec2(d.x, 0.0), s.dx, s.dy).r - h;
    float v = textureGrad(map, s.at + vec2(0.0, d.y), s.dx, s.dy).r - h;
    vec3 east = vec3(p.z, 0.0, -p.x) / ring, south = cross(east, p);
    return east * u / (d.x * 2.0 * PI * ring) + south * v / (d.y * PI);
}


// ---------------------------------------------------------------- weather

// Cloud over a point of the unit sphere: 0..1, and in `rise` where it thickens.
// The ground asks with few octaves for its shadows, the cloud shell with many.
float weather(vec3 p, float cover, float scale, int octaves, float px, out vec3 rise) {
    vec3 q = p;
    float gale = 0.0;

    // cyclones of the middle latitudes wind the air up, thick arms round a clear eye
    for (int i = 0; i < 5; i++) {
        vec3 r = dice(vec3(float(i), 11.0, 5.0));
        float y = (i & 1) == 0 ? 0.42 + 0.35 * r.x : -0.42 - 0.35 * r.x;
        float a = (float(i) + r.y * 0.8) * 1.2566;
        vec3 eye = vec3(cos(a) * sqrt(1.0 - y * y), y, sin(a) * sqrt(1.0 - y * y));
        float size = 0.2 + 0.22 * r.z;
        float d = length(q - eye) / size;
        if (d > 2.2) continue;
        float turn = sign(y) * 3.0 * exp(-1.3 * d * d);
        q = mix(eye * dot(eye, q), q, cos(turn)) + cross(eye, q) * sin(turn);
        gale += 0.42 * exp(-sq(d * 1.5)) - 0.7 * exp(-sq(d * 14.0));
    }

    // winds fold what they carry
    float f = scale * 0.5;
    vec3 from = q, drift = 0.4 * vec3(sin(time * PI / 1800.0), 0.0, cos(time * PI / 1800.0));
    vec4 n = swell(q * f * vec3(1.0, 1.5, 1.0) + drift);
    float mass = n.x + gale;
    q += cross(q, n.yzw) * 0.13 / f;
    f *= 2.3;
    n = swell(q * f - drift);
    mass += n.x * 0.75;
    q += cross(q, n.yzw) * 0.12 / f;
    q = mix(from, q, 0.45);

    // belts: cloud at the equator and in the storm tracks, clear air between
    float lat = abs(p.y);
    mass += 0.22 * exp(-sq(p.y - 0.05) * 70.0) - 0.14 * exp(-sq(lat - 0.4) * 30.0) + 0.16 * exp(-sq(lat - 0.8) * 20.0);

    // sheets where much cloud stands, heaps and tatters at its edges
    float sum = 0.0, amp = 0.5, heap = ramp(0.3, -0.15, mass);
    rise = vec3(0.0);
    vec3 t = TURN * q;
    for (int i = 0; i < 9; i++) {
        f *= 2.11;
        if (i >= octaves || f * px > 0.8) break;
        bool odd = (i & 1) == 1;
        n = grain((odd ? t : q) * f + float(i) * 3.7);
        vec3 s = odd ? n.yzw * TURN : n.yzw;
        float side = n.x > 0.0 ? 1.0 : -1.0;
        sum += amp * mix(n.x, 1.6 * abs(n.x) - 0.55, heap);
        rise += amp * s * mix(1.0, 1.6 * side, heap);
        vec3 carry = cross(p, s) * 0.05 / f;
        q += carry;
        t += TURN * carry;
        amp *= 0.64;
    }
    float d = mass + (cover - 0.44) * 1.3 + sum * 0.85;
    rise *= ramp(-0.2, 0.2, d);
    return ramp(-0.12, 0.5, d);
}


// ---------------------------------------------------------------- rings

// Matter of a ring at x (0 inner edge, 1 outer edge): density in x, share of the first colour in y.
// `px` is the width of a pixel in x; what is finer fades to its mean.
vec2 ring_matter(float x, float px, float s) {
    float wide = 0.0, fine = 0.0, f = 5.0, amp = 0.5;
    vec3 r = dice(vec3(s * 17.0, 3.0, 1.0));
    for (int i = 0; i < 6; i++) {
        float seen = 1.0 - ramp(0.25, 0.8, f * px);
        if (seen <= 0.0) break;
        float c = x * f + r.x * 9.0 + float(i) * 5.3, k = floor(c);
        float w = ramp(0.15, 0.85, c - k);
        float v = mix(dice(vec3(k, float(i), 7.0)).x, dice(vec3(k + 1.0, float(i), 7.0)).x, w) - 0.5;
        if (i < 2) wide += v * amp * 1.5; else fine += v * amp * seen;
        f *= 2.9;
        amp *= 0.8;
    }

    // thin inner veil, bright main ring, one great gap and a narrow one near the edge
    float edge = max(px, 0.006), gap = 0.62 + 0.08 * r.y;
    float d = mix(0.25, 0.95, ramp(0.12, 0.36, x)) * mix(1.0, 0.72, ramp(gap, gap + 0.02, x));
    d += wide * 0.45 + fine * 0.62;
    d *= 1.0 - 0.93 * ramp(0.028 + edge, 0.026, abs(x - gap));
    d *= 1.0 - 0.85 * ramp(0.006 + edge, 0.004, abs(x - 0.9));
    d *= ramp(0.0, edge + 0.05, x) * ramp(1.0, 1.0 - max(px, 0.004), x);
    return vec2(clamp(d, 0.0, 1.0), clamp(0.45 + wide * 1.3 - fine * 0.8, 0.0, 1.0));
}
