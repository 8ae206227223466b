// Finds out what of a frame's nodes is on the screen, at which size, and puts it into rows and batches.
#pragma once
#include "platform/canvas/Batches.h"
#include "platform/canvas/Compositor.h"
#include "platform/canvas/NodeTable.h"
#include "platform/canvas/Traces.h"

class Arrangement {
public:
    // `before`: the nodes of the last frame, to see what moves and what rests. `underlay`: the node on which it ends; 0: none.
    void arrange(const std::vector<Drawn>& nodes, const std::vector<Drawn>& before, Vec2 pixels, float scale, size_t underlay);

    NodeTable table;
    Batches batches;
    Traces traces;
    bool restless = false;                             // see Compositor

private:
    struct Place {
        Transform to_pixels;
        Colour tint;
        NodeTable::Clip clip;
        Rect visible;                                  // pixels
        std::shared_ptr<Material> material;
        shaders::Program* program;
        bool zooms = false, rests = true;
    };

    void begin(size_t nodes);
    void place(const Drawn& node, const Drawn* old, std::shared_ptr<const Recording>& live);
    void clip(Place& place, const Drawn& node) const;
    void put(const Recording& recording, Place place, int depth);
    void come_to_rest(Place& place, const Patch& patch, int depth);
    int add_row(const Place& place, const Patch& patch);
    void note(const Texture& texture);

    Vec2 pixels_;
    float scale_ = 1;
    size_t node_ = 0;                                  // at hand
    std::vector<std::shared_ptr<Patch>> patches_, patches_before_;   // held until what was joined of them is compared
    std::vector<std::shared_ptr<const Recording>> lives_;            // the pictures that change by themselves, as drawings
};
