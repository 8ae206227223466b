#include "tests/rules/economy/player.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

constexpr double OLD = 1000;   // times dearer seem further levels of what is known

// What the player can do more of, best first.
const List POWER = List::of("power_fusion", "power_he3", "power_geothermal", "power_solar");
const List WATER = List::of("water_intake", "water_recycler");
const List BEDS = List::of("colony_settlement", "life_dome", "habitat_module");
const List FOOD = List::of("atmo_processor", "hydroponics", "med_bay", "water_recycler");

// What stands, to be raised.
std::vector<Wish> cheapest_first(Place colony) {
    std::vector<std::pair<double, Wish>> by_price;
    for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
        if (!building.rising)
            by_price.push_back({ColonyLogic::cost_at(building.module, building.level + 1).real("metal"), {building.module, building.at}});
    std::stable_sort(by_price.begin(), by_price.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<Wish> wishes;
    for (auto& [metal, wish] : by_price) wishes.push_back(wish);
    return wishes;
}

// What digs or thinks, dear things first, then walls and beds.
std::vector<Text> as_he_likes() {
    std::vector<std::pair<double, Text>> by_price;
    for (const ColonyLogic::Building& building : ColonyLogic::buildings())
        if (building.digs() || building.category == "research")
            by_price.emplace_back(-ColonyLogic::build_cost(building.id).real("metal"), building.id);
    std::stable_sort(by_price.begin(), by_price.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<Text> ids;
    for (auto& [metal, id] : by_price) ids.push_back(id);
    ids.insert(ids.end(), {"turret", "habitat_module"});
    return ids;
}

// Help is on its way when one of these is being built or raised somewhere.
bool is_rising(const List& buildings) {
    for (Clock::Task task : Clock::tasks_of_kind("colony_build"))
        if (buildings.has(task.payload().get("module"))) return true;
    return false;
}

// What keeps a colony small, or the next building closed that the mission or the colony wants.
Text awaited_tech(Place colony) {
    if (const ColonyLogic::CoreNeeds needs = ColonyLogic::core_requirements(colony); !needs.tech_ok) return needs.tech;
    List wanted = asks_for("building") ? List::of(asked().text("id")) : List();
    for (Text id : ColonyLogic::RECOMMEND_ORDER) wanted.append(id);
    for (Text id : wanted)
        if (ColonyLogic::building_code(colony, id) == "need_tech" && !ColonyLogic::building_unlocked(id))
            return ColonyLogic::building(id).tech;
    return {};
}

bool place_module(const Text& id) {
    const CellSize grid = VessaLogic::grid_size();
    for (int64_t cell = 0; cell < grid.width * grid.height; ++cell)
        if (!VessaLogic::start_build({cell % grid.width, cell / grid.width}, id).empty()) return true;
    return false;
}

}


Player::Outcome Player::pursue(Place colony, const Wish& wish) {
    if (wish.is_new()) {
        const Text code = ColonyLogic::building_code(colony, wish.id);
        if (code == "resources") return wait_for(ColonyLogic::build_cost(wish.id));
        const Cell at = ColonyLogic::probe_cell(colony, wish.id);
        const ColonyLogic::Spot spot = ColonyLogic::find_placement(colony, at, wish.id);
        return ColonyLogic::start_build(colony, spot.at, wish.id, spot.turned).empty()
                   ? Outcome::Hopeless
                   : Outcome::Begun;
    }
    const Text code = ColonyLogic::check_upgrade(colony, wish.at);
    if (code == "resources")
        return wait_for(ColonyLogic::cost_at(wish.id, ColonyLogic::level_at(colony, wish.at) + 1));
    return ColonyLogic::start_upgrade(colony, wish.at).empty() ? Outcome::Hopeless : Outcome::Begun;
}

// Warnings come first, then the mission, then the advice, and last of all whatever can be raised.
std::vector<Wish> Player::wishes_for(Place colony) {
    std::vector<Wish> wishes, standing = cheapest_first(colony);
    auto more_of = [&](const List& ids) {
        for (Text id : ids)
            std::copy_if(standing.begin(), standing.end(), std::back_inserter(wishes),
                         [&](const Wish& wish) { return wish.id == id; });
        for (Text id : ids) wishes.push_back({id});
    };
    const ColonyLogic::Stats now = ColonyLogic::stats(colony);
    if (dark_ && !is_rising(POWER)) more_of(POWER);
    if (income_.real("water") <= 0 && !is_rising(WATER)) more_of(WATER);
    if (now.work < 1 && now.pop >= std::min(now.pop_cap, now.life_cap) - 1) more_of(now.life_cap < now.pop_cap ? FOOD : BEDS);

    if (asks_for("building") && asked().has("id")) wishes.push_back({asked().text("id")});
    if (asks_for("defense_ready")) wishes.push_back({"turret"});
    const ColonyLogic::Step step = ColonyLogic::next_step(colony);
    const Text& id = step.building;
    if (step.raises()) wishes.push_back({id, step.at});
    if (step.builds()) wishes.push_back({id});
    if (step.kind == step.Max || (step.kind == step.Build && id.empty()))
        for (const Text& choice : as_he_likes()) wishes.push_back({choice});
    wishes.insert(wishes.end(), standing.begin(), standing.end());
    return wishes;
}

void Player::tend(Place colony) {
    if (StorageLogic::fill("metal") < 0.3) ColonyLogic::start_scan(colony);     // else Science has better uses for the price
    while (int64_t(ColonyLogic::colony(colony).orders.size()) < ColonyLogic::slots_total(colony)) {
        Outcome outcome = Outcome::Hopeless;
        for (const Wish& wish : wishes_for(colony))
            if (outcome = pursue(colony, wish); outcome != Outcome::Hopeless) break;
        if (outcome != Outcome::Begun) return;
    }
}

void Player::tend_all() {
    const EnergyLogic::Balance energy = EnergyLogic::balance();
    dark_ = energy.output < energy.use * 1.1;
    for (Place colony : ColonyLogic::keys()) tend(colony);
}

// Towards the first tech that keeps the way of a colony or of the Vessa closed, else the cheapest new one; further levels of
// old ones only when nothing new can be paid for within reach.
Text Player::next_tech() {
    List obstacles;
    for (Place colony : ColonyLogic::keys()) obstacles.append(awaited_tech(colony));
    if (const Text tech = VessaLogic::catalogue()().list("levels").at(VessaLogic::vessa_level()).record().text("tech");
        !ResearchLogic::is_done(tech))
        obstacles.append(tech);
    for (Text obstacle : obstacles) {
        const Text step = obstacle.empty() ? Text() : ResearchLogic::plan_for(obstacle);
        const Text code = step.empty() ? Text("none") : ResearchLogic::check_start(step);
        if (code.empty()) return step;
        if (code == "science" && wait_for(ResearchLogic::cost_of(step)) == Outcome::Saving) return {};
    }
    Text best;
    double least = INFINITY;
    bool saving = false;
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) {
        const Text id = tech.id, code = ResearchLogic::check_start(id);
        const bool old = ResearchLogic::is_done(id),
                   dear = code == "science" || code == "materials" || code == "resources";
        if (dear && !old) saving = wait_for(ResearchLogic::cost_of(id)) == Outcome::Saving || saving;
        const double price = ResearchLogic::cost_of(id).real("science") * (old ? OLD : 1);
        if (!code.empty() || price >= least) continue;
        best = id;
        least = price;
    }
    const bool cheap = least / OLD < Sim::get_resource("science") / 20;
    return saving && !cheap && ResearchLogic::is_done(best) ? Text() : best;
}

