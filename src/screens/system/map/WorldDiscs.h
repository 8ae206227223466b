// Every planet and moon of the system map as a lit globe, painted by the planet shader in the look of its kind.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/tree/Snapshot.h"
#include "screens/system/map/MapScene.h"

// The shader of one globe, for this map and for who shows a world by itself: its make, its light, and its surface as far
// as it has been scanned.
std::shared_ptr<Material> globe_shader(const BodyLook& look, const Star& star, bool full_quality);
// False: the surface is still being read. It is to be asked for again.
bool paint_surface(Material& shader, const Bodies& bodies, int64_t index, bool full_quality);

class WorldDiscs : public Fluent<WorldDiscs> {
public:
    WorldDiscs();

    void read(const MapScene& scene);                  // makes the globes anew
    void follow(const MapScene& scene);                // each frame

private:
    struct Globe {
        Handle<Node> disc;                             // none for belts and lost worlds
        Handle<Snapshot> kept;                         // shown by weak devices, which paint one world at a time
        std::shared_ptr<Material> shader;
        int known = -1;
        bool painted = false;                          // with its map
        float side = 0;                                // of the kept picture; 0 when the world has changed since
        Vec2 light, kept_light;
        double kept_at = 0;
    };
    static void set_shader(Globe& globe, const MapBody& body, const MapScene& scene);
    static double age(const Globe& globe, const MapBody& body);        // from 1 on it's time for another picture
    static void keep(Globe& globe);
    void keep_oldest(const MapScene& scene);

    std::vector<Globe> globes_;
};
