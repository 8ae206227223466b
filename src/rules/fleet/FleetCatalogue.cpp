// The ship catalogue, and the section that holds the player's ships.
#include "base/digest.h"
#include "base/numbers.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>
#include <map>
#include <unordered_map>

namespace FleetLogic {

namespace {

constexpr int64_t MOST_OF_A_KIND = 10000;
constexpr Colour TIER_COLORS[] = {Colour::hex(0x3dff7a), Colour::hex(0x3d9bff), Colour::hex(0xa35cff),
                                  Colour::hex(0xff8a1e), Colour::hex(0xff2d3d)};

constexpr const char* OLD_DEVOURER = "devourer";

struct Tab {
    const char* id;
    std::vector<Role> roles;
};

const std::vector<Tab> TABS = {
    {"recon", {Role::Scout, Role::Recon}}, {"mining", {Role::Collector, Role::Miner}}, {"harvest", {Role::Harvester}},
    {"transport", {Role::Transport}},      {"heavy", {Role::Heavy}},                   {"agile", {Role::Agile}},
    {"lance", {Role::Lance}},              {"vessa", {Role::Vessa}},                   {"expedition", {}},
    {"devourer", {Role::Devourer}},
};

constexpr std::pair<const char*, double Ship::*> EFFECTS[] = {
    {"power", &Ship::power},           {"atk", &Ship::atk},       {"siege", &Ship::siege},         {"def", &Ship::def},
    {"hull", &Ship::hull},             {"speed", &Ship::speed},   {"scan", &Ship::scan},           {"recon", &Ship::recon},
    {"survey", &Ship::survey},         {"build", &Ship::build},   {"capacity", &Ship::capacity},   {"population", &Ship::population},
    {"devour", &Ship::devour},         {"repair", &Ship::repair}, {"hold_mega", &Ship::hold_mega}, {"harvest_speed", &Ship::harvest_speed},
    {"harvest_loot", &Ship::harvest_loot}, {"capture", &Ship::capture}, {"remote_survey", &Ship::remote_survey},
};

Ship read_ship(const Record& row) {
    const Role role = named(row.text("role"), Role::None);
    const Battle::Line usual = role == Role::Vessa || role == Role::Devourer ? Battle::HEAVY : named(row.text("role"), Battle::LIGHT);
    const Record effect = row.record("effect");
    Ship ship{.id = row.text("id"), .role = role, .line = named(row.text("line"), usual), .tier = row.whole("tier", 1),
              .cp = row.whole("cp"), .upkeep = row.real("upkeep"),
              .build_seconds = row.real("build_seconds", Clock::tier_duration(row.whole("build_tier", 1))),
              .buildable = row.flag("buildable", true), .cost = row.record("cost"), .materials = row.record("materials"),
              .need_tech = row.record("need_tech"), .need_also = row.list("need_also"),
              .need_ship = row.whole("need_ship"), .need_node = row.text("need_node"), .legacy_vessa = row.text("legacy_vessa"),
              .gather = effect.record("gather"), .mine = effect.record("mine")};
    for (auto [name, value] : EFFECTS) ship.*value = effect.real(name, ship.*value);
    return ship;
}

struct Index {
    std::vector<Ship> ships;
    std::map<Role, std::vector<Ship>> by_role;
    std::unordered_map<Text, Ship, NameHash> by_id;
    Record aliases;
};

Digest<Index> index(catalogue(), [](const Record& content) {
    Index known{.aliases = content.record("meta").record("aliases")};
    for (const Record row : content.list("ships")) {
        known.ships.push_back(read_ship(row));
        known.by_id[known.ships.back().id] = known.ships.back();
        known.by_role[known.ships.back().role].push_back(known.ships.back());
    }
    for (auto& [role, ships] : known.by_role)
        std::stable_sort(ships.begin(), ships.end(), [](const Ship& a, const Ship& b) { return a.tier < b.tier; });
    return known;
});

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

const std::vector<Ship>& ships() { return index().ships; }

const std::vector<Ship>& ships_of(Role role) { return index().by_role[role]; }

const Ship& ship(const Text& id) {
    static const Ship unknown;
    const auto& known = index();
    auto found = known.by_id.find(known.aliases.text(id, id));
    return found == known.by_id.end() ? unknown : found->second;
}

Record aliases() { return index().aliases; }

Text canonical(const Text& id) { return aliases().text(id, id); }

bool is_combat(const Text& id) { return ship(id).fights(); }

std::vector<Ship> ships_of_tab(const Text& tab) {
    std::vector<Ship> all;
    if (const Tab* found = find_tab(tab))
        for (Role role : found->roles) all.insert(all.end(), ships_of(role).begin(), ships_of(role).end());
    return all;
}

std::vector<Ship> shipyard_ships(const Text& tab) {
    std::vector<Ship> offered = ships_of_tab(tab);
    std::erase_if(offered, [](const Ship& ship) { return !ship.buildable; });
    return offered;
}

Text tab_of(const Text& tab_or_id) {
    if (find_tab(tab_or_id)) return tab_or_id;

    const Role role = named(tab_or_id, ship(tab_or_id).role);
    for (const Tab& tab : TABS)
        if (std::find(tab.roles.begin(), tab.roles.end(), role) != tab.roles.end()) return tab.id;
    return {};
}

Colour tier_color(int64_t tier) { return TIER_COLORS[clamp<int64_t>(tier, 1, 5) - 1]; }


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
