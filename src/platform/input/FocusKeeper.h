// Who gets the keys. Tab walks in tree order or along an explicit ring, and goes on where the owner stood when that is
// gone; a dialog that keeps the focus lets it not out, and gives it back when it goes.
#pragma once
#include "platform/tree/Node.h"

class FocusKeeper {
public:
    Node* owner() const { return owner_; }
    bool is_kept() const { return !scopes_.empty(); }
    void set(Node* node, bool reveal = true);          // where it can be scrolled to
    bool step(const Node& root, bool backwards);       // Tab; false: there is nobody to go to
    bool step_in_ring(bool backwards);                 // arrows; false: the owner stands in no ring of its own
    void pressed(Node* node);                          // a press there may take the focus
    void slid_from(const Node* node);                  // the press was no tap
    void keeper_shown(Node& keeper);
    void gone(Node& node);

private:
    struct Scope {
        Node* keeper;
        Handle<Node> before;                           // who had the focus when it came
    };
    struct Place {
        Handle<Node> above;
        size_t child;
    };
    struct Ring {
        std::vector<Node*> nodes;
        size_t lost = 0;                               // how many of them stand before the place of an owner that is gone
    };
    static bool takes(const Node& node, Focus least);
    void remember_place();
    const Place* place_left() const;
    static void collect(const Node& node, const Place* lost, Ring& into);

    Node* owner_ = nullptr;
    Handle<Node> before_press_;
    std::vector<Place> places_;                        // from the last owner up to the root
    std::vector<Scope> scopes_;
};
