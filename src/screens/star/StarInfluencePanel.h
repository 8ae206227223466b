// What the star of a system does to everything around it: its nature, its eight influences, its weather, and what it
// means for the chosen world.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

namespace HubKit { class Ring; }
class Label;

class StarInfluencePanel : public Fluent<StarInfluencePanel, Column> {
public:
    StarInfluencePanel();

    void set_system(int64_t system);
    void set_body(int64_t body);                       // -1 for none
    void tick();

protected:
    void build() override;
    void shown() override;
    void translated() override;

private:
    void refresh();
    void fill_star(Node& card);
    void fill_factors();
    void fill_body();
    Text advice() const;

    int64_t system_ = 0, body_ = -1;
    Shown shown_;
    Handle<Column> star_, factors_, world_;
    Handle<HubKit::Ring> ring_;
    Handle<Label> rule_, weather_, event_, next_, advice_;
};
