// A running game whose first system gets the planets that a test wants.
#pragma once
#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"

#include <gtest/gtest.h>

class PlanetGame : public testing::Test {
protected:
    PlanetGame() {
        wall::pretend(1.9e9);
        Sim::new_game(7);
        for (const char* resource : {"metal", "water", "energy", "science"}) hold(resource, 100000);
    }
    ~PlanetGame() override { wall::back_to_real(); }

    // Scanned, the size of Earth, 1 AU out. `more` sets or replaces fields.
    static int64_t planet(const Text& id, const Record& more = {}) {
        Record body{{"id", id},        {"name", "World"}, {"kind", "planet"}, {"parent", -1}, {"orbit_au", 1.0},
                    {"phase", 0.0},    {"radius_rel", 1.0}, {"scanned", true}};
        for (auto [name, value] : more) body.set(name, value);
        List bodies = SystemGen::ensure(0).list("bodies");
        bodies.append(body);
        return int64_t(bodies.size()) - 1;
    }
    static Record body(int64_t index) { return ColonyLogic::body_info(0, index); }
    static Text key(int64_t index) { return ColonyLogic::key_for(0, index); }

    static void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }
    static void hold(const Text& resource, double amount) {
        Sim::add_resource(resource, amount - Sim::get_resource(resource));
    }
    static bool logged(const Text& key) {
        for (Record entry : Sim::state().list("log"))
            if (entry.text("key") == key) return true;
        return false;
    }
};
