// The Nexus on the map of its system, below the worlds: the Throne, its six lamps on orbits that pass behind and before
// it, threads of light to those that nobody has taken, and the three rooms that it looks after.
#pragma once
#include "rules/mega/NexusLogic.h"
#include "screens/mega/ThroneModel.h"
#include "screens/system/map/MapOverlay.h"

#include <optional>

class NexusSite : public MapOverlay {
public:
    static NexusSite& attach(SystemMap& map);
    using MapOverlay::MapOverlay;

    const NexusLogic::Site& site() const { return site_; }     // as it was in this frame
    Vec2 center() const { return center_; }
    float radius() const { return radius_; }           // of the innermost orbit, on the screen
    float sun() const;                                 // radius of the Throne
    MapSpot lamp(int64_t number) const;

protected:
    void build() override;
    void step(double dt) override;
    bool paint(Canvas& canvas) override;               // all that lies behind the Throne

private:
    struct Lamp {
        Vec2 at;
        float angle = 0, orbit = 0;                    // its radius, like the depth, in shares of the innermost world's
        float depth = 0;                               // below zero it is behind the Throne
        Colour colour;
        bool held = false;
    };

    void look();
    void place();
    void place_lamps();
    void place_rooms();
    void turn_throne();
    void draw_before(Canvas& canvas) const;
    void draw_orbits(Canvas& canvas, bool before) const;
    void draw_lamps(Canvas& canvas, bool before) const;
    void draw_rooms(Canvas& canvas) const;

    Handle<Node> light_, front_;
    Handle<View3d> view_;
    std::optional<ThroneModel> throne_;
    std::shared_ptr<Material> glow_;
    std::vector<Lamp> lamps_;
    NexusLogic::Site site_;
    Vec2 center_;
    float radius_ = 0;
    float fineness_ = 1;                               // of the Throne's picture
    Colour accent_;
    std::vector<std::pair<Vec2, Colour>> rooms_;
    int seen_rooms_ = 0;
    int64_t system_ = -1;
    bool throne_here_ = false, core_held_ = false, control_ = false;
    double turned_ = 0, looked_ = 0;
};
