#include "platform/input/FocusKeeper.h"

#include "platform/input/TouchScroller.h"
#include "platform/tree/Extras.h"

#include <algorithm>

bool FocusKeeper::takes(const Node& node, Focus least) { return node.seen_ && node.extras().focus >= least; }

void FocusKeeper::set(Node* node) {
    if (node == owner_ || (node && !node->seen_)) return;
    Node* before = std::exchange(owner_, node);
    if (before) before->tell(Notice::FocusOut);
    if (!node || owner_ != node) return;
    node->tell(Notice::FocusIn);
    for (Node* at = node->parent_; at; at = at->parent_)
        if (auto* scroller = dynamic_cast<TouchScroller*>(at)) scroller->focus_came(*node);
}

void FocusKeeper::pressed(Node* node) {
    for (; node; node = node->parent_) {
        if (takes(*node, Focus::Click)) return set(node);
        if (node->pointer_mode() == Pointer::Stop) return;
    }
}

void FocusKeeper::collect(const Node& node, std::vector<Node*>& into) {
    for (Node* child : node.children_) {
        if (takes(*child, Focus::All)) into.push_back(child);
        collect(*child, into);
    }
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

    std::vector<Node*> ring;
    collect(scopes_.empty() ? root : *scopes_.back().keeper, ring);
    if (ring.empty()) return false;
    auto at = std::find(ring.begin(), ring.end(), owner_);
    size_t next = backwards ? ring.size() - 1 : 0;
    if (at != ring.end()) next = (size_t(at - ring.begin()) + (backwards ? ring.size() - 1 : 1)) % ring.size();
    set(ring[next]);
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
