#include "rules/core/Wallet.h"
#include "rules/core/settlement.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "tests/rules/economy/game.h"

#include <cmath>

namespace {

class Stores : public ColonyGame {
protected:
    Stores() {
        for (Text id : EnergyLogic::provider_ids()) EnergyLogic::unregister_provider(id);
        StorageLogic::unregister_source("colonies");
        VessaLogic::catalogue().replace({});   // her holds would add to every store
    }
    ~Stores() override {
        EnergyLogic::unregister_provider("test");
        Wallet::register_energy_providers();
    }

    // A store of this size for energy, which is made and used at these rates.
    void power(double cap, double output, double use, bool charge = true) {
        StorageLogic::catalogue().replace(
            {{"resources", List::of(Record{{"id", "energy"}, {"tier", 1}})},
             {"tiers", List::of(Record{{"tier", 1}, {"cap_factor", cap / StorageLogic::TRUNK}})}});
        EnergyLogic::register_provider("test", [=] {
            return EnergyLogic::Figures{output, use, charge};
        });
        EnergyLogic::advance();
    }
};

}


TEST_F(Stores, EnergyIsChargedThenUsedMinuteByMinute) {
    struct Case {
        const char* name;
        double stock, output, use;
        int64_t minutes;
        double after;
    };
    const Case cases[] = {
        {"the gain stops at the rim before the use", 900, 200, 150, 1, 850},
        {"never below nothing", 10, 50, 100, 1, 0},
        {"a night of surplus leaves a full store", 100, 200, 150, 600, 850},
        {"a night of shortage empties it", 900, 100, 150, 600, 0},
        {"more than a day is given up", 0, 1, 0, 3 * 1440, 1000},
    };
    for (const Case& c : cases) {
        new_game();
        power(1000, c.output, c.use);
        hold("energy", c.stock);
        pass(double(c.minutes) * 60 + 30);
        EXPECT_EQ(EnergyLogic::advance(), std::min<int64_t>(c.minutes, 1440)) << c.name;
        EXPECT_DOUBLE_EQ(Sim::get_resource("energy"), c.after) << c.name;

        pass(30);   // the half minute is not lost, unless a day was given up
        EXPECT_EQ(EnergyLogic::advance(), c.minutes < 1440) << c.name;
    }
}


TEST_F(Stores, AnEmptyStoreSlowsEverything) {
    power(1000, 30, 60, false);
    hold("energy", 1);
    EXPECT_DOUBLE_EQ(EnergyLogic::eff(), 1);
    hold("energy", 0);
    EXPECT_DOUBLE_EQ(EnergyLogic::eff(), 0.5);
    pass(600);
    EnergyLogic::advance();
    EXPECT_DOUBLE_EQ(Sim::get_resource("energy"), 0);   // whoever does not charge moves the stock himself

    power(1000, 0, 60);
    EXPECT_DOUBLE_EQ(EnergyLogic::eff(), 0.25);
}


TEST_F(Stores, CapsFollowTheTierAndTheSources) {
    StorageLogic::catalogue().replace(
        {{"resources", List::of(Record{{"id", "free"}, {"tier", 0}}, Record{{"id", "quarter"}, {"tier", 1}},
                                Record{{"id", "none"}, {"tier", 2}})},
         {"tiers", List::of(Record{{"tier", 1}, {"cap_factor", 0.25}}, Record{{"tier", 2}, {"cap_factor", 0}})}});
    struct Case {
        const char* id;
        double cap, room, fill, minutes;
    };
    for (const Case& c : {Case{"free", -1, INFINITY, -1, -1}, Case{"unknown", -1, INFINITY, -1, -1},
                          Case{"quarter", 500, 500, 0, 500}, Case{"none", 0, 0, 1, 0}}) {
        EXPECT_DOUBLE_EQ(StorageLogic::cap(c.id), c.cap) << c.id;
        EXPECT_DOUBLE_EQ(StorageLogic::room(c.id), c.room) << c.id;
        EXPECT_DOUBLE_EQ(StorageLogic::fill(c.id), c.fill) << c.id;
        EXPECT_DOUBLE_EQ(StorageLogic::minutes_to_full(c.id, 60), c.minutes) << c.id;
    }
    hold("quarter", 600);
    EXPECT_DOUBLE_EQ(StorageLogic::protected_amount("quarter"), 50);

    StorageLogic::register_source("test", [] { return 2000.0; });
    EXPECT_DOUBLE_EQ(StorageLogic::cap("quarter"), 1000);
    StorageLogic::unregister_source("test");
}


TEST_F(Stores, AFullStoreIsToldOnceUntilItHasHadRoom) {
    auto told = [] { return Sim::log().size(); };
    const size_t before = told();
    const double cap = StorageLogic::cap("metal");
    for (double share : {1.0, 0.95, 1.0}) {            // a little is used and comes back at once
        hold("metal", share * cap);
        Sim::add_resource("metal", cap, true);
        pass(2 * HOUR);
        StorageLogic::advance();
    }
    EXPECT_EQ(told(), before + 1);

    hold("metal", cap / 2);
    StorageLogic::advance();
    Sim::add_resource("metal", cap, true);
    EXPECT_EQ(told(), before + 2);
}
