// What is set on a node: its look, its wishes about room, its ways with pointer and keys, what it wants later.
#include "platform/input/InputRouter.h"
#include "platform/layout/Layout.h"
#include "platform/tree/Extras.h"
#include "platform/tree/Node.h"
#include "platform/tree/Stage.h"
#include "platform/tree/StageWork.h"

// Look

Node& Node::opacity(float opacity) {
    // std::exchange stores the new value and hands back the old one, so storing and comparing are
    // one step and look_changed runs only on a real change. At 0 or less the Painter neither
    // records the node nor lists it.
    if (std::exchange(opacity_, opacity) != opacity) look_changed();
    return *this;
}

Colour Node::tint() const { return extras().tint; }

Node& Node::tint(const Colour& tint) {
    // Reading goes through extras(), which also answers when extras_ is null. Comparing there
    // first means that setting a value the node already shows doesn't ask for extras of its own.
    if (extras().tint == tint) return *this;
    own_extras().tint = tint;
    look_changed();
    return *this;
}

Node& Node::clip(bool clip, float radius) {
    if (clips_ == clip && extras().clip_radius == radius) return *this;
    clips_ = clip;
    // The radius is compared again because clip alone may have changed, and then no extras of its
    // own are needed.
    if (extras().clip_radius != radius) own_extras().clip_radius = radius;
    look_changed();
    return *this;
}

Node& Node::order(int order) {
    if (extras().order == order) return *this;
    own_extras().order = order;
    look_changed();
    return *this;
}

Node& Node::behind(bool behind) {
    if (std::exchange(behind_, behind) != behind) look_changed();
    return *this;
}

Node& Node::material(std::shared_ptr<Material> material) {
    if (extras().material == material) return *this;
    own_extras().material = std::move(material);
    look_changed();
    return *this;
}

const std::shared_ptr<Material>& Node::material() const { return extras().material; }

void Node::backdrop(bool marks) {
    // The Painter puts a separate backdrop entry just before the node's own, even when the node
    // has neither a recording nor a live picture.
    if (std::exchange(backdrop_, marks) != marks) look_changed();
}

void Node::live(const Texture& picture, const Rect& rect) {
    Extras& own = own_extras();
    if (own.live == picture && own.live_rect == rect) return;   // the compositor sees new pixels by itself
    own.live = picture;
    own.live_rect = rect;
    look_changed();
}


// Movement without layout

Vec2 Node::motion() const { return extras().motion; }

Node& Node::motion(Vec2 offset) {
    if (extras().motion == offset) return *this;
    own_extras().motion = offset;
    look_changed();
    return *this;
}

Vec2 Node::scale() const { return extras().scale; }

Node& Node::scale(Vec2 scale) {
    if (extras().scale == scale) return *this;
    own_extras().scale = scale;
    look_changed();
    return *this;
}

float Node::turn() const { return extras().turn; }

Node& Node::turn(float radians) {
    if (extras().turn == radians) return *this;
    own_extras().turn = radians;
    look_changed();
    return *this;
}

Node& Node::pivot(Vec2 share) {
    if (extras().pivot == share) return *this;
    own_extras().pivot = share;
    look_changed();
    return *this;
}

void Node::slide(Node& child, Vec2 by) {
    // The slide is kept on the child and added to its position in to_parent, so it counts even
    // without motion. rect() leaves it out.
    if (child.slide_ == by) return;
    child.slide_ = by;
    child.look_changed();
}

Transform Node::to_parent(bool with_motion) const {
    const Extras& extras = this->extras();
    const float zoom = wishes_.zoom;
    const Vec2 at = position_ + slide_;
    // Without motion only place and zoom count. A node without extras has no motion, turn or scale
    // of its own, so it takes the same short way.
    if (!with_motion || !extras_) return {zoom, 0, 0, zoom, at};

    // The pivot is a share of the outer size, so it is in the parent's units, after zoom. Points
    // are zoomed and shifted by -pivot, then scaled and turned about the origin, then moved back.
    // With an outer size of 200 by 100, pivot 0.5, 0.5 and scale 2, the centre stays at 100, 50
    // from the node's place while the top left corner goes to -100, -50.
    const Vec2 pivot = extras.pivot * lay_.outer;
    const Transform about = Transform::of(at + extras.motion + pivot, extras.turn, extras.scale);
    return about * Transform{zoom, 0, 0, zoom, -pivot};
}

