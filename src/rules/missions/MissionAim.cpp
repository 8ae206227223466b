#include "rules/missions/MissionAim.h"

#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/daily/DailyLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double SMALL_QUESTION = 0.15;                // of the price of the tech that one saves up for
constexpr double LONG_WORK = 180;                      // seconds from which on a speed-up is worth its while

int64_t here() { return SystemLogic::current_index(); }

// What has to be known first; a tier that is still closed opens with any other tech.
MissionAim tech(Text id) {
    for (List missing = ResearchLogic::missing_requires(id); !missing.empty(); missing = ResearchLogic::missing_requires(id)) id = missing.at(0).text();
    const Text other = ResearchLogic::check_start(id) == "tier_gate" ? ResearchLogic::plan_for(id) : Text();
    return {"research", "tech", other.empty() ? id : other};
}

Text first_colony() { return ColonyLogic::keys().at(0).text(); }

// The centre of a colony opens ground and buildings, as soon as Science knows how.
MissionAim core(const Text& key) {
    const ColonyLogic::CoreNeeds needs = ColonyLogic::core_requirements(key);
    if (!needs.tech_ok) return tech(needs.tech);
    return {"colony", "building", ColonyLogic::CC_ID};
}

MissionAim building(const Text& id) {
    const Text key = first_colony();
    if (key.empty()) return {"colony"};

    if (const Text wanted = ColonyLogic::tech_of(id); !wanted.empty() && ColonyLogic::building_code(key, id) == "need_tech") return tech(wanted);
    return ColonyLogic::building_step(id) > ColonyLogic::cc_level(key) ? core(key) : MissionAim{"colony", "building", id};
}

MissionAim ship(const List& roles) {
    MissionAim locked;
    for (Record ship : FleetLogic::ships()) {
        if (!ship.flag("buildable", true) || !(roles.empty() || roles.has(ship.text("role")))) continue;
        const List missing = FleetLogic::missing_nodes(ship.text("id"));
        if (missing.empty()) return {"fleet", "ship", ship.text("id")};
        if (locked.empty()) locked = tech(missing.at(0).text());
    }
    return locked.empty() ? MissionAim{"fleet"} : locked;
}

// The most habitable world on which people can land.
int64_t best_world(int64_t system) {
    int64_t best = -1, most = -1;
    const List bodies = SystemGen::ensure(system).list("bodies");
    for (int64_t body = 0; body < int64_t(bodies.size()); ++body) {
        const Text refusal = ColonyLogic::check_surface_found(system, body, true);
        if (!refusal.empty() && refusal != "need_orbit") continue;
        const int64_t comfort = Data::get_entry(bodies.at(body).record().text("id")).whole("habitability");
        if (comfort > most) best = body, most = comfort;
    }
    return best;
}

MissionAim world(int64_t system, int64_t body) {
    return body < 0 ? MissionAim{"system"} : MissionAim{"system", "body", Place{system, body}.key()};
}

MissionAim new_colony(const Record& asked) {
    if (!asked.flag("other_than_first")) return {"colony"};
    const int64_t body = best_world(here());
    return body < 0 ? MissionAim{"galaxy"} : world(here(), body);
}

// The nearest star that she can reach and has not seen yet; -1 for none.
int64_t next_star() {
    const List stars = GalaxyGen::ensure(), been = Sim::state().record("galaxy").list("visited");
    int64_t best = -1;
    double least = INFINITY;
    for (Record star : stars) {
        const int64_t index = star.whole("index");
        const double away = GalaxyGen::distance_ly(stars.at(here()), star);
        if (index == here() || been.has(index) || away >= least || !GalaxyLogic::check_route(index).empty()) continue;
        best = index, least = away;
    }
    return best;
}

// Without a star in reach, the tech that carries the ship further.
MissionAim flight(int64_t to = -1) {
    if (to < 0) to = next_star();
    const int64_t next = GalaxyLogic::research_nav() + 1;
    if (to < 0 || !GalaxyLogic::check_route(to).empty())
        for (Record node : ResearchLogic::techs())
            if (node.record("unlocks").whole("nav") == next) return tech(node.text("id"));
    return to < 0 ? MissionAim{"galaxy"} : MissionAim{"galaxy", "system", text::number(double(to))};
}

MissionAim landmark(const Text& name) {
    for (Record system : GalaxyGen::ensure())
        if (system.text("landmark") == name) return flight(system.whole("index"));
    return {"galaxy"};
}

// Of lairs or megastructures, the one next to home.
int64_t nearest(const List& places) {
    const List stars = GalaxyGen::ensure();
    int64_t best = -1;
    double least = INFINITY;
    for (Record place : places) {
        const double away = GalaxyGen::distance_ly(stars.at(0), stars.at(place.whole("system")));
        if (away < least) best = place.whole("system"), least = away;
    }
    return best;
}

// Surveys need the ship in the system; the first colony is the one that is asked about.
MissionAim survey() {
    const Place place = Place::of(first_colony());
    if (place.system < 0) return {"system"};
    if (place.system != here()) return {"galaxy", "system", text::number(double(place.system))};
    return world(place.system, place.body);
}

