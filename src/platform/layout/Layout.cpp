#include "platform/layout/Layout.h"

#include <algorithm>

namespace {

constexpr int MOST_ROUNDS = 8;
constexpr float SLACK = 1e-4f;                         // so that 20.000001 needs 20 units
constexpr float UNWRAPPED = 1e6f;

// Who is being measured now: its answer rests on whomever it asks.
const Node* measured = nullptr;

struct Measuring {
    explicit Measuring(const Node* node) : before(measured) { measured = node; }
    ~Measuring() { measured = before; }
    const Node* before;
};

// Whose size, place or need changed since they were last told.
std::vector<Node*> news;

// Sizes that were told in this frame.
struct Told { const Node* node; Vec2 size; };
std::vector<Told> told;
int64_t frame_now = 0;
bool telling_size = false;

// Twice is enough: a size may come back once others have taken their places, what comes again goes to and fro for ever.
bool heard(const Node* node, Vec2 size) {
    return std::count_if(told.begin(), told.end(), [&](const Told& t) { return t.node == node && t.size == size; }) > 1;
}

float whole(float size) { return std::ceil(size - SLACK); }

float inside(float outer, float zoom) { return zoom == 1 ? outer : std::floor(outer / zoom + SLACK); }

float outside(float inner, float zoom) { return zoom == 1 ? inner : whole(inner * zoom); }

struct Span { float from, length; };

// Where a node stands on one axis of a parent that leaves it to its wishes.
Span place_axis(const AxisWish& wish, float parent, float least) {
    float from = std::round(wish.from * parent) + wish.from_offset;
    float to = std::round(wish.to * parent) + wish.to_offset;
    float length = std::max(to - from, least);
    return {from - std::floor(wish.grow * (length - (to - from)) + SLACK), length};
}

}


// Marks. They never stop at a marked ancestor: what that one remembers may have been asked anew since.

void Layout::forget_measures(Node& node) {
    node.lay_.least_width = -1;
    for (auto& height : node.lay_.heights) height.width = -1;
}

void Layout::mark_above(Node* node) {
    for (; node->parent_ && !node->layer_; node = node->parent_) node->parent_->lay_.below = true;
}

void Layout::changed(Node& node) {
    Node* at = &node;
    forget_measures(*at);
    at->lay_.dirty = true;
    while (at->parent_ && !at->layer_) {
        const bool asked = at->lay_.asked;
        at = at->parent_;
        at->lay_.dirty = true;
        if (!asked) break;
        forget_measures(*at);
    }
    mark_above(at);
}

void Layout::moved(Node& node) {
    Node* placer = node.parent_ && !node.layer_ ? node.parent_ : &node;
    placer->lay_.dirty = true;
    mark_above(placer);
}

void Layout::all_changed(Node& root) {
    forget_measures(root);
    root.lay_.dirty = root.lay_.below = true;
    for (Node* child : root.children_) all_changed(*child);
}


// Measures.

void Layout::note_asked(Node& node) {
    if (!measured) return;
    for (Node* at = &node; at && at != measured; at = at->parent_) at->lay_.asked = true;
}

float Layout::least_width(Node& node) {
    note_asked(node);
    LayoutState& lay = node.lay_;
    if (lay.least_width >= 0) return lay.least_width;

    Measuring now(&node);
    float inner = std::max(node.wishes_.x.least, node.content_width());
    return lay.least_width = outside(whole(inner), node.wishes_.zoom);
}

float Layout::least_height(Node& node, float width) {
    note_asked(node);
    LayoutState& lay = node.lay_;
    for (auto& known : lay.heights)
        if (known.width == width) return known.height;

    Measuring now(&node);
    float inner = std::max(node.wishes_.y.least, node.content_height(inside(width, node.wishes_.zoom)));
    float height = outside(whole(inner), node.wishes_.zoom);
    lay.heights[1] = lay.heights[0];
    lay.heights[0] = {width, height};
    return height;
}

Vec2 Layout::minimum_size(Node& node) {
    const AxisWish& x = node.wishes_.x;
    float least = least_width(node);
    float wished = x.to_offset - x.from_offset;
    float width = node.lay_.placed ? node.lay_.outer.x : wished > 0 ? wished : UNWRAPPED;
    return {least, least_height(node, std::max(width, least))};
}


// Placing.

