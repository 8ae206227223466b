#include "rules/core/TaskDispatch.h"

#include "base/text.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/body/BodyLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/research/WormholeLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace TaskDispatch {

namespace {

void raise_district(const Record& task) {
    Record order = task.record("payload"), ship = Sim::state().record("ship"), levels = ship.record("districts");
    Text district = order.text("district");
    if (levels.has(district)) levels.set(district, std::min(order.whole("level", 1), Sim::MAX_DISTRICT));
    Sim::log_event("log.district_done", {{"district", district}, {"district_tr", "district." + district}});
    Sim::state_changed("ship");
}

void finish_scan(const Record& task) {
    SystemLogic::finish_scan(task);
    WormholeLogic::on_system_scanned(task);
}

struct Owner {
    std::vector<const char*> kinds;
    std::function<void(const Record& task)> settle;
};

// Tasks of other kinds belong to owners who listen to the clock themselves.
const std::vector<Owner>& owners() {
    static const std::vector<Owner> all = {
        {{"research", "research_singularity"}, ResearchLogic::handle_task_finished},
        {{"district"}, raise_district},
        {{"scan"}, BodyLogic::handle_task_finished},
        {{"scan_system"}, finish_scan},
        {{"vessa_construct", "vessa_level"}, VessaFleetLogic::handle_task_finished},
        {{"mega_assault"}, MegaLogic::handle_task_finished},
        {{"vessa_orbit", "vessa_deploy"}, VessaOrbit::handle_task_finished},
        {{"scout_flight"}, ScoutLogic::handle_task_finished},
        {{"fleet_build", "devour", "fleet_repair"}, FleetLogic::handle_task_finished},
        {{"travel", "travel_galaxy"}, GalaxyLogic::finish_travel},
        {{"devourer_evolve"}, DevourerLogic::handle_task_finished},
    };
    return all;
}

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
    Clock::task_finished.connect(Orders::settle);
    Clock::task_cancelled.connect(forget_trip);
    Clock::task_started.connect(CaptureLogic::handle_task_started);
}

void settle(const Record& task) {
    if (!Sim::started()) return;

    Text kind = task.text("kind");
    for (const Owner& owner : owners())
        for (const char* own : owner.kinds)
            if (kind == own) return owner.settle(task);
}

}
