#include "kit/Cascades.h"

#include "base/numbers.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/tree/Stage.h"

namespace UiKit {

namespace {

constexpr const char* CASCADE_GROUP = "ui_cascade";
constexpr int MOST_CASCADES = 4;
constexpr float SWITCH_SHIFT = 14;

// A list that is coming in, kept so that a second call can finish it.
struct Running {
    Handle<Node> host;
    Tween move;
    std::vector<Handle<Node>> items;

    void settle() {
        move.stop();
        for (auto& item : items) {
            if (!item) continue;
            item->opacity(1);
            item->motion({});
        }
    }
};

std::vector<Running>& running() {
    static std::vector<Running> all;
    std::erase_if(all, [](const Running& cascade) { return !cascade.host || !cascade.move.running(); });
    return all;
}

Tween cascade_in(Node& host, const std::vector<Node*>& items, float distance, double step, double delay) {
    for (Running& last : running())
        if (last.host == &host) last.settle();

    Running now{&host, {}, {}};
    for (Node* item : items)
        if (item->visible() && item->name() != "Plate") now.items.push_back(item);
    if (now.items.empty()) return {};

    Tween move = reduce_motion() ? Tween() : tween(host);
    if (!move) {
        now.settle();
        return move;
    }
    // One animation drives all of them, so that a long list takes one place in the budget.
    double last = step * double(std::min<size_t>(now.items.size(), STAGGER_MAX) - 1), whole = delay + last + D_BASE;
    auto follow = [items = now.items, distance, step, delay](float seconds) {
        for (size_t i = 0; i < items.size(); ++i) {
            if (!items[i]) continue;
            double begin = delay + step * double(std::min<size_t>(i, STAGGER_MAX - 1));
            float in = float(clamp((double(seconds) - begin) / D_BASE, 0.0, 1.0));
            items[i]->opacity(eased(EMPH, std::min(1.0f, in / 0.8f)));
            items[i]->motion({0, distance * (1 - eased(EMPH, in))});
        }
    };
    move.run(0, float(whole), whole, follow);
    now.move = move;
    running().push_back(now);
    return move;
}

Handle<Node>& cta() {
    static Handle<Node> node;
    return node;
}

void tell_cta(Node* node) {
    if (auto* listener = dynamic_cast<CallToAction*>(node)) listener->cta_changed();
}

}

Tween cascade(Node& host, float distance, double step, double delay) {
    return cascade_in(host, host.children(), distance, step, delay);
}

Tween cascade(const std::vector<Node*>& items, float distance, double step, double delay) {
    return items.empty() ? Tween() : cascade_in(*items.front(), items, distance, step, delay);
}

void mark_cascade(Node& container) { container.join_group(CASCADE_GROUP); }

int open_screen(Node& root, int most_panels) {
    int panels = 0;
    for (NeonPanel* panel : stage().all<NeonPanel>()) {
        if (panels == most_panels) break;
        if (!root.contains(*panel) || !panel->visible_in_tree()) continue;
        panel->appear(0.04 * panels, panels == 0);
        ++panels;
    }
    int lists = 0;
    for (Node* list : stage().group(CASCADE_GROUP)) {
        if (lists == MOST_CASCADES) break;
        if (root.contains(*list) && list->visible_in_tree()) cascade(*list, SHIFT_S, STAGGER, 0.03 * lists++);
    }
    return panels;
}

Tween switch_screens(Node* old, Node& next, int direction, Then hide_old) {
    if (old == &next) old = nullptr;
    next.show();
    auto end = [gone = Handle<Node>(old), hide_old = std::move(hide_old)] {
        if (!gone) return;
        if (hide_old) hide_old();
        gone->opacity(1);
        gone->motion({});
    };

    Tween move = tween(next, true);
    if (!move) {
        next.opacity(1);
        next.motion({});
        end();
        return move;
    }
    bool still = reduce_motion();
    float shift = still || direction == 0 ? 0 : direction > 0 ? SWITCH_SHIFT : -SWITCH_SHIFT;
    if (shift == 0) {
        next.motion({});
        move.opacity(0, 1, still ? D_REDUCED : D_BASE).ease(EMPH);
    } else {
        move.opacity(0, 1, 0.85 * D_BASE).ease(EMPH).delay(0.05).motion({shift, 0}, {}, D_BASE + 0.02).ease(EMPH);
    }
    if (old) {
        auto fade_old = [node = Handle<Node>(old)](float value) { if (node) node->opacity(value); };
        move.run(old->opacity(), 0, still ? D_REDUCED : 0.85 * D_FAST, fade_old).ease(Ease::QuadOut);
        auto slide_old = [node = Handle<Node>(old)](float x) { if (node) node->motion({x, 0}); };
        if (shift != 0) move.run(old->motion().x, -shift, D_EXIT, slide_old).ease(IN);
    }
    return move.done(end);
}

void set_cta(Node* node) {
    Handle<Node> last = cta();
    cta() = node;
    if (last && last.get() != node) tell_cta(last.get());
    if (node) tell_cta(node);
}

void offer_cta(Node* node) {
    if (node && !is_cta(*node) && node->visible_in_tree() && !stage().focus_kept()) set_cta(node);
}

bool is_cta(const Node& node) { return cta().get() == &node; }

float cta_glow(double seconds) { return 0.925f + 0.125f * float(std::sin(TAU * seconds / CTA_PERIOD)); }

}
