#include "rules/shop/ShopLogic.h"
#include "rules/vessa/FleetSkins.h"
#include "rules/vessa/SkinLogic.h"
#include "tests/rules/fleet/fleet_game.h"

namespace {

using Skins = FleetGame;

}


TEST_F(Skins, SayWhyTheyCannotBeHad) {
    struct Case {
        const char *kind, *id, *buy, *apply;
    };
    const Case cases[] = {
        {"vessa", "forge", "owned", "applied"}, {"vessa", "no_such_skin", "unknown", "unknown"},
        {"fleet", "aurora", "owned", "applied"}, {"fleet", "hammer", "trophy", "locked"},
        {"fleet", "trigon", "unknown", "locked"}, {"fleet", "hive", "unknown", "unknown"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(SkinLogic::check_buy(c.kind, c.id), c.buy) << c.id;
        EXPECT_EQ(SkinLogic::check_apply(c.kind, c.id), c.apply) << c.id;
    }
}


TEST_F(Skins, AreWornOnceOwned) {
    SkinLogic::st().list("fleet").append("glacier");
    EXPECT_TRUE(SkinLogic::apply("fleet", "glacier"));
    EXPECT_EQ(FleetSkins::selected("heavy"), "glacier");
    EXPECT_EQ(FleetSkins::selected("agile"), "falcon");

    Sim::state().record("fleet_skin").set("agile", "glacier");
    Sim::state().record("ship").set("skin", "no_such_skin");
    SkinLogic::reconcile();
    EXPECT_EQ(write_json(Sim::state().record("fleet_skin")), R"({"heavy":"glacier"})");
    EXPECT_EQ(SkinLogic::current("vessa"), "forge");
}


TEST_F(Skins, DressShipsByClassAndEnemiesByFaction) {
    const std::pair<const char*, const char*> classes[] = {
        {"heavy_2", "heavy"}, {"agile_7", "agile"}, {"lance_1", ""}, {"scout", ""}};
    for (auto [ship, cls] : classes) EXPECT_EQ(FleetSkins::class_of(ship), cls) << ship;
    EXPECT_EQ(FleetSkins::tier_of("agile_7"), 5);

    const std::pair<const char*, const char*> pictures[] = {
        {"heavy_2", "assets/fleet_art/aurora_t2.webp"}, {"transport_3", "assets/fleet_art/hauler_t3.webp"}, {"vessa_forge", ""}};
    for (auto [ship, picture] : pictures) EXPECT_EQ(FleetSkins::texture_for(ship), picture);

    struct Case {
        const char* faction;
        int64_t tier;
        const char* line;
    };
    const Case cases[] = {{"pirate", 1, "hammer"},  {"pirate", 4, "trigon"},           {"human", 2, "ray"},
                          {"empire", 5, "bastion"}, {"biomorph", 3, "swarm"},          {"biomorph", 4, "reefwhale"},
                          {"cyborg", 1, "phantom"}, {"cyb_guardians", 1, "catamaran"}, {"nobody", 1, ""}};
    for (const Case& c : cases) EXPECT_EQ(FleetSkins::enemy_line(c.faction, c.tier), c.line) << c.faction;
    EXPECT_EQ(FleetSkins::fit_rect({200, 100}, {0, 0, 100, 100}), Rect(0, 25, 100, 50));
}
