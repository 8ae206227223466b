#include "screens/galaxy/GalaxyMap.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/UiBackground.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/WormholeLogic.h"
#include "screens/galaxy/Markers.h"
#include "screens/galaxy/Names.h"
#include "screens/galaxy/Wormholes.h"

namespace {

constexpr float TAP_SLOP = 8, NOTCH = 1.2f, LEAST_FLING = 4, FLING = 60, HIT = 22, HIT_RIM = 14;
constexpr int64_t DOUBLE_TAP_MS = 320, MARKERS_KEPT_MS = 500;
constexpr float DOUBLE_TAP_WITHIN = 28, DOUBLE_TAP_ZOOM = 2;
constexpr double STILL_FRAME = 0.5;                    // seconds
constexpr float LIGHT_PIXELS = 1536, LIGHT_PIXELS_PHONE = 1024;
constexpr Colour DUSK = {0.86f, 0.74f, 1, 1};
constexpr size_t LIGHTS_KEPT = 2;

// Close up one cloud fills the view: it grows calmer and cooler there.
void draw_light(Canvas& canvas, const MapView& view, const Texture& light) {
    float side = GalaxyLight::SPAN * view.zoom, close = view.closeness();
    Vec2 middle = view.to_screen({MapView::SIDE / 2, MapView::SIDE / 2});
    float fade = 1 / (1 + 0.045f * std::pow(std::max(close - 1.5f, 0.0f), 1.8f));
    Colour tint = Colour(1, 1, 1, 1).mix(DUSK, clamp((close - 2) / 6, 0.0f, 1.0f)).with_alpha(fade);
    canvas.texture(light, {middle - Vec2{side, side} / 2, {side, side}}, tint);
}

void draw_specks(Canvas& canvas, const Chart& chart, const std::vector<GalaxyLight::Speck>& specks) {
    Vec2 focus = chart.view.focus();
    for (const auto& speck : specks) {
        Vec2 at = focus + (chart.view.to_screen(speck.at) - focus) * speck.depth;
        if (chart.near_screen(at, 2)) canvas.disc(at, speck.radius, speck.colour);
    }
}

}

// Space does not end at the bars of the window: it goes on behind them.
GalaxyMap::GalaxyMap() {
    order(UiBackground::ORDER + 1).pointer(Pointer::Stop);
    own_drag(true);
}

void GalaxyMap::build() {
    auto layer = [this](void (GalaxyMap::*paint)(Canvas&)) {
        return &add<Drawing>([this, paint](Canvas& canvas, Vec2) { (this->*paint)(canvas); }).cover().pointer(Pointer::Ignore);
    };
    field_ = layer(&GalaxyMap::draw_field);
    ground_ = layer(&GalaxyMap::draw_ground);
    live_ = layer(&GalaxyMap::draw_live);
    names_ = layer(&GalaxyMap::draw_names);
    if (!galaxy_.empty()) bring_light();
}

void GalaxyMap::systems(const SystemEntries& systems) {
    if (systems.same(systems_) && systems.size() == chart_.suns.size()) return;

    if (!systems.same(systems_)) forget_lights();      // another game: the same names, other galaxies
    systems_ = systems;
    chart_.suns.clear();
    for (SystemEntry system : systems) {
        const SunGlyph glyph = SunGlyph::of(system.star_id(), int64_t(chart_.suns.size()));
        const bool landmark = !system.landmark().empty();
        chart_.suns.push_back({.at = GalaxyGen::pos_of(system), .name = system.name(), .glyph = glyph, .landmark = landmark});
    }
    set_range();
}

void GalaxyMap::read_names() {
    for (size_t i = 0; i < chart_.suns.size(); ++i) chart_.suns[i].name = systems_.at(int64_t(i)).name();
    redraw();
}

void GalaxyMap::galaxy(const Text& id) {
    if (id != galaxy_) {
        galaxy_ = id;
        if (in_tree()) bring_light();
    }
    set_range();
}

void GalaxyMap::set_range() {
    GalaxyGen::Range range = GalaxyGen::galaxy_range(galaxy_);
    int64_t count = int64_t(chart_.suns.size());
    chart_.range = {clamp<int64_t>(range.from, 0, count), clamp<int64_t>(range.to, 0, count)};
    backdrop_.survey(chart_);
    look_changed();
}

