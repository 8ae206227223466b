/*
 * Checks the planets, belts and moons that SystemGen makes for a star, and how stored systems are
 * kept up to date. generate() builds a system from seed, index and star, while ensure() stores it
 * in the game state and hands out that same record. Later calls of ensure() also repair it: names
 * in another language, moons an old save lacks, a settlement site whose planet is gone. Bodies
 * refer to each other by place in the list, so additions go to the end.
 */
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/SettlementSites.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

Record body(const Record& system, int64_t index) { return system.list("bodies").at(index); }

// Volcanic moons are limited by their orbit and the others by size in kilometres. A type not named
// here fits anywhere.
bool fits(const Text& type, double km, double orbit) {
    if (type == "volc") return orbit <= 8;
    if (type == "atm") return km >= 1999;
    if (type == "ocean") return km >= 199;
    return type != "cap" || (km > 4 && km < 151);
}

void expect_possible_moon(const Record& moon, const Record& planet) {
    EXPECT_EQ(planet.text("kind"), "planet");
    EXPECT_GE(moon.real("moon_a"), 2.5);
    // The stored radius is relative to Earth, but the limits of fits() are in kilometres.
    double km = moon.real("radius_rel") * SystemGen::EARTH_KM;
    EXPECT_TRUE(fits(moon.text("moon_type"), km, moon.real("moon_a"))) << moon.text("moon_type").view() << " " << km;
}

void expect_possible(const Record& system) {
    List bodies = system.list("bodies");
    double previous = 0;
    size_t planets = 0, moons = 0;
    for (Record body : bodies) {
        if (body.text("kind") == "moon") {
            ++moons;
            // parent is a place in this same list, and expect_possible_moon() makes sure that a
            // planet is found there, not a belt or another moon.
            expect_possible_moon(body, bodies.at(body.whole("parent")));
            continue;
        }
        // Orbits must grow strictly, so no two bodies share one. Starting from 0 also rules out an
        // orbit of 0 for the first.
        EXPECT_GT(body.real("orbit_au"), previous);
        EXPECT_LE(body.real("orbit_au"), SystemGen::A_MAX);
        // Belts are counted along with the planets, so the number in a name follows the order of
        // orbits and skips moons.
        EXPECT_EQ(body.text("name"), SystemGen::planet_name(system.text("name"), planets++));
        EXPECT_TRUE(Data::has_entry(body.text("id"))) << body.text("id").view();
        previous = body.real("orbit_au");
    }
    EXPECT_TRUE(planets >= 2 && planets <= 9) << planets;
    EXPECT_LE(moons, 41u);
}

}


TEST(System, IsPossibleAroundEveryStar) {
    for (Record star : Data::stars())
        for (int64_t seed = 1; seed <= samples(20, 1000); ++seed) {
            SCOPED_TRACE(star.text("id").view());
            SCOPED_TRACE(seed);
            // The remainder keeps the index within the 110 systems of the home galaxy, however
            // many seeds are tried.
            expect_possible(SystemGen::generate(seed, seed % 110, star.text("id"), "Here"));
            if (HasFailure()) return;
        }
}

TEST(System, HabitableZones) {
    auto zone = [](const Text& star, double light) { return SystemGen::hz_of({{"id", star}, {"lum", light}}); };
    EXPECT_NEAR(zone("star_g", 1).inner, 0.9535, 1e-4);
    EXPECT_NEAR(zone("star_g", 1).outer, 1.3736, 1e-4);
    // Without any light the zone doesn't shrink to nothing: the inner edge stays at 0.4. An outer
    // edge of 0, as for the white dwarf, means there is no zone.
    EXPECT_EQ(zone("star_k", 0).inner, 0.4);
    EXPECT_EQ(zone("white_dwarf", 1).outer, 0);
}

// Wherever the first star has its warm zone, there lies a green world, and nothing else gets in its way.
TEST(System, TheFirstOneIsAGoodHome) {
    for (int64_t seed = 1; seed <= samples(50, 1000); ++seed) {
        Sim::new_game(seed);
        Record system = SystemGen::ensure(0), world = body(system, 0);
        SystemGen::HabitableZone zone = SystemGen::hz_of(system.record("star"));
        ASSERT_EQ(world.text("id"), "b_earthlike");
        ASSERT_TRUE(world.real("orbit_au") > zone.inner && world.real("orbit_au") < zone.outer) << seed;
        double previous = 0;
        for (Record other : system.list("bodies")) {
            // Moons circle their planet and take no part in the order of orbits around the star.
            if (other.text("kind") == "moon") continue;
            ASSERT_GT(other.real("orbit_au"), previous) << seed;
            previous = other.real("orbit_au");
        }
    }
}

