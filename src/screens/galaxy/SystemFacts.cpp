#include "screens/galaxy/SystemFacts.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyWay.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/research/WormholeLogic.h"
#include "rules/space/StationLogic.h"
#include "screens/research/TechFacts.h"

namespace {

// What the mode in force takes: vantorium alone, or plasma and the rest.
std::vector<Text> fare_of(const GalaxyLogic::Payment& payment) {
    if (payment.in_vantorium) return {fmt(tr("ui.galaxy.pay_vantorium"), payment.vantorium, FuelLogic::stock("vantorium"))};

    std::vector<Text> fare = {fmt(tr("ui.galaxy.plasma_cost"), payment.cost.whole("plasma"), to_whole(Sim::get_resource("plasma")))};
    for (auto [id, amount] : payment.cost)
        if (!(id == "plasma") && amount.real() > 0) fare.push_back(paired(tr("res." + id), fmt_num(amount.real())));
    return fare;
}

Text star_icon_of(const Text& star) {
    if (text::has(star, "vantor") || text::has(star, "neutron")) return "vantor";
    return Data::get_entry(star).family() == Family::BlackHole ? "blackhole" : "sun";
}

int64_t next_gate(int64_t system) {
    const int64_t near = GalaxyGen::gate_index(GalaxyLogic::current_galaxy());
    return GalaxyLogic::current_index() == near ? GalaxyGen::gate_index(GalaxyGen::galaxy_of_index(system)) : near;
}

// Of the stars that one jump reaches the one that is nearest to the goal.
int64_t stop_on_the_way(const SystemEntries& systems, const SystemEntry& goal) {
    int64_t best = -1;
    double least = GalaxyGen::distance_ly(systems.at(GalaxyLogic::current_index()), goal);
    for (Record star : systems) {
        const double left = GalaxyGen::distance_ly(star, goal);
        const int64_t index = star.whole("index");
        if (left >= least || GalaxyLogic::is_intergalactic(index) || !GalaxyLogic::check_route(index).empty()) continue;
        best = index;
        least = left;
    }
    return best;
}

int64_t level_needed(int64_t system) {
    Text galaxy = GalaxyGen::galaxy_of_index(system);
    if (galaxy != GalaxyLogic::current_galaxy())
        return clamp(GalaxyGen::galaxy_def(galaxy).nav, GalaxyLogic::GALAXY_NAV_MIN, GalaxyLogic::NAV_MAX);
    const Zone zone = GalaxyGen::ensure().at(system).zone();
    for (int64_t level = 2; level < GalaxyLogic::NAV_MAX; ++level)
        if (GalaxyLogic::zone_open(zone, level)) return level;
    return GalaxyLogic::NAV_MAX;
}

}

Refusal navigation_needed(int64_t level) {
    const Text tech = ResearchLogic::nav_tech(level);
    const Text how = tech.empty() ? tr(fmt("ui.galaxy.nav_%d", clamp<int64_t>(level, 1, GalaxyLogic::NAV_MAX)))
                                  : fill(tr("col.lock.need_tech"), {{"name", TechTexts::name(tech)}});
    return {joined({fmt(tr("ui.galaxy.need_nav"), level), how}), tech.empty() ? Destination() : Destination{"research", "tech", tech}};
}

SystemFacts SystemFacts::of(int64_t system) {
    SystemEntries systems = GalaxyGen::ensure();
    SystemEntry record = systems.at(system);
    if (record.missing()) return {};

    int64_t current = GalaxyLogic::current_index();
    SystemFacts facts;
    facts.index = system;
    facts.here = system == current;
    facts.travelling = GalaxyLogic::is_traveling();
    facts.visited = GalaxyLogic::been_to(system);
    facts.known = GalaxyLogic::knows(system);
    facts.wormhole = !facts.here && WormholeLogic::hole_between(current, system) >= 0;
    facts.name = record.name();
    const NexusLogic::Site& site = NexusLogic::at_system(system);
    const bool throne = site.nexus() && !site.shared;
    facts.star = throne ? tr("nexus.node.core") : Data::display_name(record.star_id());
    facts.star_icon = star_icon_of(record.star_id());
    List colonies;
    for (Place at : StationLogic::colonies_in(system)) colonies.append(ColonyLogic::get_colony(at).name());
    facts.colonies = listed(colonies);
    facts.danger = clamp<int64_t>(record.danger(), 0, 3);

    Text home = GalaxyGen::galaxy_of(record);
    if (home != GalaxyGen::HOME_ID) facts.galaxy = GalaxyGen::galaxy_name(system);
    if (facts.here) return facts;

    if (home == GalaxyLogic::current_galaxy()) {
        facts.distance = fmt(tr("ui.galaxy.ly"), GalaxyGen::distance_ly(systems.at(current), record));
    }
    if (facts.travelling) return facts;

    GalaxyLogic::Payment payment = GalaxyLogic::payment_to(system);
    facts.refusal = GalaxyLogic::can_travel(system);
    if (facts.refusal == "galaxy") facts.stop = next_gate(system);
    if (facts.refusal == "jump") facts.stop = stop_on_the_way(systems, record);
    facts.fare = fare_of(payment);
    for (auto [id, amount] : GalaxyLogic::fuel_to(system)) facts.fare.push_back(paired(tr("res." + id), fmt_num(amount.real())));
    facts.duration = Clock::format_duration(GalaxyLogic::duration_to(system));
    if (payment.vantorium <= 0) return facts;

    facts.paid_by = payment.in_vantorium ? "vantorium" : "classic";
    facts.vantorium = fmt(tr("ui.galaxy.pay_vantorium"), payment.vantorium, FuelLogic::stock("vantorium"));
    return facts;
}

Text SystemFacts::danger_text() const { return tr(fmt("ui.galaxy.danger_%d", danger)); }

Refusal SystemFacts::reason() const {
    if (refusal == "nav") return navigation_needed(level_needed(index));
    const Text reach = fmt(tr("ui.galaxy.ly"), GalaxyLogic::jump_limit_ly());
    const Text words = refusal_text(refusal, {"ui.galaxy.err"}, {{"reach", reach}});
    if (refusal == "plasma") return {words, DailyWay::of({.kind = refusal})};          // to what makes it
    return stop < 0 ? words : labelled(words, GalaxyGen::ensure().at(stop).name());
}

Text SystemFacts::fare_text() const {
    Text line;
    for (const Text& part : fare) line = line.empty() ? part : line + "  +  " + part;
    if (!duration.empty()) line = line + "  ·  " + duration;
    return paid_by.empty() ? line : line + "  ·  " + tr("ui.galaxy.pay_by_" + paid_by);
}

Colour SystemFacts::danger_colour(int64_t danger) {
    return danger < 2 ? palette::LIME : danger == 2 ? palette::ORANGE : palette::RED;
}
