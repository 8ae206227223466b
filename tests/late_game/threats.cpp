// Two months of trouble: megastructures and half a fortress held, raids on their way, lairs found, machines about.
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr int64_t MEGASTRUCTURES = 6, NODES = 7;

void conquer() {
    MegaLogic::reveal_all();
    NexusLogic::reveal_all();
    int64_t left = MEGASTRUCTURES;
    for (const MegaLogic::Structure& object : MegaLogic::objects())
        if (left-- > 0) MegaLogic::holder(object.id).set("owner", "player");
    for (const NexusLogic::Site& site : NexusLogic::sites())
        if (!site.nexus()) return NexusLogic::debug_capture(site.id, NODES);
}

void make_enemies(Random& random) {
    Record section = FactionLogic::st();
    section.set("raid_at", 0.0);
    section.record("threat").set("grace_until", 0.0);
    for (const FactionLogic::Faction& faction : FactionLogic::factions()) FactionLogic::add_rep(faction.id, random.whole(-40, 20));
    for (const FactionLogic::Faction& faction : FactionLogic::factions())
        if (faction.has_base()) ThreatLogic::ts().record("last_R").set(faction.id, random.real(300, 900));
    ThreatLogic::bases();
    PirateLogic::groups_view();
    for (const PirateLogic::Lair& lair : PirateLogic::lairs())
        PirateLogic::lair_state(lair.id).record("hoard").set("metal", random.real(500, 9000));
}

// At least these, if no other part has built a fleet.
void arm() {
    for (const char* ship : {"heavy_4", "agile_4", "lance_4"})
        if (FleetLogic::count(ship) == 0) FleetLogic::add_ships(ship, 4);
}

void threaten(Random& random) {
    arm();
    conquer();
    make_enemies(random);
    CyberLogic::advance();
    CyberLogic::section().set("next_at", Clock::base_seconds());
    CyberLogic::section().set("level", 9);
    CyberLogic::section().set("lore_seen", true);
    ThreatLogic::advance();
}

const late_game::Part part(late_game::Turn::Threats, "threats", threaten);

}
