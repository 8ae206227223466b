// One body among those of its kind: its colours, moons and rings, and what old saves forgot of it.
#include "rules/body/BodyLogic.h"
#include "rules/body/PlanetStyle.h"
#include "rules/body/ShownBody.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "tests/rules/fleet/fleet_game.h"

#include <algorithm>

namespace {

using ThisBody = FleetGame;

int64_t index_where(const List& bodies, const std::function<bool(Record)>& fits) {
    for (size_t i = 0; i < bodies.size(); ++i)
        if (fits(bodies.at(i))) return int64_t(i);
    return -1;
}

int64_t giant_with_moons(const List& bodies) {
    return index_where(bodies, [&](const Record& giant) {
        const int64_t own =
            index_where(bodies, [&](const Record& other) { return other.get("name") == giant.get("name"); });
        const bool has_moons = index_where(bodies, [&](const Record& moon) {
                                   return moon.whole("parent", -1) == own && moon.text("kind") == "moon";
                               }) >= 0;
        return has_moons && PlanetStyle::style_for(giant.text("id"), 1).gas;
    });
}

}


TEST_F(ThisBody, WearsTheColoursOfTheMap) {
    const Record plain = ShownBody::preset("b_earthlike").surface;
    SystemLogic::select_body({0, 0});
    const Text id = BodyLogic::current_id();
    const Record style = PlanetStyle::style_for(id, BodyLogic::section().seed()).shader;
    const BodyPreset own = ShownBody::preset(id);
    EXPECT_EQ(own.surface.list("col_low"), style.list("col_low"));
    EXPECT_EQ(own.surface.list("col_dry"), style.list("col_mid"));
    EXPECT_EQ(own.seed, style.real("seed"));
    EXPECT_NE(own.surface, plain);
}

TEST_F(ThisBody, OfAnOldSaveFindsItsSeedAgain) {
    SystemLogic::select_body({0, 1});
    Record shown = BodyLogic::section();
    const Record before = shown.copy();
    shown.erase("visual_seed");
    shown.erase("index");
    ShownBody::repair("no_such_kind");
    EXPECT_FALSE(shown.has("visual_seed"));
    ShownBody::repair(BodyLogic::current_id());
    EXPECT_EQ(shown.whole("visual_seed"), before.whole("visual_seed"));
    EXPECT_EQ(shown.whole("index"), 1);
}

TEST_F(ThisBody, LosesTheMoonsThatAreGone) {
    int64_t system = -1, giant = -1;
    for (int64_t i = 0; i < 60 && giant < 0; ++i)
        giant = giant_with_moons(SystemGen::ensure(system = i).list("bodies"));
    ASSERT_GE(giant, 0);
    const List bodies = SystemGen::ensure(system).list("bodies");
    SystemLogic::select_body({system, giant});
    const Text id = BodyLogic::current_id();
    EXPECT_FALSE(ShownBody::preset(id).moons.empty());
    for (Record body : bodies)
        if (body.whole("parent", -1) == giant) body.set("devoured", true);
    EXPECT_TRUE(ShownBody::preset(id).moons.empty());
}
