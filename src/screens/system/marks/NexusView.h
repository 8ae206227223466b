// The Nexus or a fortress on the map of its system: a marker for each of its nodes, what binds a fortress together, and how
// far the player has come with it. The Nexus itself is NexusSite, below the worlds.
#pragma once
#include "rules/mega/NexusLogic.h"
#include "screens/system/map/NexusSite.h"

class NexusView : public MapOverlay {
public:
    using MapOverlay::MapOverlay;

    static float banner(int64_t system);               // height of the player's progress, above the view; 0 without
    Text node_at(Vec2 point) const;                    // "" for none
    MapSpot node_screen(const Text& node) const;       // with the reach of taps
    void select(const Text& node) { selected_ = node; }
    const std::vector<Rect>& marks() const { return marks_; }   // nodes that go with the worlds, as last drawn

protected:
    void build() override { below_ = &NexusSite::attach(map()); }
    bool paint(Canvas& canvas) override;

private:
    const NexusLogic::Site& site() const { return below_->site(); }
    Vec2 center() const { return below_->center(); }
    float marker() const;

    MapSpot place_of(const NexusLogic::Node& node) const;     // with the radius of its marker
    MapSpot beside(int64_t body) const;
    MapSpot between(const NexusLogic::Node& node) const;

    void draw_fortress(Canvas& canvas, const Text& id) const;
    void draw_node(Canvas& canvas, const NexusLogic::Node& node);
    void draw_sign(Canvas& canvas, const MapSpot& place, const Text& stage, const Colour& colour, float opacity, bool ours) const;
    void draw_progress(Canvas& canvas) const;
    void draw_stage(Canvas& canvas, const NexusLogic::Stage& stage, const Rect& pill, float font_size) const;

    Handle<NexusSite> below_;
    Text selected_;
    std::vector<Rect> marks_;
};
