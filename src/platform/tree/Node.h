// All that stands on the screen is a node: views, widgets, containers. A node has a rectangle, children in drawing
// order, and hears of what happens to it. ../README.md shows how to write one.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "base/signal.h"
#include "base/values.h"
#include "platform/canvas/Canvas.h"
#include "platform/input/Event.h"
#include "platform/layout/Wishes.h"
#include "platform/tree/Timer.h"
#include "platform/tree/Tween.h"

#include <functional>
#include <memory>
#include <vector>

class Material;
class Node;

// What a node is told. `notified` hears all of them, `when` lets others listen.
enum class Notice : unsigned char {
    Entered, Ready, Leaving, Left,                     // Ready: all its children have entered too
    Shown, Hidden,                                     // really, whichever ancestor was shown or hidden
    OnScreen, OffScreen,                               // in and out of the visible part; see watch_screen
    Resized, Moved, Arranged, MinimumChanged,          // Arranged: its children were placed
    Redrawn,
    PointerIn, PointerOut, FocusIn, FocusOut,
    DragScrollBegan, DragScrollEnded,                  // told to all below a scroll area: presses are void
    Translated, WindowResizing, WindowResized,         // Resizing: it is about to get another width
    Paused, Resumed, WindowFocusIn, WindowFocusOut, CloseRequest, BackRequest, Exit,
};

// Automatic: a node that draws itself stops the pointer, any other lets it through. Labels, pictures and bars ignore it.
enum class Pointer : unsigned char { Automatic, Stop, Pass, Ignore };
enum class Focus : unsigned char { None, Click, All };
enum class Cursor : unsigned char { Arrow, Hand, Text };

// The owner of a node outside the tree. When it goes, the node is freed.
struct FreeNode { void operator()(Node* node) const; };
template <class T> using Owned = std::unique_ptr<T, FreeNode>;
template <class T, class... Args> Owned<T> make(Args&&... args) { return Owned<T>(new T(std::forward<Args>(args)...)); }


// The children that a container places.
class Members {
public:
    Members(const std::vector<Node*>& children, int internal)
        : begin_(children.data() + internal), end_(children.data() + children.size()) {}

    class Cursor {
    public:
        Cursor(Node* const* at, Node* const* end) : at_(at), end_(end) { skip(); }
        Node& operator*() const { return **at_; }
        Cursor& operator++() { ++at_; skip(); return *this; }
        bool operator!=(const Cursor& other) const { return at_ != other.at_; }

    private:
        inline void skip();
        Node* const* at_;
        Node* const* end_;
    };
    Cursor begin() const { return {begin_, end_}; }
    Cursor end() const { return {end_, end_}; }

private:
    Node* const* begin_;
    Node* const* end_;
};


class Node : public Owner {
public:
    Node();
    ~Node() override;

    // Children. The tree owns them; keep a Handle, never a pointer, beyond the current call.
    template <class T = Node, class... Args> T& add(Args&&... args);
    template <class T> T& adopt(Owned<T> child, int index = -1);
    template <class T> T& adopt_internal(Owned<T> child);
    void free();                                       // gone for everybody at once, destroyed at the end of the frame
    void free_children();
    void move_to(Node& parent, int index = -1);        // keeps all its state
    Node& index(int index);                            // among its siblings
    void next_to(const Node& sibling);                 // right after it
    void to_top();

    // Internal children stand before all others and are not counted here. The lists are copies: a loop may change the
    // tree.
    std::vector<Node*> children() const;
    template <class T> std::vector<T*> children() const;
    int child_count() const { return int(children_.size()) - internal_; }
    Node* child(int index) const;                      // negative: from the end
    int index() const;

    // Relatives.
    Node* parent() const { return parent_; }
    template <class T> T* above() const;               // nearest ancestor of this class or interface
    template <class T = Node> T* find(std::string_view name) const;   // "Hud", depth first, or "Margins/Layout/Hud"
    template <class T> T* find() const;                // first of this class, depth first
    bool contains(const Node& node) const;             // itself too
    Node& top();                                       // the root of whatever it hangs in
    bool in_tree() const { return in_tree_; }

    // Who it is.
    const Text& name() const;
    Node& name(const Text& name);
    Record meta();                                     // notes of others about it
    template <class T> T& attached();                  // their own things that go with it, one of a type; made when asked
    void join_group(const Text& group);
    void leave_group(const Text& group);
    bool in_group(std::string_view group) const;

