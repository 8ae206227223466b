#include "rules/control/PlanetControl.h"

#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>

namespace PlanetControl {

const Record EVICT_COST = {{"metal", 300}};

namespace {

constexpr int64_t LIFE_MIN = 2;   // habitability
constexpr double SUPER_CHANCE = 0.03;
constexpr double MINER_CHANCE = 0.25;

const Record CONTRACT_COST = {{"energy", 200}};

double roll(Place at, const char* salt) {
    return Random(fmt("%d|%d|%d|%s", Sim::seed(), at.system, at.body, salt).view()).real();
}

// The first captain's seat: its worlds must be open to a mothership of the first level.
bool is_home(int64_t system) { return system == GalaxyLogic::visited().at(0).whole(); }

WorldClass plain_class(Place at) {
    const Body body = SystemGen::body(at);
    if (body.empty() || body.devoured()) return WorldClass::None;

    const Record entry = Data::get_entry(body.id());
    const Text type = entry.text("class");
    if (body.is_moon() || type == "moon") return WorldClass::Moon;
    if (body.is_belt()) return WorldClass::None;
    if (type == "gas_giant") return WorldClass::Gas;
    if (type != "terrestrial" && type != "dwarf") return WorldClass::None;
    return entry.whole("habitability") >= LIFE_MIN ? WorldClass::Life : WorldClass::Ore;
}

// Pays the miners of a body off, in one way or the other.
bool settle_miners(Place at, Miners outcome) {
    if (!check_miner(at, outcome).empty() || !Sim::spend(miner_price(outcome))) return false;

    ensure().record("miners").set(at.key(), word_of(outcome));
    Sim::log_event("log.control_miner_" + word_of(outcome));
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

WorldClass control_class(Place at) {
    const WorldClass plain = plain_class(at);
    const bool super = plain == WorldClass::Life && !is_home(at.system) && roll(at, "super") < SUPER_CHANCE;
    return super ? WorldClass::Super : plain;
}

bool is_super(Place at) { return control_class(at) == WorldClass::Super; }


bool has_miner(Place at) { return control_class(at) == WorldClass::Ore && roll(at, "miner") < MINER_CHANCE; }

Miners miner_state(Place at) {
    return has_miner(at) ? named(Sim::state().record("control").record("miners").text(at.key()), Miners::Present) : Miners::None;
}

double miner_factor(Place at) { return miner_state(at) == Miners::Present ? MINER_FACTOR : 1; }

Record miner_price(Miners outcome) { return outcome == Miners::Contract ? CONTRACT_COST : EVICT_COST; }

Text check_miner(Place at, Miners outcome) {
    if (miner_state(at) != Miners::Present) return "no_miner";
    return Sim::can_afford(miner_price(outcome)) ? "" : "resources";
}

bool contract(Place at) { return settle_miners(at, Miners::Contract); }

bool evict(Place at) {
    if (!settle_miners(at, Miners::Evicted)) return false;

    Sim::state().ensure_record("reputation").add("marauder", 1);
    return true;
}


double storm_chance(Place at) {
    return STORM_CHANCE * std::max(1 + ControlLogic::planet_bonus(at, "storm_freq"), 0.0);
}

bool storms_now(Place at) { return is_storm(at, to_whole(Clock::base_seconds() / 60), storm_chance(at)); }

bool is_storm(Place at, int64_t period, double chance) {
    return Random(fmt("%d|storm|%s|%d", Sim::seed(), at.key(), period).view()).chance(chance);
}

}
