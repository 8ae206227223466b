// A running game with colonies as the test wants them.
#pragma once
#include "tests/playing.h"

class ColonyGame : public Playing {
protected:
    ColonyGame() { clear_system(); }

    void new_game() {
        Sim::new_game(7);
        clear_system();
    }

    // A world in the first system; its index.
    int64_t world(const Text& id, const Record& more = {}) {
        Record body{{"id", id}, {"name", id}, {"kind", "planet"}, {"radius_rel", 1.0}, {"moons_v", 9}};
        for (auto [name, value] : more) body.set(name, value);
        List bodies = Sim::state().record("systems").record("0").list("bodies");
        bodies.append(body);
        return int64_t(bodies.size()) - 1;
    }

    Place colony(const Text& world_id, const std::vector<const char*>& buildings, int64_t level = 1) {
        return settle(world(world_id), world_id, buildings, level);
    }

private:
    static void clear_system() {
        Sim::state().set("systems", Record{{"0", Record{{"star_id", "star_g"}, {"scanned", true}, {"bodies", List()}}}});
    }
};
