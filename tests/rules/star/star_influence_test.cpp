#include "rules/star/StarInfluence.h"

#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "tests/rules/space/home_game.h"

#include <cmath>

namespace {

class StarWeather : public HomeGame {
protected:
    // The home system under another star.
    void shine(const Text& star, double lum = 1) {
        Record home = SystemGen::ensure(0);
        home.set("star_id", star);
        home.ensure_record("star").set("lum", lum);
    }

    void catalogue(const char* stars) {
        StarInfluence::catalogue().replace(Record{
            {"defaults", StarInfluence::config().record("defaults").copy()},
            {"stars", read_json(stars)},
            {"events",
             read_json(R"({"flare": {"dur": 600, "effects": {"energy": 0.5, "plasma": 2, "life": 0.5}},
                                     "quake": {"effects": {"shields_down": true}}})")}});
    }

    // The first moment at which the weather is of this kind.
    double moment_of(const char* kind) {
        for (double t = 0; t < 1e6; t += 60)
            if (StarInfluence::event_at(0, t).kind == kind) return t;
        ADD_FAILURE() << "no " << kind;
        return 0;
    }
};

}


TEST_F(StarWeather, FactorsAreMergedAndKeptInBounds) {
    for (auto [id, changes] : StarInfluence::config().record("stars")) {
        const StarInfluence::Factors& star = StarInfluence::factors_for(id);
        EXPECT_GE(star.energy, 0.05) << id.c_str();
        EXPECT_LE(star.hazard, 4.5) << id.c_str();
        EXPECT_LE(star.flare, 0.5) << id.c_str();
    }
    EXPECT_EQ(StarInfluence::factors_for("no_such_star").energy, StarInfluence::config().record("defaults").real("energy"));
}


TEST_F(StarWeather, ZonesFollowFromTheLight) {
    catalogue(R"({"hot": {"special": "scorch"}, "two": {"special": "binary"}, "fixed": {"hz_au": [2, 4]}})");
    struct {
        const char* star;
        double lum, au;
        double life;
        bool scorched;
    } cases[] = {
        {"plain", 0, 0.9, 1, false},
        {"plain", 1.1, 1, 1, false},
        {"plain", 1.1, 0.5, 0.25, false},
        {"plain", 0, 1.5, 1, false},
        {"plain", 0, 3, std::pow(0.5, 1.5), false},
        {"hot", 0, 0.5, 0, true},
        {"hot", 0, 0.8, std::pow(0.8 / 0.9, 2), false},
        {"fixed", 1, 3, 1, false},
        {"fixed", 1, 1, 0.25, false},
        {"two", 0, 3, 1, false},
        {"two", 0, 2, 0.5 * std::pow(0.75, 1.5), false},   // between the zones of two suns
    };
    for (auto& [star, lum, au, life, scorched] : cases) {
        shine(star, lum);
        EXPECT_NEAR(StarInfluence::life_zone_au(0, au), life, 1e-6) << star << " " << au;
        EXPECT_EQ(au < StarInfluence::scorch_au(0), scorched) << star << " " << au;
    }
    EXPECT_EQ(StarInfluence::insolation({0, 999}), -1);
    EXPECT_EQ(StarInfluence::zone_label({0, 999}), "zone");
}


TEST_F(StarWeather, WeatherIsForeseenAndLoggedOnce) {
    catalogue(R"({"wild": {"flare": 0.5, "events": ["flare"]},
                  "beam": {"special": "vantor_sweep", "period": 7000, "sweep": 100},
                  "broken": {"special": "vantor_sweep", "period": 0.5}})");
    for (const char* star : {"wild", "beam"}) {
        shine(star);
        for (int step = 0; step < 20; ++step) {
            const double wait = StarInfluence::next_event_in(0);
            ASSERT_GT(wait, 0) << star;
            EXPECT_TRUE(StarInfluence::event_at(0, Clock::base_seconds() + wait - 1).starts_at < Clock::base_seconds() + wait - 1);
            pass(wait + 1);
            EXPECT_FALSE(StarInfluence::active_event(0).empty()) << star;
            EXPECT_EQ(StarInfluence::advance(), 1);
            EXPECT_EQ(StarInfluence::advance(), 0);
        }
    }
    shine("broken");
    EXPECT_EQ(StarInfluence::next_event_in(0), -1);
}


TEST_F(StarWeather, ShieldsAndResearchSoftenLosses) {
    catalogue(R"({"wild": {"flare": 0.5, "events": ["flare", "quake"]}})");
    shine("wild");
    const Place bare = colony({}), domed = colony({"shield_gen"});
    EXPECT_FALSE(StarInfluence::shielded(bare));
    EXPECT_FALSE(StarInfluence::shielded({9, 9}));

    pass(moment_of("flare"));
    EXPECT_TRUE(StarInfluence::shielded(domed));
    EXPECT_DOUBLE_EQ(StarInfluence::event_mult(0, StarInfluence::Energy, bare), 0.5);
    EXPECT_DOUBLE_EQ(StarInfluence::event_mult(0, StarInfluence::Energy, domed), 0.75);
    EXPECT_DOUBLE_EQ(StarInfluence::event_mult(0, StarInfluence::Plasma, bare), 2);   // gains stay whole
    EXPECT_DOUBLE_EQ(StarInfluence::event_mult(0, StarInfluence::Science, bare), 1);

    new_game();
    shine("wild");
    const Place again = colony({"shield_gen"});
    pass(moment_of("quake"));
    EXPECT_FALSE(StarInfluence::shielded(again));
}
