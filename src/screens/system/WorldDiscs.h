// Every planet and moon of the system map as a lit globe, painted by the planet shader in the look of its kind.
#pragma once
#include "platform/tree/Node.h"
#include "screens/system/MapScene.h"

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
    };

    void add_globe(const MapScene& scene, const MapBody& body, Globe& globe);
    void paint_surface(const MapScene& scene, size_t index);

    std::vector<Globe> globes_;
};
