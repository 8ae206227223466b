#include "screens/planetary_ops/FieldTerrain.h"

#include "kit/Motion.h"
#include "platform/canvas/Material.h"
#include "screens/planetary_ops/ExplorationFog.h"
#include "screens/planetary_ops/FieldBrush.h"

FieldTerrain::FieldTerrain(const Field& field) : field_(field) {
    cover().pointer(Pointer::Ignore).behind();
    auto ground = Material::of("field_ground");
    ground->set("vapour", Texture::load("planetary_ops/art/atmospheric-noise.webp"));
    ground->set("wind", ExplorationFog::wind_of(field.biome));
    ground->set("day", FieldLight::of(field.biome).day);
    material(ground);
}

void FieldTerrain::step(double) {
    if (!UiKit::reduce_motion()) material()->set("clock_seconds", field_.elapsed);
}

void FieldTerrain::draw(Canvas& canvas) {
    const Texture picture = FieldArt::get().terrain.cell(field_.biome);
    if (picture) canvas.texture_part(picture, area(), covering(picture.size(), size()), FieldLight::of(field_.biome).ground);
    else canvas.rect(area(), Colour::hex(0x263944));
}
