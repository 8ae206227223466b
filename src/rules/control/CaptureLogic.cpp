#include "rules/control/CaptureLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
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

const Record CLASS_SECONDS = {{"moon", 1800}, {"ore", 3600}, {"gas", 5400}, {"life", 6300}, {"super", 10800}};
const Record MILITARY_EXTRA = {{"energy", 150}, {"plasma", 10}};
const List NATIVE_FREE =
    List::of("collaboration", "protectorate", "alliance", "assimilated", "annexed", "emptied", "destroyed");

double peaceful_seconds(double time) {
    double build = PowerLogic::mult("build");
    return clamp(time * build, MIN_SECONDS * build, PEACE_MAX);
}

double military_seconds(double time, double threat) {
    double resistance = threat / (threat + HALF_THREAT);
    time = time * WAR_FACTOR * (1 + 0.5 * resistance) + WAR_ADD;
    return clamp(time / std::max(PowerLogic::mult("attack"), 0.1), MIN_SECONDS, WAR_MAX);
}

Text body_name(int64_t system, int64_t index) {
    Record body = PlanetControl::body_of(system, index);
    return body.text("name", body.text("id", "?"));
}

void refund(const Record& cost, double share) {
    for (auto [id, amount] : cost) Sim::add_resource(id, std::floor(amount.real() * share));
}

// The record goes, the log tells why, and the screens hear of it.
void close(int64_t system, int64_t index, const Text& outcome) {
    section().erase(key_for(system, index));
    Sim::log_event("log.capture_" + outcome, {{"name", body_name(system, index)}});
    Sim::state_changed("captures");
}

void finish(const Orders::Done& done) {
    Record capture = done.order;
    int64_t system = capture.whole("system"), index = capture.whole("index");
    if (!VessaOrbit::is_orbiting(system, index)) {
        cancel(system, index, "lost_orbit");
        return;
    }
    Text colony = ColonyLogic::found(system, index, true);
    if (colony.empty()) {
        refund(capture.record("cost"), 1);
        close(system, index, "failed");
        return;
    }
    ColonyLogic::get_colony(colony).set("captured", capture.flag("military") ? "military" : "peaceful");
    close(system, index, "done");
}

const Orders landings({KIND}, "captures.*.task", finish);

double shop_factor() {
    double factor = ShopLogic::speed_factor("capture");
    return factor <= 0 ? 1 : clamp(factor, VessaFleetLogic::MIN_SPEED, 1.0);
}

}


Record section() {
    Record state = Sim::state();
    return state.empty() ? Record() : state.ensure_record("captures");
}

Text key_for(int64_t system, int64_t body) { return ColonyLogic::key_for(system, body); }

Record get_entry(int64_t system, int64_t body) { return section().record(key_for(system, body)); }

bool is_capturing(int64_t system, int64_t body) { return !get_entry(system, body).empty(); }


double faction_threat(int64_t system) { return std::max(FactionLogic::threat(system), 0.0); }

bool is_hostile(int64_t system, int64_t body) {
    if (faction_threat(system) > 0) return true;
    return NativesLogic::has_living_civ(system, body) && !NATIVE_FREE.has(NativesLogic::status(key_for(system, body)));
}

double capture_seconds(int64_t system, int64_t index, bool military) {
    double size = std::sqrt(std::max(FleetLogic::body_mass(PlanetControl::body_of(system, index)), 0.0));
    double time =
        CLASS_SECONDS.real(PlanetControl::control_class(system, index), 3600) * clamp(0.8 + 0.2 * size, 0.8, 1.4);
    time = clamp(time, MIN_SECONDS, PEACE_MAX);
    time = military ? military_seconds(time, faction_threat(system)) : peaceful_seconds(time);

    double cut = clamp(MegaLogic::bonus("capture_time_cut"), 0.0, 0.6);
    return nearest(time * FleetLogic::capture_mult() * (1 - cut) * ControlLogic::capture_time_mult(system, index) *
                   shop_factor());
}

Record capture_cost(bool military) {
    Record cost = ColonyLogic::FOUND_COST.copy();
    if (military)
        for (auto [id, amount] : MILITARY_EXTRA) cost.add(id, amount);
    return cost;
}

Text check_capture(int64_t system, int64_t body, bool military) {
    if (!Sim::started()) return "no_game";
    if (is_capturing(system, body)) return "capturing";
    if (!section().empty()) return "busy";
    if (Text refusal = ColonyLogic::check_surface_found(system, body, true); !refusal.empty()) return refusal;
    return Sim::can_afford(capture_cost(military || is_hostile(system, body))) ? "" : "resources";
}

Record start_capture(int64_t system, int64_t body, bool military) {
    military = military || is_hostile(system, body);
    Record cost = capture_cost(military);
    if (!check_capture(system, body, military).empty() || !Sim::spend(cost)) return {};

    Record task = landings.begin(
        {KIND, capture_seconds(system, body, military), {{"system", system}, {"index", body}, {"military", military}}},
        Record{{"task", 0}, {"system", system}, {"index", body}, {"military", military}, {"cost", cost}, {"started_at", 0.0}, {"ends_at", 0.0}},
        {key_for(system, body)});
    Sim::log_event("log.capture_started", {{"name", body_name(system, body)}});
    Sim::state_changed("captures");
    return task;
}

bool stands_at_once(int64_t system, int64_t body) { return ColonyLogic::keys().empty() && !is_hostile(system, body); }

bool settle(int64_t system, int64_t body) {
    if (!check_capture(system, body).empty()) return false;
    return stands_at_once(system, body) ? !ColonyLogic::found(system, body).empty() : !start_capture(system, body).empty();
}

double progress(int64_t system, int64_t body) {
    Record task = landings.running({key_for(system, body)});
    return task.empty() ? 0 : Clock::task_progress(task);
}

double remaining_seconds(int64_t system, int64_t body) {
    Record task = landings.running({key_for(system, body)});
    return task.empty() ? 0 : Clock::task_remaining(task);
}

bool cancel(int64_t system, int64_t body, const Text& reason) {
    Record capture = get_entry(system, body);
    if (capture.empty()) return false;

    Clock::cancel_task(capture.whole("task"));
    refund(capture.record("cost"), REFUND);
    close(system, body, reason);
    return true;
}


void advance() {
    for (auto [key, value] : section()) {
        Record capture = value.record();
        int64_t system = capture.whole("system", -1), body = capture.whole("index", -1);
        if (!(key == key_for(system, body))) section().erase(key);         // damaged: all other worlds would wait for it
        else if (!VessaOrbit::is_orbiting(system, body)) cancel(system, body, "lost_orbit");
    }
}

void handle_task_started(const Record& task) {
    if (task.text("kind") == VessaOrbit::KIND) advance();
}

}
