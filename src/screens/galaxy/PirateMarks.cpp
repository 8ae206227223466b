#include "screens/galaxy/PirateMarks.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Type.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "screens/pirates/PirateShapes.h"

using namespace palette;

namespace {

constexpr double REFRESH_SECONDS = 0.5;
constexpr float DASH = 9, LAIR = 15;
constexpr Vec2 NOWHERE = {-1000, -1000}, AT_REST = {1, 0};

void draw_marching(Canvas& canvas, Vec2 from, Vec2 to, const Colour& colour, float width, float time) {
    float length = from.distance(to);
    if (length < 6) return;

    Vec2 along = (to - from) / length;
    for (float start = -std::fmod(14 * time, 2 * DASH); start < length; start += 2 * DASH) {
        float a = std::max(start, 0.0f), b = std::min(start + DASH, length);
        if (b > a) canvas.line(from + along * a, from + along * b, colour, width);
    }
}

void draw_time_left(Canvas& canvas, const Chart& chart, Vec2 at, double seconds, const Colour& colour) {
    Text text = Clock::format_duration(seconds);
    float size = chart.phone ? chart.label_size : 12, width = UiKit::FONT_REGULAR.width(text, size);
    Vec2 from = {clamp(at.x - width / 2, 4.0f, std::max(4.0f, chart.view.size.x - width - 4)), at.y};
    canvas.text_outline(UiKit::FONT_REGULAR, from, text, size, 4, GRAPHITE);
    canvas.text(UiKit::FONT_REGULAR, from, text, size, colour);
}

Colour colour_of(const PirateLogic::Roaming& group) {
    return group.raiding ? RED : group.band == PirateLogic::Band::Hunters ? ORANGE_DIM : ORANGE;
}

}

PirateMarks::PirateMarks(GalaxyMap& map) : map_(&map) { cover().pointer(Pointer::Ignore); }

void PirateMarks::build() {
    times_ = &map_->names().add<Drawing>([this](Canvas& canvas, Vec2) { draw_times(canvas); }).cover();
    map_->drawn.connect(this, [this] {
        redraw();
        times_->redraw();
    });
    every(REFRESH_SECONDS, [this] {
        if (visible_in_tree()) refresh();
    });
    refresh();
}

void PirateMarks::refresh() {
    lairs_.clear();
    raids_.clear();
    groups_.clear();
    if (!Sim::started()) return;

    PirateLogic::advance_replay();
    for (const PirateLogic::Lair& lair : PirateLogic::lairs())
        if (PirateLogic::known(lair.system)) lairs_.push_back(PirateLogic::lair_info(lair.id));
    std::map<int64_t, float> rings;
    for (const PirateLogic::Siege& lair : lairs_) rings[lair.system] = LAIR + 10;
    raids_ = PirateLogic::inbound();
    std::set<int64_t> raided;
    for (const PirateLogic::Raid& raid : raids_) raided.insert(raid.system);
    map_->keep_clear(std::move(rings), std::move(raided));
    for (const PirateLogic::Roaming& group : PirateLogic::groups_view())
        if (group.raiding || PirateLogic::known(group.from) || PirateLogic::known(group.to)) groups_.push_back(group);
}

Vec2 PirateMarks::place(int64_t system) const {
    return map_->chart().has(system) && map_->chart().on_view(system) ? map_->place_of(system) : NOWHERE;
}

Vec2 PirateMarks::place_of_group(const PirateLogic::Roaming& group) const {
    return place(group.from).lerp(place(group.to), float(group.way));
}

const PirateMarks::Mark* PirateMarks::nearest(Vec2 point, float within) const {
    const Mark* found = nullptr;
    for (const Mark& mark : marks_) {
        float away = mark.at.distance(point);
        if (away >= within) continue;
        within = away;
        found = &mark;
    }
    return found;
}

const PirateMarks::Mark* PirateMarks::find(const Text& group) const {
    for (const Mark& mark : marks_)
        if (mark.group == group) return &mark;
    return nullptr;
}


void PirateMarks::draw(Canvas& canvas) {
    marks_.clear();
    for (const auto& raid : raids_) draw_raid(canvas, raid);
    for (const auto& lair : lairs_) draw_lair(canvas, lair);
    for (const auto& group : groups_) draw_group(canvas, group);
}

void PirateMarks::draw_raid(Canvas& canvas, const PirateLogic::Raid& raid) const {
    const Chart& chart = map_->chart();
    float scale = chart.view.swell(0.85f, 2), pulse = 0.5f + 0.5f * std::sin(5 * chart.time);
    bool alarmed = raid.alarmed;
    Vec2 to = place(raid.system), from = place(raid.from);
    for (const PirateLogic::Roaming& group : groups_)
        if (group.id == raid.group) from = place_of_group(group);
    if (to == NOWHERE || from == NOWHERE) return;

    draw_marching(canvas, from, to, alarmed ? RED.with_alpha(0.45f + 0.4f * pulse) : ORANGE.with_alpha(0.5f), 1.6f, chart.time);
    if (!chart.near_screen(to, 30)) return;
    canvas.circle(to, (16 + 5 * pulse) * scale, RED.with_alpha(alarmed ? 0.8f : 0.4f), 1.6f);
}

void PirateMarks::draw_times(Canvas& canvas) const {
    const Chart& chart = map_->chart();
    for (const PirateLogic::Raid& raid : raids_)
        if (chart.near_screen(place(raid.system), 30))
            draw_time_left(canvas, chart, chart.countdown(raid.system), raid.left, raid.alarmed ? RED : ORANGE);
}

void PirateMarks::draw_lair(Canvas& canvas, const PirateLogic::Siege& lair) const {
    const Chart& chart = map_->chart();
    const Vec2 at = place(lair.system);
    if (chart.near_screen(at, 30)) PirateShapes::draw_lair(canvas, at, LAIR * chart.view.swell(0.85f, 2), 0.6f * chart.time, lair);
}

void PirateMarks::draw_group(Canvas& canvas, const PirateLogic::Roaming& group) {
    const Chart& chart = map_->chart();
    Vec2 from = place(group.from), to = place(group.to);
    if (from == NOWHERE || to == NOWHERE) return;

    const Colour colour = colour_of(group);
    const bool flying = group.flying();
    Vec2 at = flying ? place_of_group(group) : to + Vec2{11, 11} * chart.view.swell(0.85f, 2);
    if (!chart.near_screen(flying ? at : to, 30)) return;

    marks_.push_back({group.id, group.to, at});
    if (!flying) return PirateShapes::draw_group(canvas, at, AT_REST, group.faction, colour.mix(MUTED, 0.35f), false);
    if (!group.raiding) draw_marching(canvas, at, to, colour.with_alpha(0.35f), 1, chart.time);
    PirateShapes::draw_group(canvas, at, from.distance(to) > 0.5f ? (to - from).normalized() : AT_REST, group.faction, colour,
                             group.raiding);
}
