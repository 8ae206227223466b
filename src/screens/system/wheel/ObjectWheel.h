// The wheel about everything on the system map that is no world: stars, motherships, stations, comets, structures and
// ships on their way. It finds out which of them a tap meant.
#pragma once
#include "screens/system/map/SystemMap.h"
#include "screens/system/wheel/PlanetRadial.h"

class CometView;
class HalfRingView;
class LairMarker;
class MapWindow;
class MegaMarker;
class NexusView;
class OrbitalView;
class WaveMarker;

class ObjectWheel : public Fluent<ObjectWheel> {
public:
    ObjectWheel(SystemMap& map, std::function<Rect()> safe);

    bool tap(Vec2 point);                              // false: a world was meant, or nothing
    void open_star();
    void open_machines();                              // the first of those that are here
    bool open(const Text& thing);   // "vessa", "station", "comet", "mega", "pirate", "nexus:" and a node; false: not there
    void close();
    bool is_open() const { return wheel_ && wheel_->is_open(); }
    MapSpot covered() const { return wheel_ ? wheel_->covered() : MapSpot(); }
    void last_body(int64_t body) { last_body_ = body; }   // where the Vessa is offered to go

    Signal<> opened, influence_chosen;
    Signal<Text> works_chosen;                         // what is built around the star; which of it comes first
    Signal<int64_t> body_chosen, scout_chosen, station_chosen;   // the world that it flies to, or belongs to

protected:
    void build() override;

private:
    struct Thing {
        Text key;
        std::function<std::vector<RadialSpec>()> specs;
        std::function<MapSpot()> spot;
        std::function<PlanetRadial::Info()> info;
    };

    bool tap_marker(Vec2 point, float reach);
    Thing thing_at(Vec2 point, float world_distance) const;
    Thing nexus_node(const Text& id) const;
    Thing pirates() const;
    Thing machines(const Text& contact) const;
    void open_pirate_window() const;
    void open_report(const Record& report);
    void open_wave_report();
    Thing star_at(Vec2 point, bool on_world) const;
    Thing star(int64_t sun) const;
    void toggle(Thing thing);

    SystemMap* map_;                                   // its sibling, which lives as long
    std::function<Rect()> safe_;
    Thing thing_;
    int64_t last_body_ = -1, opened_at_ = 0;
    Handle<PlanetRadial> wheel_;
    Handle<MapWindow> report_;
    Handle<CometView> comet_;
    Handle<MegaMarker> mega_;
    Handle<LairMarker> lair_;
    Handle<NexusView> nexus_;
    Handle<WaveMarker> waves_;
    Handle<HalfRingView> ring_;
    Handle<OrbitalView> orbital_;
};
