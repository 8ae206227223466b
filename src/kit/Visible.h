// Views hear of the game only while they are seen.
#pragma once
#include "platform/tree/Node.h"

namespace UiKit {

// Connects a handler that only runs while the node is seen. What came meanwhile is delivered once, with the last
// arguments, when the node is shown.
template <class... Args, class Handler> void on_visible(Node& node, Signal<Args...>& signal, Handler handler) {
    struct Kept {
        bool waiting = false;
        std::tuple<Args...> last;
    };
    auto kept = std::make_shared<Kept>();
    auto gate = std::make_shared<Signal<Args...>>();
    gate->connect(&node, std::move(handler));
    signal.connect(&node, [&node, kept, gate](const Args&... args) {
        if (node.visible_in_tree()) return gate->emit(args...);
        kept->last = {args...};
        kept->waiting = true;
    });
    node.when(Notice::Shown).connect(&node, [kept, gate] {
        if (!std::exchange(kept->waiting, false)) return;
        std::apply([&](const Args&... args) { gate->emit(args...); }, kept->last);
    });
}

}
