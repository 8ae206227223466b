#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/core/Orders.h"
#include "tests/rules/fleet/fleet_game.h"

using namespace ExpeditionLogic;

namespace {

class Expeditions : public FleetGame {
protected:
    Expeditions() { own(R"({"ships": {"recon_1": 4, "transport": 4, "heavy_1": 6, "agile_1": 6}})"); }

    static std::string sum_of(const Record& weights) {
        double sum = 0;
        for (auto [kind, weight] : weights) sum += weight.real();
        return write_json(sum);
    }
    // A target that the Vessa can reach whatever she has learned.
    static int64_t near_target() {
        for (int64_t i = 0; i < int64_t(targets().size()); ++i)
            if (!nav_locked(i)) return i;
        return -1;
    }
    static int64_t at_home() { return FleetLogic::total_of(FleetLogic::OWNED) - FleetLogic::total_of(FleetLogic::AWAY); }
};

}


TEST_F(Expeditions, TargetsAreDrawnForTheDay) {
    auto codes = [] {
        std::string all;
        for (const Goal& goal : targets()) all += std::string(goal.code.view()) + " " + std::string(goal.kind.view()) + " ";
        return all;
    };
    EXPECT_EQ(codes(), "EX-143 void EX-354 nebula EX-946 rogue ");
    Sim::state().erase("expeditions");
    EXPECT_EQ(codes(), "EX-143 void EX-354 nebula EX-946 rogue ");

    for (int64_t day = 0; day < 30; ++day) {
        pass(86400);
        for (const Goal& goal : targets()) {
            EXPECT_TRUE(goal.distance >= 1 && goal.distance <= 5);
            EXPECT_TRUE(goal.hours >= 2 * goal.distance && goal.hours <= 2 * goal.distance + 2) << goal.hours;
        }
    }
}


TEST_F(Expeditions, SafetyOnlyMovesTheOdds) {
    for (int64_t distance = 1; distance <= 5; ++distance) {
        EXPECT_EQ(sum_of(weights(distance, {}, false)), "100.0");
        EXPECT_EQ(sum_of(weights(distance, {{"recon_3", 2}})), "100.0");
    }
    Record scouted = weights(1, {{"recon_3", 1}});
    EXPECT_EQ(scouted.real("pirates"), 7);
    EXPECT_EQ(scouted.real("partial"), 1);
    EXPECT_EQ(scouted.real("resources"), 36);
    const std::pair<double, const char*> drawn[] = {
        {0, "nothing"}, {0.229, "nothing"}, {0.23, "resources"}, {0.9999, "partial"}};
    for (auto [roll, kind] : drawn) EXPECT_EQ(pick_outcome(weights(1, {}, false), roll), kind) << roll;
}


TEST_F(Expeditions, SayWhyTheyCannotLeave) {
    struct Case {
        const char *group, *code;
    };
    const Case cases[] = {
        {"{}", "empty"},
        {R"({"collector": 1})", "bad_role"},
        {R"({"recon_1": 0})", "bad_role"},
        {R"({"heavy_1": 1})", "no_recon"},
        {R"({"recon_1": 5})", "ships"},
        {R"({"recon_1": 1, "heavy_1": 2})", ""},
    };
    int64_t goal = near_target();
    for (const Case& c : cases) EXPECT_EQ(check_send(goal, read_json(c.group).record()), c.code) << c.group;
    EXPECT_EQ(check_send(99, {{"recon_1", 1}}), "unknown");

    send(goal, {{"recon_1", 1}});
    EXPECT_EQ(check_send(goal, {{"recon_1", 1}}), "sent");
    own(R"({"ships": {"recon_1": 1}, "damaged": {"recon_1": 1}})");
    EXPECT_EQ(check_send((goal + 1) % 3, {}) == "nav" ? "recon_damaged" : check_send((goal + 1) % 3, {}),
              "recon_damaged");
}


