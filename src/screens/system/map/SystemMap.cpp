#include "screens/system/map/SystemMap.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/UiBackground.h"
#include "platform/layout/Containers.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"
#include "screens/fleet/DevourerArt.h"
#include "screens/system/map/DustLight.h"
#include "screens/system/map/MapBelts.h"
#include "screens/system/map/MapFlights.h"
#include "screens/system/map/MapGestures.h"
#include "screens/system/map/MapGround.h"
#include "screens/system/map/MapLife.h"
#include "screens/system/map/MapNames.h"
#include "screens/system/map/MapVessa.h"
#include "screens/system/map/Neighbours.h"
#include "screens/system/map/RoundBtn.h"
#include "screens/system/map/ScanWaves.h"
#include "screens/system/map/StarLight.h"
#include "screens/system/map/WorldDiscs.h"

namespace {

constexpr float BUTTON_STEP = 1.6f, CLOSER = 1.9f, CLOSER_THAN_START = 1.6f;
constexpr double LOOK_PERIOD = 0.5;

// Each system has its own sky, and the one shown is not always where the mothership is.
void look_from(int64_t system) {
    if (auto* sky = stage().first_visible<UiBackground>()) sky->look_from(system);
}

}


struct SystemMap::Parts {
    explicit Parts(SystemMap& map) : map(map) {}

    SystemMap& map;
    MapScene scene;
    MapGround ground;
    MapBelts belts;
    Neighbours neighbours;
    MapNames names;
    MapVessa vessa;
    MapFlights flights;
    MapGestures gestures;
    DoubleTap double_tap;
    int64_t arc_level = 0;

    Handle<DustLight> dust;
    Handle<StarLight> star;
    Handle<WorldDiscs> worlds;
    Handle<Drawing> orbits, arcs, overlay;
    Handle<DevourerArt> devourer;
    Handle<Column> buttons;
    Vec2 inset;                                        // what they keep clear of

    bool scanning = false;
    Text looks;                                        // of the bodies, when they were last looked at
    double looked = 0, time = 0;            // the scene takes over the time at each beat
    bool lively = false, due = true;                   // something moves fast; this frame is drawn anew
    Vec2 last_star;
    float last_zoom = 0;

    void read_bodies();
    void check_looks(double dt);
    void move_camera(double dt);
    void follow_devourer();
    bool moves();
    void paint_orbits(Canvas& canvas);
    void paint_overlay(Canvas& canvas);
    void tap(Vec2 point);
    void place_buttons();
};


// What is shown

// Space does not end at the bars of the window: it goes on behind them.
SystemMap::SystemMap() : parts_(new Parts(*this)) {
    order(UiBackground::ORDER + 1).pointer(Pointer::Stop);
    own_drag(true);
    parts_->scene.camera.first_zoom = [this] { return parts_->scene.first_zoom(); };
    parts_->gestures.tapped = [this](Vec2 point) { parts_->tap(point); };
}

SystemMap::~SystemMap() = default;

void SystemMap::build() {
    auto layer = [this](Drawing::Paint paint) { return &add<Drawing>(std::move(paint)).cover().pointer(Pointer::Ignore); };
    parts_->dust = &add<DustLight>();
    parts_->orbits = layer([this](Canvas& canvas, Vec2) { parts_->paint_orbits(canvas); });
    parts_->star = &add<StarLight>();
    parts_->worlds = &add<WorldDiscs>();
    parts_->arcs = layer([this](Canvas& canvas, Vec2) { draw_star_arc(canvas, parts_->scene, parts_->arc_level); });
    parts_->devourer = &add<DevourerArt>().devouring(true).hide();       // below the names, which its light would bend
    parts_->overlay = layer([this](Canvas& canvas, Vec2) { parts_->paint_overlay(canvas); });
    parts_->buttons = &add<Column>(6);
    ui_inset(parts_->inset);
    add_buttons();
    parts_->worlds->read(parts_->scene);
}

void SystemMap::translated() {
    parts_->neighbours.forget();
    add_buttons();
}

