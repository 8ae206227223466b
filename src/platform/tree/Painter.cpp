#include "platform/tree/Painter.h"

#include "platform/canvas/Recording.h"
#include "platform/textures/TextureSource.h"
#include "platform/tree/Extras.h"

// Requests made meanwhile count at once for nodes that come later in the list, and else for the next frame.
void Painter::record(DrawOrder& order, const std::vector<DrawOrder::Seen>& list) {
    if (!wanted_ && !relist_) return;                  // what comes into sight has its request still standing
    wanted_ = false;
    order.keep(true);
    for (const DrawOrder::Seen& seen : list)
        if (seen.node->redraw_ && seen.near && seen.opacity > 0 && seen.node->seen_) draw(*seen.node);
    order.keep(false);
}

void Painter::draw(Node& node) {
    node.redraw_ = false;
    if (!node.draws_) return;

    node.draw(canvas_);
    auto recording = canvas_.take();
    if (!node.draws_) return;                          // it was Node's own, empty body
    ++node.recordings_;
    if (node.recording_ && node.recording_->looks_like(*recording)) return;
    node.recording_ = std::move(recording);

    if (node.drawn_ >= 0 && !relist_) drawn_[size_t(node.drawn_)].recording = node.recording_;
    else relist_ = true;
    changed_ = true;
    node.tell(Notice::Redrawn);
}

void Painter::fill(Drawn& drawn, const DrawOrder::Seen& seen) {
    const Node& node = *seen.node;
    const Node::Extras& extras = node.extras();
    if (drawn.recording != node.recording_) drawn.recording = node.recording_;
    if (drawn.material != extras.material) drawn.material = extras.material;
    if (!(drawn.live == extras.live)) drawn.live = extras.live;
    drawn.transform = seen.at;
    drawn.tint = extras.tint.faded(seen.opacity);
    drawn.clip = seen.clipped ? seen.clip : Rect();
    drawn.clip_radius = seen.clip_radius;
    drawn.live_rect = extras.live_rect;
    drawn.backdrop = false;
}

// The first one to draw: a 3D view with a sky may hide all that lies below it.
const DrawOrder::Seen* Painter::lowest_visible(const std::vector<DrawOrder::Seen>& list, Vec2 view) {
    auto hides_all = [&](const DrawOrder::Seen& seen) {
        const Node::Extras& extras = seen.node->extras();
        const bool solid = extras.live && extras.live.source()->opaque && extras.tint.a >= 1;
        if (!solid || seen.opacity < 1 || seen.clipped || seen.at.b != 0 || seen.at.c != 0) return false;
        return seen.at.bounds(extras.live_rect).grown(0.5f).has(Rect({}, view));
    };
    const auto last = std::find_if(list.rbegin(), list.rend(), hides_all);
    return last == list.rend() ? list.data() : &*last;
}

// Entries are written over, so that moving things allocates nothing.
void Painter::list(const std::vector<DrawOrder::Seen>& list, Vec2 view) {
    if (!relist_) return;
    relist_ = false;
    changed_ = true;

    size_t count = 0;
    auto next = [&]() -> Drawn& {
        if (count == drawn_.size()) drawn_.emplace_back();
        return drawn_[count++];
    };
    const DrawOrder::Seen* lowest = lowest_visible(list, view);
    for (const DrawOrder::Seen& seen : list) {
        Node& node = *seen.node;
        node.drawn_ = -1;
        if (&seen < lowest || !seen.near || seen.opacity <= 0) continue;
        if (node.backdrop_) {
            Drawn& copy = next();
            copy = Drawn();
            copy.backdrop = true;
        }
        if (!node.recording_ && !node.extras().live) continue;
        node.drawn_ = int(count);
        fill(next(), seen);
    }
    drawn_.resize(count);
}
