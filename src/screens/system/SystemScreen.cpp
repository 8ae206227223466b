#include "screens/system/SystemScreen.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/text.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonButton.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"
#include "screens/system/SystemSwitches.h"
#include "screens/system/cards/BodyCard.h"
#include "screens/system/cards/StarWorks.h"
#include "screens/system/cards/SystemHeader.h"
#include "screens/system/marks/NexusView.h"
#include "screens/system/wheel/ObjectWheel.h"

namespace {

constexpr float EDGE = 12, TOP = 8, WIDEST_HEADER = 460, FOLDED_HEADER = 300, WIDEST_CARD = 420;
constexpr float ZOOM_BUTTONS = 72, ZOOM_BUTTON = 44, PHONE_CARD = 0.6f;   // share of the height that a card may take
constexpr Vec2 PLATE = {200, 110};                     // what a wheel's text takes beside it or below
constexpr float FULL_RING = 175;                       // across
constexpr int64_t DOUBLE_TAP = 450;                    // its second tap must not close what the first one opened
constexpr double MOON_SECONDS = 5;

const List WISHES = List::of("scan", "body", "orbital", "surface", "devourer", "moon", "works");
const List ORDERS = List::of("orbit", "base", "deep", "bio", "ruins", "policy", "scout");       // of a world's wheel

}

SystemScreen::SystemScreen() : menu_(*this) { name("System"); }

void SystemScreen::build() {
    map_ = &add<SystemMap>().cover();
    map_->body_selected.connect(this, [this](int64_t body) { tap_body(body); });
    add_panels();
    add_wheels();
    listen();
    load();
    SystemSwitches::apply(*this);
}

void SystemScreen::add_panels() {
    header_ = &add<SystemHeader>();
    header_->scan_pressed.connect(this, [this] {
        SystemLogic::start_scan(system_);
        refresh();
    });
    header_->dock_pressed.connect(this, [this](const Text& first) { show_works(first); });
    header_->surface_pressed.connect(this, [this] { go_to_surface(); });
    header_->waves_pressed.connect(this, [this] { objects_->open_machines(); });
    header_->fold_changed.connect(this, [this] { fit(); });
    header_->when(Notice::MinimumChanged).connect(this, [this] { later_once("fit", [this] { fit(); }); });

    card_ = &add<BodyCard>();
    card_->hide();
    card_->look_pressed.connect(this, [this] { look_closer(); });
    card_->moon_chosen.connect(this, [this](int64_t moon) { select(moon); });
    card_->content_changed_size.connect(this, [this] {
        later_once("fit", [this] { fit(); });
        later_once("uncover", [this] { uncover_world(); });
    });
}

void SystemScreen::add_wheels() {
    wheel_ = &add<PlanetRadial>(PlanetRadial::Host{
        .specs = [this] { return menu_.specs(); },
        .anchor = [this] { return map_->body_at_rest(selected_); },
        .info = [this] { return menu_.info(); },
        .safe = [this] { return room_for_wheels(); },
        .follow = [this](Vec2 point) { map_->follow_at(selected_, point); },
        .show_details = true,
    });
    wheel_->closed.connect(this, [this] { refresh_card(); });
    wheel_->details_requested.connect(this, [this] {
        wheel_->close();
        refresh_card();
    });

    objects_ = &add<ObjectWheel>(*map_, [this] { return room_for_wheels(); });
    map_->tap_hook = [this](Vec2 point) { return objects_->tap(point); };
    map_->wheel_hook = [this] { return wheel_->is_open() ? wheel_->covered() : objects_->covered(); };
    objects_->works_chosen.connect(this, [this](const Text& first) {
        objects_->close();
        show_works(first);
    });
    objects_->opened.connect(this, [this] { select(-1); });
    objects_->body_chosen.connect(this, [this](int64_t body) { select(body); });
    objects_->scout_chosen.connect(this, [this](int64_t body) {
        select(body);
        wheel_->focus_on("scout");
    });
    objects_->influence_chosen.connect(this, [this] {
        objects_->close();
        header_->show_influence();
    });
    objects_->station_chosen.connect(this, [this](int64_t body) { show_station(body); });
}

