#include "screens/colony/art/SectorGround.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "screens/colony/art/GroundMaterials.h"

#include <cmath>

namespace {

constexpr int64_t HALF = ColonyLogic::GRID / 2;
constexpr Colour BEACON = Colour::hex(0x6fb6ff), LAMP = Colour::hex(0xffd9a0), STEEL = Colour::hex(0x8d98aa);
constexpr Colour PADS[] = {Colour::hex(0x9aa6b8), Colour::hex(0xaba7b8), Colour::hex(0xb3a898), Colour::hex(0x9ab3a8)};
constexpr const char* PLATES = "a_deck_1";
constexpr Vec2 SHADOW = {0.95f, 0.5f};                 // of a thing of height 1, as on the roofs
constexpr float HIGH = 0.17f;                          // of a terrace, in lots

// Two sectors, and the street between two lots that the bridge carries on.
struct Link {
    size_t from, to;
    bool across;
    int64_t line;
};
constexpr Link LINKS[] = {{0, 1, true, 2}, {2, 3, true, 1}, {0, 2, false, 1}, {1, 3, false, 2}};

// What lies deep down, by a part of the body's name, and the forms of the land.
struct Depth {
    const char* part;
    Colour embers;
    const char* relief;
};
constexpr Colour FIRE = {1, 0.36f, 0.08f, 0.95f}, BLUE = {0.2f, 0.66f, 1, 0.7f}, DARK = {0, 0, 0, 0};
constexpr Depth DEPTHS[] = {
    {"lava", FIRE, "rifts"},   {"chthonian", FIRE, "rifts"}, {"volcanic", FIRE, "rifts"}, {"ice", BLUE, "rifts"},
    {"icy", BLUE, "rifts"},    {"snow", BLUE, "ridges"},     {"rogue", BLUE, "rifts"},    {"frost", BLUE, "ridges"},
    {"titan", DARK, "ridges"}, {"desert", DARK, "ridges"},   {"mars", DARK, "ridges"},    {"carbon", DARK, "ridges"},
    {"", DARK, "craters"},
};

Colour colour_of(size_t sector) { return SectorPlan::colour(ColonyLogic::SECTORS.at(int64_t(sector))); }

// Broken off unevenly all round, clockwise from the upper left.
template <class Chance> std::vector<Vec2> ragged(const Rect& rect, float reach, Chance chance) {
    const Vec2 corners[] = {rect.position(), {rect.right(), rect.y}, rect.end(), {rect.x, rect.bottom()}};
    const Vec2 outward[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    std::vector<Vec2> outline;
    for (int edge = 0; edge < 4; ++edge) {
        const Vec2 a = corners[edge], b = corners[(edge + 1) % 4];
        const int count = std::max(4, int(a.distance(b) / std::max(6.0f, 1.1f * reach)));
        for (int i = 0; i < count; ++i) {
            const float k = (0.25f + 0.75f * chance(i, edge)) * (i == 0 ? 0.4f : 1);
            const Vec2 corner = outward[(edge + 3) % 4] * (i == 0 ? 0.4f * reach : 0);
            outline.push_back(a.lerp(b, float(i) / float(count)) + outward[edge] * (reach * k) + corner);
        }
    }
    return outline;
}

std::vector<Vec2> moved(std::vector<Vec2> points, Vec2 by) {
    for (Vec2& point : points) point += by;
    return points;
}

// From one colour to another, between two edges of a rectangle.
void fade(Canvas& canvas, const Rect& r, const Colour& from, const Colour& to, bool across) {
    const Vec2 corners[] = {r.position(), {r.right(), r.y}, r.end(), {r.x, r.bottom()}};
    const Colour colours[] = {from, across ? to : from, to, across ? from : to};
    canvas.polygon(corners, colours);
}

}


void SectorGround::show_colony(const ColonyLogic::Colony& colony, const SectorPlan& plan, const SectorSun& sun,
                               std::vector<Standing> buildings) {
    const Text& body = colony.body_id;
    if (colony.place != colony_.place || body != colony_.body_id) {
        const Text ground = GroundMaterials::pick(body, colony.place, "ore");
        ground_ = GroundMaterials::texture(ground);
        soil_ = Roofs::soil(ground);
        for (const Depth& depth : DEPTHS) {
            if (!text::has(body, depth.part)) continue;
            embers_ = depth.embers;
            relief_ = Texture::load(fmt("assets/art/roofs/relief_%s.webp", depth.relief));
            break;
        }
    }
    colony_ = colony;
    plan_ = plan;
    sun_ = sun;
    seed_ = hash_text(colony.place.key());

    // What stands in front covers what stands behind.
    buildings_ = std::move(buildings);
    std::stable_sort(buildings_.begin(), buildings_.end(), [](const Standing& a, const Standing& b) {
        return std::pair(a.plot.bottom(), a.plot.x) < std::pair(b.plot.bottom(), b.plot.x);
    });
    find_streets();
    find_bridges();
    redraw();
}

std::vector<Vec2> SectorGround::border(const Rect& deck) {
    const Rect r = deck.grown(-2);
    return UiKit::bevel(r, 0.04f * std::min(r.w, r.h));
}

float SectorGround::chance(int64_t a, int64_t b, int64_t c) const { return float(std::abs(hash_numbers({a, b, c + seed_}) % 1000)) / 1000; }

int64_t SectorGround::built_in(size_t sector) const {
    int64_t count = 0;
    for (const ColonyLogic::Standing& building : colony_.buildings)
        if (!building.rising)
            for (Cell cell : building.cells())
                count += ColonyLogic::sector_of_cell(cell) == ColonyLogic::SECTORS.at(int64_t(sector)).text();
    return count;
}

// A street is lit where it runs past something; two neighbours light it once.
void SectorGround::find_streets() {
    streets_.assign(4, {});
    for (size_t sector = 0; sector < 4; ++sector) streets_[sector].colour = colour_of(sector);
    for (Cell cell : ColonyLogic::grid()) {
        const auto [x, y] = cell;
        const Rect& lot = plan_.lot(cell);
        std::vector<Vec2>& lit = streets_[SectorPlan::sector_of(cell)].segments;
        if (x % HALF != HALF - 1 && (is_taken(cell) || is_taken({x + 1, y}))) lit.insert(lit.end(), {{lot.right(), lot.y}, lot.end()});
        if (y % HALF != HALF - 1 && (is_taken(cell) || is_taken({x, y + 1}))) lit.insert(lit.end(), {{lot.x, lot.bottom()}, lot.end()});
    }
}

void SectorGround::find_bridges() {
    bridges_.clear();
    for (const Link& link : LINKS) {
        if (built_in(link.from) == 0 || built_in(link.to) == 0) continue;
        const Rect &a = plan_.decks[link.from], &b = plan_.decks[link.to];
        const float y = plan_.lot({0, int64_t(link.from / 2) * HALF + link.line}).y;
        const float x = plan_.lot({int64_t(link.from % 2) * HALF + link.line, 0}).x;
        const Vec2 from = link.across ? Vec2{a.right() - 2, y} : Vec2{x, a.bottom() - 2};
        const Vec2 to = link.across ? Vec2{b.x + 2, y} : Vec2{x, b.y + 2};
        bridges_.push_back({from, to, colour_of(link.from), colour_of(link.to)});
    }
}


void SectorGround::draw(Canvas& canvas) {
    if (colony_.empty()) return;

    draw_land(canvas);
    draw_ravines(canvas);
    draw_stones(canvas);
    const float high = HIGH * plan_.lot_height;
    for (const Bridge& bridge : bridges_)
        canvas.line(bridge.from + SHADOW * high + Vec2{0, high}, bridge.to + SHADOW * high + Vec2{0, high},
                    {0, 0, 0, 0.5f}, 1.9f * plan_.road);
    for (size_t sector = 0; sector < 4; ++sector) draw_terrace(canvas, sector);
    draw_embers(canvas);
    for (size_t sector = 0; sector < 4; ++sector) draw_deck(canvas, sector);
    for (const Bridge& bridge : bridges_) draw_bridge(canvas, bridge);
    draw_deposits(canvas);
}

void SectorGround::draw_signs(Canvas& canvas) const {
    for (size_t sector = 0; sector < 4; ++sector) draw_title(canvas, sector);
}

// The ground is one: it goes on from terrace to terrace.
void SectorGround::draw_textured(Canvas& canvas, Points outline, Colours tints) {
    if (!ground_) {
        std::vector<Colour> plain;
        for (const Colour& tint : tints) plain.push_back(soil_ * tint);
        canvas.polygon(outline, plain);
        return;
    }
    draw_tiled(canvas, ground_, ground_.size() * 1.15f, outline, tints);
}

void SectorGround::draw_tiled(Canvas& canvas, const Texture& texture, Vec2 tile, Points outline, Colours tints) {
    std::vector<Vec2> places;
    for (Vec2 point : outline) places.push_back(point / tile);
    canvas.filter(true, true, true);
    canvas.polygon(outline, tints, places, texture);
    canvas.filter(true);
}

// Only where no terrace covers it.
void SectorGround::draw_land(Canvas& canvas) {
    const Rect &a = plan_.decks[0], &d = plan_.decks[3];
    std::vector<Rect> seen = {{0, 0, a.x, height()}, {a.right(), 0, d.x - a.right(), height()},
                              {d.right(), 0, width() - d.right(), height()}};
    for (const Rect& deck : {a, d})
        for (const auto& [from, to] : {std::pair(0.0f, a.y), {a.bottom(), d.y}, {d.bottom(), height()}})
            seen.push_back({deck.x, from, deck.w, to - from});

    const float tile = 0.62f * std::max(width(), height());
    const Colour low = lit({0.74f, 0.75f, 0.79f}), tints[] = {low, low, low, low}, plain[] = {{1, 1, 1}, {1, 1, 1}, {1, 1, 1}, {1, 1, 1}};
    for (const Rect& r : seen) {
        const Vec2 corners[] = {r.position(), {r.right(), r.y}, r.end(), {r.x, r.bottom()}};
        draw_textured(canvas, corners, tints);
        if (relief_) draw_tiled(canvas, relief_, {tile, tile}, corners, plain);
    }
}

// The land falls away between the terraces. On worlds of fire and ice something shines down there.
void SectorGround::draw_ravines(Canvas& canvas) {
    const Rect &a = plan_.decks[0], &d = plan_.decks[3];
    const Rect down = {a.right(), 0, d.x - a.right(), height()}, across = {0, a.bottom(), width(), d.y - a.bottom()};
    const Colour deep = {0.01f, 0.012f, 0.025f, 0.62f}, gone = deep.with_alpha(0);
    for (const Rect& r : {down, across}) {
        const bool upright = r.h > r.w;
        const Rect first = upright ? Rect(r.x - r.w / 2, r.y, r.w, r.h) : Rect(r.x, r.y - r.h / 2, r.w, r.h);
        const Rect second = first.moved(upright ? Vec2{r.w, 0} : Vec2{0, r.h});
        fade(canvas, first, gone, deep, upright);
        fade(canvas, second, deep, gone, upright);
        if (embers_.a == 0) continue;

        draw_stream(canvas, r, upright);
    }
}

// It winds and widens, bright in the middle and gone at its edges.
void SectorGround::draw_stream(Canvas& canvas, const Rect& ravine, bool upright) {
    const float gap = upright ? ravine.w : ravine.h, length = upright ? ravine.h : ravine.w, bend = 2.2f * gap;
    auto wave = [&](float way, int64_t salt) {
        const float at = way / bend, k = at - std::floor(at), s = k * k * (3 - 2 * k);
        return chance(int64_t(at), upright, salt) * (1 - s) + chance(int64_t(at) + 1, upright, salt) * s;
    };
    const Colour core = embers_.lightened(0.72f), middle = embers_.lightened(0.18f).faded(0.9f), edge = embers_.faded(0.3f);
    const Colour gone = embers_.with_alpha(0);
    const std::pair<float, Colour> across[] = {{-2.1f, gone}, {-0.62f, edge}, {-0.4f, middle}, {0, core}, {0.4f, middle},
                                               {0.62f, edge}, {2.1f, gone}};
    constexpr uint32_t N = 7;

    std::vector<Vec2> points;
    std::vector<Colour> colours;
    std::vector<uint32_t> triangles;
    for (float way = 0; way < length + 10; way += 10) {
        const float off = 0.5f * gap * (wave(way, 71) - 0.5f) + 0.05f * gap * std::sin(0.11f * way);
        const float wide = gap * (0.14f + 0.26f * wave(way, 72));
        if (!points.empty())
            for (uint32_t i = uint32_t(points.size()) - N; i + 1 < points.size(); ++i)
                triangles.insert(triangles.end(), {i, i + 1, i + N, i + 1, i + N + 1, i + N});
        for (const auto& [share, colour] : across) {
            const float aside = off + share * wide;
            points.push_back(upright ? Vec2{ravine.center().x + aside, ravine.y + way} : Vec2{ravine.x + way, ravine.center().y + aside});
            colours.push_back(colour);
        }
    }
    canvas.mesh(points, triangles, colours);
}

void SectorGround::draw_stones(Canvas& canvas) {
    const float lot = std::min(plan_.lot_width, plan_.lot_height);
    const Colour stone = lit(soil_.mix({0.75f, 0.74f, 0.72f}, 0.25f).lightened(0.12f).with_alpha(1));
    for (int64_t i = 0; i < 26; ++i) {
        const Vec2 at = {chance(i, 1, 0) * width(), chance(i, 2, 0) * height()};
        const float size = lot * (0.16f + 0.42f * chance(i, 3, 0) * chance(i, 4, 0));
        const bool hides = std::any_of(plan_.decks.begin(), plan_.decks.end(),
                                       [&](const Rect& deck) { return deck.grown(plan_.rim).has(at); });
        const Roof& stones = Roofs::thing(fmt("stones_%d", i % 6));
        if (!hides && stones) canvas.texture(stones.day, {at + stones.frame.position() * size, stones.frame.size() * size}, stone);
    }
}

// The night darkens the ground, but not what burns in it: added once more, only the bright cracks show.
void SectorGround::draw_embers(Canvas& canvas) {
    if (!ground_ || embers_ != FIRE || sun_.night < 0.05f) return;

    const Vec2 tile = ground_.size() * 1.15f;
    const Colour fire = {0.55f * sun_.night, 0.2f * sun_.night, 0.06f * sun_.night};
    for (float y = 0; y < height(); y += tile.y)
        for (float x = 0; x < width(); x += tile.x) canvas.texture(ground_, {{x, y}, tile}, fire, Blend::Add);
}

void SectorGround::draw_terrace(Canvas& canvas, size_t sector) {
    const Rect& deck = plan_.decks[sector];
    const float high = HIGH * plan_.lot_height;
    const auto outline = ragged(deck, 1.25f * plan_.rim, [&](int64_t i, int64_t edge) { return chance(i, edge, 31 * int64_t(sector)); });
    for (size_t i = 0; i < outline.size(); ++i) {      // its shadow runs out over the ravine
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()], foot = {0, 0.8f * high}, cast = SHADOW * (2.4f * high);
        if ((b - a).cross(cast) > 0) continue;
        const Vec2 strip[] = {a, b, b + foot + cast, a + foot + cast};
        const Colour dark = {0, 0, 0.02f, 0.75f}, gone = dark.with_alpha(0), shades[] = {dark, dark, gone, gone};
        canvas.polygon(strip, shades);
    }
    draw_cliff(canvas, outline, high);