MissionAim part_of(const Record& asked) {
    for (Record part : asked.list("conditions"))
        if (!MissionLogic::check_condition(part)) return MissionAim::of(part);
    return {};
}

Record deep_cost(const Place& place) { return SurveyLogic::deep_cost(place.system, place.body); }

bool surveying() { return !Clock::tasks_of_kind(SurveyLogic::DEEP_KIND).empty(); }

bool survey_asked() { return MissionLogic::active_step().record("condition").text("type") == "survey_deep"; }

// What the mission and the colonies save up for: deck and small questions don't take it away from them.
Record saved_up() {
    Record needs;
    auto keep = [&](const Record& cost) {
        for (auto [id, amount] : cost) needs.set(id, std::max(needs.real(id), amount.real()));
    };
    if (const MissionAim aim = MissionAim::now(); aim.card == "building") keep(ColonyLogic::build_cost(aim.id));
    else if (aim.card == "ship") keep(FleetLogic::build_cost(aim.id));
    else if (survey_asked()) keep(deep_cost(Place::of(aim.id)));
    for (Text key : ColonyLogic::keys()) {
        const ColonyLogic::Step step = ColonyLogic::next_step(key);
        if (!step.building.empty()) keep(ColonyLogic::cost_at(step.building, step.level));
    }
    return needs;
}

bool can_spare(const Record& cost, const Record& needs) {
    for (auto [id, amount] : cost)
        if (Sim::get_resource(id) < amount.real() + needs.real(id)) return false;
    return true;
}

bool fits_on_deck(const Text& id, const Record& taken) {
    const VessaLogic::Size grid = VessaLogic::grid_size();
    const Text zone = VessaLogic::module_def(id).text("zone");
    for (int64_t y = 0; y < grid.h; ++y)
        for (int64_t x = 0; x < grid.w; ++x) {
            if (taken.has(VessaLogic::cell_key(x, y)) || VessaLogic::zone_at(x, y) != zone) continue;
            const Text refusal = VessaLogic::check_place(x, y, id);
            if (refusal.empty()) return true;
            if (refusal == "tech" || refusal == "slots" || refusal == "vessa_level") return false;
        }
    return false;
}

bool deck_can_grow() {
    if (ColonyLogic::keys().empty()) return false;     // nobody builds at home before there is a place to go
    const Record needs = saved_up(), taken = VessaLogic::occupancy();
    for (auto [anchor, module] : VessaLogic::deck().record("mods"))
        if (VessaLogic::check_upgrade(anchor).empty() &&
            can_spare(VessaLogic::module_cost(module.record().text("module"), VessaLogic::mod_level(anchor) + 1), needs)) return true;
    for (Record module : VessaLogic::modules())
        if (can_spare(VessaLogic::module_cost(module.text("id")), needs) && fits_on_deck(module.text("id"), taken)) return true;
    return false;
}

// A speed-up for work that still takes a while.
bool haste_helps() {
    for (Record owned : ShopLogic::inventory_list())
        for (Record task : Clock::tasks())
            if (ShopLogic::effect_of(owned.text("id")).text("type") == "reduce" && Clock::task_remaining(task) >= LONG_WORK &&
                ShopLogic::check_use(owned.text("id"), {{"task", task.whole("id")}}).empty()) return true;
    return false;
}

// What only has to be taken.
struct Gift {
    const char* section;
    bool (*waits)();
};
constexpr Gift GIFTS[] = {
    {"inventory", [] { return ShopLogic::unopened_packs() > 0; }},
    {"daily", [] { return DailyLogic::claimable_count() > 0; }},
    {"weekly", [] { return WeeklyEvents::claimable_count() > 0; }},
    {"story", [] { return StoryLogic::unclaimed_count() > 0; }},
    {"boosters", haste_helps},
    {"shop", [] { return ShopLogic::check_daily().empty(); }},
};

// A star that nobody has seen, with a fare that leaves enough for the way back. The ship doesn't leave her mooring for it.
MissionAim star_to_see() {
    if (!SystemLogic::is_scanned(here())) return {"system", "scan", text::number(double(here()))};
    if (VessaOrbit::is_moving() || ColonyLogic::keys().empty() || (survey_asked() && !surveying())) return {};

    const List been = Sim::state().record("galaxy").list("visited");
    for (Record system : GalaxyGen::ensure()) {
        const int64_t index = system.whole("index");
        if (been.has(index) || !GalaxyLogic::can_travel(index).empty()) continue;
        if (Sim::get_resource("plasma") >= 2 * GalaxyLogic::cost_to(index).real("plasma")) return {"galaxy", "system", text::number(double(index))};
    }
    return {};
}

bool expedition_waits() {
    const Record group = ExpeditionLogic::auto_group();
    for (int64_t index = 0; !group.empty() && index < ExpeditionLogic::target_count(); ++index)
        if (ExpeditionLogic::check_send(index, group).empty()) return true;
    return false;
}

}


