// The home screen: the star system you are in. The map fills it, a header tells of the system, and the chosen world has
// a wheel of actions and a card, which take turns.
#pragma once
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "rules/core/places.h"
#include "screens/system/map/SystemMap.h"
#include "screens/system/wheel/PlanetMenu.h"

class BodyCard;
class ObjectWheel;
class SystemHeader;

class SystemScreen : public Fluent<SystemScreen>, public LinkTarget {
public:
    SystemScreen();

    // "works" around the star, "scan" and a system, or "body", "deep", "policy", "orbital" and "surface" with a world: "3:2".
    bool open_card(const Text& kind, const Text& id) override;
    Destination here() const override { return {"system", "body", Place{system_, selected_}.key()}; }

    void select(int64_t body);                         // -1 for none
    void show_system(int64_t system);                  // instead of the Vessa's, as long as the game runs
    int64_t selected() const { return selected_; }
    int64_t system() const { return system_; }
    void show_works(const Text& first);                // what is built around the star; "collector": its arcs on top

protected:
    void build() override;
    void shown() override;
    void hidden() override;
    void resized() override;
    void translated() override;
    bool input_last(const Event& event) override;

private:
    void add_wheels();
    void add_panels();
    void listen();

    int64_t wanted_system() const;
    void load();
    void load_if_moved();
    void follow_wish();
    void refresh();
    void refresh_card();
    void spare_header();
    void uncover_world();
    void refresh_surfaces();
    void go_to_surface();
    void tick();
    void run_moons();
    void point_out_next_step();
    void point_out_first_home();

    void tap_body(int64_t body);
    void open_wheel();
    void show_station(int64_t body);
    void look_closer();

    bool is_phone_layout() const { return width() < height() || UiKit::is_phone(); }
    void fit();
    void fit_map(const Rect& header, const Rect& card);
    Rect room_for_wheels() const;

    int64_t system_ = -1, selected_ = -1, home_ = -1;   // home: shown instead of the Vessa's system
    int64_t elsewhere_ = -1;                           // shown on request, until the screen is left
    int64_t surface_target_ = -1;                      // the world whose ground the header offers
    int64_t wheel_opened_ = 0;                         // in milliseconds
    bool header_spared_ = false;                       // for an open wheel
    bool seeks_home_ = false;                          // nobody lives anywhere, and this system is not scanned yet
    struct { Text kind; Place place; } wish_;           // what another screen wants the player to look at
    PlanetMenu menu_;
    Handle<SystemMap> map_;
    Handle<PlanetRadial> wheel_;
    Handle<ObjectWheel> objects_;
    Handle<SystemHeader> header_;
    Handle<BodyCard> card_;
};
