// The moons of a planet, the largest first, to choose from.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

class MoonList : public Fluent<MoonList, Column> {
public:
    MoonList() : Fluent(4) { hide(); }

    void show_moons(Place host, int64_t selected);     // of nobody: none

    Signal<int64_t> chosen;

protected:
    void translated() override;

private:
    void refresh();
    void add_moon(Node& column, int64_t moon, const Body& body);

    Place host_;
    int64_t selected_ = -1;
    Shown shown_;                                      // what the rows were made from
};
