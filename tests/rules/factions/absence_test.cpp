// Everything that threatens or is harvested comes due while the game is closed. On return it is settled once: tasks by
// their end, then raids, then the machines.
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/core/Economy.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "tests/late_game/playing.h"
#include "tests/rules/space/home_game.h"

#include <map>

namespace {

constexpr double MINUTE = 60, HOUR = 3600, DAY = 86400;

class Absence : public HomeGame {
protected:
    // On the evening of day 12: a harvest, an assault, a sortie and a raid are under way.
    void leave_everything_under_way() {
        new_game();
        ThreatLogic::force_sod = 0;
        colony({"kepler_scope"}).key();
        hold("energy", 1e7);   // ships without energy stand still
        FleetLogic::add_ships("harvester_2", 1);
        FleetLogic::add_ships("heavy_3", 60);
        MegaLogic::reveal("hearth");
        Sim::state().record("galaxy").set("current_system", MegaLogic::get_object("hearth").system);
        let_time_pass(11 * DAY + 20 * HOUR, HOUR);

        EXPECT_FALSE(AsteroidLogic::start_harvest(0, 0).empty());
        EXPECT_FALSE(MegaLogic::start_assault("hearth", 0).empty());
        EXPECT_EQ(CyberLogic::attack(CyberLogic::contacts().at(0).id), "");
        Sim::state().set("log", List());
    }

    // Which of them were settled, in this order; each kind of news once.
    static std::vector<Text> settled() {
        static const std::map<Text, Text> news = {{"log.asteroid_harvested", "harvest"}, {"log.mega_won", "assault"},
                                                  {"log.fac.raid_won", "raid"},          {"log.fac.raid_lost", "raid"},
                                                  {"log.cyber.down", "sortie"},          {"log.cyber.void", "sortie"}};
        std::vector<Text> order;
        for (Record entry : Sim::state().list("log")) {
            auto found = news.find(entry.text("key"));
            if (found != news.end() && (order.empty() || !(order.back() == found->second)))
                order.push_back(found->second);
        }
        return order;
    }

    ~Absence() override { ThreatLogic::reset_hooks(); }
};

}


TEST_F(Absence, IsSettledOnceAndInOrder) {
    struct {
        double away;
        std::vector<Text> settled;
    } cases[] = {
        {MINUTE, {}},
        {DAY, {"assault", "harvest", "raid", "sortie"}},
        {10 * DAY, {"assault", "harvest", "raid", "sortie"}},
    };
    for (auto& [away, expected] : cases) {
        leave_everything_under_way();
        const int64_t battles = CyberLogic::peek().whole("battles");
        pass(away);
        Economy::tick();
        EXPECT_EQ(settled(), expected) << away;

        const size_t raids = FactionLogic::raid_log(99).size(), log = Sim::state().list("log").size();
        Economy::tick();
        EXPECT_EQ(FactionLogic::raid_log(99).size(), raids);
        EXPECT_EQ(Sim::state().list("log").size(), log) << away;
        EXPECT_EQ(FleetLogic::total_of(FleetLogic::AWAY) == 0, away > MINUTE);
        EXPECT_EQ(CyberLogic::peek().whole("battles"), battles + (away > MINUTE));
        EXPECT_TRUE(PirateLogic::inbound().empty() || PirateLogic::inbound().at(0).left > 0);
    }
}
