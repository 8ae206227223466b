#include "screens/fleet/YardWindow.h"

#include "rules/core/Sim.h"

YardWindow::YardWindow(const Text& title, float widest, Place place) : Fluent(title, "", widest, place) {
    auto update = [this] { later_once("refresh", [this] { if (Sim::started()) refresh(); }); };
    Sim::state_changed.connect(this, [update](const Text&) { update(); });
    Sim::resources_changed.connect(this, [update](const Record&) { update(); });
}

void YardWindow::fill() {
    furnish();
    if (Sim::started()) refresh();
}
