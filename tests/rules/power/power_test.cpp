#include "rules/battle/BattleLogic.h"
#include "rules/power/PowerLogic.h"
#include "tests/rules/economy/game.h"

using namespace PowerLogic;


TEST_F(ColonyGame, ADoctrineBindsForSixHours) {
    hold("energy", 700);
    EXPECT_EQ(check_doctrine(Doctrine::Balanced), "same");
    EXPECT_TRUE(set_doctrine(Doctrine::Economy));
    EXPECT_DOUBLE_EQ(BattleLogic::player_opts({}).atk, -0.25) << "fleets feel it in battle";
    EXPECT_DOUBLE_EQ(mult(Yield), 1.25);
    EXPECT_EQ(check_doctrine(Doctrine::Military), "cooldown");
    pass(6 * 3600);
    EXPECT_TRUE(set_doctrine(Doctrine::Military));
    EXPECT_DOUBLE_EQ(Sim::get_resource("energy"), 100);

    section().set("doctrine", "nonsense");
    EXPECT_EQ(doctrine(), Doctrine::Balanced);
}


TEST_F(ColonyGame, StrengthEarnsARank) {
    struct Case {
        double total;
        int64_t rank;
        double progress;
    };
    for (const Case& c : {Case{0, 0, 0}, Case{149.9, 0, 149.9 / 150}, Case{150, 1, 0}, Case{39999, 8, 17999.0 / 18000},
                          Case{90000, 9, 1}}) {
        EXPECT_EQ(rank_index(c.total), c.rank) << c.total;
        EXPECT_DOUBLE_EQ(rank_progress(c.total), c.progress) << c.total;
    }
}
