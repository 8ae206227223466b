#include "screens/galaxy/GalaxyMiniature.h"

#include "base/palette.h"
#include "rules/galaxy/GalaxyGen.h"
#include "screens/galaxy/SunGlyph.h"

namespace {

constexpr float SIDE = 68, PIXELS = 256, DOT = 0.75f;

}

GalaxyMiniature::GalaxyMiniature(const Text& galaxy, bool open) : galaxy_(galaxy), open_(open) {
    min_size(SIDE, SIDE).pointer(Pointer::Ignore);
}

void GalaxyMiniature::build() {
    for (SystemEntry system : GalaxyGen::systems_of(galaxy_)) {
        Colour colour = open_ ? SunGlyph::of(system.star_id(), 0).colour.with_alpha(0.9f) : palette::MUTED.with_alpha(0.4f);
        suns_.push_back({GalaxyGen::pos_of(system), colour});
    }
    auto& light = add<ShaderPicture>(GalaxyLight::of(galaxy_, 0).material, Vec2{PIXELS, PIXELS});
    light.painted.connect(this, [this] { redraw(); });
    light_ = &light;
}

void GalaxyMiniature::draw(Canvas& canvas) {
    if (light_->is_painted()) canvas.texture(light_->texture(), area(), {1, 1, 1, open_ ? 1 : 0.35f});
    float scale = width() / GalaxyLight::SPAN;
    for (const Dot& sun : suns_) canvas.disc(area().center() + (sun.at - Vec2{500, 500}) * scale, DOT, sun.colour);
}
