// Which effects begin when a colony changes, and that every ground has its picture.
#include "base/text.h"
#include "screens/colony/art/BuildFx.h"
#include "screens/colony/art/GroundMaterials.h"

#include <gtest/gtest.h>

using Happening = BuildFx::Kind;

namespace {

Record built(int64_t level) { return {{"module", "mine"}, {"level", level}}; }
Record order(bool upgrade) { return {{"cell", "1,1"}, {"module", "mine"}, {"upgrade", upgrade}, {"level", 2}}; }
Record colony(const Record& cells, const Record& pending) { return {{"cells", cells}, {"pending", pending}}; }

}


TEST(BuildFx, ShowsWhatHappenedAndNothingThatWasThereBefore) {
    BuildFx::Tracker tracker;
    double now = 0;
    auto update = [&](const Record& cells, const Record& pending) {
        tracker.update(BuildFx::snapshot(colony(cells, pending)), now += 5);
        return tracker.effects().size() == 1 ? int(tracker.effects()[0].kind) : -int(tracker.effects().size()) - 1;
    };
    constexpr int NOTHING = -1;
    const Record none, one = {{"1,1", built(1)}}, two = {{"1,1", built(2)}};
    EXPECT_EQ(update(one, {{"7", order(true)}}), NOTHING) << "the first look only remembers";
    EXPECT_EQ(update(two, none), int(Happening::Upgrade));
    EXPECT_EQ(update(none, none), int(Happening::Demolish));
    EXPECT_EQ(update(none, {{"8", order(false)}}), int(Happening::Start));
    EXPECT_EQ(update(one, none), int(Happening::Complete));
    EXPECT_EQ(update(one, {{"9", order(true)}}), NOTHING) << "an upgrade begins quietly";
    EXPECT_EQ(update(one, none), NOTHING) << "called off";
}

TEST(GroundMaterials, EveryNameHasItsPicture) {
    for (Text name : GroundMaterials::all_names()) EXPECT_TRUE(Texture::exists(fmt("assets/art/ground/%s.webp", name))) << name.c_str();
}