// The lights of the last galaxies on view are kept, so that looking back and forth costs nothing.
void GalaxyMap::bring_light() {
    auto known = std::find_if(lights_.begin(), lights_.end(), [&](const Lit& lit) { return lit.galaxy == galaxy_; });
    if (known != lights_.end()) {
        std::rotate(lights_.begin(), known, known + 1);
        return field_->redraw();
    }

    bool phone = UiKit::is_handheld();
    float side = phone ? LIGHT_PIXELS_PHONE : LIGHT_PIXELS;
    Lit lit{galaxy_, GalaxyLight::of(galaxy_, phone ? 0 : 2), nullptr};
    auto& picture = add<ShaderPicture>(lit.light.material, Vec2{side, side});
    picture.painted.connect(this, [this] { field_->redraw(); });
    lit.picture = &picture;
    lights_.insert(lights_.begin(), lit);
    if (lights_.size() <= LIGHTS_KEPT) return;

    lights_.back().picture->free();
    lights_.pop_back();
}

void GalaxyMap::forget_lights() {
    for (Lit& lit : lights_) lit.picture->free();
    lights_.clear();
    galaxy_ = Text();
}

void GalaxyMap::refresh_access() {
    chart_.current = GalaxyLogic::current_index();
    for (Sun& sun : chart_.suns) {
        sun.known = sun.visited = sun.closed = false;
        sun.colonies = 0;
    }
    auto mark = [this](const List& indices, bool Sun::*flag) {
        for (const Value& index : indices)
            if (chart_.has(index.whole(-1))) chart_.suns[size_t(index.whole())].*flag = true;
    };
    mark(GalaxyLogic::known(), &Sun::known);
    mark(GalaxyLogic::visited(), &Sun::visited);
    if (chart_.has(chart_.current)) chart_.suns[size_t(chart_.current)].visited = true;
    for (Place at : ColonyLogic::keys())
        if (const int64_t system = at.system; chart_.has(system)) ++chart_.suns[size_t(system)].colonies;
    for (int64_t i = chart_.range.from; i < chart_.range.to; ++i) chart_.suns[size_t(i)].closed = GalaxyLogic::check_route(i) == "nav";
    chart_.gate = GalaxyLogic::nav_level() >= GalaxyLogic::GALAXY_NAV_MIN ? GalaxyGen::gate_index(galaxy_) : -1;
    chart_.reach_ly = GalaxyLogic::jump_limit_ly();
    look_changed();
}

void GalaxyMap::select(int64_t index, const Text& closed_hint) {
    if (index == chart_.selected && closed_hint == chart_.closed_hint) return;

    chart_.selected = index;
    chart_.closed_hint = closed_hint;
    refresh_live();
    if (names_) names_->redraw();
}

void GalaxyMap::keep_clear(std::map<int64_t, float> rings, std::set<int64_t> raided) {
    if (rings == chart_.rings && raided == chart_.raided) return;

    chart_.rings = std::move(rings);
    chart_.raided = std::move(raided);
    if (names_) names_->redraw();
}

void GalaxyMap::make_room(const MapSpot& wheel) {
    if (wheel == chart_.wheel) return;

    chart_.wheel = wheel;
    if (names_) names_->redraw();
}

void GalaxyMap::trip(int64_t from, int64_t to, double progress) {
    bool other_way = from != chart_.from || to != chart_.to;
    chart_.from = from;
    chart_.to = to;
    chart_.progress = progress;
    if (other_way && names_) names_->redraw();
}

void GalaxyMap::covered(float right, float bottom) {
    Vec2 covered = {std::max(right, 0.0f), std::max(bottom, 0.0f)};
    if (covered == chart_.view.covered) return;

    chart_.view.covered = covered;
    chart_.view.fit(UiKit::is_handheld());
    look_changed();
}

void GalaxyMap::bring_to(int64_t index, Vec2 place) {
    if (!chart_.has(index)) return;

    chart_.view.moved = true;
    chart_.view.stop();
    const Vec2 focus = chart_.view.focus(), from = chart_.view.to_map(focus);
    const Vec2 to = chart_.suns[size_t(index)].at + (focus - place) / chart_.view.zoom;
    auto move = [this, from, to](float share) {
        chart_.view.center_on(from.lerp(to, share));
        look_changed();
    };
    travel_.stop();
    if (!visible_in_tree() || UiKit::reduce_motion()) return move(1);
    travel_ = animate().run(0, 1, UiKit::D_SLOW, move).ease(UiKit::OUT);
}

void GalaxyMap::pan(Vec2 by) {
    travel_.stop();
    chart_.view.pan(by);
    look_changed();
}

void GalaxyMap::zoom_at(Vec2 point, float factor) {
    travel_.stop();
    chart_.view.zoom_at(point, factor);
    look_changed();
}

