#include "platform/tree/Node.h"

#include "base/log.h"
#include "platform/input/InputRouter.h"
#include "platform/layout/Layout.h"
#include "platform/tree/Extras.h"
#include "platform/tree/Stage.h"
#include "platform/tree/StageWork.h"

#include <algorithm>

void FreeNode::operator()(Node* node) const {
    if (node) node->free();
}

Node::Node() = default;

Node::~Node() {
    Layout::forget(*this);
    for (Node* child : children_) {
        child->parent_ = nullptr;
        delete child;
    }
}

const Node::Extras& Node::extras() const {
    static const Extras none;
    return extras_ ? *extras_ : none;
}

Node::Extras& Node::own_extras() {
    if (!extras_) extras_ = std::make_unique<Extras>();
    return *extras_;
}


// Coming and going. Handlers may do anything with the tree, so lists are walked from the start after each change, and
// every step looks again whether it is still called for.

template <class Visit> void Node::each_child(Visit visit) {
    for (size_t i = 0; i < children_.size();) {
        const unsigned before = changes_;
        visit(*children_[i]);
        i = changes_ == before ? i + 1 : 0;
    }
}

void Node::join(Node* child, int index, bool internal) {
    const int first = internal ? 0 : internal_, last = internal ? internal_ : int(children_.size());
    const int at = index < 0 ? last : std::min(first + index, last);
    children_.insert(children_.begin() + at, child);
    internal_ += internal;
    ++changes_;
    child->parent_ = this;
    Layout::changed(*this);
    if (!in_tree_ || going_) return;
    child->enter();
    child->update_seen();
}

void Node::enter() {
    if (in_tree_ || freed_) return;
    in_tree_ = true;
    stage().came(*this);
    const bool first = !std::exchange(built_, true);
    if (first) build();
    if (!in_tree_) return;

    Layout::joined(*this);
    tell(Notice::Entered);
    if (!in_tree_) return;
    stage().node_added(this);
    each_child([this](Node& child) {
        if (in_tree_ && !going_) child.enter();
    });
    if (first && in_tree_) tell(Notice::Ready);
}

void Node::leave() {
    if (!in_tree_ || std::exchange(going_, true)) return;
    for (size_t i = children_.size(); i-- > 0;)
        if (i < children_.size()) children_[i]->leave();
    tell(Notice::Leaving);
    in_tree_ = going_ = seen_ = false;
    stage().went(*this);
    tell(Notice::Left);
}

// While it takes leave it can be freed, but not moved: that would bring it back half gone.
void Node::detach() {
    if (in_tree_ && !std::exchange(detaching_, true)) {
        vanish();
        leave();
        detaching_ = false;
    }
    if (!parent_) return;

    auto& siblings = parent_->children_;
    auto at = std::find(siblings.rbegin(), siblings.rend(), this).base() - 1;
    if (at - siblings.begin() < parent_->internal_) --parent_->internal_;
    siblings.erase(at);
    ++parent_->changes_;
    Layout::changed(*std::exchange(parent_, nullptr));
    lay_.asked = false;
}

void Node::retire_all() {
    retire();
    freed_ = true;
    for (Node* child : children_) child->retire_all();
}

void Node::free() {
    if (freed_) return;
    if (in_tree_ && !parent_) return log_error("Node: the root of the stage can't be freed");
    freed_ = true;
    detach();
    retire_all();
    dispose();
}

void Node::dispose() {
    if (std::exchange(disposed_, true)) return;
    if (Stage* stage = stage_if_any()) stage->work_->freed.push_back(this);
    else delete this;
}

// From the end, where taking one out moves no others.
void Node::free_children() {
    for (auto left = children(); !left.empty(); left.pop_back()) left.back()->free();
}

void Node::move_to(Node& parent, int index) {
    if (contains(parent)) return log_error("Node: a node can't be moved into itself");
    if (freed_ || detaching_ || going_) return;
    detach();
    if (freed_) return dispose();                      // a handler freed what it stood in
    if (contains(parent)) return free();               // or put the new parent into it
    parent.join(this, index, false);
}

Node& Node::index(int index) {
    if (!parent_) return *this;
    auto& siblings = parent_->children_;
    const int first = parent_->internal_, last = int(siblings.size()) - 1;
    const int to = index < 0 ? last : std::min(first + index, last);
    const int from = int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
    if (from == to || from < first) return *this;

    siblings.erase(siblings.begin() + from);
    siblings.insert(siblings.begin() + to, this);
    ++parent_->changes_;
    Layout::changed(*parent_);
    if (in_tree_) stage().reordered();
    return *this;
}

void Node::next_to(const Node& sibling) {
    const int mine = index(), other = sibling.index();
    index(mine < other ? other : other + 1);
}

void Node::to_top() { index(-1); }


// Relatives

