// Shown while nobody lives anywhere yet: the worlds of this system that could be a first home, what a landing costs, and
// what still stands in its way. The chosen world is seen in the preview beside it.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

class CostChips;
class WorldPreview;

class FoundingView : public Fluent<FoundingView, Column> {
public:
    explicit FoundingView(WorldPreview& preview);
    void refresh();
    Node* next_world() const;                          // the card of the next home; null while none is in sight

    Signal<Place> founded;

protected:
    void build() override;

private:
    template <class Suits> int64_t first(Suits suits) const;       // of the known worlds; -1 for none
    void choose_world();
    int64_t next_home() const;
    void choose(int64_t body);
    Record price() const;                              // for the chosen world
    void fill();
    void fill_price(Node& column);
    void fill_scan(Node& column, int64_t unseen);
    void fill_worlds(Node& column);
    void add_world(Node& column, int64_t index, const Text& refusal, bool says_why);
    void add_facts(Node& column, const Body& body);
    void add_button(Node& row, int64_t index);
    void add_obstacle(Node& column, int64_t index, const Text& refusal);
    void found(int64_t body);

    Handle<WorldPreview> preview_;
    StarSystem system_;
    std::vector<int64_t> known_;                       // bodies that somebody has looked at
    int64_t chosen_ = -1;                              // the one that is shown
    Place picked_;                                     // by the player
    Shown shown_;
    Handle<CostChips> cost_;
    Handle<Node> next_;                                // the button to press
};