Transform Node::to_window(bool with_motion) const {
    Transform to = to_parent(with_motion);
    // A node with layer_ set ends the climb: its own to_parent counts, those of its ancestors
    // don't. rect_on_screen climbs by the same condition, and the two must stay alike.
    for (const Node* node = this; node->parent_ && !node->layer_;) {
        node = node->parent_;
        to = node->to_parent(with_motion) * to;
    }
    return to;
}


// Wishes

Node& Node::min_size(Vec2 size) {
    if (wishes_.x.least == size.x && wishes_.y.least == size.y) return *this;
    wishes_.x.least = size.x;
    wishes_.y.least = size.y;
    content_changed();
    return *this;
}

Node& Node::min_width(float width) {
    min_size({width, wishes_.y.least});
    return *this;
}

Node& Node::min_height(float height) {
    min_size({wishes_.x.least, height});
    return *this;
}

Node& Node::expand(float ratio) {
    expand_x(ratio);
    expand_y(ratio);
    return *this;
}

Node& Node::expand_x(float ratio) {
    if (std::exchange(wishes_.x.ratio, ratio) != ratio) Layout::changed(*this);
    return *this;
}

Node& Node::expand_y(float ratio) {
    if (std::exchange(wishes_.y.ratio, ratio) != ratio) Layout::changed(*this);
    return *this;
}

Node& Node::align(Align x, Align y) {
    align_x(x);
    align_y(y);
    return *this;
}

Node& Node::align_x(Align align) {
    // The cast needs Begin, Center and End to have the same values in Align and Fit. Aligning and
    // filling write the same field, so the later call wins.
    if (std::exchange(wishes_.x.fit, Fit(align)) != Fit(align)) Layout::changed(*this);
    return *this;
}

Node& Node::align_y(Align align) {
    if (std::exchange(wishes_.y.fit, Fit(align)) != Fit(align)) Layout::changed(*this);
    return *this;
}

Node& Node::fill_x() {
    if (std::exchange(wishes_.x.fit, Fit::Fill) != Fit::Fill) Layout::changed(*this);
    return *this;
}

Node& Node::fill_y() {
    if (std::exchange(wishes_.y.fit, Fit::Fill) != Fit::Fill) Layout::changed(*this);
    return *this;
}

Node& Node::zoom(float factor) {
    if (std::exchange(wishes_.zoom, factor) != factor) Layout::changed(*this);
    return *this;
}

namespace {

// The length wished for stays, as a share of the parent and a number of units.
void move_axis(AxisWish& wish, float to) {
    // Both far-edge values are reduced by the old near edge before that is overwritten; the other
    // order would lose the length. With shares 0.5 to 1 and offsets 10 and -10, moving to 30 gives
    // shares 0 to 0.5 and offsets 30 and 10: still half the parent less 20.
    wish.to -= wish.from;
    wish.to_offset += to - wish.from_offset;
    wish.from = 0;
    wish.from_offset = to;
}

// The point about which it grows stays.
void size_axis(AxisWish& wish, float length) {
    // The fixed point lies at the share grow between the edges. With grow 0.5, offsets 10 and 30
    // and a new length of 40, it is 20, and the offsets become 0 and 40.
    const float fixed = wish.from_offset + wish.grow * (wish.to_offset - wish.from_offset);
    // Both edges now hang on one share of the parent, so the length no longer follows the parent's
    // size.
    wish.from = wish.to = wish.from + wish.grow * (wish.to - wish.from);
    wish.from_offset = fixed - wish.grow * length;
    wish.to_offset = wish.from_offset + length;
}

void hold_axis(AxisWish& wish, float from, float to, float from_offset, float to_offset) {
    wish.from = from;
    wish.to = to;
    wish.from_offset = from_offset;
    wish.to_offset = to_offset;
}

bool same(const AxisWish& a, const AxisWish& b) {
    // Only the fields that place a node are compared. If a change passed to change_place wrote
    // another field, it would have to be added here, or Layout wouldn't hear of it.
    return a.from == b.from && a.to == b.to && a.from_offset == b.from_offset && a.to_offset == b.to_offset &&
           a.grow == b.grow;
}

float share(Align align) { return align == Align::Begin ? 0 : align == Align::Center ? 0.5f : 1; }

}

template <class Change> void Node::change_place(Change change) {
    // The whole wish is copied first so that a change may write freely, and Layout::moved is
    // called once at most, however many fields differ.
    const Wishes before = wishes_;
    change(wishes_.x, wishes_.y);
    if (!same(before.x, wishes_.x) || !same(before.y, wishes_.y)) Layout::moved(*this);
}

