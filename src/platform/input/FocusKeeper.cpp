#include "platform/input/FocusKeeper.h"

#include "platform/input/TouchScroller.h"
#include "platform/tree/Extras.h"

#include <algorithm>

bool FocusKeeper::takes(const Node& node, Focus least) { return node.seen_ && node.extras().focus >= least; }

void FocusKeeper::set(Node* node, bool reveal) {
    if (node == owner_ || (node && !node->seen_)) return;
    Node* before = std::exchange(owner_, node);
    if (before) before->tell(Notice::FocusOut);
    if (!node || owner_ != node) return;
    remember_place();
    node->tell(Notice::FocusIn);
    if (!reveal) return;
    for (Node* at = node->parent_; at; at = at->parent_)
        if (auto* scroller = dynamic_cast<TouchScroller*>(at)) scroller->focus_came(*node);
}

// What is pressed is in sight, and stays where it is: else the press would meet what lay beside it.
void FocusKeeper::pressed(Node* node) {
    before_press_ = owner_;
    for (; node; node = node->parent_) {
        if (takes(*node, Focus::Click)) return set(node, false);
        if (node->pointer_mode() == Pointer::Stop) return;
    }
}

// Who scrolls doesn't want to write, although his finger began on a field: a phone would show its keyboard.
void FocusKeeper::slid_from(const Node* node) {
    if (node && node == owner_ && node->takes_text()) set(before_press_.get(), false);
}

void FocusKeeper::remember_place() {
    places_.clear();
    for (const Node* at = owner_; at->parent_; at = at->parent_) {
        const auto& all = at->parent_->children_;
        places_.push_back({at->parent_, size_t(std::find(all.begin(), all.end(), at) - all.begin())});
    }
}

// The innermost that is still to be seen.
const FocusKeeper::Place* FocusKeeper::place_left() const {
    auto at = std::find_if(places_.begin(), places_.end(), [](const Place& place) { return place.above && place.above->seen_; });
    return at == places_.end() ? nullptr : &*at;
}

void FocusKeeper::collect(const Node& node, const Place* lost, Ring& into) {
    const bool is_above = lost && lost->above.get() == &node;
    for (size_t i = 0; i < node.children_.size(); ++i) {
        if (is_above && i == lost->child) into.lost = into.nodes.size();
        Node* child = node.children_[i];
        if (takes(*child, Focus::All)) into.nodes.push_back(child);
        collect(*child, lost, into);
    }
    if (is_above && lost->child >= node.children_.size()) into.lost = into.nodes.size();
}

bool FocusKeeper::step_in_ring(bool backwards) {
    if (!owner_) return false;
    const Node::Extras& extras = owner_->extras();
    Node* next = backwards ? extras.focus_before.get() : extras.focus_after.get();
    if (!next || !takes(*next, Focus::Click)) return false;
    set(next);
    return true;
}

bool FocusKeeper::step(const Node& root, bool backwards) {
    if (step_in_ring(backwards)) return true;

    Ring ring;
    collect(scopes_.empty() ? root : *scopes_.back().keeper, owner_ ? nullptr : place_left(), ring);
    const size_t count = ring.nodes.size();
    if (count == 0) return false;
    auto at = std::find(ring.nodes.begin(), ring.nodes.end(), owner_);
    const size_t next = at == ring.nodes.end() ? ring.lost : size_t(at - ring.nodes.begin()) + 1;
    const size_t back = at == ring.nodes.end() ? 1 : 2;
    set(ring.nodes[(backwards ? next + count - back : next) % count]);
    return true;
}

void FocusKeeper::keeper_shown(Node& keeper) {
    scopes_.push_back({&keeper, owner_});
    if (owner_ && !keeper.contains(*owner_)) set(nullptr);
}

void FocusKeeper::gone(Node& node) {
    if (owner_ == &node) set(nullptr);
    auto at = std::find_if(scopes_.begin(), scopes_.end(), [&](const Scope& scope) { return scope.keeper == &node; });
    if (at == scopes_.end()) return;

    const Handle<Node> before = at->before;
    const bool on_top = at + 1 == scopes_.end();
    scopes_.erase(at);
    if (on_top && before && (!owner_ || node.contains(*owner_))) set(before.get());
}