void Player::research() {
    while (int64_t(ResearchLogic::running_tasks().size()) < ResearchLogic::slots())
        if (ResearchLogic::start(next_tech()).empty()) break;
    BiocodeLogic::start();
}

// A sister mothership takes a system of her own, where there is something new.
void Player::station(const Text& sister) {
    VessaFleetLogic::start_level(sister);
    if (VessaFleetLogic::vessa(sister).home() >= 0) return;
    int64_t best = -1, system = -1, body = -1;
    for (Value visited : Sim::state().record("galaxy").list("visited")) {
        List bodies = SystemGen::ensure(visited.whole()).list("bodies");
        for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
            const WorldClass world = PlanetControl::control_class({visited.whole(), i});
            if ((world != WorldClass::Ore && world != WorldClass::Life) ||
                !VessaFleetLogic::check_deploy(sister, {visited.whole(), i}).empty())
                continue;
            const int64_t value = novelty(ColonyLogic::body_groups(bodies.at(i).record().text("id")));
            if (value > best) best = value, system = visited.whole(), body = i;
        }
    }
    VessaFleetLogic::start_deploy(sister, {system, body});
}

void Player::improve_vessa() {
    if (const Text main = VessaFleetLogic::MAIN_ID; VessaFleetLogic::check_level(main) == "resources")
        wait_for(VessaFleetLogic::level_cost(main));
    else
        VessaFleetLogic::start_level(main);
    const double purse = (habits_.wants_everything ? 1 : 0.5) * Sim::get_resource("metal");
    for (const VessaLogic::Module& module : VessaLogic::modules()) {
        const Text id = module.id, place = fmt("%s at %d", id, VessaLogic::vessa_level());
        if (VessaLogic::module_cost(id).real("metal") > purse || !Sim::can_afford(VessaLogic::module_cost(id)) ||
            module.need_vessa > VessaLogic::vessa_level() || no_room_.count(place) > 0 ||
            (!module.need_tech.empty() && !ResearchLogic::is_done(module.need_tech)))
            continue;
        if (Clock::tasks_of_kind("vessa_build").size() >= size_t(VessaLogic::slots())) break;
        if (!place_module(id))
            no_room_.insert(place);
        else if (!habits_.wants_everything)
            break;
    }
    for (const VessaFleetLogic::Type& type : VessaFleetLogic::types()) VessaFleetLogic::construct(type.id);
    for (const VessaFleetLogic::Vessa& sister : VessaFleetLogic::vessas())
        if (!sister.main) station(sister.id);
    for (const Built& module : VessaLogic::modules_on_deck()) VessaLogic::start_upgrade(module.at);
    for (auto [district, level] : Sim::state().record("ship").record("districts").copy())
        Sim::upgrade_district(district);
}