Node& Node::position(Vec2 position) {
    change_place([&](AxisWish& x, AxisWish& y) {
        move_axis(x, position.x);
        move_axis(y, position.y);
    });
    return *this;
}

Node& Node::size(Vec2 size) {
    change_place([&](AxisWish& x, AxisWish& y) {
        size_axis(x, size.x);
        size_axis(y, size.y);
    });
    return *this;
}

Node& Node::cover(float margin) {
    // Offsets are added to the anchored edges, hence the minus at right and bottom: in a parent
    // 100 wide, a margin of 8 gives 8 to 92.
    anchors({0, 0, 1, 1}, margin, margin, -margin, -margin);
    return *this;
}

Node& Node::pin(Vec2 fraction, Vec2 offset) {
    change_place([&](AxisWish& x, AxisWish& y) {
        // The lengths must be read before hold_axis brings both edges to one point, and grow must
        // be set before size_axis spreads them again. With fraction 1, offset -10 and width 50 the
        // offsets become -60 and -10, so the right edge stays 10 inside the parent's.
        const float width = x.to_offset - x.from_offset, height = y.to_offset - y.from_offset;
        hold_axis(x, fraction.x, fraction.x, offset.x, offset.x);
        hold_axis(y, fraction.y, fraction.y, offset.y, offset.y);
        x.grow = fraction.x;
        y.grow = fraction.y;
        size_axis(x, width);
        size_axis(y, height);
    });
    return *this;
}

Node& Node::anchors(const Rect& fractions, float left, float top, float right, float bottom) {
    change_place([&](AxisWish& x, AxisWish& y) {
        hold_axis(x, fractions.x, fractions.right(), left, right);
        hold_axis(y, fractions.y, fractions.bottom(), top, bottom);
    });
    return *this;
}

Node& Node::grow(Align x, Align y) {
    change_place([&](AxisWish& wish_x, AxisWish& wish_y) {
        // The present edges stay; size_axis reads the new share at the next call of size.
        wish_x.grow = share(x);
        wish_y.grow = share(y);
    });
    return *this;
}


// Places

Rect Node::rect() const { return {position_, lay_.outer}; }

Rect Node::window_rect(bool with_motion) const { return to_window(with_motion).bounds(area()); }

// Both nodes are taken by way of the window, so neither has to be an ancestor of the other.
Rect Node::rect_in(const Node& node) const { return (node.to_window().inverse() * to_window()).bounds(area()); }

Rect Node::rect_on_screen() const {
    if (!seen_) return {};
    Rect rect = window_rect().clipped({Vec2(), stage().size()});
    for (const Node* node = this; node->parent_ && !node->layer_;) {
        node = node->parent_;
        // An ancestor cuts with the bounds of its area in the window, so a turned one cuts with
        // the box around it. The node's own clips_ plays no part.
        if (node->clips_) rect = rect.clipped(node->window_rect());
    }
    return rect;
}

Vec2 Node::minimum_size() { return Layout::minimum_size(*this); }

void Node::lay_out() {
    Stage* stage = stage_if_any();
    Layout::place_now(*this, stage ? stage->size() : Vec2());
}

float Node::least_width() { return Layout::least_width(*this); }

float Node::least_height(float width) { return Layout::least_height(*this, width); }

float Node::content_width() { return 0; }

float Node::content_height(float) { return 0; }

void Node::arrange(Vec2 size) {
    lay_.leaves_free = true;
    for (Node& child : members()) Layout::place_by_wishes(child, size);
}

void Node::place(Node& child, const Rect& rect) { Layout::place(child, rect); }

float Node::width_in_share(Node& child, float share) {
    const float least = child.least_width();
    // The least width wins over a smaller share: a share of 80 and a least width of 100 give 100.
    return child.wishes_.x.fit == Fit::Fill ? std::max(share, least) : least;
}

void Node::seat(Node& child, const Rect& share) {
    auto begin = [](Fit fit, float spare) {
        // Spare room is negative when the child is larger than its share. At -20, End begins 20
        // early, Center 10 early, and Begin and Fill at the share's edge.
        if (fit == Fit::End) return spare;
        return fit == Fit::Center ? std::floor(spare / 2) : 0;
    };
    const Fit fit_x = child.wishes_.x.fit, fit_y = child.wishes_.y.fit;
    const float width = width_in_share(child, share.w);
    // The width has to be settled first, since the least height depends on it.
    const float least = child.least_height(width);
    const float height = fit_y == Fit::Fill ? std::max(share.h, least) : least;
    place(child, {share.x + begin(fit_x, share.w - width), share.y + begin(fit_y, share.h - height), width, height});
}

