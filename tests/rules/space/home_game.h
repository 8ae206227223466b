// A running game in its home system as the galaxy has made it, with colonies as the test wants them.
#pragma once
#include "base/catalogue.h"
#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <gtest/gtest.h>

class HomeGame : public testing::Test {
protected:
    HomeGame() {
        wall::pretend(1.9e9);
        new_game();
    }
    ~HomeGame() override {
        reset_catalogues();
        wall::back_to_real();
    }

    void new_game() {
        Sim::new_game(7);
        next_body_ = 0;
    }

    // On the next body of the system, whatever it is. Buildings are "id" or "id:level", one a cell.
    Text colony(const std::vector<const char*>& buildings, int64_t level = 1) {
        return colony_at(next_body_++, buildings, level);
    }

    Text colony_at(int64_t body, const std::vector<const char*>& buildings, int64_t level = 1) {
        Text key = ColonyLogic::key_for(0, body);
        Record cells{{"2,2", Record{{"module", ColonyLogic::CC_ID}, {"level", level}}}};
        int64_t at = 0;
        for (std::string_view building : buildings) {
            if (at == 14) ++at;   // the command centre stands there
            size_t colon = std::min(building.find(':'), building.size());
            int64_t of = colon < building.size() ? building[colon + 1] - '0' : 1;
            cells.set(ColonyLogic::cell_key(at % 6, at / 6),
                      Record{{"module", building.substr(0, colon)}, {"level", of}, {"legacy_fp", true}});
            ++at;
        }
        ColonyLogic::colonies().set(key, Record{{"key", key},
                                                {"system", 0},
                                                {"body_index", body},
                                                {"body_id", "b_earthlike"},
                                                {"name", "Home"},
                                                {"habitable", true},
                                                {"founded_at", Clock::base_seconds()},
                                                {"last_tick_at", Clock::base_seconds()},
                                                {"cells", cells},
                                                {"pending", Record()},
                                                {"pop", 10}});
        Sim::state_changed("colonies");
        return key;
    }

    void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }

    void hold(const Text& resource, double amount) {
        Sim::add_resource(resource, amount - Sim::get_resource(resource));
    }

private:
    int64_t next_body_ = 0;
};
