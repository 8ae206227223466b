#include "screens/system/map/NexusSite.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Sim.h"
#include "screens/mega/ThroneArt.h"
#include "screens/mega/ThroneOrbit.h"

using namespace palette;

namespace {

constexpr Colour TETHER = Colour::hex(0x52e3ff), GOLD = Colour::hex(0xffd36b), DAYLIGHT = Colour::hex(0xfff1c4);
constexpr Colour AIR = {0.16f, 0.5f, 0.95f};           // of its outer light, while nobody holds the core
// Between two pictures of the Throne, at rest one a beat; between two looks at who holds what.
constexpr double PERIOD = 0.07, WEAK_PERIOD = 0.25, LOOK_AGAIN = 0.25;
constexpr Vec2 PICTURE = {304, 304}, PHONE_PICTURE = {200, 200};
constexpr float CLOSE = 130;                           // radius from which its picture is twice as fine
constexpr float ANYWHERE = 200, BESIDE_STAR = 0.8f, LEAST_BESIDE = 120;

// A thread that grows brighter along its way, with one running light.
void draw_thread(Canvas& canvas, Vec2 from, Vec2 to, const Colour& colour, float spark) {
    const Vec2 ends[] = {from, to};
    const Colour light[] = {DAYLIGHT.with_alpha(0.10f), colour.with_alpha(0.42f)};
    canvas.polyline(ends, light, 1.1f);

    const Vec2 head = from.lerp(to, spark), tail[] = {head, from.lerp(to, std::max(spark - 0.22f, 0.0f))};
    const Colour fading[] = {colour.lightened(0.5f).with_alpha(0.9f), colour.with_alpha(0)};
    const float widths[] = {2.4f, 0.6f};
    canvas.tapered(tail, fading, widths);
    canvas.disc(head, 5, colour.with_alpha(0.4f), colour.with_alpha(0));
    canvas.disc(head, 1.4f, WHITE);
}

}

NexusSite& NexusSite::attach(SystemMap& map) {
    auto& site = map.add<NexusSite>(map);
    site.next_to(map.star_layer());
    return site;
}

void NexusSite::build() {
    glow_ = ThroneArt::light();
    light_ = &add<ColourRect>().material(glow_).hide();
    front_ = &add<Drawing>([this](Canvas& canvas, Vec2) { draw_before(canvas); }).cover();
}


// Where it stands

// An old structure stands beside the star of its system, where the orbits leave more room.
void NexusSite::place() {
    const bool beside = site_.shared;
    const float inner = map().bodies().empty() ? ANYWHERE : scene().orbit_radius(0);
    radius_ = beside ? std::max(inner, LEAST_BESIDE) : inner;
    const Vec2 aside = map().height() > map().width() ? Vec2{0, 1} : Vec2{1, 0};
    center_ = scene().camera.world_to_screen(beside ? aside * (BESIDE_STAR * radius_ / scene().camera.zoom()) : Vec2());
}

float NexusSite::sun() const { return float(NexusLogic::sun_frac()) * radius_; }

MapSpot NexusSite::lamp(int64_t number) const {
    const float size = (UiKit::is_phone() ? 6 : 6.5f) * clamp(radius_ / 150, 0.85f, 1.5f);
    return number >= 0 && size_t(number) < lamps_.size() ? MapSpot{lamps_[size_t(number)].at, size} : MapSpot();
}


// Each frame

void NexusSite::step(double dt) {
    MapOverlay::step(dt);
    if (!visible_in_tree()) return;
    looked_ += dt;
    turned_ += dt;
    if (looked_ >= LOOK_AGAIN || system_ != scene().system) look();
    if (site_.empty() || !map().beats()) return;
    place();
    if (!throne_here_) return;

    place_lamps();
    place_rooms();
    turn_throne();
    const Vec2 reach = Vec2{1, 1} * (ThroneArt::GLOW * sun());
    light_->rect({center_ - reach, reach * 2});
    front_->redraw();
}

