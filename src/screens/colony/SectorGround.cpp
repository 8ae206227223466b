#include "screens/colony/SectorGround.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "screens/colony/ColonyGround.h"
#include "screens/colony/GroundMaterials.h"

#include <cmath>

namespace {

constexpr int64_t HALF = ColonyLogic::GRID / 2;
constexpr Colour DECK = Colour::hex(0x2e3237), ROAD = Colour::hex(0x41454b), BACKGROUND = Colour::hex(0x151b24);
constexpr Colour PADS[] = {Colour::hex(0x3b3f45), Colour::hex(0x3a3b3f), Colour::hex(0x34373b), Colour::hex(0x2c4229)};
constexpr Colour CRATES[] = {Colour::hex(0x8a8f96), Colour::hex(0xd9772e), Colour::hex(0x3b6ea8), Colour::hex(0xb4b8be), Colour::hex(0x5d636b)};

// Two sectors, and the street between two lots that the bridge carries on.
struct Link {
    size_t from, to;
    bool across;
    int64_t line;
};
constexpr Link LINKS[] = {{0, 1, true, 2}, {2, 3, true, 1}, {0, 2, false, 1}, {1, 3, false, 2}};

Colour colour_of(size_t sector) { return SectorPlan::colour(ColonyLogic::SECTORS.at(int64_t(sector))); }

// Broken off unevenly all round.
template <class Chance> std::vector<Vec2> ragged(const Rect& rect, float reach, Chance chance) {
    const Vec2 corners[] = {rect.position(), {rect.right(), rect.y}, rect.end(), {rect.x, rect.bottom()}};
    const Vec2 outward[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    std::vector<Vec2> outline;
    for (int edge = 0; edge < 4; ++edge) {
        const Vec2 a = corners[edge], b = corners[(edge + 1) % 4];
        const int count = std::max(3, int(a.distance(b) / std::max(7.0f, 1.4f * reach)));
        for (int i = 0; i < count; ++i) {
            const float k = (0.35f + 0.65f * chance(i, edge)) * (i == 0 ? 0.7f : 1);
            const Vec2 corner = i == 0 ? outward[(edge + 3) % 4] * (0.5f * reach) : Vec2();
            outline.push_back(a.lerp(b, float(i) / float(count)) + outward[edge] * (reach * k) + corner);
        }
    }
    return outline;
}

std::vector<Vec2> moved(std::vector<Vec2> points, Vec2 by) {
    for (Vec2& point : points) point += by;
    return points;
}

}


void SectorGround::show_colony(const Record& colony, const Record& taken, const SectorPlan& plan, std::vector<Standing> buildings) {
    colony_ = colony;
    taken_ = taken;
    plan_ = plan;
    buildings_ = std::move(buildings);
    seed_ = hash_text(colony.text("key"));
    ground_ = GroundMaterials::body_texture(colony.text("body_id"), colony.text("key"), "ore");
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
    for (auto [at, cell] : colony_.record("cells")) {
        const Cell place = ColonyLogic::parse_cell(at);
        count += ColonyLogic::sector_of_cell(place.x, place.y) == ColonyLogic::SECTORS.at(int64_t(sector)).text();
    }
    return count;
}

// A street is lit where it runs past something; two neighbours light it once.
void SectorGround::find_streets() {
    streets_.assign(4, {});
    for (size_t sector = 0; sector < 4; ++sector) streets_[sector].colour = colour_of(sector);
    for (int64_t y = 0; y < ColonyLogic::GRID; ++y)
        for (int64_t x = 0; x < ColonyLogic::GRID; ++x) {
            const Rect& lot = plan_.lot({x, y});
            std::vector<Vec2>& lit = streets_[size_t(x / HALF + 2 * (y / HALF))].segments;
            if (x % HALF != HALF - 1 && (is_taken({x, y}) || is_taken({x + 1, y}))) lit.insert(lit.end(), {{lot.right(), lot.y}, lot.end()});
            if (y % HALF != HALF - 1 && (is_taken({x, y}) || is_taken({x, y + 1}))) lit.insert(lit.end(), {{lot.x, lot.bottom()}, lot.end()});
        }
}

void SectorGround::find_bridges() {
    bridges_.clear();
    for (const Link& link : LINKS) {
        if (built_in(link.from) == 0 || built_in(link.to) == 0) continue;
        const Rect &a = plan_.decks[link.from], &b = plan_.decks[link.to];
        const float y = plan_.lot({0, int64_t(link.from / 2) * HALF + link.line}).y, x = plan_.lot({int64_t(link.from % 2) * HALF + link.line, 0}).x;
        const Vec2 from = link.across ? Vec2{a.right() - 2, y} : Vec2{x, a.bottom() - 2}, to = link.across ? Vec2{b.x + 2, y} : Vec2{x, b.y + 2};
        bridges_.push_back({from, to, colour_of(link.from), colour_of(link.to)});
    }
}


void SectorGround::draw(Canvas& canvas) {
    if (colony_.empty()) return;

    draw_land(canvas);
    for (size_t sector = 0; sector < 4; ++sector) draw_slab(canvas, sector);
    for (const Bridge& bridge : bridges_) draw_bridge(canvas, bridge);
    for (size_t sector = 0; sector < 4; ++sector) draw_deck(canvas, sector);
    draw_deposits(canvas);

    // Every shadow lies below every building.
    for (const Standing& building : buildings_) {
        if (building.is_site || building.hidden) continue;
        const Rect foot = building.room.grown(-0.08f * std::min(building.room.w, building.room.h));
        canvas.rect(foot.grown(3), {0, 0.01f, 0.025f, 0.12f});
        canvas.rect(foot, {0, 0.01f, 0.025f, 0.28f});
        canvas.picture(building.footprint.shadow);
    }
    for (const Standing& building : buildings_) {
        if (building.is_site) draw_site(canvas, building);
        else if (!building.hidden) canvas.picture(building.footprint.body);
    }
    for (size_t sector = 0; sector < 4; ++sector) draw_title(canvas, sector);
}

void SectorGround::draw_land(Canvas& canvas) {
    canvas.rect(area(), BACKGROUND);
    const Vec2 corners[] = {{}, {width(), 0}, size(), {0, height()}};
    if (ground_) draw_textured(canvas, corners, {0.5f, 0.5f, 0.52f, 0.95f});
    else ColonyGround::draw_landscape(canvas, colony_, size());
    for (int i = 0; i < 14; ++i) {
        const Vec2 at = {chance(i, 1, 0) * width(), chance(i, 2, 0) * height()};
        const float r = (6 + 22 * chance(i, 3, 0)) * std::max(width(), 200.0f) / 700;
        canvas.disc(at + Vec2{0.25f * r, 0.2f * r}, r, {0, 0, 0, 0.18f});
        canvas.disc(at, 0.92f * r, {0.55f, 0.55f, 0.57f, 0.08f});
    }
}

// The ground is one: it goes on from slab to slab.
void SectorGround::draw_textured(Canvas& canvas, Points outline, const Colour& tint) {
    const std::vector<Colour> tints(outline.size(), tint);
    std::vector<Vec2> places;
    for (Vec2 point : outline) places.push_back(point / (ground_.size() * 1.15f));
    canvas.filter(true, true, true);
    canvas.polygon(outline, tints, places, ground_);
    canvas.filter(true);
}

void SectorGround::draw_slab(Canvas& canvas, size_t sector) {
    const float rim = plan_.rim;
    const Rect& deck = plan_.decks[sector];
    const auto outline = ragged(deck, 1.6f * rim, [&](int64_t i, int64_t edge) { return chance(i, edge, 31 * int64_t(sector)); });
    canvas.polygon(moved(outline, {1.7f * rim, 2 * rim}), {0, 0, 0, 0.32f});
    canvas.polygon(moved(outline, {0.4f * rim, 0.9f * rim}), Colour::hex(0x17181b));
    if (ground_) draw_textured(canvas, outline, {0.76f, 0.77f, 0.79f});
    else canvas.polygon(outline, Colour::hex(0x55585d));

    const Vec2 edge[] = {{deck.right() + 0.9f * rim, deck.y - 0.4f * rim}, deck.end() + Vec2{0.9f * rim, 0.9f * rim}, {deck.x - 0.4f * rim, deck.bottom() + 0.9f * rim}};
    canvas.polyline(edge, {0, 0, 0, 0.35f}, 0.5f * rim);
}

void SectorGround::draw_bridge(Canvas& canvas, const Bridge& bridge) {
    const float wide = 1.9f * plan_.road;
    const Vec2 way = bridge.to - bridge.from, side = way.normalized().across() * (wide / 2);
    const std::vector<Vec2> body = {bridge.from + side, bridge.to + side, bridge.to - side, bridge.from - side};
    canvas.polygon(moved(body, {1.4f * plan_.rim, 1.7f * plan_.rim}), {0, 0, 0, 0.45f});
    canvas.polygon(body, Colour::hex(0x3b4047));
    for (float rail : {-0.6f, 0.0f, 0.6f})
        canvas.line(bridge.from + side * rail, bridge.to + side * rail, Colour::hex(rail == 0 ? 0x9aa1aa : 0x777e87), std::max(1.5f, 0.16f * wide));
    const int trusses = std::max(2, int(way.length() / 6));
    for (int i = 0; i <= trusses; ++i) {
        const Vec2 at = bridge.from + way * (float(i) / float(trusses));
        canvas.line(at - side, at + side, {0, 0, 0, 0.35f});
    }
    for (float edge : {-1.0f, 1.0f}) {
        const Vec2 middle = bridge.from + way * 0.5f + side * edge;
        canvas.line(bridge.from + side * edge, middle, bridge.first.with_alpha(0.9f), 1.4f);
        canvas.line(middle, bridge.to + side * edge, bridge.second.with_alpha(0.9f), 1.4f);
    }
}

void SectorGround::draw_deck(Canvas& canvas, size_t sector) {
    const Colour colour = colour_of(sector);
    const Rect& deck = plan_.decks[sector];
    const Cell first = {int64_t(sector % 2) * HALF, int64_t(sector / 2) * HALF};
    const Rect lots = plan_.lot(first).merged(plan_.lot({first.x + HALF - 1, first.y + HALF - 1}));
    canvas.rect(deck, DECK.with_alpha(ground_ ? 0.52f : 1));
    canvas.rect(deck, colour.with_alpha(0.035f));
    for (int64_t i = 0; i <= HALF; ++i) {
        const float x = lots.x + float(i) * plan_.lot_width, y = lots.y + float(i) * plan_.lot_height, road = plan_.road;
        canvas.rect({x - road / 2, lots.y - road / 2, road, lots.h + road}, ROAD);
        canvas.rect({lots.x - road / 2, y - road / 2, lots.w + road, road}, ROAD);
        if (i == 0 || i == HALF) continue;
        canvas.dashed({x, lots.y}, {x, lots.bottom()}, 4, {0.85f, 0.82f, 0.6f, 0.22f});
        canvas.dashed({lots.x, y}, {lots.right(), y}, 4, {0.85f, 0.82f, 0.6f, 0.22f});
    }
    for (int64_t y = 0; y < HALF; ++y)
        for (int64_t x = 0; x < HALF; ++x) draw_lot(canvas, {first.x + x, first.y + y}, sector);

    const Street& street = streets_[sector];
    canvas.segments(street.segments, {0.02f, 0.03f, 0.04f, 0.9f}, std::max(2.5f, 0.42f * plan_.road));
    canvas.segments(street.segments, colour.with_alpha(0.22f), std::max(3.0f, 0.6f * plan_.road));
    canvas.segments(street.segments, colour.lightened(0.3f).with_alpha(0.85f), std::max(1.0f, 0.16f * plan_.road));

    const float glow = 0.55f + 0.45f * clamp(float(built_in(sector)) / 4, 0.0f, 1.0f);
    UiKit::draw_glow_outline(canvas, border(deck), colour, 2.2f, glow);
}

void SectorGround::draw_lot(Canvas& canvas, Cell cell, size_t sector) {
    const Rect pad = plan_.pad(cell);
    if (!is_taken(cell)) {
        const Rect r = pad.grown(-1);
        const Vec2 corners[] = {r.position(), {r.right(), r.y}, r.end(), {r.x, r.bottom()}};
        for (int i = 0; i < 4; ++i) canvas.dashed(corners[i], corners[(i + 1) % 4], 5, colour_of(sector).with_alpha(0.28f));
        return;
    }
    const float k = std::min(pad.w, pad.h);
    canvas.rect(pad, PADS[sector]);
    for (int64_t i = 0; i < 5; ++i) {
        const int64_t salt = 5 * cell.x + 11 * cell.y;
        const float u = 0.08f + 0.84f * chance(i, salt, 4), length = k * (0.06f + 0.05f * chance(i, salt, 5)), deep = 0.045f * k;
        const int side = int(4 * chance(i, salt, 3));
        const bool lies = side % 2 == 0;
        const float x = lies ? pad.x + u * pad.w : side == 1 ? pad.right() - deep - 2 : pad.x + 2;
        const float y = !lies ? pad.y + u * pad.h : side == 0 ? pad.y + 2 : pad.bottom() - deep - 2;
        canvas.rect({x, y, lies ? length : deep, lies ? deep : length}, CRATES[(i + salt) % 5]);
    }
}

// Under what digs them up, and faintly on the free lots of the works.
void SectorGround::draw_deposits(Canvas& canvas) {
    const List resources = ColonyLogic::deposit_resources(colony_.text("key"));
    int64_t free = 0;
    for (int64_t y = 0; y < ColonyLogic::GRID; ++y)
        for (int64_t x = 0; x < ColonyLogic::GRID; ++x) {
            const Rect pad = plan_.pad({x, y});
            const Record entry = taken_.record(ColonyLogic::cell_key(x, y));
            if (!entry.empty()) {
                const Texture ore = GroundMaterials::overlay_texture(GroundMaterials::module_deposit(entry.text("module")));
                if (ore) canvas.texture(ore, pad.grown(0.06f * pad.w), {1, 1, 1, 0.95f});
            } else if (ColonyLogic::sector_of_cell(x, y) == "industrial" && !resources.empty()) {
                const Texture ore = GroundMaterials::overlay_texture(resources.at((free++ + x + y) % int64_t(resources.size())));
                if (ore) canvas.texture(ore, pad.grown(-0.06f * pad.w), {1, 1, 1, 0.38f});
            }
        }
}

// A faint plan of what will stand here behind a scaffold.
void SectorGround::draw_site(Canvas& canvas, const Standing& site) {
    const Rect& r = site.room;
    canvas.rect(r, Colour::hex(0x0a1020));
    canvas.picture(site.footprint.body, {}, {1, 1, 1, 0.22f});
    const float step = std::max(6.0f, std::min(r.w, r.h) / 7);
    for (float o = 0; o < r.w + r.h; o += step) {
        const Vec2 a = o < r.w ? Vec2{r.x + o, r.y} : Vec2{r.right(), r.y + o - r.w};
        const Vec2 b = o < r.h ? Vec2{r.x, r.y + o} : Vec2{r.x + o - r.h, r.bottom()};
        canvas.line(a, b, {0.35f, 0.6f, 1, 0.16f});
    }
    for (float k : {0.0f, 1 / 3.0f, 2 / 3.0f, 1.0f}) {
        canvas.line({r.x + k * r.w, r.y}, {r.x + k * r.w, r.bottom()}, {0.55f, 0.75f, 1, 0.22f});
        canvas.line({r.x, r.y + k * r.h}, {r.right(), r.y + k * r.h}, {0.55f, 0.75f, 1, 0.22f});
    }
}

void SectorGround::draw_title(Canvas& canvas, size_t sector) {
    const Text title = capitals(tr("colony.sector." + ColonyLogic::SECTORS.at(int64_t(sector)).text()));
    const Rect& deck = plan_.decks[sector];
    const Colour colour = colour_of(sector);
    const float size = std::floor(clamp(0.13f * plan_.lot_width, 9.0f, 13.0f)), high = size + 7;
    const float wide = std::min(UiKit::FONT_BOLD.width(title, size) + 18, deck.w - 8);
    const Rect plate = {deck.center().x - wide / 2, (SectorPlan::is_upper(sector) ? deck.y + 1 : deck.bottom() - 1) - high / 2, wide, high};
    const auto outline = UiKit::bevel(plate, 5, UiKit::CUT_DIAG);
    canvas.polygon(outline, {0.02f, 0.03f, 0.05f, 0.92f});
    canvas.polyline(outline, colour.with_alpha(0.9f), 1.2f, true);
    canvas.text(UiKit::FONT_BOLD, {plate.x, plate.center().y + 0.36f * size}, title.view(), size, colour.mix(palette::WHITE, 0.35f), Align::Center, wide);
}