    // Seeing. Opacity takes the children along, the tint does not.
    bool visible() const { return visible_; }
    bool visible_in_tree() const { return seen_; }
    Node& visible(bool visible);
    Node& show() { return visible(true); }
    Node& hide() { return visible(false); }
    float opacity() const { return opacity_; }
    Node& opacity(float opacity);
    Colour tint() const;
    Node& tint(const Colour& tint);
    void redraw();                                     // draw() runs once, at the end of this frame
    void redraw_all();                                 // everything below too
    Node& clip(bool clip, float radius = 0);           // own drawing and children, to its rectangle
    Node& order(int order);                            // above siblings of lower numbers, whatever their place
    Node& behind(bool behind);                         // drawn before its parent's own drawing
    Node& material(std::shared_ptr<Material> material);
    const std::shared_ptr<Material>& material() const;
    void backdrop(bool marks);                         // copies what was drawn so far, for the glass that follows
    void live(const Texture& picture, const Rect& rect);   // changes by itself: a 3D view; call it for each new picture

    // Moving without layout: about the pivot, which is the middle unless set (0..1 of the size).
    Vec2 motion() const;
    Node& motion(Vec2 offset);
    Vec2 scale() const;
    Node& scale(Vec2 scale);
    Node& scale(float scale) { return this->scale(Vec2{scale, scale}); }
    float turn() const;
    Node& turn(float radians);
    Node& pivot(Vec2 share);

    // Wishes about room. A container's child fills its share unless it is aligned in it.
    Node& min_size(Vec2 size);
    Node& min_size(float width, float height) { return min_size(Vec2{width, height}); }
    Node& min_width(float width);
    Node& min_height(float height);
    Node& expand(float ratio = 1);                     // takes spare room, in proportion to the others
    Node& expand_x(float ratio = 1);
    Node& expand_y(float ratio = 1);
    Node& align(Align x, Align y);
    Node& align_x(Align align);
    Node& align_y(Align align);
    Node& center() { return align(Align::Center, Align::Center); }
    Node& center_x() { return align_x(Align::Center); }
    Node& center_y() { return align_y(Align::Center); }
    Node& fill_x();
    Node& fill_y();
    Node& zoom(float factor);                          // lays out and draws all of it larger or smaller

    // Under a parent that is no container: by hand, or held to fractions of the parent.
    Node& position(Vec2 position);
    Node& size(Vec2 size);
    Node& rect(const Rect& rect) { return position(rect.position()).size(rect.size()); }
    Node& cover(float margin = 0);                     // all of the parent
    Node& pin(Vec2 fraction, Vec2 offset = {});        // its own point there on the parent's: {1, 1} bottom right
    Node& anchors(const Rect& fractions, float left, float top, float right, float bottom);   // offsets of the edges
    Node& grow(Align x, Align y);                      // which edge stays when it needs more than that

    // Where it stands, after layout.
    Vec2 position() const { return position_; }        // in the parent
    Vec2 size() const { return size_; }
    float width() const { return size_.x; }
    float height() const { return size_.y; }
    Rect area() const { return {Vec2(), size_}; }      // to draw into
    Rect rect() const;                                 // in the parent
    Rect window_rect(bool with_motion = true) const;
    Rect rect_in(const Node& node) const;
    Rect rect_on_screen() const;                       // what clips, scrolling and the window leave of it; may be empty
    Transform to_window(bool with_motion = true) const;
    Vec2 minimum_size();                               // at once after a change, before any layout
    void lay_out();                                    // this part of the tree now, not at the end of the frame

    // Pointer, keys, help.
    Node& pointer(Pointer mode);
    Pointer pointer() const;
    Node& cursor(Cursor cursor);
    Node& tooltip(const Text& text);
    Node& accessible(const Text& name, const Text& description = {});
    const Text& accessible_name() const;
    const Text& accessible_description() const;
    Node& focus(Focus mode);
    void focus_ring(Node& before, Node& after);        // neighbours for Tab and arrows instead of tree order
    void own_drag(bool own);                           // a finger's drag on it scrolls nothing around it
    void keep_focus(bool keep);                        // Tab stays inside; the old owner gets it back when this goes
    void grab_focus();
    bool has_focus() const;
    bool hovered() const;                              // the pointer is on it or on a child that passes it on

    // Time. What is asked for here ends quietly with the node.
    void later(std::function<void()> what);            // at the end of this frame, with final rectangles
    void later_once(Key name, std::function<void()> what);   // however often asked for in a frame
    void after_frames(int frames, std::function<void()> what);
    Timer after(double seconds, std::function<void()> what);
    Timer every(double seconds, std::function<void()> what);
    Tween animate();
    void steps(bool steps);                            // step() off and on
    void runs_in_pause(bool runs);                     // with everything below

