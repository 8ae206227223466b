#include "screens/galaxy/GalaxyScreen.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/Visible.h"
#include "kit/pictures/UiBackground.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "screens/galaxy/GalaxySky.h"
#include "screens/galaxy/GalaxySwitches.h"
#include "screens/space/SpaceTexts.h"

#include <utility>

using namespace palette;

namespace {

constexpr float GAP = 12, TOOL_HEIGHT = 40, BELOW_TOOLS = 8, WIDEST_CARD = 404, WIDEST_LIST = 380, CARD_SHARE = 0.45f;
constexpr float NARROW = 760;                          // the card spans the bottom of a screen that is less wide
constexpr double WARP_CHANGE = 2.2, WARP_SEEN = 0.004, WARP_JOINS = 3600;

float tool_height() { return UiKit::touchable(TOOL_HEIGHT); }

}

GalaxyScreen::GalaxyScreen() { name("Galaxy"); }

void GalaxyScreen::build() {
    add_map();
    add_toolbar();
    add_wheel();                                       // low phones have no room for it below the toolbar
    add_card();
    listen();
    GalaxySwitches::before_load();
    load(true);
    GalaxySwitches::after_load(*this);
}

void GalaxyScreen::add_map() {
    add<GalaxySky>();
    add<Node>().order(UiBackground::ORDER + 1).backdrop(true);     // what the glass of bars, cards and buttons frosts
    map_ = &add<GalaxyMap>().name("Map");
    const float top = GAP + tool_height() + BELOW_TOOLS;
    map_->anchors({0, 0, 1, 1}, 0, top, 0, 0);
    map_->system_selected.connect(this, [this](int64_t index) { tap_system(index); });
    map_->contact_tap = [this](Vec2 point) { return tap_pirates(point); };
    pirates_ = &map_->add<PirateMarks>(*map_);

    auto warp = Material::of("ftl_warp");
    warp->set("has_backdrop", 1.0f);
    warp_ = &add<ColourRect>().material(warp).cover().pointer(Pointer::Ignore).hide().name("WarpLayer");
    warp_->backdrop(true);

    // The warp bends the map, but names stay readable.
    map_->names().move_to(*this);
    map_->names().clip(true).anchors({0, 0, 1, 1}, 0, top, 0, 0);
}

void GalaxyScreen::add_wheel() {
    wheel_ = &add<GalaxyWheel>(*map_, *pirates_);
    wheel_->travel_chosen.connect(this, [this] { review_route(); });
    wheel_->closed.connect(this, [this] { refresh_card(); });
}

void GalaxyScreen::add_toolbar() {
    auto& bar = add<Row>(GAP);
    bar_ = &bar;
    auto button = [&](const char* icon) {
        return &bar.add<NeonButton>(Text(), NeonButton::Ghost, NEON_BLUE).cut(8).emoji(icon).text_size(UiKit::readable(14))
                    .least_height(tool_height());
    };
    universe_button_ = button("galaxy");
    universe_button_->name("Universe").min_width(150);
    universe_button_->pressed.connect(this, [this] { show_universe(); });
    navigation_ = &bar.add<Chip>().center_y();
    bar.spacer();
    center_button_ = button("ship");
    center_button_->name("Center").min_width(std::max(140.0f, UiKit::px(116)));
    center_button_->pressed.connect(this, [this] { find_ship(); });

    universe_ = &add<UniverseList>().order(1);
    universe_->chosen.connect(this, [this](const Text& galaxy) { show_galaxy(galaxy); });
}

void GalaxyScreen::add_card() {
    card_ = &add<SystemCard>().name("Card").pin({1, 1}).hide();
    card_->travel_pressed.connect(this, [this] {
        if (SpaceTexts::lost_by_leaving().empty()) start_trip();
        else review_route();
    });
    card_->system_requested.connect(this, [this](int64_t system) { focus_system(system); });
    card_->when(Notice::Resized).connect(this, [this] { lay_out_card(); });
}

void GalaxyScreen::listen() {
    Sim::state_changed.connect(this, [this](const Text& section) { state_changed(section); });
    auto refresh_card_once = [this] { later_once("card", [this] { refresh_card(); }); };
    UiKit::on_visible(*this, Sim::state_changed, refresh_card_once);
    UiKit::on_visible(*this, Sim::resources_changed, refresh_card_once);
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { refresh_trip(); });
    Clock::task_finished.connect(this, [this](const Clock::Task& task) { arrive(task); });
}

void GalaxyScreen::resized() {
    card_height_ = 0;
    if (!card_) return;

    const bool narrow = width() < NARROW, flat = UiKit::is_flat_phone();
    const float card = narrow ? width() : std::min(UiKit::on_phone(340, WIDEST_CARD), CARD_SHARE * width());
    card_->fit_width(card);
    tools_width_ = width() - (flat && !narrow ? card + GAP : 0);     // a flat card is as high as the screen
    bar_->rect({0, GAP, tools_width_, tool_height()});
    const float below_tools = GAP + tool_height() + BELOW_TOOLS;
    universe_->position({0, below_tools}).min_width(std::min(width(), UiKit::touchable(WIDEST_LIST)));
    universe_->fit_height(height() - below_tools - GAP);
    lay_out_card();
    refresh_toolbar();
}

