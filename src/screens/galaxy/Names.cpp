#include "screens/galaxy/Names.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Type.h"
#include "screens/galaxy/Backdrop.h"
#include "screens/galaxy/Markers.h"

#include <map>

using namespace palette;

namespace {

constexpr float OUTLINE = 4, DIAMOND_ROOM = 9, TIME_ROOM = 30;
constexpr float MOST_COVERED = 0.02f;                  // what would lie further under others waits for a closer look
constexpr float MISLEADING = 40;                       // a name that stands nearer to a neighbour, for each unit
constexpr int CAN_WAIT = 2;                            // all but the chosen sun and our own
constexpr float NEAR = 1.6f;                           // times the view of the whole galaxy, which has room for the first names alone
constexpr size_t FIRST = 18;

const Font& FONT = UiKit::FONT_REGULAR;

struct Name {
    int64_t sun;
    Vec2 at, baseline;
    float radius, ring, reach, width, gap;             // ring: of its marker, 0 without one; reach: of all that is drawn around it
    int rank;                                          // the most important ones choose first
    bool written;
};

struct Obstacle {
    int64_t sun;
    Vec2 at;
    float radius;
    bool known;                                        // or seen by everybody: a black hole, a ring
    float weight;                                      // how much a name should keep off it
};

struct Table {
    const Chart& chart;
    std::vector<Name> names;
    std::vector<Obstacle> obstacles, near;             // near: those that the name at hand could meet
    std::vector<Rect> taken;
    std::map<int64_t, Vec2> labels;                    // of markers, where there is room