    Signal<>& when(Notice notice);
    void broadcast(Notice notice);                     // to itself and all below
    void watch_screen();                               // it hears OnScreen and OffScreen from now on

    // Answers for containers. The least sizes include its own minimum and zoom.
    const Wishes& wishes() const { return wishes_; }
    float least_width();
    float least_height(float width);

protected:
    // What a view or widget is made of. All may be left out, none needs to call Node's own.
    virtual void build() {}                            // makes the children, once, when it first enters the tree
    virtual void step(double dt);                      // each frame, also while hidden
    virtual void draw(Canvas& canvas);                 // when a redraw was asked for
    virtual void notified(Notice) {}
    virtual void entered() {}
    virtual void leaving() {}
    virtual void shown() {}
    virtual void hidden() {}
    virtual void resized() {}
    virtual void translated() {}                       // the language changed

    // True: taken, nobody else hears it. The pointer's events go to the node under it and up, keys to the focus and up.
    virtual bool input(const Event& event);
    virtual bool input_first(const Event& event);      // before all nodes, while visible, newest on top first
    virtual bool input_last(const Event& event);       // keys that nobody took, newest on top first
    virtual bool covers(Vec2 point) const { return area().has(point); }
    virtual Text tooltip_at(Vec2 point) const;

    // A widget says how much room its content needs; a container also places its children. Answers depend on nothing
    // but wishes and content, and change nothing.
    virtual float content_width();
    virtual float content_height(float width);
    virtual void arrange(Vec2 size);
    void place(Node& child, const Rect& rect);
    void seat(Node& child, const Rect& share);         // fills its share or keeps its least size in it, as it wishes
    static float width_in_share(Node& child, float share);   // and how wide that makes it
    static void slide(Node& child, Vec2 by);           // shows it elsewhere without new layout: scrolling
    void content_changed();                            // the two answers may be others now
    Members members() const { return Members(children_, internal_); }   // who takes part: visible and not internal

    virtual bool takes_text() const { return false; }  // phones show their keyboard while it has the focus

private:
    friend class Census;
    friend class DrawOrder;
    friend class FocusKeeper;
    friend class InputRouter;
    friend class Layer;
    friend class Layout;
    friend class Members::Cursor;
    friend class Painter;
    friend class Snapshot;
    friend class Stage;
    friend class Tweens;
    struct Extras;                                     // what few nodes have

    void join(Node* child, int index, bool internal);
    void detach();
    void enter();
    void leave();
    void vanish();
    Node* find_node(std::string_view path) const;
    void retire_all();
    void dispose();
    bool may_be_seen() const;
    void update_seen();
    void tell(Notice notice);
    template <class Visit> void each_child(Visit visit);
    void look_changed();
    template <class Change> void change_place(Change change);
    bool runs() const;
    Transform to_parent(bool with_motion = true) const;
    Pointer pointer_mode() const;
    const Extras& extras() const;
    std::shared_ptr<void>& attachment(const void* type);
    Extras& own_extras();

    Node* parent_ = nullptr;
    std::vector<Node*> children_;
    int internal_ = 0;
    unsigned changes_ = 0;                             // of the list of children
    Vec2 position_, size_, slide_;
    float opacity_ = 1;
    int drawn_ = -1;                                   // its place in the picture
    short recordings_ = 0;
    bool in_tree_ = false, built_ = false, freed_ = false, disposed_ = false, going_ = false, detaching_ = false;
    bool visible_ = true, seen_ = false, on_screen_ = false, watches_screen_ = false;
    bool layer_ = false, behind_ = false, clips_ = false, backdrop_ = false, apart_ = false;
    bool redraw_ = true, runs_in_pause_ = false;
    bool draws_ = true, steps_ = true, hears_first_ = true, hears_last_ = true;   // until Node's own body answers
    Pointer pointer_ = Pointer::Automatic;
    Wishes wishes_;
    LayoutState lay_;
    std::shared_ptr<const Recording> recording_;
    std::unique_ptr<Extras> extras_;
};

void Members::Cursor::skip() {
    while (at_ != end_ && (!(*at_)->visible_ || (*at_)->layer_)) ++at_;
}


