// A running game that a test sees in a window and plays by touch, as players do.
#pragma once
#include "platform/input/Robot.h"
#include "tests/playing.h"

class Watching : public Playing {
protected:
    explicit Watching(Vec2 window = {1280, 800}) { stage.resize(window); }

    Stage stage;
    Robot robot{stage};
};