void SystemMap::add_buttons() {
    if (!parts_->buttons) return;

    const float side = UiKit::on_phone(44, 40);
    parts_->buttons->free_children();
    auto add = [&](const Text& text, const char* tip, std::function<void()> act) {
        parts_->buttons->add<RoundBtn>(text).min_size(side, side).tooltip(tr(tip)).accessible(tr(tip))
            .pressed.connect(this, std::move(act));
    };
    add("+", "ui.sysmap.zoom_in", [this] { zoom_step(BUTTON_STEP); });
    add("−", "ui.sysmap.zoom_out", [this] { zoom_step(1 / BUTTON_STEP); });
    add(tr("ui.sysmap.all_short"), "ui.sysmap.all", [this] { show_all(); });
    parts_->place_buttons();
}

void SystemMap::set_system(int64_t index, const Star& star, const Bodies& bodies) {
    parts_->scene.show(index, star, bodies);
    parts_->neighbours.forget();
    parts_->looks = {};
    parts_->read_bodies();
    if (visible_in_tree()) look_from(index);
    redraw_all();
}

void SystemMap::Parts::read_bodies() {
    look_for_life(scene);
    scene.place();
    ground.read(scene);
    belts.read(scene);
    if (worlds) worlds->read(scene);
}

const Bodies& SystemMap::bodies() const { return parts_->scene.records; }

void SystemMap::surface_markers(std::set<int64_t> bodies) { parts_->scene.surfaces = std::move(bodies); }

void SystemMap::set_arc_level(int64_t level) { parts_->arc_level = level; }

void SystemMap::select(int64_t body) { parts_->scene.select(body); }


// Frames

void SystemMap::resized() {
    parts_->scene.size = size();
    parts_->scene.camera.resize(size());
    add_buttons();                                     // larger ones on phones
    parts_->lively = true;                             // the first picture shows everything in its new place
    later_once("place", [this] { step(0); });
}

void SystemMap::shown() {
    if (parts_->scene.shown()) look_from(parts_->scene.system);
}

void SystemMap::hidden() { look_from(-1); }

void SystemMap::step(double dt) {
    if (!visible_in_tree()) return;

    Parts& parts = *parts_;
    parts.scene.full_quality = !UiKit::is_weak() && !DebugArgs::has("--system-lowq");
    parts.due = parts.lively || stage().beats();
    parts.scene.resting = !stage().awake();
    if (!UiKit::reduce_motion() && !parts.scene.resting) parts.time += dt;
    const MapSpot wheel = wheel_hook ? wheel_hook() : MapSpot();
    if (parts.due) parts.scene.pass(parts.time - parts.scene.time, !wheel.shown());
    parts.scene.window = {-window_rect(false).position(), stage().size()};
    parts.check_looks(dt);
    parts.move_camera(dt);
    parts.follow_devourer();
    parts.scene.controls = parts.buttons->rect();
    parts.scene.place();
    parts.vessa.follow(parts.scene, dt);
    parts.scene.vessa = parts.vessa.room();

    parts.lively = parts.moves();
    parts.due |= parts.lively || wheel != parts.scene.wheel;
    if (!parts.due) return;
    parts.star->follow(parts.scene);
    parts.dust->follow(parts.scene);
    parts.worlds->follow(parts.scene);
    if (marks_hook) parts.scene.marks = marks_hook();
    parts.scene.wheel = wheel;
    redraw();
    parts.orbits->redraw();
    parts.arcs->redraw();
    parts.overlay->redraw();
}

// A world that a comet renews looks another way within half a second.
void SystemMap::Parts::check_looks(double dt) {
    looked += dt;
    if (looked < LOOK_PERIOD || !scene.shown()) return;

    looked = 0;
    look_for_life(scene);
    scanning = Sim::started() && !SystemLogic::active_scan(scene.system).empty();
    std::string now;
    for (Record body : scene.records) {
        now += PlanetRenewLogic::visual_id(body).view();
        now += PlanetRenewLogic::renew_of(body).is_hot() ? "!" : "|";
    }
    bool changed = !looks.empty() && looks != now;
    looks = now;
    if (!changed) return;
    scene.read_bodies();
    read_bodies();
}

void SystemMap::Parts::move_camera(double dt) {
    const int64_t followed = scene.camera.following();
    scene.camera.step(dt, scene.has(followed) ? scene.camera.to_world(scene.spot(followed)) : Vec2());
}

