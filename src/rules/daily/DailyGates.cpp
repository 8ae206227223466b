#include "rules/daily/DailyGates.h"

#include "base/numbers.h"
#include "base/terms.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyMeasures.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <cmath>

namespace DailyGates {

using DailyLogic::Template;

namespace {

constexpr double HALF_A_DAY = 43200;
constexpr double POWER_SHARE = 0.05, LEAST_POWER = 5, NEAR_NEXT_RANK = 0.4;

// A refusal for want of means or of a free place is no obstacle: there is a whole day to get them.
bool payable(const Text& code) { return is_one_of(code, {"", "resources"}); }
bool buildable(const Text& code) { return is_one_of(code, {"", "resources", "slots"}); }
bool short_of_means(const Text& code) { return is_one_of(code, {"", "resources", "science", "materials"}); }

Record closed() { return Value().record(); }

template <class Items, class Test> bool any(const Items& items, Test test) {
    for (const auto& item : items)
        if (test(item)) return true;
    return false;
}

// Of the system where the player is.
template <class Test> bool any_body(Test test) {
    int64_t system = GalaxyLogic::current_index(), count = int64_t(SystemGen::ensure(system).bodies().size());
    for (int64_t i = 0; i < count; ++i)
        if (test(Place{system, i})) return true;
    return false;
}

// {name: one of the choices}
Record one_by_chance(const char* name, const List& choices, Random& random) {
    if (choices.empty()) return closed();
    return {{name, choices.at(random.whole(0, int64_t(choices.size()) - 1))}};
}

void add_once(List to, const Text& item) {
    if (!item.empty() && !to.has(item)) to.append(item);
}

// --- home

bool can_build(const Text& building) {
    return any(ColonyLogic::keys(), [&](Place at) { return buildable(ColonyLogic::building_code(at, building)); });
}

Record build_cat(const Template&, Random& random) {
    List categories, open;
    for (const ColonyLogic::Building& building : ColonyLogic::buildings()) add_once(categories, building.category);
    for (Text category : categories) {
        if (DailyMeasures::build_count(category) > 0) continue;
        auto can = [](const ColonyLogic::Building& building) { return can_build(building.id); };
        if (any(ColonyLogic::buildings_of(category), can)) open.append(category);
    }
    return one_by_chance("cat", open, random);
}

bool build_new() {
    const std::set<Text> built = DailyMeasures::built_types();
    return any(ColonyLogic::buildings(), [&](const ColonyLogic::Building& building) {
        return building.id != ColonyLogic::CC_ID && !built.contains(building.id) && can_build(building.id);
    });
}

// Some prices are more than the store can hold.
bool fits_in_store(const Record& cost) {
    for (auto [id, amount] : cost)
        if (const double most = StorageLogic::cap(id); most >= 0 && amount.real() > most) return false;
    return true;
}

// It stops at the last one that is asked for: with many colonies looking at all buildings takes long.
Record upgrade_bld(const Template& task, Random&) {
    int64_t missing = to_whole(task.target);
    for (Place at : ColonyLogic::keys())
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(at).buildings) {
            if (missing <= 0) return Record();
            missing -= !building.rising && buildable(ColonyLogic::check_upgrade(at, building.at)) &&
                       fits_in_store(ColonyLogic::upgrade_preview(at, building.at).cost);
        }
    return missing <= 0 ? Record() : closed();
}

// With all that comes in until then.
bool payable_today(const Record& cost, const Record& income) {
    for (auto [id, amount] : cost)
        if (Sim::get_resource(id) + income.real(id) * HALF_A_DAY / 3600 < amount.real()) return false;
    return fits_in_store(cost);
}

// She may be busy for days, or would be on arrival.
bool arrives_today(Place at) {
    return VessaOrbit::check_move(at).empty() && VessaOrbit::move_seconds(at) + VessaOrbit::next_deploy_seconds(at) < HALF_A_DAY;
}

bool found_colony() {
    return any_body([](Place at) {
        const Text code = ColonyLogic::check_surface_found(at);
        return payable(code) || (code == "need_orbit" && arrives_today(at));
    });
}

bool vessa_module() {
    return any(VessaLogic::modules_on_deck(), [](const Built& module) { return payable(VessaLogic::check_upgrade(module.at)); });
}

bool vessa_district() {
    for (auto [id, level] : Sim::state().record("ship").record("districts"))
        if (payable(VessaLogic::check_district(id))) return true;
    return false;
}

bool station_build() {
    int64_t system = GalaxyLogic::current_index();
    return any(StationLogic::stations(), [&](const StationLogic::Type& type) {
        const std::vector<Place> places = StationLogic::targets(system, type.id);
        return !places.empty() && payable(StationLogic::check_build(places.front(), type.id));
    });
}

bool harvester_build() { return short_of_means(AsteroidLogic::check_build_harvester()); }

// --- knowledge and power

// The branch that the player has neglected most.
Record research_branch(const Template& task, Random& random) {
    Text chosen;
    std::pair<int64_t, double> least;
    const Record income = StorageLogic::income_all();
    auto can_start_today = [&](const ResearchLogic::Tech& tech) {
        return short_of_means(ResearchLogic::check_start(tech.id)) && payable_today(ResearchLogic::cost_of(tech.id), income);
    };
    for (Text branch : ResearchLogic::branches()) {
        if (!task.branch.empty() && branch != task.branch) continue;
        const std::vector<ResearchLogic::Tech> techs = ResearchLogic::nodes_of(branch);
        if (std::none_of(techs.begin(), techs.end(), can_start_today)) continue;

        int64_t done = 0;
        for (const ResearchLogic::Tech& tech : techs) done += ResearchLogic::is_done(tech.id);
        std::pair<int64_t, double> place = {done, random.real()};
        if (!chosen.empty() && place >= least) continue;
        chosen = branch;
        least = place;
    }
    return chosen.empty() ? closed() : Record{{"branch", chosen}};
}

bool biocode() { return is_one_of(BiocodeLogic::check_start(), {"", "science", "materials"}); }

bool story_claim() { return StoryLogic::unclaimed_count() > 0; }

Record power_gain(const Template&, Random&) {
    double power = PowerLogic::total();
    if (power <= 0) return closed();
    return {{"target", int64_t(std::max(LEAST_POWER, std::ceil(power * POWER_SHARE)))}};
}

bool rank_up() {
    return PowerLogic::rank_index() < int64_t(PowerLogic::RANKS.size()) - 1 && PowerLogic::rank_progress() >= NEAR_NEXT_RANK;
}

// --- on the road

Record scan_new_type(const Template&, Random& random) {
    std::set<Text> known = DailyMeasures::scanned_ids();
    List unknown;
    for (Record body : SystemGen::ensure(GalaxyLogic::current_index()).list("bodies")) {
        Text id = body.text("id");
        if (body.flag("scanned") || known.contains(id) || !Data::has_entry(id)) continue;
        if (body.text("kind") != "belt" && Data::get_entry(id).text("class") != "structure") add_once(unknown, id);
    }
    return one_by_chance("id", unknown, random);
}

bool scan_system() {
    Record system = SystemGen::ensure(GalaxyLogic::current_index());
    return !system.flag("scanned") && system.whole("scan_task") <= 0;
}

bool jump_new() {
    return any(GalaxyGen::ensure(), [](const Record& star) {
        const int64_t to = star.whole("index");
        return !GalaxyLogic::been_to(to) && is_one_of(GalaxyLogic::can_travel(to), {"", "plasma"});
    });
}

Record expedition_kind(const Template&, Random& random) {
    Record group = ExpeditionLogic::auto_group();
    if (group.empty()) return closed();

    List kinds;
    for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i)
        if (ExpeditionLogic::check_send(i, group).empty()) add_once(kinds, ExpeditionLogic::target(i).kind);
    return one_by_chance("kind", kinds, random);
}

