// Everything built around the colonies: moons at work, stations, half rings, arcs of collectors, asteroids on the way.
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/space/StationLogic.h"
#include "tests/late_game/late_game.h"

#include <set>

namespace {

constexpr int64_t MOONS_EACH = 3, RINGS = 5, ORBITALS = 10;

std::set<int64_t> colonised() {
    std::set<int64_t> systems;
    for (Place at : ColonyLogic::keys()) systems.insert(at.system);
    return systems;
}

void settle_moon(int64_t system, int64_t body, Random& random) {
    const double now = Clock::base_seconds();
    Record buildings;
    for (Text id : MoonLogic::building_ids())
        if (id != MoonLogic::TERMINAL && random.chance(0.5)) buildings.set(id, Record{{"level", random.whole(1, 4)}});
    MoonLogic::section().set(
        Place{system, body}.key(),
        Record{{"surveyed", true},
               {"composition", MoonLogic::composition({system, body})},
               {"terminal", Record{{"level", random.whole(1, 5)}, {"last_tick_at", now - random.real(0, 60)}}},
               {"b", buildings},
               {"bt", Record()}});
}

void put_station(const char* id, int64_t system, int64_t body, int64_t level) {
    StationLogic::entries(system).set(StationLogic::uid(id, body),
                                      Record{{"id", id}, {"body", body}, {"level", level}, {"task", 0}, {"target", 0}});
}

void put_orbital(int64_t system, int64_t body, Random& random) {
    const double now = Clock::base_seconds();
    OrbitalLogic::section().record("st").set(Place{system, body}.key(),
                                             Record{{"level", random.whole(1, 3)},
                                                    {"build", Record()},
                                                    {"tick_at", now - random.real(0, 60)},
                                                    {"res", Record()},
                                                    {"drawn", Record()},
                                                    {"mined", Record()},
                                                    {"synced", false}});
}

void build_around(int64_t system, Random& random) {
    int64_t moons = MOONS_EACH, body = 0;
    for (Record here : SystemGen::ensure(system).list("bodies")) {
        if (here.text("kind") == "moon" && moons > 0) {
            settle_moon(system, body, random);
            --moons;
        }
        if (StationLogic::is_giant({system, body}) || here.text("kind") == "belt")
            put_station("sp_harvester_dock", system, body, random.whole(2, 5));
        if (OrbitalLogic::count() < ORBITALS && !OrbitalLogic::open_resources({system, body}).empty())
            put_orbital(system, body, random);
        ++body;
    }
}

void build(Random& random) {
    int64_t rings = RINGS;
    for (int64_t system : colonised()) {
        build_around(system, random);
        if (rings-- > 0)
            StationLogic::section().record("ring").set(text::number(system),
                                                       Record{{"level", random.whole(1, 5)},
                                                              {"target", 0},
                                                              {"task", 0},
                                                              {"last_tick_at", Clock::base_seconds()}});
        AsteroidLogic::field_entry(system).set("since", 0.0);
    }
    for (Place at : ColonyLogic::keys())
        put_station("sp_defense", at.system, at.body, random.whole(1, 4));
    StationLogic::section().set("tick_at", Clock::base_seconds());

    FleetLogic::add_ships("harvester_3", 4);
    AsteroidLogic::advance();
    for (int64_t system : colonised()) AsteroidLogic::start_harvest(system, 0);
}

const late_game::Part part(late_game::Turn::Facilities, "facilities", build);

}
