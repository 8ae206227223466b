// Saved sections and catalogues with holes: everything goes on, and what was not damaged stays.
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"
#include "tests/late_game/playing.h"
#include "tests/rules/space/home_game.h"
#include "tests/samples.h"

namespace {

constexpr const char* SECTIONS[] = {"star_events", "space", "moons", "orbital",  "asteroids", "harvest",
                                    "comets",      "mega",  "nexus", "factions", "pirates",   "cyber"};

struct Owned {
    const char* name;
    Catalogue& (*catalogue)();
};
constexpr Owned CATALOGUES[] = {{"stars", StarInfluence::catalogue},  {"stations", StationLogic::catalogue},
                                {"orbital", OrbitalLogic::catalogue}, {"mega", MegaLogic::catalogue},
                                {"nexus", NexusLogic::catalogue},     {"factions", FactionLogic::catalogue},
                                {"pirates", PirateLogic::catalogue},  {"cyber", CyberLogic::catalogue}};

// Asks whatever views ask.
void look_at_places() {
    for (int64_t system : {0, 1, 7, 40}) {
        StarInfluence::factors(system);
        StarInfluence::next_event_in(system);
        StarInfluence::body_mult({system, 1}, StarInfluence::Energy);
        for (const StationLogic::Type& type : StationLogic::stations()) {
            StationLogic::check_build({system, 1}, type.id);
            StationLogic::cost_at(type.id, 3, system);
        }
        HalfRingLogic::cost_at(3, system);
        HalfRingLogic::check_build(system);
        HalfRingLogic::energy_provider();
        for (int64_t body = 0; body < 4; ++body) {
            for (Text id : MoonLogic::building_ids()) MoonLogic::check_building({system, body}, id);
            MoonLogic::total_per_min({system, body});
            OrbitalLogic::check_build({system, body});
            OrbitalLogic::rate_per_hour(Place{system, body});
        }
        AsteroidLogic::discovered(system);
        CometLogic::active_visible(system);
    }
}

void look_at_holdings() {
    for (const MegaLogic::Structure& object : MegaLogic::objects()) {
        MegaLogic::check_assault(object.id);
        MegaLogic::bonus_lines(object.id);
        MegaLogic::log_of(object.id);
    }
    for (const NexusLogic::Site& site : NexusLogic::sites()) {
        NexusLogic::progress(site.id);
        for (const NexusLogic::Node& node : NexusLogic::site_nodes(site.id)) NexusLogic::check_assault(node.id);
    }
    MegaLogic::bonuses();
    NexusLogic::titles();
    NexusLogic::micro_pos(1, 100);
}

void look_at_threats() {
    ThreatLogic::outlook();
    ThreatLogic::upcoming(5);
    FactionLogic::offers();
    FactionLogic::glyph_message(3);
    for (const FactionLogic::Faction& faction : std::vector(FactionLogic::factions())) {
        const Text& id = faction.id;
        ThreatLogic::base_info(id);
        ThreatLogic::check_strike(id);
        FactionLogic::check_bribe(3, id);
        FactionLogic::check_hunt(3, id);
    }
    PirateLogic::inbound();
    PirateLogic::groups_view();
    for (const PirateLogic::Lair& lair : PirateLogic::lairs()) {
        PirateLogic::lair_info(lair.id);
        PirateLogic::attack_forecast(lair.id);
    }
    CyberLogic::info();
    for (const CyberLogic::Contact& contact : CyberLogic::contacts()) CyberLogic::forecast(contact.id);
}

void live_on() {
    look_at_places();
    look_at_holdings();
    look_at_threats();
}

Value odd_value(Random& random) {
    const Value odd[] = {Value(), true, -3, 1e300, "x", "", List(), List::of(1, "a"), Record(), Record{{"level", -1}}};
    return odd[random.whole(0, 9)];
}

// Takes fields away or puts something else in their place, at any depth.
Value damaged(const Value& value, Random& random, double share) {
    if (value.kind() == Kind::Record) {
        Record copy;
        for (auto [name, inside] : value.record())
            if (!random.chance(share))
                copy.set(name, random.chance(share) ? odd_value(random) : damaged(inside, random, share));
        return copy;
    }
    if (value.kind() == Kind::List) {
        List copy;
        for (const Value& inside : value.list())
            if (!random.chance(share))
                copy.append(random.chance(share) ? odd_value(random) : damaged(inside, random, share));
        return copy;
    }
    return value;
}


class Damage : public HomeGame {
protected:
    Damage() { testing::internal::CaptureStderr(); }
    ~Damage() override { EXPECT_EQ(testing::internal::GetCapturedStderr(), ""); }   // refused writes say so there

