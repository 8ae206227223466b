// A new game with a small fleet to try the rules on.
#pragma once
#include "rules/fleet/FleetLogic.h"
#include "tests/playing.h"

class FleetGame : public Playing {
protected:
    FleetGame() : Playing(5) {}

    // As the ships of a saved game.
    void own(const char* ships) {
        Sim::state().set("fleet", read_json(ships));
        FleetLogic::section().set("last_tick_at", Clock::base_seconds());
    }
    // The system where the game begins, with these bodies.
    Record bodies(const char* list) {
        List all = read_json(list).list();
        for (Record body : all) body.set("moons_v", 9);
        Record system{{"name", "Here"},
                      {"star_id", "star_g"},
                      {"star", Record{{"kind", "star"}, {"lum", 1.0}}},
                      {"scanned", true},
                      {"bodies", all}};
        Sim::state().set("systems", Record{{"0", system}});
        return system;
    }
    // The same game, taken up again after a while.
    void come_back_after(double seconds) {
        Record state = Sim::state().copy(), clock = Clock::to_dict();
        wall::advance(seconds);
        Sim::adopt(read_json(write_json(state)), read_json(write_json(clock)));
    }
    void grant(const char* resources) {
        for (auto [id, amount] : read_json(resources).record()) Sim::state().record("resources").set(id, amount.real());
    }
    Record fleet() { return FleetLogic::section(); }
    std::string fleet(const char* part) { return write_json(fleet().get(part)); }
};
