// Where the square of the galaxy stands in the map's rectangle: zoom, pan, and how both move on by themselves.
// A point p of the map is shown at p × zoom + offset.
#pragma once
#include "base/geometry.h"

struct MapView {
    static constexpr float SIDE = 1000;                // of the square, in map units

    Vec2 size;                                         // of the map's rectangle
    Vec2 covered;                                      // by the card: along the right and the bottom edge
    float zoom = 1, fit_zoom = 1;                      // units of the screen for a unit of the map
    Vec2 offset;
    bool moved = false;                                // the player has chosen the framing

    Vec2 to_screen(Vec2 point) const { return point * zoom + offset; }
    Vec2 to_map(Vec2 point) const { return (point - offset) / zoom; }
    Vec2 focus() const { return (size - covered) / 2; }
    float closeness() const { return zoom / std::max(fit_zoom, 0.001f); }
    float swell(float least, float most) const { return std::clamp(std::sqrt(closeness()), least, most); }

    void fit(bool phone);                              // keeps the player's framing
    void fit_anew(bool phone);
    void center_on(Vec2 point);
    void pan(Vec2 by);
    void zoom_at(Vec2 point, float factor);
    void glide_at(Vec2 point, float factor);           // the same, smoothly; several multiply
    void fling(Vec2 speed);
    void stop_fling() { speed_ = {}; }
    void stop();                                       // zoom and fling
    bool step(float dt, bool held);                    // true while it moves

private:
    void settle();
    void set_zoom(Vec2 point, float zoom);
    float within_limits(float zoom) const;

    float goal_ = -1;
    Vec2 anchor_, speed_;
    Vec2 middle_;                                      // what stands there, also while the rectangle changes
    bool fitted_ = false;
};
