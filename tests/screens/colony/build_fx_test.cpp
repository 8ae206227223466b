// Which effects begin when a colony changes, and that every ground has its picture.
#include "base/text.h"
#include "screens/colony/art/BuildFx.h"
#include "screens/colony/art/GroundMaterials.h"

#include <gtest/gtest.h>

using Happening = BuildFx::Kind;

namespace {

Built mine(int64_t level) { return {"mine", {1, 1}, level}; }

BuildWork order(int64_t task, bool raises) {
    return BuildWork(Record{{"cell", "1,1"}, {"module", "mine"}, {"upgrade", raises}, {"level", 2}, {"task", task}});
}

}


TEST(BuildFx, ShowsWhatHappenedAndNothingThatWasThereBefore) {
    BuildFx::Tracker tracker;
    double now = 0;
    auto update = [&](const std::vector<Built>& built, const std::vector<BuildWork>& orders) {
        tracker.update({built, orders}, now += 5);
        return tracker.effects().size() == 1 ? int(tracker.effects()[0].kind) : -int(tracker.effects().size()) - 1;
    };
    constexpr int NOTHING = -1;
    const std::vector<Built> one = {mine(1)}, two = {mine(2)};
    EXPECT_EQ(update(one, {order(7, true)}), NOTHING) << "the first look only remembers";
    EXPECT_EQ(update(two, {}), int(Happening::Upgrade));
    EXPECT_EQ(update({}, {}), int(Happening::Demolish));
    EXPECT_EQ(update({}, {order(8, false)}), int(Happening::Start));
    EXPECT_EQ(update(one, {}), int(Happening::Complete));
    EXPECT_EQ(update(one, {order(9, true)}), NOTHING) << "an upgrade begins quietly";
    EXPECT_EQ(update(one, {}), NOTHING) << "called off";
}

TEST(GroundMaterials, EveryNameHasItsPicture) {
    for (Text name : GroundMaterials::all_names()) EXPECT_TRUE(Texture::exists(fmt("assets/art/ground/%s.webp", name))) << name.c_str();
}
