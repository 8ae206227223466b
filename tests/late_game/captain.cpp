#include "tests/late_game/captain.h"

#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/late_game/playing.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR, VISIT = 15 * MINUTE, BETWEEN_LOOKS = 5 * MINUTE;
constexpr double VISITS[] = {8 * HOUR, 13 * HOUR, 20 * HOUR};   // of the day

const List POWER = List::of("power_fusion", "power_he3", "power_geothermal", "power_solar");
const List WATER = List::of("water_intake", "water_recycler");
const List BEDS = List::of("colony_settlement", "life_dome", "habitat_module");
const List FOOD = List::of("atmo_processor", "hydroponics", "med_bay", "water_recycler");
const List COMES_BY_ITSELF = List::of("metal", "water", "energy", "science", "plasma");

const List WAITING = List::of("", "need_orbit", "capturing", "busy", "resources");   // for a world

enum class Outcome { Begun, Saving, Hopeless };

// A building to put up, or one to raise.
struct Wish {
    Text id;
    ColonyLogic::Cell at = {};   // of the one to raise

    bool is_new() const { return !ColonyLogic::in_grid(at); }
};

void procure(const Record& cost);

// What keeps him from paying will be there in time, or he sees to it that it will.
Outcome wait_for(const Record& cost) {
    bool comes = true;
    for (auto [id, amount] : cost) comes = comes && (COMES_BY_ITSELF.has(id) || Sim::get_resource(id) >= amount.real());
    if (comes) return Outcome::Saving;

    procure(cost);
    return Outcome::Hopeless;
}

Outcome pursue(const Text& colony, const Wish& wish) {
    if (wish.is_new()) {
        Text code = ColonyLogic::building_code(colony, wish.id);
        ColonyLogic::Cell at = ColonyLogic::probe_cell(colony, wish.id);
        if (code == "resources") return wait_for(ColonyLogic::build_cost(wish.id));

        const ColonyLogic::Spot spot = ColonyLogic::find_placement(colony, at.x, at.y, wish.id);
        bool begun =
            !ColonyLogic::start_build(colony, spot.at.x, spot.at.y, wish.id, spot.turned).empty();
        return begun ? Outcome::Begun : Outcome::Hopeless;
    }
    Text code = ColonyLogic::check_upgrade(colony, wish.at.x, wish.at.y);
    if (code == "resources")
        return wait_for(ColonyLogic::cost_at(wish.id, ColonyLogic::level_at(colony, wish.at.x, wish.at.y) + 1));
    return ColonyLogic::start_upgrade(colony, wish.at.x, wish.at.y).empty() ? Outcome::Hopeless : Outcome::Begun;
}


// To have more of what these buildings give: raise one that stands, else put up another.
void add_more_of(const Text& colony, const List& ids, std::vector<Wish>& wishes) {
    for (Text id : ids)
        for (auto [at, cell] : ColonyLogic::get_colony(colony).record("cells"))
            if (cell.record().text("module") == id) wishes.push_back({id, ColonyLogic::parse_cell(at)});
    for (Text id : ids) wishes.push_back({id});
}

// What the game warns of.
struct Warnings {
    bool dark = EnergyLogic::output_per_min() < EnergyLogic::use_per_min() * 1.1;
    bool thirsty = StorageLogic::income_per_hour("water") <= 0;
};

void heed(const Warnings& warnings, const Text& colony, std::vector<Wish>& wishes) {
    Record now = ColonyLogic::stats(colony);
    if (warnings.dark && now.real("energy_gen") < now.real("energy_use") * 1.5) add_more_of(colony, POWER, wishes);
    if (warnings.thirsty) add_more_of(colony, WATER, wishes);

    double beds = now.real("pop_cap"), food = now.real("life_cap");
    if (now.real("work") < 1 && now.real("pop") >= std::min(beds, food) - 1)
        add_more_of(colony, food < beds ? FOOD : BEDS, wishes);
}

