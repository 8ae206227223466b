#include "base/files.h"
#include "rules/body/BodyLogic.h"
#include "rules/body/BodyPresets.h"
#include "rules/body/PlanetStyle.h"
#include "rules/body/PlanetTextures.h"
#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "tests/rules/fleet/fleet_game.h"

namespace {

using Scans = FleetGame;
using Looks = FleetGame;

class Textures : public FleetGame {
protected:
    Textures() {
        PlanetTextures::set_index().replace(
            read_json(R"({"earthlike": [{"id": "a"}, {"id": "b"}, {"id": "c"}], "pluto": [{"id": "p"}]})").record());
        PlanetTextures::variant_index().replace(
            read_json(R"({"mars": {"ids": ["m0", "m1"], "dedicated": true}, "barren": {"ids": ["r0"]}})").record());
    }
};

Record entry(const char* id) { return Data::get_entry(id); }

}


TEST_F(Scans, PayOnceForEachKind) {
    double science = Sim::get_resource("science");
    Clock::Task task = BodyLogic::start_scan("b_ocean");
    EXPECT_EQ(task.text("frame"), "ship");
    EXPECT_TRUE(BodyLogic::start_scan("b_ocean").empty());
    come_back_after(20);
    EXPECT_TRUE(BodyLogic::is_scanned("b_ocean"));
    EXPECT_EQ(Sim::get_resource("science"), science + BodyLogic::science_value("b_ocean"));
    Orders::settle(task);
    EXPECT_EQ(Sim::get_resource("science"), science + BodyLogic::science_value("b_ocean"));
    EXPECT_TRUE(BodyLogic::start_scan("no_such_kind").empty());
}


TEST_F(Scans, AnotherKindIsAnotherBody) {
    Sim::state().set("body", read_json(R"({"current_id": "b_mars", "visual_seed": 5, "index": 2, "name": "x", "scanned": 3})"));
    BodyLogic::set_current("b_mars");
    EXPECT_EQ(BodyLogic::section().whole("visual_seed"), 5);
    BodyLogic::set_current("no_such_kind");
    EXPECT_EQ(BodyLogic::current_id(), "b_mars");
    BodyLogic::set_current("b_ocean");
    EXPECT_EQ(write_json(BodyLogic::section()), R"({"current_id":"b_ocean","name":"x","scanned":{}})");
}


TEST_F(Looks, EveryKindOfTheCatalogueHasOne) {
    for (const List& list : {Data::stars(), Data::bodies(), Data::phenomena()})
        for (Record each : list) {
            const BodyPreset look = BodyPresets::preset_for(each);
            EXPECT_GT(look.view_radius, 0) << each.text("id").view();
            EXPECT_EQ(!look.solid() || look.name.view().starts_with("brown"), BodyPresets::is_stellar(each)) << each.text("id").view();
        }
    EXPECT_EQ(BodyPresets::preset_name({{"id", "new"}, {"class", "new"}}), "barren");
    EXPECT_EQ(BodyPresets::preset_name({{"id", "m_captured"}, {"class", "moon"}}), "triton");
}


TEST_F(Looks, GiantsKeepTheirMoonsOutsideTheirRings) {
    BodyPreset look = BodyPresets::preset_for(entry("b_cold_jovian"));
    EXPECT_DOUBLE_EQ(look.rings.outer, 2.3);
    EXPECT_DOUBLE_EQ(look.rings.opacity, 0.85);
    EXPECT_DOUBLE_EQ(look.moons[0].distance, 2.6);
    EXPECT_DOUBLE_EQ(look.moons[1].distance, 3);
    EXPECT_NEAR(look.view_radius, 2.833, 0.001);
    EXPECT_DOUBLE_EQ(BodyPresets::preset_for(entry("b_ice_giant")).rings.opacity, 0.55);

    List moons;
    for (int64_t i = 0; i < 15; ++i) moons.append(Record{{"moon_a", 20 - i}, {"radius_rel", 0.3}});
    BodyPresets::attach_moons(look, moons);
    EXPECT_EQ(look.moons.size(), 12u);
    EXPECT_NEAR(look.moons[0].distance, 2.42, 1e-9);
    EXPECT_FALSE(BodyPresets::preview_moons(look).empty());
    EXPECT_TRUE(BodyPresets::preview_moons(BodyPresets::preset_for(entry("b_mars"))).empty());
}


TEST_F(Looks, StarsGlowByTheirTemperature) {
    struct Case {
        double t_k;
        Colour glow;
    };
    for (const Case& c : {Case{500, {1, 0.2664f, 0}}, Case{1000, {1, 0.2664f, 0}}, Case{5778, {1, 0.9506f, 0.9041f}},
                          Case{50000, {0.5948f, 0.7276f, 1}}}) {
        Colour glow = BodyPresets::blackbody(c.t_k);
        EXPECT_NEAR(glow.r, c.glow.r, 1e-4) << c.t_k;
        EXPECT_NEAR(glow.g, c.glow.g, 1e-4) << c.t_k;
        EXPECT_NEAR(glow.b, c.glow.b, 1e-4) << c.t_k;
    }
    EXPECT_NEAR(BodyPresets::star_display_color(10000).r, 0.5087, 1e-4);

    const std::pair<const char*, double> given[] = {
        {"[3000, 12000]", 6000}, {"[0, 5000]", 1}, {"[7000]", 1}, {"4200", 4200}, {"null", 1}};
    for (auto [range, t_k] : given)
        EXPECT_EQ(BodyPresets::entry_temperature({{"temperature_k", read_json(range)}}, 1), t_k) << range;
}