    const std::vector<Colour> tints(outline.size(), lit({1, 1, 1}));
    draw_textured(canvas, outline, tints);
    for (size_t i = 0; i < outline.size(); ++i) {      // the crest catches the light on the sun's side
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()], way = b - a;
        const float facing = (way.y * SHADOW.x - way.x * SHADOW.y) / std::max(way.length(), 0.01f);
        canvas.line(a, b, facing < 0 ? lit(soil_.lightened(0.6f)).with_alpha(-0.75f * facing) : Colour(0, 0, 0, 0.32f * facing), 1.6f);
    }
}

// The walls that look at the viewer.
void SectorGround::draw_cliff(Canvas& canvas, Points outline, float high) {
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        if (b.x >= a.x) continue;
        const float west = clamp((b.y - a.y) / (a.x - b.x), -1.0f, 1.0f);
        const float light = 0.62f + 0.34f * west + 0.14f * (chance(int64_t(i), 5, 0) - 0.5f);
        const float foot = high * (1 + 0.35f * (chance(int64_t(i), 6, 0) - 0.5f));
        const float next = high * (1 + 0.35f * (chance(int64_t(i + 1) % int64_t(outline.size()), 6, 0) - 0.5f));
        const Vec2 wall[] = {a, b, b + Vec2{0, next}, a + Vec2{0, foot}};
        const Colour top = lit({light, light, light});
        const Colour low = lit({0.3f * light, 0.3f * light, 0.34f * light}).mix_rgb(embers_, 0.4f * embers_.a);
        const Colour tints[] = {top, top, low, low};
        draw_textured(canvas, wall, tints);
        canvas.line(a, a + Vec2{0, 0.8f * foot}, {0, 0, 0, 0.22f});
        canvas.line(a + Vec2{0, 0.42f * foot}, b + Vec2{0, 0.42f * next}, {0, 0, 0, 0.2f});
    }
}

