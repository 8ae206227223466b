#include "tests/late_game/playing.h"

#include "base/clock.h"
#include "rules/body/BodyLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace {

constexpr double BETWEEN_MOVES = 1800;
constexpr double GIFT = 200;             // of every resource, at each move

List bodies_here() {
    return SystemGen::ensure(GalaxyLogic::current_index()).list("bodies");
}

List shuffled(const List& items, Random& random) {
    const List order = Value(items).copy();
    random.shuffle(order);
    return order;
}

// Without gifts the first weeks would show little of the game.
void receive_gifts(Random&) {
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

void explore(Random& random) {
    int64_t here = GalaxyLogic::current_index(), count = int64_t(bodies_here().size());
    SystemLogic::start_scan(here);
    if (count == 0) return;

    int64_t body = random.whole(0, count - 1);
    BodyLogic::start_scan(bodies_here().at(body).record().text("id"));
    SurveyLogic::start_deep(here, body);
    VessaOrbit::start_move(here, body);
    ColonyLogic::found(here, body);
}

void build_colonies(Random& random) {
    for (Text colony : ColonyLogic::keys()) {
        for (Record building : shuffled(ColonyLogic::buildings(), random)) {
            auto cell = ColonyLogic::probe_cell(colony, building.text("id"));
            ColonyLogic::start_build(colony, cell.x, cell.y, building.text("id"));
        }
        ColonyLogic::start_upgrade(colony, random.whole(0, ColonyLogic::GRID - 1), random.whole(0, ColonyLogic::GRID - 1));
    }
}

void build_ships(Random& random) {
    for (Record ship : shuffled(FleetLogic::ships(), random)) FleetLogic::start_build(ship.text("id"));
}

void travel(Random& random) {
    if (random.chance(0.1)) GalaxyLogic::start_travel(random.whole(0, 50));
}

}


void let_time_pass(double seconds, double step) {
    for (double passed = 0; passed < seconds; passed += step) {
        wall::advance(step);
        Clock::advance_to_now();
        Economy::tick();
    }
}


void play_eagerly(double days, int64_t player_seed, double step) {
    Random random(player_seed);
    for (double passed = 0; passed < days * 86400; passed += BETWEEN_MOVES) {
        for (auto* move : {receive_gifts, research, improve_the_ship, explore, build_colonies, build_ships, travel}) move(random);
        let_time_pass(BETWEEN_MOVES, step);
    }
}
