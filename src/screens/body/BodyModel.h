// What stands in the middle of the body screen, built from a render preset into the world of a 3D view: a planet with
// all that belongs to it, a star, or a black hole.
#pragma once
#include "platform/view3d/Part.h"
#include "rules/body/BodyPresets.h"
#include "rules/body/PlanetTextures.h"

class BodyModel {
public:
    // Into an empty world, which must outlive it. `maps` are those of a planet, if there are any.
    static std::unique_ptr<BodyModel> make(Part& world, const BodyPreset& preset, const PlanetTextures::Maps& maps);
    virtual ~BodyModel() = default;

    virtual void step(double) {}
    virtual float lens() const { return 0; }           // radius of a shadow that bends the sky
    virtual float reach() const { return 0; }          // of what should be seen whole from every side
    void scan_band(float height);                      // from 1 at the north pole to -1; -3: none

protected:
    std::shared_ptr<Material> scanned_;                // none on a black hole
};

std::unique_ptr<BodyModel> planet_model(Part& world, const BodyPreset& preset, const PlanetTextures::Maps& maps);
std::unique_ptr<BodyModel> star_model(Part& world, const BodyPreset& preset);
std::unique_ptr<BodyModel> hole_model(Part& world, const BodyPreset& preset);

const Vec3 SUN_WAY = glm::normalize(Vec3(-0.82f, 0.28f, 0.5f));   // from where a planet's light comes
constexpr float DEGREE = 0.01745329f;

// Rolled about the line of sight first, then tipped toward the viewer.
inline Turn tipped(float forward, float roll) { return turned(forward * DEGREE, X_AXIS) * turned(roll * DEGREE, Z_AXIS); }
