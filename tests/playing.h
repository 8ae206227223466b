// A running game that a test plays. Time passes only when the test says so.
#pragma once
#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <gtest/gtest.h>

class Playing : public testing::Test {
protected:
    explicit Playing(int64_t seed = 7) { begin(seed); }

    static void begin(int64_t seed = 7) {
        wall::pretend(1.9e9);
        Sim::new_game(seed);
    }

    static void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }
    static void hold(const Text& resource, double amount) { Sim::add_resource(resource, amount - Sim::get_resource(resource)); }

    // A colony on a body of the first system. Buildings are "id" or "id:level", one a cell.
    static Place settle(int64_t body, const Text& body_id, const std::vector<const char*>& buildings, int64_t level) {
        const Place home = Place{0, body};
        Record cells{{"2,2", Record{{"module", ColonyLogic::CC_ID}, {"level", level}}}};
        int64_t at = 0;
        for (std::string_view building : buildings) {
            if (at == 14) ++at;                        // the command centre stands there
            const size_t colon = std::min(building.find(':'), building.size());
            const int64_t of = colon < building.size() ? building[colon + 1] - '0' : 1;
            cells.set(Cell{at % 6, at / 6}.key(), Record{{"module", building.substr(0, colon)}, {"level", of}, {"legacy_fp", true}});
            ++at;
        }
        ColonyLogic::colonies().set(home.key(), Record{
            {"key", home.key()}, {"system", 0}, {"body_index", body}, {"body_id", body_id}, {"name", body_id},
            {"habitable", ColonyLogic::is_habitable(body_id)}, {"founded_at", Clock::base_seconds()},
            {"last_tick_at", Clock::base_seconds()}, {"cells", cells}, {"pending", Record()}, {"pop", 10}});
        Sim::state_changed("colonies");
        return home;
    }
};