void Node::content_changed() { Layout::changed(*this); }


// Pointer, focus, help

Node& Node::pointer(Pointer mode) {
    pointer_ = mode;
    return *this;
}

Pointer Node::pointer() const { return pointer_; }

// What has never been drawn can't be meant. A tip wants to be found, but its node must not take presses away from what
// it stands on.
Pointer Node::pointer_mode() const {
    const Pointer mode = pointer_ != Pointer::Automatic ? pointer_ : recording_ ? Pointer::Stop : Pointer::Ignore;
    // A tooltip lifts even an Ignore that was set by hand to Pass, so this may differ from what
    // pointer() returns.
    return mode == Pointer::Ignore && !extras().tooltip.empty() ? Pointer::Pass : mode;
}

Node& Node::cursor(Cursor cursor) {
    own_extras().cursor = cursor;
    return *this;
}

Node& Node::tooltip(const Text& text) {
    if (extras().tooltip != text) own_extras().tooltip = text;
    return *this;
}

Text Node::tooltip_at(Vec2) const { return extras().tooltip; }

Node& Node::accessible(const Text& name, const Text& description) {
    own_extras().accessible_name = name;
    own_extras().accessible_description = description;
    return *this;
}

const Text& Node::accessible_name() const { return extras().accessible_name; }

const Text& Node::accessible_description() const { return extras().accessible_description; }

Node& Node::focus(Focus mode) {
    own_extras().focus = mode;
    return *this;
}

void Node::focus_ring(Node& before, Node& after) {
    own_extras().focus_before = &before;
    own_extras().focus_after = &after;
}

void Node::own_drag(bool own) { own_extras().own_drag = own; }

void Node::keep_focus(bool keep) {
    // The exchange comes first, so the wish is stored even for a node not in sight. Only switching
    // on while seen is reported to the focus.
    if (std::exchange(own_extras().keeps_focus, keep) == keep || !seen_) return;
    if (keep) stage().work_->input.focus().keeper_shown(*this);
}

void Node::grab_focus() {
    // For a node not in sight the request is dropped, not remembered.
    if (seen_) stage().work_->input.focus().set(this);
}

bool Node::has_focus() const { return in_tree_ && stage().focused() == this; }

bool Node::hovered() const { return in_tree_ && stage().work_->input.hovers(*this); }


// What Node's own bodies do: they note that there is nothing to call.

void Node::step(double) { steps_ = false; }

// Painter::draw tests this flag again after the call and throws the recording away when it is
// false. An override that calls this body would therefore lose its drawing and not be asked again
// while the flag stays down.
void Node::draw(Canvas&) { draws_ = false; }

bool Node::input(const Event&) { return false; }

// The assignment yields false, which is also the answer.
bool Node::input_first(const Event&) { return hears_first_ = false; }

bool Node::input_last(const Event&) { return hears_last_ = false; }


// Time

void Node::later(std::function<void()> what) { stage().later(this, std::move(what)); }

void Node::later_once(Key name, std::function<void()> what) { stage().later_once(this, name, std::move(what)); }

void Node::after_frames(int frames, std::function<void()> what) { stage().after_frames(this, frames, std::move(what)); }

Timer Node::after(double seconds, std::function<void()> what) { return stage().after(this, seconds, std::move(what)); }

Timer Node::every(double seconds, std::function<void()> what) { return stage().every(this, seconds, std::move(what)); }

Tween Node::animate() { return stage().work_->tweens.start(*this); }

void Node::steps(bool steps) {
    // Only switching on within the tree marks the steppers stale; switching off just lowers the
    // flag, as the empty step does.
    if (std::exchange(steps_, steps) != steps && steps && in_tree_) stage().work_->steppers_stale = true;
}

void Node::runs_in_pause(bool runs) { runs_in_pause_ = runs; }

bool Node::runs() const {
    const Stage* stage = stage_if_any();
    // A node without a stage counts as running.
    if (!stage || !stage->paused()) return true;
    // The climb starts at the node itself and doesn't stop at layers, so one flag covers the whole
    // branch below it.
    for (const Node* node = this; node; node = node->parent_)
        if (node->runs_in_pause_) return true;
    return false;
}
