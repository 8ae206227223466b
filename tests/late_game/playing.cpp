#include "tests/late_game/playing.h"

#include "base/clock.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/body/BodyLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace {

constexpr double BETWEEN_MOVES = 3600;
constexpr double GIFT = 400;             // of every resource, at each move

List bodies_here() {
    return SystemGen::ensure(GalaxyLogic::current_index()).list("bodies");
}

List shuffled(const List& items, Random& random) {
    const List order = Value(items).copy();
    random.shuffle(order);
    return order;
}

// Without gifts the first weeks would show little of the game.
void receive_gifts() {
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, GIFT);
}

void research(Random& random) {
    for (Text direction : Sim::DIRECTIONS)
        if (random.chance(0.5)) Sim::start_research(direction);
}

void improve_the_ship(Random& random) {
    List districts;
    for (auto [district, level] : Sim::state().record("ship").record("districts")) districts.append(district);
    for (Text district : shuffled(districts, random)) Sim::upgrade_district(district);
}

// The Vessa circles a body, founds a colony there and moves on.
void explore(Random& random) {
    int64_t here = GalaxyLogic::current_index(), count = int64_t(bodies_here().size());
    SystemLogic::start_scan(here);
    if (count == 0) return;

    int64_t body = random.whole(0, count - 1), circled = VessaOrbit::state().whole("body", -1);
    BodyLogic::start_scan(bodies_here().at(body).record().text("id"));
    SurveyLogic::start_deep({here, body});
    SurveyLogic::start_bio({here, body});
    OrbitalSurvey::start({here, body});
    MoonLogic::start_survey({here, body});
    NativesLogic::start_study({here, body});
    if (circled >= 0) ColonyLogic::found({here, circled}).key();
    if (circled < 0 || random.chance(0.05)) VessaOrbit::start_move({here, body});
}

void gather(Random& random) {
    int64_t here = GalaxyLogic::current_index();
    for (const AsteroidLogic::Rock& asteroid : AsteroidLogic::discovered(here)) AsteroidLogic::start_harvest(here, asteroid.id);
    List materials;
    for (const MaterialsLogic::Material& material : MaterialsLogic::all()) materials.append(material.id);
    for (Text material : shuffled(materials, random)) MaterialsLogic::start_craft(material);
    for (Text station : shuffled(StationLogic::own_ids(), random)) StationLogic::start_build({here, random.whole(-1, 8)}, station);
    for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i) ExpeditionLogic::send(i, ExpeditionLogic::auto_group());
    BiocodeLogic::start();
}

void meet(Random& random) {
    if (NpcEventLogic::has_pending() && !NpcEventLogic::choose(random.whole(0, 3)).ok) NpcEventLogic::walk_away();
    if (!FirstContactLogic::check()) return;
    for (const FirstContactLogic::Option& option : FirstContactLogic::options(FirstContactLogic::pending()))
        if (FirstContactLogic::choose(option.id).ok) return;
}

void build_colonies(Random& random) {
    for (Place colony : ColonyLogic::keys()) {
        List ids;
        for (const ColonyLogic::Building& building : ColonyLogic::buildings()) ids.append(building.id);
        for (Text id : shuffled(ids, random)) ColonyLogic::start_build(colony, ColonyLogic::probe_cell(colony, id), id);
        const int64_t row = random.whole(0, ColonyLogic::GRID - 1), column = random.whole(0, ColonyLogic::GRID - 1);
        ColonyLogic::start_upgrade(colony, {column, row});
    }
}

void build_ships(Random& random) {
    List ids;
    for (const FleetLogic::Ship& ship : FleetLogic::ships()) ids.append(ship.id);
    for (Text id : shuffled(ids, random)) FleetLogic::start_build(id);
}

void travel(Random& random) {
    if (random.chance(0.02)) GalaxyLogic::start_travel(random.whole(0, 50));
}

}


void Moment::come_back_after(double seconds) const {
    wall::pretend(at_ + seconds);
    Sim::adopt(state.copy(), clock_.copy());
    Economy::tick();
}


void let_time_pass(double seconds, double step) {
    for (double passed = 0; passed < seconds; passed += step) {
        wall::advance(step);
        Clock::advance_to_now();
        Economy::tick();
    }
}


void be_away(double seconds) {
    wall::advance(seconds);
    Clock::catch_up();
    Economy::tick();
}


void do_as_one_likes(Random& random) {
    for (auto* move : {research, improve_the_ship, explore, gather, meet, build_colonies, build_ships, travel}) move(random);
}

void play_eagerly(double days, int64_t player_seed, double step) {
    Random random(player_seed);
    for (double passed = 0; passed < days * 86400; passed += BETWEEN_MOVES) {
        receive_gifts();
        do_as_one_likes(random);
        let_time_pass(BETWEEN_MOVES, step);
    }
}
