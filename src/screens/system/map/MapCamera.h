// The view of the system map: one scale and one offset from the world to the screen, their limits, and the glide from
// one view to another, which can follow a moving world. One looks at the orbits from the side as far as that fills the
// longer side of the view; the shorter one is true to the world.
#pragma once
#include "base/geometry.h"

#include <cstdint>
#include <functional>

class MapCamera {
public:
    static constexpr float FARTHEST_SIGHT = 2.6f;      // radii of the system within reach of the view

    std::function<float()> first_zoom;                 // of the first look at a system

    void look_at(float world_radius);                  // a new system
    void resize(Vec2 size);
    void set_view_area(const Rect& area);              // what no panel covers; empty: everything
    bool ready() const { return size_.x >= 2 && size_.y >= 2; }

    float zoom() const { return zoom_; }
    float fit_zoom() const { return fit_; }            // shows the whole system
    float start_zoom() const { return start_; }
    float least_zoom() const;
    float most_zoom() const;
    Vec2 star() const { return offset_; }
    Vec2 world_to_screen(Vec2 world) const { return offset_ + leant(world * zoom_); }
    Vec2 to_world(Vec2 screen) const { return flat(screen - offset_) / zoom_; }

    // The plane of the orbits: circles about its origin are drawn as ellipses about the star.
    void lean(bool on);
    float stretch() const { return stretch_; }         // of the longer side
    Vec2 leant(Vec2 flat) const { return flat + along_ * ((stretch_ - 1) * flat.dot(along_)); }
    Vec2 flat(Vec2 leant) const { return leant + along_ * ((1 / stretch_ - 1) * leant.dot(along_)); }
    Transform plane() const;
    Vec2 near_side() const { return stretch_ > 1 ? along_.across() : Vec2(); }   // which way the orbits come toward us
    Rect view_area() const;
    Vec2 center() const { return view_area().center(); }
    float body_scale() const { return body_scale(zoom_); }
    float body_scale(float zoom) const;                // worlds grow more slowly than orbits until one looks closely

    // At once, by hand.
    void zoom_at(Vec2 point, float factor);
    void pan(Vec2 by);
    void pinch(Vec2 world, Vec2 point, float zoom);    // holds the world's point under that of the screen
    void stop();
    void show_all();

    // Gliding.
    void glide_to(Vec2 world, float zoom, int64_t follow = -1);
    void keep_at(Vec2 anchor) { anchor_ = anchor, anchored_ = true; }   // where the followed world shall stand
    void change_goal(float zoom);
    void step(double dt, Vec2 followed);               // where the followed body stands in the world
    bool gliding() const { return gliding_; }
    float goal_zoom() const { return gliding_ ? goal_zoom_ : zoom_; }
    int64_t following() const { return gliding_ ? follow_ : -1; }
    bool keeps(int64_t body) const { return anchored_ && following() == body; }
    Vec2 kept_at() const { return anchor_; }

private:
    void fit();
    void reset();
    Vec2 in_reach(Vec2 world) const;
    void center_on(Vec2 world);

    Vec2 size_, offset_;
    Rect area_;
    float world_radius_ = 560, zoom_ = 1, fit_ = 1, start_ = 1;
    bool fitted_ = false, by_hand_ = false;

    bool leans_ = true;
    float stretch_ = 1;
    Vec2 along_ = {1, 0};

    bool gliding_ = false, anchored_ = false;
    float goal_zoom_ = 1;
    Vec2 goal_, anchor_;
    int64_t follow_ = -1;
};