// It lies beside the body that it eats, and pulls it in at the very end.
void SystemMap::Parts::follow_devourer() {
    constexpr double LAST_BITE = 1.5;                  // seconds
    scene.pull = {};
    const DevourerLogic::Meal meal = Sim::started() && scene.shown() ? DevourerLogic::active_devour(scene.system) : DevourerLogic::Meal();
    const int64_t index = meal.body;
    devourer->visible(scene.has(index));
    if (!scene.has(index)) return;

    const MapBody& body = scene.bodies[size_t(index)];
    const float width = clamp(UiKit::px(78) + 6 * float(meal.tier), 64.0f, 150.0f);
    const Vec2 aside = Vec2{1, -0.35f}.normalized(), size = {width, 0.62f * width};
    const Vec2 spot = body.at + aside * (std::max(body.radius, 6.0f) + 0.55f * width);
    devourer->tier(meal.tier).heading(-aside).rect({spot - size / 2, size});

    const double left = Clock::task_remaining(meal.task);
    if (left <= LAST_BITE) scene.pull = {index, float(clamp(1 - left / LAST_BITE, 0.0, 1.0)), spot - aside * (0.12f * width)};
}

bool SystemMap::Parts::moves() {
    const bool moved = scene.camera.star() != last_star || scene.camera.zoom() != last_zoom;
    last_star = scene.camera.star();
    last_zoom = scene.camera.zoom();
    return moved || scene.camera.gliding() || gestures.busy() || vessa.moving() || scene.pull.body >= 0;
}

void SystemMap::draw(Canvas& canvas) { parts_->ground.draw_stars(canvas, parts_->scene); }

void SystemMap::Parts::paint_orbits(Canvas& canvas) {
    if (!scene.shown()) return;

    ground.draw_habitable_zone(canvas, scene);
    neighbours.draw(canvas, scene);
    ground.draw_orbits(canvas, scene);
    belts.draw(canvas, scene);
    ground.draw_halos(canvas, scene);
    vessa.draw_below(canvas, scene);
}

void SystemMap::Parts::paint_overlay(Canvas& canvas) {
    if (!scene.shown()) return;

    if (scanning && !UiKit::reduce_motion()) draw_scan_waves(canvas, scene, vessa.shown() ? vessa.spot().at : scene.camera.star());
    draw_unveiled(canvas, scene);
    draw_life(canvas, scene, vessa.spot());
    names.draw_moons(canvas, scene);
    draw_barycentre(canvas, scene);
    names.draw_bodies(canvas, scene);
    vessa.draw_above(canvas, scene);
    flights.draw(canvas, scene, vessa.spot());
}


// Taps

bool SystemMap::input(const Event& event) { return parts_->gestures.hear(event, parts_->scene.camera); }

void SystemMap::Parts::tap(Vec2 point) {
    if (map.tap_hook && map.tap_hook(point)) return double_tap.forget();
    if (int64_t host = names.badge_at(point); host >= 0) {
        map.body_selected(host);
        map.focus_planet(host);
        return;
    }
    int64_t hit = map.body_at(point);
    if (hit < 0 || scene.bodies[size_t(hit)].belt) {   // a name may be read on a belt
        const int64_t named = names.name_at(point);
        if (named >= 0) hit = named;
    }
    const bool globe = hit >= 0 && !scene.bodies[size_t(hit)].belt, twice = double_tap.completed_by(point);
    if (!twice || globe) map.body_selected(hit);
    if (twice && globe) map.focus_body(hit);
    if (twice && !globe) map.view_to(scene.camera.to_world(point), CLOSER * scene.camera.zoom());
}

int64_t SystemMap::body_at(Vec2 point) const { return parts_->scene.body_at(point); }


// The camera

void SystemMap::set_view_area(const Rect& area) {
    parts_->scene.camera.set_view_area(area);
    parts_->place_buttons();
}

void SystemMap::ui_inset(Vec2 inset) {
    parts_->inset = inset;
    parts_->place_buttons();
}

void SystemMap::set_panels(std::vector<Rect> panels) { parts_->scene.panels = std::move(panels); }

