#include "screens/system/marks/NexusView.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "rules/core/Sim.h"
#include "screens/system/map/MapLabels.h"

using namespace palette;

namespace {

constexpr Colour CAGE = Colour::hex(0x9fe8ff), TETHER = Colour::hex(0x52e3ff), GOLD = Colour::hex(0xffd36b);
constexpr float TURN = float(TAU), TOP = -float(PI) / 2;
constexpr float TAP_REACH = 24, STAGE = 40;

// What nobody holds shines like its bonds.
Colour colour_of(const NexusLogic::Node& node) {
    const Text owner = NexusLogic::owner(node.id);
    if (node.stage_id == "micro" && owner != NexusLogic::PLAYER) return NexusLogic::micro_color(node.idx);
    return owner == NexusLogic::DORMANT ? TETHER.mix_rgb(MUTED, 0.35f) : NexusLogic::owner_color(owner);
}

// Lights that run from one end to the other.
void draw_bond(Canvas& canvas, Vec2 from, Vec2 to, const Colour& colour, float time, float speed) {
    constexpr int LIGHTS = 3;
    UiKit::draw_glow_line(canvas, from, to, colour.with_alpha(0.5f), 1.6f, 0.7f);
    for (int i = 0; i < LIGHTS; ++i) {
        const float at = std::fmod(speed * time + float(i) / LIGHTS, 1.0f);
        canvas.line(from.lerp(to, std::max(at - 0.06f, 0.0f)), from.lerp(to, at), WHITE.with_alpha(0.4f), 1.4f);
        canvas.disc(from.lerp(to, at), 1.8f, WHITE.with_alpha(0.9f));
    }
}

}


float NexusView::banner(int64_t system) {
    const Text site = NexusLogic::known_at(system).id;
    return site.empty() || NexusLogic::progress(site).empty() ? 0 : map_text_size() + UiKit::touchable(STAGE) + 22;
}

float NexusView::marker() const { return UiKit::is_phone() ? 11 : 12; }


MapSpot NexusView::beside(int64_t body) const {
    const MapSpot spot = map().body_screen(body);
    if (!spot.shown()) return {};
    const Vec2 out = spot.at - center();
    return {spot.at + (out.length() < 1 ? Vec2{0, -1} : out.normalized()) * (spot.radius + marker() + 6), marker()};
}

MapSpot NexusView::between(const NexusLogic::Node& node) const {
    const MapSpot a = map().body_screen(node.from), b = map().body_screen(node.to);
    return a.shown() && b.shown() ? MapSpot{(a.at + b.at) / 2, 1.05f * marker()} : MapSpot();
}

MapSpot NexusView::place_of(const NexusLogic::Node& node) const {
    const Text& stage = node.stage_id;
    const int64_t index = node.idx;
    const bool alone = site().shared;
    const float star = alone ? below_->sun() : scene().star_radius;
    if (stage == "micro") return {below_->lamp(index).at, 0.95f * marker()};
    if (stage == "bastion" && alone)
        return {center() + Vec2::from_angle(TOP + TURN * float(index) / 3, 0.55f * below_->radius()), marker()};
    if (stage == "bastion") return beside(index);
    if (stage == "outer") return beside(node.planet);
    if (stage == "link") return between(node);
    if (stage == "citadel") {
        return {center() + Vec2::from_angle(0.12f * clock() - 0.9f, 1.55f * std::max(star, 18.0f) + marker() + 8), 1.25f * marker()};
    }
    return stage == "core" ? MapSpot{center(), std::max(star, 20.0f)} : MapSpot();
}

MapSpot NexusView::node_screen(const Text& node) const {
    const NexusLogic::Node& def = NexusLogic::node_def(node);
    if (def.empty() || def.site != site().id) return {};
    const MapSpot place = place_of(def);
    return place.shown() ? MapSpot{place.at, std::max(place.radius + 10, TAP_REACH)} : MapSpot();
}

Text NexusView::node_at(Vec2 point) const {
    Text found;
    float nearest = 1e9f;
    for (const NexusLogic::Node& node : NexusLogic::site_nodes(site().id)) {
        const MapSpot spot = node_screen(node.id);
        if (!spot.has(point) || spot.at.distance(point) >= nearest) continue;
        nearest = spot.at.distance(point);
        found = node.id;
    }
    return found;
}


bool NexusView::paint(Canvas& canvas) {
    marks_.clear();
    if (site().empty()) return false;

    const Text id = site().id;
    if (!site().nexus()) draw_fortress(canvas, id);
    for (const NexusLogic::Node& node : NexusLogic::site_nodes(id)) draw_node(canvas, node);
    draw_progress(canvas);
    return true;
}

// Worlds on chains.
void NexusView::draw_fortress(Canvas& canvas, const Text& id) const {
    for (const NexusLogic::Node& node : NexusLogic::site_nodes(id)) {
        const Colour colour = colour_of(node);
        if (node.planet >= 0) {
            const MapSpot world = map().body_screen(node.planet);
            if (!world.shown()) continue;
            canvas.line(center(), world.at, colour.with_alpha(0.14f));
            canvas.circle(world.at, 1.45f * std::max(world.radius, 4.0f), colour.with_alpha(0.5f));
        }
        if (node.tether < 0) continue;
        const MapSpot a = map().body_screen(node.from), b = map().body_screen(node.to);
        if (a.shown() && b.shown()) draw_bond(canvas, a.at, b.at, colour, clock(), 0.22f + 0.03f * float(node.tether));
    }
    if (!NexusLogic::site_complete(id)) return;
    canvas.circle(center(), 0.9f * scene().orbits.world_radius * scene().camera.zoom(), GOLD.with_alpha(0.5f), 1.6f);
}