void SectorGround::draw_bridge(Canvas& canvas, const Bridge& bridge) {
    const float wide = 1.9f * plan_.road, high = HIGH * plan_.lot_height;
    const Vec2 way = bridge.to - bridge.from, side = way.normalized().across() * (wide / 2);
    const std::vector<Vec2> body = {bridge.from + side, bridge.to + side, bridge.to - side, bridge.from - side};
    canvas.polygon(moved(body, {0, 0.3f * high}), lit(Colour::hex(0x23272e)));
    canvas.polygon(body, lit(Colour::hex(0x5d6672)));
    const int trusses = std::max(2, int(way.length() / 7));
    for (int i = 0; i <= trusses; ++i) {
        const Vec2 at = bridge.from + way * (float(i) / float(trusses));
        canvas.line(at - side, at + side, {0, 0, 0, 0.32f}, 1.2f);
    }
    canvas.line(bridge.from, bridge.to, lit(Colour::hex(0x3a4049)), 0.5f * wide);
    for (float edge : {-1.0f, 1.0f}) {
        const Vec2 middle = bridge.from + way * 0.5f + side * edge;
        canvas.line(bridge.from + side * edge, bridge.to + side * edge, lit(Colour::hex(0xa9b4c2)), std::max(1.5f, 0.14f * wide));
        canvas.line(bridge.from + side * edge, middle, bridge.first.with_alpha(0.9f), 1.2f);
        canvas.line(middle, bridge.to + side * edge, bridge.second.with_alpha(0.9f), 1.2f);
    }
}


