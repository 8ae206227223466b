#include "rules/natives/NativesEntries.h"

#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/galaxy/Weights.h"
#include "rules/research/AncientLogic.h"

#include "base/numbers.h"
#include "base/table.h"
#include "base/text.h"

namespace NativesLogic {

namespace {

constexpr int64_t ENTRY_VERSION = 2;
constexpr int64_t START_SYSTEM = 0;
constexpr const char* START_BODY = "b_earthlike";
constexpr double NEAR_START_LY = 4;
constexpr int64_t MAX_STRENGTH = 5;

Catalogue catalogue("data/natives.json");

Archetype read_archetype(const Record& row) {
    return {row.text("id"), row.text("name"), row.text("focus"), row.text("temperament", "cautious"),
            clamp<int64_t>(row.whole("strength", 1), 1, MAX_STRENGTH)};
}

Table<Archetype> peoples(catalogue, "archetypes", read_archetype);

// Relations once had other names.
void migrate(Record entry) {
    if (entry.whole("v", 1) >= ENTRY_VERSION) return;

    Text status = entry.text("status");
    bool attacked = status == "enslaved" || status == "attack_pending" || entry.flag("attacked");
    if (status == "contact") entry.set("status", "alliance");
    if (status == "enslaved") {
        entry.set("status", "annexed");
        entry.set("uprising_check_at", Clock::base_seconds());
    }
    if (status == "contact_pending" || status == "attack_pending") {
        entry.set("status", "policy_pending");
        entry.set("pending", status == "contact_pending" ? "alliance" : "annexation");
    }
    if (attacked) entry.set("violent_past", true);
    entry.set("v", ENTRY_VERSION);
}


Random generator(const char* salt, Place at) {
    return Random(fmt("natives:%s:%d:%d:%d", salt, Sim::seed(), at.system, at.body));
}

Life drawn_kind(Place at) {
    Record weights = data().record("weights");
    std::vector<Weight> kinds;
    for (const char* kind : WORDS<Life>) kinds.push_back({kind, std::max(weights.real(kind), 0.0)});
    kinds.back().weight *= AncientLogic::galaxy_mult(&GalaxyGen::Galaxy::ruins_mult, at.system);
    Random rng = generator("kind", at);
    return named(weighted(kinds, rng), Life::None);
}

bool is_start_world(int64_t system, const Body& body) { return system == START_SYSTEM && body.id() == START_BODY; }

static Record special_def(const Body& body) {
    return body.has("special") ? data().record("special_bodies").record(body.text("special")) : Record();
}

static bool is_candidate(const Body& body) {
    if (body.empty() || !body.is_planet()) return false;
    if (!special_def(body).empty()) return true;
    const Data::Entry entry = Data::get_entry(body.id());
    const Family family = entry.family();
    const bool bears_nobody = family == Family::Moon || family == Family::SmallBody || family == Family::GasGiant;
    return !bears_nobody && entry.habitability() >= data().whole("min_habitability", 3);
}

// Worlds of chance near the start, where one ruin must lie.
std::vector<Place> worlds_near_start(const List& systems) {
    std::vector<Place> worlds;
    for (Record system : systems) {
        if (GalaxyGen::galaxy_of(system) != GalaxyGen::HOME_ID) continue;
        if (GalaxyGen::distance_ly(system, systems.at(0)) >= NEAR_START_LY) continue;

        int64_t index = system.whole("index");
        const Bodies bodies = SystemGen::ensure(index).bodies();
        for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
            const Body body = bodies.at(i);
            if (is_candidate(body) && special_def(body).empty() && !is_start_world(index, body))
                worlds.push_back({index, i});
        }
    }
    return worlds;
}

Place choose_pin(const List& systems) {
    std::vector<Place> worlds = worlds_near_start(systems);
    bool found = std::any_of(worlds.begin(), worlds.end(), [](Place at) { return drawn_kind(at) == Life::Ruins; });
    if (found || worlds.empty()) return {};
    return worlds[size_t(Random(fmt("ruin_pin:%d", Sim::seed())).whole(0, int64_t(worlds.size()) - 1))];
}

// The first ruin of a game lies within reach, whatever chance says. Chosen once.
bool is_pinned_ruin(Place at) {
    Record ancient = AncientLogic::section();
    if (ancient.list("ruin_pin").missing()) {
        List systems = GalaxyGen::ensure();
        if (systems.empty()) return false;
        Place pin = choose_pin(systems);
        ancient.set("ruin_pin", List::of(pin.system, pin.body));
    }
    List pin = ancient.list("ruin_pin");
    return pin.at(0).whole(-1) == at.system && pin.at(1).whole(-1) == at.body;
}

const std::vector<Archetype>& archetypes() { return peoples.all(); }

}