TEST_F(Looks, OfTheMapAreTheSameForTheSameSeed) {
    EXPECT_EQ(PlanetStyle::style_for("b_cold_jovian", 7).shader, PlanetStyle::style_for("b_cold_jovian", 7).shader);
    for (int64_t seed = 0; seed < 50; ++seed) {
        const PlanetStyle jovian = PlanetStyle::style_for("b_cold_jovian", seed);
        EXPECT_TRUE(jovian.ring.outer >= 2.162 && jovian.ring.outer <= 2.392);
        EXPECT_NEAR(jovian.extent, jovian.ring.outer + 0.06, 1e-6);
        EXPECT_TRUE(jovian.spin >= 0.14 && jovian.spin <= 0.22);
        EXPECT_EQ(PlanetStyle::style_for("b_eyeball", seed).spin, 0);
    }
    const PlanetStyle unknown = PlanetStyle::style_for("new", 1);
    EXPECT_FLOAT_EQ(unknown.extent, 1.192f);
    EXPECT_EQ(unknown.shader.real("craters"), 0.6);
    EXPECT_FLOAT_EQ(PlanetStyle::style_for("s_comet", 1).extent, 3.2f);
    EXPECT_TRUE(PlanetStyle::style_for("s_kuiper", 1).belt);
    EXPECT_EQ(PlanetStyle::ring_spec("b_ice_giant").outer, 2.05);
    EXPECT_FALSE(PlanetStyle::ring_spec("b_earthlike"));
}


TEST_F(Looks, EveryWorldHasAMapOfItsOwnId) {
    std::set<std::string> ids;
    int64_t all = 0;
    const auto note = [&](const Text& id) { ids.emplace(id.view()), ++all; };
    for (auto [type, sets] : PlanetTextures::set_index()())
        for (Record set : sets.list()) note(set.text("id"));
    for (auto [family, page] : PlanetTextures::variant_index()())
        for (Text id : page.record().list("ids")) note(id);
    EXPECT_EQ(int64_t(ids.size()), all) << "saved games tell them apart by it";

    for (auto [preset, types] : read_json(*packaged::read("data/planet_textures.json")).record().record("types")) {
        const PlanetTextures::Maps set = PlanetTextures::render_pick(preset, 7);
        EXPECT_TRUE(PlanetTextures::picture(set.albedo)) << preset.c_str();
        EXPECT_TRUE(set.surface().has("seed")) << preset.c_str();
    }
}


TEST_F(Textures, ArePickedBySeedOrByName) {
    using namespace PlanetTextures;
    const std::pair<int64_t, const char*> seeded[] = {{0, "a"}, {4, "b"}, {-1, "c"}};
    for (auto [seed, id] : seeded) EXPECT_EQ(pick("terrestrial", seed).id, id);
    EXPECT_EQ(pick("terrestrial", 0, "p").id, "p") << "another type's set by its name";
    EXPECT_EQ(pick("terrestrial", 0, "gone").id, "a");
    EXPECT_EQ(pick("mars", 3).id, "m1") << "its own page is the only choice";
    EXPECT_FALSE(pick("star", 3));
    EXPECT_FALSE(render_pick("terrestrial", 0)) << "nothing is installed";
    for (const char* path : {"variant/mars/20/albedo", "variant/mars/1", "variant/none/1/albedo", "nowhere.webp", ""})
        EXPECT_FALSE(picture(path)) << path;
}


TEST_F(Textures, AreSpreadOverASystem) {
    List worlds;
    for (int i = 0; i < 4; ++i) worlds.append(Record{{"id", "b_earthlike"}, {"name", "x"}});
    std::set<std::string> first_three;
    for (int64_t i = 0; i < 3; ++i)
        first_three.insert(std::string(PlanetTextures::system_id(worlds, i, "terrestrial").view()));
    EXPECT_EQ(first_three.size(), 3u);
    EXPECT_EQ(PlanetTextures::system_id(worlds, 3, "terrestrial"), PlanetTextures::system_id(worlds, 0, "terrestrial"));
    EXPECT_EQ(PlanetTextures::system_id(worlds, 9, "terrestrial"), "");

    Sim::state().set("tex_used", read_json(R"({"a": 2, "b": 1, "c": 1})"));
    Record world = worlds.at(0);
    Text chosen = PlanetTextures::assigned_id(world, "terrestrial");
    EXPECT_TRUE(chosen == "b" || chosen == "c");
    EXPECT_EQ(Sim::state().record("tex_used").whole(chosen), 2);
    EXPECT_EQ(PlanetTextures::assigned_id(world, "terrestrial"), chosen);
    EXPECT_EQ(PlanetTextures::known_id(world, "mars"), "") << "of a look that it no longer has";
}
