// Heights that taps are tested against, and outlines that can be filled in upright strips.
#include "screens/colony/art/BuildingPlans.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace {

constexpr double SIZE = 200;

// Everything solid stays near its tile, and nothing holds a broken number. Answers how high the marks reach, in tiles.
double check_marks(const std::vector<BuildingMark>& marks, const std::string& name) {
    double high = 0;
    for (const BuildingMark& mark : marks) {
        high = std::max(high, check_marks(mark.parts, name));
        for (Vec2 point : mark.points) {
            EXPECT_TRUE(std::isfinite(point.x) && std::isfinite(point.y)) << name;
            high = std::max(high, (mark.radius - point.y) / (0.5 * SIZE));
        }
        if (mark.kind != BuildingMark::Fill && mark.kind != BuildingMark::Shaded && mark.kind != BuildingMark::Pulse) continue;
        EXPECT_EQ(mark.colours.size(), mark.kind == BuildingMark::Shaded ? mark.points.size() : 1) << name;
        for (Vec2 point : mark.points) EXPECT_TRUE(std::abs(point.x) <= 0.52 * SIZE && point.y <= 0.27 * SIZE) << name;
    }
    return high;
}

}


TEST(Buildings, StandAsHighAsTapsExpectAndKeepToTheirTile) {
    constexpr double REAR = 0.7;                       // what stands at the rear corner, or glows there, is seen higher up
    List ids = BuildingPlans::ids();
    ids.append("one without a plan");
    for (Text id : ids)
        for (int level = 1; level <= 3; ++level) {
            const BuildingShape shape = BuildingPlans::draw(id, level, SIZE);
            const std::string name = id.c_str() + std::string(" ") + std::to_string(level);
            const double drawn = check_marks(shape.marks, name);
            EXPECT_TRUE(drawn > shape.top - 0.05 && drawn < shape.top + REAR)
                << name << " is drawn up to " << drawn << ", but taps find it up to " << shape.top << ": see raise_to";
        }
}