void GalaxyMap::fit_anew() {
    travel_.stop();
    chart_.view.fit_anew(UiKit::is_handheld());
    look_changed();
}

void GalaxyMap::resized() {
    chart_.view.size = size();
    chart_.phone = UiKit::is_handheld();
    chart_.label_size = UiKit::readable(13);
    chart_.view.fit(chart_.phone);
    look_changed();
}

int64_t GalaxyMap::system_at(Vec2 point) const {
    int64_t found = -1;
    float nearest = std::numeric_limits<float>::infinity();
    for (int64_t i = chart_.range.from; i < chart_.range.to; ++i) {
        float away = chart_.place(i).distance(point);
        if (away >= nearest || away >= std::max(HIT, chart_.suns[size_t(i)].glyph.radius + HIT_RIM)) continue;
        nearest = away;
        found = i;
    }
    if (found >= 0 && nearest <= chart_.sun_radius(found)) return found;
    const int64_t named = name_at(chart_, point);      // a name belongs to its sun, whatever lies around it
    return named >= 0 ? named : found;
}

// What lies straight ahead comes before what lies aside.
int64_t GalaxyMap::next_system(int64_t from, Vec2 way) const {
    const Vec2 start = from >= chart_.range.from && from < chart_.range.to ? chart_.place(from) : chart_.view.focus();
    int64_t found = -1;
    float least = std::numeric_limits<float>::infinity();
    for (int64_t i = chart_.range.from; i < chart_.range.to; ++i) {
        const Vec2 by = chart_.place(i) - start;
        const float ahead = by.dot(way), aside = (by - way * ahead).length();
        if (i == from || ahead <= aside || ahead + aside >= least) continue;
        least = ahead + aside;
        found = i;
    }
    return found;
}


// Time and drawing.
void GalaxyMap::step(double dt) {
    if (!visible_in_tree()) return;

    follow_window();
    if (held_) last_move_ *= float(std::exp(-12 * dt));
    if (chart_.view.step(float(dt), held_)) return look_changed();
    since_drawn_ += dt;
    if (stage().beats() && (!UiKit::reduce_motion() || since_drawn_ >= STILL_FRAME)) refresh_live();
}

void GalaxyMap::follow_window() {
    const Rect window = {-window_rect(false).position(), stage().size()};
    if (window == chart_.window) return;

    chart_.window = window;
    look_changed();
}

void GalaxyMap::look_changed() {
    if (!live_) return;

    field_->redraw();
    ground_->redraw();
    names_->redraw();
    refresh_live();
}

void GalaxyMap::refresh_live() {
    if (!live_) return;

    int64_t now = wall::milliseconds();
    if (now - marked_at_ > MARKERS_KEPT_MS) refresh_markers(now);
    chart_.time = UiKit::reduce_motion() ? 0 : float(double(now % 3'600'000) / 1000);
    since_drawn_ = 0;
    live_->redraw();
    drawn();
}

void GalaxyMap::refresh_markers(int64_t now) {
    marked_at_ = now;
    chart_.wormholes.clear();
    if (Sim::started()) {
        for (WormholeLogic::Wormhole hole : WormholeLogic::holes()) chart_.wormholes.push_back({hole.a(), hole.b(), hole.stable()});
    }
    auto known = Markers::known();
    if (known == chart_.markers) return;

    chart_.markers = std::move(known);
    names_->redraw();
}

void GalaxyMap::draw_field(Canvas& canvas) {
    if (!lights_.empty() && lights_.front().picture->is_painted()) {
        draw_light(canvas, chart_.view, lights_.front().picture->texture());
        draw_specks(canvas, chart_, lights_.front().light.specks);
    }
    backdrop_.draw_far_stars(canvas, chart_);
}

void GalaxyMap::draw_ground(Canvas& canvas) { backdrop_.draw_chart(canvas, chart_); }

void GalaxyMap::draw_names(Canvas& canvas) {
    draw_sector_signs(canvas, chart_);
    ::draw_names(canvas, chart_);
}

void GalaxyMap::draw_live(Canvas& canvas) {
    draw_route(canvas, chart_);
    draw_reach(canvas, chart_);
    for (int64_t i = chart_.range.from; i < chart_.range.to; ++i)
        if (chart_.near_screen(chart_.place(i), 40)) draw_sun(canvas, i);
    draw_wormholes(canvas, chart_);
}

