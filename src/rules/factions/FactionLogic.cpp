// Who is where, how strong, and on what terms with the player.
#include "rules/factions/FactionLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/rows.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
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

double force_roll = -1;
double force_power = -1;

namespace {

Catalogue document("data/factions.json");
Rows rows(document, "factions");

constexpr int64_t REP_MIN = -100, REP_MAX = 100;
constexpr double INFEST_RATE = 1.5;         // points an hour
constexpr const char* SWARM = "biomorph";   // the id of the swarm; there is no other of its kind
constexpr const char* GLYPHS = "◐◑◒◓△▽◇◆○●□■⬡⬢◈⟁";

const Record FRESH = frozen({{"rep", Record()}, {"truce", Record()}, {"bounties", Record()}, {"cleared", Record()},
                             {"infest", Record()}, {"mercs", Record()}, {"merc_rep", Record()}, {"pending", Record()},
                             {"raids", List()}, {"rolls", 0}, {"trades", Record()}, {"quests", Record()}, {"bases", Record()}});


int64_t index_of(const Text& id) {
    int64_t i = 0;
    for (Record faction : factions()) {
        if (faction.text("id") == id) return i;
        ++i;
    }
    return -1;
}


// From 1 to 5 where the seed puts the faction, else 0.
int64_t seeded_strength(int64_t system, int64_t index, double spawn) {
    if (seeded(system, index + 1) >= spawn) return 0;
    return clamp<int64_t>(1 + to_whole(seeded(system, index + 101) * 5), 1, 5);
}


int64_t swarm_strength(int64_t system) {
    const double level = infest(system);
    return level < INFEST_MIN ? 0 : clamp<int64_t>(1 + to_whole(level / 20), 1, 5);
}


double first_infestation(int64_t system) {
    const int64_t index = index_of(SWARM);
    if (system <= 0 || index < 0 || seeded(system, index + 1) >= faction(SWARM).real("spawn")) return 0;
    return 5 + seeded(system, index + 201) * 25;
}


// By reputation, each kind in its own way.
Stance stance_by_kind(const Record& faction, int64_t rep) {
    using enum Stance;
    const Kind kind = named(faction.text("kind"), Kind::None);
    const Text sub = faction.text("sub");
    if (kind == Kind::Pirate && sub == "clan") return rep >= 40 ? Neutral : Hostile;
    if (kind == Kind::Biomorph && sub == "swarm") return Hostile;
    if (kind == Kind::Cyborg && sub == "neutral") return rep <= -40 ? Hostile : rep >= 50 ? Friendly : Neutral;
    if (kind == Kind::Cyborg && sub == "friendly") return rep <= -60 ? Hostile : Friendly;
    if (kind == Kind::Cyborg && sub == "aggressive") return rep >= 50 ? Neutral : Hostile;
    return named(faction.text("stance"), Neutral);
}


double weekly(const Text& id, const char* for_pirates, const char* for_swarm) {
    const Kind kind = kind_of(id);
    return kind == Kind::Pirate ? WeeklyEvents::mult(for_pirates) : kind == Kind::Biomorph ? WeeklyEvents::mult(for_swarm) : 1;
}

double spawn_mult(const Text& id) { return weekly(id, "pirate_spawn", "swarm_spawn"); }

bool is_cleared(int64_t system, const Text& id) {
    Record cleared = Sim::state().record("factions").record("cleared").record(text::number(system));
    return cleared.real(id) > Clock::base_seconds();
}

double raid_strength(const Presence& raider) { return 12 * double(raider.strength) * faction(raider.faction).real("raid", 1); }

}


// --- the catalogue

Catalogue& catalogue() { return document; }


List factions() { return document.get().list("factions"); }


Record faction(const Text& id) { return rows.find(id); }


Text name_key(const Text& id) { return "fac." + id + ".name"; }


Text name_of(const Text& id) { return tr(name_key(id)); }


Kind kind_of(const Text& id) { return named(faction(id).text("kind"), Kind::None); }


Record first_contact_cfg() { return document.get().record("first_contact"); }


Record threat_cfg() { return document.get().record("threat"); }


Text glyph_alphabet() { return document.get().text("glyphs", GLYPHS); }


List trade_goods() { return document.get().list("trade_goods"); }


// --- the section

