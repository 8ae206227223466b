/*
 * Gathers quads into as few batches as the painting order allows. add asks find for a batch that
 * can take the quad, gives its texture a slot and widens the batch's boxes. find searches back
 * from the newest batch but not past barrier_, which mark_backdrop and end_underlay move forward.
 * clear starts a new round and keeps the old batches for fresh to reuse.
 */
#include "platform/canvas/Batches.h"

namespace {

constexpr size_t LOOK_BACK = 32, LARGE = 1500;         // batches; quads
constexpr float LARGE_AREA = 40'000;                   // pixels

bool overlaps(const Batch& batch, const Rect& box) {
    if (!batch.box.overlaps(box)) return false;
    // The joint box can span empty space between entries, so a hit there is checked against each
    // of them.
    return std::any_of(batch.entries.begin(), batch.entries.end(), [&](const auto& entry) { return entry.item.box.overlaps(box); });
}

// The slot of the texture in this batch; -1 when there is none left.
int slot_for(const Batch& batch, const PatchPart& part) {
    if (!part.texture) return 0;
    for (int i = 0; i < batch.used; ++i)
        if (batch.pictures[i].same_atlas(part.texture) && batch.sampling[i] == part.sampling) return i;
    // A result equal to batch.used is a slot not yet taken; add has to fill it.
    return batch.used < shaders::PICTURES ? batch.used : -1;
}

// Each pixel of a large area costs what its program can do, so nothing joins there that needs more.
bool same_needs(const Batch& batch, const PatchPart& part) {
    const bool measured = batch.marks & MEASURED, pictures = batch.used > 0, lone = batch.marks == PICTURES_ONLY;
    if ((batch.marks == AREAS_ONLY) != (part.marks == AREAS_ONLY)) return false;
    if (measured != bool(part.marks & MEASURED) || pictures != bool(part.texture) || lone != (part.marks == PICTURES_ONLY)) return false;
    // A batch of nothing but pictures takes no further texture, only quads whose texture it
    // already holds.
    return !lone || slot_for(batch, part) < batch.used;
}

bool is_large(const BatchItem& item) { return item.touched.w * item.touched.h > LARGE_AREA; }

bool same_samplers(const shaders::Program& program, const Material* a, const Material* b) {
    if (a == b || program.samplers.empty()) return true;
    return std::all_of(program.samplers.begin(), program.samplers.end(),
                       [&](const auto& sampler) { return a->get<Texture>(sampler.name).same_atlas(b->get<Texture>(sampler.name)); });
}

}


void Batches::clear() {
    used_ = barrier_ = 0;
    marker_ = -1;
}

Batch& Batches::fresh() {
    if (used_ == all_.size()) all_.emplace_back();
    Batch& batch = all_[used_++];
    batch.entries.clear();
    // Lets go of the textures from the batch's last use; this needs the old count, so it comes
    // before the reset.
    for (int i = 0; i < batch.used; ++i) batch.pictures[i] = {};
    batch.used = 0;
    batch.program = nullptr;
    batch.material = nullptr;
    batch.alone = batch.copies_backdrop = batch.ends_underlay = batch.large = false;
    batch.marks = 0;
    batch.box = batch.touched = {};
    return batch;
}

Batch& Batches::find(const BatchItem& item, const Material* material, shaders::Program& program, bool alone) {
    // With 40 batches the search ends at index 8, or at the barrier if that is higher.
    const size_t limit = std::max(barrier_, used_ > LOOK_BACK ? used_ - LOOK_BACK : 0);
    for (size_t i = used_; i > limit && !alone; --i) {
        Batch& batch = all_[i - 1];
        const bool fits = material || !(batch.large || is_large(item)) || same_needs(batch, *item.part);
        const bool joins = batch.program == &program && !batch.alone && fits && slot_for(batch, *item.part) >= 0;
        // Tested before the overlap: a quad may join a batch it overlaps, since it goes in at the
        // end and is still drawn on top.
        if (joins && (!material || same_samplers(program, batch.material, material))) return batch;
        // Going further back would draw the quad beneath something it has to cover.
        if (overlaps(batch, item.box)) break;
    }
    Batch& batch = fresh();
    batch.program = &program;
    batch.material = material;
    batch.alone = alone;
    return batch;
}

void Batches::add(const BatchItem& item, const std::shared_ptr<Material>& material, shaders::Program& program) {
    // Must come before find, because it may add a marker batch and a barrier that this quad has to
    // stay behind.
    if (program.reads_backdrop() && !material->get<Texture>("backdrop")) need_backdrop();
    // A patch of 1500 quads, at four corners each, gets a batch to itself.
    Batch& batch = find(item, material.get(), program, item.patch->corners.size() >= LARGE * 4);
    const int slot = slot_for(batch, *item.part);
    if (item.part->texture && slot == batch.used) {
        batch.pictures[slot] = item.part->texture;
        batch.sampling[slot] = item.part->sampling;
        ++batch.used;
    }
    batch.marks |= item.part->marks;
    batch.large = batch.large || is_large(item);
    // The first entry sets the box; merging with the empty one could stretch it to the origin.
    batch.box = batch.entries.empty() ? item.box : batch.box.merged(item.box);
    batch.touched = batch.entries.empty() ? item.touched : batch.touched.merged(item.touched);
    batch.entries.push_back({item, slot});
}

void Batches::mark_backdrop() {
    marker_ = int(used_);
    fresh().node = node_;
    // Set after the marker was added, so later quads can't join it or anything before it.
    barrier_ = used_;
}

void Batches::end_underlay() {
    fresh().ends_underlay = true;
    barrier_ = used_;
}

void Batches::need_backdrop() {
    // Without a marked node, the place reached now becomes the marker. Otherwise the latest marker
    // is used, and it copies only once something asks for it.
    if (marker_ < 0) mark_backdrop();
    all_[size_t(marker_)].copies_backdrop = true;
}
