// The tree's root, its clock and the order of a frame:
// input, services, timers, tweens, steps, layout and what was put off in turn until quiet, freed nodes destroyed,
// drawing recorded where asked for, picture. One thread, one stage.
#pragma once
#include "platform/canvas/Compositor.h"
#include "platform/tree/Census.h"
#include "platform/tree/DrawOrder.h"

class Stage : public Owner {
public:
    Stage();
    ~Stage() override;

    Node& root();                                      // covers the window
    bool frame(double dt, Compositor* compositor = nullptr);   // true: there is a new picture
    void send(const Event& event);                     // heard when the next frame begins; positions in window units
    void pointer_left();                               // the mouse is outside the window: it hovers over nothing
    int64_t frames() const;                            // since the start
    double seconds() const;                            // sum of all dt

    // Services hear these before any node does, in the order they connected.
    Signal<double> service_step;                       // waits for the end of a press, as slow timers do
    Signal<Notice> service_notice;
    Signal<> settled;                                  // all stands at its place, drawing comes next
    Signal<> frame_drawn;
    Signal<Node*> node_added;                          // every node that enters the tree
    void tell_all(Notice notice);                      // services, then the tree

    // Life that nobody waits for (a sky, worlds on their way, glowing signs) moves in steps that all share, so that the
    // screen rests in between: ten a second, one now and then when nobody has been there for a minute, none behind
    // other windows.
    bool beats() const;                                // a step is due in this frame
    bool awake() const;
    void stay_awake();                                 // asked in each step by what is watched without a touch: a flight, a fight
    double idle() const;                               // seconds until a timer or a beat is due; 0 while anything moves
    double untouched() const;                          // seconds since the player has done something

    void pause(bool paused);                           // but for nodes that run in a pause
    bool paused() const;

    // Live lists in tree order, copied, so that a loop may change the tree. Counting and the first one cost nothing.
    template <class T> std::vector<T*> all();
    template <class T> int count() { return int(list(kind<T>()).size()); }
    template <class T> T* first_visible();
    std::vector<Node*> group(std::string_view name);
    int group_size(std::string_view name);

    // Waiting, for owners that are no nodes; nodes have the same of their own.
    void later(const Owner* owner, std::function<void()> what);
    void later_once(const Owner* owner, Key name, std::function<void()> what);
    void after_frames(const Owner* owner, int frames, std::function<void()> what);
    Timer after(const Owner* owner, double seconds, std::function<void()> what);
    Timer every(const Owner* owner, double seconds, std::function<void()> what);
    int tweens_running() const;

    // The window, in its own pixels and in interface units. Tests set them apart from each other.
    void resize(Vec2 pixels);
    void resize(Vec2 pixels, Vec2 units);
    Vec2 pixels() const;
    Vec2 whole() const;                                // its pixels with those that an on-screen keyboard takes
    Vec2 size() const;
    float scale() const;                               // pixels for a unit
    void density(float real_pixels);                   // for a window pixel, on fine displays
    float density() const;
    static float (*scale_for)(Vec2 pixels);            // the one rule; see Stage.cpp
    static bool is_flat_phone(Vec2 pixels);            // a phone on its side

    // Pointer and focus.
    Node* node_at(Vec2 window_point);
    Node* focused() const;
    bool focus_kept() const;                           // by a dialog, or another window that lies over the rest
    bool typing() const;                               // a text field has the focus
    Vec2 pointer() const;
    bool holds(Mouse button) const;
    Cursor cursor() const;

    Signal<Text, Vec2> tooltip_changed;                // what to show at this point of the window; empty: nothing

    // Drawing.
    const std::vector<Drawn>& drawn() const;
    std::vector<std::pair<Text, int>> busiest(); // who was recorded most often since the last call

private:
    Vec2 whole_of(Vec2 pixels) const;
    friend class InputRouter;
    friend class Layer;
    friend class Node;
    friend class Snapshot;
    template <class T> static Census::Kind kind() {
        return {&typeid(T), [](Node* node) { return dynamic_cast<T*>(node) != nullptr; }};
    }
    const std::vector<Node*>& list(Census::Kind kind);
    const std::vector<DrawOrder::Seen>& order();

    void came(Node& node);
    void went(Node& node);
    void reordered();
    void free_of_parent(Node& node, bool free);
    void letters_changed();
    void moved();                                      // something looks different, but nothing is to be recorded

    const std::vector<Node*>& layers();
    void step_nodes(double dt);
    void settle();
    void look_around();
    void destroy_freed();
    void take_snapshots();

    struct Work;
    std::unique_ptr<Work> work_;
};

Stage& stage();                                        // the one there is
Stage* stage_if_any();


template <class T> std::vector<T*> Stage::all() {
    std::vector<T*> found;
    for (Node* node : list(kind<T>())) found.push_back(dynamic_cast<T*>(node));
    return found;
}

template <class T> T* Stage::first_visible() {
    for (Node* node : list(kind<T>()))
        if (node->visible_in_tree()) return dynamic_cast<T*>(node);
    return nullptr;
}