// Where the advice is "as you like" he likes what digs or thinks, dear things first, and then more beds.
void choose_freely(std::vector<Wish>& wishes) {
    std::vector<std::pair<double, Text>> by_price;
    for (Record entry : ColonyLogic::buildings())
        if (entry.text("category") == "extraction" || entry.text("category") == "research")
            by_price.emplace_back(-ColonyLogic::build_cost(entry.text("id")).real("metal"), entry.text("id"));
    std::stable_sort(by_price.begin(), by_price.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (auto& [metal, id] : by_price) wishes.push_back({id});
    wishes.push_back({"habitat_module"});
}

void raise_all(const Text& colony, std::vector<Wish>& wishes) {
    std::vector<std::pair<double, Wish>> by_price;
    for (auto [at, value] : ColonyLogic::get_colony(colony).record("cells")) {
        Record cell = value.record();
        Text id = cell.text("module");
        if (!id.empty())
            by_price.push_back({ColonyLogic::cost_at(id, cell.whole("level", 1) + 1).real("metal"),
                                {id, ColonyLogic::parse_cell(at)}});
    }
    std::stable_sort(by_price.begin(), by_price.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (auto& [metal, wish] : by_price) wishes.push_back(wish);
}

void follow_advice(const Text& colony, std::vector<Wish>& wishes) {
    const ColonyLogic::Step step = ColonyLogic::next_step(colony);
    const Text& id = step.building;
    if (step.raises()) wishes.push_back({id, step.at});
    if (step.builds()) wishes.push_back({id});
    if (step.kind == step.Max || (step.kind == step.Build && id.empty())) choose_freely(wishes);
    raise_all(colony, wishes);
}

void tend(const Text& colony, const Warnings& warnings) {
    while (ColonyLogic::slots_used(colony) < ColonyLogic::slots_total(colony)) {
        std::vector<Wish> wishes;
        heed(warnings, colony, wishes);
        follow_advice(colony, wishes);

        Outcome outcome = Outcome::Hopeless;
        for (size_t i = 0; i < wishes.size() && outcome == Outcome::Hopeless; ++i) outcome = pursue(colony, wishes[i]);
        if (outcome != Outcome::Begun) return;
    }
}


// Digs or makes what does not come by itself.
void procure(const Record& cost) {
    for (auto [id, amount] : cost) {
        double missing = amount.real() - Sim::get_resource(id);
        if (missing <= 0 || COMES_BY_ITSELF.has(id)) continue;
        if (MaterialsLogic::is_craftable(id)) {
            int64_t n = int64_t(std::ceil(missing));
            while (n > 1 && MaterialsLogic::check_craft(id, n) == "resources") n /= 2;
            if (MaterialsLogic::start_craft(id, n).empty() && MaterialsLogic::pending_task(id).empty())
                procure(MaterialsLogic::recipe(id));
            continue;
        }
        for (Record entry : ColonyLogic::buildings()) {
            Record effect = entry.record("effect");
            if (entry.text("category") != "extraction" ||
                !(effect.record("produces").has(id) || effect.record("mat_produces").has(id)))
                continue;
            for (Text colony : ColonyLogic::keys())
                if (ColonyLogic::building_code(colony, entry.text("id")).empty()) pursue(colony, {entry.text("id")});
        }
    }
}

// The first tech that keeps the way of the colonies closed.
Text obstacle() {
    for (Text colony : ColonyLogic::keys()) {
        const ColonyLogic::CoreNeeds needs = ColonyLogic::core_requirements(colony);
        if (!needs.tech_ok) return needs.tech;
        for (Text id : ColonyLogic::RECOMMEND_ORDER)
            if (ColonyLogic::building_step(id) <= ColonyLogic::cc_level(colony) && !ColonyLogic::building_unlocked(id))
                return ColonyLogic::tech_of(id);
    }
    return {};
}

// Science aside, is everything there?
bool is_within_reach(const Text& tech) {
    Text code = ResearchLogic::check_start(tech);
    if (!code.empty() && code != "science") return false;

    Record cost = ResearchLogic::cost_of(tech).shallow_copy();
    cost.erase("science");
    return Sim::can_afford(cost);
}

// New techs come before further levels of old ones.
Text cheapest_tech() {
    Text best;
    double least = INFINITY;
    for (Record tech : ResearchLogic::techs()) {
        Text id = tech.text("id");
        double science = ResearchLogic::cost_of(id).real("science") * (ResearchLogic::is_done(id) ? 10 : 1);
        if (science >= least || !is_within_reach(id)) continue;
        best = id;
        least = science;
    }
    return best;
}

void research() {
    for (Record tech : ResearchLogic::techs()) {
        Text code = ResearchLogic::check_start(tech.text("id"));
        if (code == "materials" || code == "resources") procure(ResearchLogic::cost_of(tech.text("id")));
    }
    while (int64_t(ResearchLogic::running_tasks().size()) < ResearchLogic::slots()) {
        Text wanted = ResearchLogic::plan_for(obstacle());
        if (wanted.empty() || !is_within_reach(wanted)) wanted = cheapest_tech();
        if (ResearchLogic::start(wanted).empty()) return;   // he saves for it
    }
}


int64_t green_world(int64_t system) {
    int64_t index = 0;
    for (Record body : SystemGen::ensure(system).list("bodies")) {
        if (ColonyLogic::is_habitable(body.text("id"))) return index;
        ++index;
    }
    return -1;
}

// Takes one world after the other. False when there is none left for him here.
bool settle(int64_t here) {
    int64_t index = -1;
    for (Record body : SystemGen::ensure(here).list("bodies")) {
        Text code = CaptureLogic::check_capture(here, ++index);
        if (code.empty()) CaptureLogic::start_capture(here, index);
        if (code == "need_orbit" && !VessaOrbit::is_moving()) VessaOrbit::start_move(here, index);
        if (WAITING.has(code)) return true;
    }
    return false;
}

int64_t nearest_new_system(int64_t here) {
    List systems = GalaxyGen::ensure(), visited = Sim::state().record("galaxy").list("visited");
    int64_t best = -1;
    double least = INFINITY;
    for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
        double away = GalaxyGen::distance_ly(systems.at(here), systems.at(i));
        if (away >= least || visited.has(i) || !GalaxyLogic::can_travel(i).empty()) continue;
        best = i;
        least = away;
    }
    return best;
}

void land(int64_t system, int64_t world) {
    if (ColonyLogic::found(system, world).empty() && !VessaOrbit::is_moving()) VessaOrbit::start_move(system, world);
}

void expand() {
    int64_t here = GalaxyLogic::current_index();
    if (GalaxyLogic::is_traveling()) return;
    if (!SystemLogic::is_scanned(here))
        SystemLogic::start_scan(here);
    else if (ColonyLogic::keys().empty())
        land(here, green_world(here));
    else if (ColonyLogic::cc_level(ColonyLogic::keys().at(0)) >= 2 && !settle(here))
        GalaxyLogic::start_travel(nearest_new_system(here));
}


// Surplus metal becomes ships, and ships look for what no ground gives.
void explore() {
    if (Sim::get_resource("metal") > 0.6 * StorageLogic::cap("metal"))
        for (Record ship : FleetLogic::ships()) FleetLogic::start_build(ship.text("id"));
    for (int64_t target = 0; target < int64_t(ExpeditionLogic::targets().size()); ++target)
        ExpeditionLogic::send(target, ExpeditionLogic::auto_group());
}

}


void Captain::play_through(double seconds) {
    for (double passed = 0; passed < seconds; passed += BETWEEN_LOOKS) {
        look_in();
        let_time_pass(BETWEEN_LOOKS, MINUTE);
        note_shortages();
    }
}

void Captain::live_until(double base_seconds) {
    auto be_away_until = [&](double time) {
        double away = std::min(time, base_seconds) - Clock::base_seconds();
        if (away > 0) let_time_pass(away, away);
    };
    while (Clock::base_seconds() < base_seconds) {
        double midnight = std::floor(Clock::base_seconds() / DAY) * DAY;
        for (double visit : VISITS) {
            if (Clock::base_seconds() > midnight + visit || midnight + visit >= base_seconds) continue;
            be_away_until(midnight + visit);
            note_shortages();
            play_through(VISIT);
        }
        be_away_until(midnight + DAY);
    }
}

void Captain::look_in() {
    research();
    expand();
    explore();
    Warnings warnings;
    for (Text colony : ColonyLogic::keys()) tend(colony, warnings);
}

void Captain::note_shortages() {
    thirsty += Sim::get_resource("water") <= 0;
    dark += Sim::get_resource("energy") <= 0;
}
