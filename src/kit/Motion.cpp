#include "kit/Motion.h"

#include "platform/tree/Stage.h"
#include "platform/window/Device.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Perf.h"
#include "rules/core/Sim.h"

#include <vector>

namespace UiKit {

namespace {

std::vector<Tween>& live() {
    static std::vector<Tween> tweens;
    std::erase_if(tweens, [](const Tween& tween) { return !tween.running(); });
    return tweens;
}

// The animations that a node has only one of at a time.
struct Moves {
    Handle<Node> node;
    Tween appearance, press, shake;
};

Moves& moves_of(Node& node) {
    static std::vector<Moves> all;
    std::erase_if(all, [](const Moves& moves) { return !moves.node; });
    for (Moves& moves : all)
        if (moves.node == &node) return moves;
    all.push_back({&node, {}, {}, {}});
    return all.back();
}

// Stops the last appearance, also when the new one was refused.
Tween own_appearance(Node& node, bool essential) {
    Tween next = tween(node, essential);
    Tween& slot = moves_of(node).appearance;
    slot.stop();
    return slot = next;
}

int forced_reduction = -1;

struct Entrance {
    Vec2 offset;
    float scale = 1;
    double seconds = D_BASE, delay = 0;
    Ease ease = EMPH;
    bool essential = false;
};

Tween appear(Node& node, const Entrance& entrance) {
    Tween move = own_appearance(node, entrance.essential);
    node.motion({});
    if (entrance.scale != 1) node.scale(1);
    if (!move) {
        node.opacity(1);
        return move;
    }

    bool still = reduce_motion();
    move.opacity(0, 1, still ? D_REDUCED : 0.8 * entrance.seconds).ease(entrance.ease).delay(entrance.delay);
    if (still) return move;
    if (!(entrance.offset == Vec2())) move.motion(entrance.offset, {}, entrance.seconds).ease(entrance.ease).delay(entrance.delay);
    if (entrance.scale != 1) move.scale(entrance.scale, 1, entrance.seconds).ease(entrance.ease).delay(entrance.delay);
    return move;
}

Tween leave(Node& node, Vec2 offset, float scale, double seconds, Then then) {
    Tween move = own_appearance(node, true);
    auto end = [handle = Handle<Node>(&node), then = std::move(then)] {
        if (handle) handle->motion({});
        if (then) then();
    };
    if (!move) {
        node.opacity(0);
        end();
        return move;
    }

    bool still = reduce_motion();
    move.opacity(0, still ? D_REDUCED : seconds).ease(IN);
    if (!still && !(offset == Vec2())) move.motion(offset, seconds).ease(IN);
    if (!still && scale != 1) move.scale(scale, seconds).ease(IN);
    return move.done(end);
}

Vec2 side_vec(Side side, float distance) {
    switch (side) {
        case Side::Left: return {-distance, 0};
        case Side::Right: return {distance, 0};
        case Side::Top: return {0, -distance};
        default: return {0, distance};
    }
}

}


Tween tween(Node& node, bool essential) {
    if (!node.in_tree() || (!essential && (tween_budget() <= 0 || !stage().awake()))) return {};

    Tween made = node.animate();
    live().push_back(made);
    return made;
}

int tween_budget() { return MAX_TWEENS - int(live().size()); }

bool step_is_due() { return stage().beats() || stage().untouched() < READS_AFTER; }

bool signs_move() { return stage().beats() && stage().awake() && !reduce_motion(); }

bool pictures_move() { return signs_move() && stage().untouched() < READS_AFTER; }

bool OrnamentTime::passes(const Node& node, double dt, bool moves) {
    constexpr double LONGEST_STEP = 0.25, READING_PACE = 0.15;         // every second step is enough then
    waited_ += dt;
    const bool reads = stage().untouched() >= READS_AFTER;
    if (!moves || (reads && waited_ < READING_PACE) || !node.visible_in_tree()) return false;

    time_ += std::min(std::exchange(waited_, 0), LONGEST_STEP);
    return true;
}

bool is_weak() { return device::phone() || Perf::is_lite() || DebugArgs::has("--bg-weak"); }

bool reduce_motion() {
    static const bool asked = DebugArgs::has("--reduce-motion");
    if (forced_reduction >= 0) return forced_reduction == 1;
    return asked || Sim::state().record("ui").flag("reduce_motion");
}

void set_reduce_motion(bool on) {
    if (Sim::state().empty()) {
        forced_reduction = on;
        return;
    }
    forced_reduction = -1;
    Sim::state().ensure_record("ui").set("reduce_motion", on);
    Sim::state_changed("ui");
}

void debug_reduce_motion(int forced) { forced_reduction = forced; }


Tween reveal(Node& node, Vec2 from, double seconds, double delay) { return appear(node, {from, 1, seconds, delay}); }

Tween pop_in(Node& node, double delay, float from_scale) { return appear(node, {{}, from_scale, D_BASE, delay, EMPH, true}); }

Tween slide_in(Node& node, Side from, float distance, double delay) {
    return appear(node, {side_vec(from, distance), 1, distance >= SHIFT_L ? D_SLOW : D_BASE, delay, EMPH, true});
}

void fade_in(Node& node, Vec2 from, double seconds) { appear(node, {from, 1, seconds, 0, OUT}); }

Tween pop_out(Node& node, Then then) { return leave(node, {}, PRESS_SCALE, D_EXIT, std::move(then)); }

Tween slide_out(Node& node, Side to, Then then, float distance) {
    return leave(node, side_vec(to, distance), 1, distance < SHIFT_L ? D_EXIT : 0.9 * D_BASE, std::move(then));
}

Tween fade(Node& node, float from, float to, double seconds, Then then) {
    Tween move = own_appearance(node, true);
    if (!move) {
        node.opacity(to);
        if (then) then();
        return move;
    }
    move.opacity(from, to, reduce_motion() ? std::min(seconds, D_REDUCED) : seconds).ease(OUT);
    if (then) move.done(std::move(then));
    return move;
}

ColourRect& scrim(Node& host, float alpha, const Colour& colour) {
    host.backdrop(true);                               // glass in the host shows what was there before it
    auto& overlay = host.add<ColourRect>(colour.with_alpha(alpha)).name("Scrim").pointer(Pointer::Ignore).cover();
    fade(overlay, 0, 1, D_BASE);
    return overlay;
}

void scrim_out(ColourRect* overlay, Then then) {
    if (overlay) fade(*overlay, overlay->opacity(), 0, D_EXIT, std::move(then));
}


void press(Node& node, bool down) {
    Tween& slot = moves_of(node).press;
    slot.stop();
    if (reduce_motion()) {
        node.scale(1);
        return;
    }
    float target = down ? PRESS_SCALE : 1;
    Tween move = tween(node);
    slot = move;
    if (move) move.scale(target, down ? T_PRESS_IN : D_SPRING).ease(down ? OUT : SPRING);
    else node.scale(target);
}

void bump(Node& node, float peak) {
    if (reduce_motion()) return;

    Tween move = tween(node);
    if (!move) {
        node.scale(1);
        return;
    }
    move.scale(peak, 0.8 * D_FAST).ease(OUT).then().scale(1, D_SPRING).ease(SPRING);
}

void shake(Node& node, float by) {
    Tween& slot = moves_of(node).shake;
    if (reduce_motion() || slot.running()) return;

    Tween move = tween(node);
    slot = move;
    if (!move) return;
    move.motion({by, 0}, 0.035).then().motion({-by, 0}, 0.05).then().motion({by / 2, 0}, 0.035).then().motion({}, 0.03);
}

Tween roll(Node& node, std::function<void(float)> setter, float from, float to, double seconds) {
    Tween move = reduce_motion() ? Tween() : tween(node);
    if (!move) {
        setter(to);
        return move;
    }
    const auto step = [setter = std::move(setter), to](float value) {
        if (value == to || step_is_due()) setter(value);
    };
    return move.run(from, to, seconds, step).ease(OUT);
}

Gliding::Gliding(float value) : value_(value), made_(stage_if_any() ? stage().frames() : -1) {}

bool Gliding::is_new() const { return made_ == stage().frames(); }

// Pages are made anew whenever something happens: what they show stays where it was.
void Gliding::to(Node& node, float target, double seconds, std::function<void(float)> show) {
    constexpr float WORTH_MOVING = 0.02f;
    move_.stop();
    auto follow = [this, &node, show = std::move(show)](float value) {
        const bool changed = std::exchange(value_, value) != value;
        if (show) show(value);
        else if (changed) node.redraw();
    };
    if (seconds > 0 && !is_new() && node.visible_in_tree() && std::fabs(target - value_) >= WORTH_MOVING)
        move_ = roll(node, follow, value_, target, seconds);
    else follow(target);
}

Gliding& Gliding::from(float value) {
    move_.stop();
    value_ = value;
    return *this;
}

void haptic(bool primary) {
    if (device::phone()) device::vibrate(primary ? 12 : 8);
}

}
