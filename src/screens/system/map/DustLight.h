// The light of the star on the dust between its worlds, in the plane of their orbits. The sky behind it sinks into the dark.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/widgets/Picture.h"
#include "screens/system/map/MapScene.h"

class DustLight : public Fluent<DustLight, ColourRect> {
public:
    DustLight();
    void follow(const MapScene& scene);                // each frame

private:
    std::shared_ptr<Material> shader_;
};