Record st() {
    if (!Sim::started()) return {};
    Record section = Sim::state().record("factions");
    const bool is_new = section.missing();
    section = healed(Sim::state(), "factions", FRESH);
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


int64_t day() { return Clock::day(); }


double roll() {
    if (force_roll >= 0) return clamp(force_roll, 0.0, 1.0);
    Record section = st();
    const int64_t n = section.whole("rolls");
    section.set("rolls", n + 1);
    return seeded(n, 9091);
}


// --- standing

int64_t rep(const Text& id) {
    return clamp(Sim::state().record("factions").record("rep").whole(id), REP_MIN, REP_MAX);
}


int64_t add_rep(const Text& id, int64_t delta) {
    if (!Sim::started() || faction(id).empty()) return 0;
    const int64_t value = clamp(rep(id) + delta, REP_MIN, REP_MAX);
    st().record("rep").set(id, value);
    return value;
}


void please_enemies(const Text& id, int64_t delta) {
    for (Text enemy : faction(id).list("enemies")) add_rep(enemy, delta);
}


void tell(const Text& key, const Text& id, const Record& more) {
    Record params{{"faction", name_of(id)}, {"faction_tr", name_key(id)}, {"faction_id", id}};
    for (auto [name, value] : more) params.set(name, value);
    Sim::log_event(key, params);
}


double truce_left(const Text& id) {
    return std::max(Sim::state().record("factions").record("truce").real(id) - Clock::base_seconds(), 0.0);
}


bool is_truce(const Text& id) { return truce_left(id) > 0; }


Stance stance_of(const Text& id) {
    const Record faction = FactionLogic::faction(id);
    if (faction.empty()) return Stance::Neutral;
    return faction.text("stance") == "hostile" && is_truce(id) ? Stance::Truce : stance_by_kind(faction, rep(id));
}


// --- presence

double infest(int64_t system) {
    if (!Sim::started()) return 0;
    Record cleansed = Sim::state().record("factions").record("infest").record(text::number(system));
    const double from = cleansed.missing() ? first_infestation(system) : cleansed.real("v");
    if (cleansed.missing() && from == 0) return 0;

    const double since = std::max(cleansed.real("t"), cleansed.real("immune"));
    return clamp(from + INFEST_RATE * std::max(Clock::base_seconds() - since, 0.0) / HOUR, 0.0, 100.0);
}


std::vector<Presence> presence(int64_t system) {
    std::vector<Presence> present;
    if (!Sim::started() || system <= 0) return present;

    int64_t index = 0;
    for (Record faction : factions()) {
        const Text id = faction.text("id");
        const Kind kind = named(faction.text("kind"), Kind::None);
        const int64_t strength =
            kind == Kind::Biomorph ? swarm_strength(system) : seeded_strength(system, index, faction.real("spawn"));
        ++index;
        if (strength > 0 && !is_cleared(system, id)) present.push_back({id, strength, stance_of(id), kind});
    }
    return present;
}


Presence present(int64_t system, const Text& id) {
    for (const Presence& guest : presence(system))
        if (guest.faction == id) return guest;
    return {};
}


// Friendly guardians keep pirates in check, nobody else.
double threat(int64_t system) {
    double pirates = 0, others = 0, guards = 0;
    for (const Presence& guest : presence(system)) {
        const Record faction = FactionLogic::faction(guest.faction);
        const double strength = double(guest.strength);
        if (guest.stance == Stance::Friendly && faction.text("sub") == "friendly") guards += strength;
        if (guest.hostile())
            (guest.kind == Kind::Pirate ? pirates : others) += strength * faction.real("weight") * spawn_mult(guest.faction);
    }
    return pirates * std::max(0.2, 1 - 0.12 * guards) + others;
}


// --- small things that raids, strikes and pirates share

double merc_defense() {
    Record mercs = Sim::state().record("factions").record("mercs");
    return mercs.real("until") > Clock::base_seconds() ? mercs.real("defense") : 0;
}


double fleet_power() { return force_power >= 0 ? force_power : FleetLogic::power(); }


double fleet_defense() { return FleetLogic::defense() + NativesLogic::ally_power(); }


double colony_defense(const Text& colony_key) { return ColonyLogic::stats(colony_key).defense; }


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


std::vector<Presence> raiders(int64_t system) {
    std::vector<Presence> found = presence(system);
    std::erase_if(found, [](const Presence& guest) { return !guest.hostile() || faction(guest.faction).real("raid") <= 0; });
    std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return raid_strength(a) > raid_strength(b); });
    return found;
}


Record raid(const Text& colony_key, const Text& faction_id) { return ThreatLogic::fire(colony_key, faction_id); }


List raid_log(int64_t limit) {
    List newest, raids = Sim::state().record("factions").list("raids");
    for (int64_t i = int64_t(raids.size()) - 1; i >= 0 && int64_t(newest.size()) < limit; --i)
        newest.append(raids.at(i));
    return newest;
}


int64_t advance() { return ThreatLogic::advance(); }

}