std::vector<Node*> Node::children() const { return {children_.begin() + internal_, children_.end()}; }

Node* Node::child(int index) const {
    const int count = child_count();
    if (index < 0) index += count;
    return index >= 0 && index < count ? children_[size_t(internal_ + index)] : nullptr;
}

int Node::index() const {
    if (!parent_) return -1;
    auto& siblings = parent_->children_;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin()) - parent_->internal_;
}

bool Node::contains(const Node& node) const {
    for (const Node* at = &node; at; at = at->parent_)
        if (at == this) return true;
    return false;
}

Node& Node::top() {
    Node* node = this;
    while (node->parent_) node = node->parent_;
    return *node;
}

Node* Node::find_node(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (Node* child : children_) {
        const bool named = child->name() == first;
        if (named) return slash == path.npos ? child : child->find_node(path.substr(slash + 1));
        if (slash != path.npos) continue;
        if (Node* found = child->find_node(path)) return found;
    }
    return nullptr;
}


// Who it is

const Text& Node::name() const { return extras().name; }

Node& Node::name(const Text& name) {
    own_extras().name = name;
    return *this;
}

Record Node::meta() {
    auto& meta = own_extras().meta;
    if (!meta) meta.emplace();
    return *meta;
}

std::shared_ptr<void>& Node::attachment(const void* type) {
    auto& attached = own_extras().attached;
    for (auto& [known, thing] : attached)
        if (known == type) return thing;
    return attached.emplace_back(type, nullptr).second;
}

void Node::join_group(const Text& group) {
    if (in_group(group)) return;
    own_extras().groups.push_back(group);
    if (in_tree_) stage().work_->census.group_changed(group);
}

void Node::leave_group(const Text& group) {
    if (!in_group(group)) return;
    std::erase(extras_->groups, group);
    if (in_tree_) stage().work_->census.group_changed(group);
}

bool Node::in_group(std::string_view group) const {
    const auto& groups = extras().groups;
    return std::any_of(groups.begin(), groups.end(), [&](const Text& g) { return g == group; });
}


// Being told

Signal<>& Node::when(Notice notice) {
    auto& signals = own_extras().signals;
    for (auto& [known, signal] : signals)
        if (known == notice) return *signal;
    return *signals.emplace_back(notice, std::make_unique<Signal<>>()).second;
}

void Node::tell(Notice notice) {
    switch (notice) {
        case Notice::Entered: entered(); break;
        case Notice::Leaving: leaving(); break;
        case Notice::Shown: shown(); break;
        case Notice::Hidden: hidden(); break;
        case Notice::Resized: resized(); break;
        case Notice::Translated: translated(); break;
        default: break;
    }
    notified(notice);
    if (!extras_) return;
    for (size_t i = 0; i < extras_->signals.size(); ++i)
        if (extras_->signals[i].first == notice) return extras_->signals[i].second->emit();
}

void Node::broadcast(Notice notice) {
    tell(notice);
    for (Node* child : std::vector<Node*>(children_))
        if (child->parent_ == this) child->broadcast(notice);
}

void Node::watch_screen() {
    if (std::exchange(watches_screen_, true) || !in_tree_) return;
    stage().work_->watchers.push_back(this);
    look_changed();
}


// Seeing

Node& Node::visible(bool visible) {
    if (visible_ == visible) return *this;
    visible_ = visible;
    if (parent_ && !layer_) Layout::changed(*parent_);
    if (!in_tree_) return *this;
    if (!layer_ && may_be_seen()) Layout::place_to_show(*this, stage().size());
    update_seen();
    return *this;
}

bool Node::may_be_seen() const { return in_tree_ && !going_ && !detaching_ && visible_ && (!parent_ || parent_->seen_); }

void Node::update_seen() {
    if (may_be_seen() == seen_) return;
    if (seen_) return vanish();

    if (layer_) Layout::place_to_show(*this, stage().size());
    if (seen_ || !may_be_seen()) return;               // whoever was told of its size changed that
    seen_ = true;
    look_changed();
    if (extras().keeps_focus) stage().work_->input.focus().keeper_shown(*this);
    tell(Notice::Shown);
    each_child([](Node& child) { child.update_seen(); });
}

// Goes through all below in any case: a handler may take leave with a part that is only half hidden yet.
void Node::vanish() {
    if (std::exchange(seen_, false)) {
        on_screen_ = false;
        look_changed();
        stage().work_->input.gone(*this);
        tell(Notice::Hidden);
    }
    for (Node* child : std::vector<Node*>(children_))
        if (child->parent_ == this) child->vanish();
}

void Node::look_changed() {
    if (in_tree_) stage().moved();
}

void Node::redraw() {
    if (redraw_) return;
    redraw_ = true;
    if (seen_) stage().work_->painter.wanted();
}

void Node::redraw_all() {
    redraw();
    for (Node* child : children_) child->redraw_all();
}
