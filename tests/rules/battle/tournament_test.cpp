// The ships of the catalogue against each other: nobody wins everything, and nobody is there for nothing.
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "tests/rules/fleet/fleet_game.h"

namespace {

using Battle::Forecast;

constexpr int64_t TIERS = 5, FLEET = 12, RUNS = 64;

class Tournament : public FleetGame {
protected:
    static Text ship(const char* line, int64_t tier) { return fmt("%s_%d", line, tier); }

    static Forecast odds(const Record& mine, const Record& foe, Battle::Kind kind = Battle::Kind::Space) {
        return BattleLogic::forecast(mine, foe, {.kind = kind}, RUNS, 1);
    }
    static double chance(const Text& mine, int64_t n, const Text& foe, int64_t foes, Battle::Kind kind = Battle::Kind::Space) {
        return odds({{mine, n}}, {{foe, foes}}, kind).win;
    }
    // The smallest fleet that takes a position held by twelve ships.
    static int64_t needed(const Text& mine, const Text& foe) {
        int64_t n = 1;
        while (n < 5 * FLEET && chance(mine, n, foe, FLEET, Battle::Kind::Siege) < 0.5) ++n;
        return n;
    }
    // All fleets of twelve ships, in steps of two.
    static std::vector<Record> mixes(int64_t tier) {
        std::vector<Record> all;
        for (int64_t heavy = 0; heavy <= FLEET; heavy += 2)
            for (int64_t agile = 0; agile + heavy <= FLEET; agile += 2)
                all.push_back({{ship("heavy", tier), heavy},
                               {ship("agile", tier), agile},
                               {ship("lance", tier), FLEET - heavy - agile}});
        return all;
    }
};

}


TEST_F(Tournament, EachLineBeatsOneAndFallsToTheOther) {
    const std::pair<const char*, const char*> beats[] = {{"heavy", "lance"}, {"lance", "agile"}, {"agile", "heavy"}};
    for (int64_t tier = 1; tier <= TIERS; ++tier)
        for (auto [winner, loser] : beats) {
            SCOPED_TRACE(std::string(winner) + " over " + loser + ", tier " + std::to_string(tier));
            Forecast even = odds({{ship(winner, tier), FLEET}}, {{ship(loser, tier), FLEET}});
            EXPECT_EQ(even.win, 1);
            EXPECT_NEAR(even.hull_left, 0.58, 0.06);
            EXPECT_GT(chance(ship(winner, tier), 3 * FLEET / 4, ship(loser, tier), FLEET), 0.8);
        }
}


TEST_F(Tournament, NoFleetBeatsAllOthers) {
    for (int64_t tier : {1, 3, 5}) {
        std::vector<Record> fleets = mixes(tier);
        for (const Record& mine : fleets) {
            double worst = 1;
            for (const Record& foe : fleets) worst = std::min(worst, odds(mine, foe).win);
            EXPECT_LT(worst, 0.55) << write_json(mine);
        }
    }
}


TEST_F(Tournament, SiegesWantHeavyShips) {
    for (int64_t tier = 1; tier <= TIERS; ++tier)
        for (const char* held_by : {"heavy", "agile", "lance"}) {
            SCOPED_TRACE(std::string("against ") + held_by + ", tier " + std::to_string(tier));
            Text foe = ship(held_by, tier);
            int64_t heavy = needed(ship("heavy", tier), foe), lance = needed(ship("lance", tier), foe);
            EXPECT_LE(heavy, FLEET);
            EXPECT_GT(lance, heavy);
            EXPECT_GE(needed(ship("agile", tier), foe), lance);
            EXPECT_LE(needed(ship("agile", tier), foe), 2 * FLEET);
        }
}


TEST_F(Tournament, LargeShipsSaveCommandPointsAndSmallOnesSaveMoney) {
    for (int64_t tier = 2; tier <= TIERS; ++tier)
        for (const char* line : {"heavy", "agile", "lance"}) {
            Text large = ship(line, tier), small = ship(line, tier - 1);
            auto price = [](const Text& id) { return FleetLogic::ship(id).cost.real("metal"); };
            EXPECT_GT(chance(large, FLEET, small, FLEET * FleetLogic::ship(large).cp / FleetLogic::ship(small).cp), 0.9)
                << large.view();
            EXPECT_LT(chance(large, FLEET, small, int64_t(double(FLEET) * price(large) / price(small))), 0.1)
                << large.view();
        }
}


TEST_F(Tournament, DevourersAreNoMatchForTheBestAgileShips) {
    for (int64_t tier = 1; tier <= TIERS; ++tier) {
        Text devourer = ship("devourer", tier);
        int64_t hunters = 3 * FleetLogic::ship(devourer).cp / FleetLogic::ship("agile_5").cp;
        EXPECT_LT(chance(devourer, 3, "agile_5", hunters), 0.6) << devourer.view();
        EXPECT_GT(chance(devourer, 3, "heavy_3", 3 * FleetLogic::ship(devourer).cp / FleetLogic::ship("heavy_3").cp), 0.9)
            << devourer.view();
    }
}
