#include "rules/core/TaskDispatch.h"

#include "rules/asteroids/AsteroidLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/research/WormholeLogic.h"
#include "rules/space/StationLogic.h"

#include <algorithm>
#include <vector>

namespace TaskDispatch {

namespace {

void raise_district(const Record& task) {
    Record order = task.record("payload"), ship = Sim::state().record("ship"), levels = ship.record("districts");
    Text district = order.text("district");
    if (levels.has(district)) levels.set(district, std::min(order.whole("level", 1), Sim::MAX_DISTRICT));
    Sim::log_event("log.district_done", {{"district", district}});
    Sim::state_changed("ship");
}

struct Owner {
    std::vector<const char*> kinds;
    void (*settle)(const Record& task);
};

const std::vector<Owner> OWNERS = {
    {{"research", "research_singularity"}, ResearchLogic::handle_task_finished},
    {{"district"}, raise_district},
    {{"colony_build"}, ColonyLogic::handle_task_finished},
    {{"asteroid_harvest", "harvester_build", "harvest"}, AsteroidLogic::handle_task_finished},
    {{"ancient_chain"}, AncientLogic::handle_task_finished},
    {{"biocode_research"}, BiocodeLogic::handle_task_finished},
    {{"material_craft"}, MaterialsLogic::handle_task_finished},
    {{"planet_capture"}, CaptureLogic::handle_task_finished},
    {{"mega_assault"}, MegaLogic::handle_task_finished},
    {{"faction_hunt", "faction_cleanse", "faction_quest", "faction_strike"}, FactionLogic::handle_task_finished},
    {{"moon_survey", "moon_terminal", "moon_build"}, MoonLogic::handle_task_finished},
    {{"space_build"}, StationLogic::handle_task_finished},
};

// A trip that was called off leaves no trace; one that replaced it stays.
void forget_trip(const Record& task) {
    Text kind = task.text("kind");
    if (!Sim::started() || (kind != "travel" && kind != "travel_galaxy")) return;

    Record galaxy = Sim::state().record("galaxy");
    Record trip = galaxy.record("travel");
    if (!trip.missing() && trip.whole("task") == task.whole("id")) galaxy.erase("travel");
}

}


void listen() {
    Clock::task_finished.connect(settle);
    Clock::task_cancelled.connect(forget_trip);
    Clock::task_started.connect(CaptureLogic::handle_task_started);
}

void settle(const Record& task) {
    if (!Sim::started()) return;

    Text kind = task.text("kind");
    for (const Owner& owner : OWNERS)
        for (const char* own : owner.kinds)
            if (kind == own) return owner.settle(task);
}

}
