#include "screens/planetary_ops/ExplorationFog.h"

#include "kit/Motion.h"
#include "platform/canvas/Material.h"
#include "screens/planetary_ops/WorldLook.h"

ExplorationFog::ExplorationFog(const Field& field) : field_(field) {
    cover().pointer(Pointer::Ignore);
    const WorldLook& look = WorldLook::of(field.biome);
    auto air = Material::of("atmospheric_fog");
    air->set("atmosphere", look.mist);
    air->set("wind", look.wind);
    air->set("scale", look.waves);
    air->set("thickness", look.thickness);
    air->set("kind", field.biome);
    air->set("day", look.day);
    air->set("vapour", Texture::load("planetary_ops/art/atmospheric-noise.webp"));
    material(air);

    mask_.smooth_small = false;
    show_sight();
}

void ExplorationFog::show_sight() {
    const ExplorationGrid& grid = field_.fog;
    shown_ = grid.looks;
    for (size_t i = 0; i < grid.sight.size(); ++i) {
        uint8_t* pixel = mask_.at(int(i % ExplorationGrid::COLUMNS), int(i / ExplorationGrid::COLUMNS));
        pixel[0] = grid.sight[i];
        pixel[1] = grid.memory[i];
    }
    if (mask_texture_) mask_texture_.update(mask_);
    else material()->set("sight_mask", mask_texture_ = Texture::from(mask_));
}

// The weather has the clock of the field: it stands still while the player thinks.
void ExplorationFog::step(double) {
    if (!UiKit::reduce_motion()) material()->set("clock_seconds", field_.elapsed);
    if (shown_ != field_.fog.looks) show_sight();
}

void ExplorationFog::draw(Canvas& canvas) { canvas.rect(area(), {1, 1, 1, 1}); }
