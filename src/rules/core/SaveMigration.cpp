#include "rules/core/SaveMigration.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Sim.h"
#include "rules/core/Wallet.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"

namespace SaveMigration {

namespace {

void complete_control() {
    ControlLogic::migrate();
    PlanetControl::ensure();
}

void complete_moons() {
    for (auto [key, moon] : MoonLogic::section()) MoonLogic::get_entry(key);
}

void complete_threat() {
    FactionLogic::st();
    ThreatLogic::ts();
}

}


const std::vector<Step>& steps() {
    static const std::vector<Step> all = {
        {"resources", Wallet::migrate},
        {"research", [] { ResearchLogic::migrate(Sim::state()); }},
        {"control", complete_control},
        {"colonies", [] { ColonyLogic::colonies(); }},
        {"moons", complete_moons},
        {"threat", complete_threat},
        {"ancient", [] { AncientLogic::section(); }},
        {"cyber", CyberLogic::migrate},
    };
    return all;
}

Record run_all() {
    List run, errors;
    if (!Sim::started() || Sim::state().empty()) {
        errors.append("no_game");
        return {{"steps", run}, {"errors", errors}};
    }
    for (const Step& step : steps()) {
        if (step.run) step.run();
        (step.run ? run : errors).append(step.name);
    }
    return {{"steps", run}, {"errors", errors}};
}

}
