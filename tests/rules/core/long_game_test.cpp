#include "base/clock.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/SaveMigration.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "tests/late_game/playing.h"

#include <gtest/gtest.h>

namespace {

constexpr double START = 1.9e9;
constexpr double DAY = 86400;

double step() {
    return std::getenv("LONG_TESTS") ? 60 : 900;
}

void begin() {
    wall::pretend(START);
    Sim::new_game(5);
}

Record game() {
    return Record{{"state", Sim::state()}, {"clock", Clock::to_dict()}}.copy();
}

// Where two values differ, "" when nowhere: "colonies.3:1.pop: 12, 13". The order of fields counts, too.
Text difference(const Value& a, const Value& b) {
    if (canonical(a) == canonical(b)) return {};

    Record fields = a.record(), others = b.record();
    for (auto [name, value] : fields) {
        Text inside = others.has(name) ? difference(value, others.get(name)) : Text(": only in the first");
        if (!inside.empty()) return name + (inside.view()[0] == ':' ? "" : ".") + inside;
    }
    for (auto [name, value] : others)
        if (!fields.has(name)) return name + ": only in the second";
    return fmt(": %s, %s", text::cut(canonical(a), 0, 500), text::cut(canonical(b), 0, 500));
}

}


TEST(LongGame, ThirtyDaysGiveTheSameGameTwice) {
    begin();
    play_eagerly(30, 1, step());
    Record once = game();
    EXPECT_DOUBLE_EQ(Clock::base_seconds(), 30 * DAY);

    begin();
    play_eagerly(30, 1, step());
    EXPECT_EQ(difference(once, game()), "");
}


// What is saved is all there is.
TEST(LongGame, GoesOnAfterALoadAsIfNothingHadBeen) {
    begin();
    play_eagerly(3, 1, step());
    ASSERT_TRUE(Sim::save());
    SaveMigration::run_all();              // a load completes sections that were not used yet
    play_eagerly(3, 2, step());
    Record unbroken = game();

    wall::pretend(START + 3 * DAY);
    ASSERT_TRUE(Sim::load());
    play_eagerly(3, 2, step());
    EXPECT_EQ(difference(unbroken, game()), "");
}


// What is finished in the night yields from then on, and energy that no store can take still pays for the ships.
TEST(LongGame, ANightAwayGivesWhatANightAtPlayGives) {
    constexpr double NIGHT = 8 * 3600;
    begin();
    play_eagerly(5, 1, step());
    for (Text id : Sim::ALL_RESOURCES)
        if (const double cap = StorageLogic::cap(id); cap > 0) Sim::add_resource(id, cap / 2 - Sim::get_resource(id));
    for (Place colony : ColonyLogic::keys())
        for (int64_t at = 0; at < ColonyLogic::GRID * ColonyLogic::GRID; ++at)
            ColonyLogic::start_upgrade(colony, {at % ColonyLogic::GRID, at / ColonyLogic::GRID});
    for (const char* system : {"1", "3"}) StarLogic::arcs().set(system, Record{{"level", 3}, {"last_tick_at", Clock::base_seconds()}});
    FleetLogic::add_ships("heavy_1", 40);
    ASSERT_FALSE(Clock::tasks_of_kind("colony_build").empty()) << "nothing is finished in this night";
    ASSERT_TRUE(Sim::save());

    let_time_pass(NIGHT);
    const Record open = Sim::state().record("resources").copy();
    wall::pretend(START + 5 * DAY + NIGHT);
    ASSERT_TRUE(Sim::load());
    Economy::tick();
    for (Text id : Sim::ALL_RESOURCES) {
        const double most = std::max(StorageLogic::cap(id), open.real(id));
        EXPECT_NEAR(Sim::get_resource(id), open.real(id), most / 20) << id.view();
    }
}