MissionAim MissionAim::of(const Record& asked) {
    const Text type = asked.text("type"), id = asked.text("id");
    if (type == "all" || type == "any") return part_of(asked);
    if (type == "system_scanned") return {"system", "scan", text::number(double(here()))};
    if (type == "flag" && asked.text("name") == "vessa_orbit") return world(here(), best_world(here()));
    if (type == "colony_exists") return new_colony(asked);
    if (type == "building" && !id.empty()) return building(id);
    if (type == "settlement_or_habitat") return building("habitat_module");
    if (type == "fleet_role") return ship(asked.list("roles"));
    if (type == "visited") return flight();
    if (type == "landmark_visited") return landmark(asked.text("name", "nexus"));
    if (const int64_t star = star_of(asked); star >= 0) return flight(star);
    if (type == "survey_deep") return survey();
    if (type == "expedition") return {"fleet", "part", "expedition"};
    if (type == "asteroid_harvest") return {"fleet", "part", "asteroids"};
    if (type == "doctrine_chosen" || type == "power_rank") return {"hub", "section", "power"};
    if (type == "weekly_claimed") return {"hub", "section", "weekly"};
    if (type == "story") return {"hub", "section", "story"};
    return {TipLogic::mission_screen({{"condition", asked}})};
}

int64_t MissionAim::star_of(const Record& asked) {
    const Text type = asked.text("type");
    if (type == "lair_visited" || type == "lair_stage") return nearest(PirateLogic::lairs());
    return type == "mega_discovered" ? nearest(MegaLogic::objects()) : -1;
}

MissionAim MissionAim::now() {
    const Record step = MissionLogic::active_step();
    return step.empty() ? MissionAim() : of(step.record("condition"));
}

Text MissionAim::wanted_tech() {
    if (const MissionAim aim = now(); aim.card == "tech") return aim.id;
    for (Text key : ColonyLogic::keys())
        if (const auto needs = ColonyLogic::core_requirements(key); !needs.tech_ok) return tech(needs.tech).id;
    return {};
}

// What somebody waits for, else the cheapest. While the wanted one is short of science, only small questions come before it.
Text MissionAim::idle_research() {
    if (int64_t(ResearchLogic::running_tasks().size()) >= ResearchLogic::slots()) return {};

    const Text wanted = wanted_tech();
    const bool saves_up = !wanted.empty() && ResearchLogic::task_of(wanted).empty();
    if (saves_up && ResearchLogic::check_start(wanted).empty()) return wanted;
    const double spare = Sim::get_resource("science") - saved_up().real("science");
    Text cheapest;
    double least = saves_up ? SMALL_QUESTION * ResearchLogic::cost_of(wanted).real("science") : 0;
    for (Record node : ResearchLogic::techs()) {
        const Text id = node.text("id");
        if (!ResearchLogic::check_start(id).empty()) continue;
        const double price = ResearchLogic::cost_of(id).real("science");
        if (price > spare) continue;
        if (price < least || (least == 0 && cheapest.empty())) cheapest = id, least = price;
    }
    return cheapest;
}

bool MissionAim::waits() {
    const MissionAim aim = now();
    const Text type = MissionLogic::active_step().record("condition").text("type");
    if (type == "colony_pop" || (type == "flag" && VessaOrbit::is_moving())) return true;
    if (type == "survey_deep" && surveying()) return true;
    if (type == "survey_deep" && aim.card == "body") {
        const Place place = Place::of(aim.id);
        return !SurveyLogic::check_deep(place.system, place.body).empty();
    }
    if (aim.card == "tech") return !ResearchLogic::check_start(aim.id).empty();
    if (aim.card != "building") return false;

    const Text key = first_colony();
    return !(aim.id == ColonyLogic::CC_ID ? ColonyLogic::can_begin(key, ColonyLogic::advised_step(key)) : ColonyLogic::building_code(key, aim.id).empty());
}

std::vector<MissionAim> MissionAim::meanwhile(size_t most) {
    std::vector<MissionAim> found;
    if (!Sim::started()) return found;

    auto colony_can = [] {
        for (Text key : ColonyLogic::keys())
            if (ColonyLogic::can_begin(key, ColonyLogic::advised_step(key))) return true;
        return false;
    };
    for (const Gift& gift : GIFTS)
        if (found.size() < most && gift.waits()) found.push_back({"hub", "section", gift.section});
    if (found.size() >= most) return found;
    if (const Text id = idle_research(); !id.empty()) found.push_back({"research", "tech", id});
    if (found.size() < most && colony_can()) found.push_back({"colony"});
    if (found.size() < most && expedition_waits()) found.push_back({"fleet", "part", "expedition"});
    if (const MissionAim star = found.size() < most ? star_to_see() : MissionAim(); !star.empty()) found.push_back(star);
    if (found.size() < most && deck_can_grow()) found.push_back({"ship"});
    if (found.size() < most && JournalLogic::summary().unread > 0) found.push_back({"hub", "section", "journal"});
    return found;
}