TEST(System, TheStarCanBeMadeAgain) {
    Sim::new_game(11);
    for (int64_t i = 1; i < 40; ++i) {
        // The star is copied before it is erased, so there is something to compare with.
        // display_star() has to arrive at the same fields again from the rest of the system and
        // its index.
        Record system = SystemGen::ensure(i), star = system.record("star").copy();
        system.erase("star");
        EXPECT_EQ(Value(SystemGen::display_star(system, i)), Value(star)) << i;
    }
}

TEST(System, IsStoredOnceAndGivenOutItself) {
    Sim::new_game(11);
    // same() asks for the very same record, not an equal one; what a caller changes in it is
    // therefore changed in the game.
    EXPECT_TRUE(SystemGen::ensure(5).same(SystemGen::ensure(5)));
    EXPECT_EQ(Sim::state().record("systems").size(), 1u);
    EXPECT_EQ(SystemGen::ensure(5000).text("name"), "Sys-5000") << "outside the galaxy";
}

TEST(System, NamesFollowTheLanguage) {
    Sim::new_game(11);
    Record system = SystemGen::ensure(0);
    EXPECT_EQ(body(system, 0).text("name"), "Green Shore");
    EXPECT_EQ(body(system, 2).text("name"), SystemGen::tr_belt("Loose Change"));

    translations::set_locale("ru");
    // Called for its effect on the stored system, whose bodies get their names in the new
    // language.
    SystemGen::ensure(0);
    EXPECT_EQ(body(system, 0).text("name"), tr("lm.proxima_start.green_shore"));
    EXPECT_EQ(body(system, 2).text("name"), SystemGen::tr_belt(tr("lm.proxima_start.loose_change")));
    EXPECT_NE(body(system, 0).text("name"), "Green Shore");
}


// Systems of old games.
class OldSystem : public testing::Test {
protected:
    // Looks for the first system after the start without a landmark, so the tests work on an
    // ordinary one.
    OldSystem() {
        Sim::new_game(3);
        index_ = 1;
        while (GalaxyGen::ensure().at(index_).has("landmark")) ++index_;
    }
    // Stores a system as an older game had it, marked by the low moons_v, and lets ensure() update
    // it. The key is the index written as text, the form under which ensure() looks for it.
    Record load(const List& bodies) {
        Record system{{"name", "Old"}, {"star_id", "star_g"}, {"bodies", bodies}, {"moons_v", 1}};
        Sim::state().ensure_record("systems").set(text::number(double(index_)), system);
        return SystemGen::ensure(index_);
    }
    static Record planet(const Text& id) {
        return {{"id", id}, {"name", "Old b"}, {"kind", "planet"}, {"orbit_au", 5}, {"radius_rel", 9}, {"parent", -1}};
    }

    int64_t index_;
};

TEST_F(OldSystem, GetsTheMoonsItLacks) {
    List bodies = List::of(planet("b_cold_jovian"));
    for (const char* name : {"one", "two", "three"})
        bodies.append(
            Record{{"id", "m_icy_ocean"}, {"name", name}, {"kind", "moon"}, {"parent", 0}, {"radius_rel", 0.2}});
    Record system = load(bodies);

    size_t count = system.list("bodies").size();
    EXPECT_GE(count, 9u);
    // The planet is at 0 and the three old moons at 1 to 3, so the first new one is at 4 and is
    // named as the fourth moon.
    EXPECT_TRUE(text::ends(body(system, 4).text("name"), " IV")) << body(system, 4).text("name").view();
    EXPECT_EQ(body(system, 1).text("name"), "one") << "who was there keeps the place";
    // The update must happen once; otherwise moons would be added on each visit.
    EXPECT_EQ(SystemGen::ensure(index_).list("bodies").size(), count);
}

TEST_F(OldSystem, BeltsLearnToFollowTheLanguage) {
    Record system = load(List::of(
        planet("b_mars"), Record{{"id", "s_belt_c"}, {"kind", "belt"}, {"name", "Тихий пояс"}, {"orbit_au", 3}}));
    // The Russian word for a belt is cut off and the bare name kept, from which the full name can
    // be built in whichever language is set.
    EXPECT_EQ(body(system, 1).text("name_base"), "Тихий");
    EXPECT_EQ(body(system, 1).text("name"), SystemGen::tr_belt("Тихий"));
}


