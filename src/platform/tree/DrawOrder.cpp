#include "platform/tree/DrawOrder.h"

#include "platform/tree/Extras.h"
#include "platform/tree/Layer.h"

#include <algorithm>

namespace {

// Glows and shadows reach beyond the rectangle of a node.
constexpr float REACH = 64;

// Nearly all nodes are neither turned nor scaled, which saves most of the arithmetic.
bool is_upright(const Transform& t) { return t.b == 0 && t.c == 0; }

Rect bounds(const Transform& at, Vec2 size) {
    if (!is_upright(at) || at.a < 0 || at.d < 0) return at.bounds({Vec2(), size});
    return {at.at.x, at.at.y, size.x * at.a, size.y * at.d};
}

// The rounder of two clips that end at the same place holds.
void cut(DrawOrder::Seen& seen, const Rect& rect, float radius) {
    if (!seen.clipped) {
        seen.clip = rect;
        seen.clip_radius = radius;
    } else {
        Rect both = seen.clip.clipped(rect);
        bool outer = both == seen.clip, inner = both == rect;
        seen.clip_radius = outer && inner ? std::max(seen.clip_radius, radius) : outer ? seen.clip_radius : radius;
        seen.clip = both;
    }
    seen.clipped = true;
}

}

Rect DrawOrder::on_pixels(const Rect& rect) const {
    auto whole = [this](float units) { return std::floor(units * scale_ + 0.5f) / scale_; };
    return {whole(rect.x), whole(rect.y), whole(rect.w), whole(rect.h)};
}

void DrawOrder::add(Node& node, const Seen& parent) {
    if (!node.visible_ || !node.in_tree_) return;

    Seen seen = parent;
    seen.node = &node;
    if (!node.extras_ && node.wishes_.zoom == 1) seen.at.at = seen.at(node.position_ + node.slide_);
    else seen.at = seen.at * node.to_parent();
    seen.opacity *= node.opacity_;
    seen.order += node.extras().order;
    ordered_ = ordered_ || seen.order != 0;
    const Rect rect = bounds(seen.at, node.size_);
    if (node.clips_) {
        cut(seen, on_pixels(rect), node.extras().clip_radius * seen.at.scale());
        if (seen.clip.empty()) return;
    }
    seen.near = rect.empty() || rect.grown(REACH).overlaps(seen.clipped ? seen.clip : window_);

    if (node.apart_) return list_.push_back(seen);
    for (Node* child : node.children_)
        if (child->behind_ && !child->layer_) add(*child, seen);
    list_.push_back(seen);
    for (Node* child : node.children_)
        if (!child->behind_ && !child->layer_) add(*child, seen);
}

void DrawOrder::add_canvas(Node& top) {
    const size_t first = list_.size();
    ordered_ = false;
    add(top, {nullptr, {}, {}, 0, 1, 0, false, true});
    auto lower = [](const Seen& a, const Seen& b) { return a.order < b.order; };
    if (!ordered_ || std::is_sorted(list_.begin() + long(first), list_.end(), lower)) return;
    std::stable_sort(list_.begin() + long(first), list_.end(), lower);
}

const std::vector<DrawOrder::Seen>& DrawOrder::list(Node& root, const std::vector<Node*>& layers, Vec2 window, float scale) {
    if (!stale_ || in_use_) return list_;
    stale_ = false;
    window_ = {Vec2(), window};
    scale_ = scale;
    list_.clear();
    add_canvas(root);
    for (Node* layer : layers)
        if (layer->seen_) add_canvas(*layer);
    return list_;
}

const std::vector<DrawOrder::Seen>& DrawOrder::list_inside(Node& node, Vec2 size, float scale) {
    window_ = {Vec2(), size};
    scale_ = scale;
    list_.clear();
    for (Node* child : node.children_) add_canvas(*child);
    return list_;
}

Node* DrawOrder::at(Vec2 point) const {
    for (size_t i = list_.size(); i-- > 0;) {
        const Seen& seen = list_[i];
        if (!seen.node->seen_ || seen.node->pointer_mode() == Pointer::Ignore) continue;
        if (seen.clipped && !seen.clip.has(point)) continue;
        if (seen.node->covers(seen.at.inverse()(point))) return seen.node;
    }
    return nullptr;
}