void SystemScreen::listen() {
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { tick(); });
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "all") {
            elsewhere_ = -1;
            load();
        } else if (section == "galaxy") load_if_moved();
        else if (section == "systems" || section == "moons") refresh();
        else if (List::of("surface_campaign", "natives", "colonies", "body").has(section))
            later_once("surfaces", [this] { refresh_surfaces(); });
    });
    every(MOON_SECONDS, [this] { run_moons(); });
}

void SystemScreen::translated() { refresh(); }


// Which system, and who asks for it.
int64_t SystemScreen::wanted_system() const {
    if (elsewhere_ >= 0) return elsewhere_;
    return home_ >= 0 ? home_ : GalaxyLogic::current_index();
}

void SystemScreen::show_system(int64_t system) {
    home_ = system;
    load_if_moved();
}

void SystemScreen::load() {
    if (!Sim::started()) return;

    PlanetRenewLogic::process();
    run_moons();
    system_ = wanted_system();
    StarSystem system = SystemGen::ensure(system_);
    map_->set_system(system_, SystemGen::display_star(system, system_), system.bodies());
    selected_ = -1;
    map_->select(-1);
    wheel_->close(true);
    objects_->close();
    header_->show_system(system_);
    seeks_home_ = ColonyLogic::keys().empty() && !SystemLogic::is_scanned(system_);
    if (!NexusLogic::at_system(system_).empty()) later([this] { map_->show_all(true); });   // all of its nodes count
    refresh();
}

void SystemScreen::load_if_moved() {
    if (wanted_system() != system_) load();
}

void SystemScreen::shown() {
    if (!map_) return;
    load_if_moved();
    later([this] { follow_wish(); });
}

// Whoever only looks at a world from near comes back to the map of its star.
void SystemScreen::hidden() {
    if (Navigator::current()->current_screen() != "body") elsewhere_ = -1;
}

bool SystemScreen::open_card(const Text& kind, const Text& id) {
    if (id.empty()) {                                  // home from another star
        elsewhere_ = -1;
        load_if_moved();
    }
    if (!WISHES.has(kind) && !ORDERS.has(kind)) return false;
    wish_ = {kind, Place::of(id)};
    later([this] { follow_wish(); });
    return true;
}

// Other screens may want the player to look at something here.
void SystemScreen::follow_wish() {
    if (wish_.kind.empty() || !visible_in_tree() || !Sim::started()) return;

    const auto [kind, place] = std::exchange(wish_, {});
    if (place.system >= 0 && place.system != system_) {
        elsewhere_ = place.system;
        load();
    }
    if (kind == "scan") SystemLogic::start_scan(system_);
    else if (kind == "orbital") show_station(place.body);
    else if (place.body >= 0) select(place.body);
    if (kind == "works") show_works({});
    if (kind == "surface" && selected_ == place.body) wheel_->activate("surface_operation");
    if (ORDERS.has(kind)) wheel_->focus_on(kind);
    refresh();
    const bool moon = kind == "moon";
    if (!moon && kind != "devourer") return;
    wheel_->activate("details");
    card_->after_frames(3, [this, moon] { moon ? card_->show_moon_works() : card_->show_devourer(); });
}


// What the game says.
void SystemScreen::refresh() {
    if (system_ < 0 || !Sim::started()) return;
    map_->set_arc_level(StarLogic::level(system_));
    header_->refresh();
    refresh_surfaces();
    refresh_card();
}

// Worlds with a ground to land on are marked on the map. The header offers the chosen one, or the one that needs help most.
void SystemScreen::refresh_surfaces() {
    if (system_ < 0 || !Sim::started()) return;

    std::set<int64_t> settled;
    for (int64_t i = 0; i < int64_t(map_->bodies().size()); ++i)
        if (!Worlds::visible_planet({system_, i}).empty()) settled.insert(i);
    surface_target_ = settled.count(selected_) ? selected_ : settled.empty() ? -1 : Worlds::available_planet(system_);
    header_->show_surface(Worlds::visible_planet({system_, surface_target_}));
    map_->surface_markers(std::move(settled));
}

void SystemScreen::go_to_surface() {
    if (Worlds::visible_planet({system_, surface_target_}).empty()) return;
    select(surface_target_);
    wheel_->activate("surface_operation");
}

void SystemScreen::tick() {
    follow_wish();
    header_->refresh();
    card_->refresh();
    spare_header();
    point_out_next_step();
    point_out_first_home();
}

