// The parts of the stage.
#pragma once
#include "platform/input/InputRouter.h"
#include "platform/tree/Painter.h"
#include "platform/tree/Schedule.h"
#include "platform/tree/Snapshot.h"
#include "platform/tree/Stage.h"

struct Stage::Work {
    explicit Work(Stage& stage) : input(stage) {}

    Node* root = nullptr;
    Census census;
    Schedule schedule;
    Tweens tweens;
    DrawOrder order;
    Painter painter;
    InputRouter input;

    std::vector<Node*> freed;                          // destroyed when the frame ends
    std::vector<Node*> steppers;                       // in tree order
    std::vector<Node*> free_ones;                      // layers and others that stand in the window itself
    std::vector<Node*> layers;                         // from the lowest to the highest
    std::vector<Node*> watchers;                       // who hears of coming into sight
    std::vector<Handle<Snapshot>> snapshots;           // to be taken with the next picture
    bool steppers_stale = true, layers_stale = true;

    int64_t frames = 0;
    double seconds = 0, touched = 0, watched = 0, since_beat = 0;
    bool beats = false, behind = false;                // behind other windows
    double since_picture = 0;
    bool changed = false;                              // something looked different in the last frame
    bool paused = false, look_around = true;
    Vec2 pixels = {1280, 720}, whole = pixels, size = pixels;
    float scale = 1, density = 1;

    bool alone() const;                                // nobody has been there for a while
    double pace() const;                               // seconds between two beats
    void beat(double dt);
    bool paints(double dt);
};
