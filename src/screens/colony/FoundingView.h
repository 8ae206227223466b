// Shown while nobody lives anywhere yet: the worlds of this system that could be a first home, and what a landing costs.
#pragma once
#include "platform/layout/Containers.h"

class CostChips;

class FoundingView : public Fluent<FoundingView> {
public:
    void refresh();

    Signal<Text> founded;                              // the key of the new colony

protected:
    void build() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;

private:
    void fill(const Record& system);
    void fill_scan(Node& column, int64_t unseen, bool any);
    void add_world(Node& column, const Record& body, int64_t index, const Text& refusal, bool says_why, bool main);
    void found(int64_t body);

    Text shown_;
    Handle<Column> list_;
    Handle<CostChips> cost_;
    Handle<Node> card_;
};