// Between header and card there may be no room for them.
void SystemMap::Parts::place_buttons() {
    constexpr float MARGIN = 12;
    if (!buttons) return;
    buttons->pin({1, 1}, Vec2{-MARGIN, -MARGIN} - inset);
    buttons->visible(map.height() - inset.y - 2 * MARGIN - scene.camera.view_area().y >= buttons->least_height(buttons->least_width()));
}

void SystemMap::zoom_at(Vec2 point, float factor) { parts_->scene.camera.zoom_at(point, factor); }

void SystemMap::view_to(Vec2 world, float zoom, int64_t follow) { parts_->scene.camera.glide_to(world, zoom, follow); }

void SystemMap::zoom_step(float factor) {
    const MapCamera& camera = parts_->scene.camera;
    view_to(camera.to_world(camera.center()), factor * camera.goal_zoom());
}

void SystemMap::show_all(bool at_once) {
    if (at_once) parts_->scene.camera.show_all();
    else view_to({}, parts_->scene.camera.fit_zoom());
}

void SystemMap::follow_at(int64_t body, Vec2 point) {
    MapCamera& camera = parts_->scene.camera;
    if (!parts_->scene.has(body)) return;
    view_to(camera.to_world(camera.center()), camera.goal_zoom(), body);
    camera.keep_at(point);
}

void SystemMap::focus_body(int64_t body) {
    const MapCamera& camera = parts_->scene.camera;
    if (!parts_->scene.has(body)) return;
    view_to(camera.to_world(parts_->scene.spot(body)), std::max(CLOSER * camera.zoom(), CLOSER_THAN_START * camera.start_zoom()), body);
}

// A view that is nearly right stays.
void SystemMap::focus_planet(int64_t host) {
    const MapScene& scene = parts_->scene;
    MapCamera& camera = parts_->scene.camera;
    if (!scene.has(host) || !camera.ready()) return;

    const float best = scene.zoom_for_moons(host), goal = camera.goal_zoom();
    const float zoom = goal > 0.6f * best && goal < 1.6f * best ? goal : best;
    if (camera.following() == host) return camera.change_goal(zoom);
    view_to(camera.to_world(scene.spot(host)), zoom, host);
    if (DebugArgs::has("--sysmap-focus-now")) parts_->move_camera(1000);
}

void SystemMap::auto_focus() {
    const int64_t host = parts_->scene.focus_host();
    if (host >= 0 && parts_->scene.living_moons(host) >= 2) focus_planet(host);
}


// Where things stand

MapSpot SystemMap::body_screen(int64_t index) const {
    if (!parts_->scene.has(index)) return {};
    const MapBody& body = parts_->scene.bodies[size_t(index)];
    if (body.devoured()) return {};
    return {body.at, body.belt ? 10 : body.radius};
}

MapSpot SystemMap::body_at_rest(int64_t index) const {
    const MapSpot now = body_screen(index);
    const MapCamera& camera = parts_->scene.camera;
    if (!now.shown() || !camera.keeps(index)) return now;
    return {camera.kept_at(), now.radius * camera.body_scale(camera.goal_zoom()) / camera.body_scale()};
}

MapSpot SystemMap::star_screen() const {
    const MapScene& scene = parts_->scene;
    if (!scene.shown() || scene.star_radius <= 0) return {};
    const std::vector<MapScene::Sun> suns = scene.stellar_components();
    return {suns.empty() ? scene.camera.star() : suns[0].at, scene.star_radius};
}

MapSpot SystemMap::vessa_screen() const { return parts_->vessa.spot(); }

MapSpot SystemMap::deployed_marker() const { return parts_->vessa.sister_spot(); }

const VessaFleetLogic::Vessa& SystemMap::sister() const { return parts_->vessa.sister(); }

const MapHits<int64_t>& SystemMap::scouts_drawn() const { return parts_->flights.scouts(); }

const MapHits<Text>& SystemMap::expeditions_drawn() const { return parts_->flights.expeditions(); }

const MapScene& SystemMap::scene() const { return parts_->scene; }

bool SystemMap::beats() const { return parts_->due; }

Node& SystemMap::star_layer() { return *parts_->star; }

Node& SystemMap::arc_layer() { return *parts_->arcs; }