bool asteroid_harvest() {
    int64_t system = GalaxyLogic::current_index();
    return any(AsteroidLogic::discovered(system), [&](const AsteroidLogic::Rock& rock) {
        return AsteroidLogic::check_harvest(system, rock.id).empty();
    });
}

bool comet_harvest() {
    int64_t system = GalaxyLogic::current_index();
    const CometLogic::Comet comet = CometLogic::active_visible(system);
    return !comet.empty() && AsteroidLogic::check_harvest_task({system, comet.n, AsteroidLogic::Goal::Comet}).empty();
}

bool bio_survey() {
    return any_body([](Place at) { return short_of_means(SurveyLogic::check_bio(at)); });
}

bool deep_survey() {
    return any_body([](Place at) { return short_of_means(SurveyLogic::check_deep(at)); });
}

bool ruin_study() {
    return any_body([](Place at) { return short_of_means(NativesLogic::check_study(at)); });
}

bool moon_survey() {
    return any_body([](Place at) {
        Record system = SystemGen::ensure(at.system), body = system.list("bodies").at(at.body);
        if (!MoonLogic::is_target(body) || !(body.flag("scanned") || system.flag("scanned"))) return false;
        return !MoonLogic::is_surveyed(at) && MoonLogic::active_task(MoonLogic::SURVEY_KIND, at).empty();
    });
}

bool scout_send() {
    return ScoutLogic::free_count() > 0 &&
           any_body([](Place at) { return ScoutLogic::check_send(at).empty(); });
}

Record vessa_orbit(const Template&, Random&) {
    if (!any_body(arrives_today)) return closed();
    return {{"from", VessaOrbit::body_in(GalaxyLogic::current_index())}};
}

// --- ships

bool is_asked_for(const FleetLogic::Ship& ship) { return ship.role <= FleetLogic::Role::Lance && ship.role != FleetLogic::Role::Harvester; }

int64_t best_tier() {
    int64_t best = 0;
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (is_asked_for(ship) && FleetLogic::count(ship.id) > 0) best = std::max(best, ship.tier);
    return best;
}

