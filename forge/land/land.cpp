// Paints the land that lies behind the plot of a colony, and the ground of a plot seen from above. See run.
//
//   land desert land 1440 810 land.ppm
//
// Worlds: green, sea, desert, ice, lava, ore. Lengths are metres; colours are linear light until the very end. A picture takes
// about a minute of processor time.

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <thread>
#include <vector>

struct Vec { double x, y, z; };

static Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
static Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
static Vec operator*(Vec a, Vec b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
static Vec operator*(Vec a, double k) { return {a.x * k, a.y * k, a.z * k}; }
static double dot(Vec a, Vec b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
static Vec unit(Vec a) { return a * (1 / std::sqrt(dot(a, a))); }
static Vec mix(Vec a, Vec b, double k) { return a + (b - a) * k; }

// 0 before from, 1 after to, smooth between.
static double step(double from, double to, double v) {
    const double t = std::clamp((v - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

static Vec hex(unsigned c) {
    const auto linear = [](unsigned v) { return std::pow(v / 255.0, 2.2); };
    return {linear(c >> 16 & 255), linear(c >> 8 & 255), linear(c & 255)};
}

// ------------------------------------------------------------------------------------------------------ Worlds

struct World {
    int seed = 11;
    Vec dust, dark, rock;                  // light soil, dark soil, stones and cliffs
    Vec sun, sky, horizon, haze, ambient;  // colours of the light
    Vec towards_sun;                       // from the left, and a little from behind the land
    double fog = 0.0004;                   // share of the light lost per metre
    double relief = 185;                   // height of the far mountains
    bool mesas = false, stars = false, giant = false;
    double dunes = 0, stones = 1, craters = 0, cracks = 0;
    Vec glow{0, 0, 0};                     // what shines out of the cracks
    double sea = -1000;                    // height of the water
    Vec shallows{0, 0, 0}, deep{0, 0, 0};
    double woods = 0, river = 0;           // share of the land under trees; half the width of the river
    double snow = 1e9, isles = 0;          // height from which it lies; how high small islands rise
    Vec sand{0, 0, 0};                     // of their beaches
};

static World world_named(const std::string& name) {
    World w;
    if (name == "green") {
        // A meadow at noon, with light to spare: behind a plot it is shown a third darker, and cooler.
        w.seed = 5; w.relief = 250; w.stones = 0; w.fog = 0.00024; w.woods = 0.5; w.river = 17; w.sea = -4.5; w.snow = 118;
        w.dust = hex(0x9aa854); w.dark = hex(0x4c8a3c); w.rock = hex(0xa59a8c);
        w.shallows = hex(0x4fb8b0) * 0.8; w.deep = hex(0x1f6f9a) * 0.8;
        w.sun = {5.6, 4.9, 3.4}; w.towards_sun = unit({-0.80, 0.42, 0.30});
        w.sky = hex(0x0a58e8) * 1.3; w.horizon = hex(0x80c0fc) * 0.95; w.haze = hex(0x8cb8e4) * 0.62; w.ambient = hex(0x8aa8c0) * 0.5;
    } else if (name == "sea") {
        w.seed = 23; w.relief = 170; w.stones = 0; w.fog = 0.00026; w.sea = 6; w.woods = 0.75; w.isles = 20; w.snow = 190;
        w.dust = hex(0xa3a65c); w.dark = hex(0x54883f); w.rock = hex(0xa59a8c); w.sand = hex(0xe6d3a2);
        w.shallows = hex(0x58e0cc); w.deep = hex(0x0b5a98) * 0.75;
        w.sun = {5.2, 4.6, 3.4}; w.towards_sun = unit({-0.80, 0.42, 0.30});
        w.sky = hex(0x0a58e8) * 1.3; w.horizon = hex(0x80c0fc) * 0.95; w.haze = hex(0x8cb8e4) * 0.62; w.ambient = hex(0x8aa8c0) * 0.5;
    } else if (name == "ice") {
        w.seed = 31; w.relief = 150; w.stones = 0.7; w.fog = 0.0003; w.dunes = 0.25; w.craters = 1; w.cracks = 1; w.stars = w.giant = true;
        w.dust = hex(0xb9cbe0); w.dark = hex(0x6f8aa8); w.rock = hex(0x7f93ab); w.glow = {0.02, 0.10, 0.16};
        w.sun = {0.50, 0.70, 1.10}; w.towards_sun = unit({-0.75, 0.42, 0.50});
        w.sky = hex(0x060a18); w.horizon = hex(0x1a3358) * 0.9; w.haze = hex(0x1c3a64) * 0.8; w.ambient = hex(0x3a5a8c) * 0.30;
    } else if (name == "lava") {
        w.seed = 47; w.relief = 260; w.stones = 1.1; w.fog = 0.00055; w.craters = 0.4; w.cracks = 0.8;
        w.dust = hex(0x5c504c); w.dark = hex(0x2c2627); w.rock = hex(0x55504e); w.glow = {1.5, 0.34, 0.05};
        w.sun = {1.8, 1.35, 1.0}; w.towards_sun = unit({-0.72, 0.32, 0.62});
        w.sky = hex(0x24181c) * 0.6; w.horizon = hex(0x7c4a38) * 0.6; w.haze = hex(0x6a4032) * 0.55; w.ambient = hex(0x6a4440) * 0.30;
    } else if (name == "ore") {  // no air: a black sky at noon and hard shadows
        w.seed = 83; w.relief = 120; w.fog = 0.00003; w.craters = 1.5; w.stars = true;
        w.dust = hex(0x83807b); w.dark = hex(0x57544f); w.rock = hex(0x7c7873);
        w.sun = {2.9, 2.85, 2.75}; w.towards_sun = unit({-0.74, 0.34, 0.58});
        w.sky = hex(0x020308); w.horizon = hex(0x05060a); w.haze = hex(0x0a0b10); w.ambient = hex(0x8890a0) * 0.07;
    } else {
        w.mesas = true; w.dunes = 1; w.craters = 1;
        w.dust = hex(0xa9795a); w.dark = hex(0x6b4636); w.rock = hex(0x8e7466);
        w.sun = {3.5, 2.75, 1.95}; w.towards_sun = unit({-0.70, 0.30, 0.66});
        w.sky = hex(0x8a8088) * 0.45; w.horizon = hex(0xf09e78) * 0.82; w.haze = hex(0xe8966c) * 0.64; w.ambient = hex(0xa08c8c) * 0.42;
    }
    return w;
}

static World world;

// ------------------------------------------------------------------------------------------------------- Noise

static uint32_t scramble(int x, int y, int s) {
    uint32_t v = uint32_t(x) * 0x8da6b343u ^ uint32_t(y) * 0xd8163841u ^ uint32_t(s) * 0xcb1ab31fu;
    v ^= v >> 15; v *= 0x2c1b3c6du; v ^= v >> 12; v *= 0x297a2d39u;
    return v ^ v >> 15;
}

static double chance(int x, int y, int s) { return scramble(x, y, s) / 4294967296.0; }

struct Tables {
    uint16_t order[4096];
    float x[256], y[256];

    Tables() {
        for (int i = 0; i < 4096; i++) order[i] = uint16_t(i);
        for (int i = 4095; i > 0; i--) std::swap(order[i], order[scramble(i, 7, 1) % unsigned(i + 1)]);
        for (int i = 0; i < 256; i++) { x[i] = float(std::cos(i * 6.2831853 / 256)); y[i] = float(std::sin(i * 6.2831853 / 256)); }
    }
};

static const Tables tables;

// Gradient noise, about -1 to 1.
static double noise(double x, double y, int s) {
    const double fx = std::floor(x), fy = std::floor(y);
    const int ix = int(fx) + s * 131, iy = int(fy);
    const float u = float(x - fx), v = float(y - fy);
    const auto corner = [&](int i, int j) {
        const int g = tables.order[(tables.order[(ix + i) & 4095] + iy + j) & 4095] & 255;
        return tables.x[g] * (u - float(i)) + tables.y[g] * (v - float(j));
    };
    const float su = u * u * u * (u * (u * 6 - 15) + 10), sv = v * v * v * (v * (v * 6 - 15) + 10);
    const float a = corner(0, 0), b = corner(1, 0), c = corner(0, 1), d = corner(1, 1);
    const float low = a + (b - a) * su, high = c + (d - c) * su;
    return 1.5f * (low + (high - low) * sv);
}

static void turn(double& x, double& y) {
    const double t = 1.62 * x + 1.18 * y + 3.1;
    y = -1.18 * x + 1.62 * y + 1.7;
    x = t;
}

static double cloud(double x, double y, int octaves, int s) {
    double sum = 0, size = 1, all = 0;
    for (int i = 0; i < octaves; i++) { sum += size * noise(x, y, s + i); all += size; size *= 0.5; turn(x, y); }
    return sum / all;
}

static double ridges(double x, double y, int octaves, int s) {
    double sum = 0, size = 0.55, weight = 1;
    for (int i = 0; i < octaves; i++) {
        double q = 1 - std::fabs(noise(x, y, s + i));
        q *= q * weight;
        weight = std::clamp(q * 1.9, 0.0, 1.0);
        sum += size * q;
        size *= 0.5;
        turn(x, y);
    }
    return sum;
}

// ---------------------------------------------------------------------------------------------------- Features

// Height of the stones that lie in a grid of cells; shade tells them apart.
static double stones(double x, double y, double cell, double density, int s, double* shade = nullptr) {
    const double px = x / cell, py = y / cell;
    const int cx = int(std::floor(px)), cy = int(std::floor(py));
    double best = 0;
    for (int j = cy - 1; j <= cy + 1; j++) for (int i = cx - 1; i <= cx + 1; i++) {
        if (chance(i, j, s) > density) continue;
        const double r = 0.1 + 0.34 * std::pow(chance(i, j, s + 3), 2.2), flat = 0.6 + 0.5 * chance(i, j, s + 4);
        const double a = chance(i, j, s + 5) * 3.14;
        const double dx = px - i - chance(i, j, s + 1), dy = py - j - chance(i, j, s + 2);
        const double ex = dx * std::cos(a) + dy * std::sin(a), ey = (dy * std::cos(a) - dx * std::sin(a)) / flat;
        const double edge = r * (1 + 0.22 * noise(ex * 5 + i * 3, ey * 5 + j * 7, s + 9));
        const double inside = 1 - (ex * ex + ey * ey) / (edge * edge);
        if (inside <= 0) continue;
        const double h = std::pow(inside, 0.45) * r * 0.75 * cell;
        if (h > best) { best = h; if (shade) *shade = chance(i, j, s + 6); }
    }
    return best;
}

// Distance to the nearest crack, 0 in its middle.
static double crack(double x, double y, int s) {
    const int cx = int(std::floor(x)), cy = int(std::floor(y));
    double first = 9, second = 9;
    for (int j = cy - 1; j <= cy + 1; j++) for (int i = cx - 1; i <= cx + 1; i++) {
        const double dx = i + chance(i, j, s) - x, dy = j + chance(i, j, s + 1) - y, d = dx * dx + dy * dy;
        if (d < first) { second = first; first = d; } else second = std::min(second, d);
    }
    return std::sqrt(second) - std::sqrt(first);
}

static double craters(double x, double y, double cell, double density, int s) {
    const double px = x / cell, py = y / cell;
    const int cx = int(std::floor(px)), cy = int(std::floor(py));
    double sum = 0;
    for (int j = cy - 1; j <= cy + 1; j++) for (int i = cx - 1; i <= cx + 1; i++) {
        if (chance(i, j, s) > density) continue;
        const double r = 0.12 + 0.3 * chance(i, j, s + 3);
        const double d = std::hypot(px - i - chance(i, j, s + 1), py - j - chance(i, j, s + 2)) / r;
        const double bowl = d < 1 ? -0.55 * (1 - d * d) : 0, rim = 0.35 * std::exp(-std::pow((d - 1) * 4.5, 2));
        if (d < 2) sum += (bowl + rim) * r * cell * 0.42;
    }
    return sum;
}

// Height of the trees, which stand in groves; shade tells them apart.
static double trees(double x, double z, double* shade = nullptr) {
    constexpr double CELL = 7.5;
    const int s = world.seed + 500, cx = int(std::floor(x / CELL)), cz = int(std::floor(z / CELL));
    double best = 0;
    for (int j = cz - 1; j <= cz + 1; j++) for (int i = cx - 1; i <= cx + 1; i++) {
        const double at_x = (i + chance(i, j, s + 1)) * CELL, at_z = (j + chance(i, j, s + 2)) * CELL;
        const double grove = cloud(at_x / 190, at_z / 190, 3, s) + world.woods - 0.5;
        if (chance(i, j, s + 3) > step(0.06, 0.2, grove) + 0.025) continue;
        const double r = CELL * (0.3 + 0.3 * chance(i, j, s + 4)), dx = (x - at_x) / r, dz = (z - at_z) / r;
        const double inside = 1 - (dx * dx + dz * dz) * (1 + 0.4 * noise(x / 2.2, z / 2.2, s + 9));
        if (inside <= 0) continue;
        const double h = r * (0.1 + 1.75 * std::pow(inside, 0.55) + 0.16 * noise(x / 0.9, z / 0.9, s + 10));
        if (h > best) { best = h; if (shade) *shade = chance(i, j, s + 5); }
    }
    return best;
}

// -------------------------------------------------------------------------------------------------------- Land

static double from_river(double x, double z) { return std::fabs(x - 60 - 420 * std::sin((z - 820) / 190) - 25 * noise(x / 90, z / 90, 7)); }

static bool wooded(double x, double z, double height) {
    return world.woods > 0 && height > world.sea + 1.5 && height < 0.6 * world.snow && std::hypot(x, z - 330) > 60;
}

// A quiet basin where the plot lies, mountains round it.
static double land(double x, double z, int detail) {
    const int s = world.seed, fine = detail > 1;
    const double far = step(480, 1900, std::hypot(x, z - 150));
    const double bent_x = x + 60 * noise(x / 300, z / 300, s + 40), bent_z = z + 60 * noise(x / 300 + 9, z / 300, s + 41);
    const double m = ridges(bent_x / 900, bent_z / 900, fine ? 8 : 6, s + 20);
    double h = 9 * cloud(x / 210, z / 210, 4, s) * (0.35 + far);
    if (world.mesas) {
        const double rise = step(0.42, 0.62, m) * 0.6 + 0.4 * step(0.6, 0.75, m);
        h += far * world.relief * (rise + 0.1 * cloud(x / 45, z / 45, fine ? 6 : 4, s + 3) * step(0.05, 0.4, rise));
    } else h += far * world.relief * std::pow(m, 1.9) * (world.river > 0 ? step(0, 260, from_river(x, z)) : 1);
    if (world.isles > 0) h += world.isles * step(0.12, 0.62, cloud(x / 150, z / 150, 4, s + 33));
    if (world.river > 0) h -= 11 * step(2.2 * world.river, 0.5 * world.river, from_river(x, z));
    if (world.dunes > 0) {
        const double wave = std::sin(x / 15 + z / 46 + 3.2 * noise(x / 70, z / 70, s + 61));
        h += world.dunes * 2.4 * (1 - std::sqrt(0.03 + wave * wave)) * step(-0.1, 0.35, cloud(x / 260, z / 260, 3, s + 60));
    }
    if (world.craters > 0) {
        h += craters(x, z, 190, 0.34 * world.craters, s + 70) * (1 - far * 0.6);
        h += craters(x + 40, z, 60, 0.16 * world.craters, s + 75) * (1 - far);
    }
    if (detail > 0) h += 0.9 * cloud(x / 14, z / 14, fine ? 6 : 4, s + 80);
    return detail > 0 && wooded(x, z, h) ? h + trees(x, z) : h;
}

// The same land baked into a grid, for marching rays.
struct Map {
    static constexpr int SIDE = 4400;
    static constexpr double X = -1540, Z = -160, CELL = 0.7;
    std::vector<float> height;

    double at(double x, double z) const {
        const double u = (x - X) / CELL, v = (z - Z) / CELL;
        if (u < 0 || v < 0 || u >= SIDE - 1 || v >= SIDE - 1) return land(x, z, 0);
        const int i = int(u), j = int(v);
        const float a = float(u - i), b = float(v - j), *p = &height[size_t(j) * SIDE + i];
        const float low = p[0] + (p[1] - p[0]) * a, high = p[SIDE] + (p[SIDE + 1] - p[SIDE]) * a;
        return low + (high - low) * b;
    }
};

static Map map;

static double litter(double x, double z, double* shade = nullptr) {
    return world.stones * (stones(x, z, 9, 0.3, world.seed + 90, shade) + stones(x, z, 3.2, 0.35, world.seed + 95, shade));
}

static double land_crack(double x, double z) { return crack(x / 16 + 0.4 * noise(x / 9, z / 9, 3), z / 16, world.seed + 99); }

static double close_up(double x, double z) {
    const double h = land(x, z, 2) + litter(x, z);
    return world.cracks > 0 ? h - world.cracks * 1.2 * (1 - step(0, 0.08, land_crack(x, z))) : h;
}

// Tufts and flowers of a meadow.
static Vec blooming(Vec c, double x, double z) {
    const int i = int(std::floor(x / 0.9)), j = int(std::floor(z / 0.9)), s = world.seed + 600;
    const double field = step(0.0, 0.35, cloud(x / 55, z / 55, 4, s));
    c = c * (0.8 + 0.4 * chance(i, j, s));
    if (chance(i, j, s + 1) > 0.3 * field) return c;
    return mix(c, noise(x / 70, z / 70, s + 2) > 0 ? hex(0xf2e6c8) : hex(0xe8b43c), 0.75);
}

static Vec soil(double x, double z, double patch, double grain) {
    const double b = cloud(x / patch, z / patch, 6, world.seed + 5) + 0.35 * cloud(x / grain, z / grain, 4, world.seed + 6);
    return mix(world.dark, world.dust, step(-0.38, 0.45, b));
}

// A neighbour with rings, half lit, low over the mountains. Gives whether its ball covers the sky.
static bool ringed_giant(Vec d, Vec& c) {
    const Vec at = unit({0.47, 0.052, 1}), right = unit({at.z, 0, -at.x});
    const Vec up = unit({at.y * right.z, at.z * right.x - at.x * right.z, -at.y * right.x});
    const double size = 0.088, tilt = 0.36, a = dot(d, right) / size, b = dot(d, up) / size;
    const double x = a * std::cos(tilt) + b * std::sin(tilt), y = b * std::cos(tilt) - a * std::sin(tilt);
    const double r = x * x + y * y, ring = std::hypot(x, y / 0.2);
    if (r < 1) {
        const double light = std::max(0.0, dot(Vec{x, y, std::sqrt(1 - r)}, unit({-0.8, 0.45, 0.35})));
        const double band = std::clamp(0.5 + 0.9 * cloud(0.3, (y + 0.012 * cloud(x * 5, y * 30, 4, 5)) * 4.5, 5, 6), 0.0, 1.0);
        const Vec cloudy = mix(mix(hex(0xd9bd98), hex(0x8f7f78), band), hex(0xa9b4c4), step(0.35, 0.9, std::fabs(y)));
        c = c * 0.9 + cloudy * (0.95 * light);
    }
    if (ring > 1.35 && ring < 2.25 && (y < 0 || r >= 1)) {
        double k = (0.35 + 0.5 * std::fabs(std::sin(ring * 19)) * step(1.35, 1.5, ring)) * (1 - step(2.05, 2.25, ring));
        if (ring > 1.83 && ring < 1.9) k *= 0.15;
        c = mix(c, hex(0xc4b59c) * 0.6, 0.8 * k);
    }
    return r < 1;
}

static Vec sky(Vec d) {
    const double up = std::clamp(d.y, 0.0, 1.0), near = std::clamp(dot(d, world.towards_sun), 0.0, 1.0);
    const bool air = world.fog > 0.0001;
    Vec c = mix(world.horizon, world.sky, std::min(1.0, 1.25 * std::sqrt(up)));
    if (air) {
        const double veil = cloud(d.x / (d.y + 0.12) * 1.3, d.z / (d.y + 0.12) * 0.7, 6, world.seed + 200);
        c = c + world.sun * ((world.stars ? 0.10 : 0.22) * std::pow(near, 5) + 0.3 * std::pow(near, 40));
        c = c + (world.sun * 0.1 + world.horizon * 0.12) * (step(0.05, 0.6, veil) * step(0, 0.15, d.y) * (world.stars ? 0.3 : 1));
    }
    const bool covered = world.giant && ringed_giant(d, c);
    if (world.stars && !covered) {
        const double a = std::atan2(d.x, d.z) * 420, b = std::asin(d.y) * 420;
        const int i = int(std::floor(a)), j = int(std::floor(b));
        const double bright = chance(i, j, 77) - 0.99, r = std::hypot(a - i - 0.5, b - j - 0.5);
        if (bright > 0) c = c + Vec{0.8, 0.9, 1.0} * (std::exp(-r * r * 14) * bright * 160 * step(0, 0.12, d.y));
    }
    return c;
}

// How much sun reaches a point of the land.
static double sunlit(Vec from, bool near) {
    double light = 1, way = 1;
    for (int i = 0; i < 46 && light > 0; i++) {
        const Vec q = from + world.towards_sun * way;
        const double gap = q.y - map.at(q.x, q.z) - (near && way < 12 ? litter(q.x, q.z) : 0);
        light = std::min(light, 0.5 + gap / (0.06 * way + 0.12));
        way = way * 1.17 + 0.15;
    }
    return step(0, 1, light);
}

static double wave(double x, double z) { return 0.5 * cloud(x / 9, z / 16, 6, world.seed + 400) + 0.16 * cloud(x / 2.1, z / 3.4, 4, world.seed + 410); }

// Water reflects the sky, the more the flatter it is seen, and shows its ground where it is shallow.
static Vec water(Vec p, Vec d, double way) {
    const double e = std::max(0.15, 0.0013 * way), calm = 1 / (1 + way / 900), h = wave(p.x, p.z);
    const Vec n = unit({(h - wave(p.x + e, p.z)) * calm, e, (h - wave(p.x, p.z + e)) * calm});
    Vec mirror = d - n * (2 * dot(d, n));
    mirror.y = std::fabs(mirror.y);
    const double facing = std::clamp(1 + dot(d, n), 0.0, 1.0), shine = 0.03 + 0.97 * std::pow(facing, 5);
    const double depth = world.sea - land(p.x, p.z, 1), lit = 0.35 + 0.4 * std::max(0.0, dot(n, world.towards_sun));
    Vec c = mix(world.shallows, world.deep, 1 - std::exp(-std::max(0.0, depth) / 4)) * lit * 2;
    c = mix(c, sky(unit(mirror)), shine);
    c = c + world.sun * (0.5 * std::pow(std::max(0.0, dot(unit(mirror), world.towards_sun)), 160));
    const double foam = step(0.9, 0.1, depth) * step(-0.1, 0.3, cloud(p.x / 3, p.z / 3, 4, world.seed + 420));
    return mix(c, world.horizon * 1.1, 0.7 * foam);
}

// What a ray from above the plot sees; u and v are its slopes across the picture.
static Vec view(double u, double v) {
    const double pitch = 0.235;
    const Vec eye{0, 118 + map.at(0, -150), -150};
    const Vec d = unit({u, v * std::cos(pitch) - std::sin(pitch), std::cos(pitch) + v * std::sin(pitch)});
    double t = 20, before = t, hit = -1;
    for (int i = 0; i < 420 && t < 9000; i++) {
        const Vec p = eye + d * t;
        const double gap = p.y - map.at(p.x, p.z);
        if (gap < 0.0005 * t) { hit = t; break; }
        before = t;
        t += std::max(0.42 * gap, 0.0012 * t);
    }
    const double to_sea = d.y < 0 ? (eye.y - world.sea) / -d.y : 1e9;
    const auto through_air = [&](Vec c, double way, double y) {
        const double lost = 1 - std::exp(-world.fog * std::max(0.0, way - 120) * (0.6 + 0.6 * std::exp(-y / 120)));
        const double towards = std::clamp(dot(d, world.towards_sun), 0.0, 1.0), scatter = world.fog < 0.0001 ? 0 : world.stars ? 0.1 : 0.2;
        return mix(c, world.haze + world.sun * (scatter * std::pow(towards, 4)), std::min(lost, 0.94));
    };
    if (world.sea > -1000 && to_sea < (hit < 0 ? 9000 : hit)) return through_air(water(eye + d * to_sea, d, to_sea), to_sea, world.sea);
    if (hit < 0) return sky(d);
    for (int i = 0; i < 10; i++) {
        const double half = (before + hit) / 2;
        const Vec p = eye + d * half;
        (p.y < map.at(p.x, p.z) + (half < 700 ? litter(p.x, p.z) : 0) ? hit : before) = half;
    }
    const Vec p = eye + d * hit;
    const bool near = hit < 900;
    const auto height = [&](double x, double z) { return near ? close_up(x, z) : land(x, z, 2); };
    const double e = std::max(0.12, 0.0011 * hit), h = height(p.x, p.z);
    const Vec n = unit({h - height(p.x + e, p.z), e, h - height(p.x, p.z + e)});
    const double sun = sunlit({p.x, std::max(h, map.at(p.x, p.z)) + 0.15 + 0.0012 * hit, p.z}, hit < 700);

    const double layer = 0.3 + 0.3 * std::sin(h * 0.34 + 2.5 * noise(p.x / 80, p.z / 80, world.seed + 7));
    Vec c = mix(soil(p.x, p.z, 120, 9), mix(world.rock, world.dark, layer), step(0.86, 0.6, n.y) * (near ? 0.4 : 1));
    if (world.isles > 0) c = mix(world.sand, c, step(world.sea + 0.8, world.sea + 2.2, h));
    double shade = 0;
    if (wooded(p.x, p.z, h) && trees(p.x, p.z, &shade) > 0) c = mix(hex(0x2f6b30), hex(0x7d9c46), shade) * (0.35 + 0.09 * trees(p.x, p.z));
    else if (near && world.river > 0) c = blooming(c, p.x, p.z);
    else if (near && litter(p.x, p.z, &shade) > 0.02) c = mix(c, world.rock, 0.55 + 0.4 * shade);
    c = c * (0.86 + 0.28 * cloud(p.x / 2.3, p.z / 2.3, 3, world.seed + 8));
    c = mix(c, {0.8, 0.84, 0.9}, step(0, 25, h - world.snow + 40 * cloud(p.x / 60, p.z / 60, 4, 9)) * step(0.5, 0.75, n.y));
    c = c * (world.sun * (std::max(0.0, dot(n, world.towards_sun)) * sun) + world.ambient * (0.6 + 0.4 * n.y) + world.horizon * (0.1 * std::max(0.0, -n.z)));
    if (world.cracks > 0 && near) c = c + world.glow * ((1 - step(0, 0.07, land_crack(p.x, p.z))) * step(0.0, 0.35, cloud(p.x / 90, p.z / 90, 3, 4)));

    return through_air(c, hit, p.y);
}

// -------------------------------------------------------------------------------------------------------- Plot

static double plot_crack(double x, double y) { return crack(x / 3.2 + 0.3 * noise(x, y, 3), y / 3.2, world.seed + 330); }

static double gravel(double x, double y, double* shade = nullptr) {
    return world.stones * (0.75 * stones(x, y, 1.5, 0.26, world.seed + 310, shade) + 0.7 * stones(x, y, 0.5, 0.34, world.seed + 320, shade));
}

static double plot_height(double x, double y) {
    const int s = world.seed;
    double h = 0.3 * cloud(x / 9, y / 9, 4, s + 300) + 0.085 * cloud(x / 1.1, y / 1.1, 5, s + 301) + gravel(x, y);
    if (world.dunes > 0) {
        const double wave = std::fabs(std::sin(x * 1.2 + y * 4.4 + 2 * noise(x / 3, y / 3, s + 305)));
        h += 0.05 * world.dunes * (1 - wave) * step(-0.05, 0.3, cloud(x / 8, y / 8, 3, s + 306));
    }
    if (world.cracks > 0) h -= 0.16 * world.cracks * (1 - step(0, 0.1, plot_crack(x, y)));
    for (int i = 0; i < 3; i++) for (const double wheel : {-0.55, 0.55}) {  // tracks of the first vehicles
        const double off = std::fabs(x - 10 - 13 * i - 1.6 * noise(y / 9, i * 3.0, s + 340) - wheel);
        h -= 0.035 * (1 - step(0.16, 0.26, off)) * (0.65 + 0.35 * std::sin(y * 16));
    }
    return h;
}

// The plot is 46 m wide. On screen its x runs to the lower right, and light comes from the upper left: along +x.
static Vec plot(double u, double v) {
    const double x = u * 46, y = v * 46, e = 0.022, h = plot_height(x, y);
    const Vec n = unit({h - plot_height(x + e, y), e, h - plot_height(x, y + e)}), sun = unit({-0.80, 0.52, 0.10});
    double light = 1, way = 0.04, shade = 0;
    for (int i = 0; i < 16 && light > 0; i++) {
        const double gap = h + 0.012 + sun.y * way - plot_height(x + sun.x * way, y + sun.z * way);
        light = std::min(light, 0.5 + gap / (0.1 * way + 0.01));
        way *= 1.28;
    }
    Vec c = soil(x, y, 13, 1.7);
    if (gravel(x, y, &shade) > 0.01) c = mix(c, world.rock, 0.5 + 0.45 * shade);
    c = c * (0.86 + 0.28 * cloud(x * 3, y * 3, 3, world.seed + 8));
    c = c * (world.sun * (0.9 * std::max(0.0, dot(n, sun)) * std::clamp(light, 0.0, 1.0)) + world.ambient * (0.5 + 0.5 * n.y));
    if (world.cracks > 0) c = c + world.glow * (1.4 * (1 - step(0, 0.085, plot_crack(x, y))) * step(0.08, 0.4, cloud(x / 12, y / 12, 3, 4)));
    return c;
}

// ------------------------------------------------------------------------------------------------------ Output

static double film(double v) {
    v = std::max(0.0, v);
    return std::pow(std::clamp(v * (2.51 * v + 0.03) / (v * (2.43 * v + 0.59) + 0.14), 0.0, 1.0), 1 / 2.2);
}

template <class Row> static void in_parallel(int rows, Row row) {
    std::atomic<int> next{0};
    std::vector<std::thread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++)
        workers.emplace_back([&] { for (int y; (y = next++) < rows;) row(y); });
    for (std::thread& worker : workers) worker.join();
}

int main(int count, char** words) {
    if (count < 6) { std::fputs("land WORLD plot|land WIDTH HEIGHT FILE.ppm\n", stderr); return 1; }
    world = world_named(words[1]);
    const bool from_above = std::string(words[2]) == "plot";
    const int width = std::atoi(words[3]), height = std::atoi(words[4]), samples = 2;
    if (!from_above) {
        map.height.resize(size_t(Map::SIDE) * Map::SIDE);
        in_parallel(Map::SIDE, [&](int y) {
            for (int x = 0; x < Map::SIDE; x++) map.height[size_t(y) * Map::SIDE + x] = float(land(Map::X + x * Map::CELL, Map::Z + y * Map::CELL, 1));
        });
    }
    std::vector<unsigned char> picture(size_t(width) * height * 3);
    in_parallel(height, [&](int y) {
        for (int x = 0; x < width; x++) {
            Vec sum{0, 0, 0};
            for (int k = 0; k < samples * samples; k++) {
                const double u = (x + (k % samples + 0.5) / samples) / width, v = (y + (k / samples + 0.5) / samples) / height;
                const Vec c = from_above ? plot(u, v) : view((2 * u - 1) * 0.424 * width / height, (1 - 2 * v) * 0.424);
                sum = sum + Vec{film(c.x), film(c.y), film(c.z)};
            }
            const double grain = (chance(x, y, 999) - 0.5) * 0.006, all = samples * samples;
            unsigned char* out = &picture[(size_t(y) * width + x) * 3];
            for (const double v : {sum.x, sum.y, sum.z}) *out++ = static_cast<unsigned char>(std::clamp((v / all + grain) * 255 + 0.5, 0.0, 255.0));
        }
    });
    std::FILE* file = std::fopen(words[5], "wb");
    if (!file) { std::perror(words[5]); return 1; }
    std::fprintf(file, "P6\n%d %d\n255\n", width, height);
    const bool written = std::fwrite(picture.data(), 1, picture.size(), file) == picture.size();
    return std::fclose(file) == 0 && written ? 0 : 1;
}
