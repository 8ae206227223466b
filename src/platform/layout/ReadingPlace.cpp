#include "platform/layout/ReadingPlace.h"

#include "base/numbers.h"
#include "platform/layout/Scroll.h"

#include <algorithm>
#include <tuple>

namespace {

// The closest to a height. Of several side by side one reads in the widest; what lies behind others holds nothing.
Node* nearest(const Node& parent, const Node& window, float eye) {
    Node* found = nullptr;
    std::tuple<float, bool, float> best;
    for (Node* child : parent.children()) {
        const Rect rect = child->rect_in(window);
        if (!child->visible() || rect.h <= 0) continue;
        const std::tuple off{std::max({rect.y - eye, eye - rect.bottom(), 0.0f}), child->child_count() == 0, -rect.w};
        if (!found || off < best) found = child, best = off;
    }
    return found;
}

}

void ReadingPlace::note(const Scroll& scroll) {
    within_.clear();
    if (!scroll.visible_in_tree() || !scroll.scrolls_y() || scroll.value().y <= 0) return;

    down_page_ = scroll.value().y / scroll.furthest().y;
    const float eye = down_page_ * scroll.page().y;
    for (Node* at = nearest(scroll, scroll, eye); at && !dynamic_cast<Scroll*>(at); at = nearest(*at, scroll, eye)) {
        const Rect rect = at->rect_in(scroll);
        within_.push_back({at, (eye - rect.y) / rect.h});
    }
}

void ReadingPlace::find_again() const {
    auto part = std::find_if(within_.rbegin(), within_.rend(), [](const Part& p) { return p.node && p.node->visible_in_tree(); });
    if (part == within_.rend()) return;
    auto* scroll = part->node->above<Scroll>();
    while (scroll && !scroll->scrolls_y()) scroll = scroll->above<Scroll>();
    if (!scroll) return;
    const Rect rect = part->node->rect_in(*scroll);
    const float y = scroll->value().y + rect.y + part->down * rect.h - down_page_ * scroll->page().y;
    scroll->value_y(clamp(y, 0.0f, scroll->furthest().y));             // beyond the end, it would move with the next line
}
