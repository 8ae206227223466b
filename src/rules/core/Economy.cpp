#include "rules/core/Economy.h"

#include "rules/achievements/AchievementLogic.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/rating/RatingLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/stats/StatsLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace Economy {

Signal<> encounters_due, journal_due;
Signal<bool> power_checked;

namespace {

int64_t ticks = 0;                         // up to now, and moments at which somebody looked
int64_t looks = 0;                         // under way
bool in_tick = false;

void look_anew() {
    if (!in_tick) ++ticks;
}

const Connection changes[] = {Sim::state_changed.connect(look_anew), Sim::resources_changed.connect(look_anew),
                              Clock::tick.connect(look_anew)};         // before any view hears of it

bool power_has_failed() { return Sim::started() && Sim::get_resource("energy") <= 0 && EnergyLogic::eff() < 1; }

}


int64_t running_tick() { return in_tick || looks > 0 ? ticks : 0; }

int64_t running_look() { return in_tick ? 0 : running_tick(); }

Look::Look() {
    if (looks++ == 0) look_anew();
}

Look::~Look() { --looks; }


void tick() {
    const bool watched = Clock::catching_up() == 0;
    ++ticks;
    in_tick = true;
    WeeklyEvents::advance();
    Orders::reconcile();
    PlanetRenewLogic::process();
    VessaLogic::advance();
    AsteroidLogic::advance();
    ControlLogic::migrate();
    NativesLogic::advance();
    VessaOrbit::reconcile();
    CaptureLogic::advance();
    MegaLogic::advance();
    ThreatLogic::advance();
    StarInfluence::advance();
    ShopLogic::advance();
    SkinLogic::advance();
    StoryLogic::advance();
    RatingLogic::advance();
    NpcEventLogic::advance();
    if (watched) encounters_due();
    GalaxyLogic::reconcile();
    ScoutLogic::reconcile();
    if (watched) journal_due();
    ResearchLogic::settle_singularity();
    FleetLogic::auto_repair();
    ColonyLogic::advance_all();
    OrbitalLogic::advance_all();
    StarLogic::advance_all();
    EnergyLogic::advance();
    FleetLogic::advance();
    if (watched) {
        StorageLogic::advance();                       // a long stretch, settled in one go, stirs stores that are full all the time
        power_checked(power_has_failed());
    }
    in_tick = false;
    look_anew();
}

List advance_statistics() {
    if (!Sim::started()) return {};

    StatsLogic::advance();
    return AchievementLogic::advance();
}

}
