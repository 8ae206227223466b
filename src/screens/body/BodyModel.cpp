#include "screens/body/BodyModel.h"

std::unique_ptr<BodyModel> BodyModel::make(Part& world, const BodyPreset& preset, const PlanetTextures::Maps& maps) {
    if (preset.solid()) return planet_model(world, preset, maps);
    return preset.kind == BodyPreset::Kind::Star ? star_model(world, preset) : hole_model(world, preset);
}

void BodyModel::scan_band(float height) {
    if (scanned_) scanned_->set("scan_band", height);
}
