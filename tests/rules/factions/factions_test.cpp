#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Orders.h"
#include "rules/factions/FactionLogic.h"

#include "rules/factions/ThreatLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "tests/rules/space/home_game.h"

#include <set>

namespace {

constexpr double HOUR = 3600;

class Factions : public HomeGame {
protected:
    Factions() { FactionLogic::force_power = 1000; }
    ~Factions() override { FactionLogic::force_power = -1; }

    static int64_t where(const Text& id) {
        for (int64_t system = 1; system < 110; ++system)
            if (!FactionLogic::present(system, id).empty()) return system;
        ADD_FAILURE() << "nowhere: " << id.c_str();
        return -1;
    }

    void be_rich() {
        for (Text id : Sim::ALL_RESOURCES) hold(id, 1e5);
    }

    void finish(const Clock::Task& task) { pass(task.real("ends_at") - Clock::base_seconds() + 1); }
};

}


// The same number on every device, for ever: worlds hang on it.
TEST_F(Factions, ChoicesArePinned) {
    struct {
        int64_t a, b, c, millionths;
    } cases[] = {{0, 0, 0, 922243},
                 {1, 2, 3, 117900},
                 {-5, 77, 9091, 240430},
                 {INT64_MAX, -1, 1, 663627},
                 {20311, 42, 31, 274070}};
    for (auto& [a, b, c, millionths] : cases)
        EXPECT_DOUBLE_EQ(FactionLogic::mix(a, b, c), double(millionths) / 1000003);
}


TEST_F(Factions, StancesFollowKindAndReputation) {
    struct {
        const char* id;
        int64_t rep;
        const char* stance;
    } cases[] = {
        {"cyb_traders", -40, "hostile"},   {"cyb_traders", -39, "neutral"},  {"cyb_traders", 50, "friendly"},
        {"cyb_guardians", -60, "hostile"}, {"cyb_guardians", 0, "friendly"}, {"pirate_skarn", 40, "neutral"},
        {"pirate_skarn", 39, "hostile"},   {"biomorph", 100, "hostile"},     {"cyb_assimilators", 50, "neutral"},
        {"nobody", 0, "neutral"},
    };
    for (auto& [id, rep, stance] : cases) {
        FactionLogic::add_rep(id, -300);
        FactionLogic::add_rep(id, rep + 100);
        EXPECT_EQ(word_of(FactionLogic::stance_of(id)), stance) << id << " " << rep;
    }
    EXPECT_EQ(FactionLogic::add_rep("cyb_traders", 300), 100);
    EXPECT_EQ(FactionLogic::add_rep("nobody", 5), 0);
    EXPECT_TRUE(FactionLogic::presence(0).empty());
}


TEST_F(Factions, TrucesAndHiredCrews) {
    be_rich();
    const int64_t system = where("pirate_skarn"),
                  strength = FactionLogic::present(system, "pirate_skarn").strength;
    const double threat = FactionLogic::threat(system);
    EXPECT_EQ(FactionLogic::bribe_cost(system, "pirate_skarn", 12, "metal").whole("metal"), 120 * strength);
    EXPECT_EQ(FactionLogic::check_bribe(system, "pirate_skarn", 7), "hours");
    EXPECT_TRUE(FactionLogic::start_bribe(system, "pirate_skarn", 6));
    EXPECT_EQ(FactionLogic::stance_of("pirate_skarn"), FactionLogic::Stance::Truce);
    EXPECT_LT(FactionLogic::threat(system), threat);
    EXPECT_EQ(FactionLogic::threat(system, Clock::base_seconds() + 6 * HOUR), threat) << "for whoever comes then";
    EXPECT_EQ(FactionLogic::check_bribe(system, "pirate_skarn"), "not_hostile");
    pass(6 * HOUR + 1);
    EXPECT_EQ(FactionLogic::stance_of("pirate_skarn"), FactionLogic::Stance::Hostile);

    const int64_t before = FactionLogic::rep("pirate_vael");
    EXPECT_TRUE(FactionLogic::start_hire_mercs("pirate_vael", 3));
    pass(HOUR);
    EXPECT_TRUE(FactionLogic::start_hire_mercs("pirate_vael", 1));
    EXPECT_EQ(FactionLogic::merc_defense(), 120);   // the better crew stays, the contract starts anew
    EXPECT_EQ(FactionLogic::rep("pirate_vael"), before + 3);
    pass(6 * HOUR);
    EXPECT_EQ(FactionLogic::merc_defense(), 0);

    Sim::state().record("ship").set("population", 500);
    EXPECT_EQ(FactionLogic::check_bribe(system, "pirate_skarn", 6, "population"),
              "resources");   // nobody sells the last of them
}


