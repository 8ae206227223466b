// A running game whose first system gets the planets that a test wants.
#pragma once
#include "rules/core/Economy.h"
#include "rules/galaxy/SystemGen.h"
#include "tests/playing.h"

class PlanetGame : public Playing {
protected:
    PlanetGame() {
        for (const char* resource : {"metal", "water", "energy", "science"}) hold(resource, 100000);
    }

    // Scanned, the size of Earth, 1 AU out. `more` sets or replaces fields.
    static int64_t planet(const Text& id, const Record& more = {}) {
        Record body{{"id", id},        {"name", "World"}, {"kind", "planet"}, {"parent", -1}, {"orbit_au", 1.0},
                    {"phase", 0.0},    {"radius_rel", 1.0}, {"scanned", true}};
        for (auto [name, value] : more) body.set(name, value);
        List bodies = SystemGen::ensure(0).list("bodies");
        bodies.append(body);
        return int64_t(bodies.size()) - 1;
    }
    static Record body(int64_t index) { return SystemGen::body({0, index}); }
    static Place key(int64_t index) { return Place{0, index}; }
    static bool logged(const Text& key) {
        for (Record entry : Sim::state().list("log"))
            if (entry.text("key") == key) return true;
        return false;
    }
};
