#include "screens/galaxy/GalaxySky.h"

#include "kit/PhoneSizes.h"
#include "kit/pictures/UiBackground.h"
#include "platform/canvas/Material.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"

namespace {

constexpr float SEED = 71, STRENGTH = 0.9f;
constexpr double SETTLED = 0.2;                        // seconds without another size

}

GalaxySky::GalaxySky() : Fluent(Vec2{2, 2}) { order(UiBackground::ORDER + 1).opacity(STRENGTH).pointer(Pointer::Ignore); }

void GalaxySky::build() {
    auto sky = Material::of("galaxy_light");
    sky->set("mode", 0);
    sky->set("quality", UiKit::is_phone() ? 0 : 2);
    sky->set("seed", SEED);
    add<ColourRect>().material(sky).cover();
}

// One sky, wherever its screen stands between the bars.
void GalaxySky::step(double) {
    if (visible_in_tree()) rect({-parent()->window_rect(false).position(), stage().size()});
}

void GalaxySky::resized() {
    Fluent::resized();
    if (painted_ == Vec2()) return paint();
    settled_.stop();
    settled_ = after(SETTLED, [this] { paint(); });
}

void GalaxySky::paint() {
    if (size() == painted_ || size().x < 2 || !visible_in_tree()) return;

    painted_ = size();
    inner_size(painted_);
    render();
}