void NexusView::draw_node(Canvas& canvas, const NexusLogic::Node& node) {
    const MapSpot place = place_of(node);
    if (!place.shown()) return;

    const Text &id = node.id, &stage = node.stage_id;
    const Colour colour = colour_of(node);
    const bool open = NexusLogic::stage_open(node.site, node.stage), ours = NexusLogic::is_player(id);
    const bool attacked = !NexusLogic::assault_task_of(id).empty(), core = stage == "core";
    const float opacity = open ? 0.9f : 0.4f, pulse = 0.5f + 0.5f * std::sin(clock() * (attacked ? 7 : 1.8f)), radius = place.radius;
    if (stage == "bastion" || stage == "outer" || stage == "link") marks_.push_back(Rect(place.at, {}).grown(radius));
    if (core) {
        for (int i = 0; i < 4; ++i) {
            const Vec2 out = Vec2::from_angle(0.3f * clock() + TURN * float(i) / 4);
            canvas.line(place.at + out * (radius + 5), place.at + out * (radius + 12), colour.with_alpha(opacity), 1.6f);
        }
    } else {
        draw_sign(canvas, place, stage, colour, opacity, ours);
        for (int i = 0; open && !ours && i < 3; ++i) {
            const float from = 0.8f * clock() + TURN * float(i) / 3;
            canvas.arc(place.at, radius + 3.5f, from, from + 0.5f, colour.with_alpha(opacity), 1.4f);
        }
    }
    if (attacked) canvas.circle(place.at, radius + 3 + 7 * pulse, ORANGE.with_alpha(0.55f + 0.4f * pulse), 2);
    if (id == selected_) canvas.circle(place.at, radius + 8, CYAN, 1.8f);
}

void NexusView::draw_sign(Canvas& canvas, const MapSpot& place, const Text& stage, const Colour& colour, float opacity, bool ours) const {
    const Vec2 at = place.at;
    const float radius = place.radius;
    Vec2 corners[6];
    for (int i = 0; i < 6; ++i) corners[i] = at + Vec2::from_angle(TURN * (float(i) + 0.5f) / 6, radius);
    const bool lamp = stage == "micro";                // shines through its own marker
    if (!lamp) canvas.polygon(corners, {0, 0, 0, 0.5f});
    if (ours) canvas.polygon(corners, colour.with_alpha(0.28f));
    canvas.polyline(corners, colour.mix_rgb(WHITE, 0.2f).with_alpha(lamp ? 0.6f * opacity : opacity), lamp ? 1.0f : 1.5f, true);
    if (lamp) return;

    const Colour ink = colour.lightened(0.4f).with_alpha(opacity);
    if (stage == "citadel" || stage == "link") {
        canvas.circle(at, 0.55f * radius, ink, 1.3f);
        canvas.disc(at, 0.18f * radius, WHITE.with_alpha(opacity));
    } else {
        for (Vec2 arm : {Vec2{0.4f, 0}, Vec2{0, 0.4f}}) canvas.line(at - arm * radius, at + arm * radius, ink, 1.6f);
    }
}


// A title and a pill for each stage, across the map above its free part.
void NexusView::draw_progress(Canvas& canvas) const {
    const Text& id = site().id;
    const std::vector<NexusLogic::Stage> stages = NexusLogic::progress(id);
    if (stages.empty()) return;

    const float size = map_text_size(), gap = 5, high = UiKit::touchable(STAGE);
    const Rect view = scene().camera.view_area(), row = {view.x + 10, view.y - high - 8, view.w - 20, high};
    Text title = NexusLogic::site_name(id);
    if (site().shared) title = title + " · " + tr("nexus.legacy_structure");
    const Vec2 baseline = {row.x, row.y - 7};
    canvas.text_outline(UiKit::FONT_BOLD, baseline, title, size + 1, 4, {0, 0, 0, 0.8f}, Align::Center, row.w);
    canvas.text(UiKit::FONT_BOLD, baseline, title, size + 1, NexusLogic::site_complete(id) ? GOLD : CAGE, Align::Center, row.w);

    const float wide = (row.w - gap * float(stages.size() - 1)) / float(stages.size());
    for (size_t i = 0; i < stages.size(); ++i) draw_stage(canvas, stages[i], {row.x + float(i) * (wide + gap), row.y, wide, row.h}, size);
}

void NexusView::draw_stage(Canvas& canvas, const NexusLogic::Stage& stage, const Rect& pill, float font_size) const {
    const auto& [id, held, total, open, done] = stage;
    const Colour edge = done ? GOLD : open ? CAGE : MUTED;
    StyleBox box{.fill = {0, 0, 0, 0.5f}, .border = edge.with_alpha(open || done ? 0.85f : 0.4f)};
    canvas.box(box.all_borders(1).all_radii(8), pill);

    const float u = pill.h / STAGE, baseline = pill.y + 6 * u + font_size;
    canvas.text(UiKit::FONT_REGULAR, {pill.x + 9 * u, baseline}, tr("nexus.stage." + id), font_size, WHITE.with_alpha(open ? 0.92f : 0.5f));
    canvas.text(UiKit::FONT_MONO, {pill.x, baseline}, fmt("%d/%d", held, total), font_size, done ? GOLD : WHITE, Align::End,
                pill.w - 9 * u);
    const Colour ours = NexusLogic::owner_color(NexusLogic::PLAYER);
    for (int64_t i = 0; i < total; ++i) {
        const Vec2 dot = {pill.x + (12 + 10 * float(i)) * u, pill.bottom() - 10 * u};
        if (i < held) canvas.disc(dot, 3 * u, ours);
        else canvas.circle(dot, 2.6f * u, WHITE.with_alpha(open ? 0.5f : 0.25f));
    }
}