void SectorGround::draw_deck(Canvas& canvas, size_t sector) {
    const Colour colour = colour_of(sector);
    const Rect& deck = plan_.decks[sector];
    const Cell first = {int64_t(sector % 2) * HALF, int64_t(sector / 2) * HALF};
    const Rect lots = plan_.lot(first).merged(plan_.lot({first.x + HALF - 1, first.y + HALF - 1}));
    draw_streets(canvas, sector, lots);
    for (int64_t y = 0; y < HALF; ++y)
        for (int64_t x = 0; x < HALF; ++x)
            if (!is_taken({first.x + x, first.y + y})) draw_free_lot(canvas, {first.x + x, first.y + y}, sector);
    for (const Standing& building : buildings_)
        if (ColonyLogic::sector_of_cell(building.at) == ColonyLogic::SECTORS.at(int64_t(sector)).text())
            draw_plot(canvas, building.plot, sector, building.is_site);

    // Kerb lights; the more is built, the more of them burn.
    const auto ring = border(deck);
    const float glow = 0.5f + 0.5f * clamp(float(built_in(sector)) / 4, 0.0f, 1.0f);
    canvas.polyline(ring, {0, 0, 0, 0.35f}, 3.4f, true);
    canvas.polyline(ring, colour.with_alpha(0.16f * glow), 7, true);
    canvas.polyline(ring, colour.with_alpha(0.75f * glow), 1.4f, true);
    for (size_t i = 0; i < ring.size(); ++i) {
        const Vec2 a = ring[i], b = ring[(i + 1) % ring.size()];
        const int count = int(a.distance(b) / std::max(14.0f, plan_.lot_width / 4));
        for (int lamp = 1; lamp < count; ++lamp)
            canvas.disc(a.lerp(b, float(lamp) / float(count)), 1.7f, colour.lightened(0.55f).with_alpha(glow));
    }
}