    explicit Table(const Chart& chart) : chart(chart) {
        gather();
        place_all();
    }
    Rect box_of(const Name& name, Vec2 baseline) const;

private:
    void gather();
    void place_all();
    void add_sun(int64_t index, Vec2 at);
    void add_way();
    void place_label(int64_t index);
    void place(Name& name);
    void wait(Name& name) const;
    void look_around(const Name& name, const Rect& places);
    float cost(const Name& name, const Rect& box) const;
    float covered(const Rect& box) const;              // by names that chose before
    bool misleads(int64_t sun, const Rect& box) const; // it would seem to name another one
    bool cut(const Rect& box) const;                   // by an edge of the map; its suns go on behind the bars
};

bool is_named(const Chart& chart, int64_t index) {
    const Sun& sun = chart.suns[size_t(index)];
    if (index == chart.selected || index == chart.current || index == chart.gate || chart.view.closeness() > 3) return true;
    return sun.known && (!chart.phone || (sun.visited && chart.view.closeness() > NEAR));
}

int rank_of(const Chart& chart, int64_t index) {
    const Sun& sun = chart.suns[size_t(index)];
    if (index == chart.selected) return 0;
    if (index == chart.current) return 1;
    return sun.colonies > 0 || index == chart.gate ? 2 : sun.visited ? 3 : sun.known ? 4 : 5;
}

float gap_of(const Chart& chart, int64_t index) {
    float gap = index == chart.selected ? 34 : index == chart.current ? 18 : 13;
    return gap + (chart.suns[size_t(index)].landmark ? DIAMOND_ROOM : 0);
}

float mark_around(const Chart& chart, int64_t index) {
    if (index == chart.selected) return 25;
    return index == chart.current ? 13 : chart.suns[size_t(index)].known ? 7 : 0;
}

Colour colour_of(const Chart& chart, int64_t index) {
    if (index == chart.selected) return CYAN;
    if (index == chart.current) return WHITE;
    return chart.suns[size_t(index)].known ? WHITE.with_alpha(0.88f) : MUTED.with_alpha(0.9f);
}

float overlap(const Rect& a, const Rect& b) {
    const Rect shared = a.clipped(b);
    return shared.w * shared.h;
}

float distance(const Rect& box, Vec2 to) {
    return Vec2{std::max({box.x - to.x, 0.0f, to.x - box.right()}), std::max({box.y - to.y, 0.0f, to.y - box.bottom()})}.length();
}

void write(Canvas& canvas, Vec2 baseline, const Text& text, float size, const Colour& colour, float shade = 0.85f) {
    canvas.text_outline(FONT, baseline, text, size, OUTLINE, GRAPHITE.with_alpha(shade));
    canvas.text(FONT, baseline, text, size, colour);
}

// Beside its star, on the side of the name: at the far end of it, it would look like another star.
Vec2 diamond_place(const Name& name) {
    const bool left = name.baseline.x + name.width < name.at.x;
    return name.at + Vec2{left ? 7 - name.gap : name.gap - 7, 0};
}

bool shows_label(const Chart& chart, int64_t index) { return index == chart.selected || !chart.phone; }

// Centred below the marker, inside the map.
Vec2 label_place(const Chart& chart, const Marker& marker, Vec2 at, float radius, float width) {
    float x = clamp(at.x - width / 2, 4.0f, std::max(4.0f, chart.view.size.x - width - 4));
    return {x, at.y + Markers::radius(chart, marker, radius) + chart.label_size + 4};
}

Rect label_room(const Chart& chart, const Marker& marker, Vec2 baseline) {
    return {baseline.x, baseline.y - chart.label_size, FONT.width(Markers::label(marker), chart.label_size), 1.2f * chart.label_size};
}

// Why the chosen sun can't be reached: below its name, inside the map.
bool has_hint(const Chart& chart, const Name& name) {
    return name.sun == chart.selected && chart.suns[size_t(name.sun)].closed && !chart.closed_hint.empty();
}

Rect hint_room(const Chart& chart, Vec2 baseline) {
    const float size = chart.label_size - 1, width = FONT.width(chart.closed_hint, size);
    const float x = std::max(std::min(baseline.x, chart.view.size.x - 6 - width), 4.0f);
    return {x, baseline.y + chart.label_size + 3 - size, width, 1.2f * size};
}

void Table::gather() {
    for (int64_t sun : chart.raided)
        if (chart.has(sun) && chart.on_view(sun))
            taken.push_back(Rect(chart.countdown(sun), {}).grown(TIME_ROOM, chart.label_size, TIME_ROOM, 4));
    for (const SectorSign& sign : sector_signs(chart)) taken.push_back(sign.room());
    for (int64_t i = chart.range.from; i < chart.range.to; ++i) {
        Vec2 at = chart.place(i);
        if (chart.near_map(at, 40)) add_sun(i, at);
    }
    add_way();
}

void Table::add_sun(int64_t index, Vec2 at) {
    const Sun& sun = chart.suns[size_t(index)];
    auto drawn = chart.rings.find(index);
    float radius = chart.sun_radius(index), ring = drawn == chart.rings.end() ? 0 : drawn->second * chart.view.swell(0.85f, 2);
    auto marker = chart.markers.find(index);
    if (marker != chart.markers.end()) ring = std::max(ring, Markers::reach(chart, marker->second, radius));
    const bool hole = sun.glyph.kind == SunGlyph::Hole;
    float weight = hole || index == chart.selected || index == chart.current ? 8 : sun.known ? 2.5f : 0.6f;
    const float reach = std::max(ring, radius + mark_around(chart, index));
    obstacles.push_back({index, at, reach, sun.known || ring > 0 || hole, weight});
    bool written = is_named(chart, index);
    if (!written && !sun.landmark) return;

    float width = FONT.width(sun.name, chart.label_size), gap = std::max(radius + gap_of(chart, index), ring > 0 ? ring + 5 : 0);
    Vec2 baseline = at + Vec2{gap, 0.35f * chart.label_size};
    if (written && baseline.x + width > chart.view.size.x - 6) baseline.x = at.x - gap - width;
    names.push_back({index, at, baseline, radius, ring, reach, width, gap, rank_of(chart, index), written});
}

void Table::add_way() {
    Chart::Way way = chart.way();
    if (way.to < 0) return;

    Vec2 from = chart.place(way.from), to = chart.place(way.to);
    int steps = std::min(int(from.distance(to) / 10), 200);
    for (int i = 2; i < steps - 1; ++i) {
        Vec2 at = from.lerp(to, float(i) / float(steps));
        if (chart.near_map(at, 0)) obstacles.push_back({-1, at, 5, false, 0.6f});
    }
}

// The name of a structure stands right below it or waits for a closer look.
void Table::place_label(int64_t index) {
    const auto marker = chart.markers.find(index);
    if (marker == chart.markers.end() || labels.count(index) || !chart.on_view(index) || !shows_label(chart, index)) return;

    const Vec2 at = chart.place(index);
    const float width = FONT.width(Markers::label(marker->second), chart.label_size);
    const Vec2 label = label_place(chart, marker->second, at, chart.sun_radius(index), width);
    const Rect room = label_room(chart, marker->second, label);
    if (!chart.near_map(at, 40) || (index != chart.selected && (cut(room) || covered(room) > 0 || misleads(index, room)))) return;
    labels[index] = label;
    taken.push_back(room);
}

void Table::place_all() {
    place_label(chart.selected);
    for (const auto& [index, marker] : chart.markers) place_label(index);
    std::stable_sort(names.begin(), names.end(), [](const Name& a, const Name& b) { return a.rank < b.rank; });
    const size_t most = chart.view.closeness() > NEAR ? names.size() : FIRST;
    for (size_t i = 0; i < names.size(); ++i) {
        if (!names[i].written) continue;
        if (i < most) place(names[i]);
        else wait(names[i]);
    }
}

// Until the player comes closer. Its diamond stays.
void Table::wait(Name& name) const {
    name.written = false;
    name.baseline = name.at + Vec2{name.gap, 0.35f * chart.label_size};
}

Rect Table::box_of(const Name& name, Vec2 baseline) const {
    return {baseline.x - 3, baseline.y - 0.85f * chart.label_size, name.width + 6, 1.15f * chart.label_size};
}

float Table::covered(const Rect& box) const {
    float sum = 0;
    for (const Rect& other : taken) sum += overlap(box, other);
    return sum;
}

bool Table::misleads(int64_t sun, const Rect& box) const {
    float own = 0, others = std::numeric_limits<float>::infinity();
    for (const Obstacle& star : obstacles) {
        if (star.sun < 0 || (star.sun != sun && !star.known)) continue;
        const float away = distance(box, star.at) - star.radius;
        if (star.sun == sun) own = away;
        else others = std::min(others, away);
    }
    return others < own;
}

bool Table::cut(const Rect& box) const {
    return box.x < 3 || box.right() > chart.view.size.x - 3 || box.y < 0 || box.bottom() > chart.view.size.y;
}

float Table::cost(const Name& name, const Rect& box) const {
    float cost = cut(box) ? 1e5f : 0;
    cost += 12 * covered(box);
    float own = distance(box, name.at) - name.reach;
    for (const Obstacle& other : near) {
        cost += other.weight * overlap(box, Rect(other.at, {}).grown(other.radius));
        const float nearer = own + other.radius - distance(box, other.at);
        if (other.known && nearer > 0) cost += MISLEADING * other.weight * nearer;
    }
    return cost;
}

void Table::look_around(const Name& name, const Rect& places) {
    const float reach = (places.end() - places.position()).length();   // further off than any place is from its sun
    near.clear();
    for (const Obstacle& other : obstacles)
        if (other.sun != name.sun && distance(places, other.at) < std::max(reach, 1.5f * other.radius)) near.push_back(other);
}

// The usual place is tried first, so that a map with room looks as if names never moved.
void Table::place(Name& name) {
    float size = chart.label_size, aside = 0.7f * size;
    float over = std::max(name.ring + 3, name.radius + 10 + (name.sun == chart.selected ? 22.0f : name.sun == chart.current ? 9.0f : 0.0f));
    float right = name.at.x + name.gap, left = name.at.x - name.gap - name.width, middle = name.at.x - name.width / 2;
    float y = name.baseline.y;
    const Vec2 places[] = {name.baseline, {left, y}, {middle, y + over + 0.5f * size}, {middle, y - over - 0.3f * size},
                           {right, y + aside}, {right, y - aside}, {left, y + aside}, {left, y - aside}};
    look_around(name,
                Rect(name.at, {}).grown(name.gap + name.width + 3, over + 2.5f * size, name.gap + name.width + 3, over + 2.5f * size));

    float least = std::numeric_limits<float>::infinity(), detour = 0;
    for (Vec2 place : places) {
        float cost = detour + this->cost(name, box_of(name, place));
        if (has_hint(chart, name)) cost += 12 * covered(hint_room(chart, place));
        detour += 6;
        if (cost >= least) continue;
        least = cost;
        name.baseline = place;
    }
    Rect box = box_of(name, name.baseline);
    const bool waits = name.rank >= CAN_WAIT && (cut(box) || covered(box) > MOST_COVERED * box.w * box.h || misleads(name.sun, box));
    if (waits) return wait(name);
    taken.push_back(box);
    if (has_hint(chart, name)) taken.push_back(hint_room(chart, name.baseline));
}

}

