// What players read after a battle.
#include "base/text.h"
#include "base/translate.h"
#include "kit/widgets/Chip.h"
#include "platform/widgets/Label.h"
#include "platform/widgets/Range.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/BattleReport.h"
#include "screens/fleet/BattleTexts.h"
#include "tests/watching.h"

namespace {

// A raid on a colony, told from its defender's side.
Record raid(const char* winner) {
    auto sides = [](const Record& attacker, const Record& defender) { return Record{{"attacker", attacker}, {"defender", defender}}; };
    const Record round = {{"attacker_hp", 50}, {"attacker_sh", 0},  {"attacker_dmg", 20},
                          {"defender_hp", 70}, {"defender_sh", 10}, {"defender_dmg", 50}};
    return {{"side", "defender"}, {"winner", winner}, {"kind", "siege"}, {"source", "raid"}, {"faction", "biomorph"},
            {"rounds", List::of(round)},
            {"survivors", sides({{"raid_heavy_2", 1}}, {{"heavy_1", 3}})},
            {"losses", sides({{"raid_heavy_2", 4}}, {{"heavy_1", 2}, {"garrison", 1}})},
            {"damaged", sides({}, {{"heavy_1", 1}})},
            {"destroyed", sides({{"raid_heavy_2", 4}}, {{"heavy_1", 1}, {"garrison", 1}})},
            {"loot", Record{{"metal", 77}}}, {"stolen", Record{{"metal", 55}, {"gems", 0.4}}}};
}

class BattleReportTest : public Watching {
protected:
    BattleReportTest() : Watching({900, 1200}) {
        translations::set_locale("en");
    }

    // All that is written, line by line.
    std::string read(const Record& battle) {
        stage.root().free_children();
        stage.root().add<BattleReport>(battle).cover();
        robot.frames(2);
        std::string all;
        for (Label* label : stage.all<Label>()) all += std::string(label->text().view()) + "\n";
        for (Chip* chip : stage.all<Chip>()) all += std::string((chip->content().value + " " + chip->content().caption).view()) + "\n";
        return all;
    }
};

}


TEST_F(BattleReportTest, TellsALostRaidFromTheColonysSide) {
    const std::string told = read(raid("attacker"));
    for (const char* line : {"DEFEAT", "Siege · rounds: 1", "Raid: Biomorph Swarm", "Garrison ×1", "2 lost", "1 to the dock",
                             "4 enemies out", "Taken from you: Metal\u00A055\n", "Best answer to heavy ships: "})
        EXPECT_TRUE(text::has(told, line)) << line << " is missing in\n" << told;
    EXPECT_FALSE(text::has(told, "Loot")) << "what the raiders won is no loot of the player";

    robot.seconds(1);
    const auto bars = stage.all<ProgressBar>();
    ASSERT_EQ(bars.size(), 2u);
    EXPECT_NEAR(bars[0]->value(), 0.8, 0.01) << "80 of 100 are left to the colony";
    EXPECT_NEAR(bars[1]->value(), 0.5, 0.01);
}

TEST_F(BattleReportTest, TellsWhatWasWonAndWhenNobodyFoughtYet) {
    const std::string won = read(raid("defender"));
    EXPECT_TRUE(text::has(won, "VICTORY") && text::has(won, "Loot: Metal\u00A077")) << won;
    EXPECT_FALSE(text::has(won, "Best answer")) << "winners need no advice";

    Record held = raid("draw");
    EXPECT_TRUE(text::has(read(held), "Nobody won, and they got into the stores. This would have held the colony: Fortress")) << read(held);
    held.set("won", true);
    EXPECT_TRUE(text::has(read(held), "The colony held"));
    EXPECT_EQ(read({}), "No battle yet. Long may it last.\n");
}

TEST_F(BattleReportTest, NamesEveryKindOfShip) {
    EXPECT_EQ(BattleTexts::ship_name("heavy_1"), tr("starfleet.ship.heavy_1.name"));
    EXPECT_EQ(BattleTexts::ship_name("raid_heavy_2"), fill(tr("battle5.unit.raid"), {{"line", "heavy ships"}, {"tier", 2}}));
    EXPECT_EQ(BattleTexts::ship_name("pirate_boss_4"), "Pirates: flagship, tier 4");
    EXPECT_EQ(BattleTexts::ship_name("cyber_mother_core_elite"), "Mother core");
    EXPECT_EQ(BattleTexts::ship_name("raid_heavy_x"), "Raid Heavy X");
}

TEST_F(BattleReportTest, AForecastTellsADrawFromAHopelessFight) {
    auto chance = [&](double win, double draw) {
        stage.root().free_children();
        const Battle::Forecast odds = {.win = win, .draw = draw, .lose = 1 - win - draw};
        stage.root().add<BattleForecast>(odds).cover();
        return stage.root().find<Label>("Chance")->text();
    };
    EXPECT_EQ(chance(0.06, 0.94), "94\u00A0%") << "that nobody wins";
    EXPECT_EQ(chance(0.06, 0.14), "6\u00A0%") << "of a victory";
}
