#include "screens/body/BodyModel.h"

#include "rules/body/BodyPresets.h"

std::unique_ptr<BodyModel> BodyModel::make(Part& world, const Record& preset, const Record& maps) {
    const Text kind = preset.text("kind");
    if (kind == BodyPresets::KIND_STAR) return star_model(world, preset);
    if (kind == BodyPresets::KIND_BLACK_HOLE) return hole_model(world, preset);
    return planet_model(world, preset, maps);
}

void BodyModel::scan_band(float height) {
    if (scanned_) scanned_->set("scan_band", height);
}
