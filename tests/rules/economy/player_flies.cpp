#include "tests/rules/economy/player.h"

#include "base/text.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/research/AncientLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <cmath>

namespace {

const List WAITING = List::of("", "need_orbit", "capturing", "busy", "resources");   // for a world
using NativesLogic::Policy;
constexpr Policy PEACE[] = {Policy::Alliance, Policy::Protectorate, Policy::Collaboration};

// The worlds that sister motherships orbit.
void settle_with_sisters() {
    for (const VessaFleetLogic::Vessa& sister : VessaFleetLogic::vessas()) {
        const int64_t system = sister.home();
        if (sister.main || system < 0) continue;
        for (int64_t body = 0; body < int64_t(SystemGen::ensure(system).list("bodies").size()); ++body)
            if (!CaptureLogic::start_capture({system, body}).empty()) return;
    }
}

// The nearest one, or the one farthest within reach.
int64_t new_system(int64_t here, bool far) {
    List systems = GalaxyGen::ensure(), visited = Sim::state().record("galaxy").list("visited");
    int64_t best = -1;
    double least = INFINITY;
    for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
        const double away = GalaxyGen::distance_ly(systems.at(here), systems.at(i)) * (far ? -1 : 1);
        if (away >= least || visited.has(i) || !GalaxyLogic::can_travel(i).empty()) continue;
        best = i;
        least = away;
    }
    return best;
}

// Where robbers sit again, else one after another: there is always something left to look into.
int64_t old_system(int64_t trip) {
    const List visited = Sim::state().record("galaxy").list("visited");
    for (Value system : visited)
        if (!FactionLogic::presence(system.whole()).empty() && GalaxyLogic::can_travel(system.whole()).empty()) return system.whole();
    return visited.at(trip % int64_t(visited.size())).whole(-1);
}

int64_t landmark(const Text& name) {
    for (Record system : GalaxyGen::ensure())
        if (system.text("landmark") == name) return system.whole("index");
    return -1;
}

// Where the mission sends him: to such a place next to home.
int64_t asked_place() {
    const Text type = asked().text("type");
    if (type == "landmark_visited") return landmark(asked().text("name"));

    const List stars = GalaxyGen::ensure();
    int64_t best = -1;
    double least = INFINITY;
    auto consider = [&](int64_t system) {
        const double away = GalaxyGen::distance_ly(stars.at(0), stars.at(system));
        if (away < least) best = system, least = away;
    };
    if (type == "mega_discovered")
        for (const MegaLogic::Structure& object : MegaLogic::objects()) consider(object.system);
    if (text::starts(type, "lair_"))
        for (const PirateLogic::Lair& lair : PirateLogic::lairs()) consider(lair.system);
    return best;
}

// Where lies something that the fleet would win?
int64_t prey() {
    for (const auto& [id, clan, system] : PirateLogic::lairs()) {
        if (PirateLogic::known(system) && PirateLogic::check_attack(id) == "away" && GalaxyLogic::can_travel(system).empty() &&
            PirateLogic::attack_forecast(id).win >= SAFE)
            return system;
    }
    for (const MegaLogic::Structure& object : MegaLogic::known_objects()) {
        const Text& id = object.id;
        if (MegaLogic::check_assault(id) == "wrong_system" && MegaLogic::win_chance(id) >= SAFE &&
            GalaxyLogic::can_travel(object.system).empty())
            return object.system;
    }
    return -1;
}

// The strongest that can be paid for, else the cheapest.
Text best_of(const Text& role) {
    Text ready, first_wish;
    for (const FleetLogic::Ship& ship : FleetLogic::ships_of(named(role, FleetLogic::Role::None))) {
        const Text id = ship.id, code = FleetLogic::check_build(id);
        if (code.empty()) ready = id;
        else if (first_wish.empty() && (code == "resources" || code == "materials")) first_wish = id;
    }
    return ready.empty() ? first_wish : ready;
}

// What ships of a role do together, those on order too. Whoever doesn't fight counts for one.
double strength_of(const Text& role) {
    double sum = 0;
    for (const FleetLogic::Ship& ship : FleetLogic::ships_of(named(role, FleetLogic::Role::None)))
        sum += double(FleetLogic::count(ship.id) + FleetLogic::pending_count(ship.id)) * (ship.atk > 0 ? ship.atk : 1);
    return sum;
}

