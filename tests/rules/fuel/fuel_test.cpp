/*
 * Checks what fuel does to fights, flights and prices, on a small catalogue of its own with round
 * numbers. Time and stock are set first, then consume() or trip_pay() takes fuel from the ordinary
 * resources, and preview() tells the power that results. Nothing burns until the grace period is
 * over, so most tests let it pass first.
 */
#include "rules/fuel/FuelLogic.h"
#include "tests/rules/economy/game.h"

#include <cmath>

using namespace FuelLogic;

namespace {

constexpr const char* CONSUMER = "fleet";

// Deuterium is stored as he3 and known from the start. Fine is stored as exotic, has to be
// discovered and loses a tenth of its stock a day.
class Fuels : public ColonyGame {
protected:
    Fuels() {
        catalogue().replace(
            {{"enabled", true},
             {"order", List::of("deuterium", "fine")},
             {"grace_hours", 1},
             {"fuels",
              Record{{"deuterium",
                      Record{{"res", "he3"}, {"known", true}, {"auto", true}, {"power", 1.5}, {"burn_per_min", 1}}},
                     {"fine", Record{{"res", "exotic"}, {"power", 2}, {"decay_per_day", 0.1}}}}},
             {"quanta", Record{{"price", Record{{"fuel_per_ak", Record{{"deuterium", 0.2}}}}},
                               {"cores", Record{{"tier5_building", 1}}},
                               {"expedition", Record{{"every_n", 5}, {"amount", List::of(1, 2)}}}}},
             {"vantorium_src", Record{{"chance", 0.2}, {"amount", List::of(2, 4)}}},
             {"flights", Record{{"speed", Record{{"deuterium", 0.8}}}}}});
    }
    // Passes exactly the one hour of grace in the catalogue, so burning starts from this moment.
    void after_grace() {
        start_clock();
        pass(3600);
    }
};

}


TEST_F(Fuels, BurningGivesPowerAsFarAsTheStockGoes) {
    struct Case {
        const char* name;
        double past_grace, stock, minutes, burned, power;
        bool starved;
    };
    // In the short case 40 of 100 minutes are paid: 0.4 at power 1.5 and 0.6 at 0.5 give 0.9.
    // Where half is paid, only 30 of the 60 minutes lie after the grace period.
    const Case cases[] = {
        {"within the grace period nothing burns", 0, 40, 60, 0, 1.5, false},
        {"covered", 7200, 200, 100, 100, 1.5, false},
        {"short", 7200, 40, 100, 40, 0.4 * 1.5 + 0.6 * 0.5, true},
        {"half of the time paid", 1800, 200, 60, 30, 1.5, false},
        {"none at hand", 7200, 0, 10, 0, 0.5, true},
    };
    for (const Case& c : cases) {
        new_game();
        after_grace();
        pass(c.past_grace);
        // after_grace() has used up the hour, so the first row starts it again from now.
        if (c.past_grace == 0) section().set("t0", Clock::base_seconds());
        hold("he3", c.stock);
        consume(CONSUMER, c.minutes);
        EXPECT_NEAR(Sim::get_resource("he3"), c.stock - c.burned, 1e-9) << c.name;
        EXPECT_NEAR(preview(CONSUMER).power, c.power, 1e-9) << c.name;
        EXPECT_EQ(preview(CONSUMER).starved, c.starved) << c.name;
    }
}


TEST_F(Fuels, AFlightWithoutEnoughFuelIsSlowAndBurnsNothing) {
    after_grace();
    hold("he3", 9.5);
    // A trip is paid in full or not at all: 9.5 of the 10 needed stay in store and the flight
    // takes twice as long.
    Trip trip = trip_pay(CONSUMER, 10);
    EXPECT_TRUE(trip.starved);
    EXPECT_DOUBLE_EQ(trip.time_mult, 2);
    EXPECT_DOUBLE_EQ(Sim::get_resource("he3"), 9.5);

    hold("he3", 10);
    trip = trip_pay(CONSUMER, 10);
    EXPECT_TRUE(trip.paid);
    EXPECT_DOUBLE_EQ(trip.time_mult, 0.8);
    EXPECT_DOUBLE_EQ(Sim::get_resource("he3"), 0);
}


TEST_F(Fuels, AChosenFuelMustBeKnownAndIsNotReplaced) {
    EXPECT_FALSE(set_selection(CONSUMER, "fine"));
    EXPECT_TRUE(discover("fine"));
    EXPECT_FALSE(discover("fine"));
    EXPECT_TRUE(set_selection(CONSUMER, "fine"));
    after_grace();
    hold("he3", 100);
    hold("exotic", 0);
    // There is plenty of he3, but a chosen fuel is not exchanged for another when it runs out.
    EXPECT_EQ(resolve(CONSUMER), "");
    EXPECT_TRUE(preview(CONSUMER).starved);

    hold("exotic", 100);
    pass(12 * 3600);
    // Decay compounds: half a day at 0.9 a day leaves the square root of 0.9, about 94.87 of 100.
    EXPECT_NEAR(stock("fine"), 100 * std::sqrt(0.9), 1e-9);
}


TEST_F(Fuels, PricesTakeFuelForPartOfTheKnowledge) {
    auto price = [](double knowledge) {
        return overlay_quanta({{"ancient_knowledge", knowledge}, {"he3", 1}}, "deuterium");
    };
    EXPECT_DOUBLE_EQ(price(29).real("ancient_knowledge"), 29);
    // Of 45, half rounded down (22) is replaced and 23 stay. The fuel is 0.2 for each of the 45,
    // so 9 on top of the 1 already asked. A price of 29 is left whole.
    EXPECT_DOUBLE_EQ(price(45).real("ancient_knowledge"), 23);
    EXPECT_DOUBLE_EQ(price(45).real("he3"), 10);
    EXPECT_FALSE(building_price(4, {{"metal", 1}}).has("tech_core"));
    EXPECT_EQ(building_price(5, {{"metal", 1}}).real("tech_core"), 1);
    EXPECT_EQ(expedition_quanta(10, 7), 2);
    EXPECT_EQ(expedition_quanta(11, 0), 0);
    // The roll must lie below the chance, so 0.2 against 0.2 wins nothing. The second roll picks
    // from 2 to 4, and 0.99 gives 4.
    EXPECT_EQ(trophy("chance", "amount", 0.2, 0), 0);
    EXPECT_EQ(trophy("chance", "amount", 0.1, 0.99), 4);

    set_override(0);
    EXPECT_DOUBLE_EQ(price(45).real("ancient_knowledge"), 45);
    EXPECT_DOUBLE_EQ(preview(CONSUMER).power, 1);
    // Takes the override back, so that it doesn't reach into later tests.
    set_override(-1);
}
