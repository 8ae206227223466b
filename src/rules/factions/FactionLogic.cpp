// Who is where, how strong, and on what terms with the player.
#include "rules/factions/FactionLogic.h"

#include "base/numbers.h"
#include "base/table.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/settlement.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/story/StoryLogic.h"

#include <algorithm>

namespace FactionLogic {

double force_roll = -1, force_power = -1;

namespace {

Catalogue document("data/factions.json");

// What fills the bases of a faction: the first of its goods that can be carried off.
Text material_of(const List& goods) {
    constexpr std::array MATERIALS = {"titanium", "tungsten", "neodymium", "rovideze", "ruby", "carbon", "xenon", "krypton"};
    for (Text id : goods)
        if (is_one_of(id, MATERIALS)) return id;
    return "titanium";
}

Faction read_faction(const Record& row) {
    return {row.text("id"), named(row.text("kind"), Kind::None), named(row.text("sub"), Manner::None),
            named(row.text("stance"), Stance::Neutral), row.real("spawn"), row.real("weight", 1), row.real("raid"),
            row.flag("negotiable"), row.text("temper", "brutal"), material_of(row.list("loot")), row.list("enemies")};
}

Table<Faction> table(document, "factions", read_faction);

constexpr int64_t REP_MIN = -100, REP_MAX = 100;
constexpr const char* GLYPHS = "◐◑◒◓△▽◇◆○●□■⬡⬢◈⟁";
constexpr double INFEST_RATE = 1.5;         // points an hour

const Record FRESH = frozen({{"rep", Record()}, {"truce", Record()}, {"bounties", Record()}, {"cleared", Record()},
                             {"infest", Record()}, {"mercs", Record()}, {"merc_rep", Record()}, {"pending", Record()},
                             {"raids", List()}, {"rolls", 0}, {"trades", Record()}, {"quests", Record()}, {"bases", Record()}});


// Chance hangs on its place in the catalogue.
int64_t number_of(const Faction& faction) { return &faction - factions().data(); }


// From 1 to 5 where the seed puts the faction, else 0.
int64_t seeded_strength(int64_t system, const Faction& faction) {
    if (seeded(system, number_of(faction) + 1) >= faction.spawn) return 0;
    return clamp<int64_t>(1 + to_whole(seeded(system, number_of(faction) + 101) * 5), 1, 5);
}


int64_t swarm_strength(int64_t system) {
    const double level = infest(system);
    return level < INFEST_MIN ? 0 : clamp<int64_t>(1 + to_whole(level / 20), 1, 5);
}


double first_infestation(int64_t system) {
    const Faction& swarm = faction(SWARM);
    if (system <= 0 || swarm.empty() || seeded(system, number_of(swarm) + 1) >= swarm.spawn) return 0;
    return 5 + seeded(system, number_of(swarm) + 201) * 25;
}


Stance stance_by_manner(const Faction& faction, int64_t rep) {
    using enum Stance;
    switch (faction.manner) {
        case Manner::Clan: return rep >= 40 ? Neutral : Hostile;
        case Manner::Swarm: return Hostile;
        case Manner::Neutral: return rep <= -40 ? Hostile : rep >= 50 ? Friendly : Neutral;
        case Manner::Friendly: return rep <= -60 ? Hostile : Friendly;
        case Manner::Aggressive: return rep >= 50 ? Neutral : Hostile;
        case Manner::None: break;
    }
    return faction.stance;
}


double weekly(const Text& id, const char* for_pirates, const char* for_swarm) {
    const Kind kind = kind_of(id);
    return kind == Kind::Pirate ? WeeklyEvents::mult(for_pirates) : kind == Kind::Biomorph ? WeeklyEvents::mult(for_swarm) : 1;
}

double spawn_mult(const Text& id) { return weekly(id, "pirate_spawn", "swarm_spawn"); }

bool is_cleared(int64_t system, const Text& id) {
    return peek().record("cleared").record(text::number(system)).real(id) > Clock::base_seconds();
}

}


// --- the catalogue

Catalogue& catalogue() { return document; }


const std::vector<Faction>& factions() { return table.all(); }


const Faction& faction(const Text& id) { return table.find(id); }


Text name_key(const Text& id) { return "fac." + id + ".name"; }


Text name_of(const Text& id) { return tr(name_key(id)); }


Kind kind_of(const Text& id) { return faction(id).kind; }


Record first_contact_cfg() { return document.get().record("first_contact"); }


Record threat_cfg() { return document.get().record("threat"); }


Text glyph_alphabet() { return document.get().text("glyphs", GLYPHS); }


// --- the section

Record peek() { return Sim::state().record("factions"); }


Record st() {
    if (!Sim::started()) return {};
    const bool is_new = peek().missing();
    Record section = healed(Sim::state(), "factions", FRESH);
    if (!section.get("raid_at").is_number()) section.set("raid_at", Clock::base_seconds());
    if (section.whole("threat_v") < 1) ThreatLogic::migrate(section, !is_new);
    return section;
}


// Signed 64 bits that wrap around, with shifts that keep the sign: the same on every device.
double mix(int64_t a, int64_t b, int64_t c) {
    auto times = [](int64_t x, uint64_t y) { return int64_t(uint64_t(x) * y); };
    int64_t h = times(a, 73856093) ^ times(b, 19349663) ^ times(c, 83492791) ^ 1540483477;
    h = times(h ^ (h >> 15), 739982445) & 2147483647;
    h = times(h ^ (h >> 12), 695872825) & 2147483647;
    h ^= h >> 15;
    return double(h % 1000003) / 1000003;
}


double seeded(int64_t b, int64_t c) { return mix(Sim::seed(), b, c); }


int64_t choice(int64_t count, int64_t b, int64_t c) {
    return count > 0 ? to_whole(seeded(b, c) * double(count)) % count : 0;
}


double roll() {
    if (force_roll >= 0) return clamp(force_roll, 0.0, 1.0);
    Record section = st();
    const int64_t n = section.whole("rolls");
    section.set("rolls", n + 1);
    return seeded(n, 9091);
}


// --- standing

int64_t rep(const Text& id) { return clamp(peek().record("rep").whole(id), REP_MIN, REP_MAX); }


int64_t add_rep(const Text& id, int64_t delta) {
    if (!Sim::started() || faction(id).empty()) return 0;
    const int64_t value = clamp(rep(id) + delta, REP_MIN, REP_MAX);
    st().record("rep").set(id, value);
    return value;
}


void please_enemies(const Text& id, int64_t delta) {
    for (Text enemy : faction(id).enemies) add_rep(enemy, delta);
}


void tell(const Text& key, const Text& id, const Record& more) {
    Record params{{"faction", name_of(id)}, {"faction_tr", name_key(id)}, {"faction_id", id}};
    for (auto [name, value] : more) params.set(name, value);
    Sim::log_event(key, params);
}


double truce_left(const Text& id) { return std::max(peek().record("truce").real(id) - Clock::base_seconds(), 0.0); }


bool is_truce(const Text& id) { return truce_left(id) > 0; }


Stance stance_of(const Text& id, double at) {
    const Faction& faction = FactionLogic::faction(id);
    const bool truce = truce_left(id) > std::max(at - Clock::base_seconds(), 0.0);
    return faction.stance == Stance::Hostile && truce ? Stance::Truce : stance_by_manner(faction, rep(id));
}


// --- presence

double infest(int64_t system) {
    if (!Sim::started()) return 0;
    Record cleansed = peek().record("infest").record(text::number(system));
    const double from = cleansed.missing() ? first_infestation(system) : cleansed.real("v");
    if (cleansed.missing() && from == 0) return 0;

    const double since = std::max(cleansed.real("t"), cleansed.real("immune"));
    return clamp(from + INFEST_RATE * std::max(Clock::base_seconds() - since, 0.0) / HOUR, 0.0, 100.0);
}


std::vector<Presence> presence(int64_t system, double at) {
    std::vector<Presence> present;
    if (!Sim::started() || system <= 0) return present;

    for (const Faction& faction : factions()) {
        const bool swarm = faction.kind == Kind::Biomorph;
        const int64_t strength = swarm ? swarm_strength(system) : seeded_strength(system, faction);
        if (strength > 0 && !is_cleared(system, faction.id))
            present.push_back({faction.id, strength, stance_of(faction.id, at), faction.kind});
    }
    return present;
}


Presence present(int64_t system, const Text& id) {
    for (const Presence& guest : presence(system))
        if (guest.faction == id) return guest;
    return {};
}


// Friendly guardians keep pirates in check, nobody else.
double threat(int64_t system, double at) {
    double pirates = 0, others = 0, guards = 0;
    for (const Presence& guest : presence(system, at)) {
        const Faction& faction = FactionLogic::faction(guest.faction);
        const double strength = double(guest.strength);
        if (guest.stance == Stance::Friendly && faction.manner == Manner::Friendly) guards += strength;
        if (guest.hostile())
            (guest.kind == Kind::Pirate ? pirates : others) += strength * faction.weight * spawn_mult(guest.faction);
    }
    return pirates * std::max(0.2, 1 - 0.12 * guards) + others;
}


// --- small things that raids, strikes and pirates share

double merc_defense(double at) {
    const Record mercs = peek().record("mercs");
    return mercs.real("until") > std::max(at, Clock::base_seconds()) ? mercs.real("defense") : 0;
}


double mercs_left() { return std::max(peek().record("mercs").real("until") - Clock::base_seconds(), 0.0); }


double fleet_power() { return force_power >= 0 ? force_power : FleetLogic::power(); }


double colony_defense(Place colony) { return ColonyLogic::stats(colony).defense; }


void note_kill(const Text& id) {
    const Kind kind = kind_of(id);
    if (kind == Kind::Pirate) {
        WeeklyEvents::track("pirates_killed", 1);
        StoryLogic::note("pirates", 1);
    } else if (kind == Kind::Biomorph) {
        WeeklyEvents::track("swarm_killed", 1);
        StoryLogic::note("swarm", 1);
    }
}


double loot_mult(const Text& id) { return weekly(id, "bounty", "swarm_loot"); }


Record raid(Place colony, const Text& faction_id) { return ThreatLogic::fire(colony, faction_id); }


List raid_log(size_t limit) {
    List newest, raids = peek().list("raids");
    for (int64_t i = int64_t(raids.size()) - 1; i >= 0 && newest.size() < limit; --i) newest.append(raids.at(i));
    return newest;
}

}
