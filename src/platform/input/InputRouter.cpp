#include "platform/input/InputRouter.h"

#include "platform/input/TouchScroller.h"
#include "platform/tree/DrawOrder.h"
#include "platform/tree/Extras.h"
#include "platform/tree/Stage.h"
#include "platform/tree/StageWork.h"

#include <algorithm>

namespace {

constexpr float DRAG_SLOP = 9;
constexpr double DOUBLE_SECONDS = 0.4, TIP_SECONDS = 0.5;
constexpr double LONGEST_STEP = 0.1;                   // seconds: in a slower frame the finger may have been lifted long ago
constexpr double LONGEST_PRESS = 1;                    // seconds; the game waits no longer for its end
constexpr float DOUBLE_DISTANCE = 16;

int bit(Mouse button) { return 1 << int(button); }

// These look for somebody who wants them, also above a node that stops the pointer.
bool climbs(const Event& event) { return event.kind == Event::Wheel || event.kind == Event::Magnify || event.kind == Event::Pan; }

bool is_arrow(const Event& event) { return event.kind == Event::KeyPress && event.key >= Keys::Left && event.key <= Keys::Down; }

bool goes_back(const Event& arrow) { return arrow.key == Keys::Left || arrow.key == Keys::Up; }

}


// Delivering

bool InputRouter::tell(Node& node, const Event& event, Voice voice) {
    Event local = event;
    if (event.pointer()) {
        const Transform inverse = node.to_window().inverse();
        local.at = inverse(event.window);
        local.by = inverse(event.window + event.by) - local.at;
    }
    return (node.*voice)(local);
}

// The newest on top hears first. The list is copied, since whoever hears may change the tree.
bool InputRouter::ask_all(const Event& event, bool Node::*wants, Voice voice) {
    std::vector<Node*> asked;
    for (const DrawOrder::Seen& seen : stage_.order())
        if (seen.node->*wants) asked.push_back(seen.node);
    for (size_t i = asked.size(); i-- > 0;)
        if (asked[i]->seen_ && tell(*asked[i], event, voice)) return true;
    return false;
}

void InputRouter::deliver(Node* node, const Event& event) {
    while (node) {
        const Pointer mode = node->pointer_mode();
        const bool is_layer = node->layer_;
        if (mode != Pointer::Ignore || !event.pointer()) {
            if (tell(*node, event, &Node::input)) return;
            if (mode == Pointer::Stop && event.pointer() && !climbs(event)) return;
        }
        node = is_layer || !node->in_tree_ ? nullptr : node->parent_;
    }
}

bool InputRouter::by_keys() { return ::stage().work_->input.by_keys_; }

bool InputRouter::by_finger() { return !by_keys() && !::stage().work_->input.by_mouse(); }

// A press settles the word that a phone has half written, and what follows the word is made anew. It is pressed where it then
// stands, with the next frame.
void InputRouter::run() {
    std::vector<Event> now;
    now.swap(waiting_);
    bool typed = false;
    for (auto event = now.begin(); event != now.end(); ++event) {
        if (typed && (event->kind == Event::Press || event->kind == Event::TouchPress)) {
            waiting_.insert(waiting_.begin(), event, now.end());
            return;
        }
        route(*event);
        typed = typed || event->kind == Event::Typed;
    }
}

void InputRouter::route(const Event& event) {
    if (event.touch()) route_touch(event);
    else if (event.pointer()) route_mouse(event);
    else route_key(event);
}


// Mouse

bool InputRouter::presses() const { return captured_ && !orphaned_ && stage_.seconds() - pressed_at_ < LONGEST_PRESS; }

bool InputRouter::doubles(const Event& press) {
    const double now = stage_.seconds();
    const bool soon = last_press_time_ >= 0 && now - last_press_time_ < DOUBLE_SECONDS;
    const bool doubles = soon && press.window.distance(last_press_) < DOUBLE_DISTANCE;
    last_press_time_ = doubles ? -1 : now;             // a third press begins anew
    last_press_ = press.window;
    return doubles;
}

// Nobody has read yet what the first press of a double click has opened, nor what lay below the window that it closed.
bool InputRouter::strays(const Event& press) {
    Node* window = stage_.node_at(press.window);
    while (window && !window->layer_ && window->parent_) window = window->parent_;
    const bool same = window == pressed_window_.get();
    pressed_window_ = window;
    return press.doubled && !same;
}

void InputRouter::route_mouse(Event event) {
    pointer_ = event.window;
    present_ = true;
    if (event.kind == Event::Press) {
        held_ |= bit(event.mouse);
        by_keys_ = false;
        by_mouse_ = !event.emulated;
    }
    if (event.kind == Event::Release) held_ &= ~bit(event.mouse);
    event.held = held_;
    if (event.press(Mouse::Left)) event.doubled = doubles(event);

    const bool stray = event.press(Mouse::Left) && strays(event);
    const bool taken = stray || ask_all(event, &Node::hears_first_, &Node::input_first);
    Finger* finger = event.emulated ? this->finger(mouse_finger_) : nullptr;
    if (finger && taken && event.kind == Event::Press) finger->void_ = true;
    if (taken) {
        // Whoever saw the press must not wait for its end.
        if (event.kind == Event::Release && !held_) cancel_press(event.window);
        return;
    }
    if (finger && finger->void_) return;

    if (climbs(event)) deliver(stage_.node_at(event.window), event);
    else route_button(event);
}