// A fleet sees and earns first, then it arms where it is weakest.
Text next_ship() {
    for (const char* role : {"scout", "collector", "transport", "recon", "miner"}) {
        const bool useful = role != Text("collector") || FleetLogic::has_known_belt(GalaxyLogic::current_index());
        if (const Text ship = best_of(role); useful && strength_of(role) == 0 && !ship.empty()) return ship;
    }
    Text weakest;
    double least = INFINITY;
    for (const char* role : {"heavy", "lance", "agile"})
        if (const Text ship = best_of(role); !ship.empty() && strength_of(role) < least) {
            weakest = ship;
            least = strength_of(role);
        }
    return weakest;
}

}


std::set<int64_t> settled_systems() {
    std::set<int64_t> systems;
    for (Place colony : ColonyLogic::keys()) systems.insert(ColonyLogic::get_colony(colony).whole("system"));
    return systems;
}

// How much a place offers of what he has no source of.
int64_t Player::novelty(const List& resources) const {
    int64_t found = 0;
    for (Text id : resources) found += income_.real(id) <= 0 ? 1 + 2 * int64_t(lacking_.count(id)) : 0;
    return found;
}

// Takes one world after the other, those with something new first. False when there is none left for him here: the Vessa
// takes longer to settle down each time, and nobody waits for days.
bool Player::settle(int64_t here) {
    List bodies = SystemGen::ensure(here).list("bodies");
    std::vector<std::pair<int64_t, int64_t>> order;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        order.push_back({-novelty(ColonyLogic::body_groups(bodies.at(i).record().text("id"))), i});
    std::stable_sort(order.begin(), order.end());
    for (auto& [rank, index] : order) {
        const Text code = CaptureLogic::check_capture({here, index});
        if (!WAITING.has(code)) continue;
        if (code.empty()) CaptureLogic::start_capture({here, index});
        if (code == "need_orbit") {
            if (VessaOrbit::next_deploy_seconds({here, index}) > VessaOrbit::DEPLOY_CONFIRM_SECONDS) continue;
            if (!VessaOrbit::is_moving()) VessaOrbit::start_move({here, index});
        }
        return true;
    }
    return false;
}

void Player::expand() {
    const int64_t here = GalaxyLogic::current_index();
    if (GalaxyLogic::is_traveling()) return;
    if (!SystemLogic::is_scanned(here)) {
        SystemLogic::start_scan(here);
        return;
    }
    const Places colonies = ColonyLogic::keys();
    if (colonies.empty()) {
        int64_t index = -1;
        for (Record body : SystemGen::ensure(here).list("bodies")) {
            ++index;
            if (!ColonyLogic::is_habitable(body.text("id"))) continue;
            if (ColonyLogic::found({here, index}).empty() && !VessaOrbit::is_moving())
                VessaOrbit::start_move({here, index});
            return;
        }
    }
    const bool ready = ColonyLogic::cc_level(colonies.back()) >= (habits_.wants_everything ? 2 : 3);
    if ((ready && settle(here)) || !CaptureLogic::section().empty() || VessaOrbit::is_moving()) return;

    if (ready) settle_with_sisters();

    const int64_t home = ColonyLogic::get_colony(colonies.at(0)).whole("system");
    if (!settled_systems().count(here)) {
        GalaxyLogic::start_travel(home);
    } else if (Clock::base_seconds() > travelled_at_ + (habits_.wants_everything ? 0.1 : 1) * DAY) {
        int64_t goal = asked_place();
        if (goal < 0) goal = prey();
        if (goal < 0 || !GalaxyLogic::can_travel(goal).empty()) goal = new_system(here, ++trips_ % 3 == 0);
        if (goal < 0 && habits_.wants_everything) goal = old_system(trips_);
        GalaxyLogic::start_travel(goal);
        travelled_at_ = Clock::base_seconds();
    }
}

// Other stars are visited for themselves, too.
void Player::survey() {
    const int64_t here = GalaxyLogic::current_index(), count = int64_t(SystemGen::ensure(here).list("bodies").size());
    for (int64_t body = 0; body < count; ++body) {
        const int64_t begun = diary.begun;
        NativesLogic::start_study({here, body});
        MoonLogic::start_survey({here, body});
        SurveyLogic::start_deep({here, body});
        OrbitalSurvey::start({here, body});
        ScoutLogic::send({here, body});
        SurveyLogic::start_bio({here, body});
        for (NativesLogic::Policy policy : PEACE)
            if (!NativesLogic::start_policy({here, body}, policy).empty()) break;
        if (diary.begun > begun && !habits_.wants_everything) break;
    }
    for (Record object : AncientLogic::objects()) AncientLogic::start_chain(object.text("id"));
}

