// What all layers of the system map share: the system shown, the view, and where everything stands in this frame.
#pragma once
#include "screens/system/map/MapCamera.h"
#include "screens/system/map/MapHits.h"
#include "screens/system/map/OrbitLayout.h"

#include <set>

class MapScene {
public:
    int64_t system = 0;
    Star star;
    Bodies records;
    std::vector<MapBody> bodies;
    OrbitLayout orbits;
    MapCamera camera;
    Vec2 size;                                         // of the map
    Rect window;                                       // around it: the map goes on behind the bars, up to here
    double time = 0;                                   // seconds; stands still while motion is reduced
    bool resting = false;                              // and while nobody touches the game
    double orbit_time = 0;   // the same without the time in which orders were read: a wheel would run away with its moon
    void pass(double seconds, bool orbits) { time += seconds, orbit_time += orbits ? seconds : 0; }
    bool full_quality = true;
    float star_radius = 0;                             // as drawn, in units of the map
    Rect controls, vessa;                              // buttons over the map, the mothership: names keep clear of them
    std::vector<Rect> panels;                          // and of these
    MapSpot wheel;                                     // names beneath it are left out
    std::vector<Rect> marks;                           // and of these, which others draw beside worlds
    std::set<int64_t> surfaces;                        // worlds with operations on the ground

    // A body that a devourer swallows turns into its mouth.
    struct Pull {
        int64_t body = -1;
        float progress = 0;                            // 0 to 1
        Vec2 mouth;
    } pull;

    void show(int64_t index, const Star& star, const Bodies& records);
    void read_bodies();                                // after a change of their looks
    bool shown() const { return !star.empty(); }
    bool has(int64_t body) const { return body >= 0 && body < int64_t(bodies.size()); }
    void select(int64_t body);
    int64_t selected() const { return selected_; }

    bool upright() const { return size.y > size.x; }
    float body_scale() const { return camera.body_scale(); }
    float body_radius(const MapBody& body) const;      // in body units: large enough to show its face, see `face`
    float earth_width() const;
    float orbit_radius(int64_t body) const;            // on the screen, across the shorter side
    Vec2 on_orbit(float radius, float angle) const { return camera.star() + camera.leant(Vec2::from_angle(angle, radius)); }
    float innermost_orbit() const { return orbits.innermost() * camera.zoom(); }
    bool in_view(Vec2 point, float margin) const { return window.grown(margin).has(point); }

    // Moons. Only those of the host in focus are all shown, on their real orbits.
    int64_t focus_host() const { return focus_host_; }
    const std::vector<int64_t>& moons_of(int64_t host) const { return moons_[size_t(host)]; }   // the largest first
    int64_t living_moons(int64_t host) const;
    float moon_orbit(const MapBody& moon) const;       // around its host, on the screen

    void place();                                      // everything, once a frame
    int64_t body_at(Vec2 point) const;                 // for taps; -1 for none
    int64_t next_body(int64_t from, int step) const;   // outward, each world before its moons; from either end for none
    float first_zoom() const;                          // two worlds, or everything while the Vessa waits outside
    float zoom_for_moons(int64_t host) const;          // they fill a third of the map
    Vec2 spot(int64_t body) const;                     // on the screen, as if nobody swallowed it
    double orbit_angle(double phase, double au) const;

    struct Sun {
        Text id;
        Vec2 at;
    };
    std::vector<Sun> stellar_components() const;                     // of double and triple stars, the largest first; else empty
    int64_t stellar_component_at(Vec2 point) const;                  // -1 for none

private:
    void order_moons();
    void choose_modes();
    float face(float size) const;                      // how large a world of that size is seen when everything is in view
    float shown_size(float size) const;                // in body units
    void unveil(MapBody& body, int64_t index);
    double game_time() const;
    double moon_angle(const MapBody& moon) const;
    float moon_distance(const MapBody& moon) const;
    float moons_reach(int64_t host) const;             // of the outermost, in body units
    float drawn_radius(int64_t index) const;
    float nearness(Vec2 at) const;
    Vec2 swallowed(Vec2 at) const;
    double inner_planet_au() const;

    int64_t selected_ = -1, focus_host_ = -1;
    std::vector<std::vector<int64_t>> moons_;          // by host
    bool multiple_ = false;
};