// Settings that can be chained and end with the widget's own type:
//
//     class Label : public Fluent<Label> { ... };
//     auto& title = row.add<Label>(tr("ui.moons.title")).expand().tooltip(tr("ui.moons.tip"));
template <class Self, class Base = Node> class Fluent : public Base {
public:
    using Base::Base;
    using Base::accessible, Base::focus, Base::index, Base::material, Base::motion, Base::name, Base::opacity;
    using Base::pointer, Base::position, Base::rect, Base::scale, Base::size, Base::tint, Base::turn, Base::visible;

    Self& index(int index) { Base::index(index); return self(); }
    Self& name(const Text& name) { Base::name(name); return self(); }
    Self& visible(bool visible) { Base::visible(visible); return self(); }
    Self& hide() { Base::hide(); return self(); }
    Self& opacity(float opacity) { Base::opacity(opacity); return self(); }
    Self& tint(const Colour& tint) { Base::tint(tint); return self(); }
    Self& clip(bool clip = true, float radius = 0) { Base::clip(clip, radius); return self(); }
    Self& order(int order) { Base::order(order); return self(); }
    Self& behind(bool behind = true) { Base::behind(behind); return self(); }
    Self& material(std::shared_ptr<Material> material) { Base::material(std::move(material)); return self(); }

    Self& min_size(Vec2 size) { Base::min_size(size); return self(); }
    Self& min_size(float width, float height) { Base::min_size(width, height); return self(); }
    Self& min_width(float width) { Base::min_width(width); return self(); }
    Self& min_height(float height) { Base::min_height(height); return self(); }
    Self& expand(float ratio = 1) { Base::expand(ratio); return self(); }
    Self& expand_x(float ratio = 1) { Base::expand_x(ratio); return self(); }
    Self& expand_y(float ratio = 1) { Base::expand_y(ratio); return self(); }
    Self& align(Align x, Align y) { Base::align(x, y); return self(); }
    Self& align_x(Align align) { Base::align_x(align); return self(); }
    Self& align_y(Align align) { Base::align_y(align); return self(); }
    Self& center() { Base::center(); return self(); }
    Self& center_x() { Base::center_x(); return self(); }
    Self& center_y() { Base::center_y(); return self(); }
    Self& zoom(float factor) { Base::zoom(factor); return self(); }

    Self& position(Vec2 position) { Base::position(position); return self(); }
    Self& size(Vec2 size) { Base::size(size); return self(); }
    Self& rect(const Rect& rect) { Base::rect(rect); return self(); }
    Self& cover(float margin = 0) { Base::cover(margin); return self(); }
    Self& pin(Vec2 fraction, Vec2 offset = {}) { Base::pin(fraction, offset); return self(); }

    Self& pointer(Pointer mode) { Base::pointer(mode); return self(); }
    Self& cursor(Cursor cursor) { Base::cursor(cursor); return self(); }
    Self& tooltip(const Text& text) { Base::tooltip(text); return self(); }
    Self& accessible(const Text& name, const Text& about = {}) { Base::accessible(name, about); return self(); }
    Self& focus(Focus mode) { Base::focus(mode); return self(); }

protected:
    // For settings: each keeps its value, and asks for a new picture, or for room anew, only when it is another one.
    template <class T> Self& redraw_with(T& kept, T value) {
        if (!(kept == value)) {
            kept = std::move(value);
            this->redraw();
        }
        return self();
    }
    template <class T> Self& refit_with(T& kept, T value) {
        if (!(kept == value)) this->content_changed();
        return redraw_with(kept, std::move(value));
    }

private:
    Self& self() { return static_cast<Self&>(*this); }
};


template <class T, class... Args> T& Node::add(Args&&... args) {
    return adopt(make<T>(std::forward<Args>(args)...));
}

template <class T> T& Node::adopt(Owned<T> child, int index) {
    T& node = *child;
    join(child.release(), index, false);
    return node;
}

template <class T> T& Node::adopt_internal(Owned<T> child) {
    T& node = *child;
    join(child.release(), -1, true);
    return node;
}

template <class T> std::vector<T*> Node::children() const {
    std::vector<T*> found;
    for (Node* child : children())
        if (T* match = dynamic_cast<T*>(child)) found.push_back(match);
    return found;
}

template <class T> T& Node::attached() {
    static const char type = 0;
    if (!attachment(&type)) {
        auto made = std::make_shared<T>();
        attachment(&type) = made;
    }
    return *static_cast<T*>(attachment(&type).get());
}

template <class T> T* Node::find(std::string_view name) const { return dynamic_cast<T*>(find_node(name)); }

template <class T> T* Node::find() const {
    for (Node* child : children_) {
        if (T* match = dynamic_cast<T*>(child)) return match;
        if (T* below = child->find<T>()) return below;
    }
    return nullptr;
}

template <class T> T* Node::above() const {
    for (Node* node = parent_; node; node = node->parent_)
        if (T* match = dynamic_cast<T*>(node)) return match;
    return nullptr;
}
