#include "screens/star/StarPortrait.h"

#include "kit/Motion.h"
#include "kit/hub/HubKit.h"
#include "platform/widgets/Picture.h"
#include "screens/system/map/StarLight.h"

namespace {

constexpr float ROOM = 60, DISC = 18;                  // units: a side, and the radius of the star in it

}

StarPortrait::StarPortrait(const Star& star) : star_(star), shader_(Material::of("system_star")) {
    min_size(HubKit::u(ROOM), HubKit::u(ROOM)).center_y().pointer(Pointer::Ignore);
    set_star(*shader_, star_, 0, true);
}

void StarPortrait::build() {
    const float reach = HubKit::u(DISC) / STAR_DISC;
    add<ColourRect>().material(shader_).cover(HubKit::u(ROOM) / 2 - reach);
}

void StarPortrait::step(double dt) {
    if (!visible_in_tree() || UiKit::reduce_motion()) return;

    time_ += dt;
    set_star(*shader_, star_, time_, true);
}