    // A game in which every section has something in it.
    void begin() {
        new_game();
        for (Text id : Sim::ALL_RESOURCES) hold(id, 50000);
        colony({"kepler_scope", "landing_pad:3", "mine"}, 4).key();
        FleetLogic::add_ships("heavy_1", 10);
        FleetLogic::add_ships("harvester_1", 2);
        for (Record body : SystemGen::ensure(0).list("bodies")) body.set("scanned", true);
        for (int64_t body = 0; body < 12; ++body) {
            MoonLogic::start_survey({0, body});
            OrbitalLogic::start_build({0, body});
        }
        StationLogic::entries(0).set(
            "sp_harvester_dock:1",
            Record{{"id", "sp_harvester_dock"}, {"body", 1}, {"level", 3}, {"task", 0}, {"target", 0}});
        StationLogic::section().record("ring").set(
            "0", Record{{"level", 2}, {"last_tick_at", 0.0}, {"task", 0}, {"target", 0}});
        NexusLogic::debug_capture("nexus", 3);
        let_time_pass(3 * 86400, 3600);
        AsteroidLogic::start_harvest(0, 0);
        live_on();
    }
};

}


TEST_F(Damage, SectionsHeal) {
    const int64_t runs = samples(30, 600);
    begin();
    const Record healthy = Sim::state().copy(), clock = Clock::to_dict().copy();
    for (int64_t run = 0; run < runs; ++run) {
        Random random(run);
        Record state = healthy.copy();
        for (const char* section : SECTIONS)
            if (random.chance(0.5))
                state.set(section, random.chance(0.1) ? odd_value(random) : damaged(state.get(section), random, 0.08));
        Sim::adopt(state, clock.copy());
        live_on();
        let_time_pass(2 * 86400, 12 * 3600);
        live_on();
    }
}


TEST_F(Damage, OneLostKeyCostsOnlyItself) {
    begin();
    for (const char* section : {"factions", "mega", "nexus", "pirates"}) {
        Record kept = Sim::state().record(section).copy();
        for (auto [name, value] : kept) {
            Record broken = kept.copy();
            broken.erase(name);
            Sim::state().set(section, broken);
            FactionLogic::st();
            ThreatLogic::ts();
            MegaLogic::section();
            NexusLogic::section();
            PirateLogic::st();
            for (auto [other, before] : kept)
                if (other != name && other != "threat" && name != "threat_v") {
                    EXPECT_EQ(canonical(Sim::state().record(section).get(other)), canonical(before))
                        << section << "." << other.c_str() << " without " << name.c_str();
                }
            if (name != "throne_system" && name != "last_tick_at") {
                EXPECT_TRUE(Sim::state().record(section).has(name)) << section << "." << name.c_str();
            }
        }
        Sim::state().set(section, kept);
    }
}


TEST_F(Damage, CataloguesMayLackAnything) {
    for (const Owned& owned : CATALOGUES) {
        const Record whole = owned.catalogue().get().copy();
        for (int64_t run = 0; run < samples(6, 100); ++run) {
            Random random(run);
            owned.catalogue().replace(run == 0 ? Record() : damaged(whole, random, 0.05).record());
            SCOPED_TRACE(testing::Message() << owned.name << " " << run);
            begin();
            let_time_pass(2 * 86400, 6 * 3600);
            live_on();
        }
        owned.catalogue().replace(whole);
    }
}