Record ship_between(int64_t lowest, int64_t highest, Random& random) {
    const Record income = StorageLogic::income_all();
    List open;
    for (const FleetLogic::Ship& ship : FleetLogic::ships()) {
        if (!is_asked_for(ship) || ship.tier < lowest || ship.tier > highest) continue;
        if (FleetLogic::count(ship.id) + FleetLogic::pending_count(ship.id) > 0 || !payable(FleetLogic::check_build(ship.id))) continue;
        if (payable_today(FleetLogic::build_cost(ship.id), income)) add_once(open, ship.id);
    }
    return one_by_chance("id", open, random);
}

Record ship_new(const Template&, Random& random) { return ship_between(0, best_tier() + 1, random); }

Record ship_tier(const Template&, Random& random) {
    int64_t best = best_tier();
    return best < 1 ? closed() : ship_between(best + 1, best + 1, random);
}

bool repair() {
    if (FleetLogic::total_of(FleetLogic::DAMAGED) <= 0) return false;
    for (auto [id, count] : FleetLogic::counts(FleetLogic::DAMAGED))
        if (count.whole() > 0 && payable(FleetLogic::check_repair(id))) return true;
    return false;
}

// --- others

// Those who have had their answer once don't count again.
bool npc_reply() { return NpcEventLogic::has_pending() && NpcEventLogic::choice_made(NpcEventLogic::pending()).empty(); }

bool first_contact() { return FirstContactLogic::has_pending() || !FirstContactLogic::next_candidate().empty(); }

bool diplomacy() { return any_body(DailyGates::open_to_terms); }

bool hostile_op() {
    int64_t system = GalaxyLogic::current_index();
    return any(FactionLogic::presence(system), [&](const FactionLogic::Presence& here) {
        bool swarm = here.kind == FactionLogic::Kind::Biomorph;
        return payable(swarm ? FactionLogic::check_cleanse(system) : FactionLogic::check_hunt(system, here.faction));
    });
}

bool faction_trade() {
    int64_t system = GalaxyLogic::current_index();
    if (FactionLogic::present(system, "cyb_traders").empty()) return false;
    for (int64_t i = 0; i < int64_t(FactionLogic::offers().size()); ++i)
        if (payable(FactionLogic::check_trade(system, i))) return true;
    return false;
}

bool truce() {
    int64_t system = GalaxyLogic::current_index();
    return any(FactionLogic::presence(system), [&](const FactionLogic::Presence& here) {
        return payable(FactionLogic::check_bribe(system, here.faction));
    });
}

bool hire_mercs() {
    if (FactionLogic::mercs_left() > 0 || ColonyLogic::keys().empty()) return false;
    return any(FactionLogic::presence(GalaxyLogic::current_index()), [](const FactionLogic::Presence& here) {
        return here.kind == FactionLogic::Kind::Pirate && payable(FactionLogic::check_hire_mercs(here.faction, 1));
    });
}


using Gate = Record (*)(const Template& task, Random& random);

// Of a task that is about nothing in particular.
template <bool (*possible)()> Record plain(const Template&, Random&) { return possible() ? Record() : closed(); }

constexpr std::pair<const char*, Gate> GATES[] = {
    {"build_cat", build_cat},                         {"build_new", plain<build_new>},
    {"upgrade_bld", upgrade_bld},                     {"found_colony", plain<found_colony>},
    {"vessa_module", plain<vessa_module>},            {"vessa_district", plain<vessa_district>},
    {"station_build", plain<station_build>},          {"harvester_build", plain<harvester_build>},
    {"research_branch", research_branch},             {"biocode", plain<biocode>},
    {"story_claim", plain<story_claim>},              {"power_gain", power_gain},
    {"rank_up", plain<rank_up>},                      {"scan_new_type", scan_new_type},
    {"scan_system", plain<scan_system>},              {"jump_new", plain<jump_new>},
    {"expedition_kind", expedition_kind},             {"asteroid_harvest", plain<asteroid_harvest>},
    {"comet_harvest", plain<comet_harvest>},          {"bio_survey", plain<bio_survey>},
    {"deep_survey", plain<deep_survey>},              {"ruin_study", plain<ruin_study>},
    {"moon_survey", plain<moon_survey>},              {"scout_send", plain<scout_send>},
    {"vessa_orbit", vessa_orbit},                     {"ship_new", ship_new},
    {"ship_tier", ship_tier},                         {"repair", plain<repair>},
    {"npc_reply", plain<npc_reply>},                  {"first_contact", plain<first_contact>},
    {"diplomacy", plain<diplomacy>},                  {"hostile_op", plain<hostile_op>},
    {"faction_trade", plain<faction_trade>},          {"truce", plain<truce>},
    {"hire_mercs", plain<hire_mercs>},
};

}


Record open(const Template& task, Random& random) {
    for (const auto& [kind, open] : GATES)
        if (task.kind == kind) return open(task, random);
    return closed();
}

bool open_to_terms(Place at) {
    if (!NativesLogic::has_living_civ(at) || NativesLogic::has_terms(NativesLogic::status(at))) return false;
    return any(NativesLogic::policies(), [at](NativesLogic::Policy policy) {
        return !NativesLogic::is_violent(policy) && payable(NativesLogic::check_policy(at, policy));
    });
}

}
