// Plays by itself: finds what a player would look for, presses, drags and types, lets frames pass. For tests and tours.
#pragma once
#include "platform/tree/Stage.h"

class Robot {
public:
    explicit Robot(Stage& stage) : stage_(stage) {}

    void frames(int count = 1, double dt = 1.0 / 60);
    void seconds(double seconds);                      // in frames of a sixtieth

    // Only what is visible counts. Names are accessible names first, then names of nodes, then what buttons say.
    Node* find(std::string_view name) const;
    template <class T> T* find(std::string_view name = {}) const;

    bool press(Node& node);                            // down and up in its middle; false: it can't be reached
    bool press(std::string_view name);
    void press(Vec2 point, Mouse button = Mouse::Left);
    void move(Vec2 point);
    void down(Vec2 point, Mouse button = Mouse::Left);
    void up(Vec2 point, Mouse button = Mouse::Left);
    void drag(Vec2 from, Vec2 to, int steps = 8);
    void wheel(Vec2 point, float notches);             // down is positive
    void touch(int finger, Vec2 point);                // first call presses, the next ones move
    void lift(int finger, bool taken = false);         // taken: by the device, for a gesture of its own
    void swipe(Vec2 from, Vec2 to, int steps = 8);
    void key(int key, bool shift = false);
    void type(std::string_view text);

private:
    Stage& stage_;
    std::vector<std::pair<int, Vec2>> fingers_;
    Vec2 last_;
};

template <class T> T* Robot::find(std::string_view name) const {
    for (T* node : stage_.all<T>()) {
        if (!node->visible_in_tree()) continue;
        if (name.empty() || node->name() == name || node->accessible_name() == name) return node;
    }
    return nullptr;
}
