#include "screens/missions/MissionTracker.h"

#include "kit/Navigator.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/missions/MissionLogic.h"

namespace {

constexpr double PERIOD = 1;

}

void MissionTracker::build() {
    hide();
    every(PERIOD, [this] { refresh(); });
    auto soon = [this] { later_once("refresh", [this] { refresh(); }); };
    Sim::state_changed.connect(this, [soon](const Text& section) {
        if (!(section == "missions" || section == "log")) soon();
    });
    Clock::task_finished.connect(this, soon);
    MissionLogic::step_changed.connect(this, [this] { note_briefing(); });
    refresh();
}

void MissionTracker::refresh() {
    if (!Sim::started()) return;

    MissionLogic::evaluate();
    note_briefing();
}

// A step counts as told once nothing stands between the player and the strip.
void MissionTracker::note_briefing() {
    if (!MissionLogic::is_seen() && !Navigator::current()->modal_open()) MissionLogic::mark_seen();
}
