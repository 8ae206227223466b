// Heights that taps are tested against, and outlines that can be filled in upright strips.
#include "screens/colony/art/BuildingPlans.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

struct Tops {
    const char* id;
    double tops[3];                                    // by level, in tiles
};
constexpr Tops TABLE[] = {
    {"command_center", {1.58, 1.66, 1.74}}, {"colony_settlement", {0.88, 0.88, 1.05}}, {"habitat_module", {0.63, 0.63, 1.05}},
    {"mine", {1.18, 1.18, 1.18}},           {"deep_core_drill", {1.18, 1.18, 1.18}},   {"water_intake", {0.72, 0.72, 0.85}},
    {"gas_siphon", {1.55, 1.55, 1.55}},     {"he3_extractor", {1.2, 1.2, 1.2}},        {"exotic_probe", {1.2, 1.2, 1.2}},
    {"hydroponics", {0.56, 0.44, 0.62}},    {"water_recycler", {0.5, 0.5, 0.95}},      {"fuel_separator", {0.5, 0.5, 0.95}},
    {"atmo_processor", {1.28, 1.28, 1.28}}, {"med_bay", {0.4, 0.4, 0.82}},             {"landing_pad", {0.07, 0.6, 0.6}},
    {"depot", {0.34, 0.6, 0.88}},           {"transport_hub", {0.57, 0.71, 1.06}},     {"research_complex", {1.07, 1.07, 1.07}},
    {"quanta_synth", {1.07, 1.07, 1.07}},   {"observatory", {0.8, 0.8, 0.95}},         {"turret", {0.6, 0.6, 0.66}},
    {"shield_gen", {1.04, 1.04, 1.12}},     {"bunker", {0.3, 0.46, 0.95}},             {"power_solar", {0.32, 0.32, 0.32}},
    {"power_geothermal", {0.8, 0.8, 0.8}},  {"power_he3", {0.95, 0.95, 0.95}},         {"power_fusion", {0.64, 0.64, 1.01}},
    {"plasma_condenser", {0.6, 0.6, 0.69}}, {"life_dome", {0.66, 0.66, 0.68}},         {"cyborg_foundry", {0.78, 0.78, 0.78}},
    {"kepler_scope", {1, 1, 1}},            {"titanium_mine", {0.8, 0.8, 0.8}},        {"tungsten_mine", {0.9, 0.9, 0.9}},
    {"neodymium_mine", {0.8, 0.8, 0.8}},    {"iridium_mine", {0.95, 0.95, 0.95}},      {"gem_mine", {0.8, 0.8, 0.8}},
    {"alloy_smelter", {1, 1, 1}},           {"bio_lab", {0.52, 0.52, 0.78}},           {"space_elevator", {1.2, 1.4, 1.6}},
    {"fortress", {0.52, 0.52, 1}},          {"carbon_quarry", {0.95, 0.95, 0.95}},
    {"xenon_trap", {1.2, 1.2, 1.2}},        {"school", {0.39, 0.39, 0.92}},            {"reading_room", {0.62, 0.62, 0.92}},
    {"council_hall", {0.7, 0.77, 1.1}},     {"anything else", {0.95, 1.1, 1.25}},
};

constexpr double SIZE = 200;

// Everything solid stays near its tile, and nothing holds a broken number.
void check_marks(const std::vector<BuildingMark>& marks, const std::string& name) {
    for (const BuildingMark& mark : marks) {
        check_marks(mark.parts, name);
        for (Vec2 point : mark.points) EXPECT_TRUE(std::isfinite(point.x) && std::isfinite(point.y)) << name;
        if (mark.kind != BuildingMark::Fill && mark.kind != BuildingMark::Shaded && mark.kind != BuildingMark::Pulse) continue;
        EXPECT_EQ(mark.colours.size(), mark.kind == BuildingMark::Shaded ? mark.points.size() : 1) << name;
        for (Vec2 point : mark.points) EXPECT_TRUE(std::abs(point.x) <= 0.52 * SIZE && point.y <= 0.27 * SIZE) << name;
    }
}

}


TEST(Buildings, StandAsHighAsTapsExpectAndKeepToTheirTile) {
    EXPECT_EQ(BuildingPlans::ids().size() + 1, std::size(TABLE));
    for (const Tops& row : TABLE)
        for (int level = 1; level <= 3; ++level) {
            const BuildingShape shape = BuildingPlans::draw(row.id, level, SIZE);
            const std::string name = row.id + std::string(" ") + std::to_string(level);
            EXPECT_NEAR(shape.top, row.tops[level - 1], 1e-6) << name;
            check_marks(shape.marks, name);
        }
}
