#include "rules/planetary_ops/Worlds.h"

#include "base/random.h"
#include "base/text.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/planetary_ops/SettlementSites.h"

#include <algorithm>
#include <map>
#include <vector>

namespace Worlds {

namespace {

// What a world is like decides who lives on it, who speaks for them, who holds the power, and what can be won.
struct Biome {
    std::vector<const char*> peoples;
    const char *council, *power, *trophy, *blueprint;
    std::vector<std::pair<const char*, int64_t>> rewards;
};

const std::vector<Biome>& biomes() {
    static const std::vector<Biome> ALL = {
        {{"shaft_humans", "augmented"}, "ore_house", "ore_house", "dust_separator", "quorum", {{"metal", 60}}},
        {{"ice_humans", "augmented"}, "long_water", "quorum", "cryo_anchor", "quorum", {{"water", 70}}},
        {{"delta_humans", "imprints"}, "open_ports", "open_ports", "council_protocol", "quorum", {{"water", 50}, {"science", 20}}},
        {{"machine", "coexistence"}, "capacitors", "capacitors", "pulse_cell", "veil", {{"plasma", 18}}},
        {{"augmented", "machine", "orbital_humans"}, "foundry_cities", "foundry_cities", "ferrite_mapper", "foundry", {{"titanium", 12}}},
        {{"veil_life"}, "facet_keepers", "facet_keepers", "twilight_lens", "veil", {{"science", 40}}},
        {{"shaft_humans", "imprints"}, "vein_guild", "vein_guild", "spectral_sieve", "foundry", {{"diamond", 8}}},
    };
    return ALL;
}

constexpr int64_t FIRST_WIN_INTEL = 2, SCIENCE_FOR_KNOWN_TROPHY = 10;

List list_of(const std::vector<const char*>& ids) {
    List list;
    for (const char* id : ids) list.append(id);
    return list;
}


// Who governs a world, who lives there, and whether the matter is settled for good.
struct Rule {
    Text council, governor;
    List peoples;
    bool settled = false, contested = false;
};

struct World {
    Record system, body;
    int64_t system_index = 0, index = 0, biome = 0;
    Text key, status;                                  // of its natives
    bool own_colony = false;