void Layout::place(Node& node, const Rect& rect) {
    LayoutState& lay = node.lay_;
    const float zoom = node.wishes_.zoom;
    const Vec2 size{inside(rect.w, zoom), inside(rect.h, zoom)};
    const bool resized = size != node.size_ || !lay.placed;
    if (resized || rect.position() != node.position_) {
        node.position_ = rect.position();
        node.size_ = size;
        node.look_changed();
        add_news(node);
    }
    lay.outer = rect.size();
    lay.placed = true;

    if (resized || lay.dirty) {
        lay.dirty = lay.below = false;
        lay.arranged = true;
        add_news(node);
        node.arrange(size);
        for (int i = 0; i < node.internal_; ++i) {
            Node& child = *node.children_[size_t(i)];
            if (!child.layer_) place_by_wishes(child, size);
        }
    } else if (lay.below) {
        visit_marked(node);
    }
}

void Layout::place_by_wishes(Node& node, Vec2 parent) {
    Span x = place_axis(node.wishes_.x, parent.x, least_width(node));
    Span y = place_axis(node.wishes_.y, parent.y, least_height(node, x.length));
    place(node, {x.from, y.from, x.length, y.length});
}

void Layout::visit_marked(Node& node) {
    node.lay_.below = false;
    for (Node* child : node.children_) {
        if (!child->visible_ || child->layer_ || !is_marked(*child)) continue;
        place(*child, {child->position_, child->lay_.outer});
    }
}

void Layout::place_now(Node& node, Vec2 window) {
    Node* top = &node;
    for (Node* at = &node; at->parent_ && !at->layer_; at = at->parent_)
        if (is_marked(*at->parent_)) top = at->parent_;

    if (top->parent_ && !top->layer_ && top->lay_.placed) place(*top, {top->position_, top->lay_.outer});
    else place_by_wishes(*top, top->parent_ && !top->layer_ ? top->parent_->size_ : window);
}

void Layout::place_to_show(Node& node, Vec2 window) {
    const bool free = node.layer_;
    if (!free && (!node.parent_ || !node.parent_->lay_.placed || !node.parent_->lay_.leaves_free)) return;

    const size_t before = news.size();
    place_by_wishes(node, free ? window : node.parent_->size_);
    std::vector<Node*> now(news.begin() + long(before), news.end());
    news.resize(before);
    for (Node* one : now) tell(*one);
}


// Telling.

void Layout::add_news(Node& node) {
    if (node.lay_.in_news) return;
    node.lay_.in_news = true;
    news.push_back(&node);
}

void Layout::tell(Node& node) {
    LayoutState& lay = node.lay_;
    lay.in_news = false;
    if (!node.built_ || node.freed_) return;

    const bool arranged = std::exchange(lay.arranged, false);
    const bool moved = node.position_ != lay.told_position;
    const bool resized = node.size_ != lay.told_size;
    lay.told_position = node.position_;
    lay.told_size = node.size_;
    const Vec2 minimum{least_width(node), least_height(node, lay.outer.x)};
    if (std::exchange(lay.told_minimum, minimum) != minimum) node.tell(Notice::MinimumChanged);

    if (resized) tell_size(node);
    if (moved) node.tell(Notice::Moved);
    if (arranged) node.tell(Notice::Arranged);
}

void Layout::tell_size(Node& node) {
    node.redraw();
    if (std::exchange(node.lay_.told_frame, frame_now) == frame_now && heard(&node, node.size_)) return;

    told.push_back({&node, node.size_});
    const bool before = std::exchange(telling_size, true);
    node.tell(Notice::Resized);
    telling_size = before;
}

bool Layout::telling() { return telling_size; }

void Layout::tell_news() {
    std::vector<Node*> now;
    now.swap(news);
    for (Node* node : now) tell(*node);
}

void Layout::begin_frame() {
    ++frame_now;
    told.clear();
}

void Layout::run(Node& root, const std::vector<Node*>& free_ones, Vec2 window) {
    for (int round = 0; round < MOST_ROUNDS; ++round) {
        place_by_wishes(root, window);
        for (size_t i = 0; i < free_ones.size(); ++i)
            if (free_ones[i]->seen_) place_by_wishes(*free_ones[i], window);
        if (news.empty()) return;
        tell_news();
    }
}

bool Layout::marked(const Node& root, const std::vector<Node*>& free_ones) {
    if (!news.empty() || is_marked(root)) return true;
    auto waits = [](const Node* node) { return node->seen_ && is_marked(*node); };
    return std::any_of(free_ones.begin(), free_ones.end(), waits);
}

void Layout::joined(Node& node) {
    if (node.lay_.placed) add_news(node);
}

void Layout::forget(Node& node) {
    if (node.lay_.in_news) std::erase(news, &node);
}
