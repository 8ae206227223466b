#include "rules/control/CaptureLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace CaptureLogic {

namespace {

constexpr const char* KIND = "planet_capture";
constexpr double MIN_SECONDS = 1800, PEACE_MAX = 14400, WAR_MAX = 28800;
constexpr double WAR_FACTOR = 1.6, WAR_ADD = 1800;
constexpr double HALF_THREAT = 5;   // of hostile factions, where their effect is half its most
constexpr double REFUND = 0.5;

constexpr std::array<double, WORDS<WorldClass>.size()> CLASS_SECONDS = {3600, 1800, 3600, 5400, 6300, 10800};
const Record MILITARY_EXTRA = {{"energy", 150}, {"plasma", 10}};

double peaceful_seconds(double time) {
    double build = PowerLogic::mult(PowerLogic::Build);
    return clamp(time * build, MIN_SECONDS * build, PEACE_MAX);
}

double military_seconds(double time, double threat) {
    double resistance = threat / (threat + HALF_THREAT);
    time = time * WAR_FACTOR * (1 + 0.5 * resistance) + WAR_ADD;
    return clamp(time / std::max(PowerLogic::mult(PowerLogic::Attack), 0.1), MIN_SECONDS, WAR_MAX);
}

void refund(const Record& cost, double share) {
    for (auto [id, amount] : cost) Sim::add_resource(id, std::floor(amount.real() * share));
}

// The record goes, the log tells why, and the screens hear of it.
void close(Place at, const Text& outcome) {
    section().erase(at.key());
    Sim::log_event("log.capture_" + outcome, {{"name", SystemGen::body(at).name()}});
    Sim::state_changed("captures");
}

void finish(const Orders::Done& done) {
    Record capture = done.order;
    const Place at = Place::of(done.at[0]);
    if (!VessaOrbit::is_orbiting(at)) {
        cancel(at, "lost_orbit");
        return;
    }
    Place colony = ColonyLogic::found(at, true);
    if (colony.empty()) {
        refund(capture.record("cost"), 1);
        close(at, "failed");
        return;
    }
    ColonyLogic::get_colony(colony).set("captured", capture.flag("military") ? "military" : "peaceful");
    close(at, "done");
}

const Orders landings({KIND}, "captures.*.task", finish);

double shop_factor() {
    double factor = ShopLogic::speed_factor(KIND);
    return factor <= 0 ? 1 : clamp(factor, VessaFleetLogic::MIN_SPEED, 1.0);
}

}


Record section() {
    Record state = Sim::state();
    return state.empty() ? Record() : state.ensure_record("captures");
}

bool is_capturing(Place at) { return !section().record(at.key()).empty(); }

Place landing_site() { return Place::of(section().first()); }

int64_t task_at(Place at) { return section().record(at.key()).whole("task"); }


bool is_hostile(Place at) {
    if (FactionLogic::threat(at.system) > 0) return true;
    return NativesLogic::has_living_civ(at) && NativesLogic::status(at) < NativesLogic::Relation::Collaboration;
}

double capture_seconds(Place at, bool military) {
    double size = std::sqrt(std::max(FleetLogic::body_mass(SystemGen::body(at)), 0.0));
    double time = CLASS_SECONDS[size_t(PlanetControl::control_class(at))] * clamp(0.8 + 0.2 * size, 0.8, 1.4);
    time = clamp(time, MIN_SECONDS, PEACE_MAX);
    time = military ? military_seconds(time, std::max(FactionLogic::threat(at.system), 0.0)) : peaceful_seconds(time);

    double cut = clamp(MegaLogic::bonus("capture_time_cut"), 0.0, 0.6);
    return nearest(time * FleetLogic::capture_mult() * (1 - cut) * ControlLogic::capture_time_mult(at) * shop_factor());
}

Record capture_cost(bool military) {
    Record cost = ColonyLogic::FOUND_COST.copy();
    if (military)
        for (auto [id, amount] : MILITARY_EXTRA) cost.add(id, amount);
    return cost;
}

Text check_capture(Place at, bool military) {
    if (!Sim::started()) return "no_game";
    if (is_capturing(at)) return "capturing";
    const Text refusal = ColonyLogic::check_surface_found(at, true);
    if (!refusal.empty() && refusal != "need_orbit") return refusal;       // these last longer than another landing
    if (!section().empty()) return "busy";
    if (!refusal.empty()) return refusal;
    const bool leaves = GalaxyLogic::is_traveling() && !VessaFleetLogic::orbiting(at);         // her arrival would end the landing
    if (leaves && !stands_at_once(at)) return "need_orbit";
    return Sim::can_afford(capture_cost(military || is_hostile(at))) ? "" : "resources";
}

Clock::Task start_capture(Place at, bool military) {
    military = military || is_hostile(at);
    Record cost = capture_cost(military);
    if (!check_capture(at, military).empty() || !Sim::spend(cost)) return {};

    Clock::Task task = landings.begin(
        {KIND, capture_seconds(at, military), {{"system", at.system}, {"index", at.body}, {"military", military}}},
        Record{{"task", 0}, {"system", at.system}, {"index", at.body}, {"military", military}, {"cost", cost},
               {"started_at", 0.0}, {"ends_at", 0.0}},
        {at.key()});
    Sim::log_event("log.capture_started", {{"name", SystemGen::body(at).name()}});
    Sim::state_changed("captures");
    return task;
}

bool stands_at_once(Place at) { return ColonyLogic::keys().empty() && !is_hostile(at); }

bool settle(Place at) {
    if (!check_capture(at).empty()) return false;
    return stands_at_once(at) ? !ColonyLogic::found(at).empty() : !start_capture(at).empty();
}

double progress(Place at) { return Clock::task_progress(landings.running({at.key()})); }

double remaining_seconds(Place at) { return Clock::task_remaining(landings.running({at.key()})); }

bool cancel(Place at, const Text& reason) {
    Record capture = section().record(at.key());
    if (capture.empty()) return false;

    Clock::cancel_task(capture.whole("task"));
    refund(capture.record("cost"), REFUND);
    close(at, reason);
    return true;
}


void advance() {
    for (auto [key, value] : section()) {
        const Record capture = value.record();
        const Place at = {capture.whole("system", -1), capture.whole("index", -1)};
        if (key != at.key()) section().erase(key);     // damaged: all other worlds would wait for it
        else if (!VessaOrbit::is_orbiting(at)) cancel(at, "lost_orbit");
    }
}

void handle_task_started(const Clock::Task& task) {
    if (task.kind() == VessaOrbit::KIND) advance();
}

}
