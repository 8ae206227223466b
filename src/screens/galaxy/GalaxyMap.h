// The map of one galaxy: pans and zooms under mouse, trackpad and fingers, and turns a tap into a sun.
// It holds nothing of the game; the galaxy screen tells it what to show, and when to look.
#pragma once
#include "screens/galaxy/Backdrop.h"
#include "screens/galaxy/GalaxyLight.h"
#include "screens/galaxy/Route.h"
#include "screens/galaxy/ShaderPicture.h"

#include <functional>

class GalaxyMap : public Fluent<GalaxyMap> {
public:
    GalaxyMap();

    // What it shows.
    void systems(const SystemEntries& systems);        // all galaxies, by index; cheap when it is the same list
    void read_names();                                 // anew, in another language
    void galaxy(const Text& id);                       // the one on view
    void refresh_access();                             // which suns are known, settled and within reach
    void select(int64_t index, const Text& closed_hint = {});
    void trip(int64_t from, int64_t to, double progress);   // all -1: none

    // Where it looks.
    void covered(float right, float bottom);           // by the card
    void center_on(int64_t index) { bring_to(index, chart_.view.focus()); }
    void bring_to(int64_t index, Vec2 place);          // as near as the map's limits allow
    void pan(Vec2 by);
    void zoom_at(Vec2 point, float factor);
    void fit_anew();
    const Chart& chart() const { return chart_; }
    Vec2 place_of(int64_t index) const { return chart_.place(index); }
    int64_t next_system(int64_t from, Vec2 way) const;   // the nearest that way, -1 for none
    int64_t system_at(Vec2 point) const;               // -1: none there
    ShipOnMap ship() const { return ship_on(chart_); }
    Node& names() { return *names_; }                  // the topmost layer; may be lifted above something else
    void keep_clear(std::map<int64_t, float> rings, std::set<int64_t> raided);     // of names: what others draw around suns
    void make_room(const MapSpot& wheel);              // the same, for the open wheel

    Signal<int64_t> system_selected;                   // a tap on a sun, -1 on empty space
    Signal<> drawn;                                    // whatever follows the map draws itself again, too
    std::function<bool(Vec2)> contact_tap;             // asked first; true: something else lay there

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;
    bool input(const Event& event) override;

private:
    void set_range();
    void bring_light();
    void forget_lights();
    void follow_window();
    void look_changed();                               // zoom, pan or knowledge: all layers
    void refresh_live();                               // what moves by itself
    void refresh_markers(int64_t now);
    void draw_field(Canvas& canvas);
    void draw_ground(Canvas& canvas);
    void draw_live(Canvas& canvas);
    void draw_names(Canvas& canvas);
    void draw_sun(Canvas& canvas, int64_t index);

    bool press(const Event& event);
    bool drag(const Event& event);
    bool let_go(const Event& event);
    void tap(Vec2 point);
    bool follow_finger(const Event& event);
    void pinch(Vec2 by);

    SystemEntries systems_;
    Text galaxy_;
    Chart chart_;
    Backdrop backdrop_;
    Handle<Node> field_, ground_, live_, names_;       // its layers, from the back
    struct Lit {
        Text galaxy;
        GalaxyLight light;
        Handle<ShaderPicture> picture;
    };
    std::vector<Lit> lights_;                          // the one on view first
    static constexpr int64_t LONG_AGO = -10000;
    Tween travel_;                                     // of the view, to a sun
    double since_drawn_ = 0;
    int64_t marked_at_ = LONG_AGO;

    struct Finger { int id; Vec2 at; };
    std::vector<Finger> fingers_;
    bool held_ = false, dragged_ = false, taps_void_ = false;
    Vec2 pressed_at_, last_move_, last_tap_;
    float pinched_ = 0;
    int64_t last_tap_ms_ = LONG_AGO;
};
