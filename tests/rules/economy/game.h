// A running game with colonies as the test wants them.
#pragma once
#include "base/catalogue.h"
#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <gtest/gtest.h>

class ColonyGame : public testing::Test {
protected:
    ColonyGame() {
        wall::pretend(1.9e9);
        new_game();
    }
    ~ColonyGame() override {
        reset_catalogues();
        wall::back_to_real();
    }

    void new_game() {
        Sim::new_game(7);
        Sim::state().set("systems", Record{{"0", Record{{"star_id", "star_g"}, {"scanned", true}, {"bodies", List()}}}});
    }

    // A world in the first system; its index.
    int64_t world(const Text& id, const Record& more = {}) {
        Record body{{"id", id}, {"name", id}, {"kind", "planet"}, {"radius_rel", 1.0}, {"moons_v", 9}};
        for (auto [name, value] : more) body.set(name, value);
        List bodies = Sim::state().record("systems").record("0").list("bodies");
        bodies.append(body);
        return int64_t(bodies.size()) - 1;
    }

    // A colony with these buildings, "id" or "id:level", one a cell.
    Text colony(const Text& world_id, const std::vector<const char*>& buildings, int64_t level = 1) {
        int64_t index = world(world_id), at = 0;
        Text key = ColonyLogic::key_for(0, index);
        Record cells{{"2,2", Record{{"module", ColonyLogic::CC_ID}, {"level", level}}}};
        for (std::string_view building : buildings) {
            if (at == 14) ++at;                        // the command centre stands there
            size_t colon = std::min(building.find(':'), building.size());
            int64_t of = colon < building.size() ? building[colon + 1] - '0' : 1;
            cells.set(ColonyLogic::cell_key(at % 6, at / 6),
                      Record{{"module", building.substr(0, colon)}, {"level", of}, {"legacy_fp", true}});
            ++at;
        }
        ColonyLogic::colonies().set(key, Record{{"key", key}, {"system", 0}, {"body_index", index}, {"body_id", world_id}, {"name", world_id},
                                                {"habitable", ColonyLogic::is_habitable(world_id)}, {"founded_at", Clock::base_seconds()},
                                                {"last_tick_at", Clock::base_seconds()}, {"cells", cells}, {"pending", Record()}, {"pop", 10}});
        Sim::state_changed("colonies");
        return key;
    }

    void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }

    void hold(const Text& resource, double amount) { Sim::add_resource(resource, amount - Sim::get_resource(resource)); }
};