TEST_F(Factions, HuntsClearASystemForSomeHours) {
    be_rich();
    const int64_t system = where("pirate_skarn");
    FactionLogic::st().record("bounties").set("pirate_skarn", 500.0);
    Clock::Task task = FactionLogic::start_hunt(system, "pirate_skarn");
    EXPECT_EQ(FactionLogic::check_hunt(system, "pirate_skarn"), "busy");
    hold("metal", 0);
    finish(task);
    EXPECT_GE(Sim::get_resource("metal"), 540);
    EXPECT_EQ(FactionLogic::check_hunt(system, "pirate_skarn"), "absent");
    Orders::settle(task);
    EXPECT_EQ(FactionLogic::rep("pirate_skarn"), -8);   // told twice, settled once
    pass(8 * HOUR);
    EXPECT_FALSE(FactionLogic::present(system, "pirate_skarn").empty());
}


TEST_F(Factions, NewsNameThePlace) {
    FactionLogic::tell("log.fac.hunt_done", "pirate_skarn", {{"system", 5}, {"metal", 40}});
    List log = Sim::state().list("log");
    const Text news = Sim::log_text(log.at(int64_t(log.size()) - 1)),
               place = GalaxyGen::ensure().at(5).text("name");
    EXPECT_TRUE(text::has(news, place)) << news.c_str();
    EXPECT_TRUE(text::has(news, FactionLogic::name_of("pirate_skarn"))) << news.c_str();

    translations::load();
    translations::set_locale("ja");
    EXPECT_TRUE(text::has(Sim::log_text(log.at(int64_t(log.size()) - 1)), tr("fac.pirate_skarn.name")))
        << "in the language in which it is read";
    translations::set_locale("en");
}


TEST_F(Factions, TheSwarmGrowsBack) {
    be_rich();
    const int64_t system = where("biomorph");
    const double level = FactionLogic::infest(system);
    pass(10 * HOUR);
    EXPECT_NEAR(FactionLogic::infest(system), level + 15, 1e-6);
    finish(FactionLogic::start_cleanse(system));
    EXPECT_EQ(FactionLogic::check_cleanse(system), "clean");
    pass(24 * HOUR + 4 * HOUR);
    EXPECT_NEAR(FactionLogic::infest(system), 6, 0.01);
}


TEST_F(Factions, TradersSellThreeThingsADay) {
    be_rich();
    const int64_t system = where("cyb_traders");
    for (int64_t day = 0; day < 30; ++day) {
        std::set<Text> goods;
        for (const FactionLogic::Offer& offer : FactionLogic::offers(day)) goods.insert(offer.good);
        EXPECT_EQ(goods.size(), 3u);
    }
    const FactionLogic::Offer offer = FactionLogic::offers().at(1);
    hold(offer.good, 0);
    EXPECT_TRUE(FactionLogic::start_trade(system, 1));
    EXPECT_EQ(Sim::get_resource(offer.good), double(offer.amount));
    EXPECT_EQ(FactionLogic::check_trade(system, 1), "sold");
    EXPECT_EQ(FactionLogic::check_trade(system, 3), "bad_offer");
    pass(24 * HOUR);
    EXPECT_EQ(FactionLogic::check_trade(system, 1), "");

    const auto lines = text::split(FactionLogic::glyph_message(system), "\n");
    ASSERT_EQ(lines.size(), 3u);
    for (const Text& line : lines) EXPECT_TRUE(text::length(line) >= 4 && text::length(line) <= 7);
}
