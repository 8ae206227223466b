#include "screens/colony/art/BuildingIcon.h"

#include "base/palette.h"
#include "kit/PhoneSizes.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/art/BuildingPlans.h"

namespace {

constexpr double POSE = 0.6;                           // guns, dishes and arms look well then

}


BuildingIcon::BuildingIcon(const Text& id, float size, int64_t level) : id_(id), size_(UiKit::touchable(size)), level_(level) {
    min_size(size_, size_).pointer(Pointer::Ignore);
}

BuildingIcon& BuildingIcon::before(const Texture& scene) {
    scene_ = scene;
    min_size((scene_ ? 1.5f : 1) * size_, size_);
    redraw();
    return *this;
}

void BuildingIcon::draw(Canvas& canvas) {
    const Colour accent = BuildingPlans::accent(id_);
    StyleBox box;
    box.fill = {0.02f, 0.035f, 0.08f, 0.85f};
    box.border = accent.mix(palette::NEON_BLUE, 0.5f).with_alpha(0.4f);
    canvas.box(box.all_borders(1).all_radii(10), area());
    if (scene_) canvas.texture(scene_, area().grown(-3), {0.55f, 0.65f, 0.75f, 0.78f});
    if (id_.empty()) return;

    // As large as its height allows; the foot of the tile reaches a quarter of its width below the middle.
    const float high = BuildingArt::height(id_, level_, 100) / 100;
    const float tile = std::min(0.92f * std::min(width(), height()), 0.88f * height() / (high + 0.25f));
    const Vec2 foot = {width() / 2, height() * 0.94f - 0.25f * tile};
    canvas.disc(foot, 0.6f * height(), accent.with_alpha(0.16f), accent.with_alpha(0));
    BuildingArt::draw(canvas, foot, tile, id_, level_, POSE);
}