// Tracks of packed ground. Where something stands beside them runs a line of light, and lamps stand at the crossings.
void SectorGround::draw_streets(Canvas& canvas, size_t sector, const Rect& lots) {
    const float road = plan_.road;
    const Colour colour = colour_of(sector), track = lit(soil_.mix(Colour::hex(0x3a3f47), 0.62f).darkened(0.18f)).with_alpha(0.86f);
    for (int64_t i = 0; i <= HALF; ++i) {
        const float x = lots.x + float(i) * plan_.lot_width, y = lots.y + float(i) * plan_.lot_height;
        canvas.rect({x - road / 2, lots.y - road / 2, road, lots.h + road}, track);
        for (int64_t j = 0; j < HALF; ++j)
            canvas.rect({lots.x + float(j) * plan_.lot_width + road / 2, y - road / 2, plan_.lot_width - road, road}, track);
    }
    const Street& street = streets_[sector];
    canvas.segments(street.segments, {0.02f, 0.03f, 0.04f, 0.7f}, std::max(2.5f, 0.42f * road));
    canvas.segments(street.segments, colour.with_alpha(0.22f), std::max(3.0f, 0.7f * road));
    canvas.segments(street.segments, colour.lightened(0.3f).with_alpha(0.9f), std::max(1.0f, 0.16f * road));

    const float reach = 0.3f * plan_.lot_width;
    for (int64_t y = 1; y < HALF; ++y)
        for (int64_t x = 1; x < HALF; ++x) {
            const Vec2 at = {lots.x + float(x) * plan_.lot_width, lots.y + float(y) * plan_.lot_height};
            if (sun_.night > 0.05f) canvas.disc(at, reach, LAMP.with_alpha(0.42f * sun_.night), LAMP.with_alpha(0));
            canvas.disc(at, std::max(1.6f, 0.2f * road), LAMP.lightened(0.4f));
        }
}

