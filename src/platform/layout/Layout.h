// Placing all nodes. A pure function of what they wish and the size of the window: any sequence of changes that leads
// to the same wishes leads to the same rectangles. Setters mark, `run` places what is marked and then tells whose size
// changed; their handlers may change anything, since they only mark.
#pragma once
#include "platform/tree/Node.h"

class Layout {
public:
    static void changed(Node& node);                   // what it needs, or how it places its children
    static void moved(Node& node);                     // only its own place under a parent that is no container
    static void all_changed(Node& root);               // letters have other sizes: nothing that was measured holds

    static float least_width(Node& node);
    static float least_height(Node& node, float width);
    static Vec2 minimum_size(Node& node);              // for callers; layout never asks it, since it knows the past

    static void place(Node& node, const Rect& rect);
    static void place_by_wishes(Node& node, Vec2 parent);   // its anchors and offsets
    static void place_now(Node& node, Vec2 window);    // with all above that it depends on; tells nobody yet
    static void place_to_show(Node& node, Vec2 window);     // so that it has its size when it is first seen

    // `free_ones`: layers and others that stand in the window itself. Within a frame nobody hears the same size twice,
    // which ends every to and fro.
    static void begin_frame();
    static void run(Node& root, const std::vector<Node*>& free_ones, Vec2 window);
    static bool marked(const Node& root, const std::vector<Node*>& free_ones);

    static bool telling();                             // somebody hears of a new size right now
    static void joined(Node& node);                    // it was built and can hear of its size now
    static void forget(Node& node);                    // it is destroyed

private:
    static bool is_marked(const Node& node) { return node.lay_.dirty || node.lay_.below; }
    static void forget_measures(Node& node);
    static void mark_above(Node* node);
    static void note_asked(Node& node);
    static void visit_marked(Node& node);
    static void add_news(Node& node);
    static void tell_news();
    static void tell(Node& node);
    static void tell_size(Node& node);
};
