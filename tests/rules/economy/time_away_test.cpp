// The same games are taken through an hour, a night and a day, closed and open. Nobody gains or loses by looking away.
// `./check --long` does so every third day of two players' first month.
#include "tests/rules/economy/player.h"

#include "base/clock.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/research/ResearchLogic.h"
#include "tests/late_game/late_game.h"
#include "tests/late_game/playing.h"
#include "tests/samples.h"

#include <gtest/gtest.h>
#include <cmath>

namespace {

const Habits PLAYERS[] = {{"careful", {0, 5, 11, 15}, 15, 5, 7, false, "economy"}, {"absent", {0}, 10, 3, 5, false, "military"}};
const double LENGTHS[] = {HOUR, 8 * HOUR, DAY};

// What a captain finds.
struct Found {
    Record stocks = Sim::state().record("resources").copy();
    Record things = count_things();
    Record a_minute = flows();                         // of each stock

    static Record count_things() {
        Record all{{"techs", ResearchLogic::done_count()}, {"tasks", Clock::tasks().size()}, {"ships", FleetLogic::counts()}};
        all.set("damaged ships", FleetLogic::counts(FleetLogic::DAMAGED));
        all.set("ships without power", FleetLogic::counts(FleetLogic::DISABLED));
        all.set("ships away", FleetLogic::counts(FleetLogic::AWAY));
        for (const Place at : ColonyLogic::keys()) {
            const ColonyLogic::SavedColony colony = ColonyLogic::get_colony(at);
            all.set("people of " + at.key(), colony.pop());
            all.set("buildings of " + at.key(), colony.cells());
        }
        for (auto [key, natives] : Sim::state().record("natives")) all.set("natives of " + key, natives.record().get("status"));
        return all.copy();
    }

    static Record flows() {
        Record income = StorageLogic::income_all();
        income.set("energy", 60 * (EnergyLogic::balance().output + EnergyLogic::balance().use));
        for (auto [id, hourly] : income) income.set(id, std::abs(hourly.real()) / 60);
        return income;
    }
};

class TimeAway : public testing::Test {
protected:
    ~TimeAway() override {
        EnergyLogic::unregister_provider("pumps");
        wall::back_to_real();
    }

    // Raids are gentler while nobody looks, so nobody does.
    static std::vector<Found> stay(const Moment& left) {
        std::vector<Found> found;
        left.come_back_after();
        const Value seen = ThreatLogic::ts().get("seen_at");
        const double tick = double(samples(20, int64_t(Economy::TICK_SECONDS)));
        double passed = 0;
        for (const double length : LENGTHS) {
            for (; passed < length; passed += tick) {
                let_time_pass(tick, tick);
                ThreatLogic::ts().set("seen_at", seen);
            }
            found.emplace_back();
        }
        return found;
    }

    // What comes each minute may be a minute early or late, and full stores hold a little more or less.
    static void compare(const Text& game) {
        const Moment left;
        const std::vector<Found> open = stay(left);
        for (size_t i = 0; i < open.size(); ++i) {
            left.come_back_after(LENGTHS[i]);
            const Found closed;
            const Text when = fmt("%s, after %d h", game, int64_t(LENGTHS[i] / HOUR));
            for (auto [id, amount] : open[i].stocks) {
                const double most = std::max(amount.real(), left.state.record("resources").real(id));
                EXPECT_NEAR(closed.stocks.real(id), amount.real(), 0.01 * most + 2 * open[i].a_minute.real(id) + 1)
                    << when.view() << ": " << id.c_str();
            }
            for (auto [what, thing] : open[i].things)
                EXPECT_EQ(canonical(closed.things.get(what)), canonical(thing)) << when.view() << ": " << what.c_str();
        }
        left.come_back_after();
    }
};

void hold(const Text& resource, double amount) { Sim::add_resource(resource, amount - Sim::get_resource(resource)); }

void build_arcs(int64_t system) {
    StarLogic::arcs().set(text::number(system), Record{{"level", StarLogic::MAX_LEVEL}, {"last_tick_at", Clock::base_seconds()}});
}

int64_t brightest_star() {
    int64_t best = 0;
    for (int64_t system = 1; system < 40; ++system)
        if (StarLogic::energy_at(system, StarLogic::MAX_LEVEL) > StarLogic::energy_at(best, StarLogic::MAX_LEVEL)) best = system;
    return best;
}

}


TEST_F(TimeAway, GivesWhatTheSameTimeGivesWithTheGameOpen) {
    for (const Habits& habits : PLAYERS) {
        wall::pretend(1.9e9);
        Sim::new_game(101);
        Player player(habits);
        for (int64_t day = 1; day <= samples(9, 30); ++day) {
            player.live_through(day - 1);
            if (day % samples(9, 3) == 0) compare(fmt("%s, day %d", habits.name, day));
        }
    }
}

TEST_F(TimeAway, CountsWhatComesInBesideWhatIsUsed) {
    wall::pretend(1.9e9);
    Sim::new_game(101);
    Player player(PLAYERS[0]);
    player.live_through(0);
    build_arcs(brightest_star());
    const double balance = EnergyLogic::balance_per_min();
    ASSERT_GT(balance * 30, StorageLogic::cap("energy")) << "one strong source, a small store";
    for (const double left : {-4, 3}) {
        EnergyLogic::register_provider("pumps", [=] { return EnergyLogic::Figures{0, balance - left}; });
        for (const double fill : {0.1, 1.0}) {
            hold("energy", fill * StorageLogic::cap("energy"));
            compare(fmt("%d a minute are left, store %d", left, fill));
        }
    }
}

TEST_F(TimeAway, OfALateGame) {
    wall::pretend(1.9e9);
    late_game::build();
    for (int64_t system = 0; system < 40; ++system)
        if (StarLogic::star_tier(system) == 4) build_arcs(system);
    hold("water", StorageLogic::cap("water") / 2);     // so that nothing runs out, and who drinks first doesn't count
    let_time_pass(HOUR, 60);
    compare("late game");
}
