#include "rules/planetary_ops/Worlds.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/planetary_ops/SettlementSites.h"
#include "rules/planetary_ops/WorldKinds.h"

#include <algorithm>

namespace Worlds {

namespace {

using namespace Landing;

constexpr int FIRST_WIN_INTEL = 2, SCIENCE_FOR_KNOWN_TROPHY = 10;


// Who governs a world, who lives there, and whether the matter is settled for good.
struct Rule {
    Text council, governor;
    List peoples;
    bool settled = false, contested = false;
};

struct World {
    Place at;
    StarSystem system;
    Body body;
    int biome = 0;
    NativesLogic::Relation natives = {};
    bool own_colony = false;

    bool natives_survive() const { return natives != NativesLogic::Relation::Destroyed && natives != NativesLogic::Relation::Emptied; }
};

World world_at(Place at) {
    World world{.at = at, .system = SystemGen::ensure(at.system)};
    world.body = world.system.bodies().at(at.body);
    world.biome = WorldKinds::named(world.body.id());
    world.natives = NativesLogic::status(world.at);
    world.own_colony = Sim::state().record("colonies").has(world.at.key());
    return world;
}

// Cheap questions first: the map asks for every body.
bool offers_operation(const World& world) {
    const Text id = world.body.id();
    if (world.body.missing() || !(SettlementSites::is_solid(id) || Data::get_entry(id).family() == Family::Moon)) return false;
    if (!world.natives_survive() && !world.own_colony) return false;

    const bool site = world.system.record(SettlementSites::SITES).has(text::number(double(world.at.body)));
    return site || world.own_colony || NativesLogic::kind(world.at) == NativesLogic::Life::People;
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
        else if (world.body.id() == "b_machine") rule.peoples = List::of("machine");
    } else if (world.own_colony) {
        rule.governor = "vessa";
    } else if (world.natives != NativesLogic::Relation::Untouched) {
        const bool ours = world.natives == NativesLogic::Relation::Annexed || world.natives == NativesLogic::Relation::Assimilated;
        rule.governor = ours ? Text("vessa") : rule.council;
    } else {
        rule.settled = false;
    }
}

Rule rule_of(const World& world) {
    const WorldKinds::WorldKind& kind = WorldKinds::of(world.biome);
    Rule rule = {kind.council, kind.power, {}};
    for (const char* people : kind.peoples) rule.peoples.append(people);
    settle(rule, world);
    rule.contested = !rule.settled && hash_text(fmt("surface-polity:1:%d:%s", Sim::seed(), world.at.key())) % 3 != 0;
    if (rule.contested && rule.governor == rule.council) rule.governor = "quorum";
    return rule;
}


// The dossier, page by page.
void tell_place(Dossier& dossier, const World& world) {
    dossier.at = world.at;
    dossier.body_id = world.body.id();
    dossier.name = world.body.text("name", dossier.body_id);
    dossier.biome = world.biome;
    dossier.own_colony = world.own_colony;
    dossier.natives = NativesLogic::kind(world.at);
    if (dossier.natives == NativesLogic::Life::People && world.natives_survive())
        dossier.native_name_key = NativesLogic::archetype(world.at).name_key;
}

void tell_rule(Dossier& dossier, const Rule& rule, const Record& history) {
    dossier.won = history.flag("won");
    dossier.contested = rule.contested && !dossier.won;
    dossier.population_ids = rule.peoples;
    dossier.council = rule.council;
    dossier.controller = rule.settled ? rule.governor : history.text("controller", rule.governor);
    if (dossier.contested) dossier.opponent = rule.governor;
}

void tell_campaign(Dossier& dossier, const Record& history) {
    const Record campaign = section(), ranks = campaign.record("tech_levels");
    dossier.intel = int(campaign.whole("intel"));
    for (Branch branch : BRANCHES) dossier.ranks[size_t(branch)] = int(clamp<int64_t>(ranks.whole(word_of(branch)), 0, MOST_RANKS));
    dossier.trophy_held = campaign.list("trophies").has(WorldKinds::of(dossier.biome).trophy);
    dossier.chapter = chapter();
    dossier.campaign_completed = is_completed();
    dossier.charter = campaign.text("charter");
    dossier.aftermath = named(history.text("aftermath"), Aftermath::Stable);
    dossier.supply_paths = history.list("supply_paths").copy();
    dossier.last_report = last_report(history);
}

void tell_prize(Dossier& dossier) {
    if (dossier.won) return;
    const WorldKinds::WorldKind& kind = WorldKinds::of(dossier.biome);
    for (auto [id, amount] : kind.rewards) dossier.preview_rewards.set(id, amount);
    if (dossier.trophy_held) dossier.preview_rewards.add("science", SCIENCE_FOR_KNOWN_TROPHY);
    dossier.preview_intel = FIRST_WIN_INTEL;
    dossier.preview_trophy = kind.trophy;
    if (!section().list("blueprints").has(kind.blueprint)) dossier.preview_blueprint = kind.blueprint;
}

}


Record section() {
    Record state = Sim::state();
    if (Record campaign = state.record(SECTION); !campaign.missing()) return campaign;

    state.set(SECTION, Record{{"worlds", Record()}, {"tech_levels", Record()}, {"trophies", List()},
                              {"intel", 0}, {"wins", 0}, {"charter", ""}});
    return state.record(SECTION);
}

int chapter() { return int(std::min<int64_t>(section().whole("wins"), CAMPAIGN_WINS - 1)); }

bool is_completed() { return section().whole("wins") >= CAMPAIGN_WINS; }

Dossier describe(Place at) {
    if (!Sim::started() || at.system < 0 || at.body < 0) return {};
    const World world = world_at(at);
    if (!offers_operation(world)) return {};

    const Rule rule = rule_of(world);
    const Record history = section().record("worlds").record(world.at.key());
    Dossier dossier;
    tell_place(dossier, world);
    tell_rule(dossier, rule, history);
    tell_campaign(dossier, history);
    tell_prize(dossier);
    dossier.supply_available = !rule.settled && world.natives_survive() && !world.own_colony;
    return dossier;
}

Dossier visible_planet(Place at) {
    if (!Sim::started() || at.system < 0) return {};
    const StarSystem system = SystemGen::ensure(at.system);
    const Body body = system.bodies().at(at.body);
    return system.scanned() && body.is_planet() && body.scanned() && !body.devoured() ? describe(at) : Dossier();
}

// A contested world before one to hold, and that before one to fight for again.
int64_t available_planet(int64_t system) {
    if (!Sim::started() || system < 0) return -1;
    int64_t to_hold = -1, to_repeat = -1;
    const int64_t bodies = int64_t(SystemGen::ensure(system).bodies().size());
    for (int64_t i = 0; i < bodies; ++i) {
        const Dossier dossier = visible_planet({system, i});
        if (dossier.empty()) continue;
        if (dossier.contested) return i;
        int64_t& place = dossier.won ? to_repeat : to_hold;
        if (place < 0) place = i;
    }
    return to_hold >= 0 ? to_hold : to_repeat;
}

}
