// The star of the system map, or all of two or three, painted by their shader; and what belongs to them.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/tree/Snapshot.h"
#include "screens/system/map/MapScene.h"

constexpr float STAR_DISC = 0.2f;                      // share of the shader's square that the disc takes

class StarLight : public Fluent<StarLight> {
public:
    StarLight();
    void follow(MapScene& scene);                      // each frame; also says how large the star is drawn

protected:
    void build() override;

private:
    struct Sun {
        std::shared_ptr<Material> shader;
        Handle<Node> painted;                          // each time anew
        Handle<Snapshot> kept;                         // by weak devices, which move and stretch its picture
        float side = 0;                                // of that picture
        double painted_at = 0;
    };
    void place(Sun& sun, Vec2 at, float radius, const MapScene& scene);
    void keep(Sun& sun, float side, double time);

    std::vector<Sun> suns_;
};

void set_star(Material& shader, const Star& star, double time, bool full_quality);   // its look, for one alone too
void draw_barycentre(Canvas& canvas, const MapScene& scene);
void draw_star_arc(Canvas& canvas, const MapScene& scene, int64_t level);   // the collectors, 0 for none