    bool natives_survive() const { return status != "destroyed" && status != "emptied"; }
};

World world_at(int64_t system, int64_t body) {
    World world;
    world.system = SystemGen::ensure(system);
    world.body = world.system.list("bodies").at(body);
    world.system_index = system;
    world.index = body;
    world.biome = biome_of(world.body.text("id"));
    world.key = fmt("%d:%d", system, body);
    world.status = NativesLogic::status(world.key);
    world.own_colony = Sim::state().record("colonies").has(world.key);
    return world;
}

// Cheap questions first: the map asks for every body.
bool offers_operation(const World& world) {
    const Text id = world.body.text("id");
    if (world.body.missing() || !(SettlementSites::is_solid(id) || Data::get_entry(id).text("class") == "moon")) return false;
    if (!world.natives_survive() && !world.own_colony) return false;

    const bool site = world.system.record(SettlementSites::SITES).has(text::number(double(world.index)));
    return site || world.own_colony || NativesLogic::kind(world.system_index, world.index) == "civ";
}

// The Nexus, a colony of ours and a treaty each put an end to the quarrel.
void settle(Rule& rule, const World& world) {
    const Text site = world.system.text("nx_site");
    const bool cyborgs = world.body.text("special") == "cyborg_world";
    rule.settled = true;
    if (!site.empty() || cyborgs) {
        rule.governor = !site.empty() && NexusLogic::site_complete(site) ? "vessa" : "nexus";
        rule.council = "nexus";
        if (cyborgs) rule.peoples = List::of("machine", "augmented");
        else if (world.body.text("id") == "b_machine") rule.peoples = List::of("machine");
    } else if (world.own_colony) {
        rule.governor = "vessa";
    } else if (world.status != "untouched") {
        const bool ours = world.status == "annexed" || world.status == "assimilated";
        rule.governor = ours ? Text("vessa") : rule.council;
    } else {
        rule.settled = false;
    }
}

Rule rule_of(const World& world) {
    const Biome& biome = biomes()[size_t(world.biome)];
    Rule rule = {biome.council, biome.power, list_of(biome.peoples)};
    settle(rule, world);
    rule.contested = !rule.settled && hash_text(fmt("surface-polity:1:%d:%s", Sim::seed(), world.key)) % 3 != 0;
    if (rule.contested && rule.governor == rule.council) rule.governor = "quorum";
    return rule;
}


// The dossier, page by page.
void tell_place(Record dossier, const World& world) {
    const Text id = world.body.text("id"), natives = NativesLogic::kind(world.system_index, world.index);
    const bool people = natives == "civ" && world.natives_survive();
    dossier.set("key", world.key);
    dossier.set("system_index", world.system_index);
    dossier.set("body_index", world.index);
    dossier.set("body_id", id);
    dossier.set("seed", Sim::seed());
    dossier.set("name", world.body.text("name", id));
    dossier.set("biome", world.biome);
    dossier.set("native_kind", natives);
    dossier.set("native_status", world.status);
    dossier.set("native_name_key", people ? NativesLogic::archetype(world.system_index, world.index).text("name") : Text());
    dossier.set("own_colony", world.own_colony);
}

void tell_rule(Record dossier, const Rule& rule, const Record& history) {
    const bool won = history.flag("won"), contested = rule.contested && !won;
    dossier.set("population_ids", rule.peoples);
    dossier.set("council", rule.council);
    dossier.set("controller", rule.settled ? rule.governor : history.text("controller", rule.governor));
    dossier.set("contested", contested);
    dossier.set("opponent", contested ? rule.governor : Text());
    dossier.set("won", won);
}

void tell_campaign(Record dossier, const Record& history, bool supply) {
    const Record campaign = section();
    dossier.set("intel", campaign.whole("intel"));
    dossier.set("tech_levels", campaign.record("tech_levels").copy());
    dossier.set("recon_level", campaign.record("tech_levels").whole("recon"));
    dossier.set("trophies", campaign.list("trophies").copy());
    dossier.set("trophy", history.text("trophy"));
    dossier.set("chapter", chapter());
    dossier.set("campaign_completed", is_completed());
    dossier.set("aftermath", history.text("aftermath", "stable"));
    dossier.set("supply_available", supply);
    dossier.set("supply_paths", history.has("supply_paths") ? history.list("supply_paths").copy() : List());
    dossier.set("charter", campaign.text("charter"));
    dossier.set("last_report", history.has("last_report") ? history.record("last_report").copy() : Record());
}

Record rewards_of(const Biome& biome) {
    Record rewards;
    for (auto [id, amount] : biome.rewards) rewards.set(id, amount);
    if (section().list("trophies").has(biome.trophy)) rewards.add("science", SCIENCE_FOR_KNOWN_TROPHY);
    return rewards;
}

void tell_prize(Record dossier, const Biome& biome, bool won) {
    const bool new_blueprint = !won && !section().list("blueprints").has(biome.blueprint);
    dossier.set("preview_rewards", won ? Record() : rewards_of(biome));
    dossier.set("preview_intel", won ? 0 : FIRST_WIN_INTEL);
    dossier.set("preview_trophy", won ? "" : biome.trophy);
    dossier.set("preview_blueprint", new_blueprint ? biome.blueprint : "");
}

bool is_marked_planet(const Record& body) {
    return body.text("kind", "planet") == "planet" && body.flag("scanned") && !FleetLogic::is_devoured(body);
}

}


Record section() {
    Record state = Sim::state();
    if (Record campaign = state.record(SECTION); !campaign.missing()) return campaign;

    state.set(SECTION, Record{{"worlds", Record()}, {"tech_levels", Record()}, {"trophies", List()}, {"intel", 0}, {"wins", 0}, {"charter", ""}});
    return state.record(SECTION);
}

int64_t chapter() { return std::min(section().whole("wins"), CAMPAIGN_WINS - 1); }

bool is_completed() { return section().whole("wins") >= CAMPAIGN_WINS; }

int64_t biome_of(const Text& body_id) {
    static const std::map<Text, int64_t> BIOMES = {
        {"b_ice", 1},         {"b_snowball", 1},      {"m_icy_ocean", 1}, {"m_subsurface_ocean", 1}, {"b_rogue", 1},   {"m_titan_like", 1},
        {"b_earthlike", 2},   {"b_ocean", 2},         {"b_delta_ocean", 2}, {"b_super_earth", 2},    {"c_circumbinary", 2},
        {"c_vantor_planet", 3}, {"c_wd_planet", 3},   {"b_lava", 3},      {"m_volcanic", 3},
        {"b_iron", 4},        {"b_iron_frost", 4},    {"b_machine", 4},   {"b_chthonian", 4},
        {"b_eyeball", 5},     {"b_diamond", 6},       {"b_carbon", 6}};
    auto found = BIOMES.find(body_id);
    return found == BIOMES.end() ? 0 : found->second;
}

Record describe(int64_t system, int64_t body) {
    if (!Sim::started() || system < 0 || body < 0) return {};
    const World world = world_at(system, body);
    if (!offers_operation(world)) return {};

    const Rule rule = rule_of(world);
    const Record history = section().record("worlds").record(world.key);
    Record dossier;
    tell_place(dossier, world);
    tell_rule(dossier, rule, history);
    tell_campaign(dossier, history, !rule.settled && world.natives_survive() && !world.own_colony);
    tell_prize(dossier, biomes()[size_t(world.biome)], history.flag("won"));
    return dossier;
}

Record visible_planet(int64_t system, int64_t body) {
    if (!Sim::started() || system < 0 || body < 0) return {};
    const Record record = SystemGen::ensure(system), world = record.list("bodies").at(body);
    return record.flag("scanned") && !world.missing() && is_marked_planet(world) ? describe(system, body) : Record();
}

// A contested world before one to hold, and that before one to fight for again.
int64_t available_planet(int64_t system) {
    if (!Sim::started() || system < 0) return -1;
    int64_t to_hold = -1, to_repeat = -1;
    const int64_t bodies = int64_t(SystemGen::ensure(system).list("bodies").size());
    for (int64_t i = 0; i < bodies; ++i) {
        const Record dossier = visible_planet(system, i);
        if (dossier.empty()) continue;
        if (dossier.flag("contested")) return i;
        int64_t& place = dossier.flag("won") ? to_repeat : to_hold;
        if (place < 0) place = i;
    }
    return to_hold >= 0 ? to_hold : to_repeat;
}

}
