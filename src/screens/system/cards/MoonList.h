// The moons of a planet, the largest first, to choose from.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/galaxy/StarSystem.h"

class MoonList : public Fluent<MoonList, Column> {
public:
    MoonList() : Fluent(4) { hide(); }

    void show_moons(int64_t system, int64_t host, int64_t selected = -1);   // host -1: none

    Signal<int64_t> chosen;

protected:
    void translated() override;

private:
    void refresh();
    void add_moon(Node& column, int64_t moon, const Body& body);

    int64_t system_ = 0, host_ = -1, selected_ = -1;
    Shown shown_;                                      // what the rows were made from
};
