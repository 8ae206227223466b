#include "rules/control/ControlLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"
#include "base/translate.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ControlLogic {

namespace {

using VessaFleetLogic::Vessa;
using VessaFleetLogic::vessa_for_system;

constexpr int64_t VERSION = 2;
constexpr double MIN_CAPTURE_TIME = 0.2, MIN_DEPLETION = 0.2;

// The mothership level that a kind of world needs.
int64_t level_for(WorldClass world) { return world == WorldClass::Super ? 3 : world == WorldClass::Gas ? 2 : 1; }

// Control once had to be researched; its science is given back. Prices grew by this factor a level.
struct OldResearch {
    const char* control_class;
    double science;
};
constexpr std::array OLD_RESEARCH = {OldResearch{"life", 60}, OldResearch{"ore", 50}, OldResearch{"gas", 80},
                                     OldResearch{"super", 150}};
constexpr double OLD_GROWTH = 1.8, OLD_OTHER = 100;
constexpr int64_t OLD_MAX_LEVEL = 20;

// Saved with a colony, because moons may be devoured.
bool is_moon_colony(Place at, const Record& colony) {
    if (colony.has("control")) return colony.text("control") == word_of(WorldClass::Moon);
    return PlanetControl::control_class(at) == WorldClass::Moon;
}

bool has_taken_parent(Place at) {
    const Place parent = {at.system, SystemGen::body(at).parent()};
    if (parent.body < 0) return false;
    if (Sim::state().record("colonies").has(parent.key())) return true;
    return PlanetControl::control_class(parent) == WorldClass::Gas && OrbitalLogic::level(parent) > 0;
}

double old_price(double base, int64_t level) { return nearest(base * std::pow(OLD_GROWTH, double(level))); }

double refund_of_levels(const Record& levels) {
    double sum = 0;
    for (const OldResearch& research : OLD_RESEARCH) {
        int64_t reached = std::min(levels.whole(research.control_class), OLD_MAX_LEVEL);
        for (int64_t level = 0; level < reached; ++level) sum += old_price(research.science, level);
    }
    return sum;
}

double refund_of_tasks() {
    double sum = 0;
    for (Clock::Task task : Clock::tasks_of_kind("control_research")) {
        Record order = task.payload();
        double base = OLD_OTHER;
        for (const OldResearch& research : OLD_RESEARCH)
            if (order.text("cls") == research.control_class) base = research.science;
        sum += old_price(base, clamp<int64_t>(order.whole("level") - 1, 0, OLD_MAX_LEVEL));
        Clock::cancel_task(task.id());
    }
    return sum;
}

Text tier_key(const Text& resource) {
    int64_t tier = StorageLogic::tier(resource);
    return tier > 0 ? fmt("t%d", tier) : Text();
}

double sum_of_keys(const Record& bonuses, const Text& resource) {
    double sum = bonuses.real(resource) + bonuses.real("all");
    Text tier = tier_key(resource);
    return tier.empty() ? sum : sum + bonuses.real(tier);
}

Text pl_type(Place at) {
    const WorldClass world = PlanetControl::control_class(at);
    if (world == WorldClass::None) return {};
    if (world == WorldClass::Moon) return "pl_moon";
    if (NativesLogic::has_living_civ(at) || NativesLogic::kind(at) == NativesLogic::Life::Ruins) return "pl_ruins";
    if (world != WorldClass::Ore) return "pl_" + word_of(world);

    List groups = ColonyLogic::body_groups(SystemGen::body(at).id());
    if (groups.has("water")) return "pl_ice";
    return groups.has("energy") || StarInfluence::is_scorched(at) ? "pl_hot" : "pl_ore";
}

}


int64_t limit(int64_t system) {
    const Vessa vessa = vessa_for_system(system);
    return vessa.empty() ? 0 : limit_for_level(vessa.level);
}

int64_t limit_for_level(int64_t level) {
    bool one_more = Sim::started() && MegaLogic::bonus("life_cap") > 0;
    return VessaLogic::level_def(level).planets + one_more;
}

int64_t used(int64_t system) {
    int64_t count = 0;
    for (auto [key, colony] : Sim::state().record("colonies"))
        if (const Place at = Place::of(key); at.system == system && !is_moon_colony(at, colony)) ++count;
    return count;
}

