#include "rules/core/SaveMigration.h"

#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Sim.h"
#include "rules/core/Wallet.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mind/MindCore.h"
#include "rules/missions/MissionLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace SaveMigration {

namespace {

void complete_control() {
    ControlLogic::migrate();
    PlanetControl::ensure();
}

void complete_motherships() {
    VessaFleetLogic::fleet();
    VessaOrbit::state();
}

void complete_fleet() {
    FleetLogic::section();
    VessaFleetLogic::fleet();              // again, now that the ships are up to date
}

void complete_space() {
    StarLogic::arcs();
    StationLogic::section();
}

void complete_moons() {
    for (auto [key, moon] : MoonLogic::section()) MoonLogic::get_entry(Place::of(key));
}

void complete_galaxy() {
    GalaxyGen::ensure();
    GalaxyLogic::reconcile();
}

void complete_threat() {
    FactionLogic::st();
    ThreatLogic::ts();
}

void complete_shop() {
    ShopLogic::shop();
    ShopLogic::inventory();
}

}


const std::vector<Step>& steps() {
    static const std::vector<Step> all = {
        {"resources", Wallet::migrate},
        {"research", [] { ResearchLogic::migrate(Sim::state()); }},
        {"control", complete_control},
        {"colonies", ColonyLogic::complete},
        {"vessa_deck", VessaLogic::deck},
        {"vessa_fleet", complete_motherships},
        {"fleet", complete_fleet},
        {"space", complete_space},
        {"moons", complete_moons},
        {"devourer", DevourerLogic::state},
        {"galaxy", complete_galaxy},
        {"threat", complete_threat},
        {"natives", NativesLogic::section},
        {"expeditions", ExpeditionLogic::section},
        {"ancient", AncientLogic::section},
        {"shop", complete_shop},
        {"missions", MissionLogic::ensure},
        {"mind", MindCore::migrate},
        {"cyber", CyberLogic::migrate},
    };
    return all;
}

Record run_all() {
    if (!Sim::started() || Sim::state().empty()) return {{"steps", List()}, {"errors", List::of("no_game")}};

    List run;
    for (const Step& step : steps()) {
        step.run();
        run.append(step.name);
    }
    return {{"steps", run}, {"errors", List()}};
}

}
