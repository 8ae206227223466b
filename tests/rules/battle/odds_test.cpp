// What players are told before a battle holds in a thousand battles, also when their scouts saw little.
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/recon_reports.h"
#include "rules/pirates/PirateLogic.h"
#include "tests/rules/fleet/fleet_game.h"
#include "tests/samples.h"

using namespace ReconLogic;

namespace {

struct Odds : FleetGame {
    int64_t looks = 0;                                 // each in a world of its own, that errors differ

    Text look(const Record& foe, int64_t scouts, int64_t tier, double age = 0) {
        const Text id = "lair:" + PirateLogic::lairs().at(0).id;
        const Target target{.there = true, .side = foe, .power = BattleLogic::strength(foe), .counter = 0.1, .name = "Test"};
        const Look look{.world = ++looks, .alive = scouts, .tier = tier, .at = Clock::base_seconds() - age, .ttl = 600};
        state().record("reports").set(id, build_report(id, target, look));
        forget_forecasts();
        return id;
    }

    static double share_won(const Record& mine, const Record& foe, int64_t battles) {
        int64_t won = 0;
        for (int64_t seed = 0; seed < battles; ++seed) won += BattleLogic::resolve(mine, foe, {}, seed).text("winner") == "attacker";
        return double(won) / double(battles);
    }
};

}


TEST_F(Odds, AThousandBattlesEndAsForetold) {
    const int64_t battles = samples(200, 1000);
    double off = 0;
    int64_t fights = 0, in_poor_range = 0;
    for (const char* foe_ship : {"heavy_1", "agile_1", "lance_1"})
        for (int64_t foes = 6; foes <= 16; foes += 2) {
            const Record mine{{"heavy_1", 6}, {"agile_1", 5}}, foe{{foe_ship, foes}};
            const double won = share_won(mine, foe, battles);
            const Battle::Forecast good = forecast_for(look(foe, 6, 5), mine, {}, 24, foes);
            off += std::abs(good.win - won);
            const Battle::Forecast poor = forecast_for(look(foe, 1, 0), mine, {}, 24, foes);
            in_poor_range += won >= poor.win_low - 0.1 && won <= poor.win_high + 0.1;
            ++fights;
        }
    EXPECT_LT(off / double(fights), 0.1) << "good scouts";
    EXPECT_GE(double(in_poor_range), 0.9 * double(fights)) << "one poor scout still gives an honest range";
}

TEST_F(Odds, APoorScoutMayTakeTwoShipsForOne) {
    const Record mine{{"heavy_1", 2}}, foe{{"heavy_1", 2}};
    const double won = share_won(mine, foe, 50);
    for (int world = 0; world < 40; ++world) {
        const Battle::Forecast odds = forecast_for(look(foe, 1, 0), mine);
        EXPECT_GE(won, odds.win_low - 0.1) << "of " << odds.win << ", world " << looks;
    }
}

TEST_F(Odds, AnOldReportTellsNoChance) {
    const Battle::Forecast odds = forecast_for(look({{"heavy_1", 8}}, 6, 5, 601), {{"heavy_1", 8}});
    EXPECT_LT(odds.win, 0);
    EXPECT_TRUE(odds.stale);
}
