#include "rules/missions/MissionAim.h"

#include "base/terms.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Data.h"
#include "rules/daily/DailyGates.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <cmath>

namespace {

using GalaxyLogic::current_index;

const List GROUND_CODES = List::of("need_resource", "need_habitable");     // another world has it
const List GROWTH_CODES = List::of("core_level", "area");                  // a higher command centre brings it

// A tier that is still closed opens with any other tech: rather with one that can be begun.
Text opener(const Text& id) {
    const Text planned = ResearchLogic::plan_for(id);
    if (ResearchLogic::check_start(planned).empty()) return planned;
    for (const ResearchLogic::Tech& other : ResearchLogic::techs())
        if (!ResearchLogic::is_done(other.id) && ResearchLogic::check_start(other.id).empty()) return other.id;
    return planned;
}

// What has to be known first.
Destination tech(Text id) {
    for (List missing = ResearchLogic::missing_requires(id); !missing.empty(); missing = ResearchLogic::missing_requires(id))
        id = missing.at(0).text();
    const bool closed = ResearchLogic::done_count() < ResearchLogic::tier_gate(ResearchLogic::node(id).tier);
    const Text other = closed ? opener(id) : Text();
    return {"research", "tech", other.empty() ? id : other};
}

bool rises(const Text& id) {
    for (Place at : ColonyLogic::keys())
        for (const BuildWork& order : ColonyLogic::colony(at).orders)
            if (order.module == id) return true;
    return false;
}

// A higher command centre brings ground and buildings: the colony's own advice leads to it, or Science has to know how.
Destination growth(Place at) {
    const ColonyLogic::Step step = ColonyLogic::next_step(at);
    return step.kind == step.Tech ? tech(step.tech) : Destination{"colony", "colony", at.key()};
}

// Now, or once the Vessa has come.
bool can_settle(Place at) {
    const Text refusal = ColonyLogic::check_surface_found(at, true);
    if (refusal != "no_vessa") return refusal.empty() || refusal == "need_orbit";
    const int64_t level = VessaLogic::vessa_level();
    return ControlLogic::level_needed(at) <= level && ControlLogic::used(at.system) < ControlLogic::limit_for_level(level);
}

// Moons are reached from their planet, where she may have been.
Place mooring_for(Place at) {
    const int64_t planet = SystemGen::body(at).parent();
    return planet < 0 ? at : Place{at.system, planet};
}

bool takes_days(Place at) {
    return !VessaOrbit::is_orbiting(at) && VessaOrbit::next_deploy_seconds(mooring_for(at)) >= VessaOrbit::DEPLOY_CONFIRM_SECONDS;
}

// The most habitable world on which people can land; if something is to be dug for, only where the ground has it. Soon: where
// she needn't moor for days.
int64_t best_world(int64_t system, bool soon, const Text& ground = {}, bool habitable = false) {
    int64_t best = -1, most = -1;
    const Bodies bodies = SystemGen::ensure(system).bodies();
    for (int64_t body = 0; body < int64_t(bodies.size()); ++body) {
        const Text id = bodies.at(body).id();
        if ((soon && takes_days({system, body})) || !can_settle({system, body})) continue;
        if (habitable && !ColonyLogic::is_habitable(id)) continue;
        if (!ground.empty() && !ColonyLogic::body_groups(id).has(ground)) continue;
        const int64_t comfort = Data::get_entry(id).habitability();
        if (comfort > most) best = body, most = comfort;
    }
    return best;
}

// With the order that is due there: to moor, then to settle.
Destination world(int64_t system, int64_t body) {
    if (body < 0) return {"system"};
    if (VessaOrbit::is_orbiting({system, body})) return {"system", "base", Place{system, body}.key()};
    return {"system", "orbit", mooring_for({system, body}).key()};
}

// Where people can land at once, however far the Vessa is.
Place below_a_sister(const Text& ground, bool habitable) {
    for (const VessaFleetLogic::Vessa& sister : VessaFleetLogic::vessas()) {
        if (sister.main || sister.home() < 0) continue;
        const Place at = {sister.home(), best_world(sister.home(), true, ground, habitable)};
        if (VessaFleetLogic::orbiting(at)) return at;
    }
    return {};
}

Destination flight(int64_t to = -1);

// Where she is or has been: rather in this galaxy, and where she needn't moor for days. Ground for something is best sought at
// home, where the crew's texts look for it; where no world has any, another will do: its moons come with it.
Destination new_world(const Text& ground, bool habitable = false) {
    const int64_t here = current_index();
    if (best_world(here, true, ground, habitable) < 0)
        if (const Place below = below_a_sister(ground, habitable); !below.empty()) return world(below.system, below.body);

    List stars = GalaxyLogic::visited().copy();
    stars.insert(ground.empty() ? 0 : 1, here);
    for (const auto& [far, soon] : {std::pair{false, true}, {false, false}, {true, true}, {true, false}})
        for (Value known : stars) {
            const int64_t star = known.whole();
            if (GalaxyLogic::is_intergalactic(star) != far) continue;
            const int64_t body = best_world(star, soon, ground, habitable);
            if (body >= 0) return star == here ? world(here, body) : Destination{"galaxy", "system", text::number(double(star))};
            if (star == here && !SystemGen::ensure(here).scanned()) return {"system"};
        }
    return ground.empty() ? flight() : new_world({}, habitable);
}

// In the oldest colony with room, else in one that can grow, else where the ground will do. What is being built already is
// not ordered twice, unless several are needed.
Destination building(const Text& id, bool several = false) {
    auto hindrance = [&](Place at) {
        const Text code = ColonyLogic::building_code(at, id);
        return GROUND_CODES.has(code) ? 3 : code == "no_cell" ? 2 : GROWTH_CODES.has(code) ? 1 : 0;
    };
    const Places colonies = ColonyLogic::keys();
    Place at = colonies.at(0);
    for (Place other : colonies)
        if (hindrance(other) < hindrance(at)) at = other;
    if (at.empty() || (!several && rises(id))) return {"colony"};

    const ColonyLogic::Building& kind = ColonyLogic::building(id);
    const Text code = ColonyLogic::building_code(at, id);
    if (GROUND_CODES.has(code)) return new_world(kind.needs_group, code == "need_habitable");
    if (code == "need_tech" && !kind.tech.empty()) return tech(kind.tech);
    return GROWTH_CODES.has(code) ? growth(at) : Destination{"colony", "site", at.key() + "/" + id};
}

// With what is being built already, as far as that is enough.
Destination defence(double wanted) {
    const Places colonies = ColonyLogic::keys();
    const std::vector<ColonyLogic::Stats> stats = ColonyLogic::all_stats();
    for (size_t i = 0; i < stats.size(); ++i) {
        double sum = stats[i].defense;
        for (const BuildWork& order : ColonyLogic::colony(colonies.at(i)).orders)
            if (!order.raises) sum += ColonyLogic::building(order.module).levels[0].defense;
        if (sum >= wanted) return {"colony"};
    }
    return building("turret", true);
}

Destination ship(const List& roles) {
    Destination locked;
    for (const FleetLogic::Ship& ship : FleetLogic::ships()) {
        if (!ship.buildable || !(roles.empty() || roles.has(word_of(ship.role)))) continue;
        const List missing = FleetLogic::missing_nodes(ship.id);
        if (missing.empty()) return {"fleet", "ship", ship.id};
        if (locked.empty()) locked = tech(missing.at(0).text());
    }
    return locked.empty() ? Destination{"fleet"} : locked;
}

// Where to fly now for a star that may be too far for one jump: it takes stops, and she can always return to where she has
// been. -1 where no way leads.
int64_t first_jump(int64_t to) {
    const List stars = GalaxyGen::ensure();
    const double limit = GalaxyLogic::jump_limit_ly();
    std::vector<int64_t> stops = {to};                 // backwards, those with the fewest jumps left first
    for (size_t i = 0; i < stops.size(); ++i) {
        const Text refusal = GalaxyLogic::check_route(stops[i]);
        if (is_one_of(refusal, {"", "galaxy"})) return stops[i];               // through a gate, as its card tells
        if (refusal != "jump") continue;
        for (int64_t star = 0; star < int64_t(stars.size()); ++star)
            if (GalaxyGen::distance_ly(stars.at(star), stars.at(stops[i])) <= limit && !GalaxyLogic::is_intergalactic(star) &&
                std::find(stops.begin(), stops.end(), star) == stops.end()) stops.push_back(star);
    }
    return -1;
}

// The nearest star that she can reach and has not seen yet. Once she knows all of her galaxy, one of another that is open,
// beginning with its gate; -1 for none.
int64_t next_star() {
    const List stars = GalaxyGen::ensure(), been = GalaxyLogic::visited();
    int64_t best = -1;
    std::pair<bool, double> least = {true, INFINITY};
    for (Record star : stars) {
        const int64_t index = star.whole("index");
        const bool far = GalaxyLogic::is_intergalactic(index);
        const std::pair away = {far, far ? double(index) : GalaxyGen::distance_ly(stars.at(current_index()), star)};
        if (index == current_index() || been.has(index) || away >= least) continue;
        if (first_jump(index) >= 0) best = index, least = away;
    }
    return best;
}

// Without a way there, the tech that carries the ship further.
Destination flight(int64_t to) {
    if (to < 0) to = next_star();
    if (const int64_t star = to < 0 ? -1 : first_jump(to); star >= 0) return {"galaxy", "system", text::number(double(star))};
    const Text further = ResearchLogic::nav_tech(GalaxyLogic::research_nav() + 1);
    return further.empty() ? Destination{"galaxy"} : tech(further);
}

Destination landmark(const Text& name) {
    const int64_t system = MissionLogic::system_of(name);
    return system < 0 ? Destination{"galaxy"} : flight(system);
}

// Surveys need the ship in the system; the first colony is the one that is asked about.
Destination survey() {
    const Place place = ColonyLogic::keys().at(0);
    if (place.system < 0) return {"system"};
    if (place.system != current_index()) return {"galaxy", "system", text::number(double(place.system))};
    return {"system", "deep", place.key()};
}

// Rocks are seen where a long glass stands; the harvesters come along.
Destination rock() {
    if (!AsteroidLogic::has_scope(current_index()))
        for (Place at : ColonyLogic::keys())
            if (const int64_t star = at.system; AsteroidLogic::has_scope(star))
                return {"galaxy", "system", text::number(double(star))};
    return {"fleet", "part", "asteroids"};
}

// Terms are made from afar. Where everybody has been asked, other stars may have neighbours.
Destination people() {
    List stars = GalaxyLogic::visited().copy();
    stars.insert(0, current_index());
    for (Value star : stars) {
        Place at = {star.whole(), 0};
        for (const int64_t bodies = int64_t(SystemGen::ensure(at.system).bodies().size()); at.body < bodies; ++at.body)
            if (DailyGates::open_to_terms(at)) return {"system", "policy", at.key()};
    }
    return flight();
}

bool is_rising(const MissionLogic::Condition& asked) { return asked.type() == "building" && rises(asked.id()); }

// What can be ordered comes before what only has to be waited for, but for one of several ways that was taken already.
Destination part_of(const MissionLogic::Condition& asked) {
    const bool one_will_do = asked.type() == "any";
    Destination first;
    for (MissionLogic::Condition part : asked.parts()) {
        if (MissionLogic::check_condition(part)) continue;
        const Destination aim = MissionAim::of(part);
        if (!aim.card.empty() || (one_will_do && is_rising(part))) return aim;
        if (first.empty()) first = aim;
    }
    return first;
}

}