void InputRouter::route_button(const Event& event) {
    if (event.kind == Event::Press && !captured_) {
        captured_ = stage_.node_at(event.window);
        orphaned_ = false;
        pressed_at_ = stage_.seconds();
        focus_.pressed(captured_);
    }
    if (event.kind == Event::Move || event.emulated) find_hovered();
    if (event.emulated) resting_ = 0;                  // a finger asks for a tip by keeping still

    if (orphaned_) {
        if (!held_) cancel_press(event.window);
        return;
    }
    if (captured_) deliver(captured_, event);
    else if (event.kind == Event::Move && !held_) deliver(stage_.node_at(event.window), event);
    if (!held_) captured_ = nullptr;
}

// The press is void: its owner hears of the release, marked as cancelled.
void InputRouter::cancel_press(Vec2 at) {
    Event end;
    end.kind = Event::Release;
    end.mouse = Mouse::Left;
    end.cancelled = true;
    end.emulated = mouse_finger_ >= 0;
    end.window = at;
    Node* owner = std::exchange(captured_, nullptr);
    orphaned_ = false;
    if (owner) deliver(owner, end);
}


// Fingers

InputRouter::Finger* InputRouter::finger(int index) {
    auto at = std::find_if(fingers_.begin(), fingers_.end(), [&](const Finger& f) { return f.index == index; });
    return at == fingers_.end() ? nullptr : &*at;
}

// The first finger is the mouse as well, until it is lifted.
void InputRouter::emulate(const Event& touch, Event::Kind kind) {
    Event event = touch;
    event.kind = kind;
    event.mouse = kind == Event::Move ? Mouse::None : Mouse::Left;
    event.emulated = true;
    event.also_mouse = false;
    route_mouse(event);
}

void InputRouter::route_touch(Event event) {
    if (event.kind == Event::TouchPress) {
        if (finger(event.finger)) return;
        if (mouse_finger_ < 0) {
            mouse_finger_ = event.finger;
            show_tip({});                              // the mouse had asked for it
        }
    }
    event.also_mouse = event.finger == mouse_finger_;
    if (event.kind == Event::TouchRelease && event.also_mouse && !tip_.empty()) event.cancelled = true;    // it only asked for the tip
    if (event.kind == Event::TouchPress) press_finger(event);
    else if (Finger* known = finger(event.finger)) {
        if (event.kind == Event::TouchMove) move_finger(*known, event);
        else lift_finger(*known, event);
    }
}

void InputRouter::press_finger(const Event& event) {
    fingers_.push_back({event.finger, stage_.node_at(event.window), event.window});
    if (event.also_mouse) emulate(event, Event::Press);

    const bool taken = ask_all(event, &Node::hears_first_, &Node::input_first);
    Finger* finger = this->finger(event.finger);
    if (!finger) return;
    finger->void_ = finger->void_ || taken;
    if (!finger->void_) deliver(finger->target, event);
}

void InputRouter::move_finger(Finger& finger, const Event& event) {
    const Vec2 way = event.window - finger.start;
    if (finger.scroller) dynamic_cast<TouchScroller&>(*finger.scroller).dragged(event.by);
    else if (!finger.void_ && event.also_mouse)
        if (Node* scroller = scroller_for(finger, way)) begin_drag(finger, *scroller, event.window);

    if (event.also_mouse && stage_.node_at(event.window) != finger.target) focus_.slid_from(finger.target);
    if (event.also_mouse) emulate(event, Event::Move);
    if (ask_all(event, &Node::hears_first_, &Node::input_first)) return;
    if (Finger* still = this->finger(event.finger); still && !still->void_) deliver(still->target, event);
}

void InputRouter::lift_finger(Finger finger, const Event& event) {
    if (event.also_mouse) {
        emulate(event, Event::Release);
        mouse_finger_ = -1;
        present_ = false;
        set_hovered(nullptr);
    }
    const bool taken = ask_all(event, &Node::hears_first_, &Node::input_first);
    if (Finger* now = this->finger(event.finger)) finger = *now;
    std::erase_if(fingers_, [&](const Finger& f) { return f.index == event.finger; });

    if (finger.scroller) {
        dynamic_cast<TouchScroller&>(*finger.scroller).drag_released(!event.cancelled);
        finger.scroller->broadcast(Notice::DragScrollEnded);
    } else if (!finger.void_) {
        Event end = event;
        end.cancelled = event.cancelled || taken;
        deliver(finger.target, end);
    }
}

