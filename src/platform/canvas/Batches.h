// Puts what is drawn into as few draws as the order allows: a part joins an earlier draw of its kind unless something
// between them lies over it or under it.
#pragma once
#include "platform/canvas/Patch.h"
#include "platform/canvas/Shaders.h"

struct BatchItem {
    const Patch* patch = nullptr;
    const PatchPart* part = nullptr;
    int row = 0;
    Rect box;                                          // its body in pixels
    Rect touched;                                      // all that it may change
};

struct Batch {
    shaders::Program* program = nullptr;
    const Material* material = nullptr;                // of the first item; its samplers hold for all
    Texture pictures[shaders::PICTURES];
    uint8_t sampling[shaders::PICTURES] = {};
    int used = 0;                                      // pictures
    Marks marks = 0;                                   // that it holds
    bool large = false;                                // worth a program that can no more than it needs
    bool alone = false;                                // a large patch with quads of its own
    bool copies_backdrop = false;                      // no drawing: the picture so far is kept for glass
    bool ends_underlay = false;                        // no drawing either, see Underlay
    size_t node = 0;                                   // above which that happens
    Rect box, touched;
    struct Entry { BatchItem item; int slot; };
    std::vector<Entry> entries;
    size_t first = 0, count = 0;                       // quads, once joined
};

class Batches {
public:
    void clear();
    void begin_node(size_t node) { node_ = node; }     // whose parts come next
    void add(const BatchItem& item, const std::shared_ptr<Material>& material, shaders::Program& program);
    void mark_backdrop();                              // copied here if anything later asks for it
    void end_underlay();

    size_t size() const { return used_; }
    Batch& operator[](size_t i) { return all_[i]; }

private:
    Batch& fresh();
    Batch& find(const BatchItem& item, const Material* material, shaders::Program& program, bool alone);
    void need_backdrop();

    std::vector<Batch> all_;                           // kept, so that a frame allocates nothing
    size_t used_ = 0, barrier_ = 0;                    // nothing moves to before the barrier
    size_t node_ = 0;
    int marker_ = -1;
};