Record make_entry(Place at) {
    Record all = section();
    if (!all.has(at.key()))
        all.set(at.key(), Record{{"v", ENTRY_VERSION}, {"status", word_of(Relation::Untouched)}, {"task", 0},
                            {"last_tick_at", Clock::base_seconds()}, {"result", Record()}});
    return all.record(at.key());
}

Relation relation_of(const Record& entry, const char* field) { return named(entry.text(field), Relation::Untouched); }

void set_status(Record entry, Relation status) { entry.set("status", word_of(status)); }

Record data() { return catalogue.get(); }

Record first_contact_cfg() { return data().record("first_contact"); }


Record section() {
    if (!Sim::started()) return {};
    Record all = Sim::state().ensure_record("natives");
    for (auto [key, entry] : all) {
        if (entry.kind() == Kind::Record) migrate(entry);
        else all.erase(key);                               // damaged
    }
    return all;
}

Record get_entry(Place at) { return section().record(at.key()); }

Relation status(Place at) { return relation_of(get_entry(at)); }

Relation lasting_status(Place at) {
    return status(at) == Relation::Pending ? relation_of(get_entry(at), "prev") : status(at);
}

std::optional<Policy> pending_policy(Place at) {
    if (status(at) != Relation::Pending) return {};
    return named(get_entry(at).text("pending"), Policy::Collaboration);
}

bool is_free(Place at) { return status(at) == Relation::Emptied; }

std::vector<Relation> relations() {
    std::vector<Relation> all;
    for (auto [key, entry] : section()) all.push_back(relation_of(entry));
    return all;
}


Record reputation() {
    if (!Sim::started()) return {};
    Record reputation = Sim::state().ensure_record("reputation");
    if (!reputation.get("marauder").is_number()) reputation.set("marauder", 0);
    return reputation;
}

int64_t marauder() { return reputation().whole("marauder"); }

bool is_marauder() { return marauder() > 0; }

void add_marauder(int64_t delta) {
    if (Sim::started()) reputation().set("marauder", std::max<int64_t>(marauder() + delta, 0));
}

Life kind(Place at) {
    if (!Sim::started()) return Life::None;
    const Body body = SystemGen::body(at);
    if (!is_candidate(body)) return Life::None;
    if (!special_def(body).empty()) return Life::People;
    if (is_start_world(at.system, body)) return Life::Wild;
    return is_pinned_ruin(at) ? Life::Ruins : drawn_kind(at);
}

bool has_living_civ(Place at) {
    const Relation now = status(at);
    return now != Relation::Emptied && now != Relation::Destroyed && kind(at) == Life::People;
}

Record special_of(Place at) { return Sim::started() ? special_def(SystemGen::body(at)) : Record(); }

Archetype archetype(Place at) {
    if (kind(at) != Life::People) return {};
    if (Record special = special_of(at); !special.empty()) return read_archetype(special.record("archetype"));
    return archetypes().empty() ? Archetype() : archetypes()[generator("arch", at).raw() % archetypes().size()];
}

double bio_bonus(Place at) {
    const Record bonus = data().record("bio_bonus");
    const Life lives = kind(at);
    if (lives == Life::Wild) return bonus.real("life", 0.5);
    return lives == Life::People && is_peaceful(status(at)) ? bonus.real("civ_peaceful", 0.25) : 0;
}

double fleet_power() { return FleetLogic::power(); }

}
