#include "base/translate.h"
#include "rules/colony/Production.h"
#include "rules/core/Economy.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/late_game/playing.h"
#include "tests/rules/economy/game.h"

namespace {

// What a captain has after a time: his stocks and his people.
Record everything() {
    Record all = Sim::state().record("resources").copy();
    for (Place at : ColonyLogic::keys()) all.set(at.key(), ColonyLogic::get_colony(at).whole("pop"));
    return all;
}

}


// Whoever comes back finds what he would have found had he stayed.
TEST_F(ColonyGame, AnAbsenceGivesWhatLivePlayWouldHaveGiven) {
    constexpr double DAY = 86400;
    for (double gap : {90.0, 600.0, 9 * 3600.0, 7 * DAY}) {
        Record stayed, returned;
        for (bool stays : {true, false}) {
            new_game();
            colony("b_earthlike",
                   {"power_solar", "power_solar", "mine", "water_intake", "habitat_module", "observatory", "depot"}).key();
            colony("b_desert", {"power_solar", "mine", "habitat_module", "water_intake"}).key();
            Economy::tick();
            if (stays)
                let_time_pass(std::min(gap, DAY), 5);   // more than a day away is given up
            else
                let_time_pass(gap, gap);
            (stays ? stayed : returned) = everything();
        }
        for (auto [id, amount] : stayed)
            EXPECT_NEAR(amount.real(), returned.real(id), 1e-6) << id.c_str() << " after " << gap;
        EXPECT_GT(returned.real("metal"), 200);
    }
}

// On a dim world, under a course that counts, and next to whoever helps.
TEST_F(ColonyGame, ABuildingBringsWhatWasSaidBefore) {
    Sim::state().record("systems").record("0").set("star_id", "star_m");
    PowerLogic::set_doctrine(PowerLogic::Doctrine::Economy);
    const Place at = colony("b_earthlike", {"habitat_module:3", "depot"}, 3);
    ColonyLogic::get_colony(at).set("pop", 200);
    for (const char* id : {"power_solar", "mine", "observatory", "turret", "habitat_module", "depot", "hydroponics"}) {
        const Built planned = {id, {4, 4}, 2};
        const ColonyLogic::Level said = ColonyLogic::Prospects(at).effect_of(planned);
        const ColonyLogic::Stats before = ColonyLogic::stats(at);
        const double energy = ColonyLogic::energy_provider().output, room = StorageLogic::capacity();
        ColonyLogic::get_colony(at).cells().set(planned.at.key(), Record{{"module", id}, {"level", 2}, {"legacy_fp", true}});
        Sim::state_changed("colonies");

        const ColonyLogic::Stats after = ColonyLogic::stats(at);
        EXPECT_NEAR(ColonyLogic::energy_provider().output - energy, said.energy_gen, 1e-6) << id;
        EXPECT_NEAR(after.energy_gen - before.energy_gen, said.energy_gen, 1e-6) << id;
        EXPECT_NEAR(StorageLogic::capacity() - room, said.storage, 1) << id;
        EXPECT_NEAR(after.defense - before.defense, said.defense, 1e-6) << id;
        EXPECT_EQ(after.pop_cap - before.pop_cap, said.pop_cap) << id;
        EXPECT_EQ(after.life_cap - before.life_cap, said.life_cap) << id;
        for (const ColonyLogic::Flow& flow : said.yields) {
            const Text resource = ColonyLogic::resource_of(flow.resource);
            EXPECT_NEAR(after.yield.real(resource) - before.yield.real(resource), flow.amount, 1e-6) << id;
        }
        ColonyLogic::get_colony(at).cells().erase(planned.at.key());
        Sim::state_changed("colonies");
    }
}

TEST_F(ColonyGame, OnlyWhoBurnsFuelIsSlowedWithoutIt) {
    const Place plain = colony("rocky", {"power_solar", "mine"}), burner = colony("rocky", {"power_he3", "mine"});
    FuelLogic::start_clock();
    pass(80 * 3600);                                   // past the time of grace
    hold("energy", 100);
    auto metal = [&](Place at, double helium) {
        hold("he3", helium);
        return ColonyLogic::stats(at).yield.real("metal");
    };
    EXPECT_EQ(metal(plain, 0), metal(plain, 1));
    EXPECT_LT(metal(burner, 0), metal(burner, 1));
}

TEST_F(ColonyGame, AHousingBlockDoesNotEmptyAScorchedWorld) {
    Sim::state().record("systems").record("0").set("star_id", "giant_blue");
    const int64_t body = world("b_iron", {{"orbit_au", 0.1}});
    const Place at = settle(body, "b_iron", {"power_solar", "mine", "habitat_module"}, 1);
    ASSERT_TRUE(StarInfluence::is_scorched(at));
    for (int64_t people : {ColonyLogic::START_POP, int64_t(0)}) {
        ColonyLogic::get_colony(at).set("pop", people);
        let_time_pass(3600);
        EXPECT_EQ(ColonyLogic::get_colony(at).pop(), ColonyLogic::START_POP) << "after " << people;
    }
}

TEST_F(ColonyGame, OnAScorchedWorldNeitherBedsNorPostsAreAdvised) {
    Sim::state().record("systems").record("0").set("star_id", "giant_blue");
    const int64_t body = world("b_iron", {{"orbit_au", 0.1}});
    const Place at = settle(body, "b_iron", {"power_solar:2", "mine:2", "depot:2", "observatory:2"}, 2);
    for (const char* tech : {"cyb_ml", "bio_biosig"}) ResearchLogic::grant(tech);
    EXPECT_EQ(ColonyLogic::next_step(at).building, "");
    SystemGen::body(at).set("orbit_au", 100);
    EXPECT_EQ(ColonyLogic::next_step(at).building, "habitat_module");
}

TEST_F(ColonyGame, WhatHappensWhileSomebodyLooksIsSeenAtOnce) {
    const Place at = colony("b_desert", {"power_solar", "habitat_module", "mine"});
    const Economy::Look look;
    const double before = StorageLogic::income_per_hour("metal");
    ColonyLogic::demolish(at, {2, 0});
    EXPECT_LT(StorageLogic::income_per_hour("metal"), before);
}

TEST(Colony, IsCalledLikeItsWorldInEveryLanguage) {
    Sim::new_game(11);
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place({0, 0});
    const Place colony = ColonyLogic::found({0, 0});
    EXPECT_EQ(ColonyLogic::get_colony(colony).text("name"), "Green Shore");

    translations::set_locale("de");
    EXPECT_EQ(ColonyLogic::get_colony(colony).text("name"), tr("lm.proxima_start.green_shore"));
    EXPECT_NE(ColonyLogic::get_colony(colony).text("name"), "Green Shore");
}
