#include "base/random.h"
#include "rules/battle/Battle.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "tests/rules/fleet/fleet_game.h"

#include <cmath>

using namespace BattleLogic;
using namespace Battle;

namespace {

class Battles : public FleetGame {
protected:
    static Record side(const char* json) { return read_json(json).record(); }
};

using Debris = FleetGame;

}


// Saved battles and daily forecasts rely on it: if this changes, so does what players were told.
TEST_F(Battles, IsTheSameOnEveryBuild) {
    FleetLogic::catalogue().replace(side(R"({"ships": [
        {"id": "heavy_1", "role": "heavy", "cost": {"metal": 100, "exotic": 3}, "materials": {"tungsten": 15},
            "effect": {"atk": 10, "siege": 12, "def": 7, "hull": 35}},
        {"id": "agile_1", "role": "agile", "cost": {"metal": 75, "energy": 20}, "effect": {"atk": 12, "siege": 5, "def": 5, "hull": 30}},
        {"id": "scout", "role": "scout", "cost": {"metal": 60}, "effect": {"hull": 16}}]})"));
    Record mine = side(R"({"heavy_1": 6, "agile_1": 9, "scout": 2})"), ranks{{"heavy_1", List::of(2, 2, 1, 1)}};
    Record foe = side(R"({"pirate_lance_2": {"n": 7, "atk": 21, "siege": 8, "def": 11, "hull": 70, "line": "lance", "loot": {"metal": 40}},
        "garrison": {"n": 1, "atk": 5, "def": 200, "hull": 300, "shield": 50}})");
    Terms terms{.player = ATTACKER, .first_strike = ATTACKER, .retreat = 0.3, .atk = 0.2, .hull = 0.1, .shield = 0.25, .ranks = ranks};
    EXPECT_EQ(hash_value(resolve(mine, foe, terms, 7)), 1658771047);
    Forecast odds = forecast(mine, foe, terms, 64, 3);
    EXPECT_EQ(hash_value(List::of(odds.win, odds.draw, odds.power_me, odds.power_foe, odds.rounds, odds.hull_left, odds.promoted, odds.lost,
                                  odds.worst_lost, odds.risk_cost, odds.loot)), 2597880926);
    terms.kind = Battle::Kind::Siege;
    EXPECT_EQ(hash_value(resolve(mine, foe, terms, 8)), 2287679416);
    EXPECT_EQ(hash_value(resolve(foe, mine, {.kind = Battle::Kind::Siege}, 9)), 4246283840);
}


TEST_F(Battles, FindsAWinner) {
    struct Case {
        const char *what, *attacker, *defender;
        Battle::Kind kind;
        const char *winner, *retreat;
        size_t rounds;
    };
    const char *fort = R"({"wall": {"n": 1, "def": 0, "hull": 1000000}})", *strong = R"({"heavy_1": 50})";
    const Case cases[] = {
        {"nobody came", "{}", "{}", Battle::Kind::Space, "draw", "", 0},
        {"no defence", strong, "{}", Battle::Kind::Space, "attacker", "", 0},
        {"unknown ships", R"({"no_such_ship": 4})", strong, Battle::Kind::Space, "defender", "", 0},
        {"nobody can shoot", R"({"scout": 3})", R"({"scout": 3})", Battle::Kind::Space, "draw", "attacker", 8},
        {"walls hold", strong, fort, Battle::Kind::Siege, "defender", "", 8},
    };
    for (const Case& c : cases) {
        Record result = resolve(side(c.attacker), side(c.defender), {.kind = c.kind}, 1);
        EXPECT_EQ(result.text("winner"), c.winner) << c.what;
        EXPECT_EQ(result.text("retreat"), c.retreat) << c.what;
        EXPECT_EQ(result.list("rounds").size(), c.rounds) << c.what;
    }
}


TEST_F(Battles, LetsNobodyFireWhoFellToTheFirstStrike) {
    Record many = side(R"({"heavy_5": 50})"), few = side(R"({"agile_1": 3})");
    Record first = resolve(many, few, {.first_strike = ATTACKER}, 1).list("rounds").at(0);
    EXPECT_EQ(first.real("defender_dmg"), 0);
    EXPECT_GT(resolve(many, few, {}, 1).list("rounds").at(0).record().real("defender_dmg"), 0);
}


TEST_F(Battles, StopsWhenThePlayerHasHadEnough) {
    Record mine = side(R"({"heavy_1": 10})"), foe = side(R"({"heavy_1": 14})");
    Record result = resolve(mine, foe, {.player = ATTACKER, .retreat = 0.7}, 1);
    EXPECT_EQ(result.text("winner"), "draw");
    EXPECT_EQ(result.text("retreat"), "attacker");
    EXPECT_LT(result.list("rounds").size(), 8u);
}


TEST_F(Battles, TowsWarshipsAndNeverMotherships) {
    Record foe = side(R"({"heavy_5": 60})");
    Record result = resolve(side(R"({"devourer_1": 1, "scout": 4, "heavy_1": 40})"), foe, {.player = ATTACKER}, 3);
    Record towed = result.record("damaged").record("attacker"), gone = result.record("destroyed").record("attacker");
    EXPECT_EQ(towed.whole("devourer_1"), 1);
    EXPECT_EQ(gone.whole("scout"), 4);
    EXPECT_EQ(towed.whole("heavy_1"), 10);             // a quarter of the beaten
    EXPECT_EQ(gone.whole("heavy_1"), 30);
}


