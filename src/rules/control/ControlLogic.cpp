#include "rules/control/ControlLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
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

constexpr int64_t VERSION = 2;
constexpr double MIN_CAPTURE_TIME = 0.2;

// The mothership level that a kind of world needs.
const Record CLASS_LEVEL = {{"life", 1}, {"ore", 1}, {"gas", 2}, {"super", 3}};

// Control once had to be researched; its science is given back. Prices grew by this factor a level.
struct OldResearch {
    const char* control_class;
    double science;
};
constexpr std::array OLD_RESEARCH = {OldResearch{"life", 60}, OldResearch{"ore", 50}, OldResearch{"gas", 80},
                                     OldResearch{"super", 150}};
constexpr double OLD_GROWTH = 1.8, OLD_OTHER = 100;
constexpr int64_t OLD_MAX_LEVEL = 20;

bool is_moon_colony(const Record& colony) {
    if (colony.has("control")) return colony.text("control") == "moon";
    return PlanetControl::control_class(colony.whole("system"), colony.whole("body_index")) == "moon";
}

bool has_taken_parent(int64_t system, int64_t body) {
    int64_t parent = PlanetControl::body_of(system, body).whole("parent", -1);
    if (parent < 0) return false;
    if (Sim::state().record("colonies").has(ColonyLogic::key_for(system, parent))) return true;
    return PlanetControl::control_class(system, parent) == "gas" &&
           OrbitalLogic::level(OrbitalLogic::key_for(system, parent)) > 0;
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
    for (Record task : Clock::tasks_of_kind("control_research")) {
        Record order = task.record("payload");
        double base = OLD_OTHER;
        for (const OldResearch& research : OLD_RESEARCH)
            if (order.text("cls") == research.control_class) base = research.science;
        sum += old_price(base, clamp<int64_t>(order.whole("level") - 1, 0, OLD_MAX_LEVEL));
        Clock::cancel_task(task.whole("id"));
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

Record vessa_for(int64_t system) { return VessaFleetLogic::vessa_for_system(system); }

Text pl_type(int64_t system, int64_t body) {
    Text kind = PlanetControl::control_class(system, body);
    if (kind.empty()) return {};
    if (kind == "moon") return "pl_moon";
    if (NativesLogic::has_living_civ(system, body) || NativesLogic::kind(system, body) == "ruins") return "pl_ruins";
    if (kind != "ore") return "pl_" + kind;

    List groups = ColonyLogic::body_groups(PlanetControl::body_of(system, body).text("id"));
    if (groups.has("water")) return "pl_ice";
    return groups.has("energy") || StarInfluence::is_scorched(system, body) ? "pl_hot" : "pl_ore";
}

}


int64_t limit(int64_t system) {
    Record vessa = vessa_for(system);
    return vessa.empty() ? 0 : limit_for_level(vessa.whole("level", 1));
}

int64_t limit_for_level(int64_t level) {
    bool one_more = Sim::started() && MegaLogic::bonus("life_cap") > 0;
    return VessaLogic::level_def(level).whole("planets", 2) + one_more;
}

int64_t used(int64_t system) {
    int64_t count = 0;
    for (auto [key, value] : Sim::state().record("colonies")) {
        Record colony = value.record();
        count += colony.whole("system") == system && !is_moon_colony(colony);
    }
    return count;
}

int64_t remaining(int64_t system) { return std::max<int64_t>(limit(system) - used(system), 0); }

Text can_take(int64_t system, int64_t body) {
    Text kind = PlanetControl::control_class(system, body);
    if (kind.empty()) return "not_colonizable";
    if (kind == "moon") return has_taken_parent(system, body) ? "" : "need_parent";

    Record vessa = vessa_for(system);
    if (vessa.empty()) return "no_vessa";

    int64_t level = vessa.whole("level", 1);
    if (level < CLASS_LEVEL.whole(kind, 1)) return "vessa_level";
    return used(system) >= limit_for_level(level) ? "limit_vessa" : "";
}

Text slots_text(int64_t system) {
    if (vessa_for(system).empty()) return tr("vessa.slots.none");
    return fmt(tr("vessa.slots.left"), remaining(system), limit(system));
}


Text colony_pl_type(const Text& key) {
    Record colony = ColonyLogic::get_colony(key);
    return colony.empty() ? Text() : pl_type(colony.whole("system"), colony.whole("body_index"));
}

double LocalBonuses::mult(const Text& resource) const {
    return 1 + (sum_of_keys(star, resource) + sum_of_keys(planet, resource)) * level;
}

LocalBonuses bonuses_at(int64_t system, int64_t body) {
    Record vessa = vessa_for(system);
    if (vessa.empty()) return {};

    Text type = vessa.text("type"), planet = pl_type(system, body);
    Record row = VessaFleetLogic::pl_types().record(planet), passive = VessaFleetLogic::type_passive(type, planet);
    return {VessaFleetLogic::star_bonus(type, VessaFleetLogic::sys_type(system)),
            VessaFleetLogic::planet_bonus(type, planet), passive, row.real("pop_growth") + passive.real("pop_growth"),
            VessaFleetLogic::level_mult(vessa)};
}

Record passive_totals() {
    Record totals;
    if (!Sim::started()) return totals;

    for (auto [key, value] : ColonyLogic::colonies()) {
        Record colony = value.record(), vessa = vessa_for(colony.whole("system"));
        Text planet = vessa.empty() ? Text() : pl_type(colony.whole("system"), colony.whole("body_index"));
        if (planet.empty() || planet == "pl_moon") continue;

        double level = VessaFleetLogic::level_mult(vessa);
        for (const Record& table : {VessaFleetLogic::pl_types().record(planet).record("passive"),
                                    VessaFleetLogic::type_passive(vessa.text("type"), planet)})
            for (auto [bonus, share] : table) totals.add(bonus, share.real() * level);
    }
    return totals;
}

double passive_sum_of(const Record& totals, const Text& resource) {
    return std::min(sum_of_keys(totals, resource), VessaFleetLogic::passive_cap());
}

double passive_sum(const Text& resource) { return passive_sum_of(passive_totals(), resource); }

double pop_growth_bonus(const Text& key) {
    Record colony = ColonyLogic::get_colony(key);
    if (colony.empty()) return 0;

    LocalBonuses here = bonuses_at(colony.whole("system"), colony.whole("body_index"));
    return here.pop_growth * here.level;
}

double system_bonus(int64_t system, Key bonus) {
    Record vessa = vessa_for(system);
    if (vessa.empty()) return 0;
    return VessaFleetLogic::star_bonus(vessa.text("type"), VessaFleetLogic::sys_type(system)).real(bonus) *
           VessaFleetLogic::level_mult(vessa);
}

double planet_bonus(int64_t system, int64_t body, Key bonus) {
    Record vessa = vessa_for(system);
    if (vessa.empty()) return 0;
    return VessaFleetLogic::planet_bonus(vessa.text("type"), pl_type(system, body)).real(bonus) *
           VessaFleetLogic::level_mult(vessa);
}

double colony_mult(const Text& key, const Text& resource) {
    Record colony = ColonyLogic::get_colony(key);
    return colony.empty() ? 1 : bonuses_at(colony.whole("system"), colony.whole("body_index")).mult(resource);
}

double capture_time_mult(int64_t system, int64_t body) {
    double from_deck = VessaFleetLogic::main_controls(system) ? VessaLogic::capture_time_mult() : 1;
    return clamp(from_deck * (1 + planet_bonus(system, body, "capture_time")), MIN_CAPTURE_TIME, 1.0);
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
