#include "platform/canvas/JoinedQuads.h"

namespace {

constexpr graphics::Attribute CORNER_LAYOUT[] = {
    {0, 2, graphics::Attribute::Real, offsetof(Corner, place)},
    {1, 2, graphics::Attribute::Short, offsetof(Corner, across)},
    {2, 2, graphics::Attribute::UnsignedShort, offsetof(Corner, node)},
    {3, 4, graphics::Attribute::Share, offsetof(Corner, colour)},
    {4, 1, graphics::Attribute::UnsignedInt, offsetof(Corner, record)},
};
constexpr int SLOT_SHIFT = 12;                         // where a textured quad keeps its texture slot

}


void JoinedQuads::forget() {
    if (context_ == graphics::context()) graphics::drop_quads(quads_);
    quads_ = 0;
    plan_.clear();
    plan_before_.clear();
}

int JoinedQuads::join(Batches& batches) {
    if (context_ != graphics::context()) forget();
    std::swap(plan_, plan_before_);
    plan_.clear();
    count_ = 0;
    for (size_t i = 0; i < batches.size(); ++i) {
        Batch& batch = batches[i];
        batch.first = count_;
        if (batch.alone) continue;
        for (const Batch::Entry& entry : batch.entries) {
            const PatchPart& part = *entry.item.part;
            plan_.push_back({entry.item.patch, part.first, part.count, uint16_t(entry.item.row), uint16_t(part.texture ? entry.slot : 0)});
            count_ += part.count;
        }
        batch.count = count_ - batch.first;
    }
    if (plan_ == plan_before_) return 0;
    copy();
    return int(plan_.size());
}

// From the first part that is another one.
void JoinedQuads::copy() {
    const auto first = std::mismatch(plan_.begin(), plan_.end(), plan_before_.begin(), plan_before_.end()).first;
    size_t same = 0;
    for (auto part = plan_.begin(); part != first; ++part) same += part->count * 4;
    corners_.resize(same);
    corners_.reserve(count_ * 4);
    for (const Part& part : std::span<const Part>(plan_).subspan(size_t(first - plan_.begin()))) {
        const Corner* from = &part.patch->corners[part.first * 4];
        const size_t begin = corners_.size();
        corners_.insert(corners_.end(), from, from + part.count * 4);
        for (size_t i = begin; i < corners_.size(); ++i) {
            corners_[i].node = part.node;
            if (Mark(corners_[i].mark & 15) == Mark::Image) corners_[i].mark |= uint16_t(part.slot << SLOT_SHIFT);
        }
    }
    context_ = graphics::context();
    if (!quads_) quads_ = graphics::make_quads(CORNER_LAYOUT, sizeof(Corner));
    graphics::write_quads(quads_, corners_.data(), corners_.size() * sizeof(Corner), true, same * sizeof(Corner));
}

void JoinedQuads::draw_alone(const BatchItem& item) {
    const Patch& patch = *item.patch;
    if (patch.own_context != graphics::context() || !patch.own_quads) {
        patch.own_context = graphics::context();
        patch.own_quads = graphics::make_quads(CORNER_LAYOUT, sizeof(Corner));
        graphics::write_quads(patch.own_quads, patch.corners.data(), patch.corners.size() * sizeof(Corner), false);
    }
    graphics::draw_quads(patch.own_quads, item.part->first, item.part->count);
}