// Who holds what.
void NexusSite::look() {
    looked_ = 0;
    system_ = scene().system;
    site_ = NexusLogic::known_at(system_);
    const Text id = site_.id, core = NexusLogic::node_id(id, "core", 0);
    throne_here_ = site_.nexus();
    light_->visible(throne_here_);
    front_->visible(throne_here_);
    map().star_layer().visible(!throne_here_ || site_.shared);
    if (!throne_here_) return;

    core_held_ = NexusLogic::is_player(core);
    control_ = NexusLogic::control_held();
    accent_ = NexusLogic::owner(core) == NexusLogic::DORMANT ? AIR : NexusLogic::owner_color(NexusLogic::owner(core));
    glow_->set("tint", core_held_ ? GOLD : accent_);
    lamps_.resize(size_t(NexusLogic::micro_count()));
    for (size_t i = 0; i < lamps_.size(); ++i) {
        lamps_[i].held = NexusLogic::is_player(NexusLogic::node_id(id, "micro", int64_t(i)));
        lamps_[i].colour = NexusLogic::micro_color(int64_t(i));
        lamps_[i].orbit = float(NexusLogic::micro_frac(int64_t(i)));
    }
    rooms_.resize(size_t(NexusLogic::planet_count_nexus()));
    for (size_t i = 0; i < rooms_.size(); ++i) {
        const Text owner = NexusLogic::owner(NexusLogic::node_id(id, "bastion", int64_t(i)));
        rooms_[i].second = owner == NexusLogic::DORMANT ? TETHER : NexusLogic::owner_color(owner);
    }
}

void NexusSite::place_lamps() {
    for (size_t i = 0; i < lamps_.size(); ++i) {
        Lamp& lamp = lamps_[i];
        lamp.angle = float(NexusLogic::micro_angle(int64_t(i), double(clock())));
        const Vec3 at = ThroneOrbit::point(int64_t(i), lamp.angle, lamp.orbit);
        lamp.at = center_ + ThroneOrbit::project(at) * radius_;
        lamp.depth = at.z;
    }
}

// Those out of sight have no place.
void NexusSite::place_rooms() {
    const bool beside = site_.shared;
    seen_rooms_ = 0;
    for (size_t i = 0; i < rooms_.size(); ++i) {
        const Vec2 alone = center_ + Vec2::from_angle(float(TAU) * (float(i) / 3 - 0.25f), 0.55f * radius_);
        const MapSpot world = beside ? MapSpot{alone, 0} : map().body_screen(int64_t(i));
        rooms_[i].first = world.at;
        seen_rooms_ += world.shown();
    }
}

// Its picture is painted anew a dozen times a second, and only while motion is wanted.
void NexusSite::turn_throne() {
    const float finer = sun() > CLOSE ? 2 : 1;         // players look at it from nearby
    if (throne_ && finer == fineness_ && (turned_ < (UiKit::is_weak() ? WEAK_PERIOD : PERIOD) || UiKit::reduce_motion())) return;
    turned_ = 0;
    fineness_ = finer;
    if (!throne_) {
        view_ = &add<View3d>().rendering(View3d::Render::OnRequest).hide();
        throne_.emplace(*view_, ThroneModel::Sight::Shell);
    }
    view_->picture_size((UiKit::is_phone() ? PHONE_PICTURE : PICTURE) * finer);
    throne_->pose(double(clock()));
    glow_->set("phase", clock());
    view_->render();
}


// What is drawn

bool NexusSite::paint(Canvas& canvas) {
    if (!throne_here_) return !site_.empty();

    const float reach = radius_;
    canvas.disc(center_, 1.15f * reach, accent_.with_alpha(0.11f), accent_.with_alpha(0));
    canvas.circle(center_, reach, TETHER.with_alpha(0.26f), 1.4f);
    canvas.circle(center_, reach + 3, TETHER.with_alpha(0.10f));
    for (float width : {7.0f, 1.6f})
        if (control_) canvas.circle(center_, 1.12f * reach, GOLD.with_alpha(width > 2 ? 0.12f : 0.7f), width);
    draw_rooms(canvas);
    draw_orbits(canvas, false);
    draw_lamps(canvas, false);
    return true;
}

void NexusSite::draw_before(Canvas& canvas) const {
    const Vec2 half = Vec2{1, 1} * (0.5f * ThroneModel::SHELL_SIGHT * sun());
    if (view_ && view_->picture()) canvas.texture(view_->picture(), {center_ - half, half * 2});
    if (core_held_) {
        canvas.circle(center_, 1.35f * sun(), GOLD.with_alpha(0.22f), 6);
        canvas.circle(center_, 1.35f * sun(), GOLD.with_alpha(0.9f), 1.8f);
    }
    draw_orbits(canvas, true);
    draw_lamps(canvas, true);
}

