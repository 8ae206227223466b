// A running game with colonies as the test wants them.
#pragma once
#include "base/catalogue.h"
#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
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
        next_body_ = 0;
    }

    // Buildings are listed as "id" or "id:level" and stand in the order of the cells.
    Text colony(const Text& body, const std::vector<const char*>& buildings, int64_t level = 1) {
        Text key = ColonyLogic::key_for(0, next_body_++);
        Record cells{{"2,2", Record{{"module", "command_center"}, {"level", level}}}};
        int64_t at = 0;
        for (std::string_view building : buildings) {
            if (at == 14) ++at;
            size_t colon = building.find(':');
            int64_t of = colon == building.npos ? 1 : building[colon + 1] - '0';
            cells.set(ColonyLogic::cell_key(at % 6, at / 6), Record{{"module", building.substr(0, colon)}, {"level", of}, {"legacy_fp", true}});
            ++at;
        }
        ColonyLogic::colonies().set(key, Record{{"key", key}, {"system", 0}, {"body_index", next_body_ - 1}, {"body_id", body},
                                                {"name", body}, {"control", "life"}, {"habitable", ColonyLogic::is_habitable(body)},
                                                {"founded_at", Clock::base_seconds()}, {"last_tick_at", Clock::base_seconds()},
                                                {"cells", cells}, {"pending", Record()}, {"pop", 10}, {"hired", 0}});
        Sim::state_changed("colonies");
        return key;
    }

    void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }

    void play(double seconds, double step = 5) {
        for (double done = 0; done < seconds; done += step) {
            pass(std::min(step, seconds - done));
            Economy::tick();
        }
    }

    void hold(const Text& resource, double amount) { Sim::add_resource(resource, amount - Sim::get_resource(resource)); }

private:
    int64_t next_body_ = 0;
};