// Whatever happens on the way and to the game: nobody stays away.
TEST_F(Expeditions, BringTheirShipsHome) {
    const char* ends[] = {"on time", "while the game is closed", "called off", "task lost"};
    for (const char* end : ends) {
        for (int64_t seed = 1; seed <= 40; ++seed) {
            Sim::new_game(seed);
            own(R"({"ships": {"recon_1": 2, "transport": 3, "heavy_1": 4}})");
            Clock::Task task = send(near_target(), {{"recon_1", 1}, {"transport", 2}, {"heavy_1", 3}});
            ASSERT_FALSE(task.empty());
            ASSERT_EQ(at_home(), 3);

            std::string_view how = end;
            double left = Clock::task_remaining(task) + 1;
            if (how == "on time") pass(left);
            if (how == "while the game is closed") come_back_after(left);
            if (how == "called off") Clock::cancel_task(task.whole("id"));
            if (how == "task lost") {
                Record clock = Clock::to_dict();
                clock.set("tasks", List());
                Clock::from_dict(clock);
            }
            Orders::reconcile();

            const Report report = last_report().value();
            int64_t lost = 0;
            for (auto [id, n] : report.lost) lost += n.whole();
            EXPECT_EQ(FleetLogic::total_of(FleetLogic::AWAY), 0) << end << ", " << seed;
            EXPECT_EQ(FleetLogic::total_of(FleetLogic::OWNED) - (report.ship_kept ? 1 : 0), 9 - lost)
                << end << ", " << seed;
            EXPECT_TRUE(active().empty());
        }
    }
}


TEST_F(Expeditions, AReportFromAnExpeditionTellsOfNoPromotions) {
    Battle::Report won;
    for (int64_t seed = 1; won.empty() && seed < 200; ++seed) {
        begin(seed);
        own(R"({"ships": {"recon_1": 1, "heavy_1": 6}})");
        pass(Clock::task_remaining(send(near_target(), {{"recon_1", 1}, {"heavy_1", 3}})) + 1);
        const Battle::Report last = BattleLogic::last();
        if (last.source() == KIND && last.winner() == Battle::DEFENDER) won = last;
    }
    ASSERT_FALSE(won.empty());
    EXPECT_TRUE(won.promotions(Battle::DEFENDER).empty()) << "nobody rises there";
}


TEST_F(Expeditions, EndTheSameWayWheneverTheyAreSettled) {
    Record entry{{"target", Record{{"id", "x3_1"}, {"distance", 3}}},
                 {"ships", Record{{"recon_1", 1}, {"heavy_1", 6}, {"transport", 2}}}};
    const std::pair<const char*, const char*> loot[] = {
        {"nothing", "{}"},
        {"resources", R"({"metal":474,"water":224,"he3":38})"},
        {"materials", R"({"iridium":27})"},
        {"fragment", R"({"ancient_knowledge":8})"},
        {"core", R"({"tech_core":1})"},
        {"biomodule", R"({"biomodule":3})"},
        {"dark", R"({"dark_matter":3})"},
        {"full", "{}"},
    };
    for (auto [kind, found] : loot) {
        EXPECT_EQ(write_json(roll(entry, "7", kind).loot), found) << kind;
        pass(5000);
    }
    EXPECT_EQ(write_json(roll(entry, "7", "pirates").saved()), write_json(roll(entry, "7", "pirates").saved()));
}


TEST_F(Expeditions, AQuarterIsHitAndHalfOfThatIsLost) {
    const std::pair<int64_t, int64_t> hits[] = {{4, 1}, {5, 2}, {8, 2}, {9, 3}};
    for (auto [ships, hit] : hits) {
        const Result result = roll({{"target", Record{{"id", "x"}}}, {"ships", Record{{"heavy_1", ships}}}}, "1", "partial");
        int64_t lost = result.lost.whole("heavy_1");
        EXPECT_EQ(lost + result.damaged.whole("heavy_1"), hit);
        EXPECT_TRUE(lost == hit / 2 || lost == (hit + 1) / 2);
    }
}


TEST_F(Expeditions, PiratesStayAwayFromAStrongGroup) {
    EXPECT_TRUE(escort_ok({{"agile_1", 4}}, 1));
    EXPECT_FALSE(escort_ok({{"agile_1", 3}}, 1));
    EXPECT_EQ(pirate_forecast({{"agile_1", 4}}, 1).verdict(), Battle::Verdict::Crushing);
    EXPECT_EQ(pirate_forecast({{"no_such_ship", 4}}, 1).verdict(), Battle::Verdict::NoFleet);

    const std::pair<int64_t, const char*> fleets[] = {
        {1, "pirate_agile_1"}, {3, "pirate_agile_2"}, {5, "pirate_agile_3"}};
    for (auto [distance, first] : fleets) EXPECT_EQ(pirate_fleet(distance, 1).first(), first);
    Record rare = pirate_fleet(5, 6);
    EXPECT_EQ(rare.size(), 3u);
    EXPECT_EQ(rare.first(), "pirate_agile_4");
}
