// A running game that a test sees in a window and plays by touch, as players do.
#pragma once
#include "platform/input/Robot.h"
#include "tests/playing.h"

class Watching : public Playing {
protected:
    explicit Watching(Vec2 window = {1280, 800}) { stage.resize(window); }

    // Whether one view of this kind lies over another.
    template <class T> bool overlaps() {
        for (T* one : stage.all<T>())
            for (T* other : stage.all<T>())
                if (one != other && one->visible_in_tree() && one->window_rect().overlaps(other->window_rect())) return true;
        return false;
    }

    Stage stage;
    Robot robot{stage};
};