int64_t name_at(const Chart& chart, Vec2 point) {
    const Table table(chart);
    for (const auto& [index, label] : table.labels)
        if (label_room(chart, chart.markers.at(index), label).has(point)) return index;
    for (const Name& name : table.names)
        if (name.written && table.box_of(name, name.baseline).has(point)) return name.sun;
    return -1;
}

void draw_names(Canvas& canvas, const Chart& chart) {
    const Table table(chart);
    for (const auto& [index, label] : table.labels) {
        const Marker& marker = chart.markers.at(index);
        if (chart.wheel.reaches(label_room(chart, marker, label))) continue;
        write(canvas, label, Markers::label(marker), chart.label_size, Markers::label_colour(marker), 0.9f);
    }
    for (const Name& name : table.names) {
        const Sun& sun = chart.suns[size_t(name.sun)];
        if (name.sun != chart.selected && chart.wheel.reaches(table.box_of(name, name.baseline))) continue;
        if (name.written) write(canvas, name.baseline, sun.name, chart.label_size, colour_of(chart, name.sun));
        if (sun.landmark) SunMarks::landmark(canvas, diamond_place(name), chart.dim(name.sun));
        if (!has_hint(chart, name)) continue;
        const float size = chart.label_size - 1;
        write(canvas, hint_room(chart, name.baseline).position() + Vec2{0, size}, chart.closed_hint, size, MUTED);
    }
}