void SectorGround::draw_free_lot(Canvas& canvas, Cell cell, size_t sector) {
    const Rect r = plan_.pad(cell).grown(-2);
    const Colour colour = colour_of(sector);
    const Vec2 corners[] = {r.position(), {r.right(), r.y}, r.end(), {r.x, r.bottom()}};
    canvas.rect(r, {0, 0, 0, 0.1f});
    for (int i = 0; i < 4; ++i) {
        const Vec2 next = corners[(i + 1) % 4], before = corners[(i + 3) % 4];
        canvas.dashed(corners[i], next, 5, colour.with_alpha(0.3f));
        const Vec2 stake[] = {corners[i].lerp(before, 0.1f), corners[i], corners[i].lerp(next, 0.1f)};
        canvas.polyline(stake, {0, 0, 0, 0.4f}, 3.2f);
        canvas.polyline(stake, colour.lightened(0.2f).with_alpha(0.85f), 1.5f);
    }
}

// Foundation plates with the marks of their sector. A site is still a pit.
void SectorGround::draw_plot(Canvas& canvas, const Rect& plot, size_t sector, bool is_site) {
    const Texture plates = GroundMaterials::texture(PLATES);
    const float lot = std::min(plan_.lot_width, plan_.lot_height), step = std::max(1.5f, 0.022f * lot);
    const Vec2 edge[] = {{plot.x, plot.bottom()}, plot.position(), {plot.right(), plot.y}};
    const Vec2 shade[] = {{plot.right(), plot.y}, plot.end(), {plot.x, plot.bottom()}};
    if (is_site) {
        canvas.rect(plot, lit(soil_.darkened(0.62f)).with_alpha(0.92f));
        fade(canvas, {plot.x, plot.y, plot.w, 0.16f * lot}, {0, 0, 0, 0.7f}, {0, 0, 0, 0}, false);
        fade(canvas, {plot.x, plot.y, 0.22f * lot, plot.h}, {0, 0, 0, 0.6f}, {0, 0, 0, 0}, true);
        canvas.polyline(shade, lit(soil_.lightened(0.25f)).with_alpha(0.7f), 1.5f);
        return;
    }
    canvas.rect({plot.right(), plot.y + step, 1.6f * step, plot.h}, {0, 0, 0, 0.42f});
    canvas.rect({plot.x + step, plot.bottom(), plot.w - step, 1.2f * step}, {0, 0, 0, 0.42f});
    const Colour tone = lit(PADS[sector].mix(soil_.lightened(0.5f), 0.25f));   // dust has settled on it
    if (plates) canvas.texture_part(plates, plot, {{}, plates.size() * 0.5f * plot.size() / std::max(plot.w, plot.h)}, tone);
    else canvas.rect(plot, tone.darkened(0.5f));

    if (sector == 2)
        for (int i = 0; i < 5; ++i) {
            const float x = plot.x + plot.w * (0.1f + 0.2f * float(i));
            canvas.line({x, plot.bottom() - 0.1f * lot}, {x + 0.05f * lot, plot.bottom() - 2}, lit({1, 0.8f, 0.3f}).with_alpha(0.6f),
                        std::max(1.0f, 0.018f * lot));
        }
    if (sector == 3)
        for (int i = 0; i < 4; ++i)
            canvas.rect({plot.x + 2, plot.y + plot.h * (0.1f + 0.25f * float(i)), plot.w - 4, 0.045f * lot},
                        lit({0.5f, 0.85f, 0.5f}).with_alpha(0.14f));
    canvas.polyline(edge, lit({0.85f, 0.89f, 0.96f}).with_alpha(0.55f), 1.3f);
    canvas.polyline(shade, {0, 0, 0, 0.55f}, 1.3f);
}