// The first scan ends with the world that it was for: small as it is on the map, nobody has to look for it.
void SystemScreen::point_out_first_home() {
    if (wheel_->focus_id() == "orbit" && menu_.first_step() == "base") wheel_->focus_on("base");     // the Vessa has come
    if (!seeks_home_ || !SystemLogic::is_scanned(system_)) return;

    seeks_home_ = false;
    if (selected_ >= 0 || objects_->is_open()) return;
    int64_t index = 0;
    for (Body body : map_->bodies()) {
        if (ColonyLogic::is_habitable(body.id())) return select(index);
        ++index;
    }
}

void SystemScreen::run_moons() {
    if (Sim::started()) MoonLogic::advance_all();
}

void SystemScreen::refresh_card() {
    if (selected_ >= 0 && map_->bodies().at(selected_).devoured()) return select(-1);
    bool seen = selected_ >= 0 && !wheel_->is_open();
    bool anew = seen && !card_->visible();
    if (seen != card_->visible()) header_->only_name(seen && is_phone_layout());
    card_->visible(seen);
    if (seen) card_->show_body({system_, selected_});
    if (anew) UiKit::fade_in(*card_);
    spare_header();
    fit();
    if (anew) after_frames(2, [this] { uncover_world(); });        // the card knows its height by then
    point_out_next_step();
}

// On phones a wheel needs its room, too, once there is nothing left to scan.
void SystemScreen::spare_header() {
    const bool spared = (wheel_->is_open() || objects_->is_open()) && UiKit::is_handheld() && SystemLogic::is_scanned(system_);
    if (std::exchange(header_spared_, spared) != spared && !card_->visible()) header_->only_name(spared);
}

// The card must not hide the world that it tells of, nor may the map carry it there after the card has come.
void SystemScreen::uncover_world() {
    constexpr float AROUND = 30;
    const MapSpot world = map_->body_screen(selected_);
    if (!card_->visible() || !world.shown() || map_->bodies().at(selected_).is_belt()) return;

    const Rect card = card_->rect(), header = header_->rect();
    const Rect free = is_phone_layout() ? Rect(0, header.bottom(), width(), card.y - header.bottom())
                                        : Rect(header.right(), 0, std::max(card.x - header.right(), 1.0f), height());
    const float edge = std::min(world.radius + AROUND, std::min(free.w, free.h) / 2);
    if (map_->scene().camera.gliding()) return map_->follow_at(selected_, free.center());
    const Vec2 seen = {clamp(world.at.x, free.x + edge, free.right() - edge), clamp(world.at.y, free.y + edge, free.bottom() - edge)};
    if (seen.distance(world.at) > 1) map_->follow_at(selected_, seen);
}

void SystemScreen::point_out_next_step() {
    NeonButton* next = header_->scan_on_offer();
    if (!next) next = card_->look_on_offer();
    if (!next && !menu_.first_step().empty() && wheel_->focus_id() == menu_.first_step()) next = wheel_->order_on_offer();
    UiKit::offer_cta(next);
}


// Worlds, their wheel and their card.
void SystemScreen::tap_body(int64_t body) {
    if (body < 0) objects_->close();
    if (body < 0 || body != selected_) return select(body);
    if (!wheel_->is_open()) {
        open_wheel();
        refresh_card();
    } else if (wall::milliseconds() - wheel_opened_ > DOUBLE_TAP) {
        wheel_->close();
    }
}

void SystemScreen::select(int64_t body) {
    const Bodies& bodies = map_->bodies();
    bool there = body >= 0 && body < int64_t(bodies.size()) && !bodies.at(body).devoured();
    selected_ = there ? body : -1;
    header_->show_body(selected_);
    map_->select(selected_);
    if (there) {
        objects_->close();
        objects_->last_body(body);
        MissionLogic::set_flag("planet_selected");
        open_wheel();
    } else {
        wheel_->close();
    }
    map_->auto_focus();
    if (there && map_->scene().camera.gliding()) map_->follow_at(selected_, wheel_->covered().at);     // the wheel stays where it opens
    refresh_card();
    refresh_surfaces();
}