// The map centres on what the card leaves free. The highest card counts, so that the map rests while one looks around.
void GalaxyScreen::lay_out_card() {
    if (width() < 2) return;
    const bool narrow = width() < NARROW;
    const float tools = UiKit::is_flat_phone() ? 0 : tool_height() + BELOW_TOOLS;
    card_->fit_height(narrow ? height() / 2 : height() - GAP - tools);
    card_height_ = std::max(card_height_, std::min(card_->height(), height() / 2));
    if (narrow) map_->covered(0, card_height_ + GAP);
    else map_->covered(card_->width() + GAP, 0);
}

void GalaxyScreen::translated() {
    if (map_) map_->read_names();
    refresh_toolbar();
    refresh_card();
}


// What the game says.
void GalaxyScreen::load(bool first) {
    if (!Sim::started()) return;

    map_->systems(GalaxyGen::ensure());
    Text here = GalaxyLogic::current_galaxy();
    const bool left = std::exchange(vessa_in_, here) != here;
    if (galaxy_.empty() || first) galaxy_ = here;
    if (left && galaxy_ != here) return show_galaxy(here);       // also when she leapt
    map_->galaxy(galaxy_);
    map_->refresh_access();
    if (first) selected_ = GalaxyLogic::is_traveling() ? -1 : GalaxyLogic::current_index();
    refresh_toolbar();
    refresh_card();
}

void GalaxyScreen::state_changed(const Text& section) {
    if (section == "all") return load(true);
    if (section == "galaxy") return load(false);
    if (section != "research") return;
    map_->refresh_access();
    refresh_toolbar();
}

void GalaxyScreen::show_galaxy(const Text& id) {
    galaxy_ = id;
    map_->systems(GalaxyGen::ensure());
    map_->galaxy(id);
    map_->refresh_access();
    map_->fit_anew();
    if (GalaxyGen::galaxy_of_index(selected_) != id) selected_ = -1;
    if (GalaxyLogic::current_galaxy() == id) map_->center_on(GalaxyLogic::current_index());
    refresh_toolbar();
    refresh_card();
}

void GalaxyScreen::focus_system(int64_t index) {
    Text galaxy = GalaxyGen::galaxy_of_index(index);
    if (galaxy.empty()) return;
    if (galaxy != galaxy_) show_galaxy(galaxy);
    select(index);
    map_->center_on(index);
}

void GalaxyScreen::find_ship() {
    if (Text galaxy = GalaxyLogic::current_galaxy(); galaxy != galaxy_) show_galaxy(galaxy);
    map_->center_on(GalaxyLogic::current_index());
}

Destination GalaxyScreen::here() const {
    return selected_ < 0 ? Destination{"galaxy", "galaxy", galaxy_} : Destination{"galaxy", "system", text::number(selected_)};
}

bool GalaxyScreen::open_card(const Text& kind, const Text& id) {
    if (kind == "galaxy") {
        if (id != galaxy_) show_galaxy(id);
        select(-1);
        return true;
    }
    int64_t index = -1;
    if (kind != "system" || !text::read_whole(id, index) || GalaxyGen::galaxy_of_index(index).empty()) return false;
    focus_system(index);
    return true;
}

void GalaxyScreen::select(int64_t index) {
    bool other = index != selected_;
    selected_ = index;
    if (other && wheel_->is_open()) wheel_->close(true);
    refresh_card();
}

int64_t GalaxyScreen::system_shown() const { return selected_ >= 0 ? selected_ : GalaxyLogic::active_travel().to; }

void GalaxyScreen::refresh_card() {
    if (!Sim::started()) return;

    int64_t shown = system_shown();
    facts_ = shown >= 0 ? SystemFacts::of(shown) : SystemFacts();
    map_->select(selected_, facts_.refusal == "nav" ? facts_.reason().text : Text());
    wheel_->keep_current(facts_);

    // The wheel and the card take turns.
    int64_t on_card = wheel_->is_open() ? -1 : facts_.index;
    bool anew = on_card >= 0 && on_card != shown_;
    shown_ = on_card;
    card_->visible(on_card >= 0);
    if (on_card < 0) return;

    card_->show_system(facts_);
    refresh_trip();
    if (anew) UiKit::fade_in(*card_, {0, 14}, UiKit::EASE_T);
}

void GalaxyScreen::refresh_toolbar() {
    universe_button_->text(tr("ui.galaxy.universe"));
    center_button_->text(tr("ui.galaxy.center"));
    int64_t level = GalaxyLogic::nav_level();
    const Text whole = fmt(tr("ui.galaxy.nav_level"), level, tr(fmt("ui.galaxy.nav_%d", level)));
    Chip::Content content{
        .value = whole, .icon = "travel", .edge = LINE, .value_colour = MUTED, .size = UiKit::readable(13), .mono = false};
    navigation_->content(content).widest(0).tooltip(whole);

    float room = std::max(60.0f, tools_width_ - universe_button_->least_width() - center_button_->least_width() - 2 * GAP - 8);
    if (navigation_->least_width() > room) navigation_->value(content.value = fmt(tr("ui.galaxy.nav_short"), level));
    if (navigation_->least_width() > room) content.icon = {}, navigation_->content(content);
    navigation_->widest(room);
}


