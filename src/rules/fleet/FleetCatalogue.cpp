// The ship catalogue, and the section that holds the player's ships.
#include "base/numbers.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>

namespace FleetLogic {

namespace {

constexpr int64_t MOST_OF_A_KIND = 10000;
constexpr Colour TIER_COLORS[] = {Colour::hex(0x3dff7a), Colour::hex(0x3d9bff), Colour::hex(0xa35cff),
                                  Colour::hex(0xff8a1e), Colour::hex(0xff2d3d)};

constexpr const char* OLD_DEVOURER = "devourer";

struct Tab {
    const char* id;
    std::vector<const char*> roles;
};

const std::vector<Tab> TABS = {
    {"recon", {"scout", "recon"}}, {"mining", {"collector", "miner"}}, {"harvest", {"harvester"}},
    {"transport", {"transport"}},  {"heavy", {"heavy"}},               {"agile", {"agile"}},
    {"lance", {"lance"}},          {"vessa", {"vessa"}},               {"expedition", {}},
    {"devourer", {"devourer"}},
};

Record meta() { return catalogue()().record("meta"); }

struct Index {
    Record by_id, by_role;                             // in each role the smallest ships come first
    int64_t built_from = -1;
};

const Index& index() {
    static Index known;
    catalogue().get();
    if (known.built_from == catalogue().version()) return known;

    std::vector<Record> entries;
    for (Record entry : ships()) entries.push_back(entry);
    std::stable_sort(entries.begin(), entries.end(),
                     [](const Record& a, const Record& b) { return a.whole("tier", 1) < b.whole("tier", 1); });
    known = {.built_from = catalogue().version()};
    for (const Record& entry : entries) {
        known.by_id.set(entry.text("id"), entry);
        known.by_role.ensure_list(entry.text("role")).append(entry);
    }
    freeze(known.by_id);
    freeze(known.by_role);
    return known;
}

Text role_behind(const Text& role) { return meta().record("role_alias").text(role, role); }

const Tab* find_tab(const Text& id) {
    for (const Tab& tab : TABS)
        if (id == tab.id) return &tab;
    return nullptr;
}


Record complete(Record section) {
    for (const char* key : {"ships", "pending", "damaged", "away", "disabled", "vet", "vet_dmg", "repairs"})
        section.ensure_record(key);
    section.ensure_list("order");
    return section;
}


// --- older saves

void fold_counts(Record counts) {
    for (auto [id, n] : counts) {
        Text now = canonical(id);
        if (now == id) continue;

        counts.add(now, n.whole());
        counts.erase(id);
    }
}

void fold_ranks(Record lists) {
    for (auto [id, old] : lists) {
        Text now = canonical(id);
        if (now == id) continue;

        List sum, present = lists.list(now), added = old.list();
        for (int64_t i = 0; i < 3; ++i)
            sum.append(std::max<int64_t>(present.at(i).whole(), 0) + std::max<int64_t>(added.at(i).whole(), 0));
        lists.set(now, sum);
        lists.erase(id);
    }
}

void fold_orders(Record orders) {
    for (auto [task, id] : orders) orders.set(task, canonical(id.text()));
}

void fold_aliases(const Record& section) {
    if (aliases().empty()) return;

    for (const char* key : {"ships", "damaged", "away", "disabled"}) fold_counts(section.record(key));
    for (const char* key : {"vet", "vet_dmg"}) fold_ranks(section.record(key));
    for (const char* key : {"pending", "repairs"}) fold_orders(section.record(key));
}

// Each ship has a place in the roster, whatever number a damaged save claims.
void keep_countable(Record ships) {
    for (auto [id, count] : ships)
        if (count.whole() > MOST_OF_A_KIND) ships.set(id, MOST_OF_A_KIND);
}

void take_in_harvesters(const Record& section) {
    Record state = Sim::state();
    if (!state.has("asteroids_harvesters")) return;

    int64_t n = state.whole("asteroids_harvesters");
    state.erase("asteroids_harvesters");
    if (n > 0) section.record("ships").add("harvester_1", n);
}

// Whoever owns a devourer of the old kind also knows how it is made. A save whose research is not up to date yet
// waits for that.
void upgrade(Record section) {
    if (section.whole("v") >= VERSION) return;

    if (section.record("ships").whole(OLD_DEVOURER) > 0) {
        Record research = Sim::state().record("research");
        List done = research.list("done");
        if (research.whole("v") < 2 || done.missing()) return;

        for (const char* node : {"spc_maw", "bio_leviathan"})
            if (!done.has(node)) done.append(node);
    }
    section.set("v", VERSION);
}

}


Catalogue& catalogue() {
    static Catalogue file("data/fleet_ships.json");
    return file;
}

List ships() { return catalogue()().list("ships"); }

Record aliases() { return meta().record("aliases"); }

Text canonical(const Text& id) { return aliases().text(id, id); }

Record ship(const Text& id) { return index().by_id.record(canonical(id)); }

List roles() {
    static const List usual = List::of("scout", "recon", "collector", "miner", "harvester", "transport", "heavy",
                                       "agile", "vessa", "devourer");
    List listed = meta().list("roles");
    return listed.missing() ? usual : listed;
}

List ships_of(const Text& role) { return index().by_role.list(role_behind(role)); }

List ships_of_tab(const Text& tab) {
    List all;
    if (const Tab* found = find_tab(tab))
        for (const char* role : found->roles)
            for (const Value& entry : ships_of(role)) all.append(entry);
    return all;
}

List shipyard_ships(const Text& tab) {
    List offered;
    for (Record entry : ships_of_tab(tab))
        if (entry.flag("buildable", true)) offered.append(entry);
    return offered;
}

Text tab_of(const Text& role_or_id) {
    if (find_tab(role_or_id)) return role_or_id;

    Text role = role_behind(ship(role_or_id).text("role", role_or_id));
    for (const Tab& tab : TABS)
        for (const char* shown : tab.roles)
            if (role == shown) return tab.id;
    return {};
}

Colour tier_color(int64_t tier) { return TIER_COLORS[clamp<int64_t>(tier, 1, 5) - 1]; }

double upkeep_of(const Text& id) { return ship(id).real("upkeep"); }


Record section() {
    Record state = Sim::state();
    if (state.empty()) return complete({{"last_tick_at", 0.0}, {"v", VERSION}});

    if (state.record("fleet").missing()) state.set("fleet", Record{{"last_tick_at", Clock::base_seconds()}});
    Record section = complete(state.record("fleet"));
    fold_aliases(section);
    take_in_harvesters(section);
    keep_countable(section.record("ships"));
    upgrade(section);
    return section;
}

}