Destination MissionAim::now() { return of(MissionLogic::active_step().condition); }

Destination MissionAim::of(const MissionLogic::Condition& asked) {
    const Text type = asked.type(), id = asked.id();
    if (type == "all" || type == "any") return part_of(asked);
    if (type == "system_scanned") return {"system", "scan", text::number(double(current_index()))};
    if (type == "flag" && asked.name() == "vessa_orbit") return world(current_index(), best_world(current_index(), false));
    if (type == "colony_exists") return asked.but_the_first() ? new_world(asked.ground()) : Destination{"colony"};
    if (type == "building" && !id.empty()) return building(id);
    if (type == "building" && asked.but_the_first()) return {"colony", "colony", ColonyLogic::keys().at(1).key()};
    if (type == "settlement_or_habitat") return building("habitat_module");
    if (type == "defense_ready") return defence(asked.real("min", 20));
    if (type == "fleet_role") return ship(asked.roles());
    if (type == "fleet_healthy" && FleetLogic::total_of(FleetLogic::DISABLED) == 0) return ship({});
    if (type == "visited") return flight();
    if (type == "natives_policy") return people();
    if (type == "landmark_visited") return landmark(asked.landmark());
    if (const int64_t star = star_of(asked); star >= 0) return flight(star);
    if (type == "survey_deep") return survey();
    if (type == "expedition") return {"fleet", "part", "expedition"};
    if (type == "asteroid_harvest") return rock();
    if (type == "doctrine_chosen") return {"hub", "section", "course"};
    if (type == "power_rank") return {"hub", "section", "power"};
    if (type == "weekly_claimed") return {"hub", "section", "weekly"};
    if (type == "story") return {"hub", "section", "story"};
    return {TipLogic::mission_screen({.condition = asked})};
}

int64_t MissionAim::star_of(const MissionLogic::Condition& asked) {
    if (asked.type() != "mega_discovered") return -1;

    const List stars = GalaxyGen::ensure();
    int64_t best = -1;
    double least = INFINITY;
    for (const MegaLogic::Structure& object : MegaLogic::objects()) {
        const double away = GalaxyGen::distance_ly(stars.at(0), stars.at(object.system));
        if (away < least) best = object.system, least = away;
    }
    return best;
}
