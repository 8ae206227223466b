// The light of the star on the dust between its worlds. Even where the star itself is a spark among wide orbits, it fills
// the view.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/widgets/Picture.h"
#include "screens/system/MapScene.h"

class DustLight : public Fluent<DustLight, ColourRect> {
public:
    DustLight();
    void follow(const MapScene& scene);                // each frame

private:
    std::shared_ptr<Material> shader_;
};