// Under what digs them up, and on the free lots of the works.
void SectorGround::draw_deposits(Canvas& canvas) {
    const List resources = ColonyLogic::deposit_resources(colony_.place);
    int64_t free = 0;
    for (Cell cell : ColonyLogic::grid()) {
        const Rect pad = plan_.pad(cell);
        if (is_taken(cell)) {
            const ColonyLogic::Standing* building = colony_.on(cell);
            if (!building || !building->kind->digs()) continue;
            const Texture ore = GroundMaterials::overlay_texture(GroundMaterials::module_deposit(building->module));
            if (ore) canvas.texture(ore, pad.grown(0.06f * pad.w), lit({1, 1, 1}).with_alpha(0.95f));
        } else if (ColonyLogic::sector_of_cell(cell) == "industrial" && !resources.empty()) {
            const Texture ore = GroundMaterials::overlay_texture(resources.at((free++ + cell.x + cell.y) % int64_t(resources.size())));
            if (ore) canvas.texture(ore, pad.grown(-0.06f * pad.w), lit({1, 1, 1}).with_alpha(0.6f));
        }
    }
}

void SectorGround::draw_building(Canvas& canvas, const Standing& building) const {
    Roofs::draw(canvas, building.roof, building.plot, building.columns_rows, sun_.tint, sun_.lamps);
    if (building.level < 4) return;

    // The fourth and fifth level look like the third, with beacons at the corners of the plot.
    const Rect r = building.plot.grown(-3);
    const float high = 0.1f * plan_.lot_height;
    const Vec2 corners[] = {{r.x, r.bottom()}, r.end(), r.position(), {r.right(), r.y}};
    for (int i = 0; i < (building.level >= 5 ? 4 : 2); ++i) {
        const Vec2 top = corners[i] - Vec2{0, high};
        canvas.line(corners[i], corners[i] + SHADOW * high, {0, 0, 0, 0.35f}, 2);
        canvas.line(corners[i], top, lit(STEEL.darkened(0.3f)), 1.6f);
        canvas.disc(top, 0.45f * high + 2, BEACON.with_alpha(0.25f + 0.3f * sun_.night), BEACON.with_alpha(0));
        canvas.disc(top, 1.8f, BEACON.lightened(0.7f));
    }
}

void SectorGround::draw_title(Canvas& canvas, size_t sector) const {
    const Text title = capitals(tr("colony.sector." + ColonyLogic::SECTORS.at(int64_t(sector)).text()));
    const Rect& deck = plan_.decks[sector];
    const Colour colour = colour_of(sector);
    const float size = std::floor(UiKit::on_phone(11, clamp(0.13f * plan_.lot_width, 9.0f, 13.0f))), spacing = 0.14f * size;
    const float wide = UiKit::spaced_width(UiKit::FONT_BOLD, title.view(), size, spacing);
    const float y = SectorPlan::is_upper(sector) ? deck.y + 1 : deck.bottom() - 1;
    const Rect plate = {deck.center().x - wide / 2 - 12, y - (size + 7) / 2, wide + 24, size + 7};
    const auto outline = UiKit::bevel(plate, 5, UiKit::CUT_DIAG);
    canvas.polygon(moved(outline, {2, 2.5f}), {0, 0, 0, 0.4f});
    canvas.polygon(outline, {0.03f, 0.045f, 0.075f, 0.94f});
    canvas.polyline(outline, colour.with_alpha(0.9f), 1.2f, true);
    UiKit::draw_spaced(canvas, UiKit::FONT_BOLD, {deck.center().x - wide / 2, y + 0.36f * size}, title.view(), size,
                       colour.mix(palette::WHITE, 0.45f), spacing);
}
