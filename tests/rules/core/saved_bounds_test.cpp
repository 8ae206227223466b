#include "rules/core/SavedBounds.h"

#include "base/text.h"

#include <gtest/gtest.h>

namespace {

Value at(const Record& state, const char* way) {
    Value found = state;
    for (const Text& name : text::split(way, "/")) found = found.record().get(name);
    return found;
}

}


TEST(SavedBounds, NumbersComeBackAsTheCataloguesAllowThem) {
    struct Case {
        const char* saved;
        const char* way;
        Value read;
    };
    const Case cases[] = {
        {R"({"resources":{"metal":-26000.5}})", "resources/metal", 0.0},
        {R"({"resources":{"metal":500000.5}})", "resources/metal", 500000.5},
        {R"({"fleet":{"ships":{"scout":1000000000}}})", "fleet/ships/scout", 400},
        {R"({"moons":{"0:3":{"composition":{"carbon":-30}}}})", "moons/0:3/composition/carbon", 0},
        {R"({"ship":{"districts":{"drive":99}}})", "ship/districts/drive", 4},
        {R"({"surveys":{"0:1":{"bio_level":-7}}})", "surveys/0:1/bio_level", 0},
        {R"({"colonies":{"0:1":{"cells":{"3,3":{"module":"command_center","level":4611686018427387904}}}}})",
         "colonies/0:1/cells/3,3/level", 5},
        {R"({"expeditions":{"active":{"7":{"target":{"distance":1e15}}}}})", "expeditions/active/7/target/distance", 5.0},
        {R"({"colonies":{"0:1":{"last_tick_at":360000.0}}})", "colonies/0:1/last_tick_at", 7200.0},
        {R"({"somebody":{"new":{"level":1000000}}})", "somebody/new/level", 100},
        {R"({"natives":{"0:1":5}})", "natives/0:1", {}},
    };
    for (const Case& c : cases) {
        Record state = read_json(c.saved);
        SavedBounds::apply(state, {{"base_seconds", 7200.0}});
        EXPECT_EQ(at(state, c.way), c.read) << c.saved;
    }
}


// The marks of the last settlement tell the time where the clock doesn't; one of them alone is not believed.
TEST(SavedBounds, AGameWithoutItsClockGoesOnWhereItWasSettled) {
    const Record state = read_json(R"({"fleet":{"last_tick_at":360000.0},"vessa":{"last_tick_at":360005.0},"space":{"tick_at":1e12}})");
    for (const char* lost : {"{}", R"({"base_seconds":"?"})", R"({"base_seconds":-5})", R"({"base_seconds":1e300,"gamma":1e9})"}) {
        Record clock = read_json(lost);
        SavedBounds::apply(state, clock);
        EXPECT_EQ(clock.real("base_seconds"), 360005) << lost;
        EXPECT_EQ(clock.real("ship_seconds"), 360005) << lost;
        EXPECT_EQ(clock.real("gamma"), 1) << lost;
    }

    Record clock = read_json(
        R"({"base_seconds":400000,"ship_seconds":399000,"tasks":[{"frame":"ship","started_at":5.0,"ends_at":1e300}]})");
    SavedBounds::apply(state, clock);
    EXPECT_EQ(clock.real("base_seconds"), 400000);
    EXPECT_EQ(clock.list("tasks").at(0).record().real("ends_at"), 399000) << "a task without an end is done";
}
