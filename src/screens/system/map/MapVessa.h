// The Vessa on the system map: circling a world, on her way to another one, or setting up there. Her sister at home in
// the system is shown too.
#pragma once
#include "platform/canvas/Canvas.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/system/map/MapScene.h"
#include "screens/system/map/VessaPicture.h"

class MapVessa {
public:
    void follow(const MapScene& scene, double dt);     // each frame, after the worlds were placed
    void draw_below(Canvas& canvas, const MapScene& scene) const;   // the worlds
    void draw_above(Canvas& canvas, const MapScene& scene);

    bool shown() const { return state_ != State::Away; }
    bool moving() const { return state_ == State::Flying && fast_; }   // so that each frame shows it
    MapSpot spot() const;
    Rect room() const;                                 // with her name
    const VessaFleetLogic::Vessa& sister() const { return sister_; }
    MapSpot sister_spot() const { return sister_spot_; }

private:
    enum class State : unsigned char { Away, Parked, Deploying, Flying };

    // A flattened, tilted ellipse.
    struct Orbit {
        Vec2 center;
        float radius = 0, squash = 1;
        bool at_edge = false;

        Vec2 at(float angle) const;
        Vec2 along(float angle) const;
        float towards(Vec2 way) const;                 // the angle of what lies that way
    };
    struct Path {
        Vec2 from, bend, to;
        Vec2 at(float share) const;
    };

    Orbit orbit_of(const MapScene& scene, int64_t body) const;
    double ship_time(double dt);
    double task_share(int64_t task, double dt, double otherwise);
    void park(const MapScene& scene, int64_t body);
    void fly(const MapScene& scene, int64_t from, int64_t to);
    void find_sister(const MapScene& scene, double dt);

    void draw_orbit(Canvas& canvas, const Orbit& orbit, const Colour& colour) const;
    void draw_progress(Canvas& canvas) const;
    void draw_course(Canvas& canvas) const;
    void draw_trail(Canvas& canvas) const;
    void draw_sister(Canvas& canvas, const MapScene& scene);
    void draw_vessa(Canvas& canvas, const MapScene& scene, float opacity) const;
    void draw_name(Canvas& canvas, const MapScene& scene, float opacity) const;
    bool is_small() const;
    float reach() const;                               // of her hull, or of the brackets around it
    float name_line(const MapScene& scene) const;      // from her middle
    float progress_line(const MapScene& scene) const;

    State state_ = State::Away;
    Vec2 at_, heading_ = {1, 0};
    float width_ = 26, true_width_ = 0;
    bool fast_ = false;
    bool in_front_ = true;
    Orbit orbit_;                                      // around which she is, or where she flies
    Path path_;
    float progress_ = 0;                               // of the flight or the deployment
    double ship_seconds_ = -1, since_ = 0;             // the clock ticks four times a second only

    Text skin_;
    bool dressed_ = false;
    VessaPicture picture_;

    VessaFleetLogic::Vessa sister_;
    MapSpot sister_spot_;
    double sister_age_ = 0;
    int64_t sister_system_ = -1;
};
