// Views hear of the game only while they are seen.
#pragma once
#include "platform/tree/Node.h"

namespace UiKit {

// Connects a handler that only runs while the node is seen. What came meanwhile is delivered when the node is shown: of
// words each one once, of anything else the last.
template <class... Args, class Handler> void on_visible(Node& node, Signal<Args...>& signal, Handler handler) {
    auto missed = std::make_shared<std::vector<std::tuple<Args...>>>();
    auto gate = std::make_shared<Signal<Args...>>();
    gate->connect(&node, std::move(handler));
    signal.connect(&node, [&node, missed, gate](const Args&... args) {
        if (node.visible_in_tree()) return gate->emit(args...);
        if constexpr ((std::is_same_v<Args, Text> && ...)) std::erase(*missed, std::tuple(args...));
        else missed->clear();
        missed->emplace_back(args...);
    });
    node.when(Notice::Shown).connect(&node, [missed, gate] {
        for (const auto& args : std::exchange(*missed, {})) std::apply(*gate, args);
    });
}

}