void Player::build_ships() {
    for (int64_t tier = AsteroidLogic::MAX_TIER; tier > 0; --tier)
        if (AsteroidLogic::harvesters() < 2) AsteroidLogic::build_harvester(tier);
    if (asks_for("fleet_role")) FleetLogic::start_build(best_of(asked().list("roles").at(0)));
    if (asks_for("fleet_healthy")) FleetLogic::start_build(best_of("scout"));
    const double purse = habits_.wants_everything ? 0.6 : 0.35;
    for (int64_t n = 0; n < (habits_.wants_everything ? 4 : 1); ++n) {
        const Text ship = next_ship();
        if (ship.empty() || FleetLogic::build_cost(ship).real("metal") > purse * Sim::get_resource("metal")) break;
        if (FleetLogic::start_build(ship).empty()) {
            if (FleetLogic::check_build(ship) == "resources" || FleetLogic::check_build(ship) == "materials")
                wait_for(FleetLogic::build_cost(ship));
            break;
        }
    }
}

void Player::send_ships() {
    for (int64_t i = 0; i < int64_t(ExpeditionLogic::targets().size()); ++i)
        ExpeditionLogic::send(i, ExpeditionLogic::auto_group());
    for (int64_t system : settled_systems()) {
        for (const AsteroidLogic::Rock& rock : AsteroidLogic::discovered(system)) AsteroidLogic::start_harvest(system, rock.id);
        AsteroidLogic::start_harvest_task({system, 0, AsteroidLogic::Goal::Debris});
        if (const CometLogic::Comet comet = CometLogic::active_visible(system); !comet.empty())
            AsteroidLogic::start_harvest_task({system, comet.n, AsteroidLogic::Goal::Comet});
    }
}

// Robbers and the swarm are driven off where the Vessa is, and scouts find out what a lair holds.
void patrol() {
    const int64_t here = GalaxyLogic::current_index();
    for (const auto& guest : FactionLogic::presence(here)) FactionLogic::start_hunt(here, guest.faction);
    FactionLogic::start_cleanse(here);
    FactionLogic::start_quest(here);
    for (const PirateLogic::Lair& lair : PirateLogic::lairs()) {
        const Text target = "lair:" + lair.id;
        if (!PirateLogic::known(lair.system) || ReconLogic::knowledge(target).scouted) continue;
        ReconLogic::send(target, 1);
    }
}

void fight(double chance) {
    for (const CyberLogic::Contact& contact : CyberLogic::contacts())
        if (CyberLogic::forecast(contact.id).win >= chance) CyberLogic::attack(contact.id);
    for (const PirateLogic::Lair& lair : PirateLogic::lairs())
        for (const Text id = lair.id;
             PirateLogic::check_attack(id).empty() && PirateLogic::attack_forecast(id).win >= chance;)
            if (!PirateLogic::attack_stage(id, FleetLogic::strike_group()).flag("ok")) break;
    for (auto [faction, base] : ThreatLogic::bases())
        if (ThreatLogic::check_strike(faction).empty() &&
            ThreatLogic::strike_preview(faction).win >= chance)
            ThreatLogic::start_strike(faction);
    for (const MegaLogic::Structure& object : MegaLogic::known_objects())
        if (const Text& id = object.id;
            MegaLogic::check_assault(id).empty() && MegaLogic::win_chance(id) >= chance)
            MegaLogic::start_assault(id);
    for (const NexusLogic::Site& site : NexusLogic::known_sites())
        for (const NexusLogic::Node& node : NexusLogic::site_nodes(site.id))
            if (NexusLogic::check_assault(node.id).empty() && NexusLogic::win_chance(node.id) >= chance) NexusLogic::start_assault(node.id);
}

// One world a visit. Who keeps his wits about him wins it, and brings home what the expedition could carry.
void Player::land() {
    const int64_t here = GalaxyLogic::current_index(), world = Worlds::available_planet(here);
    const Landing::Dossier dossier = Worlds::describe({here, world});
    if (dossier.empty() || dossier.won) return;
    Worlds::finish({here, world}, {.outcome = Landing::Outcome::Victory, .delivered = 24, .reserved_d2 = Worlds::VESSA_RESERVE_LIMIT});
    for (Landing::Branch branch : Landing::BRANCHES) Worlds::research(branch);
    ++diary.landings;
}
