#include "rules/core/Data.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/system/PlanetRenewLogic.h"
#include "tests/rules/system/planets.h"

#include <cmath>

namespace {

class Renewal : public PlanetGame {
protected:
    Renewal() : mined_(planet("b_mars")) {
        Record cells{{"2,2", Record{{"module", "command_center"}, {"level", 1}}},
                     {"0,0", Record{{"module", "mine"}, {"level", 3}}},
                     {"1,0", Record{{"part_of", "0,0"}}}};
        ColonyLogic::colonies().set(key(mined_).key(), Record{{"key", key(mined_).key()},
                                                        {"system", 0},
                                                        {"body_index", mined_},
                                                        {"body_id", "b_mars"},
                                                        {"name", "Pit"},
                                                        {"founded_at", 0.0},
                                                        {"last_tick_at", Clock::base_seconds()},
                                                        {"cells", cells},
                                                        {"pending", Record()},
                                                        {"pop", 10}});
    }

    // The last layer holds nothing any more.
    void exhaust() {
        Record colony = ColonyLogic::get_colony(key(mined_));
        ColonyLogic::deposits(key(mined_));
        colony.set("layer", ColonyLogic::layers_total(key(mined_)));
        for (auto [resource, deposit] : ColonyLogic::deposits(key(mined_))) deposit.record().set("left", 0.0);
    }

    int64_t mined_;
};

}


TEST_F(Renewal, AMinedOutPlanetBecomesAnotherWorld) {
    PlanetRenewLogic::process();
    EXPECT_TRUE(PlanetRenewLogic::renew_of(body(mined_)).empty()) << "there is still something to dig";

    exhaust();
    PlanetRenewLogic::process();
    Record world = body(mined_);
    const PlanetRenewLogic::Renewal renewal = PlanetRenewLogic::renew_of(world);
    ASSERT_TRUE(!renewal.empty() && !renewal.is_hot());
    double delay = renewal.hit_at() - Clock::base_seconds();
    EXPECT_TRUE(delay >= 90 && delay <= 240) << delay;
    EXPECT_EQ(ColonyLogic::check_found({0, mined_}), "renewing");

    pass(delay / 2);
    EXPECT_NEAR(renewal.incoming_progress(), 0.5, 0.01);
    EXPECT_EQ(renewal.since_hit(), 1e9) << "there is no impact to draw";
    EXPECT_EQ(renewal.cool_left(), 0);
    pass(delay / 2);
    double metal = Sim::get_resource("metal");
    PlanetRenewLogic::process();
    ASSERT_TRUE(renewal.is_hot());
    EXPECT_EQ(PlanetRenewLogic::visual_id(world), "b_lava");
    EXPECT_TRUE(ColonyLogic::get_colony(key(mined_)).empty());
    EXPECT_GT(Sim::get_resource("metal"), metal) << "a share of what the buildings cost";

    pass(12 * 3600);
    PlanetRenewLogic::process();
    EXPECT_TRUE(PlanetRenewLogic::renew_of(world).empty());
    EXPECT_NE(world.text("id"), "b_mars");
    EXPECT_EQ(world.whole("renew_era"), 1);
    EXPECT_TRUE(logged("log.renew.reborn"));
}

TEST_F(Renewal, HappensAtOnceAfterALongAbsence) {
    const Record dug_out = {{"metal", Record{{"total", 7.0}, {"left", 0.0}}}};
    OrbitalLogic::section().ensure_record("st").set(key(mined_).key(), Record{{"level", 1}, {"res", dug_out}});
    Sim::state().ensure_record("surface_sorties").set(key(mined_).key(), Record{{"version", 1}});
    exhaust();
    PlanetRenewLogic::process();
    pass(13 * 3600);
    PlanetRenewLogic::process();
    EXPECT_EQ(body(mined_).whole("renew_era"), 1);
    EXPECT_NE(OrbitalLogic::peek_deposit(key(mined_), "metal").real("total"), 7) << "a station over it has new ground, too";
    EXPECT_TRUE(Sortie::read(key(mined_)).empty()) << "a landing ends with its world";
}

TEST_F(Renewal, GivesBackAShareOfBuildingsAndAllOfWhatIsUnderWay) {
    Record colony = ColonyLogic::get_colony(key(mined_));
    Clock::Task task = Clock::start_task("colony_build", 1000);
    colony.set("pending", Record{{"9", Record{{"task", task.whole("id")}, {"module", "mine"}}}});

    colony.record("cells").erase("2,2");

    double share = ColonyLogic::dep_cfg().record("renew").real("refund");
    double built = std::floor(ColonyLogic::cost_at("mine", 3).real("metal") * share),
           under_way = ColonyLogic::build_cost("mine").real("metal");
    EXPECT_EQ(PlanetRenewLogic::evacuate(key(mined_)).real("metal"), built + under_way);
    EXPECT_TRUE(Clock::task(task.whole("id")).empty());
    EXPECT_TRUE(PlanetRenewLogic::evacuate(key(mined_)).empty()) << "nobody is left";
}

TEST_F(Renewal, SparesWorldsThatAreWorthKeeping) {
    struct Case { const char* why; const char* id; Record more; bool renewed; };
    const Case cases[] = {
        {"a dead rock", "b_mars", {}, true},
        {"a dwarf", "d_dwarf_planet", {}, true},
        {"people could live there", "b_earthlike", {}, false},
        {"somebody built it", "b_machine", {}, false},
        {"nothing to hit", "b_cold_jovian", {}, false},
        {"a moon", "m_exomoon", {{"kind", "moon"}}, false},
        {"made by hand", "b_mars", {{"texture_id", "special"}}, false},
        {"eaten", "b_mars", {{"devoured", true}}, false},
    };
    for (const Case& c : cases) EXPECT_EQ(PlanetRenewLogic::eligible({0, planet(c.id, c.more)}), c.renewed) << c.why;
}

TEST_F(Renewal, NewWorldsFitTheirOrbit) {
    for (double au : {0.01, 0.05, 0.2, 1.0, 30.0}) {
        int64_t world = planet("b_mars", {{"orbit_au", au}});
        List pool = PlanetRenewLogic::zone_pool({0, world});
        EXPECT_FALSE(pool.empty()) << au;
        for (Text id : pool) EXPECT_LT(Data::get_entry(id).whole("habitability"), 4) << id.view();
        for (int64_t era = 0; era < 20; ++era) EXPECT_NE(PlanetRenewLogic::pick_new_type({0, world}, era), "b_mars");
    }
}
