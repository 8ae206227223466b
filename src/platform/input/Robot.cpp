#include "platform/input/Robot.h"

#include "base/text.h"
#include "platform/widgets/Button.h"

#include <algorithm>

namespace {

constexpr double FRAME = 1.0 / 60;

Event at(Event::Kind kind, Vec2 point, Mouse mouse = Mouse::None) {
    Event event;
    event.kind = kind;
    event.mouse = mouse;
    event.window = point;
    return event;
}

}

void Robot::frames(int count, double dt) {
    for (int i = 0; i < count; ++i) stage_.frame(dt);
}

void Robot::seconds(double seconds) { frames(int(std::ceil(seconds / FRAME)), FRAME); }


// Looking

Node* Robot::find(std::string_view name) const {
    for (bool spoken : {true, false})
        for (Node* node : stage_.all<Node>())
            if (node->visible_in_tree() && (spoken ? node->accessible_name() : node->name()) == name) return node;
    for (Button* button : stage_.all<Button>())
        if (button->visible_in_tree() && button->text() == name) return button;
    return nullptr;
}


// Mouse

void Robot::move(Vec2 point) {
    Event event = at(Event::Move, point);
    event.by = point - last_;
    last_ = point;
    stage_.send(event);
    frames();
}

void Robot::down(Vec2 point, Mouse button) {
    if (point != last_) move(point);
    stage_.send(at(Event::Press, point, button));
    frames();
}

void Robot::up(Vec2 point, Mouse button) {
    if (point != last_) move(point);
    stage_.send(at(Event::Release, point, button));
    frames();
}

void Robot::press(Vec2 point, Mouse button) {
    down(point, button);
    up(point, button);
}

bool Robot::press(Node& node) {
    const Rect seen = node.rect_on_screen();
    const Node* met = seen.empty() ? nullptr : stage_.node_at(seen.center());
    if (!met || !(node.contains(*met) || met->contains(node))) return false;
    press(seen.center());
    return true;
}

bool Robot::press(std::string_view name) {
    Node* node = find(name);
    return node && press(*node);
}

void Robot::drag(Vec2 from, Vec2 to, int steps) {
    down(from);
    for (int i = 1; i <= steps; ++i) move(from.lerp(to, float(i) / float(steps)));
    up(to);
}

void Robot::wheel(Vec2 point, float notches) {
    Event event = at(Event::Wheel, point, notches > 0 ? Mouse::WheelDown : Mouse::WheelUp);
    event.factor = std::fabs(notches);
    stage_.send(event);
    frames();
}


// Fingers

void Robot::touch(int finger, Vec2 point) {
    auto known = std::find_if(fingers_.begin(), fingers_.end(), [&](auto& f) { return f.first == finger; });
    Event event = at(known == fingers_.end() ? Event::TouchPress : Event::TouchMove, point);
    event.finger = finger;
    if (known == fingers_.end()) {
        fingers_.emplace_back(finger, point);
    } else {
        event.by = point - known->second;
        known->second = point;
    }
    stage_.send(event);
    frames();
}

void Robot::lift(int finger, bool taken) {
    auto known = std::find_if(fingers_.begin(), fingers_.end(), [&](auto& f) { return f.first == finger; });
    if (known == fingers_.end()) return;
    Event event = at(Event::TouchRelease, known->second);
    event.finger = finger;
    event.cancelled = taken;
    fingers_.erase(known);
    stage_.send(event);
    frames();
}

void Robot::swipe(Vec2 from, Vec2 to, int steps) {
    touch(0, from);
    for (int i = 1; i <= steps; ++i) touch(0, from.lerp(to, float(i) / float(steps)));
    lift(0);
}


// Keys

void Robot::key(int key, bool shift) {
    for (auto kind : {Event::KeyPress, Event::KeyRelease}) {
        Event event;
        event.kind = kind;
        event.key = event.place = key;
        event.shift = shift;
        stage_.send(event);
    }
    frames();
}

void Robot::type(std::string_view text) {
    Event event;
    event.kind = Event::Typed;
    event.text = text;
    stage_.send(event);
    frames();
}
