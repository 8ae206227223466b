#include "rules/missions/MissionAim.h"

#include "base/terms.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/daily/DailyGates.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/tutorial/TipLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <cmath>

namespace {

using GalaxyLogic::current_index;

constexpr const char* TITANIUM_MINE = "titanium_mine";
const List GROUND_CODES = List::of("need_resource", "need_habitable");     // another world has it
const List GROWTH_CODES = List::of("core_level", "area");                  // a higher command centre brings it

// What counts for and against a new world besides the time until people live there, in seconds.
constexpr double COMFORT = HOUR;                       // for each step in which it is more habitable
constexpr double NAMED = DAY / 3;                      // for ground at home, where the crew's texts look for it
constexpr double LONELINESS = DAY / 2;                 // against a scorched one, to which nobody comes
constexpr double FUELLING = DAY;                       // against one for whose flight the plasma has yet to come in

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

// Moons are reached from their planet, but for one that she is on her way to.
Place mooring_for(Place at) {
    const int64_t planet = SystemGen::body(at).parent();
    return planet < 0 || VessaOrbit::now().flies_to(at) ? at : Place{at.system, planet};
}

// Plasma for another star may come in while she is under way: that is no reason to turn round.
double seconds_to_star(int64_t star) {
    if (const GalaxyLogic::Voyage trip = GalaxyLogic::active_travel(); trip.to == star) return Clock::task_remaining(trip.task);
    if (star == current_index()) return GalaxyLogic::duration_to(star);
    const bool waits = VessaOrbit::is_moving() || is_one_of(GalaxyLogic::can_travel(star), {"busy", "plasma", "cost"});
    return GalaxyLogic::duration_to(star) + (waits ? FUELLING : 0);
}

// Until people live there; its star is so many seconds away.
double seconds_to_settle(Place at, double away) {
    const double mooring = VessaOrbit::is_orbiting(at) ? 0 : away + VessaOrbit::seconds_to_moor(mooring_for(at));
    return mooring + (CaptureLogic::stands_at_once(at) ? 0 : CaptureLogic::capture_seconds(at, CaptureLogic::is_hostile(at)));
}

double comfort(Place at) {
    const int64_t steps = Data::get_entry(SystemGen::body(at).id()).habitability();
    return StarInfluence::is_scorched(at) ? -LONELINESS : COMFORT * double(steps);
}

Destination flight(int64_t to = -1);

// With the order that is due there: to fly, to moor, then to settle.
Destination world(Place at) {
    if (VessaOrbit::is_orbiting(at)) return {"system", "base", at.key()};
    return at.system == current_index() ? Destination{"system", "orbit", mooring_for(at).key()} : flight(at.system);
}

// Where motherships are or have been, beginning here.
List known_stars() {
    List stars = GalaxyLogic::visited().copy();
    stars.insert(0, current_index());
    for (const VessaFleetLogic::Vessa& sister : VessaFleetLogic::vessas())
        if (sister.home() >= 0) stars.append(sister.home());
    return stars;
}

// The one that is had soonest. Where no world has the ground that is asked for, another will do: its moons come with it.
Destination new_world(const Text& ground = {}, bool habitable = false) {
    if (const Place at = CaptureLogic::landing_site(); !at.empty()) return world(at);      // one at a time, and lost by leaving
    if (ground.empty() && !SystemGen::ensure(current_index()).scanned()) return {"system"};             // who knows what is here
    Place best;
    double least = INFINITY;
    for (Value known : known_stars()) {
        const int64_t star = known.whole();
        const double away = seconds_to_star(star), named = !ground.empty() && star == 0 ? NAMED : 0;
        const Bodies bodies = SystemGen::ensure(star).bodies();
        for (Place at = {star, 0}; at.body < int64_t(bodies.size()); ++at.body) {
            const Text id = bodies.at(at.body).id();
            if (habitable && !ColonyLogic::is_habitable(id)) continue;
            if (!ground.empty() && !ColonyLogic::body_groups(id).has(ground)) continue;
            if (!can_settle(at)) continue;
            const double seconds = seconds_to_settle(at, away) - comfort(at) - named;
            if (seconds < least) best = at, least = seconds;
        }
    }
    if (!best.empty()) return world(best);
    return ground.empty() ? flight() : new_world({}, habitable);
}

// High levels take titanium, which nobody digs at first.
bool waits_for_titanium(Place at) {
    const ColonyLogic::Step step = ColonyLogic::next_step(at);
    const double price = step.raises() ? ColonyLogic::cost_at(step.building, step.level).real("titanium") : 0;
    return price > Sim::get_resource("titanium") && !MissionLogic::buildings().has(TITANIUM_MINE);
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
    if (!GROWTH_CODES.has(code)) return {"colony", "site", at.key() + "/" + id};
    return id != TITANIUM_MINE && waits_for_titanium(at) ? building(TITANIUM_MINE) : growth(at);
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
    if (place.empty()) return {"system"};
    return place.system == current_index() ? Destination{"system", "deep", place.key()} : flight(place.system);
}

// Rocks are seen where a long glass stands; the harvesters come along.
Destination rock() {
    if (!AsteroidLogic::has_scope(current_index()))
        for (Place at : ColonyLogic::keys())
            if (AsteroidLogic::has_scope(at.system)) return flight(at.system);
    return {"fleet", "part", "asteroids"};
}

// Terms are made from afar. Where everybody has been asked, other stars may have neighbours.
Destination people() {
    for (Value star : known_stars()) {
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
    if (type == "flag" && asked.name() == "vessa_orbit") return new_world();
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