TEST_F(Battles, PromotesAQuarterOfTheVictorsOverAWorthyFoe) {
    const Terms terms{.player = ATTACKER, .ranks = {{"heavy_1", List::of(20, 0, 0, 0)}}};
    Record mine = side(R"({"heavy_1": 20})");
    auto promoted = [&](const char* foe) {
        Record result = resolve(mine, side(foe), terms, 2);
        return result.record("promotions").record("attacker").list("heavy_1").at(0).whole() -
               (result.record("survivors").record("attacker").whole("heavy_1") + 3) / 4;
    };
    EXPECT_EQ(promoted(R"({"lance_1": 8})"), 0);
    EXPECT_EQ(promoted(R"({"lance_1": 1})"), -5);
}


// A forecast is a sample of the battles that can happen. Over many forecasts its errors cancel out, and each one stays
// within what a sample of its size allows.
TEST_F(Battles, GoesAsForecast) {
    constexpr int64_t BATTLES = 10000, RUNS = 64;
    struct Case {
        const char *mine, *foe;
        Battle::Kind kind;
    };
    const Case cases[] = {
        {R"({"heavy_1": 10, "agile_1": 4})", R"({"agile_1": 12, "lance_1": 3})", Battle::Kind::Space},
        {R"({"lance_2": 9})", R"({"lance_2": 9})", Battle::Kind::Space},
        {R"({"heavy_3": 6, "lance_3": 6})", R"({"wall": {"n": 1, "atk": 900, "def": 300, "hull": 2500}})", Battle::Kind::Siege},
    };
    for (const Case& c : cases) {
        Record mine = side(c.mine), foe = side(c.foe);
        int64_t wins = 0;
        for (int64_t seed = 0; seed < BATTLES; ++seed) wins += resolve(mine, foe, {.kind = c.kind}, -seed).winner() == Battle::ATTACKER;
        double chance = double(wins) / double(BATTLES), sum = 0;
        double deviation = std::sqrt(std::max(chance * (1 - chance), 0.001) / double(RUNS));
        int64_t far_off = 0, forecasts = BATTLES / RUNS;
        for (int64_t seed = 0; seed < forecasts; ++seed) {
            double told = forecast(mine, foe, {.kind = c.kind}, RUNS, seed).win;
            sum += told;
            far_off += std::fabs(told - chance) > 2 * deviation;
        }
        EXPECT_NEAR(sum / double(forecasts), chance, 0.015) << c.mine;
        EXPECT_LE(far_off, forecasts / 12) << c.mine;
    }
}


TEST_F(Battles, LeavesItsTraces) {
    own(R"({"ships": {"heavy_1": 10}})");
    Record result = side(
        R"({"winner": "attacker", "destroyed": {"attacker": {"heavy_1": 2, "garrison": 1}}, "damaged": {"attacker": {"heavy_1": 3}},
        "rank_hits": {"attacker": {"heavy_1": {"destroyed": [2, 0, 0, 0], "damaged": [3, 0, 0, 0]}}},
        "promotions": {"attacker": {"heavy_1": [1, 0, 0]}}, "loot": {"metal": 50},
        "debris": {"res": {"metal": 10}, "mat": {"iridium": 6}}})");
    double metal = Sim::get_resource("metal");
    apply_result(result, ATTACKER, 4);
    annotate_last({{"source", "lair"}, {"loot", Record()}});
    EXPECT_EQ(fleet("ships"), R"({"heavy_1":8})");
    EXPECT_EQ(fleet("damaged"), R"({"heavy_1":3})");
    EXPECT_EQ(fleet("vet"), R"({"heavy_1":[1,0,0]})");
    EXPECT_EQ(DebrisLogic::total(4), 16);
    EXPECT_EQ(Sim::get_resource("metal"), metal + 50);

    Record last = fleet().record("last_battle");
    EXPECT_EQ(last.whole("seq"), 1);
    EXPECT_EQ(last.text("source"), "lair");
    EXPECT_TRUE(last.record("loot").empty());
    EXPECT_FALSE(result.record("loot").empty());

    apply_result(side(R"({"winner": "draw", "loot": {"metal": 50}, "debris": {"res": {"metal": 10}}})"));
    EXPECT_EQ(fleet().whole("battle_seq"), 2);
    EXPECT_EQ(Sim::get_resource("metal"), metal + 50);
    EXPECT_EQ(DebrisLogic::total(4), 16);
}


TEST_F(Debris, LastsThreeDaysFromTheLastWreck) {
    double start = Clock::base_seconds();
    DebrisLogic::add(3, {{"metal", 100}});
    pass(2 * 86400);
    DebrisLogic::add(3, {{"metal", 50}, {"water", -3}}, {{"iridium", 0.004}});
    EXPECT_EQ(DebrisLogic::total(3), 150);
    EXPECT_EQ(Sim::state().record("debris").record("3").real("born"), start);
    EXPECT_EQ(DebrisLogic::remaining(3), DebrisLogic::LIFETIME);

    EXPECT_EQ(DebrisLogic::take(3, 0.25).res.real("metal"), 37.5);
    EXPECT_EQ(DebrisLogic::take(3, -1).res.size(), 0u);
    EXPECT_EQ(DebrisLogic::take(3, 7).res.real("metal"), 112.5);
    EXPECT_TRUE(DebrisLogic::field(3).empty());

    DebrisLogic::add(3, {{"metal", 100}});
    pass(DebrisLogic::LIFETIME);
    EXPECT_EQ(DebrisLogic::total(3), 0);
}