// The innermost area that can go that way, whatever stands in between.
Node* InputRouter::scroller_for(const Finger& finger, Vec2 way) const {
    const bool sideways = std::fabs(way.x) > std::fabs(way.y);
    if (std::fabs(sideways ? way.x : way.y) < DRAG_SLOP) return nullptr;

    const Vec2 direction = sideways ? Vec2{way.x, 0} : Vec2{0, way.y};
    for (Node* node = finger.target; node; node = node->layer_ ? nullptr : node->parent_) {
        if (node->extras().own_drag) return nullptr;
        auto* scroller = dynamic_cast<TouchScroller*>(node);
        if (scroller && scroller->can_drag(direction)) return node;
    }
    return nullptr;
}

void InputRouter::begin_drag(Finger& finger, Node& scroller, Vec2 at) {
    finger.scroller = &scroller;
    finger.void_ = true;
    Node* target = finger.target;
    Event end;
    end.kind = Event::TouchRelease;
    end.finger = finger.index;
    end.also_mouse = end.cancelled = true;
    end.window = at;

    cancel_press(at);
    focus_.slid_from(target);
    deliver(target, end);
    scroller.broadcast(Notice::DragScrollBegan);
    auto& area = dynamic_cast<TouchScroller&>(scroller);
    area.drag_began();
    area.dragged(at - finger.start);                   // nothing is lost of the way so far
}


// Keys

void InputRouter::route_key(const Event& event) {
    by_keys_ = true;
    if (ask_all(event, &Node::hears_first_, &Node::input_first)) return;

    for (Node* node = focus_.owner(); node && node->in_tree_; node = node->parent_)
        if (tell(*node, event, &Node::input)) return;

    if (event.pressed(Keys::Tab) && focus_.step(stage_.root(), event.shift)) return;
    if (is_arrow(event) && focus_.step_in_ring(goes_back(event))) return;
    if (ask_all(event, &Node::hears_last_, &Node::input_last)) return;
    if (event.pressed(Keys::Back)) stage_.tell_all(Notice::BackRequest);
}


// Hovering

bool InputRouter::hovers(const Node& node) const {
    return std::find(hovered_.begin(), hovered_.end(), &node) != hovered_.end();
}

// While a button is held, only what it was pressed on can be hovered.
void InputRouter::find_hovered() {
    Node* node = present_ ? stage_.node_at(pointer_) : nullptr;
    if (captured_ && node != captured_ && !(node && captured_->contains(*node))) node = nullptr;
    if (held_ && !captured_) node = nullptr;
    set_hovered(node);
}

// A held button goes on outside, and its release is still heard.
void InputRouter::pointer_left() {
    if (held_) return;
    present_ = false;
    set_hovered(nullptr);
}

void InputRouter::let_go() {
    run();                                             // what came before
    if (!held_ || mouse_finger_ >= 0) return;
    held_ = 0;
    cancel_press(pointer_);
}

void InputRouter::set_hovered(Node* node) {
    if (node == hovered()) return;
    std::vector<Node*> now, before;
    for (Node* at = node; at; at = at->layer_ ? nullptr : at->parent_) {
        const Pointer mode = at->pointer_mode();
        if (mode != Pointer::Ignore) now.push_back(at);
        if (mode == Pointer::Stop) break;
    }
    before = hovered_;
    hovered_ = now;
    for (Node* was : before)
        if (std::find(now.begin(), now.end(), was) == now.end()) was->tell(Notice::PointerOut);
    for (Node* is : now)
        if (is->in_tree_ && std::find(before.begin(), before.end(), is) == before.end()) is->tell(Notice::PointerIn);
}

Cursor InputRouter::cursor() const {
    for (const Node* node : hovered_)
        if (node->extras().cursor != Cursor::Arrow) return node->extras().cursor;
    return Cursor::Arrow;
}

void InputRouter::rest(double dt) {
    Text tip;
    const bool busy = held_ && mouse_finger_ < 0;
    for (Node* node : hovered_) {
        if (!tip.empty() || busy) break;
        tip = node->tooltip_at(node->to_window().inverse()(pointer_));
    }
    resting_ = tip.empty() ? 0 : resting_ + std::min(dt, LONGEST_STEP);
    if (tip.empty() || resting_ >= TIP_SECONDS) show_tip(tip);
}

void InputRouter::show_tip(const Text& tip) {
    if (tip == tip_) return;
    tip_ = tip;
    stage_.tooltip_changed(tip, pointer_);
}

// What it held goes to the nearest ancestor that stays.
void InputRouter::gone(Node& node) {
    Node* heir = node.layer_ ? nullptr : node.parent_;
    while (heir && !heir->seen_) heir = heir->layer_ ? nullptr : heir->parent_;
    if (captured_ == &node) {
        captured_ = heir;
        orphaned_ = true;
    }
    for (Finger& finger : fingers_) {
        if (finger.target == &node) finger.target = heir;
        if (finger.scroller == &node) finger.scroller = nullptr;
    }
    if (auto at = std::find(hovered_.begin(), hovered_.end(), &node); at != hovered_.end()) {
        hovered_.erase(at);
        node.tell(Notice::PointerOut);
    }
    focus_.gone(node);
}