// Half of each orbit; the thread is brightest where its lamp has just been.
void NexusSite::draw_orbits(Canvas& canvas, bool before) const {
    constexpr int STEPS = 48;
    for (size_t i = 0; i < lamps_.size(); ++i) {
        const Lamp& lamp = lamps_[i];
        // There its lamp crosses the picture.
        const float from = (ThroneOrbit::TILTS[i % ThroneOrbit::COUNT] > 0) == before ? float(PI) : 0;
        Vec2 points[STEPS + 1];
        Colour colours[STEPS + 1];
        for (int step = 0; step <= STEPS; ++step) {
            const float angle = from + float(PI) * float(step) / STEPS, since = float(posmod(double(lamp.angle - angle), TAU) / TAU);
            points[step] = center_ + ThroneOrbit::project(ThroneOrbit::point(int64_t(i), angle, lamp.orbit)) * radius_;
            colours[step] = lamp.colour.with_alpha((lamp.held ? 0.10f : 0.24f + 0.6f * std::exp(-7 * since)) * (before ? 1 : 0.7f));
        }
        canvas.polyline(points, colours, before ? 1.5f : 1.1f);
    }
}

void NexusSite::draw_lamps(Canvas& canvas, bool before) const {
    for (size_t i = 0; i < lamps_.size(); ++i) {
        const Lamp& lamp = lamps_[i];
        if ((lamp.depth >= 0) != before) continue;
        const float size = this->lamp(int64_t(i)).radius * (1 + 0.25f * lamp.depth), lit = lamp.held ? 0.46f : 1, start = 0.3f * float(i);
        const Vec2 way = (lamp.at - center_).normalized(), rim = center_ + way * sun();
        if (!lamp.held && (lamp.at - center_).length() > sun())
            draw_thread(canvas, rim, lamp.at - way * size, lamp.colour, std::fmod(0.5f * clock() + 0.17f * float(i), 1.0f));

        canvas.disc(lamp.at, (lamp.held ? 1.6f : 3.6f) * size, lamp.colour.with_alpha(0.42f * lit), lamp.colour.with_alpha(0));
        if (lamp.held) {                               // an empty lantern with a last ember
            canvas.disc(lamp.at, size, Colour::hex(0x0d131c));
            canvas.disc(lamp.at, 0.55f * size, lamp.colour.with_alpha(0.55f), lamp.colour.with_alpha(0));
            canvas.circle(lamp.at, size, lamp.colour.mix_rgb(MUTED, 0.5f).with_alpha(0.7f), 1.1f);
        } else {
            canvas.disc(lamp.at, 0.95f * size, WHITE, lamp.colour);
            canvas.disc(lamp.at, 0.48f * size, WHITE);
        }
        canvas.arc(lamp.at, 1.25f * size, start - 0.8f, start + 2.15f, lamp.colour.lightened(0.3f).with_alpha(0.9f * lit), 1.3f);
    }
}

// The rooms watch over each other, and the Throne lights the way to each.
void NexusSite::draw_rooms(Canvas& canvas) const {
    if (rooms_.size() != 3 || seen_rooms_ != 3) return;
    for (size_t i = 0; i < 3; ++i) {
        const auto& [from, colour] = rooms_[i];
        const Vec2 to = rooms_[(i + 1) % 3].first, out = (from - center_).normalized();
        UiKit::draw_glow_line(canvas, from, to, colour.with_alpha(0.26f), 1.2f, 0.55f);
        for (int light = 0; light < 2; ++light) {
            const float at = std::fmod(0.28f * clock() + 0.5f * float(light), 1.0f);
            canvas.line(from.lerp(to, std::max(at - 0.06f, 0.0f)), from.lerp(to, at), WHITE.with_alpha(0.35f), 1.4f);
            canvas.disc(from.lerp(to, at), 1.7f, WHITE.with_alpha(0.9f));
        }
        const Vec2 spoke[] = {center_ + out * (1.05f * sun()), center_ + out * (1.7f * sun()), from};
        const Colour light[] = {DAYLIGHT.with_alpha(0), DAYLIGHT.with_alpha(0.34f), TETHER.with_alpha(0.10f)};
        canvas.polyline(spoke, light, 1.6f);
    }
}