// Stations need nobody below, so they stand wherever something new can be had.
void Player::build_stations() {
    for (Place at : OrbitalLogic::keys()) OrbitalLogic::start_upgrade(at);
    if (OrbitalLogic::count() >= OrbitalLogic::limit()) return;
    int64_t best = 0, system = -1, body = -1;
    for (Value visited : Sim::state().record("galaxy").list("visited"))
        for (int64_t i = 0; i < int64_t(SystemGen::ensure(visited.whole()).list("bodies").size()); ++i) {
            if (!OrbitalLogic::check_build({visited.whole(), i}).empty()) continue;
            List offered;
            for (auto [id, rate] : OrbitalLogic::open_resources({visited.whole(), i})) offered.append(id);
            if (const int64_t value = 1 + novelty(offered); value > best)
                best = value, system = visited.whole(), body = i;
        }
    OrbitalLogic::start_build({system, body});
}

void Player::build_in_space() {
    build_stations();
    for (int64_t system : settled_systems()) {
        int64_t begun = diary.begun;
        auto enough = [&] { return !habits_.wants_everything && diary.begun > begun; };
        const int64_t count = int64_t(SystemGen::ensure(system).list("bodies").size());
        for (int64_t body = 0; body < count && !enough(); ++body) {
            if (MoonLogic::check_building({system, body}, MoonLogic::TERMINAL) == "spaceport")
                pursue(MoonLogic::parent_colony({system, body}), {"landing_pad"});
            for (Text id : MoonLogic::building_ids()) MoonLogic::start_building({system, body}, id);
        }
        if (enough()) continue;
        for (const StationLogic::Type& type : StationLogic::stations())
            for (Place at : StationLogic::targets(system, type.id))
                if (!enough()) StationLogic::start_build(at, type.id);
        if (StarLogic::check_build(system) == "resources") wait_for(StarLogic::cost(system));
        StarLogic::start_build(system);
        HalfRingLogic::start_build(system);
    }
}
