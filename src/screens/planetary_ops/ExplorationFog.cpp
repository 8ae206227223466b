#include "screens/planetary_ops/ExplorationFog.h"

#include "base/numbers.h"
#include "kit/Motion.h"
#include "platform/canvas/Material.h"
#include "screens/planetary_ops/FieldLight.h"

namespace {

// The weather of each kind of world: its colour, where it drifts, how many waves it has across and down, how thick it is.
struct Weather { uint32_t tint; Vec2 wind, scale; float thickness; };
constexpr Weather WEATHER[] = {
    {0xb79071, {0.021f, 0.004f}, {1.45f, 4.8f}, 0.63f},
    {0xa6cbde, {-0.026f, 0.012f}, {2.8f, 3.9f}, 0.77f},
    {0x759b91, {0.008f, 0.006f}, {2.7f, 2.0f}, 0.58f},
    {0x9589b2, {-0.003f, -0.017f}, {4.2f, 1.8f}, 0.51f},
    {0x8f929b, {0.014f, -0.002f}, {1.8f, 3.8f}, 0.38f},
    {0x827f9f, {0.003f, 0.005f}, {1.6f, 2.6f}, 0.68f},
    {0x799ca6, {0.009f, 0.0f}, {3.2f, 3.7f}, 0.28f},
};

}

ExplorationFog::ExplorationFog(const Field& field) : field_(field) {
    cover().pointer(Pointer::Ignore);
    const Weather& weather = WEATHER[clamp(field.biome, 0, 6)];
    auto air = Material::of("atmospheric_fog");
    air->set("atmosphere", Colour::hex(weather.tint));
    air->set("wind", weather.wind);
    air->set("scale", weather.scale);
    air->set("thickness", weather.thickness);
    air->set("kind", field.biome);
    air->set("day", FieldLight::of(field.biome).day);
    air->set("vapour", Texture::load("planetary_ops/art/atmospheric-noise.webp"));
    material(air);

    mask_.smooth_small = false;
    show_sight();
}

Vec2 ExplorationFog::wind_of(int biome) { return WEATHER[clamp(biome, 0, 6)].wind; }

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
