#include "rules/control/PlanetControl.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"

#include "base/random.h"
#include "base/text.h"

#include <algorithm>

namespace PlanetControl {

namespace {

constexpr int64_t LIFE_MIN = 2;   // habitability
constexpr double SUPER_CHANCE = 0.03;
constexpr double MINER_CHANCE = 0.25;

const Record CONTRACT_COST = {{"energy", 200}};
const Record EVICT_COST = {{"metal", 300}};

double roll(int64_t system, int64_t body, const char* salt) {
    return Random(fmt("%d|%d|%d|%s", Sim::seed(), system, body, salt).view()).real();
}

// The first captain's seat: its worlds must be open to a mothership of the first level.
bool is_home(int64_t system) { return system == Sim::state().record("galaxy").list("visited").at(0).whole(); }

Text plain_class(int64_t system, int64_t index) {
    Record body = body_of(system, index);
    if (body.empty() || FleetLogic::is_devoured(body)) return {};

    Record entry = Data::get_entry(body.text("id"));
    Text kind = body.text("kind"), type = entry.text("class");
    if (kind == "moon" || type == "moon") return "moon";
    if (kind == "belt") return {};
    if (type == "gas_giant") return "gas";
    if (type != "terrestrial" && type != "dwarf") return {};
    return entry.whole("habitability") >= LIFE_MIN ? "life" : "ore";
}

// Pays the miners of a body off, in one way or the other.
bool settle_miners(int64_t system, int64_t body, const Text& action, const Text& state) {
    if (!check_miner(system, body, action).empty()) return false;
    if (!Sim::spend(action == "contract" ? CONTRACT_COST : EVICT_COST)) return false;

    ensure().record("miners").set(ColonyLogic::key_for(system, body), state);
    Sim::log_event("log.control_miner_" + state);
    Sim::state_changed("control");
    return true;
}

}


Record ensure() {
    if (!Sim::started()) return {};

    ControlLogic::migrate();
    Record section = Sim::state().record("control");
    section.ensure_record("miners");
    return section;
}

Record body_of(int64_t system, int64_t body) { return ColonyLogic::body_info(system, body); }

Text control_class(int64_t system, int64_t body) {
    Text kind = plain_class(system, body);
    bool super = kind == "life" && !is_home(system) && roll(system, body, "super") < SUPER_CHANCE;
    return super ? Text("super") : kind;
}

bool is_super(int64_t system, int64_t body) { return control_class(system, body) == "super"; }

int64_t limit(int64_t system) { return ControlLogic::limit(system); }

int64_t used(int64_t system) { return ControlLogic::used(system); }

Text can_take(int64_t system, int64_t body) { return ControlLogic::can_take(system, body); }

void reconcile() { ControlLogic::migrate(); }


bool has_miner(int64_t system, int64_t body) {
    return control_class(system, body) == "ore" && roll(system, body, "miner") < MINER_CHANCE;
}

Text miner_state(int64_t system, int64_t body) {
    if (!has_miner(system, body)) return "none";
    return Sim::state().record("control").record("miners").text(ColonyLogic::key_for(system, body), "present");
}

double miner_factor(int64_t system, int64_t body) { return miner_state(system, body) == "present" ? MINER_FACTOR : 1; }

Text check_miner(int64_t system, int64_t body, const Text& action) {
    if (miner_state(system, body) != "present") return "no_miner";
    return Sim::can_afford(action == "contract" ? CONTRACT_COST : EVICT_COST) ? "" : "resources";
}

bool contract(int64_t system, int64_t body) { return settle_miners(system, body, "contract", "contract"); }

bool evict(int64_t system, int64_t body) {
    if (!settle_miners(system, body, "evict", "evicted")) return false;

    Sim::state().ensure_record("reputation").add("marauder", 1);
    return true;
}


double storm_chance(const Text& key) {
    Record colony = ColonyLogic::get_colony(key);
    if (colony.empty()) return STORM_CHANCE;

    double bonus = ControlLogic::planet_bonus(colony.whole("system"), colony.whole("body_index"), "storm_freq");
    return STORM_CHANCE * std::max(1 + bonus, 0.0);
}

bool is_storm(const Text& key, int64_t period) { return is_storm(key, period, storm_chance(key)); }

bool is_storm(const Text& key, int64_t period, double chance) {
    return Random(fmt("%d|storm|%s|%d", Sim::seed(), key, period).view()).chance(chance);
}

}