int64_t remaining(int64_t system) { return std::max<int64_t>(limit(system) - used(system), 0); }

int64_t level_needed(Place at) { return level_for(PlanetControl::control_class(at)); }

Text can_take(Place at) {
    const WorldClass world = PlanetControl::control_class(at);
    if (world == WorldClass::None) return "not_colonizable";
    if (world == WorldClass::Moon) return has_taken_parent(at) ? "" : "need_parent";

    const Vessa vessa = vessa_for_system(at.system);
    if (vessa.empty()) return "no_vessa";
    if (vessa.level < level_for(world)) return "vessa_level";
    return used(at.system) >= limit_for_level(vessa.level) ? "limit_vessa" : "";
}

Text slots_text(int64_t system) {
    if (vessa_for_system(system).empty()) return tr("vessa.slots.none");
    return fmt(tr("vessa.slots.left"), remaining(system), limit(system));
}


Text colony_pl_type(Place at) { return ColonyLogic::get_colony(at).empty() ? Text() : pl_type(at); }

double LocalBonuses::mult(const Text& resource) const {
    return 1 + (sum_of_keys(star, resource) + sum_of_keys(planet, resource)) * level;
}

double LocalBonuses::depletion() const { return std::max(1 + of_planet("depletion"), MIN_DEPLETION); }

LocalBonuses bonuses_at(Place at) {
    const Vessa vessa = vessa_for_system(at.system);
    if (vessa.empty()) return {};

    const Text planet = pl_type(at);
    return {VessaFleetLogic::star_bonus(vessa.type, VessaFleetLogic::sys_type(at.system)),
            VessaFleetLogic::planet_bonus(vessa.type, planet),
            VessaFleetLogic::pl_types()[planet].pop_growth + VessaFleetLogic::type_passive(vessa.type, planet).real("pop_growth"),
            vessa.level_mult()};
}

Record passive_totals() {
    Record totals;
    if (!Sim::started()) return totals;

    for (auto [key, colony] : ColonyLogic::colonies()) {
        const Place at = Place::of(key);
        const Vessa vessa = vessa_for_system(at.system);
        const Text planet = vessa.empty() ? Text() : pl_type(at);
        if (planet.empty() || planet == "pl_moon") continue;

        for (const Record& table : {VessaFleetLogic::pl_types()[planet].passive, VessaFleetLogic::type_passive(vessa.type, planet)})
            for (auto [bonus, share] : table) totals.add(bonus, share.real() * vessa.level_mult());
    }
    return totals;
}

double passive_sum_of(const Record& totals, const Text& resource) {
    return std::min(sum_of_keys(totals, resource), VessaFleetLogic::passive_cap());
}

double passive_sum(const Text& resource) { return passive_sum_of(passive_totals(), resource); }

double system_bonus(int64_t system, Key bonus) {
    const Vessa vessa = vessa_for_system(system);
    return vessa.empty() ? 0 : vessa.star_bonus(system, bonus);
}

double planet_bonus(Place at, Key bonus) {
    const Vessa vessa = vessa_for_system(at.system);
    return vessa.empty() ? 0 : VessaFleetLogic::planet_bonus(vessa.type, pl_type(at)).real(bonus) * vessa.level_mult();
}

double capture_time_mult(Place at) {
    double from_deck = VessaFleetLogic::main_controls(at.system) ? VessaLogic::capture_time_mult() : 1;
    return clamp(from_deck * (1 + planet_bonus(at, "capture_time")), MIN_CAPTURE_TIME, 1.0);
}


void migrate() {
    if (!Sim::started()) return;

    Record section = Sim::state().ensure_record("control");
    if (section.whole("v") >= VERSION) return;

    section.set("v", VERSION);
    double refund = refund_of_levels(section.record("levels")) + refund_of_tasks();
    section.erase("levels");
    section.erase("pending");
    if (refund > 0) {
        Sim::add_resource("science", refund);
        section.set("refund", refund);
        Sim::log_event("log.control_refund", {{"science", to_whole(refund)}});
    }
    Sim::state_changed("control");
}

}
