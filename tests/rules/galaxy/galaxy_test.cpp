/*
 * Generates galaxies from many seeds and shapes and checks the rules a map must keep, then how the
 * stored galaxy lives on in a game. GalaxyGen::generate() works from its arguments, while ensure()
 * fills the game state once and afterwards brings it up to date: language, further galaxies, zones
 * missing in old saves. Systems are found by their place in the list, so their index has to equal
 * it. Records are handles, and a test that holds one sees what ensure() changes in it.
 */
#include "base/catalogue.h"
#include "base/files.h"
#include "base/log.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

constexpr double FIRST_JUMP_LY = 2.5;

// Distances come in light years and are turned back into map units, the measure of MIN_DIST. The
// system itself is left out, as its distance of 0 would always win.
double nearest_neighbour(const List& systems, int64_t to) {
    double least = 1e9;
    for (int64_t i = 0; i < int64_t(systems.size()); ++i)
        if (i != to) least = std::min(least, GalaxyGen::distance_ly(systems.at(i), systems.at(to)));
    return least * GalaxyGen::UNITS_PER_LY;
}

int64_t count(const List& systems, const char* field, const Text& value) {
    int64_t found = 0;
    for (Record system : systems) found += system.text(field) == value;
    return found;
}

int64_t landmarks(const List& systems, bool extra) {
    int64_t found = 0;
    for (Record system : systems) {
        const GalaxyGen::Landmark& landmark = GalaxyGen::landmark(system.text("landmark"));
        // An unknown or missing landmark has an empty id and doesn't count, nor do those that
        // belong to the start alone.
        found += !landmark.id.empty() && !landmark.start_only && landmark.extra == extra;
    }
    return found;
}

void expect_well_made(const List& systems) {
    // A wrong size ends this helper at once, because the loop below reads 110 places. It does not
    // end the calling test.
    ASSERT_EQ(systems.size(), 110u);
    std::set<Text> names;
    int64_t in_reach = 0;
    for (int64_t i = 0; i < 110; ++i) {
        Record system = systems.at(i);
        Vec2 at = GalaxyGen::pos_of(system);
        EXPECT_EQ(system.whole("index"), i);
        EXPECT_TRUE(std::min(at.x, at.y) >= 20 && std::max(at.x, at.y) <= 980);
        // The small slack is for rounding on the way to light years and back.
        EXPECT_GE(nearest_neighbour(systems, i), GalaxyGen::MIN_DIST - 1e-9);
        EXPECT_TRUE(names.insert(system.text("name")).second) << system.text("name").view();
        // The start itself is not counted, so at least three other systems must be within the
        // first jump.
        in_reach += i > 0 && GalaxyGen::distance_ly(system, systems.at(0)) <= FIRST_JUMP_LY;
    }
    EXPECT_GE(in_reach, 3);

    EXPECT_GE(landmarks(systems, false), 6);
    EXPECT_LE(landmarks(systems, false), 10);
    EXPECT_GE(landmarks(systems, true), 3);
    EXPECT_LE(landmarks(systems, true), 5);

    int64_t vantors = count(systems, "star_id", "vantor") + count(systems, "star_id", "millisecond_vantor");
    EXPECT_TRUE(vantors == 2 || vantors == 3) << vantors;
    EXPECT_GE(count(systems, "star_id", "quark_star"), 1);
}

// The farthest landmark meant to be near the start sets a radius, and inside it no system without
// a landmark may lie. It takes two passes, since the radius is known only after the first.
void expect_friendly_neighbours(const List& systems) {
    double farthest = 0;
    for (Record system : systems)
        if (GalaxyGen::landmark(system.text("landmark")).near_start)
            farthest = std::max(farthest, GalaxyGen::distance_ly(system, systems.at(0)));
    for (Record system : systems)
        EXPECT_TRUE(system.has("landmark") || GalaxyGen::distance_ly(system, systems.at(0)) >= farthest);
}

}


TEST(Galaxy, IsWellMadeWhateverItsShapeAndSeed) {
    // The shapes come from the packaged data, so a shape added there is tested too.
    const Record catalogue = read_json(*packaged::read("data/galaxy_shapes.json"));
    for (Record row : catalogue.list("shapes"))
        for (int64_t seed = 1; seed <= samples(8, 1000); ++seed) {
            const Text shape = row.text("id");
            SCOPED_TRACE(shape.view());
            SCOPED_TRACE(seed);
            List systems = GalaxyGen::generate(seed, GalaxyGen::COUNT, shape);
            expect_well_made(systems);
            expect_friendly_neighbours(systems);
            // Stops at the first bad galaxy; otherwise one mistake would be reported for each
            // further seed.
            if (HasFailure()) return;
        }
}

// The last digit of a point decides whether a sun has room, and that moves all suns after it.
TEST(Galaxy, OutlinesAreTheSameOnEveryDevice) {
    List places;
    // Each kind starts from the same seed and deals 300 points while the second argument grows
    // from 1 to about 4.74. One hash covers the 4200 coordinates, so a change in a single last
    // digit, or in the order of random draws, shows up.
    for (const char* kind : {"spiral", "barred", "ring", "cartwheel", "polar_ring", "irregular", "colliding"}) {
        Random rng(20311);
        GalaxyShape shape({{"kind", kind}, {"core_density", 0.1}}, rng);
        for (int i = 0; i < 300; ++i) {
            MapPoint at = shape.deal(rng, 1 + i / 80.0);
            places.append(at.x);
            places.append(at.y);
        }
    }
    EXPECT_EQ(hash_value(places), 2570877269);
}

