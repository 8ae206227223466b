#include "rules/vessa/VessaFleetLogic.h"
#include "rules/core/Orders.h"
#include "rules/vessa/VessaLogic.h"
#include "tests/rules/fleet/fleet_game.h"

using namespace VessaLogic;

namespace {

class Deck : public FleetGame {
protected:
    Deck() {
        catalogue().replace(read_json(R"({
            "layout": ["AA.", "AB"],
            "levels": [{"level": 1, "planets": 1, "slots": 2, "module_max": 3, "district_max": 3}],
            "modules": [
                {"id": "shed", "zone": "A", "seconds": 300, "cost": {"metal": 100, "energy": 40},
                 "effect": {"storage": 10, "storage_levels": [100, 250]}},
                {"id": "hall", "zone": "A", "size": [2, 1], "build_tier": 4},
                {"id": "late", "zone": "A", "need_vessa": 3},
                {"id": "secret", "zone": "A", "need_tech": "no_such_tech"},
                {"id": "palace", "zone": "A", "cost": {"metal": 1e9}}],
            "renames": {"hut": "shed"}, "removed": ["drill"]})")
                                .record());
        grant(R"({"metal": 5000, "energy": 5000, "composite": 1000})");
    }
    std::string mods() { return write_json(deck().get("mods")); }
};

}


TEST_F(Deck, RepairsItselfWithoutLosingSisterShips) {
    VessaFleetLogic::fleet().record("vessas").set("k2", Record{{"id", "k2"}, {"state", "hangar"}});
    VessaFleetLogic::fleet().list("order").append("k2");
    Sim::state().record("vessa").set("mods", 7);
    EXPECT_EQ(mods(), "{}");
    EXPECT_EQ(VessaFleetLogic::count(), 2);
}


TEST_F(Deck, SaysWhatStandsInTheWay) {
    struct Case {
        int64_t x, y;
        const char* module;
        bool rot;
        const char* code;
    };
    const Case cases[] = {
        {0, 0, "shed", false, ""},         {0, 0, "hall", false, ""},       {0, 0, "hall", true, ""},
        {1, 0, "hall", false, "shaft"},    {0, 1, "hall", false, "zone"},   {0, 1, "hall", true, "shaft"},
        {2, 0, "shed", false, "shaft"},    {2, 1, "shed", false, "shaft"},  {-1, 0, "shed", false, "shaft"},
        {0, 0, "attic", false, "unknown"}, {0, 0, "late", false, "vessa_level"}, {0, 0, "secret", false, "tech"},
        {0, 0, "palace", false, "resources"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(check_place({c.x, c.y}, c.module, c.rot), c.code) << c.module << " at " << c.x << "," << c.y;

    start_build({0, 0}, "shed");
    EXPECT_EQ(check_place({0, 0}, "hall"), "occupied");
    start_build({1, 0}, "shed");
    EXPECT_EQ(check_place({0, 1}, "palace"), "slots");
}


TEST_F(Deck, ModulesGrowAndAreTakenDown) {
    EXPECT_EQ(write_json(module_cost("shed", 2)), R"({"metal":250,"energy":100,"composite":5})");
    EXPECT_EQ(write_json(module_cost("shed", 3)), R"({"metal":600,"energy":240,"composite":24})");
    EXPECT_EQ(module_seconds("shed", 3), 2700);
    EXPECT_EQ(module_seconds("hall", 2), 172800);

    start_build({0, 0}, "shed");
    come_back_after(86400);
    for (int64_t level = 2; level <= 3; ++level) {
        EXPECT_FALSE(start_upgrade({0, 0}).empty());
        EXPECT_EQ(check_upgrade({0, 0}), "busy");
        EXPECT_FALSE(demolish({0, 0}));
        come_back_after(86400);
        EXPECT_EQ(module_at({0, 0}).level, level);
    }
    EXPECT_EQ(check_upgrade({0, 0}), "max");
    EXPECT_EQ(stats().storage, 26);

    grant(R"({"metal": 0, "energy": 0, "composite": 0})");
    EXPECT_TRUE(demolish({0, 0}));
    EXPECT_EQ(Sim::get_resource("metal"), 475);
    EXPECT_EQ(Sim::get_resource("composite"), 14);
}


TEST_F(Deck, FreesTheSlotOfAModuleThatIsNoMore) {
    deck().record("pending").set("98", Record{{"cell", "0,0"}, {"module", "hut"}, {"task", 98}});
    deck().record("pending").set("99", Record{{"cell", "1,0"}, {"module", "gone"}, {"task", 99}});
    Orders::reconcile();
    EXPECT_TRUE(deck().record("pending").empty());
    EXPECT_EQ(mods(), R"({"0,0":{"module":"shed","rot":false,"level":1}})");
}


TEST_F(Deck, PaysBackWhatOlderDecksHad) {
    grant(R"({"metal": 0, "energy": 0})");
    Sim::state().set("vessa", read_json(R"({"mods": {"0,0": {"module": "drill"}, "1,0": {"module": "hut"}},
        "pending": {"77": {"cell": "0,1", "module": "drill"}}})"));
    EXPECT_EQ(mods(), R"({"1,0":{"module":"shed","level":1}})");
    EXPECT_TRUE(deck().record("pending").empty());
    EXPECT_EQ(Sim::get_resource("metal"), 120);
    EXPECT_EQ(Sim::get_resource("energy"), 40);
}


TEST_F(Deck, DistrictsCostThreeTimesAsMuchEachLevel) {
    const std::pair<int64_t, double> prices[] = {{1, 400}, {2, 1200}, {3, 3600}, {4, 10800}};
    for (auto [level, metal] : prices) EXPECT_EQ(district_cost(level).real("metal"), metal);

    Record districts = Sim::state().record("ship").record("districts");
    const std::pair<int64_t, const char*> codes[] = {{2, ""}, {3, "vessa_level"}, {4, "max"}};
    for (auto [level, code] : codes) {
        districts.set("science", level);
        EXPECT_EQ(check_district("science"), code);
    }
    districts.set("science", 1);
    upgrade_district("science");
    EXPECT_EQ(check_district("science"), "busy");
    come_back_after(3600);
    EXPECT_EQ(district_level("science"), 2);
}
