// The Nexus or a fortress on the map of its system: what binds it together, a marker for each of its nodes, and how far
// the player has come with it.
#pragma once
#include "screens/system/MapOverlay.h"

class NexusView : public MapOverlay {
public:
    using MapOverlay::MapOverlay;

    static float banner(int64_t system);               // height of the player's progress, above the view; 0 without
    Text node_at(Vec2 point) const;                    // "" for none
    MapSpot node_screen(const Text& node) const;       // with the reach of taps
    void select(const Text& node) { selected_ = node; }
    const std::vector<Rect>& marks() const { return marks_; }   // nodes that go with the worlds, as last drawn

protected:
    bool paint(Canvas& canvas) override;

private:
    Record site() const;
    float site_radius() const;                         // of the innermost orbit, on the screen
    Vec2 center() const;
    float marker() const;

    MapSpot place_of(const Record& node) const;        // with the radius of its marker
    MapSpot beside(int64_t body) const;
    MapSpot between(const Record& node) const;

    void draw_nexus(Canvas& canvas) const;
    void draw_fortress(Canvas& canvas, const Text& id) const;
    void draw_node(Canvas& canvas, const Record& node);
    void draw_sign(Canvas& canvas, const MapSpot& place, const Text& stage, const Colour& colour, float opacity) const;
    void draw_progress(Canvas& canvas, const Record& site) const;
    void draw_stage(Canvas& canvas, const Record& stage, const Rect& pill, float font_size) const;

    Text selected_;
    std::vector<Rect> marks_;
};
