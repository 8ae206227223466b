// Every planet and moon of the system map as a lit globe, painted by the planet shader in the look of its kind.
#pragma once
#include "platform/tree/Node.h"
#include "platform/canvas/Material.h"
#include "screens/system/map/MapScene.h"

// The shader of one globe, for this map and for who shows a world by itself: its make, its light, and its surface as far
// as it has been scanned.
std::shared_ptr<Material> globe_shader(const BodyLook& look, const Record& star, bool full_quality);
void paint_surface(Material& shader, const List& bodies, int64_t index, bool full_quality);

class WorldDiscs : public Fluent<WorldDiscs> {
public:
    WorldDiscs();

    void read(const MapScene& scene);                  // makes the globes anew
    void follow(const MapScene& scene);                // each frame

private:
    struct Globe {
        Handle<Node> disc;                             // none for belts and lost worlds
        std::shared_ptr<Material> shader;
        int known = -1;
        bool painted = false;                          // with its map
    };

    std::vector<Globe> globes_;
};