void GalaxyMap::draw_sun(Canvas& canvas, int64_t index) {
    const Sun& sun = chart_.suns[size_t(index)];
    Vec2 at = chart_.place(index);
    float radius = chart_.sun_radius(index);
    bool current = index == chart_.current, selected = index == chart_.selected;
    sun.glyph.draw(canvas, at, radius, chart_.time, chart_.dim(index));
    if (auto marker = chart_.markers.find(index); marker != chart_.markers.end()) Markers::draw(canvas, chart_, marker->second, at, radius);
    const bool ringed = chart_.markers.count(index) || chart_.rings.count(index);
    if (sun.known && !current && !selected) SunMarks::known(canvas, at, radius, sun.visited, ringed);
    if (sun.colonies > 0) SunMarks::settled(canvas, at, radius, sun.colonies);
    if (current) SunMarks::current(canvas, at, radius, chart_.time);
    if (selected) SunMarks::selected(canvas, at, current ? radius + 6 : radius, chart_.time);
}


// Mouse, trackpad and fingers. The first finger also comes as the left button; touches are only followed for the pinch.
bool GalaxyMap::input(const Event& event) {
    if (event.touch()) return follow_finger(event);
    if (event.kind == Event::Magnify) {
        zoom_at(event.at, event.factor);
        return true;
    }
    if (event.mouse == Mouse::WheelUp || event.mouse == Mouse::WheelDown) {
        travel_.stop();
        chart_.view.glide_at(event.at, std::pow(NOTCH, event.mouse == Mouse::WheelUp ? event.factor : -event.factor));
        return true;
    }
    if (event.press(Mouse::Left)) return press(event);
    if (event.release(Mouse::Left)) return let_go(event);
    return event.kind == Event::Move && drag(event);
}

bool GalaxyMap::press(const Event& event) {
    held_ = fingers_.size() < 2;
    dragged_ = false;
    if (held_) taps_void_ = false;
    pressed_at_ = event.at;
    last_move_ = {};
    chart_.view.stop_fling();
    travel_.stop();
    return true;
}

bool GalaxyMap::drag(const Event& event) {
    if (taps_void_ || fingers_.size() > 1) return true;

    bool with_left = held_ && event.holds(Mouse::Left);
    if (with_left && event.at.distance(pressed_at_) > TAP_SLOP) dragged_ = true;
    if (with_left && dragged_) last_move_ = last_move_.lerp(event.by, 0.5f);
    if ((with_left && dragged_) || event.holds(Mouse::Middle) || event.holds(Mouse::Right)) pan(event.by);
    return true;
}

bool GalaxyMap::let_go(const Event& event) {
    bool counts = held_ && !taps_void_ && !event.cancelled;
    held_ = false;
    if (!counts) return true;
    if (!dragged_) tap(event.at);
    else if (last_move_.length() > LEAST_FLING) chart_.view.fling(last_move_ * FLING);
    return true;
}

// A second tap soon after the first zooms in, and still selects.
void GalaxyMap::tap(Vec2 point) {
    int64_t now = wall::milliseconds();
    if (now - last_tap_ms_ < DOUBLE_TAP_MS && point.distance(last_tap_) < DOUBLE_TAP_WITHIN) {
        chart_.view.glide_at(point, DOUBLE_TAP_ZOOM);
        last_tap_ms_ = LONG_AGO;
    } else {
        last_tap_ms_ = now;
        last_tap_ = point;
    }
    if (!contact_tap || !contact_tap(point)) system_selected(system_at(point));
}

bool GalaxyMap::follow_finger(const Event& event) {
    auto finger = std::find_if(fingers_.begin(), fingers_.end(), [&](const Finger& f) { return f.id == event.finger; });
    if (event.kind == Event::TouchRelease) {
        if (finger != fingers_.end()) fingers_.erase(finger);
        pinched_ = 0;
        return true;
    }
    if (finger == fingers_.end()) fingers_.push_back({event.finger, event.at});
    else finger->at = event.at;
    if (fingers_.size() != 2) return true;

    if (event.kind == Event::TouchMove) {
        pinch(event.by);
    } else {
        pinched_ = fingers_[0].at.distance(fingers_[1].at);
        taps_void_ = true;
        held_ = false;
    }
    return true;
}

void GalaxyMap::pinch(Vec2 by) {
    float apart = fingers_[0].at.distance(fingers_[1].at);
    if (pinched_ > 1 && apart > 1) {
        zoom_at((fingers_[0].at + fingers_[1].at) / 2, apart / pinched_);
        pan(by / 2);
    }
    pinched_ = apart;
}