// Its entries lie one ring deeper in the wheel of its world. Where none stands yet, the world is only chosen.
void SystemScreen::show_station(int64_t body) {
    select(body);
    const RadialSpec* station = wheel_->item("orbital");
    if (!station || station->children.empty()) wheel_->focus_on("orbital");                   // it is still to be built
    else if (wheel_->group() != "orbital") wheel_->activate("orbital");
}

void SystemScreen::open_wheel() {
    menu_.target({system_, selected_});
    wheel_opened_ = wall::milliseconds();
    wheel_->open(fmt("%d:%d", system_, selected_));
    if (Text first = menu_.first_step(); !first.empty()) wheel_->focus_on(first);
}

void SystemScreen::show_works(const Text& first) { StarWorks::open(*this, system_, first); }

void SystemScreen::look_closer() {
    if (selected_ >= 0 && SystemLogic::select_body({system_, selected_})) Navigator::go({"body"});
}


// Left and right go from world to world, Enter opens the wheel of the chosen one, plus and minus look closer and farther.
bool SystemScreen::input_last(const Event& event) {
    constexpr float CLOSER = 1.6f;
    if (event.kind != Event::KeyPress || event.control || event.alt || event.command) return false;

    const int step = event.pressed(Keys::Right) - event.pressed(Keys::Left);
    if (step != 0) select(map_->scene().next_body(selected_, step));
    else if (event.accept() && selected_ >= 0 && !wheel_->is_open()) tap_body(selected_);
    else if (event.key == '+' || event.key == '=') map_->zoom_step(CLOSER);
    else if (event.key == '-') map_->zoom_step(1 / CLOSER);
    else if (event.pressed(Keys::Home)) map_->show_all();
    else return false;
    return true;
}


// Where things stand: side by side on wide screens, above each other on upright ones.
void SystemScreen::resized() {
    fit();
    after_frames(2, [this] { uncover_world(); });      // the map has turned, too, by then
}

void SystemScreen::fit() {
    if (!card_ || width() < 2) return;

    bool phone = is_phone_layout(), flat_phone = !phone && height() / UiKit::px(1) < 600;
    float wide = phone ? width() : std::min(WIDEST_HEADER, width() * (flat_phone ? 0.3f : 0.5f));
    if (header_->folded()) wide = std::min(wide, std::max(FOLDED_HEADER, header_->name_width()));
    header_->fit(wide, height() - 2 * TOP, phone);
    const Rect header = {0, TOP, wide, header_->least_height(wide)};
    header_->rect(header);

    float card = phone ? width() : std::min(WIDEST_CARD, width());
    float high = card_->fit(card, (phone ? PHONE_CARD : 1) * height() - 2 * TOP);
    const Rect place = {width() - card, height() - high, card, high};
    card_->rect(place);
    fit_map(header, card_->visible() ? place : Rect());
}

void SystemScreen::fit_map(const Rect& header, const Rect& card) {
    bool phone = is_phone_layout();
    map_->ui_inset(phone ? Vec2{0, card.h} : Vec2{card.w, 0});
    map_->set_panels({header, card});
    const float banner = NexusView::banner(system_);
    float top = phone ? std::min(header.bottom() + TOP, height() * 0.6f) + banner : banner;
    float left = phone ? 0 : std::min(header.right() + EDGE, width() * 0.5f);
    map_->set_view_area({left, top, width() - left, height() - top});
}

// Below the header or beside it, whichever leaves more for ring and plate; over it where neither has room for a full ring.
Rect SystemScreen::room_for_wheels() const {
    const Rect header = header_->rect();
    const float right = width() - TOP - std::max(ZOOM_BUTTONS, UiKit::px(ZOOM_BUTTON) + EDGE);
    const float bottom = height() - TOP, banner = NexusView::banner(system_);
    auto from = [&](float x, float y) { return Rect{x, y, std::max(right - x, 10.0f), std::max(bottom - y, 10.0f)}; };
    const Rect below = from(TOP, header.bottom() + TOP + banner), beside = from(header.right() + TOP, TOP + banner);
    const Vec2 plate = UiKit::touchable(1) * PLATE;
    auto fits = [&](const Rect& room) { return std::max(std::min(room.w, room.h - plate.y), std::min(room.w - plate.x, room.h)); };
    const Rect& larger = fits(beside) > fits(below) ? beside : below;
    return fits(larger) < UiKit::touchable(FULL_RING) ? from(TOP, TOP + banner) : larger;
}