// Arrows go from star to star, Enter opens the wheel of the chosen one, plus and minus look closer and farther.
bool GalaxyScreen::input_last(const Event& event) {
    constexpr float CLOSER = 1.6f;
    if (event.kind != Event::KeyPress || event.control || event.alt || event.command) return false;

    const int x = event.pressed(Keys::Right) - event.pressed(Keys::Left), y = event.pressed(Keys::Down) - event.pressed(Keys::Up);
    const Vec2 middle = map_->chart().view.focus();
    if (x != 0 || y != 0) {
        if (const int64_t next = map_->next_system(selected_, {float(x), float(y)}); next >= 0) focus_system(next);
    } else if (event.accept() && selected_ >= 0 && !wheel_->is_open()) tap_system(selected_);
    else if (event.key == '+' || event.key == '=') map_->zoom_at(middle, CLOSER);
    else if (event.key == '-') map_->zoom_at(middle, 1 / CLOSER);
    else if (event.pressed(Keys::Home)) find_ship();
    else return false;
    return true;
}


// The wheel. A second tap on the same sun changes it for the card.
void GalaxyScreen::tap_system(int64_t index) {
    bool again = wheel_->is_about_system(index);
    wheel_->close(true);
    select(index);
    if (index < 0 || again) return;

    wheel_->open_system(facts_);
    refresh_card();
}

// A group of pirates is picked where it lies nearer to the tap than any sun.
bool GalaxyScreen::tap_pirates(Vec2 point) {
    float within = UiKit::px(15);
    if (int64_t sun = map_->system_at(point); sun >= 0) within = std::min(within, map_->place_of(sun).distance(point));
    const PirateMarks::Mark* found = pirates_->nearest(point, within);
    if (!found) return false;

    PirateMarks::Mark mark = *found;
    wheel_->close(true);
    select(mark.system);
    wheel_->open_pirates(mark.group, facts_);
    refresh_card();
    return true;
}

void GalaxyScreen::review_route() {
    int64_t to = selected_;
    if (!GalaxyLogic::can_travel(to).empty()) return;

    NeonDialog::Options options;
    options.title = facts_.name;
    const Text lost = SpaceTexts::lost_by_leaving();
    options.text = facts_.fare_text() + lost;
    options.danger = !lost.empty();
    options.icon = "travel";
    options.ok = tr("ui.travel");
    NeonDialog::ask(*this, options, [this, to](bool yes) {
        if (yes && selected_ == to && visible_in_tree()) start_trip();
    });
}

// The trip.
void GalaxyScreen::start_trip() {
    if (!GalaxyLogic::start_travel(selected_).empty()) refresh_card();
}

void GalaxyScreen::refresh_trip() {
    const GalaxyLogic::Voyage trip = GalaxyLogic::active_travel();
    if (trip.task.empty()) return map_->trip(-1, -1, -1);

    // Between galaxies there is no way to draw.
    map_->trip(trip.intergalactic ? -1 : trip.from, trip.to, trip.intergalactic ? -1 : Clock::task_progress(trip.task));
    card_->show_progress(trip);
}

// The game has usually applied the arrival by now.
void GalaxyScreen::arrive(const Clock::Task& task) {
    int64_t to = GalaxyLogic::finish_travel(task);
    if (to < 0) return;

    load(false);
    Text galaxy = GalaxyGen::galaxy_of_index(to);
    if (galaxy != galaxy_) show_galaxy(galaxy);
    if (!ToastHub::shared) return;
    Text name = GalaxyGen::ensure().at(to).name();
    ToastHub::shared->submit({.icon = "travel", .title = fill(tr("log.arrived"), {{"system", name}}), .accent = COSMIC});
}

void GalaxyScreen::step(double dt) {
    if (!visible_in_tree()) return;

    refresh_warp(dt);
    map_->make_room(wheel_->covered().moved(-map_->position()));
}

void GalaxyScreen::refresh_warp(double dt) {
    ShipOnMap ship = map_->ship();
    warp_strength_ = move_toward(warp_strength_, ship.there ? GalaxyLogic::warp_intensity(ship.progress) : 0, WARP_CHANGE * dt);
    warp_->visible(ship.there && warp_strength_ > WARP_SEEN);
    card_->show_warp(ship.there ? GalaxyLogic::warp_speed_c(ship.progress) : -1);
    if (!ship.there) return;

    stage().stay_awake();
    auto& warp = *warp_->material();
    warp.set("intensity", float(warp_strength_));
    warp.set("rect_px", warp_->size());
    if (stage().awake() && !UiKit::reduce_motion()) warp.set("time", float(std::fmod(stage().seconds(), WARP_JOINS)));
    warp.set("ship_px", ship.at + map_->position());
    warp.set("heading", ship.heading);
    warp.set("bubble_px", ship.bubble);
}