TEST(Galaxy, BeginsAtTheFirstHarbour) {
    Sim::new_game(7);
    Record first = GalaxyGen::ensure().at(0);
    EXPECT_EQ(first.text("name"), "Proxima Centauri");
    EXPECT_EQ(first.text("star_id"), "star_m");
    EXPECT_EQ(first.text("landmark"), "proxima_start");
    EXPECT_EQ(first.text("zone"), "home");
    // The default of -1 tells a missing danger from a stored 0.
    EXPECT_EQ(first.whole("danger", -1), 0);
}

TEST(Galaxy, NamesFollowTheLanguage) {
    Sim::new_game(7);
    Record first = GalaxyGen::ensure().at(0);
    translations::set_locale("ru");
    // Renames the stored systems in place, so the record fetched before the change of language
    // shows the new name.
    GalaxyGen::ensure();
    EXPECT_EQ(first.text("name"), tr("lm.proxima_start"));
    EXPECT_NE(first.text("name"), "Proxima Centauri");
}

TEST(Galaxy, OthersAreAddedOnceTheShipReachesThem) {
    Sim::new_game(7);
    Record galaxy = Sim::state().record("galaxy");
    // One below what the further galaxies need; 5 brings them in, and a later call must not add
    // them again.
    galaxy.set("nav_floor", 4);
    EXPECT_EQ(GalaxyGen::ensure().size(), 110u);
    galaxy.set("nav_floor", 5);
    List systems = GalaxyGen::ensure();
    ASSERT_EQ(systems.size(), 260u);
    EXPECT_EQ(GalaxyGen::ensure().size(), 260u);

    for (const GalaxyGen::Galaxy& each : GalaxyGen::galaxies()) {
        // The end of a range is not part of it, so the ranges can follow one another without a gap
        // or an overlap.
        const auto& [from, to] = each.range;
        for (int64_t i = from; i < to; ++i) {
            EXPECT_EQ(systems.at(i).record().whole("index"), i);
            EXPECT_EQ(GalaxyGen::galaxy_of(systems.at(i)), each.id);
        }
        int64_t gate = GalaxyGen::gate_index(each.id);
        EXPECT_TRUE(gate >= from && gate < to) << each.id.view();
    }
    EXPECT_EQ(count(systems, "landmark", "nexus"), 1) << "the capital";
}

TEST(Galaxy, UnknownIdsHaveNoPlace) {
    Sim::new_game(7);
    EXPECT_EQ(GalaxyGen::galaxy_def("nowhere").range.to, 0);
    EXPECT_EQ(GalaxyGen::gate_index("nowhere"), -1);
    // With 260 systems the last index is 259, so 260 is the first that belongs nowhere. A record
    // without a galaxy counts as one of the home galaxy.
    EXPECT_EQ(GalaxyGen::galaxy_of_index(260), "");
    EXPECT_EQ(GalaxyGen::galaxy_of(Record()), "g_home");
}


// Old games.
TEST(Galaxy, GetsZonesAndKeepsWhatWasReached) {
    Sim::new_game(7);
    Record galaxy = Sim::state().record("galaxy");
    List systems = GalaxyGen::ensure();
    int64_t arm = 1;
    while (systems.at(arm).record().text("zone") != "arm") ++arm;
    List zones;
    // Makes an old save out of a new one: the zones are remembered for comparison, then removed
    // together with the galaxy ids.
    for (Record system : systems) {
        zones.append(system.text("zone"));
        system.erase("zone");
        system.erase("galaxy");
    }
    galaxy.set("v", 1);
    galaxy.list("visited").append(arm);

    GalaxyGen::ensure();
    for (int64_t i = 0; i < 110; ++i) EXPECT_EQ(systems.at(i).record().text("zone"), zones.at(i).text());
    EXPECT_EQ(systems.at(5).record().text("galaxy"), "g_home");
    EXPECT_EQ(galaxy.whole("v"), 2);
    // The save had visited a system in the arm, so the update raises the floor far enough to keep
    // it within reach.
    EXPECT_EQ(galaxy.whole("nav_floor"), 3);
}

TEST(Galaxy, NothingIsStoredWhileACatalogueCannotBeRead) {
    std::string shapes = packaged::path("data/galaxy_shapes.json");
    // The user folder holds no catalogues. They are also kept in memory, so they have to be reset
    // after each change of root or the old ones would go on being used.
    packaged::set_root(user::root());
    reset_catalogues();
    Sim::new_game(7);
    EXPECT_TRUE(GalaxyGen::ensure().empty());
    // An empty list must not be stored, so that the galaxy can still be made once the data is
    // readable again.
    EXPECT_FALSE(Sim::state().record("galaxy").has("systems"));

    // The path was taken before the root changed; cut off before /data it gives the old root back.
    packaged::set_root(shapes.substr(0, shapes.rfind("/data")));
    reset_catalogues();
    EXPECT_EQ(GalaxyGen::ensure().size(), 110u);
}
