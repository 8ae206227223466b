// The living map of one star system: star, orbits, worlds, moons, belts, the Vessa and all flights. Players pan, zoom
// and tap it. It shows and asks, but never changes the game, and leaves to its screen what a tap means.
#pragma once
#include "platform/tree/Node.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/galaxy/StarSystem.h"
#include "screens/system/map/MapHits.h"

#include <functional>
#include <set>
#include <vector>

class MapScene;

class SystemMap : public Fluent<SystemMap> {
public:
    SystemMap();
    ~SystemMap() override;

    // What it shows. The list is the system's own, so that scans and losses are seen at once.
    void set_system(int64_t index, const Star& star, const Bodies& bodies);
    const Bodies& bodies() const;
    void surface_markers(std::set<int64_t> bodies);    // worlds with operations on the ground
    void set_arc_level(int64_t level);                 // collectors around the star, 0 for none

    // Taps. The map only tells; the screen answers with `select`, and `auto_focus` if it likes.
    Signal<int64_t> body_selected;                     // -1: nothing was hit
    std::function<bool(Vec2)> tap_hook;                // hears each tap first; true: taken. Later views may wrap it
    std::function<std::vector<Rect>()> marks_hook;     // what others draw beside worlds: names keep clear of it
    std::function<MapSpot()> wheel_hook;               // the open wheel: no name shines through it
    int64_t body_at(Vec2 point) const;                 // -1 for none
    void select(int64_t body);

    // The part of the map that no panel covers, and the room that a card takes at the right and at the bottom.
    void set_view_area(const Rect& area);
    void ui_inset(Vec2 inset);
    void set_panels(std::vector<Rect> panels);         // names don't shine through them

    // The camera.
    void zoom_at(Vec2 point, float factor);            // at once
    void zoom_step(float factor);                      // the others glide
    void view_to(Vec2 world, float zoom, int64_t follow = -1);
    void follow_at(int64_t body, Vec2 point);          // brings it there and keeps it there
    void focus_body(int64_t body);
    void focus_planet(int64_t host);                   // with all its moons
    void auto_focus();                                 // the same for the selected one, if it has two moons or more
    void show_all(bool at_once = false);

    // Where things stand now, in the map's own units. The star is the origin of the world.
    MapSpot body_screen(int64_t body) const;
    MapSpot body_at_rest(int64_t body) const;          // once it has come to where `follow_at` brings it
    MapSpot star_screen() const;
    MapSpot vessa_screen() const;
    MapSpot deployed_marker() const;                   // the sister mothership at home here
    const VessaFleetLogic::Vessa& sister() const;          // empty for none
    const MapHits<int64_t>& scouts_drawn() const;      // by the body they fly to
    const MapHits<Text>& expeditions_drawn() const;    // by the expedition's key, while they set out

    // For views that draw on the map. They are its children: `map.add<CometView>(map)`.
    const MapScene& scene() const;
    bool beats() const;                                // in this frame it draws itself anew: they do so together
    Node& star_layer();                                // what comes right after it lies above the star, below worlds.
                                                       // Who draws a sun of his own hides it
    Node& arc_layer();                                 // above worlds, below names

protected:
    void build() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;
    void resized() override;
    void shown() override;
    void hidden() override;
    void translated() override;
    bool input(const Event& event) override;

private:
    void add_buttons();

    struct Parts;
    std::unique_ptr<Parts> parts_;
};
