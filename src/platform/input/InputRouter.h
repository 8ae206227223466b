// Brings every event to whom it is meant for. First all nodes that want to hear it before the others, then the node
// under the pointer (or with the focus) and its parents, last those that take keys nobody wanted.
#pragma once
#include "platform/input/FocusKeeper.h"
#include "platform/tree/Node.h"

class Stage;

class InputRouter {
public:
    explicit InputRouter(Stage& stage) : stage_(stage) {}

    void send(const Event& event) { waiting_.push_back(event); }
    void pointer_left();
    void let_go();                                     // whatever button the mouse holds: its release may never be heard
    void run();
    void find_hovered();                               // after layout, since things move under a resting pointer
    void rest(double dt);                              // tooltips
    void gone(Node& node);                             // it left the tree or was hidden

    Vec2 pointer() const { return pointer_; }
    unsigned char held() const { return held_; }
    bool presses() const;                              // something, and not for so long that it would be a drag
    Node* hovered() const { return hovered_.empty() ? nullptr : hovered_.front(); }
    bool hovers(const Node& node) const;
    Cursor cursor() const;
    FocusKeeper& focus() { return focus_; }
    static bool by_keys();                             // the player leads with keys, and wants to see where they go
    static bool by_finger();                           // he touches the screen
    bool by_mouse() const { return by_mouse_; }        // the last press was no finger's

private:
    struct Finger {
        int index;
        Node* target;
        Vec2 start;
        Node* scroller = nullptr;
        bool void_ = false;                            // its press was taken by somebody or became a drag
    };
    using Voice = bool (Node::*)(const Event&);

    void route(const Event& event);
    void route_mouse(Event event);
    void route_button(const Event& event);
    void route_touch(Event event);
    void route_key(const Event& event);
    void press_finger(const Event& event);
    void move_finger(Finger& finger, const Event& event);
    void lift_finger(Finger finger, const Event& event);
    void emulate(const Event& touch, Event::Kind kind);
    Node* scroller_for(const Finger& finger, Vec2 way) const;
    void begin_drag(Finger& finger, Node& scroller, Vec2 at);
    void cancel_press(Vec2 at);
    bool doubles(const Event& press);
    bool strays(const Event& press);                   // into another window than the press before

    bool ask_all(const Event& event, bool Node::*wants, Voice voice);
    void deliver(Node* to, const Event& event);
    static bool tell(Node& node, const Event& event, Voice voice);
    void set_hovered(Node* node);
    void show_tip(const Text& tip);                    // empty: none
    Finger* finger(int index);

    Stage& stage_;
    std::vector<Event> waiting_;
    std::vector<Finger> fingers_;
    std::vector<Node*> hovered_;                       // the one under the pointer first, then whom it passes on to
    Node* captured_ = nullptr;                         // whom the pressed button belongs to until it is released
    bool orphaned_ = false;                            // that one is gone; a parent only hears how it ends
    int mouse_finger_ = -1;
    unsigned char held_ = 0;
    bool by_keys_ = true, by_mouse_ = false;
    bool present_ = false;                             // a mouse is always there, a finger only while it touches
    Vec2 pointer_, last_press_;
    Handle<Node> pressed_window_;                      // the layer of the last press, or the root
    double last_press_time_ = -1, pressed_at_ = 0, resting_ = 0;
    Text tip_;
    FocusKeeper focus_;
};
