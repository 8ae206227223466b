#include "rules/natives/NativesEntries.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/galaxy/Weights.h"
#include "rules/research/AncientLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>

namespace NativesLogic {

namespace {

constexpr int64_t ENTRY_VERSION = 2;
constexpr int64_t START_SYSTEM = 0;
constexpr const char* START_BODY = "b_earthlike";
constexpr double NEAR_START_LY = 4;
constexpr int64_t MAX_STRENGTH = 5;

bool bears_nobody(const Text& body_class) {
    return body_class == "moon" || body_class == "small_body" || body_class == "gas_giant" || body_class == "ice_giant";
}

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


Text drawn_kind(Place at) {
    Record weights = data().record("weights");
    std::vector<Weight> kinds;
    for (const char* kind : {"none", "life", "civ", "ruins"})
        kinds.push_back({kind, std::max(weights.real(kind), 0.0)});
    kinds.back().weight *= GalaxyGen::galaxy_at(at.system).ruins_mult;
    Random rng = generator("kind", at);
    Text kind = weighted(kinds, rng);
    return kind.empty() ? Text("none") : kind;
}

bool is_start_world(int64_t system, const Record& body) {
    return system == START_SYSTEM && body.text("id") == START_BODY;
}

// Worlds of chance near the start, where one ruin must lie.
std::vector<Place> worlds_near_start(const List& systems) {
    std::vector<Place> worlds;
    for (Record system : systems) {
        if (GalaxyGen::galaxy_of(system) != GalaxyGen::HOME_ID) continue;
        if (GalaxyGen::distance_ly(system, systems.at(0)) >= NEAR_START_LY) continue;

        int64_t index = system.whole("index");
        List bodies = SystemGen::ensure(index).list("bodies");
        for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
            Record body = bodies.at(i);
            if (is_candidate(body) && special_def(body).empty() && !is_start_world(index, body))
                worlds.push_back({index, i});
        }
    }
    return worlds;
}

Place choose_pin(const List& systems) {
    std::vector<Place> worlds = worlds_near_start(systems);
    bool found = std::any_of(worlds.begin(), worlds.end(), [](Place at) { return drawn_kind(at) == "ruins"; });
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

bool is_peaceful(const Text& key) { return is_peaceful_status(status(key)); }

}


Record make_entry(const Text& key) {
    Record all = section();
    if (!all.has(key))
        all.set(key, Record{{"v", ENTRY_VERSION}, {"status", "untouched"}, {"task", 0}, {"last_tick_at", Clock::base_seconds()},
                            {"result", Record()}});
    return all.record(key);
}

Random generator(const char* salt, Place at) {
    return Random(fmt("natives:%s:%d:%d:%d", salt, Sim::seed(), at.system, at.body));
}


Record data() {
    static Catalogue file("data/natives.json");
    return file.get();
}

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

Record get_entry(const Text& key) { return section().record(key); }

Text status(const Text& key) { return get_entry(key).text("status", "untouched"); }

Text pending_policy(const Text& key) {
    return status(key) == "policy_pending" ? get_entry(key).text("pending") : Text();
}

bool is_peaceful_status(const Text& status) {
    return status == "collaboration" || status == "protectorate" || status == "alliance" || status == "assimilated";
}

bool is_free(const Text& key) { return status(key) == "emptied"; }

bool has_friends() {
    for (auto [key, entry] : section())
        if (is_peaceful(key)) return true;
    return false;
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


bool is_candidate(const Record& body) {
    if (body.empty() || body.text("kind", "planet") != "planet") return false;
    if (!special_def(body).empty()) return true;
    Record entry = Data::get_entry(body.text("id"));
    return !bears_nobody(entry.text("class")) && entry.whole("habitability") >= data().whole("min_habitability", 3);
}

Text kind(Place at) {
    if (!Sim::started()) return "none";
    Record body = SystemGen::body(at);
    if (!is_candidate(body)) return "none";
    if (!special_def(body).empty()) return "civ";
    if (is_start_world(at.system, body)) return "life";
    return is_pinned_ruin(at) ? Text("ruins") : drawn_kind(at);
}

bool has_living_civ(Place at) {
    Text now = status(at.key());
    return now != "emptied" && now != "destroyed" && kind(at) == "civ";
}

Record special_def(const Record& body) {
    return body.has("special") ? data().record("special_bodies").record(body.text("special")) : Record();
}

Record special_of(Place at) { return Sim::started() ? special_def(SystemGen::body(at)) : Record(); }

List archetypes() { return data().list("archetypes"); }

Record archetype(Place at) {
    if (kind(at) != "civ") return {};
    if (Record special = special_of(at); !special.empty()) return special.record("archetype");
    if (archetypes().empty()) return {};
    return archetypes().at(generator("arch", at).raw() % int64_t(archetypes().size()));
}

int64_t strength(Place at) { return clamp<int64_t>(archetype(at).whole("strength", 1), 1, MAX_STRENGTH); }

double bio_bonus(Place at) {
    Record bonus = data().record("bio_bonus");
    Text lives = kind(at);
    if (lives == "life") return bonus.real("life", 0.5);
    return lives == "civ" && is_peaceful(at.key()) ? bonus.real("civ_peaceful", 0.25) : 0;
}

double fleet_power() { return FleetLogic::power(); }

}