TEST(Moons, TheMostCrowdedPlanetLosesItsCapturedOnesFirst) {
    auto moons = [](int count, const Text& type) {
        List list;
        for (int i = 0; i < count; ++i) list.append(Record{{"radius_rel", 0.01 * (i + 1)}, {"moon_type", type}});
        return list;
    };
    // Together 43 moons, two above the limit of 41. The two planets with 12 lose one each, which
    // leaves 11, 11, 11 and 8.
    std::vector<List> all{moons(12, "ice"), moons(11, "cap"), moons(12, "cap"), moons(8, "ice")};
    SystemGen::trim_moons(all);
    EXPECT_EQ(all[0].size() + all[1].size() + all[2].size() + all[3].size(), 41u);
    EXPECT_EQ(all[2].size(), 11u);
    // Sizes begin at 0.01, so a first moon of 0.02 shows that the smallest was taken.
    EXPECT_EQ(all[2].at(0).record().real("radius_rel"), 0.02) << "the smallest went";
}

TEST(Moons, RichnessIsKnownWithoutBeingStored) {
    std::set<Richness> seen;
    for (int64_t body = 0; body < 200; ++body) {
        const Richness richness = SystemGen::moon_richness(1, {2, body});
        // Asking twice gives the same answer, because it follows from the seed and the place
        // alone. That is why it needn't be saved.
        EXPECT_EQ(SystemGen::moon_richness(1, {2, body}), richness);
        seen.insert(richness);
    }
    // 200 moons are enough to meet each tier at least once, and the words and the catalogue must
    // agree on how many there are.
    EXPECT_EQ(seen.size(), WORDS<Richness>.size());
    EXPECT_EQ(seen.size(), SystemGen::rich_tiers().size());
}


class Settlements : public testing::Test {
protected:
    Settlements() { Sim::new_game(3); }
    static int64_t marked(const Record& system) { return int64_t(system.record(SettlementSites::SITES).size()); }
};

TEST_F(Settlements, EverySystemKeepsOne) {
    for (int64_t i = 0; i < 110; ++i) {
        Record system = SystemGen::ensure(i);
        ASSERT_GE(marked(system), 1) << i;
        size_t bodies = system.list("bodies").size();
        SystemGen::ensure(i);
        // A second visit finds the site already marked and must not add another body for it.
        ASSERT_EQ(system.list("bodies").size(), bodies) << i;
    }
}

TEST_F(Settlements, MoveWhenTheirPlanetIsEaten) {
    Record system = SystemGen::ensure(0);
    system.set("scanned", true);
    // With each body devoured no place is left for a settlement, so one has to be added.
    for (Record body : system.list("bodies")) body.set("devoured", true);
    size_t before = system.list("bodies").size();

    SystemGen::ensure(0);
    ASSERT_EQ(system.list("bodies").size(), before + 1);
    Record added = body(system, int64_t(before));
    // The number in the name counts from 1 and the key in the sites from 0: with 8 bodies before,
    // the new one is called S9 and is stored under 8.
    EXPECT_EQ(added.text("name"), fmt("%s · S%d", system.text("name"), before + 1));
    EXPECT_TRUE(added.flag("scanned"));
    EXPECT_TRUE(system.record(SettlementSites::SITES).has(text::number(double(before))));
}

TEST_F(Settlements, AFullSystemOfIceGiantsGetsAPlanetBeyondTheLimit) {
    Record system{{"name", "Full"}};
    // One ice giant and 49 moons of the same kind: 50 bodies, none of which can take a settlement.
    for (int i = 0; i < 50; ++i)
        system.ensure_list("bodies").append(
            Record{{"id", "b_ice_giant"}, {"orbit_au", 1}, {"kind", i ? "moon" : "planet"}});
    SettlementSites::prepare(system, 3, 1);
    EXPECT_EQ(system.list("bodies").size(), 51u);
    // The extra planet is the 51st body, so its place is 50. It is noted apart from the ordinary
    // ones because it exceeds the limit.
    EXPECT_EQ(system.list(SettlementSites::OVERFLOW_).at(0).whole(), 50);
}
