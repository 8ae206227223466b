#include "rules/asteroids/AsteroidLogic.h"

#include "base/text.h"
#include "base/translate.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "tests/rules/space/home_game.h"

#include <set>

namespace {

class Asteroids : public HomeGame {
protected:
    // The first that a scope finds, until its harvester is back.
    void harvest_one() {
        colony({"kepler_scope"});
        AsteroidLogic::advance();
        pass(1200);
        AsteroidLogic::advance();
        FleetLogic::add_ships("harvester_1", 1);
        const Clock::Task task = AsteroidLogic::start_harvest(0, 0);
        ASSERT_FALSE(task.empty());
        pass(task.real("ends_at") - Clock::base_seconds());
        ASSERT_TRUE(AsteroidLogic::asteroid(0, 0).is_harvested);
    }
};

}


TEST_F(Asteroids, FieldsFollowFromTheSeed) {
    for (int64_t system = 0; system < 200; ++system) {
        const std::vector<AsteroidLogic::Rock> field = AsteroidLogic::field(system);
        EXPECT_TRUE(field.size() >= 4 && field.size() <= 9);
        std::set<Text> names;
        for (const AsteroidLogic::Rock& rock : field) names.insert(rock.name);
        EXPECT_EQ(names.size(), field.size());
        EXPECT_EQ(field.back().name, AsteroidLogic::field(system).back().name);
        EXPECT_EQ(AsteroidLogic::hidden_count(system), int64_t(field.size()));
    }
}


TEST_F(Asteroids, AScopeFindsOneAfterTheOther) {
    colony({}).key();
    EXPECT_EQ(AsteroidLogic::advance(), 0);
    EXPECT_EQ(AsteroidLogic::next_discovery_in(0), -1);

    colony({"kepler_scope"}).key();
    EXPECT_EQ(AsteroidLogic::advance(), 0);
    EXPECT_DOUBLE_EQ(AsteroidLogic::next_discovery_in(0), 1200);
    pass(1200);
    EXPECT_EQ(AsteroidLogic::advance(), 1);
    EXPECT_TRUE(AsteroidLogic::asteroid(0, 0).is_found);
    EXPECT_EQ(AsteroidLogic::check_harvest(0, 0), "no_harvester");
    EXPECT_EQ(AsteroidLogic::check_harvest(0, 1), "hidden");
    EXPECT_EQ(AsteroidLogic::check_harvest(0, 50), "unknown");
    pass(1e6);
    EXPECT_EQ(AsteroidLogic::advance(), int64_t(AsteroidLogic::field(0).size()) - 1);
    EXPECT_EQ(AsteroidLogic::advance(), 0);
}


TEST_F(Asteroids, OnlyWhatFoundRoomWasBroughtHome) {
    for (Text id : Sim::ALL_RESOURCES) hold(id, 1e7);
    harvest_one();
    for (auto [id, amount] : AsteroidLogic::last_loot(0, 0)) EXPECT_LT(StorageLogic::cap(id), 0) << id.view() << " had no room";
}


TEST_F(Asteroids, TheLogNamesTheHarvestInTheLanguageThatIsReadNow) {
    harvest_one();
    const Sim::LogEntry entry = Sim::log().last();
    ASSERT_EQ(entry.key(), "log.asteroid_harvested");
    for (const char* language : {"de", "en"}) {
        translations::set_locale(language);
        const Text told = Sim::log_text(entry);
        for (auto [id, amount] : AsteroidLogic::last_loot(0, 0))
            EXPECT_TRUE(text::has(told, StorageLogic::name_of(id))) << language << ": " << told.view();
    }
}


TEST_F(Asteroids, CometsComeAndGo) {
    for (int64_t system = 0; system < 10; ++system) {
        const double first = CometLogic::appear_at(system, 0);
        EXPECT_GE(first, 30 * 3600);
        EXPECT_LT(first, 54 * 3600);
        for (int64_t n = 0; n < 50; ++n) {
            const double at = CometLogic::appear_at(system, n);
            EXPECT_EQ(CometLogic::index_at(system, at), n);
            EXPECT_EQ(CometLogic::index_at(system, at - 1), n - 1);
        }
    }
    EXPECT_GE(CometLogic::index_at(0, 1e300), 1000);   // an absurd clock ends the search, too

    pass(CometLogic::appear_at(0, 0));
    EXPECT_EQ(CometLogic::current(0).n, 0);
    EXPECT_EQ(AsteroidLogic::check_harvest_task({0, 0, AsteroidLogic::Goal::Comet}), "hidden");
    colony({"kepler_scope"}).key();
    EXPECT_FALSE(CometLogic::active_visible(0).empty());
    EXPECT_EQ(AsteroidLogic::check_harvest_task({0, 1, AsteroidLogic::Goal::Comet}), "unknown");
    CometLogic::mark_taken(0, 0);
    EXPECT_EQ(AsteroidLogic::check_harvest_task({0, 0, AsteroidLogic::Goal::Comet}), "busy");
    pass(8 * 3600);
    EXPECT_TRUE(CometLogic::current(0).empty());
}
