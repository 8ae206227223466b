#include "rules/cyber/CyberLogic.h"

#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "tests/rules/space/home_game.h"

#include <cmath>
#include <map>

namespace {

class Cyber : public HomeGame {
protected:
    ~Cyber() override { CyberLogic::set_override(-1); }

    void arm(const char* ship = "heavy_2", int64_t ships = 20) {
        FleetLogic::add_ships(ship, ships);
        CyberLogic::advance();
        pass(CyberLogic::num("first_delay_s"));
        CyberLogic::advance();
    }

    static Text first_contact() { return CyberLogic::contacts().at(0).id; }

    void end_sortie() {
        pass(300);
        CyberLogic::advance();
    }
};

}


TEST_F(Cyber, WaitsForTheFirstWarship) {
    CyberLogic::advance();
    EXPECT_TRUE(CyberLogic::peek().missing());
    arm();
    ASSERT_EQ(CyberLogic::contacts().size(), 1u);
    const CyberLogic::Contact drone = CyberLogic::contacts().front();
    EXPECT_EQ(drone.type, "glitch_drone");
    EXPECT_EQ(drone.line, "light");
    EXPECT_TRUE(drone.count >= 2 && drone.count <= 4);

    Sim::state().record("galaxy").set("current_system", 5);
    CyberLogic::advance();
    EXPECT_EQ(CyberLogic::info().system, 5);   // it follows the mothership
}


TEST_F(Cyber, WavesAreAsStrongAsTheirLevel) {
    for (int64_t level = 1; level <= CyberLogic::level_cap(); ++level)
        for (int64_t wave = 2; wave < 12; ++wave) {
            List contacts = CyberLogic::compose(level, wave, 0);
            double power = 0;
            int64_t metal = 0;
            for (Record contact : contacts) {
                power += CyberLogic::wave_power_of(contact) /
                         (contact.flag("elite") ? CyberLogic::cfg().record("elite").real("mult") : 1);
                metal += contact.record("reward").whole("metal") / (contact.flag("elite") ? 2 : 1);
            }
            EXPECT_NEAR(power / CyberLogic::wave_power(level), 1, 0.02) << level << " " << wave;
            EXPECT_NEAR(double(metal) / CyberLogic::wave_reward(level).real("metal"), 1, 0.04);
            EXPECT_EQ(canonical(contacts), canonical(CyberLogic::compose(level, wave, 0)));
        }
}


TEST_F(Cyber, HeavyMachinesComeMoreOften) {
    std::map<Text, int> times;
    for (int64_t wave = 2; wave < 300; ++wave)
        for (Record contact : CyberLogic::compose(CyberLogic::level_cap(), wave, 0)) ++times[contact.text("type")];
    EXPECT_GT(times["mother_core"], 1.1 * times["glitch_drone"]);
}


TEST_F(Cyber, PaysByTheMachine) {
    arm();
    const double metal = CyberLogic::wave_reward(CyberLogic::info().level).real("metal"),
                 told = CyberLogic::contacts().front().reward.real("metal"), before = Sim::get_resource("metal");
    EXPECT_EQ(CyberLogic::check_attack("c9_9"), "unknown");
    ASSERT_EQ(CyberLogic::attack(first_contact()), "");
    EXPECT_EQ(CyberLogic::check_attack(first_contact()), "busy");
    end_sortie();
    EXPECT_EQ(CyberLogic::info().cleared, 1);
    EXPECT_GT(CyberLogic::info().next_left, 0);
    EXPECT_NEAR(Sim::get_resource("metal") - before, metal * 0.75, 2);   // the rest lies among the wrecks
    EXPECT_EQ(Sim::get_resource("metal") - before, told);
    EXPECT_FALSE(CyberLogic::take_pending_report().empty());
    EXPECT_TRUE(CyberLogic::take_pending_report().empty());
}


TEST_F(Cyber, TheOddsHoldWhileTheFleetFlies) {
    arm("heavy_1", 3);
    FleetLogic::promote({{"heavy_1", List::of(2, 0, 0)}});
    const Text contact = first_contact();
    const double promised = CyberLogic::forecast(contact).power_me;
    ASSERT_EQ(CyberLogic::attack(contact), "");
    EXPECT_EQ(CyberLogic::forecast(contact).power_me, promised);
}


TEST_F(Cyber, ShipsComeHomeOnEveryPath) {
    for (const char* fate : {"fought", "wave gone", "ships gone", "switched off", "arrived, then switched off"}) {
        new_game();
        arm();
        ASSERT_EQ(CyberLogic::attack(first_contact()), "") << fate;
        EXPECT_EQ(FleetLogic::active("heavy_2"), 0);

        const std::string_view what = fate;
        if (what == "wave gone") CyberLogic::section().set("wave", Record());
        if (what == "ships gone") FleetLogic::remove_ships({{"heavy_2", 20}}, true);
        if (what == "arrived, then switched off") {
            pass(CyberLogic::section().record("sortie").real("travel_seconds"));
            CyberLogic::advance();
            EXPECT_TRUE(CyberLogic::section().record("sortie").flag("locked"));
        }
        if (what.ends_with("switched off")) CyberLogic::set_override(0);
        end_sortie();
        EXPECT_EQ(FleetLogic::away("heavy_2"), 0) << fate;
        EXPECT_TRUE(CyberLogic::peek().record("sortie").empty()) << fate;
        EXPECT_EQ(FleetLogic::count("heavy_2"), what == "ships gone" ? 0 : 20) << fate;
        CyberLogic::set_override(-1);
    }
}
