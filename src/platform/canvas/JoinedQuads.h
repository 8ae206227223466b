// The quads of all ordinary nodes behind each other, in the order of their batches. They are joined anew only when
// something else is drawn, or in another order.
#pragma once
#include "platform/canvas/Batches.h"

class JoinedQuads {
public:
    ~JoinedQuads() { forget(); }

    int join(Batches& batches);                        // tells each batch its stretch; answers how many parts it had to copy
    void draw(size_t first, size_t count) const { graphics::draw_quads(quads_, first, count); }
    static void draw_alone(const BatchItem& item);     // a large patch keeps its quads on the graphics card
    size_t size() const { return count_; }

private:
    struct Part {
        const Patch* patch;
        uint32_t first, count;
        uint16_t node, slot;
        friend bool operator==(const Part&, const Part&) = default;
    };

    void forget();
    void copy();

    std::vector<Part> plan_, plan_before_;
    std::vector<Corner> corners_;
    size_t count_ = 0;
    graphics::Id quads_ = 0;
    int context_ = 0;
};
